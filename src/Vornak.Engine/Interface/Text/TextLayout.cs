using System.Numerics;
using System.Text;
using Vornak.Engine.Graphics;

namespace Vornak.Engine.Interface;

/// <summary>A character of a text with its glyph and place.</summary>
struct Letter
{
    public int Character;

    /// <summary>Where the character stands in the text.</summary>
    public int Source;
    public FontFile Cut;
    public int Glyph;
    public LetterStyle Style;

    /// <summary>Shown instead of the glyph.</summary>
    public Sprite? Picture;
    public float Advance;

    /// <summary>From the beginning of its room to the pen: letters of a table stand in the middle of their cells.</summary>
    public float Inset;

    /// <summary>The pen on the baseline, from the upper left corner of the text, y upwards.</summary>
    public Vector2 Place;

    public readonly bool IsSpace => Character is ' ' or '\n' or '\t' or '\r';
}

/// <summary>Letters from First up to, but not including, End.</summary>
record struct TextLine(int First, int End, float Width, float Height, float Baseline);

/// <summary>
/// Puts the letters of a text in their places: tags and characters become letters with glyphs, letters become lines, and
/// lines are aligned in the given space. Needs no window. Coordinates count from the upper left corner, y upwards.
/// </summary>
sealed class TextLayout
{
    /// <summary>From one baseline to the next, as a share of the size.</summary>
    public const float LineHeight = 1.2f;

    /// <summary>Height and width of a picture among letters, and how much of it lies below the line, as shares of the size.</summary>
    public const float PictureSize = 1.25f, PictureDrop = 0.25f;

    readonly List<Letter> letters = [];
    readonly List<TextLine> lines = [];
    readonly TextTags tags = new();
    Vector2 space;

    public ReadOnlySpan<Letter> Letters => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(letters);
    public IReadOnlyList<TextLine> Lines => lines;

    /// <summary>What the text takes up, without the space around it.</summary>
    public Vector2 Size { get; private set; }

    public void Lay(string text, in TextStyle style, Vector2 space)
    {
        this.space = space;
        Read(text, style);
        BreakIntoLines(style, space.X);
        if (style.Overflow != TextOverflow.Show) CutTo(space, style);
        Measure(style);
        Align(style, space);
    }

    /// <summary>The largest size between the bounds at which the text fits into the space.</summary>
    public float FindSize(string text, TextStyle style, float least, float most, Vector2 space)
    {
        style.Overflow = TextOverflow.Show;
        float closeEnough = most / 100;
        style.Size = most;
        Lay(text, style, space);
        if (Fits(space)) return most;
        while (most - least > closeEnough)
        {
            style.Size = (least + most) / 2;
            Lay(text, style, space);
            if (Fits(space)) least = style.Size;
            else most = style.Size;
        }
        return least;
    }

    bool Fits(Vector2 space) => Size.X <= space.X + 0.01f && Size.Y <= space.Y + 0.01f;

    // ---- Characters to letters ----

    void Read(string text, in TextStyle style)
    {
        letters.Clear();
        tags.Begin(new(style.Size, style.IsBold));
        for (int i = 0; i < text.Length;)
        {
            int length = 1;
            if (style.HasTags && text[i] is '<' or '&' && tags.Read(text.AsSpan(i), out char letter) is var tag and > 0)
            {
                if (letter != '\0') Add(letter, i, style);
                i += tag;
                continue;
            }
            if (!Rune.TryGetRuneAt(text, i, out Rune rune)) rune = Rune.ReplacementChar;
            else length = rune.Utf16SequenceLength;
            Add((style.IsUpperCase ? Rune.ToUpperInvariant(rune) : rune).Value, i, style);
            i += length;
        }
    }

