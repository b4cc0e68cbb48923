using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>Telekinesis for as long as it is held; the finger leads the thing from the button.</summary>
public sealed class QVVornakTkButton : TouchControl
{
    /// <summary>What is held moves so much farther than the finger.</summary>
    const float Reach = 1.45f;

    Vector2 aim, fingerAt;
    bool hasThing;

    protected override bool IsEndedBy(int finger) => finger == pointer;

    protected override void Press(PointerEvent e)
    {
        aim = QVInput.mousePosition;
        if (aim == Vector2.Zero) aim = GameWindow.Size * new Vector2(0.65f, 0.5f);
        fingerAt = e.Position;
        hasThing = false;
        QVInput.SetVirtualKey(Key.Mouse1, true);
        VornakHaptics.LevitateStart();
    }

    protected override void Frame()
    {
        if (!IsHeld) return;
        if (!hasThing) TakeOver();
        if (!TryFindFinger(out Vector2 position) || position == fingerAt) return;
        aim += (position - fingerAt) * Reach;
        fingerAt = position;
        QVInput.SetVirtualMousePosition(aim.X, aim.Y);
    }

    /// <summary>A stick points far beyond what it aims at. The thing would fly there; it waits for the finger instead.</summary>
    void TakeOver()
    {
        if (PlayerScript.player?.levit is not { currentlyLevitating: { } thing } levitator || Camera.Main is not { } camera) return;
        hasThing = true;
        aim = camera.WorldToScreen(thing.Transform.PointToWorld(levitator.localGrabPoint));
        QVInput.SetVirtualMousePosition(aim.X, aim.Y);
    }

    protected override void LetGo()
    {
        VornakHaptics.LevitateRelease();
        QVInput.SetVirtualKey(Key.Mouse1, false);
    }
}
