/*
 * Builds a course from one ground polygon and several tiles, then adds three bodies and the
 * player's start. Solid tiles, the back wall, the water and the platform all come from one helper,
 * and the callers change what must differ. The positions depend on each other: ceiling, water and
 * platform are fitted to heights in the polygon, so a change to one calls for a look at the
 * others. Only the platform has code that runs later.
 */
namespace Vornak;

/// <summary>
/// Everything a body can do: slopes, a drop of ten units, water, ledges, a low ceiling and a moving platform, with three
/// others to run into.
/// </summary>
static class BodyScene
{
    /// <summary>
    /// The outline runs along the surface from left to right and closes along the bottom at -14.
    /// The slopes rise by about 20 and 30 degrees, and the drop at x = 21 goes from 6.36 to -3.64.
    /// </summary>
    static readonly Vector2[] terrain =
    [
        new(-32, 9), new(-28, 9), new(-28, 0), new(0, 0), new(8, 2.9f), new(11, 2.9f), new(17, 6.36f), new(21, 6.36f),
        new(21, -3.64f), new(26, -3.64f), new(26, -8), new(34, -8), new(34, -3.64f), new(40, -3.64f), new(40, -1.4f),
        new(44, -1.4f), new(44, 1), new(60, 1), new(60, -1.4f), new(72, -1.4f), new(72, 1), new(80, 1), new(80, 9), new(84, 9),
        new(84, -14), new(-32, -14),
    ];

    public static void Build()
    {
        new SceneObject("Light").Add<GlobalLight>().Intensity = 0.8f;
        AddBackWall(new(26, 4), new(116, 36));
        AddTerrain();
        // Its underside is at 2.55 over ground at 1, which leaves 1.55 units of headroom.
        AddTile("Ceiling", new(50, 3.05f), new(6, 1), "world/tile");
        // The top of the platform lies at 0.75 + 0.25 = 1, level with the ground on both sides of
        // the pit. At either end of its way half a unit stays open to the edge.
        AddPlatform(new(62, 0.75f), new(70, 0.75f));
        // Fills the basin from its floor at -8 up to -4, a little below the rim at -3.64.
        AddWater(new(30, -6), new(8, 4));

        foreach (float x in (float[])[-20, -14, -9]) TestScenes.AddBody(new(x, 1));
        Template.Named("Base/Play").Create(new Vector2(-4, 1));
    }

    /// <summary>
    /// Collider and picture get the same points, so what is seen is also what is solid.
    /// </summary>
    static void AddTerrain()
    {
        SceneObject ground = new("Ground") { Layer = Layers.Ground };
        ground.Add<PolygonCollider>().Points = terrain;
        ground.Add<SurfaceType>().type = SType.Gravel;
        GroundRenderer picture = ground.Add<GroundRenderer>();
        picture.SetPoints(terrain);
        picture.Fill = Resources.Load<Sprite>("world/ground-rock-fill");
        picture.Edge = Resources.Load<Sprite>("world/ground-rock-edge");
        picture.Side = Resources.Load<Sprite>("world/ground-rock-side");
        picture.SortingLayer = SortingLayer.Foreground;
    }

    static SceneObject AddTile(string name, Vector2 centre, Vector2 size, string picture)
    {
        SceneObject tile = new(name) { Layer = Layers.Ground, Transform = { Position = centre } };
        SpriteRenderer renderer = tile.Add<SpriteRenderer>();
        renderer.Sprite = Resources.Load<Sprite>(picture);
        renderer.Tiled = true;
        renderer.Size = size;
        tile.Add<BoxCollider>().Size = size;
        return tile;
    }

    static void AddBackWall(Vector2 centre, Vector2 size)
    {
        SceneObject wall = AddTile("Back wall", centre, size, "world/backwall-rock");
        // The helper makes solid ground; another layer and a trigger collider let bodies pass
        // through.
        wall.Layer = Layers.Zone;
        wall.Tag = "Backwall";
        wall.Get<BoxCollider>()!.IsTrigger = true;
        wall.Get<SpriteRenderer>()!.SortingLayer = SortingLayer.Background;
    }

    static void AddPlatform(Vector2 from, Vector2 to)
    {
        SceneObject platform = AddTile("Platform", from, new(3, 0.5f), "world/tile-steel");
        // A kinematic body goes by its set velocity and is not moved by gravity or by what stands
        // on it.
        platform.Add<RigidBody>().Type = BodyType.Kinematic;
        Shuttle shuttle = platform.Add<Shuttle>();
        (shuttle.From, shuttle.To) = (from.X, to.X);
    }

    static void AddWater(Vector2 centre, Vector2 size)
    {
        SceneObject water = AddTile("Water", centre, size, "world/water");
        water.Layer = Layers.Water;
        water.Tag = "Water";
        water.Get<BoxCollider>()!.IsTrigger = true;
        water.Get<SpriteRenderer>()!.SortingLayer = SortingLayer.Foreground;
        water.Add<Water>().SurfaceLevel = size.Y / 2;
    }

    sealed class Shuttle : Component
    {
        public float From, To;
        float direction = 1;

        /// <summary>
        /// Turns only once it is past an end, then keeps that direction until it is past the other.
        /// From 62 to 70 at 2 units a second takes about 4 seconds.
        /// </summary>
        protected override void Step()
        {
            if (Transform.Position.X > To) direction = -1;
            if (Transform.Position.X < From) direction = 1;
            Get<RigidBody>()!.Velocity = new(2 * direction, 0);
        }
    }
}
