using System.Numerics;
using System.Runtime.CompilerServices;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

/// <summary>
/// One solid piece of a collider, or the shape of a question: a polygon with corners in counter-clockwise order, a line of
/// two corners, or one corner with a radius around it. Two of them are compared by their separating axes.
/// </summary>
struct Convex
{
    /// <summary>What the solver accepts.</summary>
    public const int MostCorners = 8;

    [InlineArray(MostCorners)]
    public struct CornerList { Vector2 first; }

    public CornerList Corners;
    public int Count;
    public float Radius;

    public static Convex Circle(Vector2 centre, float radius)
    {
        Convex circle = new() { Count = 1, Radius = radius };
        circle.Corners[0] = centre;
        return circle;
    }

    public static Convex Line(Vector2 from, Vector2 to)
    {
        Convex line = new() { Count = 2 };
        line.Corners[0] = from;
        line.Corners[1] = to;
        return line;
    }

    /// <summary>A box from its middle and the ways to the middles of its right and upper side.</summary>
    public static Convex Box(Vector2 centre, Vector2 right, Vector2 up)
    {
        Convex box = new() { Count = 4 };
        box.Corners[0] = centre - right - up;
        box.Corners[1] = centre + right - up;
        box.Corners[2] = centre + right + up;
        box.Corners[3] = centre - right + up;
        box.PutInOrder();
        return box;
    }

    public static Convex Polygon(ReadOnlySpan<Vector2> corners)
    {
        Convex polygon = new() { Count = corners.Length };
        corners.CopyTo(polygon.Corners);
        polygon.PutInOrder();
        return polygon;
    }

    public readonly Vector2 Middle
    {
        get
        {
            Vector2 sum = default;
            for (int i = 0; i < Count; i++) sum += Corners[i];
            return sum / Count;
        }
    }

    public readonly float Area
    {
        get
        {
            if (Count == 1) return MathF.PI * Radius * Radius;
            float area = 0;
            for (int i = 1; i < Count - 1; i++) area += Cross(Corners[i] - Corners[0], Corners[i + 1] - Corners[0]);
            return area / 2;
        }
    }

    /// <summary>Mirrored corners run clockwise: turn them round, the first one stays.</summary>
    public void PutInOrder()
    {
        if (Count > 2 && Area < 0) ((Span<Vector2>)Corners)[1..Count].Reverse();
    }

    /// <summary>Placed in the world by the pose of its body.</summary>
    public readonly Convex At(in Pose pose)
    {
        Convex placed = new() { Count = Count, Radius = Radius };
        for (int i = 0; i < Count; i++) placed.Corners[i] = pose.ToWorld(Corners[i]);
        return placed;
    }

    public readonly Bounds Bounds
    {
        get
        {
            Vector2 min = Corners[0], max = min;
            for (int i = 1; i < Count; i++)
            {
                min = Vector2.Min(min, Corners[i]);
                max = Vector2.Max(max, Corners[i]);
            }
            return new Bounds(min, max).Grow(Radius);
        }
    }

    /// <summary>How far it reaches along a direction of length 1.</summary>
    public readonly float Farthest(Vector2 direction)
    {
        float farthest = Vector2.Dot(Corners[0], direction);
        for (int i = 1; i < Count; i++) farthest = MathF.Max(farthest, Vector2.Dot(Corners[i], direction));
        return farthest + Radius;
    }

    /// <summary>From one corner to the next.</summary>
    public readonly Vector2 SideWay(int side) => Corners[side + 1 < Count ? side + 1 : 0] - Corners[side];

    /// <summary>Out of the side that begins at a corner.</summary>
    public readonly Vector2 Normal(int side)
    {
        Vector2 way = SideWay(side);
        return Maths.Normal(new(way.Y, -way.X));
    }

    public readonly bool Contains(Vector2 point)
    {
        if (Count < 3) return DistanceTo(point) <= 0;
        for (int i = 0; i < Count; i++)
        {
            if (Cross(SideWay(i), point - Corners[i]) < 0) return false;
        }
        return true;
    }

    /// <summary>0 inside.</summary>
    public readonly float DistanceTo(Vector2 point)
    {
        if (Count > 2 && Contains(point)) return 0;
        float nearest = float.MaxValue;
        for (int i = 0; i < Count; i++)
            nearest = MathF.Min(nearest, Vector2.DistanceSquared(point, NearestOnSide(i, point)));
        return MathF.Max(0, MathF.Sqrt(nearest) - Radius);
    }

