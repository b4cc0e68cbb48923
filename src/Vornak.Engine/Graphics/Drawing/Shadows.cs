using System.Numerics;
using System.Runtime.InteropServices;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>How far the light of a lamp gets to all sides before solid things stop it (visibility polygon).</summary>
sealed class Shadows
{
    /// <summary>A lamp is not one point but a few beside each other: so its shadows have a soft edge.</summary>
    public const int Bulbs = 4;

    /// <summary>The most triangles that one lamp's shadows take.</summary>
    public const int MostTriangles = Bulbs * MostRays;

    const int MostRays = 240, RaysWithoutCorner = 24;

    /// <summary>Units from the first bulb to the last, and so far light goes into what stops it: its outside is seen.</summary>
    const float Width = 0.16f, Depth = 0.35f;

    /// <summary>Degrees beside a cone that its soft edge still lights, and to both sides of a corner.</summary>
    const float EdgeOfCone = 12, Beside = 0.03f;

    readonly List<Piece> around = [];

    /// <summary>The nearest first: what lies behind the end of a ray need not be asked.</summary>
    readonly List<(float Distance, Convex Shape)> shapes = [];

    /// <summary>For each shape in which direction the bulb sees it, and half of how wide.</summary>
    readonly List<(float Middle, float Half)> seen = [];
    readonly List<float> angles = [];
    readonly List<Vector2> ends = [];

    Vector2 axis;
    float half, radius;

    public static float BesideMiddle(int bulb) => Width * ((bulb + 0.5f) / Bulbs - 0.5f);

    /// <summary>Looks up what is near, once for all bulbs. What the lamp is inside of stops nothing.</summary>
    /// <param name="half">Degrees of the cone to both sides of its axis.</param>
    public void Find(PointLight light, Vector2 axis, float half)
    {
        (this.axis, this.half, radius) = (axis, MathF.Min(half + EdgeOfCone, 180), light.Radius);
        Vector2 place = light.Transform.Position;
        PhysicsWorld.Find(BoundsOfCone(place), light.StopsAt, around);
        shapes.Clear();
        foreach (Piece piece in around)
        {
            if (piece.Collider.IsTrigger || piece.Collider.LetsLightThrough) continue;
            Convex shape = piece.Shape.At(piece.Mount.Pose);
            float distance = shape.DistanceTo(place);
            if (distance > Width && distance < radius) shapes.Add((distance, shape));
        }
        shapes.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
    }

    Bounds BoundsOfCone(Vector2 place)
    {
        if (half >= 90) return Bounds.Around(place, new(radius * 2));
        Bounds cone = Bounds.Around(place, Vector2.One);
        for (float side = -1; side <= 1; side += 0.5f)
        {
            // Farther than the light, for the arc bulges between two of these places.
            Vector2 end = place + Angles.Turn(axis, half * side) * radius * 1.1f;
            cone = cone.Merge(new(end, end));
        }
        return cone;
    }

    /// <summary>Where the light of one bulb ends, from side to side of the cone, seen from the bulb with its axis upwards. Valid until the next call.</summary>
    public ReadOnlySpan<Vector2> Reach(Vector2 bulb)
    {
        angles.Clear();
        seen.Clear();
        ends.Clear();
        for (int i = 0; i <= RaysWithoutCorner; i++) angles.Add(half * (2f * i / RaysWithoutCorner - 1));
        foreach (ref readonly (float, Convex Shape) near in CollectionsMarshal.AsSpan(shapes)) AddCorners(near.Shape, bulb);
        angles.Sort();
        foreach (float angle in angles) ends.Add(Angles.Turn(new Vector2(0, Distance(bulb, angle)), angle));
        return CollectionsMarshal.AsSpan(ends);
    }

    void AddCorners(in Convex shape, Vector2 bulb)
    {
        float up = Angles.Of(axis), middle = Angles.Between(up, Angles.Of(shape.Middle - bulb)), widest = 0;
        for (int i = 0; i < shape.Count; i++)
        {
            Vector2 way = shape.Corners[i] - bulb;
            float angle = Angles.Between(up, Angles.Of(way));
            widest = MathF.Max(widest, MathF.Abs(Angles.Between(middle, angle)));
            if (angles.Count > MostRays - 2 || MathF.Abs(angle) > half || way.LengthSquared() > radius * radius) continue;
            angles.Add(angle - Beside);
            angles.Add(angle + Beside);
        }
        // Round things reach beyond their one corner.
        seen.Add((middle, shape.Radius > 0 ? 180 : widest));
    }

    float Distance(Vector2 bulb, float angle)
    {
        Vector2 direction = Angles.Turn(axis, angle);
        ReadOnlySpan<(float Distance, Convex Shape)> all = CollectionsMarshal.AsSpan(shapes);
        ReadOnlySpan<(float Middle, float Half)> directions = CollectionsMarshal.AsSpan(seen);
        float reach = radius;
        // A bulb is nearer to a shape than the lamp's middle by less than this.
        for (int i = 0; i < all.Length && all[i].Distance - Width < reach; i++)
        {
            float beside = MathF.Abs(directions[i].Middle - angle);
            if (MathF.Min(beside, 360 - beside) > directions[i].Half) continue;
            if (all[i].Shape.Ray(bulb, direction, reach, out float distance, out _)) reach = MathF.Min(reach, distance + Depth);
        }
        return reach;
    }
}
