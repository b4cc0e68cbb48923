using System.IO.Compression;
using System.Text;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>
/// Makes level text of the codes in which levels travel, and tests it. Whatever is no level, or larger than the caller allows,
/// fails with an <see cref="InvalidDataException"/> or a <see cref="FormatException"/>.
/// </summary>
public static class CustomLevelCode
{
    public static string ValidateLevelJson(string? json, int maxBytes)
    {
        if (string.IsNullOrWhiteSpace(json)) throw new InvalidDataException("The level JSON is invalid.");
        if (Encoding.UTF8.GetByteCount(json) > maxBytes) throw TooLarge(maxBytes);
        Level.Read(json);
        return json;
    }

    /// <summary>Codes come from strangers: unpacking stops at the limit.</summary>
    public static string DecodeAndValidateLevelCode(string? code, int maxBytes) => ValidateLevelJson(Unpack(code ?? "", Math.Min(maxBytes, Compression.MostBytes)).Trim(), maxBytes);

    static string Unpack(string code, int maxBytes)
    {
        using MemoryStream text = new();
        try
        {
            using DeflateStream inflate = new(new MemoryStream(Convert.FromBase64String(code.Trim())), CompressionMode.Decompress);
            byte[] piece = new byte[8192];
            for (int read; text.Length <= maxBytes && (read = inflate.Read(piece)) > 0;) text.Write(piece, 0, read);
        }
        catch (Exception error) when (error is FormatException or InvalidDataException) { throw new InvalidDataException("This is no level code.", error); }
        if (text.Length > maxBytes) throw TooLarge(maxBytes);
        return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
    }

    static InvalidDataException TooLarge(int maxBytes) => new($"The level is larger than {maxBytes >> 20} MB.");
}
