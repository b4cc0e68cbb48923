/*
 * Turns strokes into ink outlines: Draw covers each stroke with small convex polygons and unions
 * them. A stroke is split at its sharp nodes into chains, a chain is sampled along its centre
 * line, and neighbouring samples are joined by a piece as wide as Pen gives for that direction.
 * Box moves centre lines inwards by half the pen. The work is done in grid units; polygons for
 * Clipper are integers, which Ring and Area convert back.
 */
using Clipper2Lib;

namespace Vornak.Tools.Typeface;

/// <summary>The place a drawing is fitted into. Ink touches its edges at any pen width.</summary>
record Box(double Left, double Bottom, double Width, double Height, double ScaleX, double ScaleY)
{
    public double X(double x, double pen) => Left + Inset(x * ScaleX, Width, pen);
    public double Y(double y, double pen) => Bottom + Inset(y * ScaleY, Height, pen);

    /// <summary>
    /// Squeezes 0..size into pen / 2..size - pen / 2, so the side of the ink lands on the edge:
    /// with size 40 and pen 8, 0 gives 4, 10 gives 12 and 40 gives 36. Values outside move inwards
    /// by half a pen, and a box no wider than the pen centres the line.
    /// </summary>
    static double Inset(double value, double size, double pen) =>
        value < 0 ? value + pen / 2
        : value > size ? value - pen / 2
        : size <= pen ? size / 2
        : pen / 2 + value * (size - pen) / size;
}

record Pen(double Stem, double Bar, double Overshoot)
{
    /// <summary>Width across a stroke that runs in this direction; diagonals are a little lighter.</summary>
    public double Across(Vec direction)
    {
        (double x, double y) = direction.Unit;
        double slope = 2 * x * y;
        // Gives Stem for an upright direction and Bar for a level one, where slope is 0. With Stem
        // 10 and Bar 8, 45 degrees gives 9.06 * 0.95, about 8.6.
        return Math.Sqrt(Stem * y * Stem * y + Bar * x * Bar * x) * (1 - 0.05 * slope * slope);
    }

    public Pen Times(double scale) => new(Stem * scale, Bar * scale, Overshoot);
}

static class Stroker
{
    /// <summary>
    /// Integer steps to a grid unit in Clipper's paths; Point, Ring and Area must all use the same
    /// value.
    /// </summary>
    const double Precision = 1024;
    const int CornerSteps = 24;
    const double Squareness = 0.6;      // 0.55 would make the corners circular
    const double LongestLeg = 1.6;      // a flat corner bends no slower than this on its long side
    const double ThinLength = 13;
    const double ThinBy = 0.34;

    /// <summary>
    /// A place on the centre line. Edge is the direction of the cut across the stroke, not
    /// necessarily square to Direction; Limits cut the piece that ends at this sample.
    /// </summary>
    record struct Sample(Vec Place, Vec Direction, Vec Edge, Limit[] Limits);

    /// <summary>A line that cuts a stroke off; Inside points to what stays.</summary>
    record Limit(Vec Place, Vec Inside);

    public static Paths64 Draw(IEnumerable<Stroke> strokes, Box box, Pen pen)
    {
        Paths64 pieces = new();
        foreach (Stroke stroke in strokes)
        {
            Pen strokePen = pen.Times(stroke.Scale);
            if (stroke.Filled)
                AddConvex(pieces, [.. stroke.Nodes.Select(n => new Vec(box.Left + n.X * box.ScaleX, box.Bottom + n.Y * box.ScaleY))]);
            else if (stroke.Nodes.Count == 1)
                AddDot(pieces, stroke.Nodes[0], box, strokePen);
            else
                foreach (Chain chain in SmoothChains(stroke))
                    AddChain(pieces, chain, stroke, box, strokePen);
        }
        // NonZero needs the pieces to share one orientation, which AddConvex gives them; otherwise
        // overlaps could cancel and leave holes.
        return Clipper.Union(pieces, FillRule.NonZero);
    }

    public static List<Vec> Ring(Path64 path) => [.. path.Select(p => new Vec(p.X / Precision, p.Y / Precision))];

    public static double Area(Path64 path) => Math.Abs(Clipper.Area(path)) / (Precision * Precision);

    /// <summary>The part of a stroke between two sharp corners, with the nodes that follow beyond them.</summary>
    record Chain(List<Node> Nodes, Node? Before, Node? After, bool IsRing = false);

