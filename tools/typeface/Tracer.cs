/*
 * Converts finely stepped rings into the points of a font outline. Trace cleans each ring and
 * TraceRing splits it at sharp corners into chains; TraceChain keeps long steps as lines and hands
 * runs of short ones to FitCurve, which halves a run until a quadratic curve fits. Rings must have
 * the ink on their left, because the sign of a turn tells outer corners from inner ones. Rounded
 * changes grid units to font units and reverses the direction last.
 */
using Clipper2Lib;

namespace Vornak.Tools.Typeface;

/// <summary>
/// In whole font units; a point with OnCurve false is the control point of a quadratic curve.
/// </summary>
readonly record struct OutlinePoint(int X, int Y, bool OnCurve);

/// <summary>Turns finely stepped rings into lines and quadratic curves, and softens their outer corners.</summary>
static class Tracer
{
    const double CornerAngle = 0.35;    // radians; the steps of a curve turn less than this
    const double LineLength = 2.6;      // the steps of a curve are shorter than this
    /// <summary>
    /// In grid units, which makes 0.7 font units.
    /// </summary>
    const double Tolerance = 0.035;
    const double SmallestArea = 0.4;

    public static List<List<OutlinePoint>> Trace(Paths64 shape, double softening)
    {
        List<List<OutlinePoint>> contours = new();
        foreach (Path64 path in shape)
        {
            List<Vec> ring = Clean(Stroker.Ring(path));
            if (ring.Count > 2 && Stroker.Area(path) > SmallestArea)
                contours.Add(Rounded(TraceRing(ring, softening)));
        }
        return contours;
    }

    static List<Vec> Clean(List<Vec> ring)
    {
        List<Vec> clean = new(ring);
        // Going backwards keeps the indexes still to be visited valid after a removal.
        for (int i = clean.Count - 1; i >= 0 && clean.Count > 3; i--)
        {
            Vec before = clean[(i + clean.Count - 1) % clean.Count];
            Vec after = clean[(i + 1) % clean.Count];
            // Distance from the line through both neighbours. If these coincide, the point is the
            // tip of a spike and 0 gets it removed.
            double aside = (after - before).Length < 1e-6 ? 0 : Math.Abs(Vec.Cross((after - before).Unit, clean[i] - before));
            if (aside < 0.002 || (clean[i] - before).Length < 0.01)
                clean.RemoveAt(i);
        }
        return clean;
    }

    static List<(Vec Place, bool OnCurve)> TraceRing(List<Vec> ring, double softening)
    {
        int count = ring.Count;
        double Turn(int i)
        {
            (Vec into, Vec from) = (ring[i] - ring[(i + count - 1) % count], ring[(i + 1) % count] - ring[i]);
            // Signed angle: positive is a left turn, an outer corner of the ink.
            return Math.Atan2(Vec.Cross(into, from), Vec.Dot(into, from));
        }

        List<int> corners = Enumerable.Range(0, count).Where(i => Math.Abs(Turn(i)) > CornerAngle).ToList();
        List<(Vec, bool)> points = new();
        if (corners.Count == 0)
        {
            // Starting at the longest step puts a line first if the ring has one, so the seam then
            // splits no curve.
            int longest = Enumerable.Range(0, count).MaxBy(i => (ring[(i + 1) % count] - ring[i]).Length);
            List<Vec> loop = Enumerable.Range(0, count + 1).Select(i => ring[(longest + i) % count]).ToList();
            TraceChain(points, loop, true);
            return points;
        }

        for (int c = 0; c < corners.Count; c++)
        {
            (int from, int to) = (corners[c], corners[(c + 1) % corners.Count]);
            // Runs from 1 to count: of 10 points, 8 to 2 gives 4, and a ring with a single corner
            // gives 10 where a plain remainder would give 0.
            int steps = (to - from + count - 1) % count + 1;
            List<Vec> chain = Enumerable.Range(0, steps + 1).Select(i => ring[(from + i) % count]).ToList();
            double length = 0.0;
            for (int i = 1; i < chain.Count; i++)
                length += (chain[i] - chain[i - 1]).Length;
            // With at most 30 % trimmed from either end, 40 % of the chain is left.
            double cut = Math.Min(softening, length * 0.3);
            (bool softStart, bool softEnd) = (Turn(from) > CornerAngle, Turn(to) > CornerAngle);
            if (softStart)
                TrimStart(chain, cut);
            if (softEnd)
            {
                chain.Reverse();
                TrimStart(chain, cut);
                chain.Reverse();
            }
            TraceChain(points, chain, false);
            points.Add((chain[^1], true));
            // The old corner becomes the control point between the two trimmed ends, which rounds
            // it; inner corners stay sharp.
            if (softEnd)
                points.Add((ring[to], false));
        }
        return points;
    }

    /// <summary>
    /// Drops whole steps that fit in the distance, then moves the start along the next: with steps
    /// of 1 and distance 1.5, one point goes and the start moves 0.5. The 0.9 keeps that step from
    /// vanishing.
    /// </summary>
    static void TrimStart(List<Vec> chain, double distance)
    {
        while (chain.Count > 2 && (chain[1] - chain[0]).Length <= distance)
        {
            distance -= (chain[1] - chain[0]).Length;
            chain.RemoveAt(0);
        }
        chain[0] += (chain[1] - chain[0]).Unit * Math.Min(distance, (chain[1] - chain[0]).Length * 0.9);
    }

