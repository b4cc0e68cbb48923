using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>
/// The rectangle of an interface element. Its anchors are two corners in the parent's rectangle, as shares from 0 to 1
/// from the bottom left. The pivot is the point of the own rectangle that the object's transform stands for. A change
/// moves and resizes everything below before the call returns.
/// </summary>
public sealed class Box : Component, IParented
{
    Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f), size = new(100), position;

    // The point between the anchors that the position counts from, and where the transform was put.
    Vector2 reference, placedAt;

    /// <summary>Both anchors, where they are one point.</summary>
    public Vector2 Anchor { get => anchorMin; set { if (value == anchorMin && value == anchorMax) return; anchorMin = anchorMax = value; Fit(); } }
    public Vector2 AnchorMin { get => anchorMin; set { if (value == anchorMin) return; anchorMin = value; Fit(); } }
    public Vector2 AnchorMax { get => anchorMax; set { if (value == anchorMax) return; anchorMax = value; Fit(); } }
    public Vector2 Pivot { get => pivot; set { if (value == pivot) return; pivot = value; Fit(); } }

    /// <summary>Width and height; where the anchors lie apart, how much larger than the space between them.</summary>
    public Vector2 Size { get => size; set { if (value == size) return; size = value; Fit(); } }

    /// <summary>Of the pivot, from the anchors. Follows when code moves the transform.</summary>
    public Vector2 AnchoredPosition
    {
        get { ReadBack(); return position; }
        set
        {
            ReadBack();
            if (value == position) return;
            position = value;
            Place();
        }
    }

    /// <summary>Opacity of the element and all below it.</summary>
    public float Alpha { get; set; } = 1;

    /// <summary>What lies below the element shows, and can be pressed, only inside its rectangle.</summary>
    public bool Clips { get; set; }

    /// <summary>The rectangle in the transform's own coordinates.</summary>
    public Bounds Area { get; private set; } = new(new(-50), new(50));

    /// <summary>An element with a box below another one.</summary>
    public static Box Make(string name, Transform parent)
    {
        SceneObject made = new(name, parent);
        return made.Add<Box>();
    }

    /// <summary>Covers the parent except for the margins.</summary>
    public Box Fill(Edges margins = default)
    {
        (anchorMin, anchorMax) = (Vector2.Zero, Vector2.One);
        Vector2 low = new(margins.Left, margins.Bottom), high = new(margins.Right, margins.Top);
        size = -low - high;
        position = Between(low, -high, pivot);
        placedAt = Transform.LocalPosition;
        Fit();
        return this;
    }

    /// <summary>Both anchors and the pivot at one point of the parent, such as (1, 0) for its lower right corner.</summary>
    public Box Pin(Vector2 corner, Vector2 at, Vector2 size)
    {
        anchorMin = anchorMax = pivot = corner;
        this.size = size;
        position = at;
        placedAt = Transform.LocalPosition;
        Fit();
        return this;
    }

    protected internal override void Created() => Fit();

    void IParented.ParentChanged()
    {
        // Local values that the change of parent rewrote keep the element where it was on the screen.
        Vector2 local = Transform.LocalPosition;
        bool staysOnScreen = local != placedAt;
        Fit();
        if (staysOnScreen) Transform.LocalPosition = local;
    }

    /// <summary>Brings size and place in line with the parent, then everything below with this.</summary>
    internal void Fit()
    {
        ReadBack();
        Bounds space = Transform.Parent?.Owner.Get<Box>()?.Area ?? default;
        reference = space.Min + space.Size * Between(anchorMin, anchorMax, pivot);
        Vector2 actual = (anchorMax - anchorMin) * space.Size + size;
        Bounds now = new(-pivot * actual, (Vector2.One - pivot) * actual);
        Place();
        if (now == Area) return;
        Area = now;
        for (int i = 0; i < Transform.ChildCount; i++) Transform.Child(i).Owner.Get<Box>()?.Fit();
    }

    static Vector2 Between(Vector2 a, Vector2 b, Vector2 share) => a + (b - a) * share;

    void Place() => Transform.LocalPosition = placedAt = reference + position;

    void ReadBack()
    {
        Vector2 now = Transform.LocalPosition;
        if (now == placedAt) return;
        // A copy was put somewhere before it came to life; its own position is the one that counts.
        if (!wasCreated) { placedAt = now; return; }
        position += now - placedAt;
        placedAt = now;
    }
}
