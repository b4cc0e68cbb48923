using System.Globalization;
using Vornak.Engine.Graphics;

namespace Vornak.Online;

// Pictures have names that two games agree upon only when they show the same.
public static partial class NetworkAvatarUtilities
{
    static readonly Dictionary<Sprite, string> spriteIdCache = [];

    /// <summary>Four lines: name, picture file, the part of it that is shown, and its size with the fingerprint of its drawing.</summary>
    public static string SpriteId(Sprite? sprite)
    {
        if (sprite == null) return "";
        if (spriteIdCache.TryGetValue(sprite, out string? known)) return known;
        (float width, float height) = (sprite.PixelSize.X, sprite.PixelSize.Y);
        return spriteIdCache[sprite] = string.Create(CultureInfo.InvariantCulture,
            $"{sprite.Name}\n{sprite.Name}\n0,0,{width},{height}\n{width}x{height}:{sprite.Fingerprint.ToUpperInvariant()}");
    }

    /// <summary>Null for a picture that is another one here.</summary>
    public static Sprite? FindSprite(string id) =>
        Resources.Load<Sprite>(id.Split('\n')[0]) is { } sprite && SpriteId(sprite) == id ? sprite : null;
}
