/*
 * Checks how a RigidBody moves, rests, turns and collides, and how it agrees with the Transform of
 * its owner. Ground, Crate, Step and Near come from PhysicsTest; a step lasts 0.02 seconds, so 50
 * steps at speed 5 make 5 units. Tests build a few bodies, give them velocities, forces or
 * targets, step the world and compare places. Gravity, time scale and log are static, and a test
 * that stops time or listens to the log undoes that itself.
 */
using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Physics;

public class BodyTests : PhysicsTest
{
    [Fact]
    public void A_fallen_crate_rests_without_a_gap_sleeps_in_place_and_wakes_when_its_ground_goes()
    {
        // The ground's top is at 0 and a crate is 1 high, so it rests at 0.5, and at -2.5 once the
        // ground is 3 lower.
        BoxCollider ground = Ground(new(0, -1), new(20, 2));
        RigidBody crate = Crate(new(0, 2));
        Step(150);
        Assert.False(crate.IsAwake);
        Assert.Equal(0.5f, crate.Position.Y, 0.003f);
        (Vector2, float, Vector2) atRest = (crate.Transform.Position, crate.Rotation, crate.Velocity);
        Step(100);
        // Compared without tolerance, as a sleeping body must not drift at all.
        Assert.Equal(atRest, (crate.Transform.Position, crate.Rotation, crate.Velocity));

        ground.Transform.Position -= new Vector2(0, 3);
        Step(100);
        Assert.Equal(-2.5f, crate.Position.Y, 0.01f);

        PhysicsWorld.Gravity = new(0, 25);
        Step(20);
        Assert.True(crate.Position.Y > -2);
    }

    [Fact]
    public void The_simulation_drags_no_loose_limb_along_but_code_moves_them_all()
    {
        PhysicsWorld.Gravity = default;
        RigidBody root = Crate(new(0, 0)), limb = Crate(new(3, 0));
        SceneObject hat = new("hat", limb.Transform) { Transform = { LocalPosition = new(0, 1) } };
        limb.Transform.Parent = root.Transform;
        (root.Velocity, limb.Velocity) = (new(0, 5), new(0, 1));
        // In this second each body goes by its own velocity, although limb is a child of root. The
        // hat has no body and follows limb.
        Step(50);
        Near(new(0, 5), root.Transform.Position);
        Near(new(3, 1), limb.Transform.Position);
        Near(new(3, 2), hat.Transform.Position);

        root.Transform.Position += new Vector2(10, 0);
        Near(new(13, 1), limb.Position);
        Near(new(0, 1), limb.Velocity);
        // Setting Position on the body leaves the children where they are, unlike
        // Transform.Position. Root is then at 20 and limb at 13, so mirroring puts limb at 20 + 7
        // = 27.
        root.Position += new Vector2(10, 0);
        Near(new(13, 1), limb.Position);

        // Turned round, the limb stands on the other side.
        root.Transform.LocalScale = new(-1, 1);
        Near(new(27, 1), limb.Position);
        Step();
        Near(new(27, 1.02f), limb.Transform.Position);
    }

    [Fact]
    public void A_body_that_is_not_simulated_follows_its_parent_and_goes_on_from_there()
    {
        PhysicsWorld.Gravity = default;
        RigidBody root = Crate(new(0, 0)), limb = Crate(new(3, 0));
        limb.Transform.Parent = root.Transform;
        root.Velocity = new(0, 5);
        limb.Velocity = new(1, 0);
        // Switched off, limb is not found by OverlapPoint, takes no force and rides along with
        // root. Its velocity of 1 is kept and carries it on once it is simulated again.
        limb.Simulated = false;
        Assert.Null(PhysicsWorld.OverlapPoint(new(3, 0), Layers.All));
        limb.AddForce(new(1000, 0));
        limb.AddImpulse(new(1000, 0));
        Step(50);
        Near(new(3, 5), limb.Transform.Position);

        limb.Simulated = true;
        Assert.Same(limb, PhysicsWorld.OverlapPoint(new(3, 5), Layers.All)!.Body);
        Step(50);
        Near(new(4, 5), limb.Transform.Position);

        limb.Owner.Active = false;
        Assert.Null(PhysicsWorld.OverlapPoint(limb.Transform.Position, Layers.All));
        limb.Owner.Active = true;
        Step(50);
        Near(new(5, 5), limb.Transform.Position, 0.05f);
    }

