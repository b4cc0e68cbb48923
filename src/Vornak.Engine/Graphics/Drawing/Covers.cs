using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>
/// Walls and grounds that nothing shines through. What lies wholly behind them is not drawn, which is half of the picture
/// indoors (occlusion culling).
/// </summary>
sealed class Covers
{
    /// <summary>Smaller ones hide too little to be asked for each piece behind them.</summary>
    const float Smallest = 1;

    /// <summary>Neighbours may leave so much between them, which is less than a pixel.</summary>
    const float Gap = 0.001f;

    readonly List<(Bounds Area, int Place)> covers = [];

    public void Find(List<Renderer> fromBackToFront)
    {
        covers.Clear();
        for (int i = 0; i < fromBackToFront.Count; i++)
            if (fromBackToFront[i] is SpriteRenderer { Covered: { } area } && area.Size is { X: > Smallest, Y: > Smallest }) covers.Add((area, i));
    }

    /// <summary>Behind things that come after this place, one or several side by side.</summary>
    public bool Hide(in Bounds piece, int place) => Hide(piece, place, covers.Count);

    bool Hide(in Bounds piece, int place, int covers)
    {
        Vector2 min = piece.Min, max = piece.Max;
        if (max.X - min.X < Gap || max.Y - min.Y < Gap) return true;
        while (--covers >= 0 && this.covers[covers].Place > place)
        {
            Bounds area = this.covers[covers].Area;
            if (!area.Overlaps(piece)) continue;
            // What looks out on its sides must be behind others.
            float bottom = Math.Max(min.Y, area.Min.Y), top = Math.Min(max.Y, area.Max.Y);
            return Hide(new(min, new(max.X, bottom)), place, covers)
                && Hide(new(new(min.X, top), max), place, covers)
                && Hide(new(new(min.X, bottom), new(area.Min.X, top)), place, covers)
                && Hide(new(new(area.Max.X, bottom), new(max.X, top)), place, covers);
        }
        return false;
    }
}
