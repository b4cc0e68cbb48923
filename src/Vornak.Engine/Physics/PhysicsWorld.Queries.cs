/*
 * Answers rays, box casts, overlaps and collider-to-collider measurements in two stages. The broad
 * phase first gathers pieces whose surroundings are near, then each piece's own shape is tested
 * exactly at the pose of its mount. Results land in static lists that the queries share, so they
 * are copied out or reduced to one answer before the next query empties them. Ties in distance are
 * settled by the collider's sequence. Public queries carry out noted changes before they look at
 * poses; the internal ways in that take or fill a caller's list differ in this.
 */
using System.Numerics;
using nkast.Aether.Physics2D.Collision;
using nkast.Aether.Physics2D.Dynamics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

/// <summary>
/// Queries see everything that was moved, made or switched before the call, each collider once, triggers too, and also what
/// lies around the start. Lists that are passed in are emptied first.
/// </summary>
public static partial class PhysicsWorld
{
    static readonly List<Piece> candidates = [];
    static readonly List<RayHit> hits = [];
    /// <summary>
    /// Kind is 0 for solid colliders with a body, 1 for solid ones without, 2 for triggers.
    /// Distance is squared and only serves for sorting.
    /// </summary>
    static readonly List<(int Kind, float Distance, Collider Collider)> found = [];
    static readonly BroadPhaseQueryCallback collect = Collect;
    static readonly BroadPhaseRayCastCallback collectOnRay = CollectOnRay;
    /// <summary>
    /// Where Collect puts its pieces. It keeps pointing at the list of the last search, so each
    /// search has to set it again.
    /// </summary>
    static List<Piece> collected = candidates;
    /// <summary>
    /// Collect filters by this, so it must be set before the broad phase is asked.
    /// </summary>
    static int wantedLayers;

    // ---- Rays ----

    /// <summary>The nearest hit. The direction needs no length of 1; without any length there is no hit.</summary>
    public static bool Raycast(Vector2 origin, Vector2 direction, float length, int mask, out RayHit hit)
    {
        CastRay(origin, direction, length, mask);
        return Nearest(out hit);
    }

    /// <summary>For many short ways near each other: what is around them is looked up once.</summary>
    internal static bool Raycast(List<Piece> around, Vector2 origin, Vector2 way, out RayHit hit)
    {
        // Carries out no changes and asks no broad phase: the pieces are taken as the caller
        // gathered them. A way without length would be divided by zero, so it skips the test and
        // finds nothing.
        hits.Clear();
        float length = way.Length();
        if (length > 0) MeetPieces(around, origin, way / length, length);
        return Nearest(out hit);
    }

    static bool Nearest(out RayHit hit)
    {
        hit = default;
        // One pass is enough for a single answer. An empty collider marks that nothing has been
        // taken yet.
        foreach (RayHit other in hits)
            if (hit.Collider is null || Nearer(other, hit) < 0) hit = other;
        return hit.Collider is not null;
    }

    /// <summary>All hits, nearest first.</summary>
    public static void RaycastAll(Vector2 origin, Vector2 direction, float length, int mask, List<RayHit> into)
    {
        CastRay(origin, direction, length, mask);
        hits.Sort(nearestFirst);
        into.Clear();
        into.AddRange(hits);
    }

    static readonly Comparison<RayHit> nearestFirst = Nearer;

    /// <summary>
    /// The sequence decides between equal distances; otherwise the order in which the tree hands
    /// out pieces would show in the result.
    /// </summary>
    static int Nearer(RayHit a, RayHit b) =>
        a.Distance != b.Distance ? a.Distance.CompareTo(b.Distance) : a.Collider.Sequence.CompareTo(b.Collider.Sequence);

