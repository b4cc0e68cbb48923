using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>Uses whatever is in reach, and, held for a moment, only the nearest thing.</summary>
public sealed class QVVornakUseButton : TouchControl
{
    public float longPressSeconds = 0.38f;

    double downAt;
    bool longDone;

    protected override void Press(PointerEvent e)
    {
        downAt = Time.UnscaledNow;
        longDone = false;
        VornakMobileAssist.SmartUse(longPress: false);
        VornakHaptics.UiTick();
    }

    protected override void Frame()
    {
        if (!IsHeld || longDone || Time.UnscaledNow - downAt < longPressSeconds) return;
        longDone = true;
        VornakMobileAssist.SmartUse(longPress: true);
        VornakHaptics.Confirm();
    }
}
