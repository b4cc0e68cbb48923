using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>One kick at whoever is nearest.</summary>
public sealed class QVVornakKickButton : TouchControl
{
    protected override void Press(PointerEvent e)
    {
        VornakMobileAssist.KickBestTarget();
        VornakHaptics.Kick();
    }
}
