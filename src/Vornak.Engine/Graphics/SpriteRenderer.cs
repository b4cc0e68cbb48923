using System.Numerics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>Shows a sprite, once or repeated over an area.</summary>
public sealed class SpriteRenderer : Renderer
{
    /// <summary>Nothing is drawn without one.</summary>
    public Sprite? Sprite { get; set { field = value; Changed(); } }
    public bool FlipX { get; set { field = value; Changed(); } }
    public bool FlipY { get; set { field = value; Changed(); } }

    /// <summary>
    /// Covers <see cref="Size"/> around the object's place: the sprite's border keeps its width and its middle repeats at
    /// its own size.
    /// </summary>
    public bool Tiled { get; set { field = value; Changed(); } }

    /// <summary>Area of a tiled sprite in world units; others keep the size of their picture.</summary>
    public Vector2 Size
    {
        get => Tiled ? SizeOf?.Size ?? field : Sprite?.Size ?? Vector2.Zero;
        set
        {
            field = value;
            Changed();
            Resized?.Invoke();
        }
    } = Vector2.One;

    /// <summary>For colliders that are as large as the picture.</summary>
    internal event Action? Resized;

    /// <summary>A tiled sprite takes its size from this one: rim, inside and shadow of a wall are one thing.</summary>
    public SpriteRenderer? SizeOf
    {
        get;
        set
        {
            if (field is not null) field.Resized -= Changed;
            field = value;
            if (value is not null) value.Resized += Changed;
            Changed();
        }
    }

    /// <summary>How far a tiled sprite reaches beyond its size.</summary>
    public float Margin { get; set { field = value; Changed(); } }

    /// <summary>Moves the repeated middle, in units, while the area stays.</summary>
    public Vector2 Shift { get; set; }

    /// <summary>From the top the middle comes only once, then its last row goes on: deep water.</summary>
    public bool MiddleOnce { get; set; }

    /// <summary>Only the repeated middle is drawn, and the pattern stands still in the world, so that neighbours join.</summary>
    public bool AlignedToWorld { get; set; }

    /// <summary>The picture comes again every so many units across and up, without end. 0 = once.</summary>
    public Vector2 Repeat { get; set { field = value; Changed(); } }

    internal override bool MayRest => Repeat == Vector2.Zero;

    public override Bounds Bounds
    {
        get
        {
            Bounds own = OwnBounds.Transform(Transform.Matrix);
            if (Repeat == Vector2.Zero) return own;
            Vector2 without = new(float.MaxValue);
            return new(new(Repeat.X > 0 ? -without.X : own.Min.X, -without.Y), new(Repeat.X > 0 ? without.X : own.Max.X, without.Y));
        }
    }

    /// <summary>In the object's own space.</summary>
    Bounds OwnBounds
    {
        get
        {
            if (Sprite == null) return default;
            if (Tiled) return Bounds.Around(Vector2.Zero, Size + new Vector2(2 * Margin));
            Bounds b = Sprite.Bounds;
            return new(new(FlipX ? -b.Max.X : b.Min.X, FlipY ? -b.Max.Y : b.Min.Y), new(FlipX ? -b.Min.X : b.Max.X, FlipY ? -b.Min.Y : b.Max.Y));
        }
    }

    /// <summary>The area that hides all behind it, or null.</summary>
    internal Bounds? Covered
    {
        get
        {
            if (!Tiled || Sprite is not { isOpaque: true } || Color.A < 1 || Repeat != Vector2.Zero) return null;
            if (Material is { Look: Look.Added or Look.WallShadow } || Transform.Matrix is not { M12: 0, M21: 0 }) return null;
            return Bounds;
        }
    }

    internal override void Draw(in Pen pen)
    {
        if (Sprite is not { } sprite) return;
        if (Repeat != Vector2.Zero) { Tiling.Repeat(pen, this, sprite, OwnBounds); return; }
        if (Tiled) { Tiling.Cover(pen, this, sprite, OwnBounds); return; }
        ref readonly PagePlace place = ref SpritePages.Find(sprite);
        Vector2 lower = new(FlipX ? place.Max.X : place.Min.X, FlipY ? place.Min.Y : place.Max.Y);
        pen.Draw(place.Texture, OwnBounds, lower, place.Min + place.Max - lower, Transform.Matrix, pen.Color);
    }

    /// <summary>On a canvas, from its own space.</summary>
    internal void Draw(in Brush brush)
    {
        if (Sprite == null) return;
        Bounds part = new(new(FlipX ? 1 : 0, FlipY ? 1 : 0), new(FlipX ? 0 : 1, FlipY ? 0 : 1));
        Painter.Draw(brush, Sprite, OwnBounds, part, Color * brush.Color);
    }
}
