using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>A line through points in the box's coordinates, which may fade in along its way.</summary>
public sealed class Line : Graphic
{
    public List<Vector2> Points { get; set; } = [];
    public float Width { get; set; } = 2;

    /// <summary>Opacity at the first point; the last one is full.</summary>
    public float StartAlpha { get; set; } = 1;

    internal override void Draw(in Brush brush)
    {
        if (Points.Count < 2) return;
        Vector2 side = SideAt(0);
        for (int i = 0; i < Points.Count - 1; i++)
        {
            Vector2 next = SideAt(i + 1);
            float alpha = Maths.Lerp(StartAlpha, 1, (i + 1f) / (Points.Count - 1));
            Painter.Draw(brush, Points[i] - side, Points[i + 1] - next, Points[i + 1] + next, Points[i] + side, brush.Color.WithAlpha(brush.Color.A * alpha));
            side = next;
        }
    }

    /// <summary>From a point to the line's edge, so that neighbouring parts meet. Sharp bends are cut short.</summary>
    Vector2 SideAt(int i)
    {
        const float longest = 2.5f;
        Vector2 before = i > 0 ? Maths.Normal(Points[i] - Points[i - 1]) : default, after = i < Points.Count - 1 ? Maths.Normal(Points[i + 1] - Points[i]) : default;
        if (before == default) before = after;
        if (after == default) after = before;
        Vector2 along = Maths.Normal(before + after), across = new(-along.Y, along.X);
        float share = Math.Abs(Vector2.Dot(across, new(-before.Y, before.X)));
        return across * (Width / 2 * Math.Min(longest, 1 / Math.Max(share, 0.01f)));
    }
}