    /// <summary>
    /// Cuts the nodes at those of radius 0. A closed stroke A B C D, sharp at A and C, becomes A B
    /// C D A and gives the chains A B C and C D A; without a sharp node it is one ring.
    /// </summary>
    static IEnumerable<Chain> SmoothChains(Stroke stroke)
    {
        List<Node> nodes = stroke.Nodes;
        if (stroke.Closed)
        {
            int sharp = nodes.FindIndex(n => n.Radius == 0);
            if (sharp < 0)
            {
                yield return new Chain(nodes, null, null, IsRing: true);
                yield break;
            }
            nodes = [.. nodes[sharp..], .. nodes[..(sharp + 1)]];
        }
        int start = 0;
        for (int i = 1; i < nodes.Count; i++)
        {
            if (nodes[i].Radius > 0 && i < nodes.Count - 1)
                continue;
            // A closed stroke repeats its first node at the end here, so the neighbours across the
            // seam are nodes[^2] and nodes[1].
            Node? before = start > 0 ? nodes[start - 1] : stroke.Closed ? nodes[^2] : null;
            Node? after = i < nodes.Count - 1 ? nodes[i + 1] : stroke.Closed ? nodes[1] : null;
            yield return new Chain(nodes.GetRange(start, i - start + 1), before, after);
            start = i;
        }
    }

    static void AddChain(Paths64 pieces, Chain chain, Stroke stroke, Box box, Pen pen)
    {
        List<Sample> samples = chain.IsRing ? RingSamples(chain.Nodes, box, pen) : OpenSamples(chain, box, pen);
        double[] along = new double[samples.Count];
        for (int i = 1; i < samples.Count; i++)
            along[i] = along[i - 1] + (samples[i].Place - samples[i - 1].Place).Length;

        // Only a free end is thinned; chains that meet at a sharp corner must keep their full
        // width there.
        bool thinStart = stroke.ThinStart && chain.Before is null;
        bool thinEnd = stroke.ThinEnd && chain.After is null;
        Vec HalfWidth(int i)
        {
            Sample sample = samples[i];
            double width = pen.Across(sample.Direction);
            if (thinStart)
                width *= Thinning(along[i]);
            if (thinEnd)
                width *= Thinning(along[^1] - along[i]);
            // Stretches Edge until the width square to the stroke is right, and the sign of the
            // cross product turns it to the left side. Direction (0.6, 0.8) with Edge (1, 0) gives
            // -0.8, so width 8 yields (-5, 0).
            return sample.Edge * (width / 2 / Vec.Cross(sample.Direction, sample.Edge));
        }

        for (int i = 1; i < samples.Count; i++)
        {
            (Vec a, Vec b) = (samples[i - 1].Place, samples[i].Place);
            (Vec p, Vec q) = (HalfWidth(i - 1), HalfWidth(i));
            AddPiece(pieces, samples[i].Limits, a - p, b - q, b + q, a + p);
        }
    }

    /// <summary>In a tight bend the inner side of a piece runs backwards: then its sides cross and triangles cover it.</summary>
    static void AddPiece(Paths64 pieces, Limit[] limits, Vec a, Vec b, Vec c, Vec d)
    {
        // Four left turns prove the piece convex. The triangles used otherwise may overlap, which
        // the union in Draw merges.
        bool isConvex = Vec.Cross(b - a, d - a) > 0 && Vec.Cross(c - b, a - b) > 0 && Vec.Cross(d - c, b - c) > 0 && Vec.Cross(a - d, c - d) > 0;
        Vec[][] parts = isConvex ? [[a, b, c, d]] : [[a, b, c], [a, b, d], [a, c, d], [b, c, d]];
        foreach (Vec[] part in parts)
            AddConvex(pieces, limits.Aggregate(part, Clip));
    }

    static void AddConvex(Paths64 pieces, Vec[] corners)
    {
        Path64 path = new(corners.Select(Point));
        if (Clipper.Area(path) < 0)
            path.Reverse();
        pieces.Add(path);
    }

    static void AddDot(Paths64 pieces, Node node, Box box, Pen pen)
    {
        double half = pen.Stem / 2;
        (double x, double y) = (box.X(node.X, pen.Stem), box.Y(node.Y, pen.Stem));
        AddConvex(pieces, [new(x - half, y - half), new(x + half, y - half), new(x + half, y + half), new(x - half, y + half)]);
    }

