/*
 * Slides the tread and turns the rollers at the belt's speed before each drawing, reusing the set
 * of rollers made at the start for whichever stretch of a long belt is near the camera.
 */
namespace Vornak.World;

/// <summary>The tread and the rollers below it. Of a long belt only those near the camera are there, and go along with it.</summary>
public sealed class BeltLook : Component
{
    const float RollerDistance = 0.5f, RollerRadius = 0.13f;

    /// <summary>More than fit into the widest view.</summary>
    const int MostRollers = 80;

    public Transform firstRoller = null!;
    public SpriteRenderer tread = null!;

    Transform[] rollers = [];
    MovingBelt belt = null!;
    Vector2 size;

    /// <summary>
    /// Whole rollers only, but at least one: a length of 3.3 gives 6, and 0.4 gives 1.
    /// </summary>
    int RollersOfAll => Math.Max(1, (int)(size.X / RollerDistance));

    protected override void Started()
    {
        belt = Get<MovingBelt>()!;
        size = Get<SpriteRenderer>()!.Size;
        rollers = new Transform[Math.Min(RollersOfAll, MostRollers)];
        for (int i = 0; i < rollers.Length; i++) rollers[i] = i == 0 ? firstRoller : firstRoller.Owner.Copy(Transform).Transform;
        PlaceRollers(0);
        tread.Size = new(size.X - RollerDistance, tread.Sprite!.Size.Y);
        tread.Transform.LocalPosition = new(0, size.Y / 2 + tread.Sprite.Bounds.Centre.Y);
    }

    protected override void WillBeDrawn()
    {
        float way = Vector2.Dot(belt.speed, Transform.Right) * Time.Delta;
        tread.Shift += new Vector2(way, 0);
        if (RollersOfAll > MostRollers && Camera.Main is { } camera)
        {
            float middle = Vector2.Dot(camera.Transform.Position - Transform.Position, Transform.Right) + size.X / 2;
            // At length 100 there are 200 places; a camera over the middle gives 100 - 40 = 60 as
            // the first, and the clamp keeps it within 0 to 120.
            PlaceRollers(Math.Clamp((int)(middle / RollerDistance) - MostRollers / 2, 0, RollersOfAll - MostRollers));
        }
        // Way over radius is the turn in radians. All turn alike, so rollers can swap places
        // without a visible jump in angle.
        foreach (Transform roller in rollers) roller.LocalAngle -= way / RollerRadius * Angles.ToDegrees;
    }

    void PlaceRollers(int first)
    {
        for (int i = 0; i < rollers.Length; i++)
            rollers[i].LocalPosition = new((first + i + 0.5f) * RollerDistance - size.X / 2, size.Y / 2 - RollerDistance / 2);
    }
}
