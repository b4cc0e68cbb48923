using System.Numerics;
using Raylib_cs;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>A texture that many small pictures share. They stand on shelves of their height.</summary>
sealed unsafe class SpritePage(bool isForSmall)
{
    /// <summary>Pixels of a side. All small pictures of a place find room on one page, since crowds of them are seen at once, in any order.</summary>
    const int SizeForSmall = 4096, SizeForOthers = 2048;

    /// <summary>Pixels around each picture, so that its neighbours stay out when it is shown small.</summary>
    const int Air = 4;

    /// <summary>Pictures are shown from the next larger copy and never enlarged from a smaller one: their edges stay sharp.</summary>
    const int PreferLarger = -50;

    readonly uint texture = CreateTexture(SizeOf(isForSmall));
    readonly List<(int Top, int Height, int Used)> shelves = [];
    int bottom;
    bool hasChanged;

    public bool IsForSmall => isForSmall;
    int Size => SizeOf(isForSmall);
    static int SizeOf(bool isForSmall) => isForSmall ? SizeForSmall : SizeForOthers;
    static uint CreateTexture(int size) => Rlgl.LoadTexture(null, size, size, PixelFormat.UncompressedR8G8B8A8, 1);

    /// <summary>The air around it goes on with the picture's other side if it repeats, else with its edge.</summary>
    public bool TryPut(Picture picture, bool repeats, out PagePlace place)
    {
        place = default;
        int width = picture.Width, height = picture.Height, wide = width + 2 * Air, high = height + 2 * Air;
        if (!TryPlace(wide, high, out int x, out int y)) return false;
        uint[] pixels = new uint[wide * high];
        int Source(int at, int size) => repeats ? (at - Air + size * Air) % size : Math.Clamp(at - Air, 0, size - 1);
        for (int row = 0; row < high; row++)
        {
            ReadOnlySpan<uint> line = picture.Pixels.Slice(Source(row, height) * width, width);
            Span<uint> to = pixels.AsSpan(row * wide, wide);
            line.CopyTo(to[Air..]);
            for (int i = 0; i < Air; i++) (to[i], to[wide - 1 - i]) = (line[Source(i, width)], line[Source(wide - 1 - i, width)]);
        }
        fixed (uint* data = pixels) Rlgl.UpdateTexture(texture, x, y, wide, high, PixelFormat.UncompressedR8G8B8A8, data);
        hasChanged = true;
        Vector2 corner = new(x + Air, y + Air);
        place = new(texture, corner / Size, (corner + new Vector2(width, height)) / Size);
        return true;
    }

    bool TryPlace(int width, int height, out int x, out int y)
    {
        // Multiples of 4 keep neighbours apart in the smaller copies too.
        width = width + 3 & ~3;
        height = height + 3 & ~3;
        for (int i = 0; i < shelves.Count; i++)
        {
            (int top, int room, int used) = shelves[i];
            if (height > room || height < room * 3 / 4 || used + width > Size) continue;
            (x, y) = (used, top);
            shelves[i] = (top, room, used + width);
            return true;
        }
        (x, y) = (0, bottom);
        if (bottom + height > Size) return false;
        shelves.Add((bottom, height, width));
        bottom += height;
        return true;
    }

    /// <summary>After some pictures were put: the smaller copies for small views.</summary>
    public void FinishChanges()
    {
        if (!hasChanged) return;
        hasChanged = false;
        int count;
        Rlgl.GenTextureMipmaps(texture, Size, Size, PixelFormat.UncompressedR8G8B8A8, &count);
        Picture.Smooth(texture);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MIPMAP_BIAS_RATIO, PreferLarger);
    }
}
