using System.Buffers.Binary;
using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>A picture that the player can spray.</summary>
/// <param name="Image">As it travels.</param>
/// <param name="Small">For choosing.</param>
sealed record LibraryImage(string File, DateTime Written, byte[] Image, Sprite Small);

/// <summary>The pictures in a folder of the player's own. What he lays there or takes away shows within a second.</summary>
sealed class GraffitiLibrary : IDisposable
{
    const int MostFiles = 128, MostBytes = 1 << 20, SmallPixels = 128;
    const double SecondsBetweenLooks = 1;

    readonly FileSystemWatcher? watcher;
    int isOld = 1;
    bool isLooking;
    double nextLook;

    public GraffitiLibrary()
    {
        Folder = Path.Combine(Paths.PluginPath, "Graffiti");
        try
        {
            if (!Directory.Exists(Folder)) LayOutOurs();
            watcher = new(Folder) { EnableRaisingEvents = true };
            watcher.Changed += (_, _) => Refresh();
            watcher.Created += (_, _) => Refresh();
            watcher.Deleted += (_, _) => Refresh();
            watcher.Renamed += (_, _) => Refresh();
        }
        // The disk may be full, and some systems watch no more folders.
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or PlatformNotSupportedException)
        {
            VornakMultiplayerPlugin.LogInfo($"Pictures to spray are missing, or read once only: {error.Message}");
        }
    }

    public string Folder { get; }
    public IReadOnlyList<LibraryImage> Images { get; private set; } = [];

    /// <summary>Any thread.</summary>
    public void Refresh() => Interlocked.Exchange(ref isOld, 1);

    public void Dispose() => watcher?.Dispose();

    void LayOutOurs()
    {
        Directory.CreateDirectory(Folder);
        try
        {
            foreach (string file in Directory.EnumerateFiles(Path.Combine(Resources.Folder, "sprites", "graffiti"), "*.png"))
                File.Copy(file, Path.Combine(Folder, Path.GetFileName(file)));
        }
        catch (IOException)
        {
            // The next time there may be room for all of them.
            Directory.Delete(Folder, recursive: true);
            throw;
        }
    }

    /// <summary>Once a frame; the files are read beside the game.</summary>
    public void Update(VornakMultiplayerPlugin plugin, Action changed)
    {
        if (isLooking || Time.RealNow < nextLook || Interlocked.Exchange(ref isOld, 0) == 0) return;
        (isLooking, nextLook) = (true, Time.RealNow + SecondsBetweenLooks);
        IReadOnlyList<LibraryImage> known = Images;
        plugin.Beside(() => Task.FromResult(Read(known)), found =>
        {
            foreach (LibraryImage gone in known.Except(found)) gone.Small.Free();
            (Images, isLooking) = (found, false);
            changed();
        }, reason =>
        {
            isLooking = false;
            VornakMultiplayerPlugin.LogInfo($"Pictures to spray cannot be read: {reason}");
        });
    }

    List<LibraryImage> Read(IReadOnlyList<LibraryImage> known)
    {
        List<LibraryImage> found = [];
        IEnumerable<string> files = Directory.EnumerateFiles(Folder).Where(static file => Path.GetExtension(file).ToLowerInvariant() is ".png" or ".jpg" or ".jpeg");
        foreach (string file in files.Order().Take(MostFiles))
        {
            LibraryImage? old = known.FirstOrDefault(image => image.File == file);
            if (old == null || old.Written != File.GetLastWriteTimeUtc(file)) old = Load(file) ?? old;
            if (old != null) found.Add(old);
        }
        return found;
    }

    /// <summary>Nothing for a file that is none of ours, or is still being written.</summary>
    static LibraryImage? Load(string file)
    {
        try
        {
            DateTime written = File.GetLastWriteTimeUtc(file);
            if (new FileInfo(file).Length is 0 or > MostBytes) return null;
            byte[] bytes = File.ReadAllBytes(file);
            if (SizeOf(bytes) is not ( > 0 and <= GraffitiImage.MostPixels, > 0 and <= GraffitiImage.MostPixels)) return null;
            Pixels picture = Pixels.FromPng(bytes);
            return new(file, written, GraffitiImage.Encode(picture), new($"graffiti of {file}", picture.NoLargerThan(SmallPixels), new(0.5f)) { IsPassing = true });
        }
        catch (Exception error) when (error is IOException or InvalidDataException or UnauthorizedAccessException) { return null; }
    }

    static ReadOnlySpan<byte> PngHead => [137, (byte)'P', (byte)'N', (byte)'G', 13, 10, 26, 10, 0, 0, 0, 13, (byte)'I', (byte)'H', (byte)'D', (byte)'R'];

    /// <summary>Of a PNG or JPEG file, asked before it is unpacked. 0 for others.</summary>
    internal static (int Width, int Height) SizeOf(ReadOnlySpan<byte> file) => !file.StartsWith(PngHead) ? SizeOfJpeg(file)
        : file.Length < 24 ? default : (BinaryPrimitives.ReadInt32BigEndian(file[16..]), BinaryPrimitives.ReadInt32BigEndian(file[20..]));

    /// <summary>Its parts have a mark and a length each; the one that tells the size comes before the picture.</summary>
    static (int Width, int Height) SizeOfJpeg(ReadOnlySpan<byte> file)
    {
        const int startOfScan = 0xDA, end = 0xD9;
        if (!file.StartsWith((ReadOnlySpan<byte>)[0xFF, 0xD8])) return default;
        for (int at = 2; at + 9 < file.Length && file[at] == 0xFF;)
        {
            int mark = file[at + 1];
            if (mark is startOfScan or end) break;
            if (mark is 0xFF)
            {
                at++;
                continue;
            }
            if (mark is 1 or >= 0xD0 and <= 0xD7)
            {
                at += 2;
                continue;
            }
            if (mark is >= 0xC0 and <= 0xCF and not (0xC4 or 0xC8 or 0xCC))
                return (BinaryPrimitives.ReadUInt16BigEndian(file[(at + 7)..]), BinaryPrimitives.ReadUInt16BigEndian(file[(at + 5)..]));
            at += 2 + BinaryPrimitives.ReadUInt16BigEndian(file[(at + 2)..]);
        }
        return default;
    }
}
