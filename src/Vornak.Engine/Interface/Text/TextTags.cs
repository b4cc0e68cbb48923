using System.Globalization;
using Vornak.Engine.Graphics;

namespace Vornak.Engine.Interface;

/// <summary>
/// Follows the tags of a text, such as &lt;color=red&gt; and &lt;/color&gt;. A tag holds until it is closed or the text
/// ends. What is no known tag stays in the text. "&amp;lt;" and its like stand for characters that would begin a tag.
/// </summary>
sealed class TextTags
{
    /// <summary>The character of a picture.</summary>
    public const char PictureLetter = '\uFFFC';

    const string PictureTag = "sprite name=";

    static readonly (string Name, char Character)[] named = [("&lt;", '<'), ("&gt;", '>'), ("&amp;", '&')];

    readonly List<(string Name, string Value)> open = [];
    LetterStyle plain;
    float alpha;

    public LetterStyle Style { get; private set; }

    /// <summary>What the last tag stands for, if that is a picture.</summary>
    public Sprite? Picture { get; private set; }

    public void Begin(LetterStyle plain)
    {
        open.Clear();
        alpha = 1;
        Style = this.plain = plain;
    }

    /// <summary>
    /// The length of the tag that the text begins with, or 0. <paramref name="letter"/> is what the tag itself stands
    /// for, such as a line break or a bracket, or 0.
    /// </summary>
    public int Read(ReadOnlySpan<char> text, out char letter)
    {
        foreach ((string name, char character) in named)
        {
            letter = character;
            if (text.StartsWith(name, StringComparison.Ordinal)) return name.Length;
        }
        letter = '\0';
        Picture = null;
        int end = text.IndexOf('>');
        if (text[0] != '<' || end < 2) return 0;
        ReadOnlySpan<char> tag = text[1..end];
        if (tag is "br") letter = '\n';
        else if (tag is "space") letter = ' ';
        else if (tag.StartsWith(PictureTag) && FindPicture(tag[PictureTag.Length..])) letter = PictureLetter;
        else if (tag is not "page" && !(tag[0] == '/' ? Close(tag[1..]) : Open(tag))) return 0;
        return end + 1;
    }

    bool FindPicture(ReadOnlySpan<char> name) => (Picture = TextPictures.Find(name.Trim('"').ToString())) != null;

    bool Open(ReadOnlySpan<char> tag)
    {
        int equals = tag.IndexOf('=');
        string name = (equals < 0 ? tag : tag[..equals]).ToString();
        string value = equals < 0 ? "" : tag[(equals + 1)..].Trim('"').ToString();
        LetterStyle style = Style;
        if (!Apply(ref style, name, value)) return false;
        // An opacity is not closed but replaced by the next one.
        if (name != "alpha") open.Add((name, value));
        Style = style;
        return true;
    }

    bool Close(ReadOnlySpan<char> tag)
    {
        string name = tag.ToString();
        int last = open.FindLastIndex(t => t.Name == name);
        if (last < 0) return name is "color" or "b" or "i" or "u" or "size" or "link" or "mspace" or "voffset";
        open.RemoveAt(last);
        LetterStyle style = plain with { Alpha = alpha };
        foreach ((string opened, string value) in open) Apply(ref style, opened, value);
        Style = style;
        return true;
    }

    bool Apply(ref LetterStyle style, string name, string value)
    {
        switch (name)
        {
            case "b": style.IsBold = true; return value.Length == 0;
            case "i": style.IsItalic = true; return value.Length == 0;
            case "u": style.IsUnderlined = true; return value.Length == 0;
            case "link": style.Link = value; return true;
            case "color":
                if (!Color.TryParse(value, out Color color)) return false;
                style.Color = color;
                return true;
            case "alpha":
                if (!value.StartsWith('#') || !byte.TryParse(value.AsSpan(1), NumberStyles.HexNumber, CultureInfo.InvariantCulture, out byte opacity)) return false;
                style.Alpha = alpha = opacity / 255f;
                return true;
            case "size":
                if (!TryRead(value, plain.Size, out float size) || size <= 0) return false;
                style.Size = size;
                return true;
            case "mspace":
                if (!TryRead(value, 1, out style.FixedWidth)) return false;
                return true;
            case "voffset":
                if (!TryRead(value, 1, out style.Rise)) return false;
                return true;
            default:
                return false;
        }
    }

    /// <summary>A number, or a part of the whole as in "80%" and "0.7em".</summary>
    static bool TryRead(string value, float whole, out float number)
    {
        float unit = 1;
        if (value.EndsWith('%')) (value, unit) = (value[..^1], whole / 100);
        else if (value.EndsWith("em", StringComparison.Ordinal)) (value, unit) = (value[..^2], whole);
        bool isNumber = float.TryParse(value, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && float.IsFinite(number);
        number *= unit;
        return isNumber;
    }
}
