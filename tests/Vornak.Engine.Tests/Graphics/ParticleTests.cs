/*
 * Runs particle systems frame by frame in an empty scene and checks their number, bounds, hits and
 * the life of their objects. Drops builds the usual system and lets a test change it before the
 * first frame; Run then moves the game on in steps of a sixtieth of a second. The last test shows
 * a template repeatedly to see finished effects used again.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Graphics;

public class ParticleTests
{
    /// <summary>
    /// Gathers the reported hits over all frames; it sits on the object of the particles, not on
    /// the ground.
    /// </summary>
    sealed class Floor : Component, IHitByParticles
    {
        public readonly List<ParticleHit> Hits = [];
        public void ParticlesHit(Collider collider, IReadOnlyList<ParticleHit> hits) => Hits.AddRange(hits);
    }

    public ParticleTests() => SceneList.Open("test", static _ => { });

    /// <summary>
    /// Starts at height 2 with a burst of 20. The callback runs after the defaults, so what it sets
    /// wins.
    /// </summary>
    static ParticleSystem Drops(Action<ParticleSystem> set)
    {
        ParticleSystem drops = new SceneObject("drops") { Transform = { Position = new(0, 2) } }.Add<ParticleSystem>();
        drops.Sprites = [Resources.Load<Sprite>("fx/drop")!];
        (drops.Burst, drops.Lifetime, drops.Gravity, drops.Collides) = (new(20), new(3), 1, true);
        set(drops);
        return drops;
    }

    static void Run(float seconds)
    {
        for (float t = 0; t < seconds; t += 1 / 60f) Loop.RunFrame(1 / 60f);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(0)]
    public void Drops_fall_on_the_ground_tell_where_and_end_there(float gravity)
    {
        // One unit high and centred at -0.5, the ground has its surface at 0, where the hits are
        // expected with a normal pointing up.
        SceneObject ground = new("ground") { Layer = Layers.Ground, Transform = { Position = new(0, -0.5f) } };
        ground.Add<BoxCollider>().Size = new(20, 1);
        // Without gravity the drops still arrive, since they set off downwards at 2 to 4 units a
        // second and have 2 units to go.
        ParticleSystem drops = Drops(d => (d.Gravity, d.Speed, d.Direction, d.Spread, d.EndsOnHit) = (gravity, new(2, 4), -90, 60, true));
        Floor listener = drops.Owner.Add<Floor>();

        Run(0.1f);
        Assert.Equal(20, drops.Count);
        Run(2);
        Assert.Equal((0, 20), (drops.Count, listener.Hits.Count));
        Assert.All(listener.Hits, h => Assert.Equal((0, 1), (MathF.Round(h.Point.Y, 2), MathF.Round(h.Normal.Y, 2))));
    }

    [Theory]
    [InlineData(20, 0, -20, -1)]
    [InlineData(0, 3, 2.8, 3.2)]
    public void What_lies_on_a_floor_rides_up_with_it_and_falls_on_when_it_moves_away(float aside, float up, float lowest, float highest)
    {
        SceneObject floor = new("floor") { Layer = Layers.Ground, Transform = { Position = new(0, -0.5f) } };
        RigidBody body = floor.Add<RigidBody>();
        body.Type = BodyType.Kinematic;
        floor.Add<BoxCollider>().Size = new(10, 1);
        ParticleSystem drops = Drops(static d => (d.Lifetime, d.Friction) = (new(20), 1));
        Run(2);
        Assert.InRange(drops.Bounds.Centre.Y, -0.2f, 0.2f);
        // Carried upwards at 3 for one second, the particles should lie near height 3. Moved aside
        // at 20, the floor, 10 wide, is soon gone from under them and they fall.
        body.Velocity = new(aside, up);
        Run(1);
        Assert.InRange(drops.Bounds.Centre.Y, lowest, highest);
    }

    [Fact]
    public void An_effect_that_ends_takes_its_object_along_after_the_last_particle_of_its_children()
    {
        ParticleSystem drops = Drops(static d => (d.Lifetime, d.RemovesObject) = (new(0.2f), true));
        ParticleSystem child = new SceneObject("smoke", drops.Transform).Add<ParticleSystem>();
        (child.Sprites, child.Rate, child.Duration, child.Lifetime) = (drops.Sprites, 30, 0.5f, new(0.4f));

        // The parent's own particles are over by now, but the child emits for 0.5 s and its last
        // particle lives 0.4 s longer, until about 0.9.
        Run(0.7f);
        Assert.False(drops.Owner.IsRemoved);
        Run(0.4f);
        Assert.True(drops.Owner.IsRemoved);
    }

    [Fact]
    public void Time_held_holds_particles_and_snow_can_run_ahead()
    {
        // 100 a second for 10 s make about 1000, and with a lifetime of 100 s none has ended yet.
        ParticleSystem snow = Drops(static d => (d.Burst, d.Rate, d.Lifetime, d.Collides) = (default, 100, new(100), false));
        snow.RunAhead(10);
        Assert.InRange(snow.Count, 990, 1010);
        Time.Scale = 0;
        Run(1);
        Assert.InRange(snow.Count, 990, 1010);
        // The scale is static and would hold still whatever runs next.
        Time.Scale = 1;
    }

    /// <summary>The second one is the first one again, and looks as if it had just been made.</summary>
    [Fact]
    public void A_short_effect_that_is_over_is_shown_again_as_if_it_were_new()
    {
        Template sparks = Template.Named("Spawnables/HitStone");
        // A mirrored and stretched parent leaves traces in scale and place that showing the effect
        // again must clear.
        SceneObject gun = new("gun") { Transform = { LocalScale = new(-2, 1) } };
        SceneObject first = sparks.Show(Vector2.Zero, 0, 10);
        first.Transform.SetParent(gun.Transform);
        Run(0.1f);
        int count = first.Get<ParticleSystem>()!.Count;
        Assert.InRange(count, 7, 9);
        // The first effect is still running, so it must not be handed out a second time.
        Assert.NotSame(first, sparks.Show(Vector2.Zero, 0, 0.1f));
        Run(4);
        Assert.False(first.IsActive);

        // Two effects are over by now and either may come first, so both are asked for.
        SceneObject[] again = [sparks.Show(new(3, 1), 90, 10), sparks.Show(new(3, 1), 90, 10)];
        Assert.Contains(first, again);
        Assert.Equal((null, new Vector2(3, 1), 90, Vector2.One), (first.Transform.Parent, first.Transform.Position, first.Transform.Angle, first.Transform.LocalScale));
        Run(0.1f);
        Assert.All(again, static effect => Assert.All(effect.GetAllInChildren<ParticleSystem>().Take(2), static s => Assert.InRange(s.Count, 7, 9)));
    }
}
