using System.Numerics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>
/// A picture with a size in world units and a pivot, which lies on the place of the object that shows it. All about it is
/// known without a window; its pixels are loaded when it is first drawn.
/// </summary>
public sealed class Sprite
{
    /// <summary>Set while its pixels are on the graphics device.</summary>
    internal PagePlace place;

    /// <summary>Set while its pixels are on the way there.</summary>
    internal Task<Drawing.Picture>? reading;
    internal int lastDrawn;

    /// <summary>Which cells of the picture have pixels, line by line from the top. Null when all have.</summary>
    internal bool[]? filledCells;

    /// <summary>Nothing shines through it.</summary>
    internal bool isOpaque;

    static Sprite() => Resources.AddKind("sprites", ".png", static (path, _) =>
    {
        Sprite? sprite = SpriteIndex.Find(path);
        if (sprite != null) SpritePages.Want(sprite);
        return sprite;
    });

    internal Sprite(string name, Vector2 pixelSize, Vector2 pivot, float pixelsPerUnit, Edges border)
    {
        Name = name;
        PixelSize = pixelSize;
        Pivot = pivot;
        PixelsPerUnit = pixelsPerUnit;
        Border = border;
        Size = pixelSize / pixelsPerUnit;
        Bounds = new(-pivot * Size, (Vector2.One - pivot) * Size);
    }

    /// <summary>A picture made at run time. Later changes of the pixels don't show.</summary>
    public Sprite(string name, Pixels pixels, Vector2 pivot, float pixelsPerUnit = 100)
        : this(name, new(pixels.Width, pixels.Height), pivot, pixelsPerUnit, default(Edges)) => Made = pixels;

    /// <summary>Null for a picture from a file.</summary>
    internal Pixels? Made { get; }

    /// <summary>Seen for a while only: it shares no texture with others, and <see cref="Free"/> gives its own one back.</summary>
    public bool IsPassing { get; init; }

    /// <summary>Path below the folder of sprites, such as "world/crate".</summary>
    public string Name { get; }

    /// <summary>Of the drawing it was made from: two games with the same one show the same picture.</summary>
    public string Fingerprint { get; internal init; } = "";

    /// <summary>In world units.</summary>
    public Vector2 Size { get; }
    public Vector2 PixelSize { get; }
    public float PixelsPerUnit { get; }

    /// <summary>As a share of the size, from the lower left corner.</summary>
    public Vector2 Pivot { get; }

    /// <summary>Around the pivot, in world units.</summary>
    public Bounds Bounds { get; }

    /// <summary>For a cell counted from the lower left of the picture as it is drawn, flipped or not.</summary>
    internal bool HasPixelsIn(int column, int row, Vector2 sourceLowerLeft, Vector2 sourceUpperRight)
    {
        if (filledCells == null) return true;
        if (sourceLowerLeft.X > sourceUpperRight.X) column = Picture.Columns - 1 - column;
        if (sourceLowerLeft.Y > sourceUpperRight.Y) row = Picture.Rows - 1 - row;
        return filledCells[row * Picture.Columns + column];
    }

    /// <summary>In world units: what keeps its size when the picture covers an area. All 0 when the whole picture repeats.</summary>
    public Edges Border { get; }

    /// <summary>On another thread, for a large picture made at run time: it then costs the frame in which it is first drawn less.</summary>
    public void MakeReady()
    {
        if (GameWindow.IsOpen) reading = Task.FromResult(new Picture(this));
    }

    /// <summary>A large or passing picture gives its memory back until it is drawn again.</summary>
    public void Free() => SpritePages.Free(this);
}

/// <summary>Widths along the four sides of a rectangle.</summary>
public readonly record struct Edges(float Left, float Top, float Right, float Bottom);
