using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>A glyph on a page, between two places of the texture. Its area counts from the pen, in pixels.</summary>
readonly record struct GlyphPicture(uint Texture, Vector2 LowerLeft, Vector2 UpperRight, Bounds Area);

/// <summary>
/// Pictures of glyphs, each made when it is first shown, at the size in which it is shown, so that text is sharp in any
/// window. They lie on pages that grow in number; when there are too many, all are made anew.
/// </summary>
static class GlyphPictures
{
    const int PageSize = 1024, MostPages = 8, WhiteSize = 4;

    /// <summary>Larger letters are made in steps and scaled: they change their size mostly while they move.</summary>
    const float LargestExactSize = 48, Step = 12, Largest = 480;

    record struct Key(FontFile Cut, int Glyph, float Size, bool IsItalic, int Softness);

    static readonly Dictionary<Key, GlyphPicture> pictures = [];
    static readonly List<uint> pages = [];
    static readonly GlyphShape shape = new();
    static int shelfX, shelfY, shelfHeight;
    static float[] blurred = [];
    static byte[] pixels = [];

    public static uint FirstPage
    {
        get
        {
            if (pages.Count == 0) AddPage();
            return pages[0];
        }
    }

    /// <summary>A place on the first page where it is all white.</summary>
    public static Vector2 White => new(WhiteSize / 2f / PageSize);

    /// <summary>Goes up when pictures found earlier are gone.</summary>
    public static int Generation { get; private set; }

    /// <summary>The window closes, and all textures with it.</summary>
    public static void ForgetDevice()
    {
        pages.Clear();
        pictures.Clear();
        Generation++;
    }

    /// <summary>Between frames: makes room when the pages are full.</summary>
    public static void Tidy()
    {
        if (pages.Count <= MostPages) return;
        foreach (uint page in pages) Rlgl.UnloadTexture(page);
        pages.Clear();
        pictures.Clear();
        Generation++;
    }

    /// <summary>Softness is the reach of a blur in pixels, for shadows. Null for a glyph without ink.</summary>
    public static GlyphPicture? Find(FontFile cut, int glyph, float size, bool isItalic, int softness = 0)
    {
        float made = size <= LargestExactSize ? MathF.Round(size * 4) / 4 : Math.Min(Largest, MathF.Round(size / Step) * Step);
        Key key = new(cut, glyph, made, isItalic, softness);
        if (!pictures.TryGetValue(key, out GlyphPicture picture)) pictures[key] = picture = Make(key);
        if (picture.Texture == 0) return null;
        if (size <= LargestExactSize) return picture;
        float scale = size / made;
        return picture with { Area = new(picture.Area.Min * scale, picture.Area.Max * scale) };
    }

    static GlyphPicture Make(in Key key)
    {
        shape.Clear();
        key.Cut.AddShape(key.Glyph, shape);
        if (key.IsItalic) shape.Slant(0.2f);
        Bounds ink = shape.Bounds();
        if (ink.Size == Vector2.Zero) return default;

        // A capital fills whole rows of pixels: its lower and upper edge are sharp.
        float capital = key.Cut.CapitalHeight * key.Size;
        Vector2 scale = new(key.Size, key.Size * Math.Max(1, MathF.Round(capital)) / capital);
        int air = 1 + key.Softness * 2;
        int left = (int)MathF.Floor(ink.Min.X * scale.X) - air, right = (int)MathF.Ceiling(ink.Max.X * scale.X) + air;
        int bottom = (int)MathF.Floor(ink.Min.Y * scale.Y) - air, top = (int)MathF.Ceiling(ink.Max.Y * scale.Y) + air;
        int width = right - left, height = top - bottom;
        Span<float> covered = shape.Cover(width, height, new(-left, top), scale);
        if (key.Softness > 0) Blur(covered, width, height, key.Softness);
        (uint page, int x, int y) = Place(covered, width, height);
        return new(page, new Vector2(x, y + height) / PageSize, new Vector2(x + width, y) / PageSize, new(new(left, bottom), new(right, top)));
    }

    /// <summary>Twice the mean over a square, which looks like a soft brush.</summary>
    static void Blur(Span<float> covered, int width, int height, int reach)
    {
        if (blurred.Length < covered.Length) blurred = new float[covered.Length];
        for (int pass = 0; pass < 2; pass++)
        {
            BlurLines(covered, blurred, width, height, 1, width, reach);
            BlurLines(blurred, covered, height, width, width, 1, reach);
        }
    }

    static void BlurLines(ReadOnlySpan<float> from, Span<float> to, int length, int lines, int next, int nextLine, int reach)
    {
        for (int line = 0; line < lines; line++)
        {
            int start = line * nextLine;
            float sum = 0;
            for (int i = 0; i < Math.Min(reach, length); i++) sum += from[start + i * next];
            for (int i = 0; i < length; i++)
            {
                if (i + reach < length) sum += from[start + (i + reach) * next];
                if (i - reach - 1 >= 0) sum -= from[start + (i - reach - 1) * next];
                to[start + i * next] = sum / (2 * reach + 1);
            }
        }
    }

    /// <summary>Glyphs stand side by side on shelves, a shelf as high as its highest.</summary>
    static unsafe (uint, int, int) Place(ReadOnlySpan<float> covered, int width, int height)
    {
        if (shelfX + width > PageSize) (shelfX, shelfY, shelfHeight) = (0, shelfY + shelfHeight, 0);
        if (pages.Count == 0 || shelfY + height > PageSize) AddPage();
        (int x, int y) = (shelfX, shelfY);
        shelfX += width;
        shelfHeight = Math.Max(shelfHeight, height);

        // White, with the opacity multiplied in already.
        if (pixels.Length < covered.Length * 2) pixels = new byte[covered.Length * 2];
        for (int i = 0; i < covered.Length; i++) pixels[2 * i] = pixels[2 * i + 1] = (byte)(covered[i] * 255 + 0.5f);
        fixed (byte* data = pixels) Rlgl.UpdateTexture(pages[^1], x, y, width, height, PixelFormat.UncompressedGrayAlpha, data);
        return (pages[^1], x, y);
    }

    /// <summary>An empty page, but for the white corner.</summary>
    static unsafe void AddPage()
    {
        byte[] pixels = new byte[PageSize * PageSize * 2];
        for (int row = 0; row < WhiteSize; row++) pixels.AsSpan(row * PageSize * 2, WhiteSize * 2).Fill(255);
        uint page;
        fixed (byte* data = pixels) page = Rlgl.LoadTexture(data, PageSize, PageSize, PixelFormat.UncompressedGrayAlpha, 1);
        Rlgl.TextureParameters(page, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(page, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        pages.Add(page);
        (shelfX, shelfY, shelfHeight) = (WhiteSize, 0, WhiteSize);
    }
}
