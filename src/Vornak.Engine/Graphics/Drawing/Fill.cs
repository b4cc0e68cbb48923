/*
 * Turns a closed outline into trapezoids. Cut gathers its rising and falling sides, then all
 * heights of corners and crossings in sorted order, and AddSlices fills each band between two
 * neighbouring heights.
 */
using System.Numerics;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>A piece of an area between two heights.</summary>
readonly record struct Slice(float Bottom, float Top, float LeftBottom, float LeftTop, float RightBottom, float RightTop);

/// <summary>
/// Cuts the inside of an outline into slices between all heights at which it has a corner or crosses itself. Works for
/// every outline, since nothing crosses between two such heights.
/// </summary>
static class Fill
{
    /// <summary>
    /// Low must be below High, or At would divide by zero. Winding is 1 where the outline runs
    /// upwards and -1 where it runs downwards.
    /// </summary>
    readonly record struct Side(Vector2 Low, Vector2 High, int Winding)
    {
        public float At(float y) => Low.X + (High.X - Low.X) * (y - Low.Y) / (High.Y - Low.Y);
    }

    public static void Cut(ReadOnlySpan<Vector2> outline, List<Slice> into)
    {
        into.Clear();
        List<Side> sides = [];
        for (int i = 0; i < outline.Length; i++)
        {
            Vector2 a = outline[i], b = outline[(i + 1) % outline.Length];
            // Level sides are left out: they bound no band from left or right, and their corners
            // give their height through the sides next to them.
            if (a.Y < b.Y) sides.Add(new(a, b, 1));
            else if (a.Y > b.Y) sides.Add(new(b, a, -1));
        }
        SortedSet<float> heights = [];
        for (int i = 0; i < sides.Count; i++)
        {
            heights.Add(sides[i].Low.Y);
            heights.Add(sides[i].High.Y);
            for (int j = 0; j < i; j++)
                if (Crossing(sides[i], sides[j]) is { } y) heights.Add(y);
        }
        float bottom = float.NaN;
        List<Side> crossed = [];
        foreach (float top in heights)
        {
            // The first height is compared with NaN, which is false, so it only becomes the bottom
            // of the first band.
            if (top > bottom) AddSlices(sides, crossed, bottom, top, into);
            bottom = top;
        }
    }

    static void AddSlices(List<Side> sides, List<Side> crossed, float bottom, float top, List<Slice> into)
    {
        // Sides are chosen and sorted at the middle, since at the edges of the band several may
        // meet in one point and have no clear order.
        float middle = (bottom + top) / 2;
        crossed.Clear();
        foreach (Side side in sides)
            if (side.Low.Y < middle && side.High.Y > middle) crossed.Add(side);
        crossed.Sort((a, b) => a.At(middle).CompareTo(b.At(middle)));
        int winding = 0, left = 0;
        for (int i = 0; i < crossed.Count; i++)
        {
            // An area reaches from where the winding leaves 0 to where it returns there. Windings
            // 1, 1, -1, -1 give one slice from the first side to the last, so overlaps are filled
            // once.
            if (winding == 0) left = i;
            winding += crossed[i].Winding;
            if (winding == 0)
                into.Add(new(bottom, top, crossed[left].At(bottom), crossed[left].At(top), crossed[i].At(bottom), crossed[i].At(top)));
        }
    }

    static float? Crossing(in Side a, in Side b)
    {
        float bottom = Math.Max(a.Low.Y, b.Low.Y), top = Math.Min(a.High.Y, b.High.Y);
        if (bottom >= top) return null;
        float below = a.At(bottom) - b.At(bottom), above = a.At(top) - b.At(top);
        // The sides cross where their distance changes sign. Distances of -1 below and 3 above put
        // it a quarter of the way up. Touching at an end gives 0 and no crossing, as that height
        // is already a corner's.
        return below * above < 0 ? bottom + (top - bottom) * below / (below - above) : null;
    }
}
