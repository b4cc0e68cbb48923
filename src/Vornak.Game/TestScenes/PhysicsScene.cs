/*
 * Build lays out separate trials side by side, using Tile for all solid ground, Pool for the
 * basin, and Crate and Hang for loose and hanging weights. After that the physics does the work;
 * the only behaviour defined here is Belt, which holds itself in place while it keeps a velocity.
 */
namespace Vornak;

/// <summary>
/// Ragdolls that fall on tiles, on a slope and into water, one facing left and one right; crates on a belt; and a weight
/// that is too heavy for its rope.
/// </summary>
static class PhysicsScene
{
    public static void Build(Scene _)
    {
        Camera camera = new SceneObject("camera") { Transform = { LocalZ = -4 } }.Add<Camera>();
        camera.Background = new(0.2f, 0.25f, 0.3f);
        new SceneObject("light").Add<GlobalLight>();

        // Thirteen tiles with centres from x = -10.5 to 1.5. Their upper edge is at y = -4.
        for (int x = -11; x < 2; x++) Tile("tile", new(x + 0.5f, -4.5f), new(1, 1));
        Tile("slope", new(-9.5f, -3.2f), new(6, 1), -25);
        Tile("wall", new(-11.5f, 0), new(1, 10));
        Pool(new(5, -4), new(6, 3));

        new Ragdoll(new(-9, 2));
        Ragdoll turned = new(new(-3, 2));
        // Works on the finished figure, because it changes hinges that the constructor has made.
        turned.TurnAround();
        new Ragdoll(new(4, 2)).Root.Owner.Name = "swimmer";

        Tile("belt", new(9.5f, -1.5f), new(4, 0.5f)).Add<Belt>();
        for (int i = 0; i < 3; i++) Crate(new(9 + i, 0), 5);

        // Both ropes get the same limit of 200, so the mass, 2 against 30, decides which one gives
        // way.
        RigidBody light = Crate(new(-1, 3), 2), heavy = Crate(new(1, 3), 30);
        Hang(light, 200);
        Hang(heavy, 200);
    }

    static SceneObject Tile(string name, Vector2 centre, Vector2 size, float angle = 0)
    {
        SceneObject tile = new(name) { Layer = Layers.Ground };
        tile.Transform.SetPose(centre, angle);
        SpriteRenderer picture = tile.Add<SpriteRenderer>();
        (picture.Sprite, picture.Tiled, picture.Size) = (Resources.Load<Sprite>("world/tile"), true, size);
        BoxCollider box = tile.Add<BoxCollider>();
        (box.Size, box.Friction) = (size, 0.6f);
        return tile;
    }

    /// <summary>
    /// The banks and the bottom are 0.5 thick and lie outside the given size. For centre (5, -4)
    /// and size (6, 3) the water spans x = 2 to 8, the left bank is centred at 1.75, and the bottom
    /// is 7 wide to reach under both banks.
    /// </summary>
    static void Pool(Vector2 centre, Vector2 size)
    {
        Tile("left bank", centre + new Vector2(-size.X / 2 - 0.25f, 0), new(0.5f, size.Y));
        Tile("right bank", centre + new Vector2(size.X / 2 + 0.25f, 0), new(0.5f, size.Y));
        Tile("bottom", centre - new Vector2(0, size.Y / 2 + 0.25f), new(size.X + 1, 0.5f));
        SceneObject water = new("water") { Layer = Layers.Water, Transform = { Position = centre } };
        SpriteRenderer picture = water.Add<SpriteRenderer>();
        (picture.Sprite, picture.Tiled, picture.Size, picture.Order) = (Resources.Load<Sprite>("world/water"), true, size, 100);
        picture.Color = new(1, 1, 1, 0.5f);
        // A trigger, so that bodies can sink in instead of standing on it.
        BoxCollider box = water.Add<BoxCollider>();
        (box.Size, box.IsTrigger) = (size, true);
        // Half the height, measured from the centre: the surface is the upper edge of the picture.
        water.Add<Water>().SurfaceLevel = size.Y / 2;
    }

    static RigidBody Crate(Vector2 centre, float mass)
    {
        SceneObject crate = new("crate") { Layer = Layers.Ground, Transform = { Position = centre } };
        crate.Add<SpriteRenderer>().Sprite = Resources.Load<Sprite>("world/crate");
        crate.Add<BoxCollider>().Size = new(0.9f);
        RigidBody body = crate.Add<RigidBody>();
        body.Mass = mass;
        return body;
    }

    static void Hang(RigidBody body, float breakForce)
    {
        HingeJoint rope = body.Owner.Add<HingeJoint>();
        // The pivot lies 1.5 above the body's centre.
        rope.Anchor = new(0, 1.5f);
        rope.BreakForce = breakForce;
    }

    /// <summary>Keeps a speed and is put back to its place: friction carries what lies on it.</summary>
    sealed class Belt : Component
    {
        Vector2 place;
        RigidBody body = null!;

        protected override void Started()
        {
            // Read once, after Tile has set the pose; both resets below return to it.
            place = Transform.LocalPosition;
            body = Owner.Add<RigidBody>();
            // Kinematic, so that the weight of the crates does not push it away.
            body.Type = BodyType.Kinematic;
        }

        protected override void Step()
        {
            // The velocity is there for the contacts, which drag the crates to the left. Setting
            // the place back each step cancels the way the belt itself would travel.
            body.Velocity = new(-1, 0);
            Transform.LocalPosition = place;
        }

        /// <summary>
        /// Done once more after the frame, so that the belt does not creep between steps.
        /// </summary>
        protected override void AfterFrame() => Transform.LocalPosition = place;
    }
}
