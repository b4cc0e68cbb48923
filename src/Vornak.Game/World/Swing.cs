namespace Vornak.World;

/// <summary>Something that hangs from the object's place and swings in the draught of the room.</summary>
public sealed class Swing : Component
{
    const float Gravity = 25;

    /// <summary>From here to the weight, in world units: short ones swing faster.</summary>
    public float length = 2;

    /// <summary>Degrees that the draught turns it to each side.</summary>
    public float reach = 2.5f;

    /// <summary>Share of the swing that is lost in a second.</summary>
    const float Loss = 0.4f;

    float angle, speed, phase;

    protected override void Started()
    {
        phase = Chance.Range(0, 100f);
        angle = Chance.Range(-reach, reach);
    }

    /// <summary>Degrees per second.</summary>
    public void Push(float push) => speed += push;

    protected override void Frame()
    {
        float dt = Time.Delta, pull = Gravity / Math.Max(length, 0.1f);
        // Two slow waves that never meet in the same way: gusts.
        float t = (float)Time.Now + phase, draught = MathF.Sin(t * 0.7f) + MathF.Sin(t * 1.13f + phase);
        speed += (reach * 0.5f * draught - angle) * pull * dt;
        speed -= speed * Math.Min(1, Loss * dt);
        angle += speed * dt;
        Transform.LocalAngle = angle;
    }
}
