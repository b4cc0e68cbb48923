/*
 * Files resting renderers under the square that holds the middle of their bounds, so that a search
 * need only visit squares near the views. TryAdd notes square and index in the renderer, and
 * Remove relies on both. The bounds are those at entry, so whatever moves must be removed and
 * entered anew.
 */
using System.Runtime.InteropServices;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>Renderers at rest, by the square of the world in which their middle lies (spatial grid).</summary>
sealed class StillThings
{
    /// <summary>World units. Larger things than a square are not entered: there are few.</summary>
    const float Width = 16;

    public readonly record struct Entry(Renderer Renderer, Bounds Bounds);

    public sealed class Square
    {
        public readonly List<Entry> entries = new(128);
    }

    readonly Dictionary<(int, int), Square> squares = [];

    public bool TryAdd(Renderer renderer, in Bounds bounds)
    {
        // Negated so that a size of NaN is refused, too.
        if (!(Math.Max(bounds.Size.X, bounds.Size.Y) <= Width)) return false;
        (int, int) place = (Column(bounds.Centre.X), Column(bounds.Centre.Y));
        if (!squares.TryGetValue(place, out Square? square)) squares[place] = square = new();
        (renderer.square, renderer.placeInSquare) = (square, square.entries.Count);
        square.entries.Add(new(renderer, bounds));
        renderer.Transform.rests = true;
        return true;
    }

    public void Remove(Renderer renderer)
    {
        List<Entry> entries = renderer.square!.entries;
        Entry last = entries[^1];
        // The last entry fills the gap, so its index must change with it: removing A from A, B, C
        // leaves C, B.
        entries[renderer.placeInSquare] = last;
        last.Renderer.placeInSquare = renderer.placeInSquare;
        entries.RemoveAt(entries.Count - 1);
        renderer.square = null;
    }

    public void Find(List<Bounds> views, List<Renderer> into)
    {
        if (views.Count == 0) return;
        Bounds all = views[0];
        foreach (Bounds view in views) all = all.Merge(view);
        // A thing 16 wide can reach into view while its middle lies 8 units outside.
        all = all.Grow(Width / 2);
        int left = Column(all.Min.X), right = Column(all.Max.X), bottom = Column(all.Min.Y), top = Column(all.Max.Y);
        // With more squares in range than exist, walking the existing ones is shorter. 1f makes
        // the product a float, which an int could not hold for huge views.
        if ((right - left + 1f) * (top - bottom + 1f) > squares.Count)
        {
            foreach (Square square in squares.Values) Find(square, views, into);
            return;
        }
        for (int x = left; x <= right; x++)
            for (int y = bottom; y <= top; y++)
                if (squares.TryGetValue((x, y), out Square? square)) Find(square, views, into);
    }

    static void Find(Square square, List<Bounds> views, List<Renderer> into)
    {
        foreach (ref readonly Entry entry in CollectionsMarshal.AsSpan(square.entries))
            if (Views.Overlap(views, entry.Bounds) && entry.Renderer.isRunning) into.Add(entry.Renderer);
    }

    /// <summary>
    /// Floor puts -1 in column -1, where a bare cast would give 0. The clamp keeps the result
    /// within int.
    /// </summary>
    static int Column(float place) => (int)MathF.Floor(Math.Clamp(place, -1e8f, 1e8f) / Width);
}
