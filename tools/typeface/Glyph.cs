/*
 * Holds a glyph either as outlines or as parts that place other glyphs at an offset. A part refers
 * to its glyph without copying it, so Bounds works down through the parts and shows later changes
 * to them. GlyphSet carries the result together with its character map and kerning.
 */
namespace Vornak.Tools.Typeface;

record Part(Glyph Glyph, int X = 0, int Y = 0)
{
    public (int Left, int Bottom, int Right, int Top) Bounds()
    {
        (int left, int bottom, int right, int top) = Glyph.Bounds();
        return (left + X, bottom + Y, right + X, top + Y);
    }
}

class Glyph
{
    public List<List<OutlinePoint>> Contours { get; init; } = [];
    public List<Part> Parts { get; init; } = [];
    public int Advance { get; set; }
    public int Index { get; set; }

    public (int Left, int Bottom, int Right, int Top) Bounds()
    {
        List<(int Left, int Bottom, int Right, int Top)> boxes = Contours.SelectMany(c => c).Select(p => (Left: p.X, Bottom: p.Y, Right: p.X, Top: p.Y))
            .Concat(Parts.Select(p => p.Bounds())).ToList();
        // A glyph without ink has the box 0, 0, 0, 0.
        return boxes.Count == 0 ? default : (boxes.Min(b => b.Left), boxes.Min(b => b.Bottom), boxes.Max(b => b.Right), boxes.Max(b => b.Top));
    }

    /// <summary>
    /// Moves the contours only; parts and advance stay as they are.
    /// </summary>
    public void Shift(int x)
    {
        foreach (List<OutlinePoint> contour in Contours)
            for (int i = 0; i < contour.Count; i++)
                contour[i] = contour[i] with { X = contour[i].X + x };
    }
}

record KernPair(Glyph Left, Glyph Right, int Shift);

record GlyphSet(List<Glyph> Glyphs, SortedDictionary<int, Glyph> Characters, List<KernPair> Kerning);