    static void CastRay(Vector2 origin, Vector2 direction, float length, int mask)
    {
        hits.Clear();
        direction = Maths.Normal(direction);
        // Written as a negation so that a length that is no number is refused too. The hits are
        // already emptied, so callers then see none instead of those of the query before.
        if (direction == default || !(length >= 0) || !Maths.IsFinite(origin)) return;
        CarryOutChanges();
        candidates.Clear();
        wantedLayers = mask;
        // Only the ray for the tree is cut. An infinite length along (1, 0) would give an end with
        // no number in Y, as 0 times infinity is none; cut, a ray from (5, 0) ends at (100005, 0).
        RayCastInput ray = new() { Point1 = origin.ToNative(), Point2 = (origin + direction * MathF.Min(length, LongestRay)).ToNative(), MaxFraction = 1 };
        ((PairFinder)Native.ContactManager.BroadPhase).RayCast(collectOnRay, ref ray, mask);
        MeetPieces(candidates, origin, direction, length);
    }

    static void MeetPieces(List<Piece> pieces, Vector2 origin, Vector2 direction, float length)
    {
        foreach (Piece piece in pieces)
        {
            // The ray goes into the body's space instead of the shape into the world. A pose only
            // turns and moves, so the distance found holds in the world as well.
            Pose pose = piece.Mount.Pose;
            if (!piece.Shape.Ray(pose.ToLocal(origin), pose.DirectionToLocal(direction), length, out float distance, out Vector2 normal)) continue;
            AddHit(new(piece.Collider, origin + direction * distance, pose.DirectionToWorld(normal), distance));
        }
    }

    const float LongestRay = 100_000;

    /// <summary>A collider of several pieces counts where it is met first.</summary>
    static void AddHit(RayHit hit)
    {
        if (hit.Collider.Pieces.Count > 1)
        {
            for (int i = 0; i < hits.Count; i++)
            {
                if (!ReferenceEquals(hits[i].Collider, hit.Collider)) continue;
                // Pieces come in no order of distance. If one is met at 4 and another of the same
                // collider at 2.5, the entry at 4 is replaced.
                if (hit.Distance < hits[i].Distance) hits[i] = hit;
                return;
            }
        }
        hits.Add(hit);
    }

    /// <summary>The first thing that a box meets on its way. The point lies on that thing.</summary>
    public static bool BoxCast(Vector2 centre, Vector2 size, float angle, Vector2 direction, float distance, int mask, out RayHit hit)
    {
        hit = default;
        hits.Clear();
        direction = Maths.Normal(direction);
        if (direction == default || !(distance >= 0) || !Maths.IsFinite(centre)) return false;
        Convex box = MakeBox(centre, size, angle);
        Bounds start = box.Bounds;
        Vector2 way = direction * MathF.Min(distance, LongestRay);
        // The box moves straight, so start and end bounds merged cover its whole way. A box of 1
        // by 1 going 10 to the right from (0, 0) gives (-0.5, -0.5) to (10.5, 0.5). On a slant
        // this takes in too much, which the sweep sorts out.
        Find(start.Merge(new(start.Min + way, start.Max + way)), mask, candidates);
        foreach (Piece piece in candidates)
        {
            Convex shape = piece.Shape.At(piece.Mount.Pose);
            if (!box.Sweep(direction, distance, shape, out float met, out Vector2 normal)) continue;
            // The point stays empty until this hit proves the nearest so far, since comparing
            // needs only distance and collider.
            RayHit other = new(piece.Collider, default, normal, met);
            if (hit.Collider is not null && Nearer(other, hit) >= 0) continue;
            hit = other with { Point = TouchingPoint(box, direction * met, shape, normal) };
        }
        return hit.Collider is not null;
    }

    /// <summary>Middle of the stretch along which the two lie against each other.</summary>
    static Vector2 TouchingPoint(in Convex box, Vector2 moved, in Convex shape, Vector2 normal)
    {
        Vector2 along = new(-normal.Y, normal.X);
        (float boxFrom, float boxTo, _) = Front(box, moved, along, -normal);
        (float shapeFrom, float shapeTo, float surface) = Front(shape, default, along, normal);
        // Both stretches are measured along the same line, so their overlap runs from the larger
        // start to the smaller end. With normal (0, 1), a box over X 0 to 2 and a shape over 1 to
        // 5 give -2 to 0 and -5 to -1; the middle is -1.5, which is X 1.5.
        float middle = (MathF.Max(boxFrom, shapeFrom) + MathF.Min(boxTo, shapeTo)) / 2;
        return along * middle + normal * surface;
    }

