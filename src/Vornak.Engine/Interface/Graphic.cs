using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>Something in an interface that can be seen. It fills the box of its object, which it adds if there is none.</summary>
public abstract class Graphic : Component
{
    public Color Color { get; set; } = Color.White;

    /// <summary>Catches the pointer, also where it is transparent.</summary>
    public bool TakesHits { get; set; } = true;

    /// <summary>How much further inside the edges the pointer is caught; below 0 it is caught outside too.</summary>
    public Edges HitMargins { get; set; }

    /// <summary>What a control adds to the colour: its state.</summary>
    internal Color Tint { get; set; } = Color.White;

    public Box Box => field ??= Get<Box>() ?? Owner.Add<Box>();

    protected internal override void Created() => _ = Box;

    internal abstract void Draw(in Brush brush);

    internal bool IsHit(Vector2 screen)
    {
        if (!TakesHits || !isRunning) return false;
        Bounds area = Box.Area;
        area = new(area.Min + new Vector2(HitMargins.Left, HitMargins.Bottom), area.Max - new Vector2(HitMargins.Right, HitMargins.Top));
        return area.Contains(Transform.PointToLocal(screen));
    }
}

/// <summary>Draws the graphics of its object in one colour below them, moved to four sides.</summary>
public sealed class Outline : Component
{
    public Color Color { get; set; } = Color.Black.WithAlpha(0.5f);

    /// <summary>In canvas units.</summary>
    public Vector2 Distance { get; set; } = new(1, -1);
}
