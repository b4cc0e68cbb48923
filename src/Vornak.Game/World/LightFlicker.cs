namespace Vornak.World;

/// <summary>A light that flickers and dies within seconds.</summary>
public sealed class LightFlicker : Component
{
    public PointLight light = null!;

    /// <summary>What is left of it, from 1 to 0.</summary>
    public float time = 1;

    protected override void Started() => light = Get<PointLight>()!;

    protected override void Frame()
    {
        time -= 0.2f * Time.Delta;
        light.Intensity = Chance.Range(0, Math.Max(time, 0));
        light.Radius = 15 * time + 5;
        if (time >= 0) return;
        light.Intensity = 0;
        Remove();
    }
}
