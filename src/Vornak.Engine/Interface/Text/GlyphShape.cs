using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>Closed curves of a glyph, which become a picture of how much of each pixel they cover (a coverage rasteriser).</summary>
sealed class GlyphShape
{
    readonly List<(Vector2 Place, bool IsOnCurve)> points = [];
    readonly List<int> starts = [];
    float[] covered = [];
    int width, height;

    public void Clear()
    {
        points.Clear();
        starts.Clear();
    }

    public void Begin() => starts.Add(points.Count);
    public void Add(Vector2 place, bool isOnCurve) => points.Add((place, isOnCurve));

    /// <summary>Leans to the right by so much for each unit upwards.</summary>
    public void Slant(float lean)
    {
        for (int i = 0; i < points.Count; i++)
            points[i] = (points[i].Place with { X = points[i].Place.X + lean * points[i].Place.Y }, points[i].IsOnCurve);
    }

    /// <summary>Control points count too, so it is never too small.</summary>
    public Bounds Bounds()
    {
        if (points.Count == 0) return default;
        (Vector2 min, Vector2 max) = (points[0].Place, points[0].Place);
        foreach ((Vector2 place, _) in points) (min, max) = (Vector2.Min(min, place), Vector2.Max(max, place));
        return new(min, max);
    }

    /// <summary>
    /// Coverage of each pixel from 0 to 1, rows from the top. A point of the outline stands at
    /// (origin.X + x * scale.X, origin.Y - y * scale.Y).
    /// </summary>
    public Span<float> Cover(int pixelsWide, int pixelsHigh, Vector2 origin, Vector2 scale)
    {
        (width, height) = (pixelsWide, pixelsHigh);
        // Two more, because the last edge of a row writes into the next pixel.
        int size = width * height + 2;
        if (covered.Length < size) covered = new float[size];
        Array.Clear(covered, 0, size);
        scale.Y = -scale.Y;
        for (int i = 0; i < starts.Count; i++)
            CoverContour(starts[i], i + 1 < starts.Count ? starts[i + 1] : points.Count, origin, scale);

        // What the edges wrote are changes from pixel to pixel.
        float sum = 0;
        for (int i = 0; i < width * height; i++)
        {
            sum += covered[i];
            covered[i] = Math.Min(1, Math.Abs(sum));
        }
        return covered.AsSpan(0, width * height);
    }

    void CoverContour(int from, int to, Vector2 origin, Vector2 scale)
    {
        if (to - from < 2) return;
        (Vector2 Place, bool IsOnCurve) At(int i)
        {
            (Vector2 place, bool isOnCurve) = points[from + i % (to - from)];
            return (origin + place * scale, isOnCurve);
        }
        // Between two control points lies a point of the curve that is not written down.
        int start = to - from - 1;
        while (start >= 0 && !At(start).IsOnCurve) start--;
        Vector2 pen = start >= 0 ? At(start).Place : (At(0).Place + At(to - from - 1).Place) / 2;
        for (int i = 1; i <= to - from; i++)
        {
            (Vector2 place, bool isOnCurve) = At(start + i);
            if (isOnCurve) CoverLine(pen, place);
            else
            {
                (Vector2 next, bool nextIsOnCurve) = At(start + i + 1);
                if (nextIsOnCurve) i++;
                else next = (place + next) / 2;
                CoverCurve(pen, place, next);
                place = next;
            }
            pen = place;
        }
    }

    void CoverCurve(Vector2 from, Vector2 control, Vector2 to)
    {
        // A piece strays from the curve by a quarter of the bend / (pieces * pieces): here by a thirtieth of a pixel at most.
        int pieces = 1 + (int)MathF.Sqrt((from - 2 * control + to).Length() * 8);
        Vector2 last = from;
        for (int i = 1; i <= pieces; i++)
        {
            float t = (float)i / pieces;
            Vector2 place = Vector2.Lerp(Vector2.Lerp(from, control, t), Vector2.Lerp(control, to, t), t);
            CoverLine(last, place);
            last = place;
        }
    }

    /// <summary>Adds what an edge changes in each row: the share of the pixel it crosses, then the full row behind it.</summary>
    void CoverLine(Vector2 a, Vector2 b)
    {
        if (a.Y == b.Y) return;
        float direction = a.Y < b.Y ? 1 : -1;
        if (direction < 0) (a, b) = (b, a);
        float slope = (b.X - a.X) / (b.Y - a.Y), x = a.X;
        for (int row = Math.Max(0, (int)a.Y); row < Math.Min(height, MathF.Ceiling(b.Y)); row++)
        {
            float rise = Math.Min(row + 1, b.Y) - Math.Max(row, a.Y), next = x + slope * rise;
            CoverRow(row * width, Math.Min(x, next), Math.Max(x, next), rise * direction);
            x = next;
        }
    }

    void CoverRow(int row, float left, float right, float amount)
    {
        int first = (int)left, last = (int)MathF.Ceiling(right);
        if (last <= first + 1)
        {
            float behind = (left + right) / 2 - first;
            covered[row + first] += amount * (1 - behind);
            covered[row + first + 1] += amount * behind;
            return;
        }
        float before = 0, perPixel = 1 / (right - left);
        for (int pixel = first; pixel < last; pixel++)
        {
            // Area to the right of the edge up to the end of this pixel.
            float from = Math.Max(left, pixel), to = Math.Min(right, pixel + 1);
            float within = (to - from) * perPixel;
            float area = (from - left) * perPixel + within * (pixel + 1 - (from + to) / 2);
            covered[row + pixel] += amount * (area - before);
            before = area;
        }
        covered[row + last] += amount * (1 - before);
    }
}
