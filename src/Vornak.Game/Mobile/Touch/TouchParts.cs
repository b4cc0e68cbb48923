using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>What the canvases of touch controls are put together from. Sizes and places are units of a 1920 × 1080 canvas.</summary>
static class TouchParts
{
    public static readonly Vector2 BottomLeft = new(0, 0), BottomRight = new(1, 0), TopLeft = new(0, 1), TopRight = new(1, 1), Centre = new(0.5f);

    /// <summary>How far words and pictures stand from the middle of a control.</summary>
    const float IconRise = 15, WordDrop = 16;

    const float IconSize = 32;

    /// <summary>A canvas over everything of the game, and on it the part of the screen that is free.</summary>
    public static Box MakeCanvas(string name, Transform parent, int order)
    {
        SceneObject made = Make(name, parent, typeof(Box), typeof(Canvas));
        Canvas canvas = made.Get<Canvas>()!;
        (canvas.Order, canvas.Scaling) = (order, CanvasScaling.Height);
        return Make("Safe Area", made.Transform, typeof(Box), typeof(SafeArea)).Get<Box>()!;
    }

    public static SceneObject Make(string name, Transform parent, params Type[] components)
    {
        SceneObject made = EngineCalls.NewObject.Call(name, components);
        made.Transform.SetParent(parent, keepWorld: false);
        return made;
    }

    /// <summary>Covers its parent.</summary>
    public static Box FullRect(string name, Transform parent) => Make(name, parent, typeof(Box)).Get<Box>()!.Fill();

    /// <summary>A picture with a line round it, as large as its parent until it is placed.</summary>
    public static Image MakeShape(string name, Transform parent, string picture, string line, Color color, Color lineColor, params Type[] components)
    {
        Image image = Make(name, parent, [typeof(Box), typeof(Image), .. components]).Get<Image>()!;
        (image.Sprite, image.Color) = (Resources.Load<Sprite>(picture), color);
        image.Box.Fill();
        Image outline = Make("Line", image.Transform, typeof(Box), typeof(Image)).Get<Image>()!;
        (outline.Sprite, outline.Color, outline.TakesHits) = (Resources.Load<Sprite>(line), lineColor, false);
        outline.Box.Fill();
        return image;
    }

    public static Image LineOf(Image shape) => shape.Transform.Child(0).Owner.Get<Image>()!;

    /// <summary>The base of a control, which shows whether it is pressed.</summary>
    public static T MakeControl<T>(string name, Transform parent, bool isStick = false) where T : TouchControl
    {
        QVVornakControlVisual looks = new();
        Image shell = MakeShape(name, parent, isStick ? "hud/disc" : "hud/button-plain", isStick ? "hud/ring" : "hud/button-line",
            looks.idleColor, looks.idleOutlineColor, typeof(QVVornakControlVisual), typeof(T));
        QVVornakControlVisual visual = shell.Get<QVVornakControlVisual>()!;
        (visual.image, visual.outline) = (shell, LineOf(shell));
        T control = shell.Get<T>()!;
        control.visual = visual;
        return control;
    }

    /// <summary>A word in the middle, or below a picture.</summary>
    public static PlainLabel MakeLabel(Transform parent, string text, float size, Color? color = null, string? icon = null)
    {
        PlainLabel label = Make("Label", parent, typeof(Box), typeof(PlainLabel)).Get<PlainLabel>()!;
        (label.Text, label.FontSize, label.Bold, label.Color, label.TakesHits) = (text, size, true, color ?? Color.White, false);
        (label.Horizontal, label.Vertical) = (HorizontalAlignment.Center, VerticalAlignment.Middle);
        label.Box.Fill();
        if (icon == null) return label;
        label.Box.AnchoredPosition = new(0, -WordDrop);
        Image image = Make("Icon", parent, typeof(Box), typeof(Image)).Get<Image>()!;
        (image.Sprite, image.Color, image.TakesHits) = (Resources.Load<Sprite>("hud/" + icon), label.Color, false);
        image.Box.Pin(Centre, new(0, IconRise), new(IconSize));
        return label;
    }

    /// <summary>Something to tap once.</summary>
    public static PlainLabel MakeButton(string name, Transform parent, string text, float textSize, Color color, Color lineColor, Action? action)
    {
        Image shape = MakeShape(name, parent, "hud/button-plain", "hud/button-line", color, lineColor, typeof(Button));
        Button button = shape.Get<Button>()!;
        if (action != null) button.Clicked.Add(action);
        else button.Interactive = false;
        return MakeLabel(shape.Transform, text, textSize);
    }

    /// <summary>Darkens everything behind it and keeps fingers away from there, and the card in its middle.</summary>
    public static (Box Panel, Transform Card) MakePanel(string name, Transform parent, float darkness, string cardName, Vector2 size, Color color, Color lineColor)
    {
        Image panel = Make(name, parent, typeof(Box), typeof(Image)).Get<Image>()!;
        panel.Color = Color.Black.WithAlpha(darkness);
        panel.Box.Fill();
        Image card = MakeShape(cardName, panel.Transform, "hud/panel", "hud/panel-line", color, lineColor);
        card.Box.Pin(Centre, Vector2.Zero, size);
        return (panel.Box, card.Transform);
    }

    /// <summary>At the upper edge of a card.</summary>
    public static void MakeTitle(Transform card, string text, float size, float below, Vector2 room) =>
        MakeLabel(card, text, size).Box.Pin(new(0.5f, 1), new(0, -below), room);
}
