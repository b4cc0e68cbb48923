using System.Diagnostics;
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>How many pixels a unit of a canvas has.</summary>
public enum CanvasScaling
{
    One,

    /// <summary>The reference height fills the window from bottom to top.</summary>
    Height,

    /// <summary>Half by the width and half by the height of the window.</summary>
    HalfAndHalf,

    /// <summary>The whole reference size is in the window.</summary>
    Inside,
}

/// <summary>
/// Interface elements over the whole window, drawn after the world. World places of everything on it are pixels from the
/// lower left corner of the window. A canvas inside another one keeps the rectangle and scale of its parent.
/// </summary>
public sealed class Canvas : Component
{
    static readonly List<Canvas> shown = [];
    Vector2 window;
    int order;

    /// <summary>Higher ones are drawn later and get the pointer first; among equals the one made later does.</summary>
    public int Order
    {
        get => order;
        set
        {
            if (value == order) return;
            order = value;
            if (shown.Remove(this)) Show();
        }
    }

    public CanvasScaling Scaling { get; set { field = value; Fit(); } } = CanvasScaling.HalfAndHalf;

    /// <summary>The window in which a unit is a pixel.</summary>
    public Vector2 ReferenceSize { get; set { if (value == field) return; field = value; Fit(); } } = new(1920, 1080);

    /// <summary>Pixels in a unit.</summary>
    public float ScaleFactor => Scaling switch
    {
        CanvasScaling.Height => GameWindow.Size.Y / ReferenceSize.Y,
        CanvasScaling.HalfAndHalf => MathF.Sqrt(GameWindow.Size.X / ReferenceSize.X * (GameWindow.Size.Y / ReferenceSize.Y)),
        CanvasScaling.Inside => Math.Min(GameWindow.Size.X / ReferenceSize.X, GameWindow.Size.Y / ReferenceSize.Y),
        _ => 1,
    };

    /// <summary>Once a frame, after all other work and before anything is drawn: the last chance to change a text.</summary>
    public static event Action? WillAllBeDrawn;

    public Box Box => field ??= Get<Box>() ?? Owner.Add<Box>();

    bool IsNested => Transform.Parent?.Owner.GetInParents<Canvas>() != null;

    protected internal override void Created() => Fit();
    protected internal override void Enabled() => Show();
    protected internal override void Disabled() => shown.Remove(this);

    void Show()
    {
        int place = shown.FindLastIndex(c => c.order < order || c.order == order && c.Sequence < Sequence) + 1;
        shown.Insert(place, this);
    }

    void Fit()
    {
        if (!wasCreated || IsNested) return;
        window = GameWindow.Size;
        float scale = ScaleFactor;
        Transform.LocalScale = new(scale);
        Box.Pin(new(0.5f), window / 2, window / scale);
    }

    /// <summary>Fits all canvases to a window that changed its size.</summary>
    internal static void FollowWindow()
    {
        foreach (Canvas canvas in shown)
            if (canvas.window != GameWindow.Size) canvas.Fit();
    }

    // ---- Hits ----

    /// <summary>Adds what takes the pointer at a point, topmost first.</summary>
    internal static void FindHits(Vector2 screen, List<Graphic> into)
    {
        for (int i = shown.Count - 1; i >= 0; i--)
        {
            int first = into.Count;
            AddHits(shown[i].Transform, screen, into, shown[i]);
            // They were found in the order of drawing.
            into.Reverse(first, into.Count - first);
        }
    }

    static void AddHits(Transform element, Vector2 screen, List<Graphic> into, Canvas canvas)
    {
        SceneObject owner = element.Owner;
        if (!owner.IsActive) return;
        for (int i = 0; i < owner.Components.Count; i++)
        {
            Component component = owner.Components[i];
            if (component is Canvas other && other != canvas) return;
            if (component is Graphic graphic && graphic.IsHit(screen)) into.Add(graphic);
            else if (component is Box { Clips: true } box && !box.Area.Contains(element.PointToLocal(screen))) return;
        }
        for (int i = 0; i < element.ChildCount; i++) AddHits(element.Child(i), screen, into, canvas);
    }

    // ---- Drawing ----

    /// <summary>What the processor did for the last frame, without the graphics device.</summary>
    internal static TimeSpan Collecting { get; private set; }

    internal static void DrawAll()
    {
        try { WillAllBeDrawn?.Invoke(); }
        catch (Exception error) { Log.Exception(error); }
        Stack.LayAll();
        if (!GameWindow.IsSeen) return;
        long start = Stopwatch.GetTimestamp();
        GlyphPictures.Tidy();
        Painter.Begin();
        Bounds screen = new(Vector2.Zero, GameWindow.Size);
        foreach (Canvas canvas in shown) DrawElement(canvas.Transform, canvas.AlphaAbove(), screen, canvas);
        Collecting = Stopwatch.GetElapsedTime(start);
        Painter.End();
    }

    float AlphaAbove()
    {
        float alpha = 1;
        for (Transform? t = Transform.Parent; t != null; t = t.Parent) alpha *= t.Owner.Get<Box>()?.Alpha ?? 1;
        return alpha;
    }

    static void DrawElement(Transform element, float alpha, Bounds clip, Canvas canvas)
    {
        SceneObject owner = element.Owner;
        if (!owner.IsActive) return;
        Box? box = null;
        for (int i = 0; i < owner.Components.Count; i++)
        {
            Component component = owner.Components[i];
            if (component is Canvas other && other != canvas) return;
            if (component is Box found)
            {
                box = found;
                alpha *= box.Alpha;
                if (alpha <= 0) return;
            }
            else if (component is Graphic graphic && graphic.isRunning) DrawGraphic(graphic, alpha, clip);
        }
        if (box is { Clips: true })
        {
            Bounds inside = box.Area.Transform(element.Matrix);
            clip = new(Vector2.Max(clip.Min, inside.Min), Vector2.Min(clip.Max, inside.Max));
            if (clip.Min.X >= clip.Max.X || clip.Min.Y >= clip.Max.Y) return;
        }
        for (int i = 0; i < element.ChildCount; i++) DrawElement(element.Child(i), alpha, clip, canvas);
    }

    static void DrawGraphic(Graphic graphic, float alpha, Bounds clip)
    {
        Color color = graphic.Color * graphic.Tint;
        Brush brush = new(graphic.Transform.Matrix, color.WithAlpha(Math.Min(1, color.A) * alpha), clip);
        if (graphic.Get<Outline>() is { IsActive: true } outline)
        {
            Vector2 distance = outline.Distance * graphic.Transform.WorldScale;
            Brush below = brush with { Color = outline.Color.WithAlpha(outline.Color.A * brush.Color.A), IsOneColor = true };
            graphic.Draw(below.Moved(distance));
            graphic.Draw(below.Moved(distance * new Vector2(1, -1)));
            graphic.Draw(below.Moved(distance * new Vector2(-1, 1)));
            graphic.Draw(below.Moved(-distance));
        }
        graphic.Draw(brush);
    }
}
