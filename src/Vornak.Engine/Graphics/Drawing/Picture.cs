using System.Runtime.InteropServices;
using Raylib_cs;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>
/// The pixels of a sprite on their way from its file to the graphics device, with the opacity multiplied in. A large one
/// has its copies of half the size and so on behind it. Made on any thread.
/// </summary>
sealed unsafe class Picture : IDisposable
{
    /// <summary>Pictures of more pixels have a texture of their own.</summary>
    const int MostShared = 640 * 640;

    /// <summary>Limbs, weapons, blood, sparks and most things.</summary>
    const int MostSmall = 300 * 300;

    /// <summary>Large pictures are drawn in so many cells, without the empty ones.</summary>
    public const int Columns = 12, Rows = 8;

    readonly uint* data;
    readonly int copies = 1;

    /// <summary>A missing or damaged file shows as nothing.</summary>
    public Picture(Sprite sprite)
    {
        string file = Path.Combine(Resources.Folder, "sprites", sprite.Name + ".png");
        Image image = sprite.Made != null ? sprite.Made.ToImage() : File.Exists(file) ? Raylib.LoadImage(file) : default;
        if (image.Data == null)
        {
            Log.Warning($"{sprite.Name}.png cannot be read.");
            image = Raylib.GenImageColor((int)sprite.PixelSize.X, (int)sprite.PixelSize.Y, new(0, 0, 0, 0));
        }
        Raylib.ImageFormat(ref image, PixelFormat.UncompressedR8G8B8A8);
        (Width, Height) = (image.Width, image.Height);
        IsLarge = sprite.IsPassing || Width * Height > MostShared;
        int size = Width * Height;
        data = (uint*)NativeMemory.Alloc((nuint)(IsLarge ? size * 4 / 3 + 64 : size), sizeof(uint));
        new ReadOnlySpan<uint>(image.Data, size).CopyTo(Pixels);
        Raylib.UnloadImage(image);

        sprite.isOpaque = !Pixels.ContainsAnyInRange(0u, 0xFEFFFFFF);
        if (!sprite.isOpaque) MultiplyOpacity(Pixels);
        if (!IsLarge) return;
        if (!sprite.isOpaque) sprite.filledCells = FilledCells();
        copies = MakeCopies();
    }

    public int Width { get; }
    public int Height { get; }
    public bool IsSmall => Width * Height <= MostSmall;
    public bool IsLarge { get; }

    /// <summary>The highest line first.</summary>
    public Span<uint> Pixels => new(data, Width * Height);

    public void Dispose() => NativeMemory.Free(data);

    public uint ToTexture()
    {
        uint texture = Rlgl.LoadTexture(data, Width, Height, PixelFormat.UncompressedR8G8B8A8, copies);
        Smooth(texture);
        return texture;
    }

    public static void Smooth(uint texture)
    {
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR_MIP_NEAREST);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
    }

    /// <summary>Each copy behind the one of twice its size, down to a single pixel.</summary>
    int MakeCopies()
    {
        uint* from = data;
        int count = 1;
        for (int width = Width, height = Height; width > 1 || height > 1; count++)
        {
            uint* to = from + width * height;
            int halfWidth = Math.Max(1, width / 2), halfHeight = Math.Max(1, height / 2);
            // The last copies are one pixel thin: there the neighbour is the pixel itself.
            int right = width > 1 ? 1 : 0, below = height > 1 ? width : 0;
            for (int y = 0; y < halfHeight; y++)
                for (int x = 0; x < halfWidth; x++) to[y * halfWidth + x] = Mean(from + 2 * y * width + 2 * x, right, below);
            from = to;
            (width, height) = (halfWidth, halfHeight);
        }
        return count;
    }

    /// <summary>Two of the four parts of a pixel are added at once, each with room above it.</summary>
    static uint Mean(uint* p, int right, int below)
    {
        uint a = p[0], b = p[right], c = p[below], d = p[below + right];
        uint even = (a & 0xFF00FF) + (b & 0xFF00FF) + (c & 0xFF00FF) + (d & 0xFF00FF) + 0x20002;
        uint odd = (a >> 8 & 0xFF00FF) + (b >> 8 & 0xFF00FF) + (c >> 8 & 0xFF00FF) + (d >> 8 & 0xFF00FF) + 0x20002;
        return even >> 2 & 0xFF00FF | (odd >> 2 & 0xFF00FF) << 8;
    }

    static void MultiplyOpacity(Span<uint> pixels)
    {
        foreach (ref uint pixel in pixels)
        {
            uint a = pixel >> 24;
            if (a == 255) continue;
            uint redBlue = (pixel & 0xFF00FF) * a + 0x800080, green = (pixel >> 8 & 0xFF) * a + 0x80;
            redBlue = redBlue + (redBlue >> 8 & 0xFF00FF) >> 8 & 0xFF00FF;
            green = green + (green >> 8) >> 8;
            pixel = a << 24 | green << 8 | redBlue;
        }
    }

    bool[] FilledCells()
    {
        bool[] filled = new bool[Columns * Rows];
        for (int y = 0; y < Height; y++)
            for (int column = 0; column < Columns; column++)
            {
                ref bool cell = ref filled[y * Rows / Height * Columns + column];
                if (cell) continue;
                // One pixel more on both sides, since neighbours are blended.
                int from = Math.Max(0, column * Width / Columns - 1), to = Math.Min(Width, (column + 1) * Width / Columns + 1);
                cell = Pixels.Slice(y * Width + from, to - from).ContainsAnyExcept(0u);
            }
        return filled;
    }
}