    /// <summary>
    /// Keeps the part of a convex polygon on the inner side of the line. Where an edge changes
    /// sides the crossing is added: depths 3 and -1 put it 3 / 4 along. A polygon wholly outside
    /// comes back empty.
    /// </summary>
    static Vec[] Clip(Vec[] polygon, Limit limit)
    {
        List<Vec> kept = new();
        double Depth(Vec v) => Vec.Dot(v - limit.Place, limit.Inside);
        for (int i = 0; i < polygon.Length; i++)
        {
            (Vec a, Vec b) = (polygon[i], polygon[(i + 1) % polygon.Length]);
            (double from, double to) = (Depth(a), Depth(b));
            if (from >= 0)
                kept.Add(a);
            if (from >= 0 != to >= 0)
                kept.Add(a + (b - a) * (from / (from - to)));
        }
        return [.. kept];
    }

    /// <summary>
    /// Eases from 0.66 of the width at the end to all of it at ThinLength: 0 gives 0.66, 6.5 gives
    /// 0.83, 13 and more give 1.
    /// </summary>
    static double Thinning(double distance)
    {
        double t = Math.Clamp(distance / ThinLength, 0, 1);
        return 1 - ThinBy * (1 - t * t * (3 - 2 * t));
    }

    static Point64 Point(Vec v) => new(Math.Round(v.X * Precision), Math.Round(v.Y * Precision));

    static List<Sample> OpenSamples(Chain chain, Box box, Pen pen)
    {
        List<Node> nodes = chain.Nodes;
        List<Vec> places = new();
        for (int i = 0; i < nodes.Count; i++)
            places.Add(i == 0 ? EndPlace(nodes[0], nodes[1], chain.Before, box, pen)
                : i == nodes.Count - 1 ? EndPlace(nodes[i], nodes[i - 1], chain.After, box, pen)
                : CornerPlace(nodes[i], nodes[i - 1], nodes[i + 1], box, pen));

        // ReachFor may move the end places, so it has to run before directions and corners are
        // taken from them.
        Limit[] startLimits = ReachFor(places, 0, 1, nodes[1]);
        Limit[] endLimits = ReachFor(places, nodes.Count - 1, nodes.Count - 2, nodes[^2]);
        List<Sample> samples = new();
        Vec first = (places[1] - places[0]).Unit;
        samples.Add(new Sample(places[0], first, EndEdge(nodes[0], first), []));
        // The ends count as radius 0, so a corner beside one may use the whole run. That corner
        // also gets the end's limits, as its bend may pass the cut.
        for (int i = 1; i < nodes.Count - 1; i++)
            AddCorner(samples, places[i - 1], places[i], places[i + 1], nodes[i].Radius,
                i == 1 ? 0 : nodes[i - 1].Radius, i == nodes.Count - 2 ? 0 : nodes[i + 1].Radius,
                [.. i == 1 ? startLimits : [], .. i == nodes.Count - 2 ? endLimits : []]);
        Vec last = (places[^1] - places[^2]).Unit;
        samples.Add(new Sample(places[^1], last, EndEdge(nodes[^1], last), endLimits));
        return samples;
    }

    /// <summary>A stroke that ends within a bend keeps the full bend and is cut off where it should end.</summary>
    static Limit[] ReachFor(List<Vec> places, int end, int corner, Node cornerNode)
    {
        Vec run = places[end] - places[corner];
        // Radius 14 on a run of 10 moves the end to 14 from the corner and returns a cut at 10.
        // The reach stops at 1.5 runs, so radius 20 gives 15.
        double reach = Math.Min(cornerNode.Radius, run.Length * 1.5);
        if (reach <= run.Length)
            return [];
        Limit limit = new(places[end], run.Unit * -1);
        places[end] = places[corner] + run.Unit * reach;
        return [limit];
    }

    static List<Sample> RingSamples(List<Node> nodes, Box box, Pen pen)
    {
        int count = nodes.Count;
        Node At(int i) => nodes[(i + count) % count];
        List<Vec> places = Enumerable.Range(0, count).Select(i => CornerPlace(nodes[i], At(i - 1), At(i + 1), box, pen)).ToList();
        Vec PlaceAt(int i) => places[(i + count) % count];
        List<Sample> samples = new();
        for (int i = 0; i < count; i++)
            AddCorner(samples, PlaceAt(i - 1), places[i], PlaceAt(i + 1), nodes[i].Radius, At(i - 1).Radius, At(i + 1).Radius, []);
        samples.Add(samples[0]);
        return samples;
    }

