namespace Vornak.Creatures;

/// <summary>Blades seen from the side: they turn towards the eye and away from it.</summary>
public sealed class RotorLook : Component
{
    /// <summary>Radians per second. No picture shows them twice at the same place.</summary>
    const float Pace = 50;

    protected override void Frame() => Transform.LocalScale = new(MathF.Cos(Pace * (float)Time.Now), 1);
}
