using System.IO.Compression;
using System.Text;

namespace Vornak.Levels;

/// <summary>Level codes, in which players share levels: the text as UTF-8, deflated without a header, in Base64.</summary>
public static class Compression
{
    public static string Compress(string uncompressedString)
    {
        using MemoryStream packed = new();
        using (DeflateStream deflate = new(packed, CompressionLevel.Fastest)) deflate.Write(Encoding.UTF8.GetBytes(uncompressedString));
        return Convert.ToBase64String(packed.ToArray());
    }

    /// <summary>
    /// Fails with a <see cref="FormatException"/> when the text is no Base64, with an <see cref="InvalidDataException"/> when
    /// nothing was deflated into it. A short code can hold a very long text.
    /// </summary>
    public static string Decompress(string compressedString)
    {
        using DeflateStream inflate = new(new MemoryStream(Convert.FromBase64String(compressedString)), CompressionMode.Decompress);
        using MemoryStream text = new();
        inflate.CopyTo(text);
        return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
    }
}
