/*
 * Drops, shoots, throws and burst-tests crates, barrels and pallets in a small physical world, and
 * checks the weapons they hold, the spawners that make them and the rest they take far from the
 * camera. Objects come from templates by name, and most tests then run the world for a set time
 * and look at what is left. A removed object compares equal to null, which is how the tests see
 * that something broke. Some results are read with no frame in between, because they must already
 * hold when Damage returns.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Tests.Body;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.World;

public sealed class CrateTests
{
    /// <summary>
    /// xUnit makes a new instance of the class for each case, so no case inherits the world or the
    /// ground of another.
    /// </summary>
    readonly BodyWorld world = new();

    public CrateTests() => world.Ground();

    static CrateScript Make(string template, float x, float y, float angle = 0) =>
        Template.Named(template).Create(new Vector2(x, y), angle).Get<CrateScript>()!;

    static int Count(string name) => Find.All<RigidBody>().Count(b => b.Owner.Name.StartsWith(name));

    /// <summary>
    /// The rows stand for three outcomes: 0.5 leaves the crate silent and whole, 5 and 30 are heard
    /// and cost health, and 20 breaks the plain crate.
    /// </summary>
    [Theory]
    [InlineData("Building/Crate", 0.5f, false)]
    [InlineData("Building/Crate", 20, true)]
    [InlineData("Building/SmallCrate", 5, false)]
    [InlineData("Building/MetalCrate", 30, false)]
    public void High_falls_break_crates(string template, float height, bool breaks)
    {
        CrateScript crate = Make(template, 0, height + 0.6f);
        float health = crate.health;
        // Read before the fall, since the crate may be gone by the time its sound is looked for.
        AudioClip? blow = crate.crateHit;
        bool isHeard = false;
        // Asked in every frame, because the sound may have ended long before the three seconds are
        // over.
        world.Run(3, () => isHeard |= Find.All<AudioSource>().Any(source => source.Clip == blow));
        Assert.Equal((breaks, height > 2), (crate == null, isHeard));
        if (!breaks) Assert.Equal(height > 2, crate!.health < health);
    }

    [Fact]
    public void A_row_of_barrels_goes_off_together()
    {
        // The row stands at 0, 3, 6 and 9, so the barrel at 30 is 21 away from the nearest blast
        // and must keep its full health of 20.
        CrateScript[] barrels = [.. Enumerable.Range(0, 4).Select(i => Make("Building/ExplodingBarrel", i * 3, 0.5f))];
        CrateScript far = Make("Building/ExplodingBarrel", 30, 0.5f);
        world.Run(0.5f);
        // Only the first barrel is hit, with 25 against a health of 20. The others can burst only
        // through their neighbours.
        barrels[0].Owner.Send("Damage", 25f);
        world.Run(1);
        Assert.All(barrels, barrel => Assert.True(barrel == null));
        Assert.Equal(20, far.health);
    }

    /// <summary>A stack that overflows ends the game. Some have a small one.</summary>
    [Fact]
    public void A_store_of_barrels_is_not_too_deep_for_the_stack()
    {
        // Fifteen rows of sixty, 1.2 apart. Number 61, for example, has column 1 and row 1 and so
        // stands at (-34.8, 1.8).
        CrateScript[] barrels = [.. Enumerable.Range(0, 900).Select(i => Make("Building/ExplodingBarrel", i % 60 * 1.2f - 36, i / 60 * 1.2f + 0.6f))];
        world.Run(0.1f);
        // The chain runs on a thread with only 128 KB of stack, so a blast that called the next
        // one within itself 900 deep would run out of it.
        Thread blast = new(() => barrels[0].Damage(25), maxStackSize: 128 * 1024);
        blast.Start();
        blast.Join();
        // No frame runs after the join, so the single call to Damage must have marked all 900
        // barrels by itself.
        Assert.All(barrels, static barrel => Assert.True(barrel.destroyed));
    }

    [Fact]
    public void A_barrel_shows_how_near_it_is_to_bursting()
    {
        CrateScript barrel = Make("Building/ExplodingBarrel", 0, 0.5f);
        HashSet<Sprite> pictures = [];
        // The picture is taken before each hit, at a health of 20, 16, 12, 8 and 4. The set drops
        // repeats, so a count of five means that each step looks different. The fifth hit comes
        // after the last picture.
        for (int hit = 0; hit < 5; hit++)
        {
            world.Frame();
            pictures.Add(barrel.Get<SpriteRenderer>()!.Sprite!);
            barrel.Damage(4);
        }
        Assert.Equal(5, pictures.Count);
    }

    [Fact]
    public void A_pallet_breaks_into_halves_that_fly_on()
    {
        CrateScript pallet = Make("Building/Pallet", 0, 20);
        world.Frame();
        // Set just before the blow, so that gravity has no frame in which to change the speed the
        // halves should take over.
        pallet.rb.Velocity = new(9, 3);
        pallet.rb.AngularVelocity = 40;
        pallet.Damage(20);
        RigidBody[] halves = [.. Find.All<RigidBody>().Where(b => b.Owner.Name.EndsWith("half"))];
        Assert.Equal(2, halves.Length);
        Assert.All(halves, half => Assert.Equal((new Vector2(9, 3), 40), (half.Velocity, MathF.Round(half.AngularVelocity))));
        world.Frame();
        Assert.True(pallet == null);
        // The bracket matches a name such as Pallet(Clone) but not one that merely begins with
        // Pallet.
        Assert.Equal(0, Count("Pallet("));
    }

    /// <summary>
    /// The second row throws too slowly and the third turns off damage by crates for this body.
    /// Both must leave it unhurt and in control.
    /// </summary>
    [Theory]
    [InlineData(14, true, true)]
    [InlineData(5, true, false)]
    [InlineData(14, false, false)]
    public void A_thrown_crate_knocks_a_body_down(float speed, bool isHurtByCrates, bool isHurt)
    {
        BodyScript body = world.StandingBody();
        body.crateDamage = isHurtByCrates;
        CrateScript crate = Make("Building/MetalCrate", -4, 0.9f);
        world.Run(0.1f);
        // At a speed of 14 the crate needs about 0.3 s for the 4 units to the body, well within
        // the run of 0.8 s.
        crate.rb.Velocity = new(speed, 2);
        // It comes from behind, and the tail must not break it.
        crate.health = 10;
        world.Run(0.8f);
        Assert.Equal(isHurt, body.health < 50);
        Assert.Equal(isHurt, body.controlState != RagdollState.FullControl);
    }

    /// <summary>
    /// Ground breaks the crate only in the first row. The tag Platform on the ground or an id of 1
    /// on the crate spares it.
    /// </summary>
    [Theory]
    [InlineData(0, "", true)]
    [InlineData(0, "Platform", false)]
    [InlineData(1, "", false)]
    public void A_crate_inside_the_ground_breaks(int unbreakable, string tagOfGround, bool breaks)
    {
        // A second block of ground with its top at 20 encloses the crate, whose middle lies 2
        // below that.
        world.Ground(top: 20, width: 4, tag: tagOfGround);
        CrateScript crate = Make("Building/Crate", 0, 18);
        crate.TakeFrom(new LevelPart { id = unbreakable, activId = 1 });
        world.Run(0.4f);
        Assert.Equal(breaks, crate == null);
    }

    [Fact]
    public void Crates_hold_weapons_of_their_power_but_in_a_mission_only_after_the_first_kill()
    {
        GameManager.main.allWeapons.AddRange(Resources.LoadAll<WeaponPreset>("Weapons"));
        MissionManager mission = new SceneObject("Mission").Add<MissionManager>();
        void BreakOne()
        {
            CrateScript crate = Make("Building/MilitaryCrate", 0, 0.5f);
            world.Frame();
            crate.Damage(60);
            world.Frame();
        }
        // With no kill yet, this crate must drop nothing, which is why the count further down is
        // ten and not eleven.
        BreakOne();
        Assert.Empty(Find.All<DroppedWeapon>());
        mission.killAmount = 1;
        // Ten crates rather than one, so that the range of power is checked on several drops.
        for (int i = 0; i < 10; i++) BreakOne();
        Assert.Equal(10, Find.All<DroppedWeapon>().Count());
        Assert.All(Find.All<DroppedWeapon>(), weapon => Assert.InRange(weapon.stats!.powerLevel, 2, 3));
        // This is static and would outlast the test, so a mission left here could change what
        // crates do in the next one.
        MissionManager.main = null;
    }

    [Fact]
    public void A_spawner_fills_its_place_whenever_it_is_free()
    {
        MiniCrateSpawner spawner = Template.Named("Building/CrateSpawner").Create(new Vector2(0, 1)).Get<MiniCrateSpawner>()!;
        spawner.TakeFrom(new LevelPart { force = new(1, 0) });
        // A crate that still sits in the place holds back the next one, so there is just one after
        // 3.5 s.
        world.Run(3.5f);
        CrateScript only = Assert.Single(Find.All<CrateScript>());
        // Moving it 5 to the side frees the place, and within 1.2 s a second crate must appear.
        only.Transform.Position = new(5, 0.3f);
        world.Run(1.2f);
        Assert.Equal(2, Find.All<CrateScript>().Count());
    }

    /// <summary>Its things would rest there and leave the place free.</summary>
    [Fact]
    public void What_falls_out_of_a_hatch_tumbles_into_a_heap_and_not_onto_a_tower()
    {
        Template.Named("Building/CrateSpawner").Create(new Vector2(0, 6)).Get<MiniCrateSpawner>()!.TakeFrom(new LevelPart { force = new(2, 0) });
        world.Run(60);
        CrateScript[] crates = Find.All<CrateScript>();
        Assert.InRange(crates.Length, 20, 30);
        // The last two are left out because a crate fresh from the hatch at 6 may still be
        // falling. This counts on Find.All listing the newest last.
        Assert.All(crates.SkipLast(2), static crate => Assert.InRange(crate.Transform.Position.Y, 0, 2.5f));
    }

    [Fact]
    public void A_spawner_far_away_makes_no_pile()
    {
        Template.Named("Building/CrateSpawner").Create(new Vector2(60, 1)).Get<MiniCrateSpawner>()!.TakeFrom(new LevelPart { force = new(0.1f, 0) });
        world.Run(20);
        // Far crates become inactive, so a plain search would miss a pile. Counting the inactive
        // ones shows that none were made at all.
        Assert.Empty(Find.All<CrateScript>(includeInactive: true));
    }

    [Fact]
    public void Far_things_rest_and_come_back_as_they_were()
    {
        CrateScript crate = Make("Building/Crate", 60, 5);
        crate.Get<RigidBody>()!.Constraints = BodyConstraints.FreezeRotation;
        world.Run(2);
        // After two seconds the height is still exactly 5, so the crate stopped before it could
        // fall.
        Assert.Equal((false, false, 5), (crate.Active, crate.rb.Simulated, crate.Transform.Position.Y));
        // The view is now 10 away from the crate, near enough to wake it. It then falls to the
        // ground and must still have the constraint set before it rested.
        Vornak.Engine.Graphics.Camera.Main!.Transform.Position = new(50, 0);
        world.Run(2);
        Assert.Equal((true, true, BodyConstraints.FreezeRotation), (crate.Active, crate.rb.Simulated, crate.rb.Constraints));
        Assert.InRange(crate.Transform.Position.Y, 0.4f, 0.6f);
    }
}
