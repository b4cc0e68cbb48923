using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>Where the pixels of a sprite are on the graphics device: 0,0 of the texture is its upper left corner.</summary>
readonly record struct PagePlace(uint Texture, Vector2 Min, Vector2 Max);

/// <summary>
/// Brings pictures to the graphics device. Small ones share a few large pages, so that many sprites are drawn at once;
/// large ones have a texture of their own, which repeats. All that was asked for since the last frame is read together,
/// on all processors: a scene has its pictures when it is first seen.
/// </summary>
static unsafe class SpritePages
{
    const int PageSize = 2048;

    /// <summary>Large pictures are drawn in so many cells, without the empty ones.</summary>
    public const int Columns = 12, Rows = 8;

    /// <summary>Pixels around each picture, so that its neighbours stay out when it is shown small.</summary>
    const int Air = 4;

    /// <summary>Pictures of more pixels have a texture of their own.</summary>
    const int MostShared = 640 * 640;

    /// <summary>The pictures of a place leave the device when they were not drawn for so many frames: another one is played.</summary>
    const int FramesToKeepPlace = 3600;

    static readonly List<Sprite> wanted = [], placed = [];
    static readonly List<Page> pages = [];

    /// <summary>The sprite will probably be drawn soon.</summary>
    public static void Want(Sprite sprite)
    {
        if (sprite.place.Texture == 0) wanted.Add(sprite);
    }

    public static ref readonly PagePlace Find(Sprite sprite)
    {
        if (sprite.place.Texture == 0)
        {
            wanted.Add(sprite);
            LoadWanted();
        }
        sprite.lastDrawn = Time.FrameNumber;
        return ref sprite.place;
    }

    public static void LoadWanted()
    {
        if (wanted.Count == 0) return;
        // High ones first: they fill the pages best.
        Sprite[] sprites = [.. wanted.Distinct().Where(static s => s.place.Texture == 0).OrderByDescending(static s => s.PixelSize.Y)];
        wanted.Clear();
        Image[] pictures = new Image[sprites.Length];
        Parallel.For(0, sprites.Length, i => pictures[i] = Read(sprites[i]));
        for (int i = 0; i < sprites.Length; i++)
        {
            sprites[i].place = IsLarge(sprites[i]) ? OwnTexture(sprites[i], pictures[i]) : SharedPlace(sprites[i], pictures[i]);
            sprites[i].lastDrawn = Time.FrameNumber;
            Raylib.UnloadImage(pictures[i]);
        }
        placed.AddRange(sprites);
        FreeOtherPlaces();
        foreach (Page page in pages) page.FinishChanges();
    }

    static void FreeOtherPlaces()
    {
        for (int i = placed.Count - 1; i >= 0; i--)
        {
            Sprite sprite = placed[i];
            if (!IsLarge(sprite) || !sprite.Name.StartsWith("places/") || Time.FrameNumber - sprite.lastDrawn < FramesToKeepPlace) continue;
            Rlgl.UnloadTexture(sprite.place.Texture);
            sprite.place = default;
            placed.RemoveAt(i);
        }
    }

    public static void ForgetDevice()
    {
        foreach (Sprite sprite in placed) sprite.place = default;
        placed.Clear();
        pages.Clear();
    }

    /// <summary>A missing or damaged file shows as nothing.</summary>
    static Image Read(Sprite sprite)
    {
        string file = Path.Combine(Resources.Folder, "sprites", sprite.Name + ".png");
        Image picture = sprite.Made != null ? sprite.Made.ToImage() : File.Exists(file) ? Raylib.LoadImage(file) : default;
        if (picture.Data == null)
        {
            Log.Warning($"{sprite.Name}.png cannot be read.");
            return Raylib.GenImageColor((int)sprite.PixelSize.X, (int)sprite.PixelSize.Y, new(0, 0, 0, 0));
        }
        Raylib.ImageFormat(ref picture, PixelFormat.UncompressedR8G8B8A8);
        Span<uint> pixels = new(picture.Data, picture.Width * picture.Height);
        sprite.isOpaque = !pixels.ContainsAnyInRange(0u, 0xFEFFFFFF);
        MultiplyOpacity(pixels);
        if (!sprite.isOpaque && IsLarge(sprite)) sprite.filledCells = FilledCells(pixels, picture.Width, picture.Height);
        return picture;
    }

    static bool IsLarge(Sprite sprite) => sprite.PixelSize.X * sprite.PixelSize.Y > MostShared;

