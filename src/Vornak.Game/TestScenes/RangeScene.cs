using Vornak.Engine.Interface;

namespace Vornak;

/// <summary>
/// The shooting range: every weapon on the wall to the left, to the right targets on terraces at 6, 12, 20 and 30 units,
/// blocks of each surface above them, water, a lamp, and things that break. Taken weapons and dead targets come again.
/// </summary>
static class RangeScene
{
    static readonly (float Distance, float Height)[] terraces = [(6, 0), (12, 1.6f), (20, 3.6f), (30, 6)];

    static readonly string[] surfaces = ["WhiteTile", "MetalTile", "WoodTile", "GravelTile", "SnowTile", "IceTile"];

    static readonly (string, float, float)[] things =
        [("Crate", 8.2f, 0.5f), ("SteelBarrel", 9.3f, 0.5f), ("ExplodingBarrel", 10.2f, 0.5f), ("Glass", 15.5f, 2.6f)];

    public static void Build(Scene _)
    {
        TestScenes.PrepareEffects();
        new SceneObject("Light").Add<GlobalLight>().Color = new(0.42f, 0.45f, 0.52f);
        TestScenes.AddBox("WhiteTileBackground", new(10, 6), new(64, 16));
        TestScenes.AddBox("WhiteTile", new(-12.5f, -6), new(25, 12));
        TestScenes.AddBox("WhiteTile", new(1.75f, -7), new(3.5f, 10));
        TestScenes.AddBox("Water", new(1.75f, -1.1f), new(3.5f, 1.8f));
        TestScenes.AddBox("WhiteTile", new(23.5f, -6), new(40, 12));
        TestScenes.AddBox("WhiteTile", new(-24, 6), new(4, 20));
        TestScenes.AddBox("WhiteTile", new(43, 6), new(6, 20));
        TestScenes.AddBox("WhiteTile", new(9, 14.5f), new(64, 3));
        foreach ((float distance, float height) in terraces) AddTarget(distance, height);
        for (int i = 0; i < surfaces.Length; i++) TestScenes.AddBox(surfaces[i], new(5 + 2.6f * i, 9), new(2, 2));
        foreach ((string thing, float x, float y) in things) Template.Named("Building/" + thing).Create(new Vector2(x, y));
        foreach (float x in (float[])[-14, -4, 9, 25]) Template.Named("Decor/HangingLamp").Create(new Vector2(x, 13));

        IReadOnlyList<WeaponPreset> weapons = Resources.LoadAll<WeaponPreset>("Weapons");
        for (int i = 0; i < weapons.Count; i++)
        {
            SceneObject hook = new("Hook") { Transform = { Position = new(-3 - 1.35f * i, i % 2 == 0 ? 0.7f : 1.5f) } };
            hook.Add<Hook>().Weapon = weapons[i];
        }
        Template.Named("Base/Play").Create(new Vector2(-1.5f, 1));
    }

    static void AddTarget(float distance, float height)
    {
        if (height > 0) TestScenes.AddBox("WhiteTile", new(distance + 2, height / 2), new(5, height));
        SceneObject target = new("Target") { Transform = { Position = new(distance, height + 0.95f) } };
        target.Add<Target>();
        WorldText sign = Template.Named("Building/Text").Create(new Vector2(distance + 1.6f, height + 1.2f)).Get<WorldText>()!;
        sign.Text = $"{distance}";
    }

    /// <summary>Keeps a weapon on the wall until somebody takes it, and hangs up another one.</summary>
    sealed class Hook : Component
    {
        public WeaponPreset Weapon = null!;
        DroppedWeapon? hanging;
        float untilNext;

        protected override void Frame()
        {
            untilNext -= Time.Delta;
            if (hanging != null && hanging.stats != Weapon)
            {
                // What was put in its place falls.
                hanging.Get<RigidBody>()!.Type = BodyType.Dynamic;
                hanging = null;
            }
            if (hanging != null || untilNext > 0) return;
            SceneObject made = Template.Named("Spawnables/PickupWeapon").Create(Transform.Position);
            made.Get<RigidBody>()!.Type = BodyType.Kinematic;
            hanging = made.Get<DroppedWeapon>()!;
            hanging.ChangeWeapon(Weapon, Weapon.magSize);
            untilNext = 2;
        }
    }

    /// <summary>A body that stands there and takes it. Some seconds after its death the next one comes.</summary>
    sealed class Target : Component
    {
        const float Pause = 4;

        BodyScript? body;
        float deadFor;

        protected override void Frame()
        {
            if (body is { isAlive: true }) return;
            deadFor += Time.Delta;
            if (body != null && deadFor < Pause) return;
            body?.Transform.Parent!.Owner.Remove();
            deadFor = 0;
            body = TestScenes.AddBody(Transform.Position);
            body.Get<BodyWepPickup>()?.Remove();
            body.WakeUp();
            body.SwitchDir(true);
            body.ChangeToUnarmed();
        }
    }
}
