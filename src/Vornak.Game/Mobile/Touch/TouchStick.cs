using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>A stick that comes to the finger, and goes home when it is let go.</summary>
public abstract class TouchStick : TouchControl
{
    public Box knob = null!;

    /// <summary>Canvas units from the middle to the rim.</summary>
    public float radius = 92;

    Vector2 homePosition, fingerAt;
    bool hasHome;

    /// <summary>How far the stick leans, up to 1, has changed.</summary>
    /// <returns>Where the knob stands.</returns>
    protected abstract Vector2 Lean(Vector2 way);

    protected override bool IsEndedBy(int finger) => finger == pointer;

    protected override void Press(PointerEvent e)
    {
        Box rect = Get<Box>()!;
        if (!hasHome) (homePosition, hasHome) = (rect.AnchoredPosition, true);
        Transform.Position = fingerAt = e.Position;
        Apply(e.Position);
    }

    protected override void Frame()
    {
        if (!IsHeld || !TryFindFinger(out Vector2 position) || position == fingerAt) return;
        fingerAt = position;
        Apply(position);
    }

    protected void Apply(Vector2 position) =>
        knob.AnchoredPosition = radius * Lean(Maths.ClampLength(Transform.PointToLocal(position) / Math.Max(1, radius), 1));

    protected override void LetGo()
    {
        knob.AnchoredPosition = Vector2.Zero;
        Get<Box>()!.AnchoredPosition = homePosition;
    }
}
