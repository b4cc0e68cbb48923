using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>A glyph in pixels from the upper left corner of its text. Without a colour it takes that of the text.</summary>
readonly record struct ShownGlyph(GlyphPicture Picture, Vector2 Place, Color? Color, float Alpha)
{
    /// <summary>A small picture among the letters.</summary>
    public Sprite? Sprite { get; init; }

    public Bounds Area => new(Picture.Area.Min + Place, Picture.Area.Max + Place);

    /// <summary>What is drawn in this frame: sprites may lie elsewhere in the next one.</summary>
    public GlyphPicture Drawn
    {
        get
        {
            if (Sprite == null) return Picture;
            ref readonly PagePlace place = ref SpritePages.Find(Sprite);
            return Picture with { Texture = place.Texture, LowerLeft = new(place.Min.X, place.Max.Y), UpperRight = new(place.Max.X, place.Min.Y) };
        }
    }

    public Color In(Color text)
    {
        Color color = Color ?? text;
        return color with { A = color.A * Alpha * (Color == null ? 1 : text.A) };
    }
}

/// <summary>
/// A text, where its letters stand, and their pictures. Both are worked out when they are needed after a change and then
/// kept.
/// </summary>
sealed class ShownText
{
    static readonly TextLayout measuring = new();

    readonly TextLayout layout = new();
    readonly List<ShownGlyph> glyphs = [], shadows = [];
    Vector2 laidIn;
    float shownScale;
    int shownGeneration, translationGeneration;
    bool isLaid;
    string? translated;
    (float Width, Vector2 Size)? measured;

    public string Text = "";

    /// <summary>The same in every language.</summary>
    public bool IsVerbatim;
    public TextStyle Style = new(null!, 24);

    /// <summary>Above 0 the text takes the largest size from this up to its own at which it fits.</summary>
    public float LeastSize;

    public Font Font => Style.Font ??= Font.Default;

    /// <summary>The text or something in its style is new.</summary>
    public void Change() => (isLaid, measured, translated) = (false, null, null);

    /// <summary>What the player reads.</summary>
    string Translated => translated ??= IsVerbatim ? Text : Translation.Current?.Invoke(Text) ?? Text;

    void FollowLanguage()
    {
        if (translationGeneration == Translation.Generation) return;
        translationGeneration = Translation.Generation;
        Change();
    }

    /// <summary>What the letters take up on lines no longer than the width.</summary>
    public Vector2 Measure(float width)
    {
        FollowLanguage();
        if (measured is { } known && known.Width == width) return known.Size;
        measuring.Lay(Translated, Style with { Font = Font, Horizontal = HorizontalAlignment.Left, Overflow = TextOverflow.Show }, new(width, 0));
        measured = (width, measuring.Size);
        return measuring.Size;
    }

    public TextLayout LayIn(Vector2 space)
    {
        FollowLanguage();
        if (isLaid && space == laidIn) return layout;
        (isLaid, laidIn, shownScale) = (true, space, 0);
        _ = Font;
        float size = LeastSize > 0 ? layout.FindSize(Translated, Style, LeastSize, Style.Size, space) : Style.Size;
        layout.Lay(Translated, Style with { Size = size }, space);
        return layout;
    }

    /// <summary>The letters as they were laid last, for a number of pixels in a unit.</summary>
    public IReadOnlyList<ShownGlyph> Glyphs(float scale)
    {
        if (scale != shownScale || GlyphPictures.Generation != shownGeneration) FindPictures(scale);
        return glyphs;
    }

    /// <summary>Soft copies of the letters, to be drawn below them.</summary>
    public IReadOnlyList<ShownGlyph> Shadows => shadows;

    /// <summary>Dark text stands on a light ground, where a shadow would smear it.</summary>
    public static Color ShadowColor(Color text, float opacity) =>
        new(0.043f, 0.055f, 0.078f, opacity * text.A * Math.Max(text.R, Math.Max(text.G, text.B)));

    void FindPictures(float scale)
    {
        (shownScale, shownGeneration) = (scale, GlyphPictures.Generation);
        glyphs.Clear();
        shadows.Clear();
        ReadOnlySpan<Letter> letters = layout.Letters;
        for (int i = 0; i < letters.Length; i++)
        {
            ref readonly Letter letter = ref letters[i];
            LetterStyle look = letter.Style;
            float size = look.Size * scale;
            Vector2 place = new(MathF.Round(letter.Place.X * scale), MathF.Round(letter.Place.Y * scale));
            // The space at which a line was broken hangs over its end.
            bool goesOn = i + 1 < letters.Length && letters[i + 1].Place.X > letter.Place.X;
            if (look.IsUnderlined && (goesOn || !letter.IsSpace)) glyphs.Add(Underline(letter, scale));
            if (letter.IsSpace) continue;
            if (letter.Picture is { } sprite)
            {
                Bounds area = new(new(0, -TextLayout.PictureDrop * size), new(TextLayout.PictureSize * size, (TextLayout.PictureSize - TextLayout.PictureDrop) * size));
                glyphs.Add(new(new(0, default, default, area), place, Color.White, look.Alpha) { Sprite = sprite });
                continue;
            }
            if (GlyphPictures.Find(letter.Cut, letter.Glyph, size, look.IsItalic) is { } picture)
                glyphs.Add(new(picture, place, look.Color, look.Alpha));
            int softness = Math.Clamp((int)MathF.Round(size * 0.07f), 1, 6);
            if (GlyphPictures.Find(letter.Cut, letter.Glyph, size, look.IsItalic, softness) is { } shadow)
                shadows.Add(new(shadow, place - new Vector2(0, MathF.Round(size * 0.05f)), null, look.Alpha));
        }
    }

    static ShownGlyph Underline(in Letter letter, float scale)
    {
        float size = letter.Style.Size * scale, thickness = Math.Max(1, MathF.Round(size / 16));
        float left = MathF.Round(letter.Place.X * scale), right = MathF.Round((letter.Place.X + letter.Advance) * scale);
        float top = MathF.Round(letter.Place.Y * scale - size * 0.1f);
        GlyphPicture line = new(GlyphPictures.FirstPage, GlyphPictures.White, GlyphPictures.White, new(new(left, top - thickness), new(right, top)));
        return new(line, Vector2.Zero, letter.Style.Color, letter.Style.Alpha);
    }
}
