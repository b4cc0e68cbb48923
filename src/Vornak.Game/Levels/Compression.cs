using System.IO.Compression;
using System.Text;

namespace Vornak.Levels;

/// <summary>Level codes, in which players share levels: the text as UTF-8, deflated without a header, in Base64.</summary>
public static class Compression
{
    /// <summary>A short code can hold a text without end. No level is longer than this.</summary>
    public const int MostBytes = 64 << 20;

    public static string Compress(string uncompressedString)
    {
        using MemoryStream packed = new();
        using (DeflateStream deflate = new(packed, CompressionLevel.Fastest)) deflate.Write(Encoding.UTF8.GetBytes(uncompressedString));
        return Convert.ToBase64String(packed.ToArray());
    }

    /// <summary>
    /// Fails with a <see cref="FormatException"/> when the text is no Base64, with an <see cref="InvalidDataException"/> when
    /// nothing was deflated into it or too much.
    /// </summary>
    public static string Decompress(string compressedString)
    {
        using DeflateStream inflate = new(new MemoryStream(Convert.FromBase64String(compressedString)), CompressionMode.Decompress);
        using MemoryStream text = new();
        byte[] piece = new byte[1 << 16];
        for (int read; (read = inflate.Read(piece)) > 0; text.Write(piece, 0, read))
            if (text.Length > MostBytes) throw new InvalidDataException("This code holds more than a level.");
        return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
    }
}
