using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>Damage that a body has just taken, rising above it for a moment.</summary>
public sealed class DamageNumber : Component, IShownAgain
{
    const float Life = 1.1f, FirstSpeed = 5;

    /// <summary>Units per second upwards.</summary>
    public float vel = FirstSpeed;
    public BodyScript body = null!;
    public float value;
    public float time = Life;

    public bool IsOver => time < 0;

    void IShownAgain.BeginAgain() => (vel, value) = (FirstSpeed, 0);

    /// <summary>Shows the sum of all damage so far at the place of the last.</summary>
    public void Show(Vector2 place, float damage, ColorGradient colors)
    {
        value += damage;
        time = Life;
        Transform.Position = place;
        WorldText text = Get<WorldText>()!;
        text.Text = NumberTexts.Of(Maths.Round(value));
        text.Color = colors.At(value * 0.01f);
    }

    protected override void Frame()
    {
        Transform.Position += new Vector2(0, vel * Time.Delta);
        vel = Maths.Lerp(vel, 0, 5 * Time.Delta);
        time -= Time.Delta;
    }
}
