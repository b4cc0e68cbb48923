using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>Shows a part of its content, which the wheel, a drag or the bar moves. The content never leaves a gap.</summary>
public sealed class ScrollView : PointerTarget
{
    const float LeastHandle = 24;

    /// <summary>The moved box, below one that clips. Its anchors and pivot lie at the upper left.</summary>
    public Box? Content { get; set; }
    public bool Sideways { get; set; }

    /// <summary>Canvas units for a notch of the wheel.</summary>
    public float WheelStep { get; set; } = 32;

    /// <summary>As long a part of its parent as the view shows of the content, but never too short to grasp. Hidden where it shows all.</summary>
    public Box? Handle { get; set; }

    /// <summary>1 shows the beginning, 0 the end.</summary>
    public float Position
    {
        get => Hidden > 0 ? 1 - Scrolled / Hidden : 1;
        set => Scrolled = (1 - value) * Hidden;
    }

    /// <summary>How far the content is moved, in canvas units.</summary>
    public float Scrolled
    {
        get => Content == null ? 0 : Sideways ? -Content.AnchoredPosition.X : Content.AnchoredPosition.Y;
        set => ScrollTo(value);
    }

    void ScrollTo(float place)
    {
        if (Content == null) return;
        place = Math.Clamp(place, 0, Hidden);
        Content.AnchoredPosition = Sideways ? Content.AnchoredPosition with { X = -place } : Content.AnchoredPosition with { Y = place };
        ShowHandle();
    }

    /// <summary>How much of the content has no room.</summary>
    float Hidden
    {
        get
        {
            if (Content?.Transform.Parent?.Owner.Get<Box>() is not { } view) return 0;
            Vector2 hidden = Content.Area.Size - view.Area.Size;
            return Math.Max(0, Sideways ? hidden.X : hidden.Y);
        }
    }

    protected internal override void WheelTurned(PointerEvent e) => Scrolled -= e.Wheel.Y * WheelStep;

    protected internal override void Dragged(PointerEvent e)
    {
        Vector2 way = e.Movement / Transform.WorldScale;
        Scrolled += Sideways ? -way.X : way.Y;
    }

    /// <summary>The content may have grown or shrunk.</summary>
    protected internal override void AfterFrame() => ScrollTo(Scrolled);

    void ShowHandle()
    {
        if (Handle == null || Content == null) return;
        Handle.Owner.Active = Hidden > 0;
        Vector2 bar = Handle.Transform.Parent!.Owner.Get<Box>()!.Area.Size, content = Content.Area.Size;
        float share = Sideways ? Share(content.X, bar.X) : Share(content.Y, bar.Y);
        float from = (1 - Position) * (1 - share), to = from + share;
        (Handle.AnchorMin, Handle.AnchorMax) = Sideways ? (new Vector2(from, 0), new Vector2(to, 1)) : (new Vector2(0, 1 - to), new Vector2(1, 1 - from));
    }

    float Share(float content, float bar) => content > 0 && bar > 0 ? Math.Clamp(Math.Max((content - Hidden) / content, LeastHandle / bar), 0, 1) : 1;
}

/// <summary>The part of a scroll bar that is dragged.</summary>
public sealed class ScrollHandle : Control
{
    protected internal override void Dragged(PointerEvent e)
    {
        if (GetInParents<ScrollView>() is not { } view || Transform.Parent?.Owner.Get<Box>() is not { } bar) return;
        Vector2 way = e.Movement / Transform.WorldScale / Vector2.Max(Vector2.One, bar.Area.Size - Get<Box>()!.Area.Size);
        view.Position += view.Sideways ? -way.X : way.Y;
    }
}
