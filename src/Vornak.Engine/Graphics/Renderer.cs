using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>From back to front.</summary>
public enum SortingLayer { Background, Default, Normal, Foreground }

/// <summary>
/// Something that can be seen. Drawn by sorting layer, then by order (low first), then far before near, then by creation,
/// over all kinds of renderers. Everything may change every frame.
/// </summary>
public abstract class Renderer : Component
{
    public Color Color { get; set; } = Color.White;
    public SortingLayer SortingLayer { get; set; } = SortingLayer.Default;
    public int Order { get; set; }

    public Material? Material { get; set; }

    /// <summary>Without a material.</summary>
    internal virtual Look UsualLook => Look.Lit;

    /// <summary>In the world, as it would be drawn now.</summary>
    public abstract Bounds Bounds { get; }

    /// <summary>In view of a camera in this frame.</summary>
    public bool IsInView { get; internal set; }

    internal abstract void Draw(in Pen pen);
}
