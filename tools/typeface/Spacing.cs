using Clipper2Lib;

namespace Vornak.Tools.Typeface;

/// <summary>Where the ink begins and ends in each row of a shape, one row a grid unit; null where there is none.</summary>
class Silhouette
{
    const int Lowest = -16;
    const int Highest = 60;

    readonly (double First, double Last)?[] rows = new (double, double)?[Highest - Lowest];

    public double Left { get; }
    public double Right { get; }

    public Silhouette(Paths64 shape)
    {
        List<List<Vec>> rings = shape.Select(Stroker.Ring).ToList();
        Left = rings.Min(r => r.Min(p => p.X));
        Right = rings.Max(r => r.Max(p => p.X));
        for (int row = 0; row < rows.Length; row++)
        {
            double y = Lowest + row + 0.5;
            foreach (List<Vec>? ring in rings)
                for (int i = 0; i < ring.Count; i++)
                {
                    (Vec a, Vec b) = (ring[i], ring[(i + 1) % ring.Count]);
                    if (a.Y > y == b.Y > y)
                        continue;
                    double x = a.X + (b.X - a.X) * (y - a.Y) / (b.Y - a.Y);
                    (double first, double last) = rows[row] ?? (x, x);
                    rows[row] = (Math.Min(first, x), Math.Max(last, x));
                }
        }
    }

    /// <summary>White between each row and the sides of the shape, from the baseline up.</summary>
    public IEnumerable<(double Left, double Right)?> White(double height) =>
        rows.Skip(-Lowest).Take((int)height).Select(r => r is var (first, last) ? (first - Left, Right - last) : ((double, double)?)null);
}

/// <summary>Side bearings and kerning from the white beside each shape: the emptier a side, the closer its neighbour.</summary>
static class Spacing
{
    const double Depth = 11;
    const double Pull = 0.72;
    const double Least = 2;

    public static void Place(Glyph glyph, DrawnGlyph drawn, Silhouette silhouette, Weight weight)
    {
        (int left, int _, int right, int _) = glyph.Bounds();
        if (drawn.Advance is { } fixedAdvance)
        {
            int advance = Grid.Units(fixedAdvance * weight.Wide);
            glyph.Shift((advance - left - right) / 2);
            glyph.Advance = advance;
            return;
        }
        List<(double Left, double Right)> white = silhouette.White(drawn.Height).Select(w => w ?? (Depth, Depth)).ToList();
        double Side(IEnumerable<double> whites) => Math.Max(Least, weight.Gap - whites.Average(w => Math.Min(w, Depth)) * Pull);
        (double leftSide, double rightSide) = drawn.Bearings ?? (Side(white.Select(w => w.Left)), Side(white.Select(w => w.Right)));
        glyph.Shift(Grid.Units(leftSide) - left);
        glyph.Advance = Grid.Units(leftSide) + right - left + Grid.Units(rightSide);
    }

    /// <summary>How far the right glyph moves towards the left one, in font units; 0 where the pair is even already.</summary>
    public static int Kern(Glyph left, Silhouette leftShape, Glyph right, Silhouette rightShape, Weight weight)
    {
        const double farthest = 24, strength = 0.6, smallest = 2;
        double between = (double)(left.Advance - left.Bounds().Right + right.Bounds().Left) / Grid.UnitsPerGrid;
        (double sum, double closest) = (0.0, farthest);
        foreach (((double Left, double Right)? a, (double Left, double Right)? b) in leftShape.White(Grid.Capital).Zip(rightShape.White(Grid.Capital)))
        {
            double white = a is null || b is null ? farthest : Math.Min(farthest, between + a.Value.Right + b.Value.Left);
            sum += white;
            closest = Math.Min(closest, white);
        }
        double excess = (sum / Grid.Capital - weight.Gap * 2.5) * strength;
        double kern = Math.Min(excess, closest - weight.Gap * 0.85);
        return kern < smallest ? 0 : -Grid.Units(kern);
    }
}