    /// <summary>The corners farthest in one direction, as a stretch along the other.</summary>
    static (float From, float To, float Height) Front(in Convex shape, Vector2 moved, Vector2 along, Vector2 direction)
    {
        float height = float.MinValue, from = float.MaxValue, to = float.MinValue;
        for (int i = 0; i < shape.Count; i++) height = MathF.Max(height, Vector2.Dot(shape.Corners[i] + moved, direction));
        for (int i = 0; i < shape.Count; i++)
        {
            Vector2 corner = shape.Corners[i] + moved;
            // The tolerance lets both ends of an edge count although rounding leaves one slightly
            // lower. A lone foremost corner gives a stretch without length.
            if (Vector2.Dot(corner, direction) < height - 0.001f) continue;
            from = MathF.Min(from, Vector2.Dot(corner, along));
            to = MathF.Max(to, Vector2.Dot(corner, along));
        }
        return (from, to, height + shape.Radius);
    }

    // ---- Overlaps ----

    /// <summary>Solid colliders of bodies first, then other solid ones, then triggers; of each the nearest to the centre first.</summary>
    public static void OverlapCircle(Vector2 centre, float radius, int mask, List<Collider> into) =>
        Overlap(Convex.Circle(centre, radius), mask, into);

    public static void OverlapBox(Vector2 centre, Vector2 size, float angle, int mask, List<Collider> into) =>
        Overlap(MakeBox(centre, size, angle), mask, into);

    public static void OverlapPoint(Vector2 point, int mask, List<Collider> into) => Overlap(Convex.Circle(point, 0), mask, into);

    /// <summary>The first of the list that the same call with a list gives.</summary>
    public static Collider? OverlapCircle(Vector2 centre, float radius, int mask) => FirstOverlap(Convex.Circle(centre, radius), mask);
    public static Collider? OverlapBox(Vector2 centre, Vector2 size, float angle, int mask) => FirstOverlap(MakeBox(centre, size, angle), mask);
    public static Collider? OverlapPoint(Vector2 point, int mask) => FirstOverlap(Convex.Circle(point, 0), mask);

    static Collider? FirstOverlap(in Convex area, int mask)
    {
        // Does the full search and sort, which is what makes it agree with the list version.
        FindOverlaps(area, mask);
        return found.Count > 0 ? found[0].Collider : null;
    }

    static void Overlap(in Convex area, int mask, List<Collider> into)
    {
        FindOverlaps(area, mask);
        into.Clear();
        foreach ((_, _, Collider collider) in found) into.Add(collider);
    }

    static void FindOverlaps(in Convex area, int mask)
    {
        found.Clear();
        Vector2 centre = area.Middle;
        if (!Maths.IsFinite(centre)) return;
        Find(area.Bounds, mask, candidates);
        foreach (Piece piece in candidates)
        {
            Collider collider = piece.Collider;
            // One touching piece is enough, and the distance is taken from the whole collider's
            // bounds, so it doesn't matter which piece that was.
            if (collider.Pieces.Count > 1 && IsFound(collider)) continue;
            if (!area.Overlaps(piece.Shape.At(piece.Mount.Pose))) continue;
            // Trigger is asked first: a trigger on a body is 2, not 0.
            int kind = collider.IsTrigger ? 2 : collider.Body is null ? 1 : 0;
            found.Add((kind, Vector2.DistanceSquared(collider.Bounds.Centre, centre), collider));
        }
        found.Sort(inOrder);
    }

    static bool IsFound(Collider collider)
    {
        foreach ((_, _, Collider other) in found)
            if (ReferenceEquals(other, collider)) return true;
        return false;
    }

