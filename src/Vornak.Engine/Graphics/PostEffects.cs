using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>
/// What happens to the finished picture of the world, on the camera's object. With the values here it looks as drawn.
/// Values may run past the range of an effect, which draws as much as it can.
/// </summary>
public sealed class PostEffects : Component
{
    public const float RestingExposure = 1.2f, RestingVignette = 0.45f;

    /// <summary>In stops.</summary>
    public float Exposure { get; set; } = RestingExposure;

    /// <summary>-100 to 100.</summary>
    public float Contrast { get; set; }

    /// <summary>In degrees.</summary>
    public float HueShift { get; set; }

    /// <summary>-100 to 100.</summary>
    public float Saturation { get; set; }

    /// <summary>Around this place of the world, if there is one, colours stay when saturation takes them.</summary>
    public Vector2? ColorfulPlace { get; set; }

    public float Vignette { get; set; } = RestingVignette;

    /// <summary>Play is 4 away from the camera; the nearer the focus, the more blurred it is.</summary>
    public float FocusDistance { get; set; } = 4;
    public bool DepthOfField { get; set; }

    public bool Bloom { get; set; } = true;
    public bool FilmGrain { get; set; } = true;
    public bool ToneMapping { get; set; } = true;
    public bool WhiteBalance { get; set; } = true;
}
