using System.Numerics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>A line through points, which may be rewritten every frame. Unlit without a material.</summary>
public sealed class LineRenderer : Renderer, IShownAgain
{
    Vector2[] points = [];

    /// <summary>New points lie at 0,0.</summary>
    public int PointCount
    {
        get;
        set
        {
            if (value > points.Length) Array.Resize(ref points, Math.Max(value, points.Length * 2));
            if (value > field) Array.Clear(points, field, value - field);
            field = value;
        }
    }

    public Span<Vector2> Points => points.AsSpan(0, PointCount);

    /// <summary>Else the points are the object's own and are moved, turned and mirrored with it.</summary>
    public bool InWorld { get; set; } = true;

    public float StartWidth { get; set; } = 0.1f;
    public float EndWidth { get; set; } = 0.1f;
    public Color StartColor { get; set; } = Color.White;
    public Color EndColor { get; set; } = Color.White;

    /// <summary>In place of the two colours.</summary>
    public ColorGradient? Gradient { get; set; }

    public override Bounds Bounds
    {
        get
        {
            if (PointCount == 0) return Bounds.Around(Transform.Position, Vector2.Zero);
            Bounds b = new(points[0], points[0]);
            foreach (Vector2 p in Points) b = b.Merge(new(p, p));
            b = b.Grow(Math.Max(StartWidth, EndWidth) / 2);
            return InWorld ? b : b.Transform(Transform.Matrix);
        }
    }

    /// <summary>A line is seen as long as it is there.</summary>
    bool IShownAgain.IsOver => false;

    internal override Look UsualLook => Look.Unlit;

    internal override void Draw(in Pen pen) => Stroke.Draw(pen, this);

    /// <summary>On a canvas, from the space of the world.</summary>
    internal void Draw(in Brush brush) => Stroke.Draw(brush, this);
}