    readonly Vector2 NearestOnSide(int side, Vector2 point)
    {
        Vector2 from = Corners[side], way = SideWay(side);
        float length = way.LengthSquared();
        return length == 0 ? from : from + way * Math.Clamp(Vector2.Dot(point - from, way) / length, 0, 1);
    }

    public readonly bool Overlaps(in Convex other)
    {
        if (Count == 1) return other.DistanceTo(Corners[0]) <= Radius;
        if (other.Count == 1) return DistanceTo(other.Corners[0]) <= other.Radius;
        return !IsApart(this, other) && !IsApart(other, this);

        static bool IsApart(in Convex a, in Convex b)
        {
            for (int i = 0; i < a.Count; i++)
            {
                Vector2 normal = a.Normal(i);
                if (b.Lowest(normal) > Vector2.Dot(a.Corners[i], normal)) return true;
            }
            return false;
        }
    }

    /// <summary>
    /// Between this shape and another; below 0 as far as they would have to be moved apart. The normal leads from this one to the other.
    /// </summary>
    public readonly float Gap(in Convex other, out Vector2 normal)
    {
        // Two round shapes in one spot: any way leads apart.
        (float gap, normal) = (float.MinValue, Vector2.UnitY);
        Widest(this, other, 1, ref gap, ref normal);
        Widest(other, this, -1, ref gap, ref normal);
        if (gap >= 0 || Count + other.Count == 2)
        {
            // The nearest places may be a corner and a side, or two corners.
            Vector2 way = ShortestWay(this, other), back = ShortestWay(other, this);
            if (back.LengthSquared() < way.LengthSquared()) way = -back;
            gap = way.Length();
            if (gap > 0) normal = way / gap;
        }
        return gap - Radius - other.Radius;
    }

    /// <summary>The side of one shape that lies farthest before the other, both without their radius.</summary>
    static void Widest(in Convex a, in Convex b, float sign, ref float gap, ref Vector2 normal)
    {
        for (int i = 0; a.Count > 1 && i < a.Count; i++)
        {
            Vector2 outwards = a.Normal(i);
            float between = b.Lowest(outwards) - Vector2.Dot(a.Corners[i], outwards);
            if (between > gap) (gap, normal) = (between, outwards * sign);
        }
    }

    /// <summary>From a corner of one to the outline of the other.</summary>
    static Vector2 ShortestWay(in Convex from, in Convex to)
    {
        Vector2 shortest = new(float.MaxValue);
        for (int i = 0; i < from.Count; i++)
            for (int side = 0; side < to.Count; side++)
            {
                Vector2 way = to.NearestOnSide(side, from.Corners[i]) - from.Corners[i];
                if (way.LengthSquared() < shortest.LengthSquared()) shortest = way;
            }
        return shortest;
    }

    public readonly float Lowest(Vector2 direction)
    {
        float lowest = float.MaxValue;
        for (int i = 0; i < Count; i++) lowest = MathF.Min(lowest, Vector2.Dot(Corners[i], direction));
        return lowest;
    }

    /// <summary>Where a ray with a direction of length 1 enters. Inside: distance 0, normal against the direction.</summary>
    public readonly bool Ray(Vector2 origin, Vector2 direction, float length, out float distance, out Vector2 normal)
    {
        (distance, normal) = (0, -direction);
        if (DistanceTo(origin) <= 0) return true;
        distance = float.MaxValue;
        for (int i = 0; i < Count; i++)
        {
            if (Radius > 0) RayOnCorner(Corners[i], origin, direction, ref distance, ref normal);
            if (Count > 1) RayOnSide(i, origin, direction, ref distance, ref normal);
        }
        return distance <= length;
    }

    readonly void RayOnCorner(Vector2 corner, Vector2 origin, Vector2 direction, ref float distance, ref Vector2 normal)
    {
        Vector2 offset = origin - corner;
        float along = Vector2.Dot(offset, direction), rest = along * along - offset.LengthSquared() + Radius * Radius;
        if (rest < 0) return;
        float at = -along - MathF.Sqrt(rest);
        if (at < 0 || at >= distance) return;
        distance = at;
        normal = (offset + direction * at) / Radius;
    }

