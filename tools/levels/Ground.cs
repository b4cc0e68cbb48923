/*
 * Joins a level's ground points into closed outlines with the loader's own GetPointcurve and tests
 * the results. LongestSide and Holds count the side from the last corner back to the first.
 */
using Vornak.Engine.Scenes;

namespace Vornak.Tools.Levels;

/// <summary>The outlines that the game makes of a level's ground points.</summary>
static class Ground
{
    public static List<List<Vector2>> Outlines(Level level) =>
        [.. level.At("Building/GroundPoint").GroupBy(p => p.id).Select(static group => Outline(group))];

    static List<Vector2> Outline(IEnumerable<LevelPart> parts)
    {
        GroundPoint[] points = [.. parts.Select(static part => new SceneObject("Point") { Transform = { Position = part.pos } }.Add<GroundPoint>())];
        // The positions go into a list first, because the next step removes the objects that hold
        // them.
        List<Vector2> outline = [.. LevelLoader.GetPointcurve(points[0], points).Select(static p => p.Transform.Position)];
        foreach (GroundPoint point in points) point.Owner.RemoveNow();
        return outline;
    }

    /// <summary>A long side shows an outline that has jumped across.</summary>
    public static float LongestSide(List<Vector2> outline) => outline.Select((p, i) => Vector2.Distance(p, outline[(i + 1) % outline.Count])).Max();

    public static bool Holds(List<Vector2> outline, float x, float y)
    {
        bool inside = false;
        // Each side crossed to the right of the point flips the answer: in a square from 0 to 2,
        // the point 1,1 crosses one. A level side fails the first test, so nothing divides by
        // zero.
        for (int i = 0, j = outline.Count - 1; i < outline.Count; j = i++)
            if (outline[i].Y > y != outline[j].Y > y
                && x < (outline[j].X - outline[i].X) * (y - outline[i].Y) / (outline[j].Y - outline[i].Y) + outline[i].X) inside = !inside;
        return inside;
    }
}
