using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;
using System.Text.RegularExpressions;
using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>
/// Pictures of the catalogue's levels. They come from strangers and from far away: only those that are looked at are fetched, a few at a
/// time, and whatever is wrong with one costs that picture.
/// </summary>
public sealed partial class LevelCovers(VornakMultiplayerPlugin plugin)
{
    const int MostBytes = 8 << 20, MostBytesOfListing = 16 << 20, MostPixels = 4096, MostAtOnce = 4;

    /// <summary>Those that were seen long ago are fetched anew.</summary>
    const int MostKept = 100;

    /// <summary>Pixels of a card's picture.</summary>
    const int Width = 640, Height = 146;

    /// <summary>By the names of levels. Nothing for one that is on its way, or that there is not.</summary>
    readonly OrderedDictionary<string, Sprite?> covers = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Names of the files, and what of them is compared; missing until the list has come.</summary>
    (string File, string Key)[]? listed;
    int underWay;

    /// <summary>From another place, once its list of pictures is here.</summary>
    public void Begin()
    {
        foreach (Sprite? old in covers.Values) old?.Free();
        covers.Clear();
        listed = null;
        plugin.Beside(async () => ParseListing(Encoding.UTF8.GetString(await DirectoryClient.Download(plugin.AddressOf(VornakMultiplayerPlugin.LevelCoverListUrl), MostBytesOfListing))),
            found => listed = found, _ => listed = []);
    }

    /// <summary>Those that did not come may do so now.</summary>
    public void AskAgain()
    {
        if (underWay > 0) return;
        foreach (string missing in covers.Where(static cover => cover.Value == null).Select(static cover => cover.Key).ToArray()) covers.Remove(missing);
    }

    /// <summary>The picture, if it is here. Asked in each frame in which it could be seen.</summary>
    public Sprite? Of(string level)
    {
        if (covers.TryGetValue(level, out Sprite? known) || listed == null || underWay == MostAtOnce || level.Length == 0) return known;
        if (covers.Count == MostKept)
        {
            covers.GetAt(0).Value?.Free();
            covers.RemoveAt(0);
        }
        covers[level] = null;
        underWay++;
        string address = plugin.AddressOf($"{VornakMultiplayerPlugin.LevelCoversUrl}{Uri.EscapeDataString(FileOf(level))}.png");
        plugin.Beside(async () => Read(await DirectoryClient.Download(address, MostBytes)), pixels =>
        {
            underWay--;
            if (covers.ContainsKey(level)) covers[level] = new($"cover of {level}", pixels, new(0.5f)) { IsPassing = true };
        }, _ => underWay--);
        return null;
    }

    // ---- Names ----

    [GeneratedRegex($@"""path""{LevelCatalog.Value}", RegexOptions.IgnoreCase)]
    private static partial Regex ListedFile();

    static (string, string)[] ParseListing(string text)
    {
        const string folder = "Images/", end = ".png";
        return [.. ListedFile().Matches(text).Select(static match => match.Groups[1].Value.Replace("\\/", "/"))
            .Where(static path => path.StartsWith(folder, StringComparison.OrdinalIgnoreCase) && path.EndsWith(end, StringComparison.OrdinalIgnoreCase))
            .Select(static path => path[folder.Length..^end.Length]).Select(static file => (file, KeyOf(file))).Where(static cover => cover.Item2.Length > 0)];
    }

    /// <summary>The one that is called alike, or else one whose name is a part of the level's, or the other way round.</summary>
    string FileOf(string level)
    {
        string key = KeyOf(level);
        if (key.Length == 0) return level;
        int place = Array.FindIndex(listed!, cover => cover.Key == key);
        if (place < 0) place = Array.FindIndex(listed!, cover => cover.Key.Contains(key, StringComparison.Ordinal) || key.Contains(cover.Key, StringComparison.Ordinal));
        return place < 0 ? level : listed![place].File;
    }

    [GeneratedRegex(@"\s*\[[^\]]*\]")]
    private static partial Regex Remark();

    /// <summary>Letters and digits alone, without remarks in brackets.</summary>
    static string KeyOf(string name) => string.Concat(Remark().Replace(name, "").Where(char.IsLetterOrDigit)).ToLowerInvariant();

    // ---- Pictures ----

    /// <summary>Fails with an <see cref="InvalidDataException"/> where a file is no picture, or holds more than one of its size.</summary>
    internal static Pixels Read(byte[] png)
    {
        const int header = 8, chunkHead = 8, checksum = 4;
        ReadOnlySpan<byte> start = png;
        if (start.Length < 33 || !start[12..16].SequenceEqual("IHDR"u8)) throw new InvalidDataException("no picture");
        int width = BinaryPrimitives.ReadInt32BigEndian(start[16..]), height = BinaryPrimitives.ReadInt32BigEndian(start[20..]);
        if (width is < 1 or > MostPixels || height is < 1 or > MostPixels) throw new InvalidDataException("too large a picture");

        // The decoder unpacks before it counts.
        using MemoryStream packed = new();
        for (int at = header; at + chunkHead + checksum <= png.Length;)
        {
            int length = BinaryPrimitives.ReadInt32BigEndian(png.AsSpan(at));
            if (length < 0 || length > png.Length - at - chunkHead - checksum) throw new InvalidDataException("a damaged picture");
            if (png.AsSpan(at + 4, 4).SequenceEqual("IDAT"u8)) packed.Write(png, at + chunkHead, length);
            at += chunkHead + length + checksum;
        }
        packed.Position = 0;
        using ZLibStream unpacked = new(packed, CompressionMode.Decompress);
        byte[] piece = new byte[1 << 16];
        // Up to eight bytes a pixel, and what lines have in front of them.
        long left = 8L * (width + 8) * (height + 8);
        for (int read; (read = unpacked.Read(piece)) > 0;)
            if ((left -= read) < 0) throw new InvalidDataException("more than a picture");
        return Pixels.FromPng(png, Width, Height);
    }
}
