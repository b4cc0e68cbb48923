/*
 * Turns a drawn outline into convex pieces and puts them into the world as shapes. An outline that
 * is convex already becomes a single piece; others are snapped to an integer grid, merged into
 * clean loops, cut into triangles, and the triangles are then joined greedily into larger pieces.
 * Whole-number coordinates let neighbours find each other by exactly equal sides. The pieces are
 * made once and only read afterwards, while placing appends transformed copies to a list of the
 * caller.
 */
using System.Numerics;
using Clipper2Lib;

namespace Vornak.Engine.Physics;

/// <summary>
/// A drawn outline as convex pieces. Outlines that touch or cross themselves, repeat points or have none do no harm: what
/// lies inside any of their loops is solid.
/// </summary>
sealed class ConvexParts
{
    /// <summary>Points nearer than one step of this grid are one.</summary>
    const double StepsInAUnit = 1000;

    public static readonly ConvexParts None = new([]);

    readonly Convex[] parts;

    ConvexParts(Convex[] parts) => this.parts = parts;

    public static ConvexParts Of(Vector2[] outline)
    {
        // This short way skips the grid, so the corners keep their exact values. Either direction
        // passes, as Polygon puts the corners in order.
        if (outline.Length is > 2 and <= Convex.MostCorners && IsConvex(outline)) return new([Convex.Polygon(outline)]);
        Path64 path = new(outline.Length);
        foreach (Vector2 point in outline) path.Add(new Point64(point.X * StepsInAUnit, point.Y * StepsInAUnit));
        Paths64 loops = Clipper.Union([path], FillRule.NonZero);
        // Fewer than three points or an outline without area leave no loops, and the result has no
        // pieces.
        if (loops.Count == 0 || Clipper.Triangulate(loops, out Paths64 triangles) != TriangulateResult.success) return None;
        return new(Join(triangles));
    }

    static bool IsConvex(ReadOnlySpan<Vector2> corners)
    {
        float direction = 0;
        float turned = 0;
        for (int i = 0; i < corners.Length; i++)
        {
            Vector2 here = corners[i], next = corners[(i + 1) % corners.Length], after = corners[(i + 2) % corners.Length];
            float turn = MathF.Atan2(Convex.Cross(next - here, after - next), Vector2.Dot(next - here, after - next));
            // Repeated points and straight corners turn by about 0 and are refused here, which
            // sends the outline through the union.
            if (MathF.Abs(turn) < 1e-4f || direction * turn < 0) return false;
            direction = turn;
            turned += turn;
        }
        // One round is a full turn: a square gives 4 × 90° = 360°. A five-pointed star drawn in
        // one stroke also turns one way only, but 5 × 144° = 720°.
        return MathF.Abs(MathF.Abs(turned) - MathF.Tau) < 0.01f;
    }

    /// <summary>Neighbouring triangles grow together as long as the result is convex and the solver accepts it.</summary>
    static Convex[] Join(Paths64 triangles)
    {
        List<List<Point64>> pieces = [.. triangles.Select(static t => new List<Point64>(t))];
        Dictionary<(long, long, long, long), int> sides = [];
        for (int i = 0; i < pieces.Count; i++)
        {
            // Counter-clockwise triangles run through a shared side in opposite directions, which
            // the search for neighbours and the test for inward corners rely on.
            if (Clipper.Area([.. pieces[i]]) < 0) pieces[i].Reverse();
            ListSides(i);
        }
        for (int i = 0; i < pieces.Count; i++)
        {
            while (FirstThatJoins(i) is { } found)
            {
                pieces[i] = found.Joined;
                // Emptied rather than removed, because the indices in sides must stay valid.
                pieces[found.Other] = [];
                ListSides(i);
            }
        }
        return [.. pieces.Where(static piece => piece.Count > 0).Select(static piece => Convex.Polygon(
            [.. piece.Select(static p => new Vector2((float)(p.X / StepsInAUnit), (float)(p.Y / StepsInAUnit)))]))];

        void ListSides(int i)
        {
            List<Point64> piece = pieces[i];
            for (int k = 0; k < piece.Count; k++) sides[Side(piece[k], piece[(k + 1) % piece.Count])] = i;
        }

        // Among later pieces, so that each two are tried once. The neighbour has the same side the other way round.
        (int Other, List<Point64> Joined)? FirstThatJoins(int i)
        {
            (int Other, List<Point64> Joined)? first = null;
            List<Point64> piece = pieces[i];
            for (int k = 0; k < piece.Count; k++)
            {
                // While nothing is found the comparison with null is false, so the candidate is
                // tried; later only a lower index can replace it.
                if (!sides.TryGetValue(Side(piece[(k + 1) % piece.Count], piece[k]), out int other) || other <= i || other >= first?.Other) continue;
                if (Joined(piece, pieces[other]) is { } joined) first = (other, joined);
            }
            return first;
        }
    }

    static (long, long, long, long) Side(Point64 from, Point64 to) => (from.X, from.Y, to.X, to.Y);

    static List<Point64>? Joined(List<Point64> a, List<Point64> b)
    {
        // Two corners more than allowed may pass, since both ends of the shared side can turn out
        // straight: 8 + 4 - 2 = 10 may still become 8.
        if (a.Count + b.Count - 2 > Convex.MostCorners + 2) return null;
        for (int i = 0; i < a.Count; i++)
        {
            int j = b.IndexOf(a[(i + 1) % a.Count]);
            if (j < 0 || b[(j + 1) % b.Count] != a[i]) continue;
            List<Point64> joined = [];
            for (int k = 1; k <= a.Count; k++) joined.Add(a[(i + k) % a.Count]);
            // Starts at 2 because b[j] and b[j + 1] are the shared corners, already taken from a.
            // Two triangles give 3 + 1 = 4 corners.
            for (int k = 2; k < b.Count; k++) joined.Add(b[(j + k) % b.Count]);
            return DropStraightCorners(joined) ? joined : null;
        }
        return null;
    }

    /// <summary>False if a corner points inwards or too many are left.</summary>
    static bool DropStraightCorners(List<Point64> corners)
    {
        for (int i = 0; i < corners.Count; i++)
        {
            Point64 before = corners[(i + corners.Count - 1) % corners.Count], here = corners[i], after = corners[(i + 1) % corners.Count];
            double turn = InternalClipper.CrossProduct(before, here, after);
            if (turn < 0) return false;
            // Steps back so that the corner moving into this index is tested too.
            if (turn == 0) corners.RemoveAt(i--);
        }
        return corners.Count is > 2 and <= Convex.MostCorners;
    }

    public void Place(Vector2 offset, in Matrix3x2 place, List<Convex> into)
    {
        foreach (Convex part in parts)
        {
            Convex placed = part;
            for (int i = 0; i < part.Count; i++) placed.Corners[i] = Vector2.Transform(part.Corners[i] + offset, place);
            // A mirroring matrix reverses the direction of the corners.
            placed.PutInOrder();
            into.Add(placed);
        }
    }
}
