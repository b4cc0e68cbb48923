/*
 * Builds the panels, texts, buttons, inputs, lists and toggles of the lobby windows in one common
 * look. Nearly everything starts as a box placed by At, often with a picture from Shape, and the
 * larger controls lay texts and icons from the smaller methods on top. Controls carry a list of
 * tints: CreateButton adds the one for the button's own ground first, and DimWith adds one for
 * each sign upon it. The class keeps no state but its colours and measures, so what is made
 * belongs to the parent passed in.
 */
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Mobile;

namespace Vornak.Online;

/// <summary>
/// What the windows of online play are put together from. A place is the centre of an element, counted from the centre of its
/// parent; sizes are units of a 1920 × 1080 window.
/// </summary>
static class LobbyKit
{
    public static readonly Color Panel = new(0.075f, 0.071f, 0.086f), Group = new(0.095f, 0.089f, 0.107f), Field = new(0.058f, 0.054f, 0.068f),
        Row = new(0.112f, 0.105f, 0.125f), PanelLine = new(0.25f, 0.235f, 0.28f), FieldLine = new(0.3f, 0.28f, 0.33f), Text = new(0.88f, 0.89f, 0.91f), Dim = new(0.62f, 0.65f, 0.69f),
        Warm = new(1, 0.72f, 0.46f), Caret = new(1, 0.56f, 0.3f), Delete = new(0.95f, 0.32f, 0.25f);

    /// <summary>The typeface is narrow: at the sizes of the layout it would be too small to read in small windows.</summary>
    public const float TypeScale = 1.25f;

    /// <summary>
    /// Serves twice: as the light that ForLetters brings dark colours towards, and as the limit
    /// above which LettersOn turns to black letters.
    /// </summary>
    const float LeastLight = 0.5f;

    /// <summary>So far beside a button a finger still meets it.</summary>
    const float Fingertip = 4;

    static readonly Color normal = new(0.2f, 0.188f, 0.225f), over = new(0.35f, 0.328f, 0.388f), pressed = new(0.44f, 0.28f, 0.18f);
    static readonly Color disabled = new(0.14f, 0.13f, 0.16f, 0.65f), chosen = new(0.48f, 0.22f, 0.095f), chosenOver = new(0.66f, 0.31f, 0.13f);

    /// <summary>
    /// Green counts most and blue least, and the weights add up to 1, so white gives 1. Pure blue
    /// gives 0.07: ForLetters mixes 0.43 of white into it, and LettersOn puts white letters on it.
    /// </summary>
    static float Light(Color color) => 0.21f * color.R + 0.72f * color.G + 0.07f * color.B;

    /// <summary>A colour that a player has chosen, light enough to be read on the dark ground of windows.</summary>
    public static Color ForLetters(Color chosen) => Color.Lerp(chosen, Color.White, Math.Max(0, LeastLight - Light(chosen)));

    /// <summary>What can be read on a ground of a colour that a player has chosen.</summary>
    public static Color LettersOn(Color ground) => Light(ground) > LeastLight ? Color.Black : Color.White;

    /// <summary>Controls that are made after their window click like the others.</summary>
    public static void AddSounds(SceneObject made) => ButtonSound.AddBelow(made, Resources.Load<AudioClip>("sounds/interface/click"));

    /// <summary>
    /// Positive y goes up, so the upper edge of a parent lies at half its height.
    /// </summary>
    public static Box At(this Box box, float x, float y, float width, float height) => box.Pin(new(0.5f), new(x, y), new(width, height));

    /// <summary>A picture over its whole box, and its edge.</summary>
    public static Image Shape(Transform parent, string name, string picture, string? line, Color fill, Color lineColor, float x, float y, float width, float height)
    {
        Image image = Box.Make(name, parent).At(x, y, width, height).Owner.Add<Image>();
        (image.Sprite, image.Color) = (Resources.Load<Sprite>(picture), fill);
        // Without an edge lineColor has no effect, which is why such callers may pass default.
        if (line == null) return image;
        // The edge covers the whole picture, so it must not take hits, or it would keep them from
        // the control below.
        Image edge = Box.Make("Line", image.Transform).Fill().Owner.Add<Image>();
        (edge.Sprite, edge.Color, edge.TakesHits) = (Resources.Load<Sprite>(line), lineColor, false);
        return image;
    }

    public static Image CreatePanel(Transform parent, float x, float y, float width, float height, Color? fill = null) =>
        Shape(parent, "Panel", "hud/panel", "hud/panel-line", fill ?? Panel, PanelLine, x, y, width, height);

    /// <summary>
    /// Returns the group itself, so what is put in it counts from the group's centre. The heading
    /// takes the strip from 4 to 32 units below the upper edge; content should start beneath that.
    /// </summary>
    public static Transform CreateGroup(Transform parent, string title, float x, float y, float width, float height)
    {
        Image group = Shape(parent, title + " Group", "hud/card", null, Group, PanelLine, x, y, width, height);
        Label heading = CreateText(group.Transform, title, 0, height / 2 - 18, width - 32, 28, 13, HorizontalAlignment.Left, true);
        heading.Color = Warm;
        return group.Transform;
    }

