using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>The caret stands before a character; the selection goes from one character up to, but not including, another.</summary>
readonly record struct TextMarks(int Caret, int From, int To, Color CaretColor, Color SelectionColor);

/// <summary>
/// A text in the box of its object. Its letters are placed when they are needed after a change, and drawn at whole pixels.
/// </summary>
public abstract class TextGraphic : Graphic
{
    /// <summary>A glyph on the screen, in pixels from the upper left corner of the text.</summary>
    readonly record struct ShownGlyph(GlyphPicture Picture, Vector2 Place, Color? Color, float Alpha);

    static readonly TextLayout measuring = new();

    readonly TextLayout layout = new();
    readonly List<ShownGlyph> glyphs = [], shadows = [];
    string text = "";
    TextStyle style = new(null!, 24);
    Vector2 laidIn;
    float shownScale;
    int shownGeneration;
    bool isLaid;

    public string Text
    {
        get => text;
        set
        {
            if (value == text) return;
            text = value;
            isLaid = false;
            TextChanged();
        }
    }

    public Font Font { get => style.Font ??= Font.Default; set { style.Font = value; isLaid = false; } }

    /// <summary>Of the em, in canvas units.</summary>
    public float FontSize { get => style.Size; set { if (value == style.Size) return; style.Size = value; isLaid = false; } }

    /// <summary>Above 0 the text takes the largest size from this up to its own at which it fits.</summary>
    public float LeastFontSize { get; set { field = value; isLaid = false; } }
    public bool Bold { get => style.IsBold; set { style.IsBold = value; isLaid = false; } }
    public bool UpperCase { get => style.IsUpperCase; set { style.IsUpperCase = value; isLaid = false; } }

    /// <summary>Tags such as &lt;color=red&gt; change the look of what follows.</summary>
    public bool Tags { get => style.HasTags; set { style.HasTags = value; isLaid = false; } }
    public bool Wrap { get => style.Wraps; set { style.Wraps = value; isLaid = false; } }
    public HorizontalAlignment Horizontal { get => style.Horizontal; set { style.Horizontal = value; isLaid = false; } }
    public VerticalAlignment Vertical { get => style.Vertical; set { style.Vertical = value; isLaid = false; } }
    public TextOverflow Overflow { get => style.Overflow; set { style.Overflow = value; isLaid = false; } }

    /// <summary>Between letters, as a share of the size.</summary>
    public float Spacing { get => style.Spacing; set { style.Spacing = value; isLaid = false; } }

    /// <summary>Between the edges of the box and the text.</summary>
    public Edges Margins { get; set { field = value; isLaid = false; } }

    /// <summary>Opacity of the soft shadow that keeps the text readable on any ground.</summary>
    public float Shadow { get; set; } = 0.6f;

    /// <summary>What the text takes up on lines as long as they need to be.</summary>
    public Vector2 PreferredSize => Measure(float.PositiveInfinity);
    public float HeightAt(float width) => Measure(width).Y;

    private protected virtual void TextChanged() { }

    Vector2 Measure(float width)
    {
        Vector2 margins = new(Margins.Left + Margins.Right, Margins.Top + Margins.Bottom);
        _ = Font;
        measuring.Lay(text, style with { Horizontal = HorizontalAlignment.Left, Overflow = TextOverflow.Show }, new(width - margins.X, 0));
        return measuring.Size + margins;
    }

    /// <summary>The upper left corner of the text in the box's coordinates.</summary>
    Vector2 Corner => new(Box.Area.Min.X + Margins.Left, Box.Area.Max.Y - Margins.Top);

    internal TextLayout Layout
    {
        get
        {
            Vector2 space = Vector2.Max(Vector2.Zero, Box.Area.Size - new Vector2(Margins.Left + Margins.Right, Margins.Top + Margins.Bottom));
            if (isLaid && space == laidIn) return layout;
            (isLaid, laidIn, shownScale) = (true, space, 0);
            _ = Font;
            float size = LeastFontSize > 0 ? layout.FindSize(text, style, LeastFontSize, style.Size, space) : style.Size;
            layout.Lay(text, style with { Size = size }, space);
            return layout;
        }
    }

    // ---- Caret and selection ----

    /// <summary>What an input field shows in the text.</summary>
    internal TextMarks? Marks { get; set; }

