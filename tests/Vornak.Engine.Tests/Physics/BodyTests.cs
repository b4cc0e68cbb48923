using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Physics;

public class BodyTests : PhysicsTest
{
    [Fact]
    public void A_fallen_crate_rests_on_the_ground_without_a_gap_and_sleeps_in_place()
    {
        Ground(new(0, -1), new(20, 2));
        RigidBody crate = Crate(new(0, 2));
        Step(150);
        Assert.False(crate.IsAwake);
        Assert.InRange(crate.Position.Y, 0.497f, 0.503f);
        (Vector2, float, Vector2) atRest = (crate.Transform.Position, crate.Rotation, crate.Velocity);
        Step(100);
        Assert.Equal(atRest, (crate.Transform.Position, crate.Rotation, crate.Velocity));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_figure_runs_over_tiles_as_over_one_floor(bool toTheRight)
    {
        for (int i = -1; i < 160; i++) Ground(new(toTheRight ? i : -i, -0.5f), new(1, 1));
        SceneObject figure = new("figure");
        figure.Transform.Position = new(0, 0.9f);
        BoxCollider box = figure.Add<BoxCollider>();
        (box.Size, box.EdgeRadius, box.Friction) = (new(0.4f, 1.7f), 0.05f, 0.08f);
        RigidBody body = figure.Add<RigidBody>();
        (body.Mass, body.Constraints) = (9, BodyConstraints.FreezeRotation);
        float speed = toTheRight ? 7 : -7;
        for (int i = 0; i < 1000; i++)
        {
            body.Velocity = body.Velocity with { X = speed };
            Step();
            Assert.True(body.Velocity.X / speed > 0.9f, $"stopped at {body.Position}");
            Assert.InRange(body.Position.Y, 0.88f, 0.92f);
        }
    }
}
