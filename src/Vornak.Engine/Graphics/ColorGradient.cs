/*
 * Looks up a blended colour in its own copy of the keys, which must come in ascending places;
 * without keys it is white.
 */
namespace Vornak.Engine.Graphics;

/// <summary>Colours at places from 0 to 1, blended between them and steady beyond.</summary>
public sealed class ColorGradient(params ReadOnlySpan<(float Place, Color Color)> keys)
{
    readonly (float Place, Color Color)[] keys = [.. keys];

    public Color At(float place)
    {
        if (keys.Length == 0) return Color.White;
        if (place <= keys[0].Place) return keys[0].Color;
        // Two keys at one place make a hard step, and the strict comparison keeps their zero
        // distance from being divided by.
        for (int i = 1; i < keys.Length; i++)
            if (place < keys[i].Place)
                return Color.Lerp(keys[i - 1].Color, keys[i].Color, (place - keys[i - 1].Place) / (keys[i].Place - keys[i - 1].Place));
        return keys[^1].Color;
    }
}