    readonly void RayOnSide(int side, Vector2 origin, Vector2 direction, ref float distance, ref Vector2 normal)
    {
        Vector2 outwards = Normal(side);
        float speed = Vector2.Dot(direction, outwards);
        if (speed >= 0) return;
        Vector2 from = Corners[side] + outwards * Radius, to = from + SideWay(side);
        float at = Vector2.Dot(from - origin, outwards) / speed;
        if (at < 0 || at >= distance) return;
        Vector2 point = origin + direction * at;
        if (Vector2.Dot(point - from, to - from) < 0 || Vector2.Dot(point - to, from - to) < 0) return;
        distance = at;
        normal = outwards;
    }

    /// <summary>
    /// How far this shape gets in a direction of length 1 before it meets another. The normal is the other's, against the
    /// direction if they overlap from the start.
    /// </summary>
    public readonly bool Sweep(Vector2 direction, float length, in Convex other, out float distance, out Vector2 normal)
    {
        if (other.Count == 1)
        {
            // Seen from this shape a round one is a point that comes towards its own widened outline.
            Convex widened = this;
            widened.Radius += other.Radius;
            bool met = widened.Ray(other.Corners[0], -direction, length, out distance, out normal);
            normal = distance == 0 ? -direction : -normal;
            return met;
        }
        if (Count == 1)
        {
            Convex widened = other;
            widened.Radius += Radius;
            return widened.Ray(Corners[0], direction, length, out distance, out normal);
        }
        (distance, normal) = (float.MinValue, -direction);
        float leaves = float.MaxValue;
        if (!Narrow(other, this, direction, 1, ref distance, ref leaves, ref normal)) return false;
        if (!Narrow(this, other, direction, -1, ref distance, ref leaves, ref normal)) return false;
        if (distance > length || distance > leaves || leaves < 0) return false;
        if (distance <= 0) (distance, normal) = (0, -direction);
        return true;
    }

    /// <summary>The stretch of the way on which no side of one shape lies between the two.</summary>
    static bool Narrow(in Convex fixedOne, in Convex moving, Vector2 direction, float sign,
        ref float enters, ref float leaves, ref Vector2 normal)
    {
        for (int i = 0; i < fixedOne.Count; i++)
        {
            Vector2 outwards = fixedOne.Normal(i);
            float gap = moving.Lowest(outwards) - Vector2.Dot(fixedOne.Corners[i], outwards), speed = Vector2.Dot(direction, outwards) * sign;
            if (speed == 0)
            {
                if (gap > 0) return false;
            }
            else if (speed < 0)
            {
                float at = gap / -speed;
                if (at > enters) (enters, normal) = (at, outwards * sign);
            }
            else leaves = MathF.Min(leaves, -gap / speed);
        }
        return true;
    }

    /// <summary>What lies below a height, with its middle. Takes a round shape as a box of the same area.</summary>
    public readonly float AreaBelow(float height, out Vector2 middle)
    {
        Convex shape = this;
        if (Count == 1)
        {
            float half = Radius * MathF.Sqrt(MathF.PI) / 2;
            shape = Box(Corners[0], new(half, 0), new(0, half));
        }
        Vector2 sum = default, origin = default;
        float area = 0;
        bool hasOrigin = false;
        Vector2 before = default;
        for (int i = 0; i < shape.Count; i++)
        {
            Vector2 a = shape.Corners[i], b = shape.Corners[i + 1 < shape.Count ? i + 1 : 0];
            if (a.Y <= height) Add(a);
            if (a.Y < height != b.Y < height) Add(a + (b - a) * ((height - a.Y) / (b.Y - a.Y)));
        }
        middle = area > 0 ? sum / area : default;
        return area;

        void Add(Vector2 corner)
        {
            if (!hasOrigin) (hasOrigin, origin) = (true, corner);
            else
            {
                float part = Cross(before - origin, corner - origin) / 2;
                area += part;
                sum += part / 3 * (origin + before + corner);
            }
            before = corner;
        }
    }

    public static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
}

/// <summary>Place and turn of a body, without scale.</summary>
readonly record struct Pose(Vector2 Position, float Cos, float Sin)
{
    public Vector2 ToWorld(Vector2 p) => new(p.X * Cos - p.Y * Sin + Position.X, p.X * Sin + p.Y * Cos + Position.Y);
    public Vector2 DirectionToWorld(Vector2 v) => new(v.X * Cos - v.Y * Sin, v.X * Sin + v.Y * Cos);
    public Vector2 DirectionToLocal(Vector2 v) => new(v.X * Cos + v.Y * Sin, v.Y * Cos - v.X * Sin);
    public Vector2 ToLocal(Vector2 p) => DirectionToLocal(p - Position);
}
