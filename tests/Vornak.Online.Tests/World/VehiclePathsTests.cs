using System.Numerics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Online;

namespace Vornak.Tests.World;

/// <summary>A kart that the host drives along the x axis, on a device that hears of it in fits and starts.</summary>
public sealed class VehiclePathsTests
{
    const float Speed = 20;

    /// <param name="held">Seconds for which the host's machine holds up his game, and with it his clock.</param>
    [Theory]
    [InlineData(0, 0), InlineData(0.05f, 0), InlineData(0.1f, 0)]
    [InlineData(0, 0.06f), InlineData(0.05f, 0.06f)]
    public void It_glides_evenly_however_late_some_of_the_news_comes(float jitter, float held)
    {
        RigidBody kart = new SceneObject("Kart").Add<RigidBody>();
        kart.Type = BodyType.Kinematic;
        VehiclePaths paths = new();
        Random random = new(1);
        List<(float Arrives, float Taken)> news = [.. Enumerable.Range(0, 250).Select(i => (i * 0.02f + (i < 100 ? 0 : held) + 0.1f + jitter * random.NextSingle(), i * 0.02f))];
        List<float> steps = [];
        float last = 0;
        for (float now = 0; now < 4.8f; now += Time.StepLength)
        {
            foreach ((_, float taken) in news.FindAll(n => n.Arrives > now - Time.StepLength && n.Arrives <= now).OrderBy(static n => n.Taken))
            {
                paths.Observe(taken, now);
                paths.Add(kart, taken, new(Speed * taken, 0), 0, new(Speed, 0));
            }
            paths.Tick();
            Loop.RunFrame(Time.StepLength);
            if (now > 1) steps.Add(kart.Position.X - last);
            last = kart.Position.X;
        }
        Assert.InRange(steps.Min(), 0.85f * Speed * Time.StepLength, Speed * Time.StepLength);
        Assert.InRange(steps.Max(), 0, 1.15f * Speed * Time.StepLength);
        Assert.Equal(Speed, paths.VelocityOf(kart)!.Value.X, 0.01f);
        kart.Owner.Remove();
    }

    /// <summary>The later a client sees his kart, the later it seems to answer.</summary>
    [Fact]
    public void After_one_hitch_news_is_soon_shown_as_early_as_before()
    {
        RigidBody kart = new SceneObject("Kart").Add<RigidBody>();
        kart.Type = BodyType.Kinematic;
        VehiclePaths paths = new();
        paths.Add(kart, 0, default, 0, default);
        List<float> delays = [];
        for (int step = 0; step < 1000; step++)
        {
            paths.Tick();
            paths.Observe(paths.Clock - (step == 100 ? 0.4f : 0.1f), paths.Clock);
            delays.Add(paths.Delay);
        }
        Assert.InRange(delays.Max(), 0.25f, 0.4f);
        Assert.InRange(delays[^1], 0.15f, 0.17f);
        kart.Owner.Remove();
    }
}