    [Fact]
    public void Forces_act_for_one_step_impulses_at_once_and_neither_while_time_stands_still()
    {
        PhysicsWorld.Gravity = default;
        RigidBody crate = Crate(new(0, 0));
        crate.Mass = 2;
        crate.AddForce(new(100, 0));
        crate.AddForce(new(100, 0));
        Assert.Equal(0, crate.Velocity.X);
        Step(3);
        // Two forces make 200 on a mass of 2, which in one step gives 100 * 0.02 = 2; the other
        // two steps add nothing. The impulse then adds 2 / 2 = 1 at once.
        Assert.Equal(2, crate.Velocity.X, 0.001f);
        crate.AddImpulse(new(2, 0));
        Assert.Equal(3, crate.Velocity.X, 0.001f);

        Time.Scale = 0;
        // This force is dropped; kept until time runs again, it would add 10000 in one step.
        crate.AddForce(new(1e6f, 0));
        Step(3);
        Time.Scale = 1;
        Step();
        Assert.Equal(3, crate.Velocity.X, 0.001f);
    }

    [Fact]
    public void Numbers_that_are_none_are_refused_with_a_warning()
    {
        RigidBody crate = Crate(new(1, 2));
        BoxCollider box = crate.Get<BoxCollider>()!;
        List<string> warnings = [];
        void Hear(LogLine line) => warnings.Add(line.Text);
        Log.Written += Hear;
        float none = float.NaN;
        // Each attempt must give one warning and leave the old value. The last goes through the
        // Transform, where the number is noticed in the step.
        Action[] attempts =
        [
            () => crate.Velocity = new(none, 0), () => crate.AngularVelocity = float.PositiveInfinity, () => crate.Position = new(0, none),
            () => crate.AddForce(new(none, 0)), () => crate.AddImpulse(new(none, 0)), () => crate.AddAngularImpulse(none),
            () => crate.Mass = none, () => crate.TurnTo(none), () => box.Size = new(none), () => PhysicsWorld.Gravity = new(none),
            () => { crate.Transform.Position = new(none, 0); Step(); },
        ];
        for (int i = 0; i < attempts.Length; i++)
        {
            attempts[i]();
            Assert.Equal(i + 1, warnings.Count);
        }
        Log.Written -= Hear;
        Step();
        Assert.Equal(1, crate.Transform.Position.X);
        Assert.InRange(crate.Transform.Position.Y, 1.9f, 2);
    }

    /// <summary>
    /// Angles repeat after 360: -170 is the same as 190, so from 200 the turn is -10, and -350 is
    /// the same as 10, so to 20 it is 10.
    /// </summary>
    [Theory]
    [InlineData(0, 170)]
    [InlineData(200, -170)]
    [InlineData(-350, 20)]
    public void A_turn_takes_the_shorter_way_and_is_done_within_a_few_steps(float from, float to)
    {
        PhysicsWorld.Gravity = default;
        RigidBody crate = Crate(new(0, 0));
        crate.Rotation = from;
        for (int i = 0; i < 5; i++)
        {
            crate.TurnTo(to);
            Step();
        }
        Assert.Equal(0, Angles.Between(to, crate.Rotation), 0.5f);
        Assert.InRange(MathF.Abs(crate.Rotation - from), 0, 180);
        Step(5);
        Assert.Equal(0, Angles.Between(to, crate.Rotation), 0.5f);
    }

    [Fact]
    public void What_is_carried_to_a_place_takes_along_what_stands_on_it()
    {
        RigidBody board = Crate(new(0, 0)), crate = Crate(new(0, 1));
        board.Type = BodyType.Kinematic;
        board.Get<BoxCollider>()!.Size = new(4, 1);
        Step(20);
        for (int i = 1; i <= 50; i++)
        {
            // The board covers 0.04 in a step and friction draws the crate after it, which may lag
            // by up to 0.2 as it gathers speed.
            board.MoveTo(new(0.04f * i, 0), 0);
            Step();
        }
        Near(new(2, 0), board.Position);
        Assert.InRange(crate.Position.X, 1.8f, 2.01f);
        // Without a new MoveTo the board must stay where it is and not coast on.
        Step(10);
        Near(new(2, 0), board.Position);
    }

    [Fact]
    public void Mass_and_inertia_stay_whatever_happens_to_type_shape_and_constraints()
    {
        RigidBody limb = Crate(new(0, 10));
        (limb.Mass, limb.Inertia) = (0.5f, 0.05f);
        limb.Type = BodyType.Kinematic;
        limb.Type = BodyType.Dynamic;
        limb.Constraints = BodyConstraints.FreezeAll;
        Step(10);
        Near(new(0, 10), limb.Position);
        limb.Constraints = BodyConstraints.None;
        limb.Get<BoxCollider>()!.Size = new(3, 1);
        limb.Owner.Add<CircleCollider>();
        Step();
        limb.Velocity = default;
        limb.AddImpulse(new(1, 0));
        limb.AddAngularImpulse(0.5f);
        // The values set at the start still hold: 1 / 0.5 = 2, and 0.5 / 0.05 = 10 radians per
        // second.
        Assert.Equal(2, limb.Velocity.X, 0.001f);
        Assert.Equal(10, limb.AngularVelocity * Angles.ToRadians, 0.01f);

        // Twice as large: eight times as hard to turn.
        limb.AngularVelocity = 0;
        limb.Transform.LocalScale = new(-2, 2);
        Step();
        limb.AngularVelocity = 0;
        limb.AddAngularImpulse(0.5f);
        // 0.5 / (0.05 * 8) = 1.25; the minus in the scale mirrors the body and does not change its
        // inertia.
        Assert.Equal(1.25f, limb.AngularVelocity * Angles.ToRadians, 0.01f);
    }