    /// <summary>
    /// The size is multiplied by TypeScale, so 16 becomes 20; whoever needs an exact size divides
    /// by TypeScale first, as PlayersPanel does. With tags on, markup in the text takes effect, so
    /// words typed by players need escaping or tags: false.
    /// </summary>
    public static Label CreateText(Transform parent, string text, float x, float y, float width, float height, float size,
        HorizontalAlignment alignment = HorizontalAlignment.Center, bool bold = false, Color? color = null, bool tags = true)
    {
        // Labels take no hits, so that a press on the words reaches the control they stand on.
        Label label = Box.Make("Text", parent).At(x, y, width, height).Owner.Add<Label>();
        (label.Tags, label.FontSize, label.Horizontal, label.Vertical, label.Bold) = (tags, size * TypeScale, alignment, VerticalAlignment.Middle, bold);
        (label.Color, label.TakesHits, label.Text, label.Shadow) = (color ?? Text, false, text, 0);
        return label;
    }

    public static Button CreateButton(Transform parent, string label, float x, float y, float width, float height, float size = 16)
    {
        // White, because the colour of each state comes from the tint added below.
        Image image = Shape(parent, label, "hud/button-plain", null, Color.White, default, x, y, width, height);
        // Negative margins reach outwards: a button of 100 by 40 is met within 108 by 48. This is
        // settled when the button is made and does not follow a later change to touch.
        if (TouchScreen.IsUsed) image.HitMargins = new(-Fingertip, -Fingertip, -Fingertip, -Fingertip);
        Button button = image.Owner.Add<Button>();
        // Must stay the first tint, since SetModeButton takes Tints[0] for the ground of the
        // button.
        button.Tints.Add(new() { Normal = normal, Over = over, Selected = over, Pressed = pressed, Disabled = disabled });
        button.ShowNow();
        // An empty label makes no text at all, which leaves the ground free for CreateIconButton.
        if (label.Length > 0) DimWith(button, CreateText(image.Transform, label, 0, 0, width, height, size, bold: true));
        return button;
    }

    /// <summary>What stands on a control shows, too, whether it can be used.</summary>
    public static void DimWith(Control control, Graphic sign) => control.Tints.Add(new() { Target = sign, Disabled = new(0.6f, 0.6f, 0.6f) });

    public static Button CreateIconButton(Transform parent, string icon, float x, float y, float width, float height, Color? color = null)
    {
        Button button = CreateButton(parent, "", x, y, width, height);
        // The button was made with an empty label, which is also its name, so it gets the name of
        // its icon here.
        button.Owner.Name = icon;
        // Leaves 6 units above and below the icon but never exceeds 32: a height of 40 gives 28, a
        // height of 60 gives 32.
        DimWith(button, CreateIcon(button.Transform, icon, 0, 0, Math.Min(32, height - 12), color ?? Text));
        return button;
    }

    public static Image CreateIcon(Transform parent, string icon, float x, float y, float size, Color color)
    {
        Image image = Box.Make("Icon", parent).At(x, y, size, size).Owner.Add<Image>();
        (image.Sprite, image.Color, image.TakesHits, image.KeepAspect) = (Resources.Load<Sprite>("hud/" + icon), color, false, true);
        return image;
    }

    /// <summary>One of several buttons of which one is chosen.</summary>
    public static void SetModeButton(Button button, bool isChosen)
    {
        // Expects a button from CreateButton. The chosen look is also set for the disabled state,
        // so a chosen button that is disabled keeps its mark. The pressed colour stays as it was.
        Tint tint = button.Tints[0];
        (tint.Normal, tint.Disabled) = isChosen ? (chosen, chosen) : (normal, disabled);
        (tint.Over, tint.Selected) = isChosen ? (chosenOver, chosenOver) : (over, over);
        // A button with only an icon has no label, and then nothing is coloured here.
        button.GetInChildren<Label>()?.Color = isChosen ? Warm : Text;
        button.ShowNow();
    }

    public static InputField CreateInput(Transform parent, string text, float x, float y, float width, float height, int limit, float size = 16,
        string hint = "", bool centred = false)
    {
        Image image = Shape(parent, "Input", "hud/input", "hud/input-line", Field, FieldLine, x, y, width, height);
        // Text longer than the field is cut at its edge instead of running over its neighbours.
        image.Box.Clips = true;
        // Tags are off so that typed markup stays plain letters. The label keeps 14 units free on
        // either side.
        Label label = CreateText(image.Transform, "", 0, 0, width - 28, height - 4, size, centred ? HorizontalAlignment.Center : HorizontalAlignment.Left, tags: false);
        InputField field = image.Owner.Add<InputField>();
        if (hint.Length > 0)
        {
            Label placeholder = CreateText(image.Transform, hint, 0, 0, width - 28, height - 4, size, HorizontalAlignment.Left, color: new(0.48f, 0.5f, 0.52f));
            field.Placeholder = placeholder.Owner;
        }
        (field.Label, field.Limit, field.CaretColor, field.SelectionColor) = (label, limit, Caret, new(0.75f, 0.38f, 0.17f, 0.45f));
        // Set only once the field has its label and limit.
        field.SetQuietly(text);
        DimWith(field, label);
        return field;
    }

