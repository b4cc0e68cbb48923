/*
 * Throws crowds of bodies about and checks that they get up, stay whole, or come to rest when
 * dead. Since throws are random, the assertions bound the whole crowd: the longest wait, the
 * median joint gap, or the share that has risen. ThrowFifty prepares the crowd for several tests;
 * others place their own bodies over walls, beams or a push zone. Time limits are checked through
 * the number that Until returns, which must stay well below the limit passed in.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Tests.World;
using Vornak.World;

namespace Vornak.Tests.Body;

public class FallingTests
{
    const int Bodies = 50;

    readonly BodyWorld world = new();

    /// <summary>Thrown down at random, with one limb hit.</summary>
    List<BodyScript> ThrowFifty(float slope)
    {
        world.Ground(angle: slope, width: 4000);
        List<BodyScript> bodies = [];
        for (int i = 0; i < Bodies; i++)
        {
            float x = i * 25;
            // Lifts the start to match the slope: at 20 degrees and x = 50 the ground is 18.2 up,
            // so the feet start at 18.7, half a unit above it.
            BodyScript body = world.Body(x, feet: 0.5f + x * MathF.Tan(slope * Angles.ToRadians));
            if (Chance.Happens(0.5f)) body.SwitchDir(true);
            bodies.Add(body);
        }
        world.Run(0.5f);
        foreach (BodyScript body in bodies)
        {
            // Speeds up to 9 are turned by 0 to 180 degrees, so the throw goes sideways or up and
            // not into the ground.
            body.rb.Velocity = body.lastMoveDir = Angles.Turn(new(Chance.Range(0f, 9), 0), Chance.Range(0f, 180));
            body.shockTime = 0.5f;
            body.EnterHalfControl();
            RigidBody hit = body.limbs[Chance.Range(8, 14)].rb;
            // Scaling by mass gives a light hand and a heavy thigh the same change of speed, 8
            // units a second.
            hit.AddImpulse(Angles.Turn(new(8 * hit.Mass, 0), Chance.Range(0f, 360)));
        }
        return bodies;
    }

    [Theory]
    [InlineData(0)]
    [InlineData(20)]
    [InlineData(-20)]
    public void Whoever_falls_gets_up_within_two_seconds_of_lying_still(float slope)
    {
        List<BodyScript> bodies = ThrowFifty(slope);
        Dictionary<BodyScript, float> lying = bodies.ToDictionary(static b => b, static _ => 0f);
        HashSet<BodyScript> standing = [];
        List<float> stretches = [];
        world.Run(8, () =>
        {
            foreach (BodyScript body in bodies)
            {
                // Once seen in full control, a body is out of the count for good, even if it
                // should fall again later.
                if (standing.Contains(body)) continue;
                // Only frames of lying still add up: on the ground, with shockTime already run
                // down below 0.4 from 0.5, and hardly moving sideways. Time in the air or sliding
                // downhill does not count against the two seconds.
                if (body.controlState == RagdollState.FullControl) standing.Add(body);
                else if (body.grounded && body.shockTime < 0.4f && MathF.Abs(body.rb.Velocity.X) < 3.3f) lying[body] += BodyWorld.FrameLength;
                if (!standing.Contains(body)) stretches.AddRange(body.limbs.Where(static l => l.rb.Simulated).Select(JointGap.Of));
            }
        });
        // Sorting puts the median in the middle and the widest gap at the end. The median shows
        // that joints usually hold tight, while the last value allows a brief stretch up to 0.12.
        stretches.Sort();
        Assert.Equal(Bodies, standing.Count);
        Assert.InRange(lying.Values.Max(), 0, 2);
        Assert.InRange(stretches[stretches.Count / 2], 0, 0.02f);
        Assert.InRange(stretches[^1], 0, 0.12f);
    }

    [Fact]
    public void Nobody_is_torn_apart_by_the_ground_however_fast_the_fall()
    {
        for (int round = 0; round < 6; round++)
        {
            // This local world hides the field, so every round has ground and bodies of its own.
            BodyWorld world = new(round + 1);
            world.Ground(width: 4000, height: 8);
            // Walls 4 wide rise 10 above the floor at x = -335 to 325, centred on odd fives such
            // as 25 and 85. Bodies start within 2 of a multiple of ten, so they begin at least 1
            // unit from a wall's face.
            for (int i = -6; i < 6; i++) world.Ground(x: i * 60 + 25, top: 10, width: 4, height: 12);
            List<BodyScript> bodies = [];
            for (int i = 0; i < 40; i++) bodies.Add(world.Body(-200 + i * 10 + Chance.Range(-2f, 2), feet: Chance.Range(2f, 5)));
            world.Run(0.05f);
            foreach (BodyScript body in bodies)
            {
                // So much health keeps the hard impacts from killing anybody, which would end the
                // test of living bodies early.
                body.health = body.stamina = body.maxHealth = 100000;
                body.shockTime = 3;
                body.rb.Velocity = body.lastMoveDir = Angles.Turn(new(Chance.Range(15f, 35), 0), Chance.Range(-180f, 0));
                body.EnterHalfControl();
            }
            // Checked in every frame: a body may sink into the ground briefly, but for no more
            // than 4 frames on end.
            world.Run(4, () => Assert.All(bodies, static body => Assert.InRange(body.framesInGround, 0, 4)));
        }
    }

    [Fact]
    public void Whoever_is_caught_between_beams_gets_free()
    {
        world.Ground(top: -4, width: 2000);
        List<BodyScript> bodies = [];
        for (int i = 0; i < Bodies; i++)
        {
            // Seven thin beams, 0.85 apart, span 2.55 to either side of the body and leave gaps of
            // 0.75 for limbs to drop into. The next body is 12 away, out of reach of these beams.
            for (int beam = -3; beam < 4; beam++) world.Ground(i * 12 + beam * 0.85f, width: 0.1f, height: 0.1f);
            BodyScript body = world.Body(i * 12, feet: 0.2f);
            body.shockTime = 1;
            body.EnterHalfControl();
            body.mainTorso.AddAngularImpulse(Chance.Range(-3f, 3));
            bodies.Add(body);
        }
        // All 50 must be in full control at the same moment, so one body that stays caught fails
        // the test.
        Assert.InRange(world.Until(() => bodies.TrueForAll(static b => b.controlState == RagdollState.FullControl), 15), 0, 12);
    }

    /// <summary>Crawling on must not keep a body down, least of all downhill, where each hop carries it far.</summary>
    [Fact]
    public void Whoever_wants_to_run_on_gets_up_nearly_as_soon()
    {
        List<BodyScript> bodies = ThrowFifty(slope: -15);
        foreach (BodyScript body in bodies) body.CurrentState = EntityState.MoveRight;
        // Integer division makes the bar 37, so at least 38 of the 50 must be able to move at
        // once.
        Assert.InRange(world.Until(() => bodies.Count(static b => b.CanMove()) > Bodies * 3 / 4, 10), 0, 3);
    }

    [Fact]
    public void A_draught_does_not_carry_the_knocked_down_for_ever()
    {
        // No ground is laid here, so the body can only recover in the air, held up by the zone's
        // upward force.
        Placed.Part<PushZoneScript>("Triggers/PushZone", 0, 10, new() { size = new(8, 20), force = new(0, 28) });
        BodyScript body = world.Body(feet: 8);
        body.shockTime = 1;
        body.EnterHalfControl();
        Assert.InRange(world.Until(() => body.CanMove(), 20), 1, 4);
        Assert.False(body.grounded);
    }

    [Fact]
    public void Whoever_hangs_in_a_grip_does_not_get_free_by_standing_up()
    {
        BodyScript body = world.Body(feet: 8);
        body.shockTime = 0.2f;
        body.EnterHalfControl();
        // A joint on the torso acts as the grip. The shock is over after 0.2 seconds, so during
        // the rest of the 5 it is the joint that must keep the body down.
        body.mainTorso.Owner.Add<HingeJoint>();
        world.Run(5);
        Assert.Equal(RagdollState.HalfControl, body.controlState);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(20)]
    public void The_dead_come_to_rest_and_sleep(float slope)
    {
        List<BodyScript> bodies = ThrowFifty(slope);
        foreach (BodyScript body in bodies)
        {
            body.deathTwitch = body.deathVomit = false;
            body.Death();
        }
        // One waking limb or tail base is enough to keep the wait going.
        float slept = world.Until(() => bodies.TrueForAll(static b => !b.rb.IsAwake && b.limbs.TrueForAll(static l => !l.rb.IsAwake) && b.tailBases.TrueForAll(static t => !t.IsAwake)), 15);
        Assert.InRange(slept, 0, 12);
        Assert.All(bodies, static b => Assert.False(b.isAlive));
    }

    [Fact]
    public void Who_dies_standing_falls_full_length()
    {
        world.Ground(width: 4000);
        List<BodyScript> bodies = [];
        for (int i = 0; i < Bodies; i++) bodies.Add(world.Body(i * 10));
        world.Run(1);
        foreach (BodyScript body in bodies) body.Death();
        world.Run(4);
        // Measures the sideways spread of the limbs: a body that sinks into a heap stays narrow,
        // one that topples over spans more than 1.2.
        int stretched = bodies.Count(static b => b.limbs.Max(static l => l.Transform.Position.X) - b.limbs.Min(static l => l.Transform.Position.X) > 1.2f);
        Assert.InRange(stretched, Bodies * 3 / 4, Bodies);
    }
}
