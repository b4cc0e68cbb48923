using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>Where the filled part of an image begins.</summary>
public enum FillFrom
{
    Left, Right, Bottom, Top,

    /// <summary>At the top, and on like the hands of a clock.</summary>
    Clock,
}

/// <summary>
/// A picture over the whole box, or a plain rectangle without one. Where the picture has a border, corners keep their size
/// and the rest is stretched.
/// </summary>
public sealed class Image : Graphic
{
    /// <summary>Canvas units in a world unit of the picture.</summary>
    const float UnitsPerWorldUnit = 100;

    public Sprite? Sprite { get; set; }

    /// <summary>Share of the image that shows, 0 to 1. A picture with a border gets shorter instead of being cut.</summary>
    public float Fill { get; set => field = Math.Clamp(value, 0, 1); } = 1;
    public FillFrom FillFrom { get; set; }

    /// <summary>The picture keeps its proportions and stands in the middle.</summary>
    public bool KeepAspect { get; set; }

    /// <summary>The whole picture grows and shrinks, whatever border it has.</summary>
    public bool Stretched { get; set; }

    /// <summary>The picture repeats at its own size.</summary>
    public bool Tiled { get; set; }

    /// <summary>Size of the picture in canvas units.</summary>
    public Vector2 NativeSize => Sprite == null ? new(100) : Sprite.Size * UnitsPerWorldUnit;

    /// <summary>Gives the box the size of the picture.</summary>
    public void TakeNativeSize()
    {
        Box.AnchorMax = Box.AnchorMin;
        Box.Size = NativeSize;
    }

    internal override void Draw(in Brush brush)
    {
        Bounds area = Box.Area;
        if (Fill <= 0 || area.Size.X <= 0 || area.Size.Y <= 0) return;
        if (Sprite == null) Painter.Draw(brush, Part(area), brush.Color);
        else if (FillFrom == FillFrom.Clock && Fill < 1) DrawClock(brush, Sprite, area);
        else if (Tiled) DrawTiles(brush, Sprite, Part(area));
        else if (Sprite.Border != default && !Stretched) DrawSliced(brush, Sprite, Part(area));
        else
        {
            if (KeepAspect) area = Bounds.Around(area.Centre, NativeSize * Math.Min(area.Size.X / NativeSize.X, area.Size.Y / NativeSize.Y));
            Painter.Draw(brush, Sprite, Part(area), Part(new(Vector2.Zero, Vector2.One)), brush.Color);
        }
    }

    /// <summary>What the fill leaves of a rectangle.</summary>
    Bounds Part(Bounds whole)
    {
        Vector2 missing = whole.Size * (1 - Fill);
        return FillFrom switch
        {
            FillFrom.Left => whole with { Max = whole.Max - missing with { Y = 0 } },
            FillFrom.Right => whole with { Min = whole.Min + missing with { Y = 0 } },
            FillFrom.Bottom => whole with { Max = whole.Max - missing with { X = 0 } },
            FillFrom.Top => whole with { Min = whole.Min + missing with { X = 0 } },
            _ => whole,
        };
    }

    void DrawClock(in Brush brush, Sprite sprite, Bounds area)
    {
        // Each half is cut where the hand stands.
        Vector2 centre = area.Centre, hand = Angles.Direction(90 - 360 * Fill), behind = new(-hand.Y, hand.X);
        Cut cut = new(behind, Vector2.Dot(behind, centre));
        Bounds right = area with { Min = area.Min with { X = centre.X } }, left = area with { Max = area.Max with { X = centre.X } };
        Painter.Draw(brush, sprite, right, new(new(0.5f, 0), Vector2.One), brush.Color, Fill < 0.5f ? cut : null);
        if (Fill > 0.5f) Painter.Draw(brush, sprite, left, new(Vector2.Zero, new(0.5f, 1)), brush.Color, cut);
    }

    void DrawSliced(in Brush brush, Sprite sprite, Bounds area)
    {
        Edges border = sprite.Border;
        Vector2 low = new(border.Left, border.Bottom), high = new(border.Right, border.Top), size = sprite.Size;
        // Where there is no room for both corners, they share it.
        Vector2 room = Vector2.Min(Vector2.One, area.Size / Vector2.Max(new(0.01f), (low + high) * UnitsPerWorldUnit));
        ReadOnlySpan<Vector2> places = [area.Min, area.Min + low * UnitsPerWorldUnit * room, area.Max - high * UnitsPerWorldUnit * room, area.Max];
        ReadOnlySpan<Vector2> sources = [Vector2.Zero, low / size, Vector2.One - high / size, Vector2.One];
        for (int x = 0; x < 3; x++)
        {
            if (places[x + 1].X <= places[x].X) continue;
            for (int y = 0; y < 3; y++)
            {
                if (places[y + 1].Y <= places[y].Y) continue;
                Painter.Draw(brush, sprite, new(new(places[x].X, places[y].Y), new(places[x + 1].X, places[y + 1].Y)),
                    new(new(sources[x].X, sources[y].Y), new(sources[x + 1].X, sources[y + 1].Y)), brush.Color);
            }
        }
    }

    void DrawTiles(in Brush brush, Sprite sprite, Bounds area)
    {
        Vector2 tile = NativeSize;
        for (float x = area.Min.X; x < area.Max.X; x += tile.X)
            for (float y = area.Min.Y; y < area.Max.Y; y += tile.Y)
            {
                Vector2 shown = Vector2.Min(tile, area.Max - new Vector2(x, y));
                Painter.Draw(brush, sprite, new(new(x, y), new Vector2(x, y) + shown), new(Vector2.Zero, shown / tile), brush.Color);
            }
    }
}