    static bool[] FilledCells(ReadOnlySpan<uint> pixels, int width, int height)
    {
        bool[] filled = new bool[Columns * Rows];
        for (int y = 0; y < height; y++)
            for (int column = 0; column < Columns; column++)
            {
                ref bool cell = ref filled[y * Rows / height * Columns + column];
                if (cell) continue;
                // One pixel more on both sides, since neighbours are blended.
                int from = Math.Max(0, column * width / Columns - 1), to = Math.Min(width, (column + 1) * width / Columns + 1);
                cell = pixels.Slice(y * width + from, to - from).ContainsAnyExcept(0u);
            }
        return filled;
    }

    static void MultiplyOpacity(Span<uint> pixels)
    {
        foreach (ref uint pixel in pixels)
        {
            uint a = pixel >> 24;
            if (a == 255) continue;
            // Red and blue in one multiplication, each with room above it.
            uint redBlue = (pixel & 0xFF00FF) * a + 0x800080, green = (pixel >> 8 & 0xFF) * a + 0x80;
            redBlue = redBlue + (redBlue >> 8 & 0xFF00FF) >> 8 & 0xFF00FF;
            green = green + (green >> 8) >> 8;
            pixel = a << 24 | green << 8 | redBlue;
        }
    }

    static PagePlace OwnTexture(Sprite sprite, Image picture)
    {
        uint texture = Rlgl.LoadTexture(picture.Data, picture.Width, picture.Height, PixelFormat.UncompressedR8G8B8A8, 1);
        MakeSmallCopies(texture, picture.Width, picture.Height);
        return new(texture, Vector2.Zero, Vector2.One);
    }

    static PagePlace SharedPlace(Sprite sprite, Image picture)
    {
        int width = picture.Width + 2 * Air, height = picture.Height + 2 * Air;
        foreach (Page page in pages)
            if (page.TryPlace(width, height, out int x, out int y)) return page.Put(picture, x, y, sprite.Border == default);
        Page added = new();
        pages.Add(added);
        added.TryPlace(width, height, out int left, out int top);
        return added.Put(picture, left, top, sprite.Border == default);
    }

    static void MakeSmallCopies(uint texture, int width, int height)
    {
        int count;
        Rlgl.GenTextureMipmaps(texture, width, height, PixelFormat.UncompressedR8G8B8A8, &count);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR_MIP_NEAREST);
        Rlgl.TextureParameters(texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
    }

    /// <summary>Pictures stand on shelves of their height.</summary>
    sealed class Page
    {
        readonly uint texture = Rlgl.LoadTexture(null, PageSize, PageSize, PixelFormat.UncompressedR8G8B8A8, 1);
        readonly List<(int Top, int Height, int Used)> shelves = [];
        int bottom;
        bool hasChanged;

        public bool TryPlace(int width, int height, out int x, out int y)
        {
            // Multiples of 4 keep neighbours apart in the smaller copies too.
            width = width + 3 & ~3;
            height = height + 3 & ~3;
            for (int i = 0; i < shelves.Count; i++)
            {
                (int top, int room, int used) = shelves[i];
                if (height > room || height < room * 3 / 4 || used + width > PageSize) continue;
                (x, y) = (used, top);
                shelves[i] = (top, room, used + width);
                return true;
            }
            (x, y) = (0, bottom);
            if (bottom + height > PageSize) return false;
            shelves.Add((bottom, height, width));
            bottom += height;
            return true;
        }

        /// <summary>The air around it goes on with the picture's other side if it repeats, else with its edge.</summary>
        public PagePlace Put(Image picture, int x, int y, bool repeats)
        {
            int width = picture.Width, height = picture.Height, wide = width + 2 * Air, high = height + 2 * Air;
            uint[] pixels = new uint[wide * high];
            ReadOnlySpan<uint> from = new(picture.Data, width * height);
            int Source(int at, int size) => repeats ? (at - Air + size * Air) % size : Math.Clamp(at - Air, 0, size - 1);
            for (int row = 0; row < high; row++)
            {
                ReadOnlySpan<uint> line = from.Slice(Source(row, height) * width, width);
                Span<uint> to = pixels.AsSpan(row * wide, wide);
                line.CopyTo(to[Air..]);
                for (int i = 0; i < Air; i++) (to[i], to[wide - 1 - i]) = (line[Source(i, width)], line[Source(wide - 1 - i, width)]);
            }
            fixed (uint* data = pixels) Rlgl.UpdateTexture(texture, x, y, wide, high, PixelFormat.UncompressedR8G8B8A8, data);
            hasChanged = true;
            Vector2 corner = new(x + Air, y + Air);
            return new(texture, corner / PageSize, (corner + new Vector2(width, height)) / PageSize);
        }

        public void FinishChanges()
        {
            if (!hasChanged) return;
            hasChanged = false;
            MakeSmallCopies(texture, PageSize, PageSize);
        }
    }
}
