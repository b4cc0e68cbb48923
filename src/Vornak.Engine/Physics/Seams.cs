using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Common;
using nkast.Aether.Physics2D.Dynamics.Contacts;
using Vornak.Engine.Scenes;
using NativeBodyType = nkast.Aether.Physics2D.Dynamics.BodyType;
using NativeContact = nkast.Aether.Physics2D.Dynamics.Contacts.Contact;
using Vector2 = System.Numerics.Vector2;

namespace Vornak.Engine.Physics;

/// <summary>What a piece of the ground knows of its neighbours. All of it in the world, since ground does not move.</summary>
sealed class GroundPiece
{
    public int Version = -1;
    public Convex Shape;
    public readonly List<Convex> Neighbours = [];
}

/// <summary>
/// Ground consists of many pieces side by side. The solver looks at each of them alone, and so a body that runs over a floor
/// of tiles now and then hits the side of the next tile, although that side lies inside the ground: ghost collisions. And
/// something fast or heavily pressed, more than half through a thin floor, would be pushed out below it. Such contacts are
/// moved to the side of the piece that is open and through which the body came.
/// </summary>
static class Seams
{
    /// <summary>Steps and gaps between pieces that are no higher than this don't count.</summary>
    const float Tolerance = 0.02f;

    /// <summary>Farther in than a body gets at usual speeds.</summary>
    const float Deep = 0.1f;

    static readonly List<Piece> near = [];
    static int version;

    /// <summary>Some piece of the ground came, went or moved.</summary>
    public static void GroundChanged() => version++;

    /// <summary>
    /// Makes sure that the contact pushes out of the ground as a whole. False if the piece has no open side there.
    /// </summary>
    /// <param name="before">The contact at the last step, whose forces the solver starts from.</param>
    public static bool Smooth(NativeContact contact, in Manifold before)
    {
        bool isA = contact.FixtureA.Body.BodyType == NativeBodyType.Static;
        if (!isA && contact.FixtureB.Body.BodyType != NativeBodyType.Static || contact.Manifold.PointCount == 0) return true;
        Piece piece = (Piece)(isA ? contact.FixtureA : contact.FixtureB).Tag, body = (Piece)(isA ? contact.FixtureB : contact.FixtureA).Tag;
        if (piece.Shape.Count < 3) return true;
        GroundPiece ground = piece.Ground;
        if (ground.Version != version) LookAround(piece);
        ref Manifold manifold = ref contact.Manifold;
        bool isSameSide = before.PointCount > 0 && before.Type == manifold.Type && before.LocalNormal == manifold.LocalNormal;
        if (ground.Neighbours.Count == 0 && isSameSide) return true;

        contact.GetWorldManifold(out nkast.Aether.Physics2D.Common.Vector2 normal, out FixedArray2<nkast.Aether.Physics2D.Common.Vector2> points);
        Vector2 outwards = isA ? normal.ToNumerics() : -normal.ToNumerics();
        Vector2 onward = Onward(piece, body, before, isA);
        bool isNew = before.PointCount == 0;
        float reach = isNew ? Deep * (1 + onward.Length()) : float.MaxValue;
        if (!isSameSide && IsCarriedOut(onward, outwards)
            && ShallowestEntry(ground, body, onward, reach) is { Side: >= 0 } wayIn && (!isNew || wayIn.Depth > Deep))
        {
            PushOut(contact, isA, piece, body, wayIn, before);
            return true;
        }
        for (int i = 0; i < manifold.PointCount; i++)
            if (IsOpen(ground, points[i].ToNumerics(), outwards)) return true;
        if (isNew) onward = AgainstOtherGround(contact, body) ?? onward;
        Entry entry = ShallowestEntry(ground, body, onward, reach);
        if (entry.Side < 0 && isNew && !OnlyTouches(ground, body)) entry = ShallowestEntry(ground, body, default, float.MaxValue);
        if (entry.Side < 0)
        {
            manifold.PointCount = 0;
            return false;
        }
        PushOut(contact, isA, piece, body, entry, before);
        return true;
    }

