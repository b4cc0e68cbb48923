using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>The caret stands before a character; the selection goes from one character up to, but not including, another.</summary>
readonly record struct TextMarks(int Caret, int From, int To, Color CaretColor, Color SelectionColor);

/// <summary>A text in the box of its object, drawn at whole pixels.</summary>
public abstract class TextGraphic : Graphic
{
    /// <summary>How far a plate reaches beyond its letters.</summary>
    static readonly Vector2 plateEdge = new(6, 0);

    readonly ShownText shown = new();

    public string Text
    {
        get => shown.Text;
        set
        {
            if (value == shown.Text) return;
            shown.Text = value;
            shown.Change();
        }
    }

    /// <summary>Shown as it is in every language: what players write.</summary>
    public bool Verbatim { get => shown.IsVerbatim; set => Change(ref shown.IsVerbatim, value); }

    public Font Font { get => shown.Font; set => Change(ref shown.Style.Font, value); }

    /// <summary>Height of the em in canvas units.</summary>
    public float FontSize { get => shown.Style.Size; set => Change(ref shown.Style.Size, value); }

    /// <summary>Above 0 the text takes the largest size from this up to its own at which it fits.</summary>
    public float LeastFontSize { get => shown.LeastSize; set => Change(ref shown.LeastSize, value); }
    public bool Bold { get => shown.Style.IsBold; set => Change(ref shown.Style.IsBold, value); }
    public bool UpperCase { get => shown.Style.IsUpperCase; set => Change(ref shown.Style.IsUpperCase, value); }

    /// <summary>Tags such as &lt;color=red&gt; change the look of what follows.</summary>
    public bool Tags { get => shown.Style.HasTags; set => Change(ref shown.Style.HasTags, value); }
    public bool Wrap { get => shown.Style.Wraps; set => Change(ref shown.Style.Wraps, value); }
    public HorizontalAlignment Horizontal { get => shown.Style.Horizontal; set => Change(ref shown.Style.Horizontal, value); }
    public VerticalAlignment Vertical { get => shown.Style.Vertical; set => Change(ref shown.Style.Vertical, value); }
    public TextOverflow Overflow { get => shown.Style.Overflow; set => Change(ref shown.Style.Overflow, value); }

    /// <summary>Between letters, as a share of the size.</summary>
    public float Spacing { get => shown.Style.Spacing; set => Change(ref shown.Style.Spacing, value); }

    /// <summary>Between the edges of the box and the text.</summary>
    public Edges Margins { get; set; }

    /// <summary>Opacity of the soft shadow that keeps the text readable on any ground.</summary>
    public float Shadow { get; set; } = 0.6f;

    /// <summary>Colour behind the text, which keeps it apart from what is written there.</summary>
    public Color Plate { get; set; } = Color.Clear;

    /// <summary>What the text takes up on lines as long as they need to be.</summary>
    public Vector2 PreferredSize => Measure(float.PositiveInfinity);
    public float HeightAt(float width) => Measure(width).Y;

    void Change<T>(ref T value, T now)
    {
        if (EqualityComparer<T>.Default.Equals(value, now)) return;
        value = now;
        shown.Change();
    }

    Vector2 Measure(float width)
    {
        Vector2 margins = new(Margins.Left + Margins.Right, Margins.Top + Margins.Bottom);
        return shown.Measure(width - margins.X) + margins;
    }

    /// <summary>The upper left corner of the text in the box's coordinates.</summary>
    Vector2 Corner => new(Box.Area.Min.X + Margins.Left, Box.Area.Max.Y - Margins.Top);

    internal TextLayout Layout =>
        shown.LayIn(Vector2.Max(Vector2.Zero, Box.Area.Size - new Vector2(Margins.Left + Margins.Right, Margins.Top + Margins.Bottom)));

    /// <summary>The link under a point of the screen: its id, and what can be read there. Both empty for none.</summary>
    public (string Id, string Text) LinkAt(Vector2 screen) => Layout.LinkAt(Transform.PointToLocal(screen) - Corner);

    // ---- Caret and selection ----

    /// <summary>What an input field shows in the text.</summary>
    internal TextMarks? Marks { get; set; }

