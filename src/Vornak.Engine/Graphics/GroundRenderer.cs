using System.Numerics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>
/// A closed outline, filled with a picture that stands still in the world, with other pictures along its edge. The outline
/// may be concave or cross itself; its points are the object's own.
/// </summary>
public sealed class GroundRenderer : Renderer
{
    readonly List<Vector2> points = [];

    public IReadOnlyList<Vector2> Points => points;
    public Sprite? Fill { get; set; }

    /// <summary>Along the outline where it faces up; its pivot lies on the line.</summary>
    public Sprite? Edge { get; set; }

    /// <summary>Along the rest of the outline.</summary>
    public Sprite? Side { get; set; }

    /// <summary>Shows the outline of another one, but only what lies inside it: bodies stand between both.</summary>
    public GroundRenderer? InsideOf { get; set; }

    public void SetPoints(ReadOnlySpan<Vector2> outline)
    {
        points.Clear();
        points.AddRange(outline);
    }

    public override Bounds Bounds
    {
        get
        {
            IReadOnlyList<Vector2> outline = InsideOf?.Points ?? Points;
            if (outline.Count == 0) return Bounds.Around(Transform.Position, Vector2.Zero);
            Bounds b = new(outline[0], outline[0]);
            foreach (Vector2 p in outline) b = b.Merge(new(p, p));
            return b.Transform(Transform.Matrix);
        }
    }

    internal override void Draw(in Pen pen)
    {
    }
}