    void Add(int character, int source, in TextStyle style)
    {
        LetterStyle look = tags.Style;
        Letter letter = new() { Character = character, Source = source, Style = look };
        (letter.Cut, letter.Glyph) = style.Font.Find(character is '\n' or '\t' or '\r' or TextTags.PictureLetter ? ' ' : character, look.IsBold);
        if (character == TextTags.PictureLetter) letter.Picture = tags.Picture;
        if (letter.Picture != null) letter.Advance = PictureSize * look.Size;
        else if (character is '\n' or '\r') letter.Advance = 0;
        else if (look.FixedWidth > 0)
        {
            letter.Advance = look.FixedWidth * look.Size;
            letter.Inset = (letter.Advance - letter.Cut.AdvanceOf(letter.Glyph) * look.Size) / 2;
        }
        else
        {
            letter.Advance = (letter.Cut.AdvanceOf(letter.Glyph) + style.Spacing) * look.Size;
            if (letters.Count > 0 && letters[^1] is var before && before.Cut == letter.Cut && before.Style.Size == look.Size)
            {
                before.Advance += letter.Cut.KerningOf(before.Glyph, letter.Glyph) * look.Size;
                letters[^1] = before;
            }
        }
        letters.Add(letter);
    }

    // ---- Letters to lines ----

    void BreakIntoLines(in TextStyle style, float width)
    {
        lines.Clear();
        int first = 0, breakAt = 0;
        float x = 0;
        for (int i = 0; i < letters.Count; i++)
        {
            Letter letter = letters[i];
            if (letter.Character == '\n')
            {
                EndLine(i + 1);
                continue;
            }
            // Rounding must not break a line whose text measured exactly this width.
            if (style.Wraps && !letter.IsSpace && x + letter.Advance > width + 0.01f && i > first)
            {
                i = breakAt > first ? breakAt : i;
                EndLine(i);
                i--;
                continue;
            }
            x += letter.Advance;
            if (letter.IsSpace || letter.Character == '-') breakAt = i + 1;
        }
        EndLine(letters.Count);

        void EndLine(int end)
        {
            lines.Add(new(first, end, 0, 0, 0));
            first = breakAt = end;
            x = 0;
        }
    }

    /// <summary>Drops what does not fit: whole lines, and with an ellipsis also the end of the last one that stays.</summary>
    void CutTo(Vector2 space, in TextStyle style)
    {
        float lineHeight = style.Size * LineHeight;
        int most = Math.Max(1, (int)((space.Y + lineHeight - style.Size + 0.01f) / lineHeight));
        bool isCut = lines.Count > most;
        if (isCut)
        {
            letters.RemoveRange(lines[most].First, letters.Count - lines[most].First);
            lines.RemoveRange(most, lines.Count - most);
        }
        if (style.Overflow != TextOverflow.Ellipsis) return;
        TextLine last = lines[^1];
        if (!isCut && WidthOf(last) <= space.X + 0.01f) return;

        (FontFile cut, int glyph) = style.Font.Find('…', style.IsBold);
        float dots = cut.AdvanceOf(glyph) * style.Size;
        int end = last.End;
        while (end > last.First && (letters[end - 1].IsSpace || WidthOf(last with { End = end }) + dots > space.X)) end--;
        letters.RemoveRange(end, letters.Count - end);
        letters.Add(new()
        {
            Character = '…',
            Source = end > 0 ? letters[end - 1].Source : 0,
            Cut = cut,
            Glyph = glyph,
            Advance = dots,
            Style = end > 0 ? letters[end - 1].Style : new(style.Size, style.IsBold),
        });
        lines[^1] = last with { End = end + 1 };
    }

    /// <summary>Without the spaces at its end.</summary>
    float WidthOf(TextLine line)
    {
        float width = 0, withSpaces = 0;
        for (int i = line.First; i < line.End; i++)
        {
            withSpaces += letters[i].Advance;
            if (!letters[i].IsSpace) width = withSpaces;
        }
        return width;
    }

    // ---- Lines to places ----