    /// <summary>The place in the text nearest to a point of the screen.</summary>
    internal int CharacterAt(Vector2 screen) => CharacterNear(Transform.PointToLocal(screen));
    internal int CharacterNear(Vector2 point) => Layout.CharacterAt(point - Corner);

    /// <summary>Where a caret before the character stands, in the box's coordinates.</summary>
    internal Bounds PlaceOf(int character)
    {
        (Vector2 place, float size) = Layout.CaretAt(character, shown.Style);
        (Vector2 low, Vector2 high) = CaretReach(size);
        return new(Corner + place + low, Corner + place + high);
    }

    void DrawSelection(in Brush brush, in TextMarks marks)
    {
        if (marks.From == marks.To) return;
        foreach (TextLine line in Layout.Lines)
        {
            float left = float.PositiveInfinity, right = 0;
            for (int i = line.First; i < line.End; i++)
            {
                ref readonly Letter letter = ref Layout.Letters[i];
                if (letter.Source < marks.From || letter.Source >= marks.To) continue;
                left = Math.Min(left, letter.Place.X);
                right = letter.Place.X + letter.Advance;
            }
            if (left >= right) continue;
            (Vector2 low, Vector2 high) = CaretReach(line.Height);
            Vector2 start = Corner + new Vector2(0, line.Baseline);
            Painter.Draw(brush, new(start + low with { X = left }, start + high with { X = right }), marks.SelectionColor);
        }
    }

    /// <summary>From the baseline down and up, for a text size.</summary>
    static (Vector2 Low, Vector2 High) CaretReach(float size) => (new(0, -0.22f * size), new(2, 0.88f * size));

    // ---- Drawing ----

    internal override void Draw(in Brush brush)
    {
        if (Marks is { } marks)
        {
            DrawSelection(brush, marks);
            Painter.Draw(brush, PlaceOf(marks.Caret), marks.CaretColor);
        }
        Matrix3x2 screen = brush.ToScreen;
        float scale = MathF.Sqrt(screen.M21 * screen.M21 + screen.M22 * screen.M22);
        if (Text.Length == 0 || scale < 0.001f) return;
        if (!brush.IsOneColor && Plate.A > 0) DrawPlate(brush);
        _ = Layout;
        IReadOnlyList<ShownGlyph> glyphs = shown.Glyphs(scale);

        // Letters keep their distances while the text moves: only its corner is brought to a whole pixel.
        Vector2 corner = Vector2.Transform(Corner, screen);
        if (screen.M12 == 0 && screen.M21 == 0) corner = new(MathF.Round(corner.X), MathF.Round(corner.Y));
        Matrix3x2 fromPixels = new(screen.M11 / scale, screen.M12 / scale, screen.M21 / scale, screen.M22 / scale, corner.X, corner.Y);
        Brush pixels = brush with { ToScreen = fromPixels };
        if (!brush.IsOneColor && Shadow > 0) DrawGlyphs(pixels, shown.Shadows, ShownText.ShadowColor(brush.Color, Shadow));
        DrawGlyphs(pixels, glyphs, brush.Color);
    }

    void DrawPlate(in Brush brush)
    {
        TextLayout layout = Layout;
        if (layout.Letters.IsEmpty) return;
        TextLine first = layout.Lines[0], last = layout.Lines[^1];
        Vector2 low = new(float.PositiveInfinity, last.Baseline + CaretReach(last.Height).Low.Y), high = new(0, first.Baseline + CaretReach(first.Height).High.Y);
        foreach (TextLine line in layout.Lines)
        {
            if (line.First == line.End) continue;
            float start = layout.Letters[line.First].Place.X;
            (low.X, high.X) = (Math.Min(low.X, start), Math.Max(high.X, start + line.Width));
        }
        Painter.Draw(brush, new(Corner + low - plateEdge, Corner + high + plateEdge), Plate);
    }

    static void DrawGlyphs(in Brush pixels, IReadOnlyList<ShownGlyph> glyphs, Color text)
    {
        for (int i = 0; i < glyphs.Count; i++)
        {
            ShownGlyph glyph = glyphs[i];
            Color color = pixels.IsOneColor ? text : glyph.In(text);
            GlyphPicture drawn = glyph.Drawn;
            Painter.Draw(pixels, drawn.Texture, glyph.Area, drawn.LowerLeft, drawn.UpperRight, color);
        }
    }
}
