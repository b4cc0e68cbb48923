using Raylib_cs;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Graphics;

/// <summary>A picture in memory, counted from its lower left corner.</summary>
public sealed class Pixels(int width, int height)
{
    /// <summary>Red, green, blue and opacity, the lowest line first.</summary>
    readonly byte[] values = new byte[width * height * 4];

    /// <summary>Without a window nobody else has told the library not to speak of each picture that it reads.</summary>
    static Pixels() => Raylib.SetTraceLogLevel(TraceLogLevel.Error);

    public int Width => width;
    public int Height => height;

    /// <summary>For whoever reads or writes all of them.</summary>
    public Span<byte> Values => values;

    public Color this[int x, int y]
    {
        get
        {
            ReadOnlySpan<byte> v = values.AsSpan((y * width + x) * 4, 4);
            return new(v[0] / 255f, v[1] / 255f, v[2] / 255f, v[3] / 255f);
        }
        set
        {
            Span<byte> v = values.AsSpan((y * width + x) * 4, 4);
            for (int i = 0; i < 4; i++)
            {
                float part = i switch { 0 => value.R, 1 => value.G, 2 => value.B, _ => value.A };
                v[i] = (byte)MathF.Round(Math.Clamp(part, 0, 1) * 255, MidpointRounding.ToEven);
            }
        }
    }

    public static Pixels Of(Color color, int width, int height)
    {
        Pixels pixels = new(width, height);
        for (int x = 0; x < width; x++)
            for (int y = 0; y < height; y++) pixels[x, y] = color;
        return pixels;
    }

    /// <summary>What the window shows, for a routine that waits for the end of the frame. Null without a window.</summary>
    public static Pixels? OfWindow()
    {
        if (!GameWindow.IsOpen) return null;
        Rlgl.DrawRenderBatchActive();
        return Take(Raylib.LoadImageFromScreen());
    }

    /// <summary>From the bytes of a PNG file. Fails with an <see cref="InvalidDataException"/> when they are none.</summary>
    public static Pixels FromPng(byte[] png) => Take(Decode(png));

    /// <summary>The same, cut to the shape of a box of that size, and no larger than it.</summary>
    public static Pixels FromPng(byte[] png, int width, int height)
    {
        Image read = Decode(png);
        float scale = Math.Min((float)read.Width / width, (float)read.Height / height);
        // Whole pixels: the library writes past the end of a picture cut at parts of them.
        int cutWidth = Math.Max(1, (int)(scale * width)), cutHeight = Math.Max(1, (int)(scale * height));
        Raylib.ImageCrop(ref read, new((read.Width - cutWidth) / 2, (read.Height - cutHeight) / 2, cutWidth, cutHeight));
        if (scale > 1) Raylib.ImageResize(ref read, width, height);
        return Take(read);
    }

    static unsafe Image Decode(byte[] png)
    {
        Image read = Raylib.LoadImageFromMemory(".png", png);
        if (read.Data == null) throw new InvalidDataException("not a PNG file");
        Raylib.ImageFormat(ref read, PixelFormat.UncompressedR8G8B8A8);
        return read;
    }

    static unsafe Pixels Take(Image image)
    {
        Pixels pixels = new(image.Width, image.Height);
        pixels.CopyTurnedOver(new(image.Data, pixels.values.Length), pixels.values);
        Raylib.UnloadImage(image);
        return pixels;
    }

    /// <summary>The same picture, as small as that in width and height.</summary>
    public Pixels NoLargerThan(int most)
    {
        float scale = (float)most / Math.Max(width, height);
        if (scale >= 1) return this;
        Image image = ToImage();
        Raylib.ImageResize(ref image, Math.Max(1, (int)(width * scale)), Math.Max(1, (int)(height * scale)));
        return Take(image);
    }

    /// <summary>As a PNG file.</summary>
    public void Save(string file)
    {
        Image image = ToImage();
        bool isSaved = Raylib.ExportImage(image, file);
        Raylib.UnloadImage(image);
        if (!isSaved) throw new IOException($"Cannot write {file}");
    }

    /// <summary>For the graphics device, which wants the highest line first. To be unloaded by the caller.</summary>
    internal unsafe Image ToImage()
    {
        Image image = Raylib.GenImageColor(width, height, new(0, 0, 0, 0));
        CopyTurnedOver(values, new(image.Data, values.Length));
        return image;
    }

    void CopyTurnedOver(ReadOnlySpan<byte> from, Span<byte> to)
    {
        int line = width * 4;
        for (int y = 0; y < height; y++) from.Slice(y * line, line).CopyTo(to[((height - 1 - y) * line)..]);
    }
}
