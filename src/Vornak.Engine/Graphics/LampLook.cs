using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>Shows a lamp as its light is: the air below it shines as strongly and in the same colour, and without light the bulb is dark.</summary>
public sealed class LampLook : Component
{
    static readonly Color darkBulb = new(0.04f, 0.04f, 0.04f);

    public PointLight Light { get; set; } = null!;
    public SpriteRenderer? Bulb { get; set; }

    /// <summary>Cone and glow. Their own opacity is that at the light's first power.</summary>
    public SpriteRenderer[] Air { get; set; } = [];

    Color[] fullAir = [];
    Color fullBulb, shownColor;
    float fullPower, shown;

    protected internal override void Started()
    {
        fullAir = [.. Air.Select(static a => a.Color)];
        fullBulb = Bulb?.Color ?? Color.White;
        fullPower = shown = Math.Max(Light.Intensity, 0.01f);
        shownColor = Light.Color;
    }

    protected internal override void AfterFrame()
    {
        float power = Light is { Shines: true } ? Light.Intensity : 0;
        if (Light != null && Light.Color != shownColor) TakeColor();
        else if (power == shown) return;
        shown = power;
        float share = power / fullPower;
        for (int i = 0; i < Air.Length; i++) Air[i].Color = fullAir[i].WithAlpha(fullAir[i].A * Math.Min(share, 1.5f));
        if (Bulb != null) Bulb.Color = Color.Lerp(Darkness.Of(darkBulb), fullBulb, share * 2);
    }

    void TakeColor()
    {
        shownColor = Light.Color;
        for (int i = 0; i < Air.Length; i++) fullAir[i] = shownColor.WithAlpha(fullAir[i].A);
    }
}
