/*
 * Checks swimming, floating, diving, drowning and wetness in a basin that the constructor builds
 * anew for each test. Height 0 is the surface and -8 the floor, so head and torso heights in the
 * assertions can be read as depths. Tests steer a body through its state and upVector (1 up, -1
 * down, 0 neither), run the world and measure either in each frame or at the end. Fill makes the
 * water volumes, for the constructor and for the test that replaces the one volume by three.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Body;

public class WaterTests
{
    readonly BodyWorld world = new();

    /// <summary>A basin 30 wide and 8 deep, its surface at 0.</summary>
    public WaterTests()
    {
        // The banks end at -25 + 10 = -15 and 25 - 10 = 15, which leaves the 30 units that the
        // water fills. Their tops stand 0.3 above the surface, and the floor is 40 wide so that it
        // runs on beneath both.
        world.Ground(x: -25, top: 0.3f, width: 20, height: 20);
        world.Ground(x: 25, top: 0.3f, width: 20, height: 20);
        world.Ground(top: -8, width: 40);
        Fill(new(0, -4), new(30, 8));
    }

    static SceneObject Fill(Vector2 middle, Vector2 size)
    {
        SceneObject water = new("Water") { Layer = Layers.Water, Tag = "Water", Transform = { Position = middle } };
        BoxCollider volume = water.Add<BoxCollider>();
        (volume.Size, volume.IsTrigger) = (size, true);
        // The level counts from the middle of the volume: half of 8 is 4, and 4 above the middle
        // at -4 is the surface at 0.
        water.Add<Water>().SurfaceLevel = size.Y / 2;
        return water;
    }

    [Fact]
    public void A_body_swims_wherever_it_is_steered_and_leaps_out()
    {
        BodyScript body = world.Body(feet: -3);
        world.Run(0.5f);
        Assert.Equal((true, true, RagdollState.HalfControl), (body.isInWater, body.headInWater, body.controlState));

        body.CurrentState = EntityState.MoveRight;
        world.Run(1.5f);
        Assert.InRange(body.mainTorso.Velocity.X, 3.5f, 6);
        // At angle 0 the torso is upright and at -90 its upper end points to the right, so this
        // range means lying in the direction of the swim. Wrapping first keeps an angle such as
        // 270 from failing.
        Assert.InRange(Angles.Wrap180(body.mainTorso.Transform.Angle), -110, -40);
        body.CurrentState = EntityState.Idle;
        body.upVector = -1;
        world.Run(0.8f);
        Assert.InRange(body.mainTorso.Velocity.Y, -6, -2);
        body.upVector = 1;
        // Begins below the basin's floor, so that the first measured height replaces it.
        float top = -10;
        world.Run(3, () => top = Math.Max(top, body.Transform.Position.Y));
        Assert.InRange(top, 1.5f, 4);
    }

    [Fact]
    public void Under_a_ceiling_faces_and_ears_stay_out_of_it()
    {
        // With its top at 0 and a height of 1 the ceiling's underside is at -1. A head whose
        // middle stays below -1.4 keeps clear of it, while -2 as the lower limit demands that the
        // body really rises to it.
        world.Ground(top: 0, width: 30, height: 1);
        BodyScript body = world.Body(feet: -4);
        body.upVector = 1;
        world.Run(2);
        // Measured only after 2 seconds of rising, then both while the body still pushes up and
        // after it stops, since its posture may change between the two.
        float highest = -10;
        world.Run(2, () => highest = Math.Max(highest, body.limbs[BodyScript.Head].Transform.Position.Y));
        body.upVector = 0;
        world.Run(2, () => highest = Math.Max(highest, body.limbs[BodyScript.Head].Transform.Position.Y));
        Assert.InRange(highest, -2, -1.4f);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Who_stops_swimming_treads_water_upright(bool isRight)
    {
        BodyScript body = world.Body(feet: -3);
        // Bodies start facing right, so the one that swims left is turned first.
        if (!isRight) body.SwitchDir(true);
        body.CurrentState = isRight ? EntityState.MoveRight : EntityState.MoveLeft;
        world.Run(1);
        body.CurrentState = EntityState.Idle;
        world.Run(3);
        LimbScript shin = body.limbs[BodyScript.NearShin];
        // The height of the shin's sideways axis changes as the leg swings, so the spread between
        // its lowest and highest value shows whether the legs are kicking.
        float least = 0, most = 0;
        world.Run(3, () =>
        {
            Assert.True(body.mainTorso.Transform.Up.Y > 0.8f);
            (least, most) = (Math.Min(least, shin.Transform.Right.Y), Math.Max(most, shin.Transform.Right.Y));
        });
        Assert.True(most - least > 0.2f, "the legs rest");
    }

    [Fact]
    public void Whoever_does_nothing_floats_for_minutes_with_the_head_out_and_still_dives()
    {
        List<BodyScript> bodies = [];
        for (int i = 0; i < 4; i++)
        {
            // Gives x of -13, -5, 3 and 11. The integer division puts the first two at -3 and the
            // others at -4, and as odd ones are turned, both directions occur at both depths.
            bodies.Add(world.Body(-13 + 8 * i, feet: -3 - i / 2));
            if (i % 2 == 1) bodies[i].SwitchDir(true);
        }
        // Time to settle; only afterwards must the head stay within 0.3 above the surface in each
        // frame.
        world.Run(20);
        world.Run(300, () => Assert.All(bodies, static body => Assert.InRange(body.headTransform.Position.Y, 0, 0.3f)));
        Assert.All(bodies, static body => Assert.Equal((30, RagdollState.HalfControl), (body.oxygen, body.controlState)));
        foreach (BodyScript body in bodies) body.upVector = -1;
        world.Run(2);
        Assert.All(bodies, static body => Assert.InRange(body.headTransform.Position.Y, -8, -4));
    }

    [Fact]
    public void Where_waters_touch_a_body_floats_and_dives_as_in_one()
    {
        // The constructor's water has to go first, or it would overlap the three volumes. These
        // meet at x = 0 and at height -4, so the lower one has its own surface level in the middle
        // of the water.
        Find.All<Water>().Single().Owner.Remove();
        Fill(new(-7.5f, -2), new(15, 4));
        Fill(new(7.5f, -2), new(15, 4));
        Fill(new(0, -6), new(30, 4));
        BodyScript body = world.Body(feet: -3);
        world.Run(10);
        Assert.InRange(body.headTransform.Position.Y, 0, 0.3f);
        // The body floats right on the seam between the two upper volumes, and must not be pushed
        // to either side by it.
        Assert.InRange(body.mainTorso.Position.X, -0.5f, 0.5f);
        body.upVector = -1;
        world.Run(2.5f);
        Assert.InRange(body.headTransform.Position.Y, -8, -5);
    }

    [Fact]
    public void Turning_round_under_water_moves_no_limb()
    {
        BodyScript body = world.Body(feet: -3);
        body.CurrentState = EntityState.MoveRight;
        world.Run(1);
        // Vector2 is a value type, so these are copies that the turn can't change. No frame runs
        // before the comparison, which leaves the turn itself as the only thing that could move a
        // limb.
        Vector2[] places = [.. body.limbs.Select(static l => l.Transform.Position)];
        body.SwitchDir(false);
        Assert.False(body.isRight);
        for (int i = 0; i < places.Length; i++) Assert.Equal(0, Vector2.Distance(places[i], body.limbs[i].Transform.Position), 0.001f);
        // Limbs that were left straining against their joints would fling the body about in the
        // next frames.
        world.Run(0.3f);
        Assert.InRange(body.mainTorso.Velocity.Length(), 0, 8);
    }

    [Fact]
    public void A_burn_cools_in_seconds_as_long_as_the_body_drips()
    {
        // Both stand on the banks, outside the water, so the dripping alone makes the difference.
        BodyScript wet = world.StandingBody(-20, 0.3f), dry = world.StandingBody(20, 0.3f);
        (wet.burnIntensity, wet.waterDripAmount, dry.burnIntensity) = (1, 1, 1);
        world.Run(2);
        // A burn on a dripping body fades by about 0.1 a second: from 1 to 0.8 in 2 seconds.
        Assert.Equal(0.8f, wet.burnIntensity, 0.02f);
        Assert.Equal(1, dry.burnIntensity, 0.02f);
    }

    [Fact]
    public void Without_air_a_body_drowns()
    {
        BodyScript body = world.Body(feet: -7);
        // Without steering down the body would float up and breathe.
        body.upVector = -1;
        // Each wait begins where the one before ended, so their order matters and the ranges below
        // are lengths of single phases, not times since the start.
        float outOfBreath = world.Until(() => body.oxygen < 0, 30), unconscious = world.Until(() => !body.IsConsc(), 10);
        float dead = world.Until(() => !body.isAlive, 20);
        Assert.InRange(outOfBreath, 19, 21.5f);
        Assert.InRange(unconscious, 1, 3);
        Assert.InRange(dead, 1, 5);
    }
}
