/*
 * Places bodies close together and checks how they make room: standing apart, being shoved by a
 * runner, and staying on a ledge or on somebody's head. Positions are compared after frames have
 * run, since the bodies part gradually.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Body;

public class CompanyTests
{
    readonly BodyWorld world = new();

    [Theory]
    [InlineData(0)]
    [InlineData(0.3f)]
    [InlineData(0.6f)]
    public void Two_who_stand_leave_room_for_two_heads(float apart)
    {
        world.Ground();
        BodyScript left = world.Body(), right = world.Body(apart);
        world.Run(1.5f);
        Assert.InRange(MathF.Abs(right.Transform.Position.X - left.Transform.Position.X), 0.8f, 1.1f);
        float place = left.Transform.Position.X;
        world.Run(2);
        // Once they have parted they must come to rest, not go on drifting or trembling.
        Assert.Equal(place, left.Transform.Position.X, 0.05f);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void A_runner_shoves_whoever_stands_in_the_way_and_gets_past(int direction)
    {
        world.Ground();
        BodyScript runner = world.Body(), standing = world.Body(4 * direction);
        if (direction < 0) runner.SwitchDir(true);
        world.Run(0.5f);
        runner.CurrentState = direction > 0 ? EntityState.MoveRight : EntityState.MoveLeft;
        float together = 0;
        float passed = world.Until(() =>
        {
            // Counts the time the two overlap, closer than 0.5, so that a runner who gets stuck
            // inside the other fails even if he passes in the end.
            if (MathF.Abs(runner.Transform.Position.X - standing.Transform.Position.X) < 0.5f) together += BodyWorld.FrameLength;
            return (runner.Transform.Position.X - standing.Transform.Position.X) * direction > 1;
        }, 4);
        Assert.InRange(passed, 0.5f, 2);
        Assert.InRange(together, 0, 0.4f);
        // Multiplied by direction, the shove is positive in the way of the run for both cases.
        Assert.InRange((standing.Transform.Position.X - 4 * direction) * direction, 0.2f, 3);
        Assert.True(runner.CanMove() && standing.CanMove());
    }

    [Fact]
    public void Nobody_is_pushed_off_a_ledge_and_who_jumps_on_somebody_stands_there()
    {
        world.Ground(x: -10, width: 20);
        // The ledge is at x = 0. The two start 0.3 apart and need at least 0.8, so the one further
        // in has to give way.
        BodyScript atEdge = world.Body(-0.3f), other = world.Body(-0.6f);
        world.Run(2);
        Assert.InRange(atEdge.Transform.Position.X, -0.4f, 0);
        Assert.InRange(atEdge.Transform.Position.X - other.Transform.Position.X, 0.8f, 1.1f);

        BodyScript above = world.Body(other.Transform.Position.X, feet: 2);
        world.Run(0.6f);
        Assert.True(above.grounded);
        // A body's position lies about 0.92 above its feet, so this range puts the feet at roughly
        // 1.4 to 2, on the other body and not on the ground.
        Assert.InRange(above.Transform.Position.Y, 2.3f, 2.9f);
    }
}
