/*
 * Holds a rectangle as its two corners and derives centre, size, tests and combinations from them.
 * Each operation returns a new value, and the constructor does not check that Min lies below Max.
 */
using System.Numerics;

namespace Vornak.Engine.Scenes;

/// <summary>An upright rectangle in world units.</summary>
public readonly record struct Bounds(Vector2 Min, Vector2 Max)
{
    public static Bounds Around(Vector2 centre, Vector2 size) => new(centre - size / 2, centre + size / 2);

    /// <summary>The smallest one that holds both points.</summary>
    public static Bounds Of(Vector2 a, Vector2 b) => new(Vector2.Min(a, b), Vector2.Max(a, b));

    public Vector2 Centre => (Min + Max) / 2;
    public Vector2 Size => Max - Min;

    public bool Contains(Vector2 point) => point.X >= Min.X && point.Y >= Min.Y && point.X <= Max.X && point.Y <= Max.Y;
    /// <summary>
    /// Edges count, so rectangles that only touch overlap.
    /// </summary>
    public bool Overlaps(in Bounds other) => Min.X <= other.Max.X && Min.Y <= other.Max.Y && Max.X >= other.Min.X && Max.Y >= other.Min.Y;
    public Bounds Merge(in Bounds other) => new(Vector2.Min(Min, other.Min), Vector2.Max(Max, other.Max));
    public Bounds Grow(float margin) => new(Min - new Vector2(margin), Max + new Vector2(margin));

    /// <summary>The bounds of this rectangle after it was moved, turned and scaled.</summary>
    public Bounds Transform(in Matrix3x2 matrix)
    {
        Vector2 centre = Vector2.Transform(Centre, matrix), half = Size / 2;
        // Absolute values give the farthest corner on each axis without transforming all four: a
        // quarter turn of half size (2, 1) reaches (1, 2).
        Vector2 reach = new(MathF.Abs(matrix.M11) * half.X + MathF.Abs(matrix.M21) * half.Y, MathF.Abs(matrix.M12) * half.X + MathF.Abs(matrix.M22) * half.Y);
        return new(centre - reach, centre + reach);
    }
}