    [Fact]
    public void A_moving_thing_is_drawn_between_two_steps_and_never_on_the_way_of_a_teleport()
    {
        PhysicsWorld.Gravity = default;
        RigidBody crate = Crate(new(0, 0));
        crate.Velocity = new(5, 0);
        Step(5);
        crate.Interpolated = true;
        // A frame of no length makes no step. The crate is at 0.5 but drawn one step behind, at
        // 0.4.
        Loop.RunFrame(Time.StepLength * 0);
        Near(new(0.4f, 0), crate.Transform.Position, 0.001f);
        // One step is made, to 0.6, and half a step is left over, so it is drawn halfway between
        // 0.5 and 0.6.
        Loop.RunFrame(Time.StepLength * 1.5f);
        Near(new(0.6f, 0), crate.Position, 0.001f);
        Near(new(0.55f, 0), crate.Transform.Position, 0.001f);
        crate.Transform.Position = new(20, 0);
        // With the half left over this makes three quarters of a step, so none is due; blending
        // from the old place would show the crate short of 20.
        Loop.RunFrame(Time.StepLength * 0.25f);
        Near(new(20, 0), crate.Transform.Position, 0.001f);
        Loop.RunFrame(Time.StepLength * 0.25f);
        Near(new(20.1f, 0), crate.Position, 0.001f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_small_fast_thing_stops_at_a_thin_wall_and_at_a_crate(bool wallMoves)
    {
        PhysicsWorld.Gravity = default;
        BoxCollider wall = Ground(new(5, 0), new(0.1f, 4));
        if (wallMoves) wall.Owner.Add<RigidBody>().Mass = 1000;
        for (int i = 0; i < 10; i++)
        {
            // At speed 60 a grenade moves 1.2 in a step, enough to jump a wall 0.1 thick. The ten
            // starting places spread over nearly that distance, so the wall is met at different
            // points of a step.
            RigidBody grenade = Crate(new(i * 0.13f, 0), 0.1f);
            (grenade.IsBullet, grenade.Velocity) = (true, new(60, 0));
            Step(15);
            Assert.InRange(grenade.Position.X, 3, wall.Transform.Position.X);
            grenade.Owner.RemoveNow();
        }
    }

    [Fact]
    public void A_belt_that_is_put_back_to_its_place_carries_what_lies_on_it()
    {
        RigidBody belt = Ground(new(0, 0), new(20, 1)).Owner.Add<RigidBody>(), crate = Crate(new(5, 1));
        belt.Type = BodyType.Kinematic;
        for (int i = 0; i < 100; i++)
        {
            belt.Velocity = new(-2, 0);
            // The velocity drags the crate along while the reset keeps the belt in place, so both
            // must come before the step. In 2 seconds at -2 the crate goes from 5 to about 1, less
            // what it slips.
            belt.Transform.LocalPosition = default;
            Step();
        }
        Assert.InRange(crate.Position.X, 1, 1.5f);
        Assert.Equal(1, crate.Position.Y, 0.01f);
    }

    [Fact]
    public void A_running_world_makes_no_garbage()
    {
        Ground(new(0, -0.5f), new(40, 1));
        List<RigidBody> crates = [.. Enumerable.Range(0, 60).Select(static i => Crate(new(i % 15, 1 + i / 15), 0.8f))];
        List<RayHit> hits = [];
        List<Collider> found = [];
        // A first run lets lists and buffers grow before the counting begins; hits and found are
        // reused so that the queries need no new lists.
        Play(200);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Play(100);
        // Now and then more things touch than ever before. One object a step would be more.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 2000);

        void Play(int steps)
        {
            for (int i = 0; i < steps; i++)
            {
                // Pushing the crates in turn keeps the pile moving, so the count covers changing
                // contacts and not a world asleep.
                crates[i % crates.Count].AddImpulse(new(0, 3));
                PhysicsWorld.Step();
                PhysicsWorld.RaycastAll(new(-5, 0.4f), new(1, 0), 40, Layers.All, hits);
                PhysicsWorld.OverlapCircle(new(7, 1), 5, Layers.All, found);
                PhysicsWorld.BoxCast(new(7, 9), new(1), 0, new(0, -1), 20, Layers.All, out _);
            }
        }
    }
}
