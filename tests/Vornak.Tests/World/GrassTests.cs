/*
 * Sends a body running through grass in either direction and checks that the grass leans the same
 * way, then stands upright again to within a degree.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Tests.Body;

namespace Vornak.Tests.World;

public sealed class GrassTests
{
    [Theory]
    [InlineData(EntityState.MoveRight, -1)]
    [InlineData(EntityState.MoveLeft, 1)]
    public void Grass_bends_the_way_somebody_runs_through_it_and_rises_again(EntityState way, int side)
    {
        BodyWorld world = new();
        world.Ground();
        Transform grass = Template.Named("Building/Grass").Create(new Vector2(-3 * side, 0.2f)).Transform;
        BodyScript body = world.StandingBody();
        body.CurrentState = way;
        float most = 0;
        // Multiplying by the side makes a lean with the runner positive. Running right, an angle
        // of 330 wraps to -30 and counts as 30.
        world.Run(1.5f, () => most = MathF.Max(most, Angles.Wrap180(grass.Angle) * side));
        Assert.InRange(most, 5, 80);
        world.Run(6);
        Assert.Equal(0, Angles.Wrap180(grass.Angle), 1f);
    }
}
