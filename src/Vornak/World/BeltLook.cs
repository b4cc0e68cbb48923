/*
 * Fits rollers and tread to the width of the belt once at the start, then moves both by the belt's
 * speed before each drawing.
 */
namespace Vornak.World;

/// <summary>Rollers along the whole belt and the tread that runs over them.</summary>
public sealed class BeltLook : Component
{
    const float RollerDistance = 0.5f, RollerRadius = 0.13f;

    public Transform firstRoller = null!;
    public SpriteRenderer tread = null!;

    Transform[] rollers = [];
    MovingBelt belt = null!;

    protected override void Started()
    {
        belt = Get<MovingBelt>()!;
        Vector2 size = Get<SpriteRenderer>()!.Size;
        // A width of 3.2 gives 6 rollers, and a belt shorter than one distance still gets one.
        rollers = new Transform[Math.Max(1, (int)(size.X / RollerDistance))];
        for (int i = 0; i < rollers.Length; i++)
        {
            // The roller that is already there becomes the first, and the others are copies of it.
            rollers[i] = i == 0 ? firstRoller : firstRoller.Owner.Copy(Transform).Transform;
            rollers[i].LocalPosition = new((i + 0.5f) * RollerDistance - size.X / 2, size.Y / 2 - RollerDistance / 2);
        }
        tread.Size = new(size.X - RollerDistance, tread.Sprite!.Size.Y);
        tread.Transform.LocalPosition = new(0, size.Y / 2 + tread.Sprite.Bounds.Centre.Y);
    }

    protected override void WillBeDrawn()
    {
        float way = Vector2.Dot(belt.speed, Transform.Right) * Time.Delta;
        tread.Shift += new Vector2(way, 0);
        // Way divided by radius is the angle in radians: 0.13 units turn a roller by about 57.3
        // degrees, clockwise when the belt runs to its right.
        foreach (Transform roller in rollers) roller.LocalAngle -= way / RollerRadius * Angles.ToDegrees;
    }
}