    static void AddCorner(List<Sample> samples, Vec before, Vec corner, Vec after, double radius, double radiusBefore, double radiusAfter, Limit[] limits)
    {
        // Shares a run between its two corners so that their legs never overlap: on a run of 20,
        // radii 15 and 15 get 10 each, while 15 and 4 both fit whole.
        static double Leg(double length, double own, double other) => Math.Min(own, length - Math.Min(other, length / 2));
        (Vec back, Vec ahead) = (before - corner, after - corner);
        (double legBack, double legAhead) = (Leg(back.Length, radius, radiusBefore), Leg(ahead.Length, radius, radiusAfter));
        // Holds the longer leg to LongestLeg times the shorter: 20 and 10 become 16 and 10.
        Vec from = corner + back.Unit * Math.Min(legBack, legAhead * LongestLeg);
        Vec to = corner + ahead.Unit * Math.Min(legAhead, legBack * LongestLeg);
        Vec control1 = from + (corner - from) * Squareness;
        Vec control2 = to + (corner - to) * Squareness;
        for (int step = 0; step <= CornerSteps; step++)
        {
            double t = (double)step / CornerSteps;
            double u = 1 - t;
            Vec place = from * (u * u * u) + control1 * (3 * u * u * t) + control2 * (3 * u * t * t) + to * (t * t * t);
            Vec direction = ((control1 - from) * (u * u) + (control2 - control1) * (2 * u * t) + (to - control2) * (t * t)).Unit;
            // Bends that meet on a run share a place; a second sample there would make a piece
            // without length.
            if (samples.Count == 0 || (samples[^1].Place - place).Length > 1e-4)
                samples.Add(new Sample(place, direction, direction.Left, limits));
        }
    }

    static Vec CornerPlace(Node node, Node before, Node after, Box box, Pen pen)
    {
        Vec place = new(box.X(node.X, pen.Stem), box.Y(node.Y, pen.Bar));
        // Overshoot is for a level run to a rounded neighbour, and only on the baseline or at the
        // top of the box; a sharp neighbour leaves the node in place.
        bool arch = (before.Y == node.Y && before.Radius > 0) || (after.Y == node.Y && after.Radius > 0);
        if (!arch)
            return place;
        return node.Y == 0 ? place with { Y = place.Y - pen.Overshoot }
            : Math.Abs(node.Y * box.ScaleY - box.Height) < 1e-6 ? place with { Y = place.Y + pen.Overshoot }
            : place;
    }

    static Vec EndPlace(Node end, Node next, Node? beyond, Box box, Pen pen)
    {
        Vec run = new((next.X - end.X) * box.ScaleX, (next.Y - end.Y) * box.ScaleY);
        if (end.Cut == 'n')
            return new Vec(box.X(end.X, pen.Stem), box.Y(end.Y, pen.Bar));
        // At a sharp right angle each stroke runs half a pen past the crossing of the centre
        // lines, so the outer corner is filled.
        if (beyond != null && (run.X == 0 && beyond.Y == end.Y || run.Y == 0 && beyond.X == end.X))
            return new Vec(box.X(end.X, pen.Stem) - Math.Sign(run.X) * pen.Stem / 2, box.Y(end.Y, pen.Bar) - Math.Sign(run.Y) * pen.Bar / 2);
        if (run.X == 0)
            return new Vec(box.X(end.X, pen.Stem), box.Bottom + end.Y * box.ScaleY);
        if (run.Y == 0)
            return new Vec(box.Left + end.X * box.ScaleX, box.Y(end.Y, pen.Bar));
        (double x, double y) = run.Unit;
        // A slanted stroke is wider along its cut than across: direction (0.6, 0.8) and width 8
        // make a level cut of 10, so the inset uses 10 to touch the side.
        return EndEdge(end, run).Y == 0
            ? new Vec(box.X(end.X, pen.Across(run) / Math.Abs(y)), box.Bottom + end.Y * box.ScaleY)
            : new Vec(box.Left + end.X * box.ScaleX, box.Y(end.Y, pen.Across(run) / Math.Abs(x)));
    }

    /// <summary>Steep strokes end on a level cut, flat ones on an upright cut.</summary>
    static bool IsSteep(Vec run) => Math.Abs(run.X) <= 1.45 * Math.Abs(run.Y);

    /// <summary>
    /// 'n' cuts square to the stroke. Without a listed letter the slope decides: (7, 5) is cut
    /// level, as 7 &lt;= 7.25, and (8, 5) upright.
    /// </summary>
    static Vec EndEdge(Node end, Vec direction) => end.Cut switch
    {
        'n' => direction.Left,
        'h' => new Vec(1, 0),
        'v' => new Vec(0, 1),
        _ => IsSteep(direction) ? new Vec(1, 0) : new Vec(0, 1),
    };
}
