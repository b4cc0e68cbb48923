using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>Telekinesis for as long as it is held; the finger leads the thing from the button.</summary>
public sealed class QVVornakTkButton : TouchControl
{
    /// <summary>What is held moves so much farther than the finger.</summary>
    const float Reach = 1.45f;

    /// <summary>World units of a pull that the body bears standing, with some room for what moves meanwhile.</summary>
    const float FirmPull = 0.9f * LevitatorScript.FirmStand;

    /// <summary>Screen heights a second from which on the finger throws.</summary>
    const float Flick = 3;

    /// <summary>From the body to where the finger leads, in the world: the view moves while a thing is held.</summary>
    Vector2 aim;

    Vector2 fingerAt;
    bool hasThing, throws;

    protected override bool IsEndedBy(int finger) => finger == pointer;

    protected override void Press(PointerEvent e)
    {
        aim = PlayerScript.PointerInWorld - PlayerScript.player!.bodyScript.Transform.Position;
        fingerAt = e.Position;
        hasThing = throws = false;
        QVInput.SetVirtualKey(KeyBindings.Of("Levitate"), true);
        VornakHaptics.LevitateStart();
    }

    protected override void Frame()
    {
        if (!IsHeld || !TryFindFinger(out Vector2 position) || PlayerScript.player is not { } player || Camera.Main is not { } camera) return;
        Vector2 moved = position - fingerAt, body = player.bodyScript.Transform.Position;
        RigidBody? thing = player.levit.currentlyLevitating;
        if (thing == null && moved == Vector2.Zero) return;
        // A stick points far beyond what it aims at. The thing would fly there; it waits for the finger instead.
        if (thing != null && !hasThing) aim = thing.Transform.PointToWorld(player.levit.localGrabPoint) - body;
        hasThing |= thing != null;
        aim += Reach * (camera.ScreenToWorld(position) - camera.ScreenToWorld(fingerAt));
        fingerAt = position;
        throws |= moved.Length() > Flick * GameWindow.Size.Y * Time.UnscaledDelta;
        Vector2 place = camera.WorldToScreen(thing == null ? body + aim : Lead(thing, body + aim));
        QVInput.SetVirtualMousePosition(place.X, place.Y);
    }

    /// <summary>
    /// Thumbs are quicker than things: the pointer waits, or the pull would tear the body off its feet. After a flick it
    /// does not, until the thing is there.
    /// </summary>
    Vector2 Lead(RigidBody thing, Vector2 place)
    {
        Vector2 way = place - thing.Position;
        throws &= way.Length() > FirmPull;
        return throws ? place : thing.Position + Maths.ClampLength(way, FirmPull);
    }

    protected override void LetGo()
    {
        VornakHaptics.LevitateRelease();
        QVInput.SetVirtualKey(KeyBindings.Of("Levitate"), false);
    }
}