    static void LookAround(Piece piece)
    {
        GroundPiece ground = piece.Ground;
        ground.Version = version;
        ground.Neighbours.Clear();
        ground.Shape = piece.Shape.At(piece.Mount.Pose);
        PhysicsWorld.PiecesIn(ground.Shape.Bounds.Grow(Tolerance), (int)piece.Fixture.CollisionCategories, near);
        foreach (Piece other in near)
        {
            if (other == piece || other.Shape.Count < 3 || other.Collider.IsTrigger || other.Mount.Native.BodyType != NativeBodyType.Static) continue;
            // What passes through a platform still meets the ground behind it.
            if (other.Collider.HoldsFromAboveOnly) continue;
            ground.Neighbours.Add(other.Shape.At(other.Mount.Pose));
        }
        near.Clear();
    }

    // ---- Open sides ----

    /// <summary>Whether the ground has a surface there that pushes in this direction.</summary>
    static bool IsOpen(GroundPiece ground, Vector2 point, Vector2 outwards)
    {
        if (ground.Neighbours.Count == 0) return true;
        for (int side = 0; side < ground.Shape.Count; side++)
            if (Vector2.Dot(ground.Shape.Normal(side), outwards) > 0.999f) return IsSideOpen(ground, side, point);
        // At a corner: open if the surface falls off to both sides of the direction.
        Vector2 along = new(-outwards.Y, outwards.X);
        const float reach = 0.1f, rise = 0.25f;
        return !IsBuried(ground, point + (along + outwards * rise) * reach) && !IsBuried(ground, point + (outwards * rise - along) * reach);
    }

    static bool IsSideOpen(GroundPiece ground, int side, Vector2 point)
    {
        Vector2 from = ground.Shape.Corners[side], way = ground.Shape.SideWay(side);
        float length = way.Length();
        way /= length;
        float at = Math.Clamp(Vector2.Dot(point - from, way), MathF.Min(Tolerance, length / 2), MathF.Max(length - Tolerance, length / 2));
        return !IsBuried(ground, from + way * at + new Vector2(way.Y, -way.X) * Tolerance);
    }

    static bool IsBuried(GroundPiece ground, Vector2 point)
    {
        foreach (Convex neighbour in ground.Neighbours)
            if (neighbour.Contains(point)) return true;
        return false;
    }

    // ---- The way out ----

    /// <summary>How far a body is inside one side of a piece: its two deepest points there. Negative depths are gaps.</summary>
    struct Entry
    {
        public int Side;
        public float Depth, SecondDepth;
        public Vector2 Point, SecondPoint;

        public void Take(Vector2 point, float depth)
        {
            if (Vector2.DistanceSquared(point, Point) < Tolerance * Tolerance) (Point, Depth) = depth > Depth ? (point, depth) : (Point, Depth);
            else if (depth > Depth) (SecondPoint, SecondDepth, Point, Depth) = (Point, Depth, point, depth);
            else if (depth > SecondDepth) (SecondPoint, SecondDepth) = (point, depth);
        }
    }

    /// <summary>
    /// The direction in which the body would be pushed right through the piece: its fast motion when the two have just met,
    /// later against what pushed it at the last step.
    /// </summary>
    static Vector2 Onward(Piece piece, Piece body, in Manifold before, bool isA)
    {
        if (before.PointCount == 0) return body.Mount.Native.LinearVelocity.ToNumerics() * (Time.StepLength / Deep);
        bool wasSideOfPiece = before.Type == ManifoldType.FaceA == isA;
        Vector2 normal = (wasSideOfPiece ? piece : body).Mount.Pose.DirectionToWorld(before.LocalNormal.ToNumerics());
        return wasSideOfPiece ? normal * -3 : normal * 3;
    }

    /// <summary>Two pieces of a thin floor must not push a body that is deep between them in opposite directions.</summary>
    static Vector2? AgainstOtherGround(NativeContact contact, Piece body)
    {
        for (ContactEdge? edge = body.Mount.Native.ContactList; edge != null; edge = edge.Next)
        {
            NativeContact other = edge.Contact;
            if (other == contact || edge.Other.BodyType != NativeBodyType.Static || !other.IsTouching || other.Manifold.PointCount == 0) continue;
            other.GetWorldManifold(out nkast.Aether.Physics2D.Common.Vector2 normal, out _);
            return normal.ToNumerics() * (other.FixtureA.Body == edge.Other ? -3 : 3);
        }
        return null;
    }

