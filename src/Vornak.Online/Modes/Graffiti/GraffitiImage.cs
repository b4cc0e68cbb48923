using System.Buffers.Binary;
using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>
/// A picture as it travels: "VKT2", its width and height, then for each pixel four bits of red, green, blue and opacity, the lowest line
/// first.
/// </summary>
static class GraffitiImage
{
    const int Head = 8;

    /// <summary>Pixels, in width and height.</summary>
    public const int MostPixels = 1280;
    public const int LeastBytes = Head + 2, MostBytes = Head + MostPixels * MostPixels * 2;

    static ReadOnlySpan<byte> Magic => "VKT2"u8;

    public static bool IsValid(ReadOnlySpan<byte> image)
    {
        if (image.Length < LeastBytes || !image.StartsWith(Magic)) return false;
        (int width, int height) = SizeOf(image);
        return width is > 0 and <= MostPixels && height is > 0 and <= MostPixels && image.Length == Head + width * height * 2;
    }

    static (int Width, int Height) SizeOf(ReadOnlySpan<byte> image) =>
        (BinaryPrimitives.ReadUInt16LittleEndian(image[4..]), BinaryPrimitives.ReadUInt16LittleEndian(image[6..]));

    public static byte[] Encode(Pixels picture)
    {
        byte[] image = new byte[Head + picture.Width * picture.Height * 2];
        Magic.CopyTo(image);
        BinaryPrimitives.WriteUInt16LittleEndian(image.AsSpan(4), (ushort)picture.Width);
        BinaryPrimitives.WriteUInt16LittleEndian(image.AsSpan(6), (ushort)picture.Height);
        ReadOnlySpan<byte> from = picture.Values;
        for (int at = Head, i = 0; at < image.Length; at += 2, i += 4)
        {
            image[at] = (byte)(from[i + 2] & 0xF0 | from[i + 3] >> 4);
            image[at + 1] = (byte)(from[i] & 0xF0 | from[i + 1] >> 4);
        }
        return image;
    }

    /// <summary>The pixels of a picture that is known to be valid.</summary>
    public static Pixels Decode(ReadOnlySpan<byte> image)
    {
        (int width, int height) = SizeOf(image);
        Pixels picture = new(width, height);
        Span<byte> to = picture.Values;
        for (int at = Head, i = 0; at < image.Length; at += 2, i += 4)
        {
            (int blueAndOpacity, int redAndGreen) = (image[at], image[at + 1]);
            to[i] = (byte)((redAndGreen >> 4) * 17);
            to[i + 1] = (byte)((redAndGreen & 15) * 17);
            to[i + 2] = (byte)((blueAndOpacity >> 4) * 17);
            to[i + 3] = (byte)((blueAndOpacity & 15) * 17);
        }
        return picture;
    }
}
