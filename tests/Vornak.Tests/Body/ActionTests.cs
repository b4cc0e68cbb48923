/*
 * Puts bodies through jumps, rolls, crouching and wall holds in a scene of plain boxes and checks
 * speeds, heights and control states. Each test case gets a fresh BodyWorld, whose constructor
 * opens the scene and seeds chance. Actions are called on the body directly, while running is set
 * through CurrentState and lasts until it is changed. Times are given in seconds and run as frames
 * of 1/60 s.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Levels;
using Vornak.Player;

namespace Vornak.Tests.Body;

public class ActionTests
{
    readonly BodyWorld world = new();

    [Theory]
    [InlineData(0.1f, true)]
    [InlineData(0.25f, false)]
    public void Just_off_a_ledge_a_body_can_still_jump(float later, bool jumps)
    {
        // The box reaches from x = -20 to 0, so a body that starts at -4 and runs right leaves the
        // ledge at 0.
        world.Ground(x: -10, top: 10, width: 20);
        BodyScript body = world.StandingBody(-4, feet: 10);
        body.CurrentState = EntityState.MoveRight;
        world.Until(() => !body.grounded, 3);
        // The time since the body left the ground decides: 0.1 s still allows the jump, 0.25 s
        // does not.
        world.Run(later);
        body.Jump();
        // What it has fallen by then takes nothing from the jump.
        Assert.Equal(jumps, body.rb.Velocity.Y > 10);
    }

    [Fact]
    public void Whoever_flies_up_through_a_platform_jumps_no_higher_from_it()
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        float before = body.rb.Velocity.Y;
        body.rb.Velocity = new(0, 8);
        body.Jump();
        // The jump replaces the upward 8 instead of adding to it; a sum would be about 17 and
        // beyond the range.
        Assert.InRange(body.rb.Velocity.Y - before, 9, 11.5f);
    }

    [Theory]
    [InlineData(0.08f, true)]
    [InlineData(0.2f, false)]
    public void A_jump_shortly_before_landing_counts(float before, bool jumps)
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        // The height check keeps the top of the jump, where the speed also passes through zero,
        // from being taken for the landing.
        float Flight() => world.Until(() => body.rb.Velocity.Y == 0 && body.Transform.Position.Y < 1, 2);
        body.Jump();
        world.Frame();
        // The first jump only measures the flight; the second repeats it, so the third call can be
        // placed a known time before landing.
        float flight = Flight();
        world.Run(0.5f);

        body.Jump();
        world.Run(flight - before);
        body.Jump();
        float top = 0;
        // Overwritten in each frame, top ends as the height 0.6 s after the expected landing:
        // above 2 if the early call was kept, near the floor if it was dropped.
        world.Run(before + 0.6f, () => top = body.Transform.Position.Y);
        Assert.Equal(jumps, top > 2);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(-1, true)]
    [InlineData(-1, false)]
    public void A_runner_jumps_off_a_wall_whichever_way_he_looks(int side, bool looksLeft)
    {
        world.Ground();
        // The side mirrors the scene: the wall's near face stands at x = 7 or -7, and the products
        // with side below let one condition serve both.
        world.Ground(x: 8 * side, top: 20, width: 2, height: 20);
        BodyScript body = world.Body();
        if (looksLeft) body.SwitchDir(true);
        world.Run(0.5f);
        body.CurrentState = side > 0 ? EntityState.MoveRight : EntityState.MoveLeft;
        world.Until(() => body.Transform.Position.X * side > 4, 3);
        body.Jump();
        world.Until(() => body.wallJumpTime > 0, 1);
        // Without running, the sideways speed measured after the jump comes from the jump alone.
        body.CurrentState = EntityState.Idle;
        body.Jump();
        Assert.InRange(body.rb.Velocity.X * -side, 7.2f, 8);
        Assert.InRange(body.rb.Velocity.Y, 9, 9.2f);
    }

    [Theory]
    [InlineData(0.2f, RagdollState.FullControl, 9)]
    [InlineData(0.3f, RagdollState.HalfControl, 0)]
    public void A_jump_late_in_a_roll_is_a_pounce_and_an_early_one_a_dive(float rollTimeLeft, RagdollState state, float upwards)
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        body.Roll();
        // rollTime counts down, so 0.3 is earlier in the roll than 0.2: there the jump becomes a
        // dive with half control, later a pounce with full control.
        world.Until(() => body.rollTime <= rollTimeLeft, 1);
        Assert.InRange(body.actualVelocity(), 6, 7.5f);
        body.Jump();
        Assert.Equal(state, body.controlState);
        Assert.True(body.rb.Velocity.Y >= upwards);
        world.Run(2);
        Assert.Equal(RagdollState.FullControl, body.controlState);
    }

    [Fact]
    public void A_roll_into_a_wall_ends_on_the_floor_without_harm()
    {
        Played.BeginOnFloor(new LevelPart(new(-10, 2), 0, "Building/WhiteTile") { size = new(4, 4) });
        BodyScript body = PlayerScript.player!.bodyScript;
        body.SwitchDir(true);
        // In the poses of the roll in which the legs reach far.
        for (float distance = 2; distance < 3.3f; distance += 0.05f)
        {
            body.Transform.Position = new(-8 + distance, 0.9f);
            Played.Run(0.5f);
            body.Roll();
            float lowest = 1;
            for (float t = 0; t < 2; t += BodyWorld.FrameLength)
            {
                // Running a frame advances whichever scene is open, here the one from BeginOnFloor
                // and not the one BodyWorld opened.
                world.Frame();
                lowest = MathF.Min(lowest, body.Transform.Position.Y);
            }
            // At most 0.8 shows that the body really went down into the roll, at least 0 that it
            // did not sink through the floor.
            Assert.InRange(lowest, 0, 0.8f);
            Assert.Equal((body.maxHealth, RagdollState.FullControl), (body.health, body.controlState));
        }
    }

    [Theory]
    [InlineData("", 1)]
    [InlineData("Platform", 0)]
    public void Under_a_low_ceiling_a_body_crouches(string tag, float crouch)
    {
        world.Ground();
        // The underside hangs at 2.6 - 1.15 = 1.45 above the floor, from x = 3 to 9, so x = 6 is
        // in the middle below it.
        world.Ground(x: 6, top: 2.6f, width: 6, height: 1.15f, tag: tag);
        BodyScript body = world.StandingBody();
        body.isCrouching = true;
        world.Run(0.6f);
        body.CurrentState = EntityState.MoveRight;
        world.Until(() => body.Transform.Position.X > 6, 6);
        Assert.InRange(body.Transform.Position.X, 6, 7);
        body.CurrentState = EntityState.Idle;
        body.isCrouching = false;
        if (tag == "Platform") return;
        world.Run(1);
        // The wish to crouch has been withdrawn, yet the solid ceiling keeps the body down.
        Assert.Equal(crouch, body.crouchAmount, 0.01f);
        Assert.Equal(RagdollState.FullControl, body.controlState);
    }

    [Fact]
    public void Holding_a_wall_slows_the_fall_of_the_player_alone()
    {
        BodyScript body = world.Body(feet: 50);
        world.Run(0.5f);
        float falling = body.rb.Velocity.Y;
        // Neither a body that is not the player nor a direction of 0 may change the fall; both
        // checks come before the one call that does, since that overwrites the speed.
        body.MobileHoldWall(-1);
        Assert.Equal(falling, body.rb.Velocity.Y);
        body.isPlayer = true;
        body.MobileHoldWall(0);
        Assert.Equal(falling, body.rb.Velocity.Y);
        body.MobileHoldWall(-1);
        Assert.Equal((-2, -7), (body.rb.Velocity.Y, body.lastBigHitVel));
    }
}
