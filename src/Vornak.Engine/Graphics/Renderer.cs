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

    /// <summary>Not drawn, whatever else says that it is.</summary>
    public bool IsHidden { get; set; }

    /// <summary>Without a material.</summary>
    internal virtual Look UsualLook => Look.Lit;

    /// <summary>In the world, as it would be drawn now.</summary>
    public abstract Bounds Bounds { get; }

    internal abstract void Draw(in Pen pen);

    // ---- For the list of what stands still ----

    internal StillThings.Square? square;
    internal int placeInSquare, stillFrames;
    internal Bounds lastBounds;

    /// <summary>Tells by <see cref="Changed"/> when its bounds may be others while its object stands still.</summary>
    internal virtual bool MayRest => false;

    internal void Changed()
    {
        if (square != null) Views.Wake(this);
    }
}
