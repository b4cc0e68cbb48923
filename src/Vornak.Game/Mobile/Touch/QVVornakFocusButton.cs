using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>Slow motion: on and off by turns, or for as long as the button is held.</summary>
public sealed class QVVornakFocusButton : TouchControl
{
    const string HoldSetting = "vornak_focus_hold";

    public static bool IsHoldMode
    {
        get => Settings.GetInt(HoldSetting) != 0;
        set => Settings.SetInt(HoldSetting, value ? 1 : 0);
    }

    protected override void Press(PointerEvent e)
    {
        QVInput.PulseVirtualKey(KeyBindings.Of("Slowmo"), 2);
        VornakHaptics.UiTick();
    }

    protected override void PointerWentUp(PointerEvent e)
    {
        if (IsHoldMode && PlayerScript.player is { inSlowmo: true }) QVInput.PulseVirtualKey(KeyBindings.Of("Slowmo"), 2);
        base.PointerWentUp(e);
    }
}
