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

    /// <summary>Slow motion is still to end because the finger has gone.</summary>
    bool endsWithFinger;

    protected override void Press(PointerEvent e)
    {
        endsWithFinger = IsHoldMode;
        QVInput.PulseVirtualKey(KeyBindings.Of("Slowmo"), 2);
        VornakHaptics.UiTick();
    }

    /// <summary>A short tap is over before slow motion begins, and the pause menu takes the button away from the finger.</summary>
    protected override void Frame()
    {
        if (IsHeld || !endsWithFinger || PlayerScript.player is not { inSlowmo: true }) return;
        Key key = KeyBindings.Of("Slowmo");
        if (QVInput.IsVirtualKeyHeld(key)) return;
        endsWithFinger = false;
        QVInput.PulseVirtualKey(key, 2);
    }
}