    /// <summary>Adds the points of a chain without its last one.</summary>
    static void TraceChain(List<(Vec, bool)> points, List<Vec> chain, bool loop)
    {
        int start = 0;
        while (start < chain.Count - 1)
        {
            if (IsLine(chain, start))
            {
                points.Add((chain[start], true));
                start++;
                continue;
            }
            int end = start + 1;
            while (end < chain.Count - 1 && !IsLine(chain, end))
                end++;
            // A curve takes its direction from the line it touches, so the joint is smooth; only a
            // loop may look across the seam for one.
            Vec into = start > 0 ? chain[start] - chain[start - 1]
                : loop && IsLine(chain, chain.Count - 2) ? chain[^1] - chain[^2]
                : EndTangent(chain, start, 1, end);
            Vec outOf = end < chain.Count - 1 ? chain[end + 1] - chain[end]
                : loop && IsLine(chain, 0) ? chain[1] - chain[0]
                : EndTangent(chain, end, -1, start) * -1;
            FitCurve(points, chain, start, end, into.Unit, outOf.Unit);
            start = end;
        }
    }

    static bool IsLine(List<Vec> chain, int i) => (chain[i + 1] - chain[i]).Length > LineLength;

    /// <summary>
    /// A step shows the direction at its middle, so half the change towards the next step is taken
    /// off to estimate it at the end.
    /// </summary>
    static Vec EndTangent(List<Vec> chain, int at, int step, int limit)
    {
        if (at + step == limit)
            return chain[at + step] - chain[at];
        (Vec near, Vec far) = ((chain[at + step] - chain[at]).Unit, (chain[at + 2 * step] - chain[at + step]).Unit);
        return near * 1.5 - far * 0.5;
    }

    static void FitCurve(List<(Vec, bool)> points, List<Vec> chain, int start, int end, Vec into, Vec outOf)
    {
        (Vec a, Vec b) = (chain[start], chain[end]);
        points.Add((a, true));
        if (end - start == 1)
            return;
        double turn = Vec.Cross(into, outOf);
        // The control point is where the end tangents cross: from (0, 0) along (1, 0) to (10, 10)
        // along (0, 1) it is (10, 0). Nearly parallel tangents give no usable crossing, so the
        // middle of the chord tests for a straight line.
        Vec control = Math.Abs(turn) < 0.01 ? (a + b) * 0.5 : a + into * (Vec.Cross(b - a, outOf) / turn);
        if (Vec.Dot(control - a, into) > -1e-6 && Vec.Dot(b - control, outOf) > -1e-6 && Error(chain, start, end, control) < Tolerance)
        {
            if (Math.Abs(turn) >= 0.01)
                points.Add((control, false));
            return;
        }
        int middle = (start + end) / 2;
        Vec tangent = (chain[middle + 1] - chain[middle - 1]).Unit;
        // The first half adds the start point again.
        points.RemoveAt(points.Count - 1);
        FitCurve(points, chain, start, middle, into, tangent);
        FitCurve(points, chain, middle, end, tangent, outOf);
    }

    /// <summary>
    /// Largest distance from an inner point of the chain to the curve, measured against 24 straight
    /// pieces of it.
    /// </summary>
    static double Error(List<Vec> chain, int start, int end, Vec control)
    {
        (Vec a, Vec b) = (chain[start], chain[end]);
        const int steps = 24;
        Vec[] curve = Enumerable.Range(0, steps + 1).Select(i => (double)i / steps)
            .Select(t => a * ((1 - t) * (1 - t)) + control * (2 * t * (1 - t)) + b * (t * t)).ToArray();
        double worst = 0.0;
        for (int i = start + 1; i < end; i++)
        {
            double nearest = double.MaxValue;
            for (int j = 1; j <= steps; j++)
            {
                Vec edge = curve[j] - curve[j - 1];
                double t = Math.Clamp(Vec.Dot(chain[i] - curve[j - 1], edge) / Math.Max(Vec.Dot(edge, edge), 1e-12), 0, 1);
                nearest = Math.Min(nearest, (curve[j - 1] + edge * t - chain[i]).Length);
            }
            worst = Math.Max(worst, nearest);
        }
        return worst;
    }

    /// <summary>TrueType wants outer contours clockwise.</summary>
    static List<OutlinePoint> Rounded(List<(Vec Place, bool OnCurve)> points)
    {
        List<OutlinePoint> outline = new();
        foreach ((Vec place, bool onCurve) in points)
        {
            OutlinePoint point = new(Grid.Units(place.X), Grid.Units(place.Y), onCurve);
            // Compares places only, so a point that rounds onto the one before it is dropped even
            // if OnCurve differs.
            if (outline.Count == 0 || (outline[^1].X, outline[^1].Y) != (point.X, point.Y))
                outline.Add(point);
        }
        outline.Reverse();
        return outline;
    }
}