    /// <summary>Returns what holds the rows, one below the other.</summary>
    public static Transform CreateScrollArea(Transform parent, float x, float y, float width, float height)
    {
        // The stack on the content puts rows below each other, so callers need not work out their
        // places.
        Box content = CreateView(parent, x, y, width, height);
        Stack stack = content.Owner.Add<Stack>();
        (stack.Stretches, stack.Spacing, stack.Padding) = (true, 6, new() { Left = 4, Right = 4, Top = 6, Bottom = 6 });
        return content.Transform;
    }

    /// <summary>For any number of rows, all equally high.</summary>
    public static RowsInView CreateLongList(Transform parent, float x, float y, float width, float height) => CreateView(parent, x, y, width, height).Owner.Add<RowsInView>();

    /// <summary>
    /// Nests three boxes: the framed picture that scrolls, a clip that cuts off what lies outside,
    /// and the content that moves within it. The content is returned, and the caller adds what
    /// arranges the rows.
    /// </summary>
    static Box CreateView(Transform parent, float x, float y, float width, float height)
    {
        Image image = Shape(parent, "LobbyScroll", "hud/input", "hud/input-line", Field, PanelLine, x, y, width, height);
        ScrollView view = image.Owner.Add<ScrollView>();
        // The 22 on the right keep rows clear of the bar, which is 10 wide and stands 6 from the
        // edge, so 6 remain between them.
        Box clip = Box.Make("View", image.Transform).Fill(new() { Left = 6, Right = 22, Top = 4, Bottom = 4 });
        clip.Clips = true;
        // Hangs from the upper edge of the clip at its full width. The height starts at zero, and
        // with the pivot at the top it grows downwards as rows arrive.
        Box content = Box.Make("Content", clip.Transform);
        (content.AnchorMin, content.AnchorMax, content.Pivot, content.Size, content.AnchoredPosition) = (new(0, 1), new(1, 1), new(0, 1), default, default);
        // The anchors set next stretch the bar over the height of its parent, which turns -12 into
        // a difference: in a view 300 high the bar is 288, with 6 free at either end.
        Image bar = Box.Make("Bar", image.Transform).Pin(new(1, 0.5f), new(-6, 0), new(10, -12)).Owner.Add<Image>();
        (bar.Box.AnchorMin, bar.Box.AnchorMax) = (new(1, 0), new(1, 1));
        (bar.Sprite, bar.Color) = (Resources.Load<Sprite>("hud/scroll-track"), new(0.2f, 0.19f, 0.23f));
        Image handle = Box.Make("Handle", bar.Transform).Fill().Owner.Add<Image>();
        (handle.Sprite, handle.Color) = (Resources.Load<Sprite>("hud/scroll-handle"), new(0.65f, 0.65f, 0.65f, 0.95f));
        handle.Owner.Add<ScrollHandle>();
        (view.Content, view.Handle, view.WheelStep) = (content, handle.Box, 100);
        return content;
    }

    public static Toggle CreateToggle(Transform row, string label, bool isOn, float labelX = -40, float width = 520)
    {
        // This unseen picture spans label and switch, so a press anywhere on the 40 high strip
        // flips the toggle.
        Image hit = Box.Make("Toggle", row).At(0, 0, width, 40).Owner.Add<Image>();
        hit.Color = Color.Clear;
        // At the default labelX the text starts at the left edge for any width: with 520 it runs
        // from -260 to 180, and the switch from 196 to 252.
        CreateText(hit.Transform, label, labelX, 0, width - 80, 40, 15, HorizontalAlignment.Left);
        Toggle toggle = hit.Owner.Add<Toggle>();
        // Both looks lie in the same place, and the toggle shows the one that fits its state
        // through OnLook and OffLook.
        Image off = Shape(hit.Transform, "Off", "hud/toggle", null, new(0.24f, 0.225f, 0.28f), default, width / 2 - 36, 0, 56, 26);
        Image on = Shape(hit.Transform, "On", "hud/toggle", null, new(0.95f, 0.48f, 0.23f), default, width / 2 - 36, 0, 56, 26);
        (off.TakesHits, on.TakesHits) = (false, false);
        CreateText(off.Transform, "OFF", 0, 0, 56, 26, 12, bold: true, color: Dim);
        CreateText(on.Transform, "ON", 0, 0, 56, 26, 12, bold: true, color: new(0.1f, 0.06f, 0.03f));
        (toggle.OnLook, toggle.OffLook) = (on.Owner, off.Owner);
        // Both looks are dimmed, since either may be the one showing when the toggle is disabled.
        DimWith(toggle, on);
        DimWith(toggle, off);
        toggle.SetQuietly(isOn);
        return toggle;
    }

    public static Box CreateRow(Transform list, float height = 46)
    {
        // At 560 wide, a toggle of the default 520 in its middle has 20 free on either side.
        Image row = Box.Make("Row", list).At(0, 0, 560, height).Owner.Add<Image>();
        row.Color = Row;
        return row.Box;
    }
}
