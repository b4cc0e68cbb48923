using Vornak.Engine.Graphics;

namespace Vornak.Engine.Interface;

public enum HorizontalAlignment { Left, Center, Right }

public enum VerticalAlignment { Top, Middle, Bottom }

/// <summary>What happens to a text that is larger than its rectangle.</summary>
public enum TextOverflow
{
    Show,

    /// <summary>Lines that do not fit are left out.</summary>
    Cut,

    /// <summary>The last line that fits ends in "…".</summary>
    Ellipsis,
}

/// <summary>Everything but the text itself that decides where its letters stand.</summary>
record struct TextStyle(Font font, float size)
{
    public Font Font = font;

    /// <summary>Of the em, in the units of the text's surroundings.</summary>
    public float Size = size;
    public bool IsBold, IsUpperCase, HasTags, Wraps;
    public HorizontalAlignment Horizontal;
    public VerticalAlignment Vertical;
    public TextOverflow Overflow;

    /// <summary>Added between letters, as a share of the size.</summary>
    public float Spacing;
}

/// <summary>How one letter looks, as the tags before it say.</summary>
record struct LetterStyle(float Size, bool IsBold)
{
    public bool IsItalic, IsUnderlined;

    /// <summary>Null takes the colour of the whole text.</summary>
    public Color? Color;
    public float Alpha = 1;

    /// <summary>Advance of every letter as a share of the size; 0 leaves it to the font.</summary>
    public float FixedWidth;

    /// <summary>Above the line, as a share of the size.</summary>
    public float Rise;
    public string? Link;
}