    static bool IsCarriedOut(Vector2 onward, Vector2 outwards) => Vector2.Dot(onward, outwards) > 1;

    /// <summary>The open side that the body has least entered and can have come through.</summary>
    /// <param name="reach">
    /// No deeper than this. What has just met the piece is not farther in than a step carries it: feet that leave the ground
    /// fast have not come up through it.
    /// </param>
    static Entry ShallowestEntry(GroundPiece ground, Piece body, Vector2 onward, float reach)
    {
        Convex shape = body.Shape.At(body.Mount.Pose);
        Entry best = new() { Side = -1, Depth = float.MaxValue };
        for (int side = 0; side < ground.Shape.Count; side++)
        {
            if (IsCarriedOut(onward, ground.Shape.Normal(side))) continue;
            Entry entry = EntryThrough(ground.Shape, side, shape);
            if (entry.Depth > float.MinValue && entry.Depth < best.Depth && IsSideOpen(ground, side, entry.Point)) best = entry;
        }
        // A gap on any side means that the two are apart.
        if (best.Depth < -Piece.Skin * 2 || best.Depth > reach) best.Side = -1;
        return best;
    }

    /// <summary>Whoever comes down just beside the piece is not in it, and must not be pushed out at its far end.</summary>
    static bool OnlyTouches(GroundPiece ground, Piece body)
    {
        Convex shape = body.Shape.At(body.Mount.Pose);
        for (int side = 0; side < ground.Shape.Count; side++)
            if (EntryThrough(ground.Shape, side, shape).Depth is > float.MinValue and < Tolerance) return true;
        return false;
    }

    /// <summary>Only what is over the side counts: what hangs over its end may be far below.</summary>
    static Entry EntryThrough(in Convex ground, int side, in Convex body)
    {
        Entry entry = new() { Side = side, Depth = float.MinValue, SecondDepth = float.MinValue };
        Vector2 from = ground.Corners[side], way = ground.SideWay(side), outwards = ground.Normal(side);
        float length = way.Length(), radius = body.Radius;
        way /= length;
        for (int i = 0; i < body.Count; i++)
        {
            Vector2 a = body.Corners[i] - from, step = body.SideWay(i);
            float at = Vector2.Dot(a, way), slope = Vector2.Dot(step, way), first = 0, last = 1;
            if (slope != 0)
            {
                (float atStart, float atEnd) = (-at / slope, (length - at) / slope);
                first = MathF.Max(first, MathF.Min(atStart, atEnd));
                last = MathF.Min(last, MathF.Max(atStart, atEnd));
            }
            else if (at < 0 || at > length) continue;
            if (first > last) continue;
            Take(a + step * first);
            Take(a + step * last);
        }
        return entry;

        void Take(Vector2 point) => entry.Take(point + from, radius - Vector2.Dot(point, outwards));
    }

    static void PushOut(NativeContact contact, bool isA, Piece piece, Piece body, in Entry entry, in Manifold before)
    {
        ref Manifold manifold = ref contact.Manifold;
        manifold.Type = isA ? ManifoldType.FaceA : ManifoldType.FaceB;
        manifold.LocalNormal = piece.Shape.Normal(entry.Side).ToNative();
        manifold.LocalPoint = piece.Shape.Corners[entry.Side].ToNative();
        manifold.PointCount = entry.SecondDepth > -Piece.Skin * 2 ? 2 : 1;
        Pose pose = body.Mount.Pose;
        // A point that was there at the last step keeps its forces, or the body would sink in a little.
        for (int i = 0; i < manifold.PointCount; i++)
        {
            ManifoldPoint point = new() { LocalPoint = pose.ToLocal(i == 0 ? entry.Point : entry.SecondPoint).ToNative() };
            point.Id.Key = OwnPoints | (uint)entry.Side << 8 | (uint)i;
            for (int old = 0; old < before.PointCount; old++)
            {
                if (before.Points[old].Id.Key != point.Id.Key) continue;
                point.NormalImpulse = before.Points[old].NormalImpulse;
                point.TangentImpulse = before.Points[old].TangentImpulse;
            }
            manifold.Points[i] = point;
        }
    }

    /// <summary>Sets the numbers of these points apart from those that the solver gives.</summary>
    const uint OwnPoints = 0x80000000;
}