    /// <summary>The place in the text nearest to a point of the screen.</summary>
    internal int CharacterAt(Vector2 screen) => CharacterNear(Transform.PointToLocal(screen));
    internal int CharacterNear(Vector2 point) => Layout.CharacterAt(point - Corner);

    /// <summary>Where a caret before the character stands, in the box's coordinates.</summary>
    internal Bounds PlaceOf(int character)
    {
        (Vector2 place, float size) = Layout.CaretAt(character, style);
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
        if (text.Length == 0) return;
        Matrix3x2 screen = brush.ToScreen;
        float scale = MathF.Sqrt(screen.M21 * screen.M21 + screen.M22 * screen.M22);
        if (scale < 0.001f) return;
        TextLayout layout = Layout;
        if (scale != shownScale || GlyphPictures.Generation != shownGeneration) Show(layout, scale);

        // Letters keep their distances while the text moves: only its corner is brought to a whole pixel.
        Vector2 corner = Vector2.Transform(Corner, screen);
        bool isUpright = screen.M12 == 0 && screen.M21 == 0;
        if (isUpright) corner = new(MathF.Round(corner.X), MathF.Round(corner.Y));
        Brush pixels = brush with
        {
            ToScreen = new(screen.M11 / scale, screen.M12 / scale, screen.M21 / scale, screen.M22 / scale, corner.X, corner.Y),
        };
        if (!brush.IsOneColor && Shadow > 0)
        {
            // Dark text stands on a light ground, where a shadow would smear it.
            float light = Math.Max(brush.Color.R, Math.Max(brush.Color.G, brush.Color.B));
            Color ink = new(0.043f, 0.055f, 0.078f, Shadow * brush.Color.A * light);
            foreach (ShownGlyph shadow in shadows) Draw(pixels, shadow, ink with { A = ink.A * shadow.Alpha });
        }
        foreach (ShownGlyph glyph in glyphs)
        {
            Color color = brush.IsOneColor || glyph.Color is not { } own ? brush.Color : own with { A = own.A * brush.Color.A };
            Draw(pixels, glyph, color with { A = color.A * glyph.Alpha });
        }
    }

    static void Draw(in Brush pixels, in ShownGlyph glyph, Color color)
    {
        GlyphPicture picture = glyph.Picture;
        Painter.Draw(pixels, picture.Texture, new(picture.Area.Min + glyph.Place, picture.Area.Max + glyph.Place), picture.LowerLeft, picture.UpperRight, color);
    }

    /// <summary>Finds the pictures of the letters for a number of pixels in a unit.</summary>
    void Show(TextLayout layout, float scale)
    {
        (shownScale, shownGeneration) = (scale, GlyphPictures.Generation);
        glyphs.Clear();
        shadows.Clear();
        foreach (ref readonly Letter letter in layout.Letters)
        {
            LetterStyle look = letter.Style;
            float size = look.Size * scale;
            Vector2 place = new(MathF.Round(letter.Place.X * scale), MathF.Round(letter.Place.Y * scale));
            if (look.IsUnderlined && letter.Character != '\n') Underline(letter, scale);
            if (letter.IsSpace) continue;
            if (GlyphPictures.Find(letter.Cut, letter.Glyph, size, look.IsItalic) is { } picture)
                glyphs.Add(new(picture, place, look.Color, look.Alpha));
            int softness = Math.Clamp((int)MathF.Round(size * 0.07f), 1, 6);
            if (GlyphPictures.Find(letter.Cut, letter.Glyph, size, look.IsItalic, softness) is { } shadow)
                shadows.Add(new(shadow, place - new Vector2(0, MathF.Round(size * 0.05f)), null, look.Alpha));
        }
    }

    void Underline(in Letter letter, float scale)
    {
        float size = letter.Style.Size * scale, thickness = Math.Max(1, MathF.Round(size / 16));
        float left = MathF.Round(letter.Place.X * scale), right = MathF.Round((letter.Place.X + letter.Advance) * scale);
        float top = MathF.Round(letter.Place.Y * scale - size * 0.1f);
        GlyphPicture line = new(Painter.White, new(0.5f), new(0.5f), new(new(left, top - thickness), new(right, top)));
        glyphs.Add(new(line, Vector2.Zero, letter.Style.Color, letter.Style.Alpha));
    }
}
