namespace Vornak.Levels;

public sealed partial class LevelLoader
{
    const string GroundShape = "Building/GroundShape";

    /// <summary>Each group of ground points becomes one piece of ground; the points go.</summary>
    void MakeGroundShapes()
    {
        pts = Find.All<GroundPoint>();
        foreach (IGrouping<int, GroundPoint> group in pts.GroupBy(static p => p.id))
        {
            GroundPoint[] points = [.. group];
            Vector2[] outline = [.. GetPointcurve(points[0], points).Select(static p => p.Transform.Position)];
            SceneObject shape = (Variant(GroundShape, material) ?? Template.Named(GroundShape)).Create(Vector2.Zero);
            foreach (GroundRenderer renderer in shape.GetAllInChildren<GroundRenderer>())
                if (renderer.InsideOf == null) renderer.SetPoints(outline);
            shape.Get<PolygonCollider>()!.Points = outline;
        }
        foreach (GroundPoint point in pts) point.Owner.Remove();
    }

    /// <summary>
    /// From point to nearest point until all are taken. The first one joins when it is the nearest itself, so that the
    /// outline closes where a player would close it.
    /// </summary>
    public static List<GroundPoint> GetPointcurve(GroundPoint startPoint, IReadOnlyList<GroundPoint> pts)
    {
        List<GroundPoint> curve = [];
        for (GroundPoint? next = startPoint; (next = FindClosestPoint(next, pts)) != null;) curve.Add(next);
        return curve;
    }

    /// <summary>The nearest point that is not taken yet; it is then.</summary>
    public static GroundPoint? FindClosestPoint(GroundPoint point, IReadOnlyList<GroundPoint> pts)
    {
        GroundPoint? closest = null;
        float least = 99999;
        Vector2 from = point.Transform.Position;
        foreach (GroundPoint other in pts)
        {
            if (other == point || other.used) continue;
            float distance = Vector2.Distance(other.Transform.Position, from);
            if (distance >= least) continue;
            least = distance;
            closest = other;
        }
        closest?.used = true;
        return closest;
    }
}
