using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>
/// Changes the finished picture while the camera is in a rectangle around the object. Its values come on top of those of
/// <see cref="PostEffects"/>, by its weight.
/// </summary>
public sealed class PostVolume : Component
{
    public Vector2 Size { get; set; } = Vector2.One;

    /// <summary>How far outside it begins to act.</summary>
    public float BlendDistance { get; set; }
    public float Weight { get; set; } = 1;

    public float Exposure { get; set; }
    public float Contrast { get; set; }
    public float HueShift { get; set; }
    public float Saturation { get; set; }
    public float Vignette { get; set; }

    /// <summary>0 to 1: the picture swims.</summary>
    public float Distortion { get; set; }

    /// <summary>0 to 1: colours come apart towards the edges.</summary>
    public float Fringes { get; set; }

    /// <summary>0 to 1 for a camera at that place.</summary>
    internal float ShareAt(Vector2 place)
    {
        Vector2 outside = Vector2.Max(Vector2.Abs(place - Transform.Position) - Size / 2, Vector2.Zero);
        float distance = outside.Length();
        return distance == 0 ? Maths.Clamp01(Weight) : Maths.Clamp01(Weight) * Maths.Clamp01(1 - distance / Math.Max(BlendDistance, 0.001f));
    }
}
