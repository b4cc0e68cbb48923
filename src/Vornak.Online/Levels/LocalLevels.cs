using System.Globalization;
using System.Text;

namespace Vornak.Online;

/// <summary>
/// The shelf of the player's own levels: a text file with a line for each. Several games may share it, so every change is made to what it
/// holds just then; lines that make no sense stay in it. Any thread: files may be slow.
/// </summary>
public static class LocalLevels
{
    static readonly Lock changing = new();

    public static string LocalLevelsPath => Path.Combine(Paths.ConfigPath, "VornakMultiplayer.LocalLevels.txt");

    /// <summary>As last read or written, the oldest first.</summary>
    public static IReadOnlyList<CatalogEntry> All { get; private set; } = [];

    /// <summary>Fails when the file can't be read.</summary>
    public static IReadOnlyList<CatalogEntry> Load()
    {
        lock (changing) return All = [.. Read().Select(Parse).OfType<CatalogEntry>()];
    }

    /// <summary>Like all changes, fails with the reason when the level is none or the file can't be written. Then the shelf is as before.</summary>
    public static void Add(string name, string info, string code)
    {
        Check(code);
        Change(lines => lines.Add(Write(name, info, code)));
    }

    public static void Replace(CatalogEntry old, string name, string info, string code)
    {
        Check(code);
        Change(lines => lines[Find(lines, line => line == old.Line)] = Write(name, info, code));
    }

    /// <summary>Two that are alike are two.</summary>
    public static void Remove(CatalogEntry entry) => Change(lines => lines.Remove(entry.Line!));

    /// <summary>What came of a level that was opened in the editor. It may have got another name meanwhile.</summary>
    public static void SaveFromEditor(string originalCode, string name, string code) => Change(lines =>
    {
        int place = lines.FindIndex(line => Parse(line) is { } entry && entry.Code == originalCode && entry.Name == name);
        if (place < 0) place = Find(lines, line => Parse(line)?.Code == originalCode);
        CatalogEntry old = Parse(lines[place])!;
        lines[place] = Write(old.Name, old.Info, code);
    });

    static int Find(List<string> lines, Predicate<string> isIt) =>
        lines.FindIndex(isIt) is >= 0 and var place ? place : throw new InvalidDataException("The original local level was not found.");

    static void Check(string code) => CustomLevelCode.DecodeAndValidateLevelCode(code, int.MaxValue);

    static void Change(Action<List<string>> change)
    {
        lock (changing)
        {
            using FileStream alone = new(LocalLevelsPath + ".lock", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            List<string> lines = Read();
            change(lines);
            Files.Replace(LocalLevelsPath, string.Concat(lines.Select(static line => line + Environment.NewLine)));
            All = [.. lines.Select(Parse).OfType<CatalogEntry>()];
        }
    }

    // ---- The file ----

    static List<string> Read()
    {
        List<string> before = ReadLines(Files.Previous(LocalLevelsPath));
        // A crash while writing leaves only the one before.
        if (!File.Exists(LocalLevelsPath)) return before;
        List<string> lines = ReadLines(LocalLevelsPath);
        // Damaged since it was written: levels may be missing.
        if (lines.Exists(line => Parse(line) == null && !before.Contains(line))) lines.AddRange(before.Except(lines));
        return lines;
    }

    static List<string> ReadLines(string file) => File.Exists(file) ? [.. File.ReadAllLines(file).Where(static line => line.Length > 0)] : [];

    /// <summary>No text in it holds the bar between them.</summary>
    static string Write(string name, string info, string code) =>
        string.Join('|', ((string[])[name, info, code, DateTime.Now.ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture)]).Select(Encode));

    static string Encode(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));

    /// <summary>Nothing for a line that is no level.</summary>
    static CatalogEntry? Parse(string line)
    {
        string[] parts = line.Split('|', 4);
        if (parts.Length < 4) return null;
        CatalogEntry entry = new() { Name = Decode(parts[0]), Info = Decode(parts[1]), Code = Decode(parts[2]), Date = Decode(parts[3]), Author = "LOCAL", Type = "LOCAL", Line = line };
        return string.IsNullOrWhiteSpace(entry.Name) || string.IsNullOrWhiteSpace(entry.Code) ? null : entry;
    }

    /// <summary>Empty for what was damaged.</summary>
    static string Decode(string text)
    {
        byte[] bytes = new byte[text.Length];
        return Convert.TryFromBase64String(text, bytes, out int count) ? Encoding.UTF8.GetString(bytes, 0, count) : "";
    }
}
