/*
 * Checks how a body catches the edge of a ledge, hangs there, gets up or lets go. Most cases build
 * a ledge with its edge at x = 0, drop a body just outside it, let the world run until the body
 * hangs, then give a command and look at the height at which it ends. A standing body has its
 * position 0.9 above its feet, so standing on a ledge reads as the ledge's top plus 0.9. xUnit
 * makes a new instance for each case, so the world field is not shared between cases.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.World;

namespace Vornak.Tests.Body;

public class LedgeTests
{
    /// <summary>
    /// Must stay above what a jump from the floor reaches, about 2.4, because the test with the
    /// platform overhead relies on the feet falling short of it.
    /// </summary>
    const float Top = 3;

    readonly BodyWorld world = new();

    /// <summary>A ledge four units wide whose edge is at 0, on this side of it.</summary>
    SceneObject Ledge(int side, string kind = "wall")
    {
        // The centre lies 2 to the given side and the width is 4, so side 1 covers x from 0 to 4
        // and side -1 from -4 to 0. Any kind but "wall" is handed on as the tag.
        if (kind is "wall" or "NoGrab") return world.Ground(2 * side, Top, 4, Top, tag: kind == "wall" ? "" : kind);
        // The position is the platform's centre; 0.25 below Top puts its upper face at the same
        // height as that of a wall.
        SceneObject platform = Template.Named("Building/Platform").Create(new Vector2(2 * side, Top - 0.25f));
        if (kind != "lift") return platform;
        // A kinematic body keeps its velocity whatever hangs on it, so this edge has moved away
        // from 0 by the time a test looks at it.
        RigidBody motor = platform.Add<RigidBody>();
        motor.Type = BodyType.Kinematic;
        motor.Velocity = new(0.5f, 0.25f);
        return platform;
    }

    /// <summary>
    /// Starts with the feet 0.5 above the ledge and 0.35 outside its edge, turned towards it, so
    /// the hands pass the edge on the way down. The floor at 0 catches a body that misses.
    /// </summary>
    BodyScript Falling(int side)
    {
        world.Ground();
        BodyScript body = world.Body(-0.35f * side, Top + 0.5f);
        if (side < 0) body.SwitchDir(true);
        return body;
    }

    [Theory]
    [InlineData("wall", 1, false)]
    [InlineData("wall", -1, true)]
    [InlineData("platform", 1, true)]
    [InlineData("lift", -1, false)]
    public void A_body_hangs_outside_the_ledge_with_its_hands_on_the_edge(string kind, int side, bool isArmed)
    {
        SceneObject ledge = Ledge(side, kind);
        BodyScript body = Falling(side);
        if (isArmed) body.ChangeWeapon(0);
        world.Run(1.5f);

        Assert.True(body.isClimbing);
        // The edge is read from the collider after the run rather than taken as (0, Top), since
        // the lift has carried it off. Multiplying by side below makes the distance positive for
        // both directions.
        Bounds held = ledge.Get<Collider>()!.Bounds;
        Vector2 edge = new(side > 0 ? held.Min.X : held.Max.X, held.Max.Y);
        Assert.InRange((edge.X - body.Transform.Position.X) * side, 0.25f, 0.35f);
        Assert.InRange(edge.Y - body.Transform.Position.Y, 0.5f, 0.8f);
        // With a weapon only the far hand has to be at the edge. FarHand - 1 is the other hand,
        // which holds only as long as the two follow each other in the limb list.
        foreach (int hand in (int[])(isArmed ? [BodyScript.FarHand] : [BodyScript.FarHand - 1, BodyScript.FarHand]))
            Assert.InRange(Vector2.Distance(edge, body.limbs[hand].Transform.Position), 0, 0.15f);
    }

    /// <summary>
    /// A jump and a climb are both single commands here, and both must lead from hanging to
    /// standing. The rotation of 0 and the frozen rotation show that the upright state is restored
    /// after the climb.
    /// </summary>
    [Theory]
    [InlineData("wall", 1, true)]
    [InlineData("wall", -1, false)]
    [InlineData("platform", -1, true)]
    [InlineData("platform", 1, false)]
    public void Without_another_key_it_gets_up_and_stands_on_the_ledge(string kind, int side, bool jumps)
    {
        Ledge(side, kind);
        BodyScript body = Falling(side);
        world.Run(1);
        if (jumps) body.Jump();
        else body.ClimbUp();
        world.Run(1.5f);
        Assert.True(body is { grounded: true, isClimbing: false, controlState: RagdollState.FullControl });
        Assert.Equal((0, BodyConstraints.FreezeRotation), (body.rb.Rotation, body.rb.Constraints));
        Assert.Equal(Top + 0.9f, body.Transform.Position.Y, 0.05f);
        Assert.InRange(body.Transform.Position.X * side, 0.2f, 1);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(9)]
    public void Who_runs_on_while_he_gets_up_makes_it_onto_a_belt_that_runs_against_him(float slope)
    {
        // The centre is raised by 2 * sin(slope), so the end near x = 0 stays close to Top when
        // the belt tilts: at 9 degrees the centre goes up by 0.31.
        SceneObject belt = Template.Named("Building/Belt").Create(new Vector2(2, Top - 0.25f + 2 * MathF.Sin(slope * MathF.PI / 180)));
        belt.Transform.Angle = slope;
        // The belt runs towards the edge and, when tilted, down along its slope: 9 degrees gives
        // (-3, -0.45).
        belt.Get<MovingBelt>()!.speed = new(-3, -0.05f * slope);
        BodyScript body = Falling(1);
        world.Run(1);
        Assert.True(body.isClimbing);
        // The run is set before the climb, so it is already wanted when the body arrives;
        // otherwise the belt could carry it back over the edge.
        body.CurrentState = EntityState.MoveRight;
        body.ClimbUp();
        world.Run(1);
        Assert.True(body is { grounded: true, isClimbing: false });
        Assert.InRange(body.Transform.Position.X, 0.5f, 4);
    }

    [Fact]
    public void Where_the_ceiling_over_a_ledge_is_low_it_gets_up_in_a_crouch()
    {
        Ledge(1);
        // The block's top is at Top + 4.5 and it is 3 high, which leaves 1.5 of room over the
        // ledge. The body must therefore end with its centre at 0.5 above the ledge instead of
        // 0.9.
        world.Ground(3, Top + 4.5f, 6, 3);
        BodyScript body = Falling(1);
        world.Run(1);
        Assert.True(body.isClimbing);
        body.ClimbUp();
        world.Run(1);
        Assert.Equal(Top + 0.5f, body.Transform.Position.Y, 0.05f);
        Assert.True(body is { grounded: true, crouchAmount: 1, controlState: RagdollState.FullControl });
    }

    [Fact]
    public void Nobody_holds_on_to_smooth_walls_or_where_he_can_stand()
    {
        Ledge(1, "NoGrab");
        // A block from x = -4.7 to -0.7, only 1.3 high, stands behind the body. After turning
        // round and jumping, the body can land on it, so it has no reason to hang; the callback
        // checks this throughout the run and not just at the end.
        world.Ground(-2.7f, 1.3f, 4, 1.3f);
        BodyScript body = Falling(1);
        world.Run(1, () => Assert.False(body.isClimbing));
        body.SwitchDir(true);
        body.Jump();
        world.Run(1, () => Assert.False(body.isClimbing));
        Assert.True(body.grounded);
    }

    [Fact]
    public void Who_runs_against_a_low_ledge_gets_in_below_it_when_he_ducks()
    {
        world.Ground();
        // The slab reaches from x = 0 to 8 with its underside at 1.5, too low to run under upright
        // but high enough for a crouch.
        world.Ground(4, 2, 8, 0.5f);
        BodyScript body = world.StandingBody(-1);
        body.CurrentState = EntityState.MoveRight;
        world.Run(1);
        body.isCrouching = true;
        world.Run(2);
        Assert.InRange(body.Transform.Position.X, 1, 7);
    }

    [Fact]
    public void Without_a_ledge_it_falls_on_its_feet()
    {
        SceneObject ledge = Ledge(1);
        BodyScript body = Falling(1);
        // Stops as soon as the body hangs, so the ledge is taken away in the middle of the hold
        // and not after a climb.
        world.Until(() => body.isClimbing, 1);
        ledge.Remove();
        world.Run(1);
        Assert.False(body.isClimbing);
        Assert.Equal(BodyConstraints.FreezeRotation, body.rb.Constraints);
        Assert.InRange(body.Transform.Position.Y, 0.8f, 1);
    }

    [Fact]
    public void Knocked_down_it_falls()
    {
        Ledge(1, "platform");
        BodyScript body = Falling(1);
        world.Run(1);
        Assert.True(body.isClimbing);
        body.EnterHalfControl();
        // The shock is renewed during the run, so the body cannot recover and stand up. A centre
        // below 0.7 then means lying, as a standing one would be at 0.9.
        world.Run(1, () => body.shockTime = 0.5f);
        Assert.InRange(body.Transform.Position.Y, 0, 0.7f);
    }

    [Fact]
    public void A_jump_up_through_a_platform_that_is_a_little_too_low_still_ends_on_it()
    {
        world.Ground();
        // The jump lifts the feet about 2.4 and the platform's top is at 3, so the jump alone does
        // not reach it.
        Template.Named("Building/Platform").Create(new Vector2(0, Top - 0.25f));
        BodyScript body = world.StandingBody();
        body.Jump();
        world.Run(1.5f);
        Assert.Equal(Top + 0.9f, body.Transform.Position.Y, 0.05f);
        Assert.True(body.grounded);
    }

    [Theory]
    [InlineData(false, -2)]
    [InlineData(true, -0.8f)]
    public void A_runner_gets_onto_a_ledge_that_a_jump_just_misses_wherever_he_aims(bool backwards, float start)
    {
        world.Ground();
        // The ledge begins at x = 2 and is 2.5 high, just over a jump's 2.4. The runner must end
        // at 2.5 + 0.9 = 3.4 without ever hanging.
        world.Ground(6, 2.5f, 8, 2.5f);
        BodyScript body = world.StandingBody(start);
        if (backwards) body.SwitchDir(true);
        body.CurrentState = EntityState.MoveRight;
        world.Run(0.3f);
        body.Jump();
        world.Run(1.2f, () => Assert.False(body.isClimbing));
        Assert.Equal(3.4f, body.Transform.Position.Y, 0.05f);
    }

    /// <summary>The ground ends at 0 and goes on behind a gap.</summary>
    [Theory]
    [InlineData("walks", 1.5f, 0, false)]
    [InlineData("runs", 2.5f, 0, false)]
    [InlineData("walks, wants up", 1.5f, 0, true)]
    [InlineData("runs", 2.5f, -1, true)]
    [InlineData("runs, jumps", 7, 0, true)]
    [InlineData("runs, is no player", 2.5f, 0, true)]
    public void Who_just_walks_into_a_hole_falls_but_a_jump_over_it_that_is_too_short_ends_at_its_edge(string how, float gap, float top, bool hangs)
    {
        world.Ground(top: -8);
        world.Ground(-10, width: 20);
        // The far side begins at x = gap. With 2.5 and a top of -1 it lies low enough to be caught
        // without a jump; with 7 even a running jump falls short.
        world.Ground(gap + 10, top, 20);
        BodyScript body = world.StandingBody(-2.5f);
        body.isPlayer = !how.Contains("no player");
        body.isWalking = how.Contains("walks");
        body.CurrentState = EntityState.MoveRight;
        world.Until(() => body.Transform.Position.X > -0.1f, 3);
        if (how.Contains("jumps")) body.Jump();
        bool hung = false;
        world.Run(1.2f, () =>
        {
            if (how.Contains("wants up") && !body.isClimbing) body.ClimbUp();
            // One moment of hanging is enough, because the body may have climbed up before the run
            // is over.
            hung |= body.isClimbing;
        });
        Assert.Equal(hangs, hung);
        // Whoever missed the edge is on his way to the floor at -8, so -2 separates the two
        // outcomes.
        Assert.Equal(hangs, body.Transform.Position.Y > -2);
    }

    [Fact]
    public void A_swimmer_at_the_rim_who_holds_up_gets_out()
    {
        world.Ground(10, width: 20, height: 10);
        // The water spans x from -10 to 0 and y from -6.4 to -0.4, so its surface is 0.4 below the
        // rim at 0. A surface level of 3 equals half the volume's height.
        SceneObject water = new("Water") { Layer = Layers.Water, Tag = "Water", Transform = { Position = new(-5, -3.4f) } };
        BoxCollider volume = water.Add<BoxCollider>();
        (volume.Size, volume.IsTrigger) = (new(10, 6), true);
        water.Add<Water>().SurfaceLevel = 3;

        BodyScript body = world.Body(-0.35f, feet: -2.5f);
        body.upVector = 1;
        // The climb is asked for again and again, like a key held down, since the swimmer first
        // has to rise to the rim.
        world.Run(3, body.ClimbUp);
        Assert.Equal(0.9f, body.Transform.Position.Y, 0.05f);
        Assert.True(body is { grounded: true, isInWater: false, controlState: RagdollState.FullControl });
    }
}
