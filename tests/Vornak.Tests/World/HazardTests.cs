/*
 * Puts bodies, crates and glass into fire, furnace, saw, acid, water and snow, and checks who is
 * harmed, by how much and who is spared. Each test places its things on common ground, notes
 * health where needed, runs the world for a fixed time and compares. Expected losses are mostly
 * ranges, since the physics decides the exact moment of contact.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Tests.Body;
using Vornak.World;

namespace Vornak.Tests.World;

public sealed class HazardTests
{
    readonly BodyWorld world = new();

    public HazardTests() => world.Ground();

    static SceneObject Make(string template, float x, float y) => Template.Named(template).Create(new Vector2(x, y));

    /// <summary>
    /// The fuel of 30 outlasts the tests here, so a fire that vanishes was put out and did not burn
    /// down.
    /// </summary>
    static FireScript Burn(float x, float y)
    {
        FireScript fire = Make("Spawnables/FireParticle", x, y).Get<FireScript>()!;
        fire.fuel = 30;
        return fire;
    }

    [Fact]
    public void Fire_spreads_to_whoever_touches_it_but_not_to_robots()
    {
        BodyScript body = world.StandingBody();
        BodyScript robot = Template.Named("Enemies/RobotEnemy").Create(new Vector2(20, 0.92f)).GetInChildren<BodyScript>()!;
        robot.WakeUp();
        // Neither may be immune for a time, or the robot's unchanged health would prove nothing.
        body.fireImmunityTime = robot.fireImmunityTime = -1;
        float health = body.health, robotHealth = robot.health;
        Burn(0, 0);
        Burn(20, 0);
        world.Run(2);
        Assert.InRange(health - body.health, 5, 15);
        Assert.Equal(robotHealth, robot.health);
        Assert.NotEmpty(body.GetAllInChildren<FireScript>());
        Assert.Empty(robot.GetAllInChildren<FireScript>());
        // However many fires hurt a limb, it shows one flame.
        foreach (LimbScript limb in body.limbs)
            Assert.True(limb.GetAllInChildren<FireScript>().Count(f => f.Transform.Parent == limb.Transform && f.Get<ParticleSystem>() != null) <= 1);
    }

    [Fact]
    public void Fire_burns_crates_down_and_goes_out_in_water()
    {
        SceneObject crate = Make("Building/Crate", 0, 0.5f), water = Make("Building/Water", 20, 1);
        FireScript burning = Burn(0.8f, 0.5f), wet = Burn(20, 1);
        world.Run(0.4f);
        // It has as much fuel as the other fire, so only the water can have ended it within 0.4 s.
        Assert.True(wet == null);
        world.Run(8);
        Assert.True(crate == null);
        Assert.True(burning != null);
        Assert.True(water != null);
    }

    [Fact]
    public void A_furnace_swallows_loose_things_and_corpses_and_burns_the_living()
    {
        SceneObject furnace = Make("Building/Furnace", 0, 0.5f);
        // Four wide, so that both bodies and the falling crate end up in the same furnace.
        furnace.Transform.LocalScale = new(4, 1);
        BodyScript enemy = world.StandingBody(-1), player = world.StandingBody(1);
        (player.isPlayer, player.health, player.maxHealth) = (true, 1000, 1000);
        SceneObject crate = Make("Building/Crate", 0, 3);
        world.Run(0.2f);
        // The great health keeps the player alive, so that the burning can be measured and the
        // death below is one the test chooses.
        Assert.InRange(1000 - player.health, 10, 80);
        world.Run(2);
        Assert.True(crate == null);
        Assert.False(enemy.isAlive);
        Assert.False(enemy.Owner.IsActive);
        player.Death();
        world.Run(1);
        // The dead enemy was swallowed and made inactive, but the player's corpse must stay active
        // in the same furnace.
        Assert.True(player.Owner.IsActive);
    }

    [Fact]
    public void A_saw_cuts_bodies_now_and_then_and_wood_all_the_time()
    {
        SceneObject saw = Make("Building/Saw", 0, 0.4f);
        CrateScript crate = Make("Building/Crate", 0, 1.6f).Get<CrateScript>()!;
        world.Run(0.6f);
        float health = crate.health;
        world.Run(0.5f);
        // Wood is cut without pause, at about 25 health a second, hence some 12.5 in this half
        // second.
        Assert.InRange(health - crate.health, 11, 14);
        // Taken away so that the body dropped in its place meets the saw and not the crate.
        crate.Owner.Remove();
        BodyScript body = world.Body(0, 1.1f);
        body.health = body.maxHealth = 500;
        world.Run(0.25f);
        // A single cut of 25 in a quarter of a second. A second one would already leave 450.
        Assert.Equal(475, body.health, 1f);
        Assert.NotEqual(RagdollState.FullControl, body.controlState);
        Assert.True(saw.Transform.Find("Blood")!.Owner.Active);
    }

    [Fact]
    public void A_blow_stuns_those_who_have_stood_for_long()
    {
        BodyScript body = world.StandingBody();
        // Four seconds on its feet come first, because the stun concerns those who have stood for
        // long.
        world.Run(4);
        Make("Building/Saw", 0.8f, 0.7f);
        float down = 0;
        // Adds up the length of each frame in which the body can't move, and so measures the stun
        // wherever it begins within the two seconds.
        world.Run(2, () => down += body.CanMove() ? 0 : BodyWorld.FrameLength);
        Assert.InRange(down, 0.9f, 2);
    }

    [Theory]
    [InlineData("Building/Acid", 10)]
    [InlineData("Building/Water", 0)]
    public void Acid_eats_a_swimmer(string template, float perSecond)
    {
        WaterScript pool = Make(template, 0, 10).Get<WaterScript>()!;
        pool.Get<SpriteRenderer>()!.Size = new(30, 20);
        BodyScript body = world.Body(0, 8);
        (body.health, body.maxHealth, body.healthRegen, body.oxygen) = (1000, 1000, 0, 1000);
        // This second lets the body sink in before health is read. With no regeneration and plenty
        // of oxygen, what it loses afterwards is due to the pool alone.
        world.Run(1);
        float health = body.health;
        // For acid the expected loss is 2 * 10 * 9 / 15 = 12, and for water it is 0.
        world.Run(2);
        // A swimmer's arms follow the animation and are out of reach.
        Assert.Equal(2 * perSecond * 9 / 15, health - body.health, 0.5f);
    }

    [Fact]
    public void What_falls_into_water_splashes_and_floats()
    {
        Make("Building/Water", 0, 1.5f);
        SceneObject crate = Make("Building/Crate", 0, 8);
        bool splashed = false;
        // The splash is looked for in each frame, as it may be gone again when the run ends.
        world.Run(1.5f, () => splashed |= Find.All<ParticleSystem>().Any(p => p.Owner.Name.StartsWith("WaterSplash")));
        Assert.True(splashed);
        world.Run(4);
        Assert.InRange(crate.Transform.Position.Y, 2.7f, 3.4f);
    }

    [Fact]
    public void Snow_lies_on_what_has_no_fixed_roof()
    {
        // This is the fixed roof, a slab high above the crate at x 10.
        world.Ground(x: 10, top: 9, width: 4, height: 1);
        GameManager.main.snowIntensity = 1;
        SceneObject open = Make("Building/Crate", 0, 0.5f), roofed = Make("Building/Crate", 10, 0.5f), below = Make("Building/Crate", 20, 0.5f);
        // Lies on the crate below it. As it is loose and no fixed roof, the lower one gets its
        // snow all the same.
        Make("Building/Crate", 20, 1.5f);
        Make("Building/Water", 30, 5);
        SceneObject sunk = Make("Building/Crate", 30, 0.5f);
        // One frame is enough for the snow to be laid, and so short that nothing has moved from
        // its place.
        world.Frame();
        bool HasSnow(SceneObject thing) => thing.Transform.Find("Snow") != null;
        Assert.Equal((true, false, true, false), (HasSnow(open), HasSnow(roofed), HasSnow(below), HasSnow(sunk)));
    }

    [Fact]
    public void Glass_cracks_at_each_shot_and_then_shatters()
    {
        SceneObject pane = Make("Building/Glass", 0, 1);
        pane.Send("Damage", 14f);
        pane.Send("Damage", 14f);
        world.Frame();
        // Two hits of 14 leave two children on the pane, one crack for each. The third hit breaks
        // it.
        Assert.Equal(2, pane.Transform.ChildCount);
        pane.Send("Damage", 14f);
        world.Frame();
        Assert.True(pane == null);
        Assert.NotNull(Find.Named("GlassBreak(Clone)"));
    }
}
