using System.Numerics;
using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Collision.Shapes;
using nkast.Aether.Physics2D.Common;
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
/// of tiles now and then hits the side of the next tile, although that side lies inside the ground. Such contacts are moved
/// to the side of the piece that is open.
/// </summary>
static class Seams
{
    /// <summary>Steps and gaps between pieces that are no higher than this don't count.</summary>
    const float Tolerance = 0.02f;

    static int version;

    /// <summary>Some piece of the ground came, went or moved.</summary>
    public static void GroundChanged() => version++;

    /// <summary>
    /// Makes sure that the contact pushes out of the ground as a whole. False if the piece has no open side there.
    /// </summary>
    /// <param name="before">The contact at the last step, whose forces the solver starts from.</param>
    public static bool Smooth(NativeContact contact, ref Manifold before)
    {
        bool isA = contact.FixtureA.Body.BodyType == NativeBodyType.Static;
        if (!isA && contact.FixtureB.Body.BodyType != NativeBodyType.Static || contact.Manifold.PointCount == 0) return true;
        Piece piece = (Piece)(isA ? contact.FixtureA : contact.FixtureB).Tag;
        if (piece.Shape.Count < 3) return true;
        GroundPiece ground = piece.Ground;
        if (ground.Version != version) LookAround(piece);
        if (ground.Neighbours.Count == 0) return true;

        contact.GetWorldManifold(out nkast.Aether.Physics2D.Common.Vector2 normal, out FixedArray2<nkast.Aether.Physics2D.Common.Vector2> points);
        Vector2 outwards = isA ? normal.ToNumerics() : -normal.ToNumerics();
        for (int i = 0; i < contact.Manifold.PointCount; i++)
            if (IsOpen(ground, points[i].ToNumerics(), outwards)) return true;
        return Redirect(contact, isA, piece, ref before);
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
            ground.Neighbours.Add(other.Shape.At(other.Mount.Pose));
        }
        near.Clear();
    }

    static readonly List<Piece> near = [];

    /// <summary>Whether the ground has a surface there that pushes in this direction.</summary>
    static bool IsOpen(GroundPiece ground, Vector2 point, Vector2 outwards)
    {
        for (int side = 0; side < ground.Shape.Count; side++)
            if (Vector2.Dot(ground.Shape.Normal(side), outwards) > 0.999f) return IsSideOpen(ground, side, point);
        // At a corner: open if the surface falls off to both sides of the direction.
        Vector2 along = new(-outwards.Y, outwards.X);
        const float reach = 0.1f, rise = 0.25f;
        return !IsBuried(ground, point + (along + outwards * rise) * reach) && !IsBuried(ground, point + (outwards * rise - along) * reach);
    }

    static bool IsSideOpen(GroundPiece ground, int side, Vector2 point)
    {
        Vector2 from = ground.Shape.Corners[side], way = ground.Shape.Corners[side + 1 < ground.Shape.Count ? side + 1 : 0] - from;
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

    /// <summary>The body is pushed out through the open side that it has least entered.</summary>
    static bool Redirect(NativeContact contact, bool isA, Piece piece, ref Manifold before)
    {
        Piece other = (Piece)(isA ? contact.FixtureB : contact.FixtureA).Tag;
        Convex body = other.Shape.At(other.Mount.Pose);
        float skin = contact.FixtureA.Shape.Radius + contact.FixtureB.Shape.Radius, best = float.MinValue;
        int bestSide = -1;
        for (int side = 0; side < piece.Ground.Shape.Count; side++)
        {
            int deepest = Deepest(body, piece.Ground.Shape, side, except: -1, out float gap);
            if (gap <= best || !IsSideOpen(piece.Ground, side, body.Corners[deepest])) continue;
            (best, bestSide) = (gap, side);
        }
        if (bestSide < 0 || best > skin) return false;

        int first = Deepest(body, piece.Ground.Shape, bestSide, except: -1, out _), second = Deepest(body, piece.Ground.Shape, bestSide, first, out float secondGap);
        ref Manifold manifold = ref contact.Manifold;
        manifold.Type = isA ? ManifoldType.FaceA : ManifoldType.FaceB;
        manifold.LocalNormal = piece.Shape.Normal(bestSide).ToNative();
        manifold.LocalPoint = piece.Shape.Corners[bestSide].ToNative();
        manifold.PointCount = second >= 0 && secondGap <= skin ? 2 : 1;
        manifold.Points[0] = PointAt(first, before);
        if (manifold.PointCount == 2) manifold.Points[1] = PointAt(second, before);
        return true;

        // A point that was there at the last step keeps its forces, or the body would sink in a little.
        ManifoldPoint PointAt(int corner, in Manifold before)
        {
            ManifoldPoint point = new() { LocalPoint = other.Shape.Corners[corner].ToNative() };
            point.Id.Key = RedirectedPoint | (uint)bestSide << 8 | (uint)corner;
            for (int i = 0; i < before.PointCount; i++)
                if (before.Points[i] is var old && old.Id.Key == point.Id.Key) return old;
            return point;
        }
    }

    /// <summary>Sets the numbers of these points apart from those that the solver gives.</summary>
    const uint RedirectedPoint = 0x80000000;

    static int Deepest(in Convex body, in Convex ground, int side, int except, out float gap)
    {
        Vector2 outwards = ground.Normal(side);
        int deepest = -1;
        gap = float.MaxValue;
        for (int i = 0; i < body.Count; i++)
        {
            float here = Vector2.Dot(body.Corners[i] - ground.Corners[side], outwards);
            if (i == except || here >= gap) continue;
            (deepest, gap) = (i, here);
        }
        return deepest;
    }
}
