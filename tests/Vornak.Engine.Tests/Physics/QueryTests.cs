using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Physics;

public class QueryTests : PhysicsTest
{
    static readonly int everything = Layers.All;

    [Fact]
    public void A_ray_tells_all_it_meets_nearest_first_with_triggers_and_what_it_starts_in()
    {
        BoxCollider around = Zone(new(0, 0), new(2, 2)), wall = Ground(new(10, 0), new(2, 4), 45);
        RigidBody crate = Crate(new(5, 0));
        BoxCollider off = Ground(new(7, 0), new(1, 1));
        off.Active = false;
        Ground(new(-5, 0), new(1, 1));
        List<RayHit> hits = [];
        PhysicsWorld.RaycastAll(default, new(3, 0), 100, everything, hits);
        Assert.Equal([around, crate.Get<BoxCollider>()!, wall], hits.Select(static h => h.Collider));
        Assert.Equal((0, new Vector2(-1, 0)), (hits[0].Distance, hits[0].Normal));
        Assert.Equal((4.5f, new Vector2(4.5f, 0), new Vector2(-1, 0), crate), (hits[1].Distance, hits[1].Point, hits[1].Normal, hits[1].Body));
        Near(Angles.Direction(225), hits[2].Normal);
        Assert.Null(hits[2].Body);

        Assert.True(PhysicsWorld.Raycast(default, new(1, 0), 100, Layers.Mask(Layers.Ground), out RayHit first));
        Assert.Same(crate, first.Body);
        Assert.False(PhysicsWorld.Raycast(default, new(1, 0), 4, Layers.Mask(Layers.Ground), out _));
        Assert.False(PhysicsWorld.Raycast(default, default, 4, everything, out _));
    }

    [Fact]
    public void What_was_just_moved_made_or_switched_is_seen_as_it_is_now()
    {
        RigidBody crate = Crate(new(5, 0));
        Assert.NotNull(PhysicsWorld.OverlapPoint(new(5, 0), everything));
        crate.Transform.Position = new(8, 0);
        Assert.Null(PhysicsWorld.OverlapPoint(new(5, 0), everything));
        Assert.NotNull(PhysicsWorld.OverlapPoint(new(8, 0), everything));
        crate.Transform.LocalScale = new(-3, 1);
        Assert.NotNull(PhysicsWorld.OverlapPoint(new(9.4f, 0), everything));
        crate.Get<BoxCollider>()!.Offset = new(1, 0);
        Assert.NotNull(PhysicsWorld.OverlapPoint(new(3.6f, 0), everything));
        Assert.Null(PhysicsWorld.OverlapPoint(new(9.4f, 0), everything));
        crate.Owner.Layer = Layers.Cosmetic;
        Assert.Null(PhysicsWorld.OverlapPoint(new(5, 0), Layers.Mask(Layers.Ground)));
        crate.Get<BoxCollider>()!.Active = false;
        Assert.Null(PhysicsWorld.OverlapPoint(new(5, 0), everything));
        crate.Get<BoxCollider>()!.Active = true;
        crate.Owner.RemoveNow();
        Assert.Null(PhysicsWorld.OverlapPoint(new(5, 0), everything));
    }

    [Fact]
    public void Overlaps_give_bodies_first_then_ground_then_zones_each_the_nearest_first()
    {
        BoxCollider zone = Zone(new(0, 0), new(1, 1)), ground = Ground(new(0, -1), new(10, 1));
        RigidBody far = Crate(new(2, 0)), near = Crate(new(-1, 0));
        List<Collider> found = [];
        PhysicsWorld.OverlapCircle(default, 2, everything, found);
        Assert.Equal([near.Get<BoxCollider>()!, far.Get<BoxCollider>()!, ground, zone], found);
        Assert.Same(near, PhysicsWorld.OverlapCircle(default, 2, everything)!.Body);

        // The circle ends before the corner of the crate that its bounds reach.
        far.Transform.Position = new(1.95f, 1.95f);
        PhysicsWorld.OverlapCircle(default, 2, everything, found);
        Assert.DoesNotContain(far.Get<BoxCollider>(), found);
        PhysicsWorld.OverlapBox(new(3, 0.9f), new(3, 0.1f), -45, everything, found);
        Assert.Equal([far.Get<BoxCollider>()!], found);
    }

