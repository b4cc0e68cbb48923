using System.Numerics;
using System.Runtime.InteropServices;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>
/// A closed outline, filled with a picture that stands still in the world, with other pictures along its edge. The outline
/// may be concave or cross itself; its points are the object's own.
/// </summary>
public sealed class GroundRenderer : Renderer
{
    /// <summary>The edge picture lies on sides that are no steeper than this, 50 degrees.</summary>
    const float SteepestEdge = 0.64f;

    readonly List<Vector2> points = [];
    readonly List<Slice> slices = [];
    Bounds around;
    bool isCut, turnsLeft;

    public IReadOnlyList<Vector2> Points => InsideOf?.Points ?? points;
    public Sprite? Fill { get; set; }

    /// <summary>Along the outline where it faces up; its pivot lies on the line.</summary>
    public Sprite? Edge { get; set; }

    /// <summary>Along the rest of the outline.</summary>
    public Sprite? Side { get; set; }

    /// <summary>Shows the outline of another one, but only what lies inside it: bodies stand between both.</summary>
    public GroundRenderer? InsideOf { get; set; }

    public void SetPoints(ReadOnlySpan<Vector2> outline)
    {
        points.Clear();
        points.AddRange(outline);
        if (outline.Length > 0) around = new(outline[0], outline[0]);
        foreach (Vector2 p in outline) around = around.Merge(new(p, p));
        isCut = false;
    }

    public override Bounds Bounds
    {
        get
        {
            GroundRenderer shape = InsideOf ?? this;
            if (shape.points.Count == 0) return Bounds.Around(Transform.Position, Vector2.Zero);
            return shape.around.Grow(Edge?.Size.Y ?? 0).Transform(Transform.Matrix);
        }
    }

    internal override void Draw(in Pen pen)
    {
        GroundRenderer shape = InsideOf ?? this;
        if (shape.points.Count < 3) return;
        if (Fill != null) shape.DrawFill(pen, Fill);
        ReadOnlySpan<Vector2> outline = CollectionsMarshal.AsSpan(shape.points);
        for (int i = 0; i < outline.Length; i++) DrawSide(pen, outline, i, shape.turnsLeft);
    }

    void DrawFill(in Pen pen, Sprite picture)
    {
        if (!isCut)
        {
            isCut = true;
            Drawing.Fill.Cut(CollectionsMarshal.AsSpan(points), slices);
            float area = 0;
            for (int i = 0; i < points.Count; i++) area += Cross(points[i], points[(i + 1) % points.Count]);
            turnsLeft = area > 0;
        }
        uint texture = SpritePages.Find(picture).Texture;
        Vector2 size = picture.Size;
        ref readonly Matrix3x2 toWorld = ref Transform.Matrix;
        Span<(Vector2, Vector2, uint)> corners = stackalloc (Vector2, Vector2, uint)[4];
        foreach (ref readonly Slice s in CollectionsMarshal.AsSpan(slices))
        {
            (float left, float right) = (Math.Min(s.LeftBottom, s.LeftTop), Math.Max(s.RightBottom, s.RightTop));
            if (!pen.View.Overlaps(new Bounds(new(left, s.Bottom), new(right, s.Top)).Transform(toWorld))) continue;
            corners[0] = Corner(s.LeftBottom, s.Bottom, toWorld, size, pen.Color);
            corners[1] = Corner(s.RightBottom, s.Bottom, toWorld, size, pen.Color);
            corners[2] = Corner(s.RightTop, s.Top, toWorld, size, pen.Color);
            corners[3] = Corner(s.LeftTop, s.Top, toWorld, size, pen.Color);
            pen.Draw(texture, corners);
        }
    }

    /// <summary>The pattern belongs to the world, so that neighbours join.</summary>
    static (Vector2, Vector2, uint) Corner(float x, float y, in Matrix3x2 toWorld, Vector2 size, uint color)
    {
        Vector2 place = Vector2.Transform(new(x, y), toWorld);
        return (place, new Vector2(place.X, -place.Y) / size, color);
    }

    // ---- Edge ----

    /// <summary>
    /// A strip along one side. Its ends are cut along the middle between it and its neighbours, so that strips meet without
    /// gaps and none reaches out of the ground.
    /// </summary>
    void DrawSide(in Pen pen, ReadOnlySpan<Vector2> outline, int i, bool turnsLeft)
    {
        int n = outline.Length;
        // Walk so that the ground lies to the right: the strip's pictures have it below them.
        int step = turnsLeft ? -1 : 1;
        Vector2 a = outline[i], b = outline[(i + step + n) % n], before = outline[(i - step + n) % n], after = outline[(i + 2 * step + 2 * n) % n];
        Vector2 along = Maths.Normal(b - a);
        if (along == Vector2.Zero || (along.X > SteepestEdge ? Edge : Side) is not { } picture) return;
        float length = Vector2.Distance(a, b);
        float above = InsideOf == null ? picture.Bounds.Max.Y : 0, below = picture.Bounds.Min.Y;
        float startSlant = Slant(Maths.Normal(a - before), along), endSlant = -Slant(along, Maths.Normal(after - b));

        ref readonly Matrix3x2 toWorld = ref Transform.Matrix;
        PagePlace place = SpritePages.Find(picture);
        Vector2 source = place.Max - place.Min, up = new(-along.Y, along.X);
        float top = place.Min.Y + source.Y * (1 - picture.Pivot.Y - above / picture.Size.Y), bottom = place.Max.Y;
        Span<(Vector2, Vector2, uint)> corners = stackalloc (Vector2, Vector2, uint)[4];
        float reach = Math.Max(Math.Abs(startSlant), Math.Abs(endSlant)) * Math.Max(above, -below);
        for (float from = MathF.Floor(-reach / picture.Size.X) * picture.Size.X; from < length + reach; from += picture.Size.X)
        {
            float to = from + picture.Size.X;
            // Where the strip begins and ends at its lower and upper border, cut to this repetition of the picture.
            (float low0, float low1) = Cut(startSlant * below, length + endSlant * below, from, to);
            (float high0, float high1) = Cut(startSlant * above, length + endSlant * above, from, to);
            if (low1 <= low0 && high1 <= high0) continue;
            Vector2 At(float x, float y) => a + along * x + up * y;
            if (!pen.View.Overlaps(Bounds.Of(At(from, below), At(to, above)).Grow(above - below).Transform(toWorld))) continue;
            float Source(float x) => place.Min.X + (x - from) / picture.Size.X * source.X;
            corners[0] = (Vector2.Transform(At(low0, below), toWorld), new(Source(low0), bottom), pen.Color);
            corners[1] = (Vector2.Transform(At(low1, below), toWorld), new(Source(low1), bottom), pen.Color);
            corners[2] = (Vector2.Transform(At(high1, above), toWorld), new(Source(high1), top), pen.Color);
            corners[3] = (Vector2.Transform(At(high0, above), toWorld), new(Source(high0), top), pen.Color);
            pen.Draw(place.Texture, corners);
        }
    }

    static (float, float) Cut(float start, float end, float from, float to)
    {
        if (end < start) start = end = (start + end) / 2;
        return (Math.Clamp(start, from, to), Math.Clamp(end, from, to));
    }

    /// <summary>How far the cut between two sides goes along the second one for each unit above the line.</summary>
    static float Slant(Vector2 before, Vector2 after)
    {
        float straight = 1 + Vector2.Dot(before, after);
        return straight < 0.2f ? 0 : Cross(before, after) / straight;
    }

    static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}
