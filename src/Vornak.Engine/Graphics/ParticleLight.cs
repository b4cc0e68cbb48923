using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>Lets the point light of an effect shine as long as the particle system beside it plays, or flash and fade with each play.</summary>
public sealed class ParticleLight : Component, IShownAgain
{
    /// <summary>Until it has faded; 0 = it shines while particles come out.</summary>
    public float FadeTime { get; set; }

    /// <summary>Share of the power that comes and goes.</summary>
    public float Flicker { get; set; }

    ParticleSystem particles = null!;
    PointLight light = null!;
    float power;

    protected internal override void Created()
    {
        particles = Get<ParticleSystem>()!;
        light = Get<PointLight>()!;
        power = light.Intensity;
        light.Intensity = 0;
    }

    void IShownAgain.BeginAgain() => light.Intensity = 0;

    /// <summary>After the frame's work, so that a flash made in it shines at once.</summary>
    protected internal override void AfterFrame()
    {
        float left = FadeTime > 0 ? Maths.Clamp01(1 - particles.SincePlay / FadeTime) : particles.IsPlaying ? 1 : 0;
        light.Intensity = left == 0 ? 0 : power * left * (1 - Flicker * Chance.Value);
    }
}
