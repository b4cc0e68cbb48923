using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>
/// Walls and grounds that nothing shines through. What lies wholly behind one is not drawn, which is half of the picture
/// indoors.
/// </summary>
sealed class Covers
{
    /// <summary>Smaller ones hide too little to be asked for each piece behind them.</summary>
    const float Smallest = 1;

    readonly List<(Bounds Area, int Place)> covers = [];

    public void Find(List<Renderer> fromBackToFront)
    {
        covers.Clear();
        for (int i = 0; i < fromBackToFront.Count; i++)
            if (fromBackToFront[i] is SpriteRenderer { Covered: { } area } && area.Size is { X: > Smallest, Y: > Smallest }) covers.Add((area, i));
    }

    /// <summary>Behind something that comes after this place.</summary>
    public bool Hide(in Bounds piece, int place)
    {
        for (int i = covers.Count - 1; i >= 0 && covers[i].Place > place; i--)
        {
            Bounds area = covers[i].Area;
            if (area.Min.X <= piece.Min.X && area.Min.Y <= piece.Min.Y && area.Max.X >= piece.Max.X && area.Max.Y >= piece.Max.Y) return true;
        }
        return false;
    }
}
