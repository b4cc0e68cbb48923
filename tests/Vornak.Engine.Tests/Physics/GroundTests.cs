using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Physics;

/// <summary>Ground made of many pieces feels like one.</summary>
public class GroundTests : PhysicsTest
{
    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void A_figure_runs_over_tiles_as_over_one_floor(int side)
    {
        for (int i = -1; i < 160; i++) Ground(new(i * side, -0.5f), new(1, 1));
        RigidBody figure = Figure(new(0, 0.9f));
        for (int i = 0; i < 1000; i++)
        {
            figure.Velocity = figure.Velocity with { X = 7 * side };
            Step();
            Assert.True(figure.Velocity.X * side > 6.5f, $"stopped at {figure.Position}");
            Assert.InRange(figure.Position.Y, 0.89f, 0.91f);
        }
    }

    [Fact]
    public void A_jump_along_a_wall_of_tiles_is_as_high_as_along_one_wall()
    {
        float[] tops = new float[2];
        for (int wall = 0; wall < 2; wall++)
        {
            float x = wall * 20;
            Ground(new(x, -0.5f), new(10, 1));
            if (wall == 0) Ground(new(x + 3.5f, 5), new(1, 10));
            else for (int y = 0; y < 10; y++) Ground(new(x + 3.5f, y + 0.5f), new(1, 1));
            RigidBody figure = Figure(new(x + 2.7f, 0.9f));
            Step(10);
            figure.AddImpulse(new(0, 110));
            for (int i = 0; i < 40; i++)
            {
                figure.AddForce(new(250, 0));
                Step();
                tops[wall] = MathF.Max(tops[wall], figure.Position.Y);
            }
        }
        Assert.InRange(tops[0], 2.5f, 4);
        Assert.Equal(tops[0], tops[1], 0.05f);
    }

    [Fact]
    public void A_figure_leaps_from_tiles_as_from_one_floor()
    {
        for (int i = -1; i < 80; i++) Ground(new(i, -0.5f), new(1, 1));
        RigidBody figure = Figure(new(0, 0.9f));
        for (int jump = 0; jump < 12; jump++)
        {
            float top = 0;
            for (int i = 0; i < 50; i++)
            {
                if (i == jump % 5) figure.AddImpulse(new(0, 100));
                figure.Velocity = figure.Velocity with { X = 6 };
                Step();
                top = MathF.Max(top, figure.Position.Y);
                Assert.InRange(figure.Position.Y, 0.85f, 4);
            }
            Assert.InRange(top, 2.9f, 3.4f);
        }
    }

    [Fact]
    public void Whoever_lands_beside_a_door_that_stands_on_a_seam_stays_on_his_side()
    {
        Ground(new(-7, -0.5f), new(14, 1));
        Ground(new(7, -0.5f), new(14, 1));
        BoxCollider door = Ground(new(-0.5f, 1.4f), new(1, 2.8f));
        door.Owner.Add<RigidBody>().Type = BodyType.Kinematic;
        RigidBody figure = Figure(new(0.4f, 3));
        for (int fall = 0; fall < 400; fall++)
        {
            (figure.Position, figure.Velocity) = (new(0.26f, 1.5f + fall * 0.004f), new(0, -9));
            for (int i = 0; i < 20; i++)
            {
                figure.AddForce(new(-250, 0));
                Step();
                Assert.InRange(figure.Position.X, 0.2f, 0.3f);
            }
        }
    }

    [Fact]
    public void What_falls_fast_lands_on_a_thin_floor_of_tiles()
    {
        for (int i = -20; i < 20; i++) Ground(new(i, -0.1f), new(1, 0.2f));
        List<RigidBody> crates = [];
        for (int i = 0; i < 60; i++)
        {
            RigidBody crate = Crate(new(-15 + i * 0.5f, 2 + i % 7 * 0.1f), 0.2f);
            crate.Velocity = new(i % 5 - 2, -22);
            crates.Add(crate);
        }
        Step(150);
        Assert.All(crates, static crate => Assert.InRange(crate.Position.Y, 0.09f, 1));
    }

    [Fact]
    public void A_drawn_outline_is_solid_inside_however_carelessly_it_is_drawn()
    {
        // A bowl with a repeated point, a point on a straight side and an end that crosses the beginning.
        PolygonCollider bowl = new SceneObject("bowl") { Layer = Layers.Ground }.Add<PolygonCollider>();
        bowl.Points = [new(-4, 0), new(-4, 3), new(-3, 3), new(-3, 3), new(-2, 1), new(0, 1), new(2, 1), new(3, 3), new(4, 3), new(4, 0), new(-4.1f, 0)];
        RigidBody crate = Crate(new(0, 4));
        Step(100);
        Assert.Equal(1.5f, crate.Position.Y, 0.01f);
        Assert.True(bowl.Contains(new(-3.5f, 2)));
        Assert.False(bowl.Contains(new(0, 2)));
        Assert.Same(bowl, PhysicsWorld.OverlapPoint(new(3.5f, 2), Layers.Mask(Layers.Ground)));

        bowl.Points = [];
        Step(20);
        Assert.True(crate.Position.Y < 1);
        Assert.False(bowl.Contains(new(-3.5f, 2)));
    }
}
