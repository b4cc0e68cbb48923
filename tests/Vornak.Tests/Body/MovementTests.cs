/*
 * Pins down how a body moves: speeds, slopes, jump height and length, steps, walls, ceilings and
 * other bodies in the way. A test lays out ground, places a body, sets its state and lets the
 * world run, then compares position or velocity with a range. Until gives back the time it took,
 * which serves to measure how fast something happens. Where a test takes a side or direction,
 * results are multiplied by it, so one range fits both. Other tests of bodies depend on the same
 * measures, such as the jump of about 2.4.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Body;

public class MovementTests
{
    readonly BodyWorld world = new();

    [Theory]
    [InlineData(EntityState.MoveRight, true)]
    [InlineData(EntityState.MoveLeft, false)]
    public void A_body_runs_at_full_speed_soon_and_stops_soon(EntityState direction, bool facesRight)
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        if (!facesRight) body.SwitchDir(false);

        body.CurrentState = direction;
        // Facing turns the velocity into a forward speed, so running left gives positive numbers
        // as well.
        float start = world.Until(() => body.actualVelocity() * body.Facing > 6.9f, 1);
        world.Run(1);
        float speed = body.actualVelocity() * body.Facing;
        body.CurrentState = EntityState.Idle;
        float end = world.Until(() => MathF.Abs(body.actualVelocity()) < 0.1f, 1);

        Assert.InRange(start, 0.2f, 0.4f);
        Assert.InRange(speed, 6.9f, 7.7f);
        Assert.InRange(end, 0.05f, 0.35f);
        Assert.Equal(RagdollState.FullControl, body.controlState);
    }

    [Fact]
    public void Walking_crouching_and_going_backwards_are_slower()
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        // Runs first and measures afterwards, so the state has to be set before the call. A second
        // is enough to lose the speed of the gait before.
        float SpeedAfter(float seconds)
        {
            world.Run(seconds);
            return MathF.Abs(body.actualVelocity());
        }

        // The body still faces right, so this is running backwards.
        body.CurrentState = EntityState.MoveLeft;
        Assert.InRange(SpeedAfter(1), 5, 5.8f);
        body.CurrentState = EntityState.MoveRight;
        body.isWalking = true;
        Assert.InRange(SpeedAfter(1), 2.4f, 3.2f);
        body.isWalking = false;
        body.isCrouching = true;
        Assert.InRange(SpeedAfter(1), 1.6f, 2.4f);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void A_slope_of_30_degrees_can_be_climbed_and_stood_on(int direction)
    {
        // The ground rises in the direction of the run: to the right for 1, to the left for -1.
        world.Ground(angle: 30 * direction);
        BodyScript body = world.Body(feet: 0.3f);
        if (direction < 0) body.SwitchDir(true);
        body.CurrentState = direction > 0 ? EntityState.MoveRight : EntityState.MoveLeft;
        world.Run(2);
        Assert.InRange(body.actualVelocity() * direction, 4, 7);

        body.CurrentState = EntityState.Idle;
        // Half a second to come to a halt; after that, two seconds on the slope may move the body
        // by no more than 0.1.
        world.Run(0.5f);
        Vector2 place = body.Transform.Position;
        world.Run(2);
        Assert.InRange(Vector2.Distance(place, body.Transform.Position), 0, 0.1f);
    }

    [Fact]
    public void A_jump_is_2_4_high_and_carries_a_runner_6_5_far()
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        body.CurrentState = EntityState.MoveRight;
        world.Run(1);

        Vector2 start = body.Transform.Position;
        float top = start.Y;
        body.Jump();
        world.Until(() =>
        {
            top = Math.Max(top, body.Transform.Position.Y);
            // Both conditions are needed: a body that has just taken off is also less than 0.2
            // above its start, but still rising. The length is thus measured shortly before
            // landing.
            return body.rb.Velocity.Y < 0 && body.Transform.Position.Y < start.Y + 0.2f;
        }, 2);

        Assert.InRange(top - start.Y, 2.2f, 2.6f);
        Assert.InRange(body.Transform.Position.X - start.X, 5.9f, 7);
        // Gives the body time to land, which must not make it lose control.
        world.Run(0.2f);
        Assert.Equal(RagdollState.FullControl, body.controlState);
    }

    [Theory]
    [InlineData(0.4f)]
    [InlineData(2)]
    public void Small_and_large_bodies_run_jump_fall_and_get_up(float scale)
    {
        world.Ground();
        BodyScript body = world.Body(feet: 1);
        (float mass, float edge) = (body.rb.Mass, body.coll.EdgeRadius);
        body.UpdateScale(scale, false);
        world.Run(1);
        // The usual 0.9 grows with the body: 0.36 at scale 0.4 and 1.8 at scale 2. Running speed
        // and take-off velocity below have the same ranges for both sizes.
        Assert.InRange(body.Transform.Position.Y, 0.85f * scale, 0.95f * scale);

        body.CurrentState = EntityState.MoveRight;
        world.Run(1);
        Assert.InRange(body.actualVelocity(), 6.5f, 8);
        body.CurrentState = EntityState.Idle;
        body.Jump();
        Assert.InRange(body.rb.Velocity.Y, 10, 12);
        world.Run(1.5f);
        body.shockTime = 1;
        body.EnterHalfControl();
        world.Run(3);
        Assert.Equal(RagdollState.FullControl, body.controlState);

        // The argument is a factor on the present size and not a new size: 0.4 times 2.5 is 1
        // again. Mass and edge radius must return with it.
        body.UpdateScale(1 / scale, false);
        Assert.Equal(mass, body.rb.Mass, 0.001f);
        Assert.Equal(edge, body.coll.EdgeRadius, 0.0001f);
        Assert.Equal(1, body.characterScale, 0.0001f);
    }

    [Fact]
    public void Whoever_stands_on_another_can_jump_off()
    {
        world.Ground();
        BodyScript below = world.StandingBody();
        // Placed with the feet slightly above the other's head, so it comes to rest there. Being
        // grounded on a body, and knowing which one, is what allows the jump.
        BodyScript above = world.StandingBody(0.1f, feet: 1.9f);
        Assert.True(above.grounded);
        Assert.Same(below.rb, above.standingRb);

        above.Jump();
        float top = 0;
        world.Run(0.6f, () => top = MathF.Max(top, above.Transform.Position.Y));
        // The 2.7 is the height from which the upper body starts, so the rise is about that of a
        // jump from the ground.
        Assert.InRange(top - 2.7f, 2, 2.8f);
    }

    [Theory]
    [InlineData(1, 0)]
    [InlineData(-1, 0)]
    [InlineData(1, 1.5f)]
    public void A_runner_keeps_the_face_out_of_a_wall_and_out_of_the_edge_of_a_ceiling(int side, float bottom)
    {
        world.Ground();
        // The near face is at 5 to the given side. With a bottom of 1.5 the block hangs free, and
        // its lower edge is at the height of the head.
        world.Ground(x: 6 * side, top: 5, width: 2, height: 5 - bottom);
        BodyScript body = world.StandingBody();
        if (side < 0) body.SwitchDir(true);
        body.CurrentState = side > 0 ? EntityState.MoveRight : EntityState.MoveLeft;
        float nose = 0;
        world.Run(2, () => nose = MathF.Max(nose, body.headTransform.Position.X * side + 0.45f));
        // The lower limit makes sure the runner really arrives at the wall; the upper one lets the
        // face sink in by 0.08 at most.
        Assert.InRange(nose, 4.9f, 5.08f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_lies_in_the_way_is_stepped_over_from_the_side_and_stepped_on_from_above(bool fallsLeft)
    {
        world.Ground();
        BodyScript runner = world.Body(-6), lying = world.StandingBody();
        if (fallsLeft) lying.SwitchDir(true);
        lying.Death();
        world.Run(3);
        // The place is read from the torso after the fall, as the body no longer lies where it
        // stood.
        float place = lying.mainTorso.Position.X;
        BodyScript above = world.Body(place, feet: 1);
        world.Run(1);
        // On the bare floor the centre would be at 0.9, so the feet rest 0.12 to 0.4 above it, on
        // the one who lies there.
        Assert.InRange(above.Transform.Position.Y, 1.02f, 1.3f);
        // Must go before the runner starts, or he would meet a standing body there.
        above.Owner.Remove();

        runner.CurrentState = EntityState.MoveRight;
        Assert.InRange(world.Until(() => runner.Transform.Position.X > place + 1, 3), 0.9f, 1.5f);
        // The runner passes over without pushing the lying body along.
        Assert.InRange(lying.mainTorso.Position.X, place - 0.1f, place + 0.1f);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void Whoever_pushes_a_crate_leans_against_it(int side)
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        if (side < 0) body.SwitchDir(true);
        Template.Named("Building/MilitaryCrate").Create(new Vector2(1.5f * side, 0.5f));
        body.CurrentState = side > 0 ? EntityState.MoveRight : EntityState.MoveLeft;
        world.Run(1);
        // Leaning forward is a negative angle when facing right and a positive one when facing
        // left; the minus and the side make both positive. Wrap180 is needed since an angle of 340
        // means -20.
        Assert.InRange(-Angles.Wrap180(body.limbRotation) * side, 15, 30);
        body.CurrentState = EntityState.Idle;
        world.Run(1);
        Assert.InRange(Angles.Wrap180(body.limbRotation), -3, 3);
    }

    [Fact]
    public void Legs_run_in_the_air_in_a_long_fall_only()
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        float Swing(float speed)
        {
            (float least, float most) = (90, -90);
            // High enough that the ground plays no part in the fifth of a second that is watched.
            body.Transform.Position = new(0, 40);
            body.rb.Velocity = new(0, speed);
            // The bounds start the wrong way round, at 90 and -90, so the first sample replaces
            // them; their difference is how far the thigh swung.
            world.Run(0.2f, () => (least, most) = (Math.Min(least, body.limbs[BodyScript.NearThigh].bonusRot), Math.Max(most, body.limbs[BodyScript.NearThigh].bonusRot)));
            return most - least;
        }
        Assert.InRange(Swing(-3), 0, 1);
        Assert.InRange(Swing(-13), 15, 120);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void Whoever_has_the_back_to_a_wall_keeps_ears_and_tail_before_it(int side)
    {
        world.Ground();
        // The wall's face is 1 behind the origin and the body stands 0.7 behind it, facing away
        // from the wall.
        world.Ground(x: -2 * side, top: 5, width: 2, height: 5);
        BodyScript body = world.Body(-0.7f * side);
        if (side < 0) body.SwitchDir(true);
        world.Run(2);
        // The distance from the wall's face, positive on the body's side of it; a negative value
        // would be inside the wall.
        float Free(Vector2 place) => place.X * side + 1;
        Assert.InRange(Free(body.headTransform.Position), 0.33f, 0.6f);
        Assert.All(body.tails[0].Owner.GetAllInChildren<SpriteRenderer>(), link => Assert.InRange(Free(link.Transform.Position), 0, 1));
    }

    [Theory]
    [InlineData(2.75f)]
    [InlineData(3)]
    public void A_jump_leaves_the_head_below_the_ceiling(float ceiling)
    {
        world.Ground();
        // The block is 4 high and its top is at ceiling + 4, so its underside is exactly at the
        // given height.
        world.Ground(top: ceiling + 4, height: 4);
        BodyScript body = world.StandingBody();
        body.Jump();
        float ears = 0;
        world.Run(0.5f, () => ears = MathF.Max(ears, body.headTransform.Position.Y + 0.6f));
        // The ears have to get near the ceiling as well, so a jump that is cut off early fails
        // too.
        Assert.InRange(ears, ceiling - 0.1f, ceiling + 0.05f);
    }

    [Theory]
    [InlineData(0.01f, true)]
    [InlineData(0.04f, true)]
    [InlineData(0.06f, true)]
    [InlineData(0.25f, true)]
    [InlineData(0.3f, false)]
    public void A_low_step_does_not_stop_a_runner(float height, bool passes)
    {
        world.Ground();
        // The step begins at x = 3, so only a runner who got onto it can be past 5. The limit lies
        // between 0.25 and 0.3.
        world.Ground(x: 6, top: height, width: 6);
        BodyScript body = world.StandingBody();
        body.CurrentState = EntityState.MoveRight;
        world.Run(1.5f);
        Assert.Equal(passes, body.Transform.Position.X > 5);
    }

    [Fact]
    public void Under_a_ledge_a_jump_and_the_run_towards_it_can_begin_together()
    {
        world.Ground();
        // The slab begins at x = 3 with its underside at 1.55, so the first run ends in front of
        // it.
        world.Ground(x: 6, top: 2.05f, width: 6, height: 0.5f);
        BodyScript body = world.StandingBody();
        body.CurrentState = EntityState.MoveRight;
        world.Run(1);
        body.CurrentState = EntityState.Idle;
        world.Run(0.5f);
        float highest = 0;
        body.Jump();
        body.CurrentState = EntityState.MoveRight;
        world.Run(0.5f, () => highest = MathF.Max(highest, body.Transform.Position.Y));
        // Someone who slipped under the slab would stay below 1.55; above 2.5 the centre has
        // cleared the top at 2.05.
        Assert.InRange(highest, 2.5f, 5);
    }

    [Fact]
    public void On_a_moving_floor_a_body_rests_and_runs_against_the_floor()
    {
        Engine.Scenes.SceneObject floor = world.Ground();
        Engine.Physics.RigidBody belt = floor.Add<Engine.Physics.RigidBody>();
        belt.Type = Engine.Physics.BodyType.Kinematic;
        BodyScript body = world.StandingBody();
        belt.Velocity = new(2, 0);
        world.Run(1.5f);
        Assert.InRange(body.rb.Velocity.X, 1.8f, 2.2f);
        body.CurrentState = EntityState.MoveRight;
        world.Run(1);
        // The speed of the floor, 2, plus the usual running speed of about 7: the run is relative
        // to what the body stands on.
        Assert.InRange(body.rb.Velocity.X, 8.8f, 9.7f);
    }

    [Fact]
    public void Nobody_hangs_on_the_edge_of_a_ledge_by_the_corner_of_the_feet()
    {
        world.Ground();
        world.Ground(x: 12, top: 3, width: 20);
        // The edge is at x = 2 and the body begins 0.21 before it with its feet just below the
        // top, where a corner of the feet could catch. It must end up standing or hanging, not
        // stuck in between.
        foreach (float feet in (float[])[2.94f, 2.96f, 2.98f, 3])
        {
            BodyScript body = world.Body(1.79f, feet - 0.02f);
            body.CurrentState = EntityState.MoveRight;
            world.Run(2);
            Assert.True(body.grounded || body.isClimbing);
        }
    }
}
