/*
 * Turns the settings of each kind of collider into convex parts. A setter that accepts its value
 * calls ShapeChanged, which marks the shape as old and tells the mount; the parts themselves come
 * later from Build. The base class calls Build with the matrix to the body when it refreshes the
 * solver's shape, and with the matrix to the world for bounds and point tests, so Build must
 * depend on nothing but the settings and the matrix it is given.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

public sealed class BoxCollider : Collider
{
    public Vector2 Size
    {
        // While SizeOf is set, a size assigned here is kept but not shown; it counts again once
        // SizeOf is null.
        get => SizeOf?.Size ?? field;
        set { if (Numbers.Take(ref field, value, this)) ShapeChanged(); }
    } = Vector2.One;

    /// <summary>The box takes its size from this tiled sprite and changes with it.</summary>
    public SpriteRenderer? SizeOf
    {
        get;
        set
        {
            // The old sprite is let go first, or it would go on marking this box as old.
            if (field is not null) field.Resized -= ShapeChanged;
            field = value;
            if (value is not null) value.Resized += ShapeChanged;
            ShapeChanged();
        }
    }

    /// <summary>Lies over a picture, wherever its pivot is.</summary>
    public void Cover(Sprite picture) => (Size, Offset) = (picture.Size, picture.Bounds.Centre);

    /// <summary>A border around the size that takes off the corners, in world units whatever the scale.</summary>
    public float EdgeRadius { get; set { if (Numbers.Take(ref field, value, this)) ShapeChanged(); } }

    private protected override void Build(in Matrix3x2 place, List<Convex> into)
    {
        Vector2 centre = Vector2.Transform(Offset, place);
        Vector2 right = Vector2.TransformNormal(new(Size.X / 2, 0), place), up = Vector2.TransformNormal(new(0, Size.Y / 2), place);
        if (EdgeRadius <= 0) { into.Add(Convex.Box(centre, right, up)); return; }
        // The radius is added after the matrix has scaled the half axes: a width of 1 at scale 2
        // gives a half axis of 1, and a radius of 0.1 makes it 1.1.
        Vector2 wider = right + Maths.Normal(right) * EdgeRadius, higher = up + Maths.Normal(up) * EdgeRadius;
        into.Add(Convex.Polygon(
        [
            centre + wider - up, centre + wider + up, centre + right + higher, centre - right + higher,
            centre - wider + up, centre - wider - up, centre - right - higher, centre + right - higher,
        ]));
    }
}

public sealed class CircleCollider : Collider
{
    public float Radius { get; set { if (Numbers.Take(ref field, value, this)) ShapeChanged(); } } = 0.5f;

    /// <summary>Stays round: the larger scale counts.</summary>
    private protected override void Build(in Matrix3x2 place, List<Convex> into)
    {
        // The lengths of the rows carry no sign: scales of 2 and -3 turn a radius of 0.5 into 1.5.
        float scale = MathF.Max(new Vector2(place.M11, place.M12).Length(), new Vector2(place.M21, place.M22).Length());
        into.Add(Convex.Circle(Vector2.Transform(Offset, place), Radius * scale));
    }
}

/// <summary>A box with round ends on its shorter sides.</summary>
public sealed class CapsuleCollider : Collider
{
    public Vector2 Size { get; set { if (Numbers.Take(ref field, value, this)) ShapeChanged(); } } = new(0.5f, 1);

    private protected override void Build(in Matrix3x2 place, List<Convex> into)
    {
        Vector2 half = Size / 2, longWay = half.X > half.Y ? Vector2.UnitX : Vector2.UnitY, shortWay = new(longWay.Y, longWay.X);
        // A size of (0.5, 1) gives a radius of 0.25 and puts the centres of the ends 0.25 from the
        // middle. With equal sides they fall together.
        float radius = MathF.Min(half.X, half.Y), straight = MathF.Max(half.X, half.Y) - radius;
        Span<Vector2> corners = stackalloc Vector2[Convex.MostCorners];
        for (int i = 0; i < corners.Length; i++)
        {
            // Four corners on each end, a little outside of the circle so that the area is right.
            Vector2 onCircle = Angles.Direction(22.5f + 45 * i) * (radius * 1.05f);
            // The matrix comes last, so an uneven scale stretches the round ends, unlike a circle.
            corners[i] = Vector2.Transform(Offset + longWay * (onCircle.Y + (i < 4 ? straight : -straight)) + shortWay * onCircle.X, place);
        }
        into.Add(Convex.Polygon(corners));
    }
}

/// <summary>A polygon, corners in order, concave allowed.</summary>
public sealed class PolygonCollider : Collider
{
    ConvexParts parts = ConvexParts.None;

    public Vector2[] Points
    {
        get;
        set
        {
            if (!Array.TrueForAll(value, p => Numbers.AreFine(p, this))) return;
            field = value;
            // Split once here, not in each Build: corners altered inside the array count only when
            // it is assigned again.
            parts = ConvexParts.Of(value);
            ShapeChanged();
        }
    } = [];

    private protected override void Build(in Matrix3x2 place, List<Convex> into) => parts.Place(Offset, place, into);
}

/// <summary>An open line without an inside.</summary>
public sealed class EdgeCollider : Collider
{
    public Vector2[] Points
    {
        get;
        set
        {
            if (!Array.TrueForAll(value, p => Numbers.AreFine(p, this))) return;
            field = value;
            ShapeChanged();
        }
    } = [];

    private protected override void Build(in Matrix3x2 place, List<Convex> into)
    {
        // A repeated point adds no line of length zero, and fewer than two points add none at all.
        for (int i = 1; i < Points.Length; i++)
            if (Points[i] != Points[i - 1])
                into.Add(Convex.Line(Vector2.Transform(Points[i - 1] + Offset, place), Vector2.Transform(Points[i] + Offset, place)));
    }
}
