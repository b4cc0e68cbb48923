/*
 * Holds a colour as four floats and makes new ones by tinting, blending, hue or text. Nothing is
 * clamped on construction, so products may pass 1 and keep light brighter than white. Text goes
 * through one parser: names are turned into their "#" form and parsed again, so digits are decoded
 * in a single place.
 */
using System.Globalization;

namespace Vornak.Engine.Graphics;

/// <summary>Red, green, blue and opacity, 0 to 1; light may go beyond.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    const int LongestName = 16;

    public static readonly Color White = new(1, 1, 1), Black = new(0, 0, 0), Clear = new(0, 0, 0, 0);

    public Color WithAlpha(float alpha) => new(R, G, B, alpha);

    public static Color operator *(Color c, Color d) => new(c.R * d.R, c.G * d.G, c.B * d.B, c.A * d.A);
    /// <summary>
    /// Opacity stays as it is, unlike in the product of two colours, so dimming does not make a
    /// thing transparent.
    /// </summary>
    public static Color operator *(Color c, float factor) => new(c.R * factor, c.G * factor, c.B * factor, c.A);

    public static Color Lerp(Color a, Color b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        return new(a.R + (b.R - a.R) * t, a.G + (b.G - a.G) * t, a.B + (b.B - a.B) * t, a.A + (b.A - a.A) * t);
    }

    public static Color FromHsv(float hue, float saturation, float value, float alpha = 1)
    {
        // Hue is a turn from 0 to 1 and wraps, so 1.25 and -0.75 both give 0.25.
        float h = (hue - MathF.Floor(hue)) * 6;
        float Channel(float n)
        {
            // Each channel is the same wave, shifted by n. For hue 1/3, h is 2 and k is 1, 5 and 3
            // for red, green and blue; at full saturation this gives 0, value, 0.
            float k = (n + h) % 6;
            return value - value * saturation * Math.Clamp(Math.Min(k, 4 - k), 0, 1);
        }
        return new(Channel(5), Channel(3), Channel(1), alpha);
    }

    /// <summary>"#" with 3, 4, 6 or 8 hexadecimal digits, or a name such as "red", whatever its letter case.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        color = White;
        if (text.Length > 0 && text[0] == '#')
        {
            ReadOnlySpan<char> digits = text[1..];
            if (digits.Length is not (3 or 4 or 6 or 8)) return false;
            if (!uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint value)) return false;
            bool isShort = digits.Length < 6;
            // Without opacity digits the colour is opaque. "#F80" becomes F80F, so that Part(3) is
            // red and Part(0) opacity in all four forms.
            if (digits.Length is 3 or 6) value = isShort ? value << 4 | 0xF : value << 8 | 0xFF;
            float Part(int place) => isShort ? (value >> place * 4 & 0xF) / 15f : (value >> place * 8 & 0xFF) / 255f;
            color = new(Part(3), Part(2), Part(1), Part(0));
            return true;
        }
        Span<char> name = stackalloc char[LongestName];
        // ToLowerInvariant gives -1 for text longer than the buffer; that becomes an empty name,
        // which matches nothing. Color is then still White, as after each failure.
        string? known = name[..Math.Max(0, text.ToLowerInvariant(name))] switch
        {
            "red" => "#FF0000",
            "orange" => "#FFA500",
            "yellow" => "#FFFF00",
            // A darker one cannot be read on the ground of menus.
            "green" => "#6FE3A0",
            "teal" => "#008080",
            "cyan" or "aqua" => "#00FFFF",
            "blue" => "#0000FF",
            "purple" => "#800080",
            "magenta" or "fuchsia" => "#FF00FF",
            "white" => "#FFFFFF",
            "grey" or "gray" => "#808080",
            "silver" => "#C0C0C0",
            "black" => "#000000",
            "brown" => "#A52A2A",
            "maroon" => "#800000",
            "olive" => "#808000",
            "lime" => "#00FF00",
            "navy" => "#000080",
            _ => null,
        };
        return known != null && TryParse(known, out color);
    }
}