    /// <summary>
    /// Kind outweighs distance: a solid collider of a body at 25 comes before a trigger at 1.
    /// </summary>
    static readonly Comparison<(int Kind, float Distance, Collider Collider)> inOrder = static (a, b) =>
        a.Kind != b.Kind ? a.Kind.CompareTo(b.Kind)
        : a.Distance != b.Distance ? a.Distance.CompareTo(b.Distance)
        : a.Collider.Sequence.CompareTo(b.Collider.Sequence);

    // ---- Two colliders ----

    /// <summary>From one collider to another; below 0 as deep as they lie in each other. The normal leads from the first to the second.</summary>
    public static float Distance(Collider from, Collider to, out Vector2 normal)
    {
        CarryOutChanges();
        (float least, normal) = (float.MaxValue, default);
        foreach (Piece a in from.Pieces)
            foreach (Piece b in to.Pieces)
            {
                float gap = a.Shape.At(a.Mount.Pose).Gap(b.Shape.At(b.Mount.Pose), out Vector2 outwards);
                // Overlap counts as less than any gap, so -0.2 wins over 0.5. If either collider
                // has no pieces, the result stays float.MaxValue with a zero normal.
                if (gap < least) (least, normal) = (gap, outwards);
            }
        return least;
    }

    /// <summary>How far a collider gets before it meets another one. The normal is the other's.</summary>
    public static bool Cast(Collider moving, Vector2 direction, float length, Collider other, out float distance, out Vector2 normal)
    {
        CarryOutChanges();
        (distance, normal) = (length, default);
        bool meets = false;
        direction = Maths.Normal(direction);
        foreach (Piece a in moving.Pieces)
            foreach (Piece b in other.Pieces)
            {
                // The distance found so far is the limit for the next pair: after a meeting at 4
                // on a way of 10, later pairs are swept only up to 4. Without any meeting the full
                // length remains.
                if (!a.Shape.At(a.Mount.Pose).Sweep(direction, distance, b.Shape.At(b.Mount.Pose), out float way, out Vector2 met)) continue;
                (distance, normal, meets) = (way, met, true);
            }
        return meets;
    }

    // ---- Candidates ----

    static Convex MakeBox(Vector2 centre, Vector2 size, float angle) =>
        Convex.Box(centre, Angles.Turn(new(size.X / 2, 0), angle), Angles.Turn(new(0, size.Y / 2), angle));

    /// <summary>
    /// PiecesIn only adds to the list and leaves noted changes alone; emptying and carrying out
    /// happen here.
    /// </summary>
    internal static void Find(Bounds bounds, int mask, List<Piece> into)
    {
        CarryOutChanges();
        into.Clear();
        PiecesIn(bounds, mask, into);
    }

    /// <summary>Pieces whose surroundings overlap the bounds. Usable while the solver works.</summary>
    internal static void PiecesIn(Bounds bounds, int mask, List<Piece> into)
    {
        (wantedLayers, collected) = (mask, into);
        AABB box = new(bounds.Min.ToNative(), bounds.Max.ToNative());
        ((PairFinder)Native.ContactManager.BroadPhase).Query(collect, ref box, mask);
    }

    static bool Collect(int proxy)
    {
        Fixture fixture = Native.ContactManager.BroadPhase.GetProxy(proxy).Fixture;
        // The layer test is needed because the broad phase heeds the mask only when it is exactly
        // the ground; otherwise it reports pieces of other layers too. The tag must hold the
        // piece.
        if (((int)fixture.CollisionCategories & wantedLayers) != 0) collected.Add((Piece)fixture.Tag);
        return true;
    }

    static float CollectOnRay(ref RayCastInput ray, int proxy)
    {
        // An area search may have left this pointing at a caller's list.
        collected = candidates;
        Collect(proxy);
        // Handing back the fraction unchanged keeps the ray at full length, so the tree goes on to
        // the pieces behind.
        return ray.MaxFraction;
    }
}