    [Theory]
    [InlineData(0, 0, 1)] // on a flat crate
    [InlineData(30, -0.5f, 0.866f)] // on a slope
    public void A_box_cast_down_finds_the_ground_and_its_slope(float angle, float normalX, float normalY)
    {
        Crate(new(0, 0), 2).Transform.Angle = angle;
        Assert.True(PhysicsWorld.BoxCast(new(0, 5), new(0.5f, 1), 0, new(0, -2), 10, everything, out RayHit hit));
        Near(new(normalX, normalY), hit.Normal);
        float surface = 1 / normalY, edge = angle == 0 ? 0 : 0.25f * 0.5f / 0.866f;
        Assert.Equal(4.5f - surface - edge, hit.Distance, 0.01f);
        Assert.False(PhysicsWorld.BoxCast(new(0, 5), new(0.5f, 1), 0, new(0, -2), 2, everything, out _));
        Assert.True(PhysicsWorld.BoxCast(new(0, 0.5f), new(0.5f, 1), 0, new(0, -2), 2, everything, out hit));
        Assert.Equal((0, new Vector2(0, 1)), (hit.Distance, hit.Normal));
    }

    [Fact]
    public void A_box_cast_meets_a_round_thing_where_it_is_round()
    {
        SceneObject ball = new("ball") { Layer = Layers.Ground };
        ball.Add<CircleCollider>().Radius = 1;
        Assert.True(PhysicsWorld.BoxCast(new(1.2f, 5), new(1, 1), 0, new(0, -1), 10, everything, out RayHit hit));
        // The lower left corner comes down at x = 0.7.
        float height = MathF.Sqrt(1 - 0.7f * 0.7f);
        Assert.Equal(4.5f - height, hit.Distance, 0.01f);
        Near(new(0.7f, height), hit.Normal, 0.02f);
        Near(new(0.7f, height), hit.Point, 0.02f);
    }

    static CircleCollider Ball(Vector2 centre, float radius)
    {
        CircleCollider ball = new SceneObject("ball") { Transform = { Position = centre } }.Add<CircleCollider>();
        ball.Radius = radius;
        return ball;
    }

    [Theory]
    [InlineData(false, 3, 0.2f, 2, 1, 0)]
    [InlineData(false, 2, 2, 1.414f, 0.707f, 0.707f)]
    [InlineData(false, 0.1f, -0.8f, -0.2f, 0, -1)]
    [InlineData(true, 2, 2, 1.621f, 0.707f, 0.707f)]
    [InlineData(true, 0.3f, 0.1f, -0.7f, 1, 0)]
    public void Two_colliders_know_how_far_apart_they_are_or_how_deep_in_each_other(bool isRound, float x, float y, float gap, float wayX, float wayY)
    {
        Collider crate = Ground(default, Vector2.One), other = isRound ? Ball(new(x, y), 0.5f) : Ground(new(x, y), Vector2.One);
        Assert.Equal(gap, PhysicsWorld.Distance(crate, other, out Vector2 normal), 0.001f);
        Near(new(wayX, wayY), normal);
        Assert.Equal(gap, PhysicsWorld.Distance(other, crate, out normal), 0.001f);
        Near(-new Vector2(wayX, wayY), normal);
    }

    [Fact]
    public void A_collider_knows_how_far_it_gets_before_it_meets_another()
    {
        Collider wall = Ground(new(3, 0), Vector2.One);
        foreach (Collider moving in (Collider[])[Ground(default, Vector2.One), Ball(default, 0.5f)])
        {
            Assert.True(PhysicsWorld.Cast(moving, new(5, 0), 10, wall, out float distance, out Vector2 normal));
            Assert.Equal(2, distance, 0.001f);
            Near(-Vector2.UnitX, normal);
            Assert.False(PhysicsWorld.Cast(moving, Vector2.UnitX, 1.9f, wall, out _, out _));
            Assert.False(PhysicsWorld.Cast(moving, Vector2.UnitY, 10, wall, out _, out _));
        }
    }
}
