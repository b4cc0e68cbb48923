/*
 * Builds a playground for trying out body movement by hand. Build sets up the managers first, then
 * ground, ceiling, platform and water, and last the bodies, of which one gets a BodyDriver. Each
 * frame the driver turns keys and pointer into fields and calls on its BodyScript, and afterwards
 * moves the camera after it. Shuttle moves the platform to and fro in the physics steps.
 */
namespace Vornak;

/// <summary>
/// Everything a body can do: slopes, a drop of ten units, water, ledges, a low ceiling and a moving platform, with three
/// others to run into. A and D run, W jumps or swims up, S crouches or swims down, F kicks, R falls over, K dies; the body
/// faces and looks at the pointer.
/// </summary>
static class BodyScene
{
    /// <summary>
    /// Runs along the surface from left to right and closes along the bottom at -14. Collider and
    /// picture both take these points, so what is seen is what is stood on. The slopes rise by
    /// about 20 and 30 degrees; the steps at 40 and 44 are 2.24 and 2.4 high.
    /// </summary>
    static readonly Vector2[] terrain =
    [
        new(-32, 9), new(-28, 9), new(-28, 0), new(0, 0), new(8, 2.9f), new(11, 2.9f), new(17, 6.36f), new(21, 6.36f),
        new(21, -3.64f), new(26, -3.64f), new(26, -8), new(34, -8), new(34, -3.64f), new(40, -3.64f), new(40, -1.4f),
        new(44, -1.4f), new(44, 1), new(60, 1), new(60, -3), new(72, -3), new(72, 1), new(80, 1), new(80, 9), new(84, 9),
        new(84, -14), new(-32, -14),
    ];

    public static void Build()
    {
        new SceneObject("ResourceManager").Add<ResourceManager>();
        // Must be set before a body is added, because ChangeToUnarmed takes its weapon from
        // GameManager.main.
        new SceneObject("GameManager").Add<GameManager>().unarmedWep = Resources.Load<WeaponPreset>("unarmed")!;
        new SceneObject("Light").Add<GlobalLight>();
        AddTerrain();
        // The underside lies at 2.9 over a floor at 1, which leaves 1.9 to pass through.
        AddTile("Ceiling", new(50, 3.4f), new(6, 1), "world/tile");
        AddPlatform(new(62, 0), new(69, 0));
        // Fills the basin between 26 and 34 from its floor at -8 up to -4, a little below the rim
        // at -3.64.
        AddWater(new(30, -6), new(8, 4));

        SceneObject player = AddBody(-4);
        player.Add<BodyDriver>();
        foreach (float x in (float[])[-20, -14, 4]) AddBody(x);
    }

    static SceneObject AddBody(float x)
    {
        // Left of zero the floor is at 0. At x = 4 the slope has already risen to 1.45, so a body
        // there starts higher to stay clear of it.
        SceneObject made = Template.Named("Enemies/BaseEnemy").Create(new Vector2(x, x > 0 ? 3 : 1));
        BodyScript body = made.GetInChildren<BodyScript>()!;
        body.WakeUp();
        body.ChangeToUnarmed();
        return made;
    }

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

    static void AddPlatform(Vector2 from, Vector2 to)
    {
        SceneObject platform = AddTile("Platform", from, new(3, 0.5f), "world/tile-steel");
        platform.Add<RigidBody>().Type = BodyType.Kinematic;
        // Only the horizontal ends are handed on; the height stays that of the starting point.
        Shuttle shuttle = platform.Add<Shuttle>();
        (shuttle.From, shuttle.To) = (from.X, to.X);
    }

    static void AddWater(Vector2 centre, Vector2 size)
    {
        SceneObject water = AddTile("Water", centre, size, "world/water");
        // AddTile makes solid ground; layer, tag and trigger turn it into something that bodies
        // can sink into.
        water.Layer = Layers.Water;
        water.Tag = "Water";
        water.Get<BoxCollider>()!.IsTrigger = true;
        water.Get<SpriteRenderer>()!.SortingLayer = SortingLayer.Foreground;
        // Half the height reaches from the centre to the top edge: 4 / 2 = 2 above -6 is -4.
        water.Add<Water>().SurfaceLevel = size.Y / 2;
    }

    sealed class Shuttle : Component
    {
        public float From, To;
        float direction = 1;

        protected override void Step()
        {
            if (Transform.Position.X > To) direction = -1;
            if (Transform.Position.X < From) direction = 1;
            // Set anew in every step. Between the ends the direction stays as it was, and it turns
            // only once an end has been passed, so From must be less than To. The 7 units here
            // take about 3.5 seconds each way.
            Get<RigidBody>()!.Velocity = new(2 * direction, 0);
        }
    }

    /// <summary>Keys and pointer to the intent of a body, and a camera that keeps it in view.</summary>
    sealed class BodyDriver : Component
    {
        BodyScript body = null!;
        Camera camera = null!;

        protected override void Started()
        {
            // The driver sits on the template's root, while the body may lie deeper within it.
            body = GetInChildren<BodyScript>()!;
            body.isPlayer = true;
            camera = new SceneObject("Camera").Add<Camera>();
            camera.Background = new(0.35f, 0.4f, 0.45f);
            camera.Transform.Position = body.Transform.Position;
        }

        protected override void Frame()
        {
            // Both keys together cancel out to 0, which leaves the body idle.
            int Axis(Key less, Key more) => (Keyboard.Held(more) ? 1 : 0) - (Keyboard.Held(less) ? 1 : 0);
            body.CurrentState = Axis(Key.A, Key.D) switch { 1 => EntityState.MoveRight, -1 => EntityState.MoveLeft, _ => EntityState.Idle };
            body.upVector = Axis(Key.S, Key.W);
            body.isCrouching = Keyboard.Held(Key.S);
            body.isWalking = Keyboard.Held(Key.LeftShift);
            if (Keyboard.WentDown(Key.W)) body.Jump();
            // S also crouches and swims down while held; this call does nothing unless the body
            // hangs on a ledge.
            if (Keyboard.WentDown(Key.S)) body.DropLedge();
            if (Keyboard.WentDown(Key.F)) body.Kick();
            if (Keyboard.WentDown(Key.R))
            {
                body.shockTime = 1;
                body.EnterHalfControl();
            }
            if (Keyboard.WentDown(Key.K)) body.Death();
            LookAtPointer();
        }

        void LookAtPointer()
        {
            body.targetLookPos = camera.ScreenToWorld(Mouse.Position);
            Vector2 aim = body.targetLookPos - body.Arms.Position;
            // Negative means the pointer is behind the body. The margin of 0.2 keeps it from
            // turning back and forth while the pointer is right above or below the arms.
            if (aim.X * body.Facing < -0.2f) body.SwitchDir(false);
            // Facing is read after the possible turn. Facing left, an aim of (-3, 1) becomes (3,
            // -1), so the angle is measured from the way the body faces.
            body.armRotation = Angles.Of(aim * body.Facing);
        }

        /// <summary>
        /// Closes a share of the gap, a tenth at 60 frames per second, so the camera trails softly
        /// and slows as it nears the body.
        /// </summary>
        protected override void AfterFrame() =>
            camera.Transform.Position = Maths.Lerp(camera.Transform.Position, body.Transform.Position, 6 * Time.Delta);
    }
}