    void Measure(in TextStyle style)
    {
        float widest = 0, baseline = 0;
        for (int i = 0; i < lines.Count; i++)
        {
            TextLine line = lines[i];
            line.Width = WidthOf(line);
            line.Height = line.First < line.End ? 0 : style.Size;
            for (int l = line.First; l < line.End; l++) line.Height = Math.Max(line.Height, letters[l].Style.Size);
            baseline -= i == 0 ? style.Font.regular.Ascent * line.Height : line.Height * LineHeight;
            line.Baseline = baseline;
            lines[i] = line;
            widest = Math.Max(widest, line.Width);
        }
        Size = new(widest, -baseline + style.Font.regular.Descent * lines[^1].Height);
    }

    void Align(in TextStyle style, Vector2 space)
    {
        float top = style.Vertical switch
        {
            VerticalAlignment.Top => 0,
            VerticalAlignment.Bottom => Size.Y - space.Y,
            // Capitals look centred when they are, not when their line is.
            _ => (-space.Y - lines[^1].Baseline - lines[0].Baseline - style.Font.regular.CapitalHeight * lines[0].Height) / 2,
        };
        for (int i = 0; i < lines.Count; i++)
        {
            TextLine line = lines[i] with { Baseline = lines[i].Baseline + top };
            lines[i] = line;
            float x = (int)style.Horizontal / 2f * (space.X - line.Width);
            for (int l = line.First; l < line.End; l++)
            {
                Letter letter = letters[l];
                letter.Place = new(x + letter.Inset, line.Baseline + letter.Style.Rise * letter.Style.Size);
                letters[l] = letter;
                x += letter.Advance;
            }
        }
    }

    // ---- Places in the text ----

    /// <summary>The id of the link at a point, and all that can be read of it. Both empty for none.</summary>
    public (string Id, string Text) LinkAt(Vector2 point)
    {
        foreach (TextLine line in lines)
        {
            if (point.Y > line.Baseline + line.Height || point.Y < line.Baseline - line.Height * (LineHeight - 1)) continue;
            for (int i = line.First; i < line.End; i++)
            {
                Letter letter = letters[i];
                if (letter.Style.Link == null || point.X < letter.Place.X || point.X > letter.Place.X + letter.Advance) continue;
                int first = i, end = i + 1;
                while (first > 0 && letters[first - 1].Style.Link == letter.Style.Link) first--;
                while (end < letters.Count && letters[end].Style.Link == letter.Style.Link) end++;
                return (letter.Style.Link, string.Concat(letters[first..end].Select(static l => new Rune(l.Character))));
            }
        }
        return ("", "");
    }

    /// <summary>The baseline and the text size where a caret before the character stands.</summary>
    public (Vector2 Place, float Size) CaretAt(int source, in TextStyle style)
    {
        for (int i = 0; i < letters.Count; i++)
            if (letters[i].Source >= source) return (letters[i].Place, letters[i].Style.Size);
        TextLine last = lines[^1];
        if (last.First < last.End) return (letters[^1].Place + new Vector2(letters[^1].Advance, 0), letters[^1].Style.Size);
        return (new((int)style.Horizontal / 2f * space.X, last.Baseline), style.Size);
    }

    /// <summary>The character before which a caret is nearest to the point.</summary>
    public int CharacterAt(Vector2 point)
    {
        TextLine line = lines[0];
        foreach (TextLine other in lines)
            if (point.Y < other.Baseline + other.Height) line = other;
        for (int i = line.First; i < line.End; i++)
            if (letters[i].Character == '\n' || point.X < letters[i].Place.X + letters[i].Advance / 2) return letters[i].Source;
        // Behind the last character of the line, which in an earlier line is the space where it was broken.
        if (line.End == letters.Count) return letters.Count > 0 ? letters[^1].Source + (letters[^1].Character > 0xFFFF ? 2 : 1) : 0;
        return letters[line.End - 1].Source;
    }
}
