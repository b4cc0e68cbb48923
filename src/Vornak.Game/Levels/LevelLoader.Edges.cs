namespace Vornak.Levels;

public sealed partial class LevelLoader
{
    /// <summary>Room below a level and on its other sides, where gravity may pull as well, and how thick the end of the world is.</summary>
    const float Depth = 20, Margin = 100, Thickness = 20;

    /// <summary>Whoever leaves the level dies, instead of falling for ever.</summary>
    void Enclose()
    {
        Vector2 start = moveBod.Transform.Position;
        Bounds all = new(start, start);
        foreach (LevelPartGame made in Find.All<LevelPartGame>(includeInactive: true))
        {
            LevelPart part = made.part;
            all = all.Merge(Bounds.Around(Vector2.Zero, part.size).Transform(Matrix3x2.CreateRotation(part.rot * Angles.ToRadians) * Matrix3x2.CreateTranslation(part.pos)));
        }
        // Lifts may go farther than anything that is built.
        foreach (DoorScript door in Find.All<DoorScript>()) all = all.Merge(new(door.point2.Position, door.point2.Position));
        foreach (DoorPosChanger mover in Find.All<DoorPosChanger>()) all = all.Merge(new(mover.pos, mover.pos));

        Bounds world = new(all.Min - new Vector2(Margin, Depth), all.Max + new Vector2(Margin));
        Vector2 across = new(world.Size.X + 2 * Thickness, Thickness), up = new(Thickness, world.Size.Y);
        foreach (float side in (ReadOnlySpan<float>)[-0.5f, 0.5f])
        {
            End(world.Centre + new Vector2(0, side * (world.Size.Y + Thickness)), across);
            End(world.Centre + new Vector2(side * (world.Size.X + Thickness), 0), up);
        }
    }

    static void End(Vector2 centre, Vector2 size) =>
        Template.Named("Building/Triggers/DeathZone").Create(centre).Get<BoxCollider>()!.Size = size;
}
