using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>Light that reaches everything alike. Without any, things look as they are painted.</summary>
public sealed class GlobalLight : Component
{
    public Color Color { get; set; } = Color.White;
    public float Intensity { get; set; } = 1;

    internal static Color Sum()
    {
        if (Darkness.IsOn) return Darkness.Everywhere;
        Color sum = Color.Black;
        bool isAny = false;
        foreach (Component c in Find.ListOf(typeof(GlobalLight)).Items)
        {
            if (c.IsRemoved) continue;
            isAny = true;
            if (!c.isRunning) continue;
            Color light = ((GlobalLight)c).Color * ((GlobalLight)c).Intensity;
            sum = new(sum.R + light.R, sum.G + light.G, sum.B + light.B);
        }
        return isAny ? sum : Color.White;
    }
}

/// <summary>A lamp or flash at the object's place.</summary>
public sealed class PointLight : Component, IShownAgain
{
    public LightSource Source { get; set; }
    public Color Color { get; set; } = Color.White;
    public float Intensity { get; set; } = 1;

    /// <summary>Full light up to here.</summary>
    public float InnerRadius { get; set; }

    /// <summary>No light from here on.</summary>
    public float Radius { get; set; } = 1;

    /// <summary>Degrees from the object's up axis to the middle of the cone: 180 shines down.</summary>
    public float Direction { get; set; }

    /// <summary>Width of the cone in degrees; 360 shines to all sides.</summary>
    public float Angle { get; set; } = 360;

    /// <summary>Full light inside this part of the cone; as wide as the cone, its edge is only a little soft.</summary>
    public float InnerAngle { get; set; } = 360;

    /// <summary>How much of it reaches bodies: flashes would burn the shooter white.</summary>
    public float OnBodies { get; set; } = 1;

    /// <summary>Layers whose solid things throw shadows in it, one bit each. 0 = it shines through everything.</summary>
    public int StopsAt { get; set; }

    internal bool Shines => isRunning && Intensity > 0 && !Darkness.Takes(Source);
}
