/*
 * Turns the lean of a touch stick into aim and fire. Lean keeps the latest direction, Frame aims
 * and fires by its length, and LetGo clears it.
 */
using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>The stick that aims, and fires while it is pushed to the rim.</summary>
public sealed class QVVornakFireStick : TouchStick
{
    public float cancelZone = 0.24f, fireThreshold = 0.92f;

    Vector2 currentMove;
    bool firing;

    protected override Vector2 Lean(Vector2 way) => currentMove = way;

    protected override void PointerWentUp(PointerEvent e)
    {
        // Aims a last time before the base call, since LetGo wipes currentMove.
        if (e.Pointer == pointer)
        {
            Apply(e.Position);
            Aim();
        }
        base.PointerWentUp(e);
    }

    protected override void Frame()
    {
        base.Frame();
        if (!IsHeld) return;
        // Each frame, since the body moves in the picture.
        Aim();
        bool fires = currentMove.Length() >= fireThreshold;
        if (fires && PlayerScript.player is { bodyScript.isAlive: true } player) player.Fire();
        // Felt once per push to the rim, not in each frame of firing.
        if (fires && !firing) VornakHaptics.ControlPressed(Key.Mouse0);
        firing = fires;
    }

    void Aim()
    {
        // A lean of 0.1 leaves the aim alone; 0.5 aims without firing.
        if (currentMove.Length() >= cancelZone) VornakMobileAssist.AimDirection(currentMove, VornakMobileAssist.AimDistance);
    }

    protected override void LetGo()
    {
        base.LetGo();
        currentMove = Vector2.Zero;
        firing = false;
    }
}
