/*
 * Checks that the limbs follow their body: joints stay closed, feet rest on the ground, the head
 * turns to its target and the tail stays attached. The tests steer the body through its state,
 * jump and crouch, and sample limb positions in a callback during the run. They keep the worst
 * value seen and compare it at the end, so a short slip in the middle of a movement counts too.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Body;

public class LimbTests
{
    readonly BodyWorld world = new();

    [Theory]
    [InlineData(1, 0)]
    [InlineData(-1, 0)]
    [InlineData(1, 25)]
    [InlineData(-1, 25)]
    public void Whatever_a_body_does_under_control_its_joints_stay_closed(int direction, float slope)
    {
        // The slope is multiplied by the direction, so the body runs uphill both ways.
        world.Ground(angle: slope * direction);
        BodyScript body = world.Body(feet: 0.2f);
        if (direction < 0) body.SwitchDir(true);
        // The body settles first; the drop onto the ground is not measured.
        world.Run(1);
        float widest = 0;
        void Watch()
        {
            // What remains is the shins and the feet, the limbs that close a knee or an ankle; the
            // far thigh lies between them in the list and is left out.
            foreach (LimbScript limb in body.limbs.Skip(BodyScript.NearShin))
                if (limb.index != BodyScript.FarThigh) widest = Math.Max(widest, JointGap.Of(limb));
        }
        body.CurrentState = direction > 0 ? EntityState.MoveRight : EntityState.MoveLeft;
        world.Run(1, Watch);
        body.Jump();
        world.Run(0.5f, Watch);
        body.isCrouching = true;
        world.Run(1.5f, Watch);
        body.CurrentState = EntityState.Idle;
        world.Run(0.5f, Watch);
        Assert.InRange(widest, 0, 0.03f);
    }

    [Theory]
    [InlineData(0, true), InlineData(20, true), InlineData(-20, true), InlineData(20, false)]
    public void Feet_meet_the_ground_and_hold_it(float slope, bool isRight)
    {
        world.Ground(angle: slope);
        BodyScript body = world.Body(feet: 0.2f);
        if (!isRight) body.SwitchDir(true);
        world.Run(0.5f);
        Vector2 along = Angles.Turn(Vector2.UnitX, slope), up = Angles.Turn(Vector2.UnitY, slope);
        (int Foot, Vector2 Sole)[] soles = [.. from foot in (int[])[BodyScript.NearFoot, BodyScript.FarFoot] from x in (float[])[-0.14f, 0.23f] select (foot, new Vector2(x, -0.04f))];
        Vector2[] before = new Vector2[soles.Length];
        float deepest = 0;
        List<float> slides = [];
        void Watch()
        {
            for (int i = 0; i < soles.Length; i++)
            {
                Vector2 place = body.limbs[soles[i].Foot].Transform.PointToWorld(soles[i].Sole);
                // The ground passes through the origin, so the part of a position along its normal
                // is the height above it, on a slope as well.
                float height = Vector2.Dot(place, up);
                deepest = Math.Min(deepest, height);
                // Only a point that touched the ground both before and now has slid; one that is
                // being lifted or put down may move freely.
                if (height < 0.005f && Vector2.Dot(before[i], up) < 0.005f) slides.Add(MathF.Abs(Vector2.Dot(place - before[i], along)));
                before[i] = place;
            }
        }
        body.CurrentState = isRight ? EntityState.MoveRight : EntityState.MoveLeft;
        world.Run(1.5f, Watch);
        body.CurrentState = EntityState.Idle;
        world.Run(1, Watch);
        Assert.InRange(deepest, -0.03f, 0);
        // Makes sure the average rests on enough contacts; a body that never touched the ground
        // must not pass.
        Assert.True(slides.Count > 100);
        Assert.InRange(slides.Average(), 0, 0.004f);
    }

    [Fact]
    public void No_foot_stands_on_what_is_in_front_of_the_body()
    {
        world.Ground();
        // The block covers x from 3.3 to 4.3 and is 0.85 high, in the way of the runner. A foot
        // placed on top of it would be far above the 0.2 allowed.
        world.Ground(x: 3.8f, top: 0.85f, width: 1);
        BodyScript body = world.StandingBody();
        body.CurrentState = EntityState.MoveRight;
        world.Run(1);
        body.CurrentState = EntityState.Idle;
        world.Run(0.5f);
        foreach (int foot in (int[])[BodyScript.NearFoot, BodyScript.FarFoot]) Assert.InRange(body.limbs[foot].Transform.Position.Y, 0, 0.2f);
    }

    [Fact]
    public void The_head_looks_at_the_target_without_leaning_with_the_body()
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        body.targetLookPos = body.headTransform.Position + new Vector2(5, 5);
        world.Run(1);
        Assert.InRange(Angles.Wrap180(body.headTransform.Angle), 20, 35);
        body.SwitchDir(false);
        // After the turn the face points left, so looking down to the left takes the same turn of
        // the head as looking up to the right did. Both checks therefore expect a positive angle.
        // The target is 45 degrees off, and the head goes only part of the way.
        body.targetLookPos = body.headTransform.Position + new Vector2(-5, -5);
        world.Run(1);
        Assert.InRange(Angles.Wrap180(body.headTransform.Angle), 18, 35);
    }

    [Fact]
    public void Limbs_hold_still_while_time_stands_and_loose_ones_follow_no_more()
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        body.CurrentState = EntityState.MoveRight;
        world.Run(0.5f);
        LimbScript hand = body.limbs[BodyScript.FarHand];
        hand.dismembered = true;
        Vector2 cutOff = hand.Transform.LocalPosition;
        float shin = body.limbs[BodyScript.NearShin].Transform.LocalAngle;
        Time.Scale = 0;
        // The scale is static and outlives this test, so it is set back even if the run throws.
        try { world.Run(0.3f); }
        finally { Time.Scale = 1; }
        // Exact equality is meant: with no time passing the angle may not change at all. The check
        // after the next run shows that the limb moves on again.
        Assert.Equal(shin, body.limbs[BodyScript.NearShin].Transform.LocalAngle);
        world.Run(0.2f);
        Assert.NotEqual(shin, body.limbs[BodyScript.NearShin].Transform.LocalAngle);
        Assert.Equal(cutOff, hand.Transform.LocalPosition);
    }

    [Fact]
    public void The_tail_stays_on_its_body_through_turns_and_jumps()
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        CustJoint tail = body.tails[0].Owner.Get<CustJoint>()!;
        float farthest = 0;
        for (int i = 0; i < 6; i++)
        {
            body.SwitchDir(false);
            body.CurrentState = body.isRight ? EntityState.MoveRight : EntityState.MoveLeft;
            if (i == 3) body.Jump();
            // Measures the gap between the tail and the point on its body where it is attached,
            // and keeps the largest one over six turns and a jump.
            world.Run(0.5f, () => farthest = Math.Max(farthest, Vector2.Distance(tail.Transform.Position, tail.transConnect.PointToWorld(tail.origOffset))));
        }
        Assert.InRange(farthest, 0, 0.3f);
        // The rotation may go past a full circle, so this bound catches a tail that winds itself
        // up a bit further with each turn.
        Assert.InRange(tail.rb!.Rotation, -400, 400);
    }
}
