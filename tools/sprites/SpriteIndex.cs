/*
 * Keeps a finished JSON line and a drawing's fingerprint for each sprite name. An index from Load
 * serves for comparison: IsCurrent tells whether a drawing is unchanged, and
 * RemovePicturesMissingFrom deletes pictures whose names the next index lacks. Add composes the
 * lines, and Save writes them in ordinal order of names, so the order of adding does not show in
 * the file.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Vornak.Tools.Sprites;

/// <summary>The file index.json: what the game must know of each picture before it loads it.</summary>
sealed class SpriteIndex
{
    const string FileName = "index.json";

    // Name of a sprite to its line in the file and the fingerprint of its drawing.
    readonly ConcurrentDictionary<string, (string Line, string Fingerprint)> entries = [];

    public static SpriteIndex Load(string folder)
    {
        SpriteIndex index = new();
        string path = Path.Combine(folder, FileName);
        // Without an earlier index no drawing counts as current.
        if (!File.Exists(path))
            return index;
        using JsonDocument document = JsonDocument.Parse(File.ReadAllText(path));
        foreach (JsonProperty sprite in document.RootElement.GetProperty("sprites").EnumerateObject())
            index.entries[sprite.Name] = ("", sprite.Value.GetProperty("drawing").GetString()!);
        return index;
    }

    public bool IsCurrent(Drawing drawing) =>
        entries.TryGetValue(drawing.Name, out (string Line, string Fingerprint) entry) && entry.Fingerprint == drawing.Fingerprint;

    public void Add(Drawing drawing, (int Width, int Height) pixels)
    {
        float[] box = drawing.ViewBox, pivot = drawing.Pivot;
        StringBuilder line = new();
        line.Append(CultureInfo.InvariantCulture, $"\"{drawing.Name}\": {{ \"size\": [{pixels.Width}, {pixels.Height}], ");
        // The pivot becomes a share of the view box, with the height counted from the bottom edge:
        // box 0, 0, 100, 200 and pivot 50, 150 give 0.5 and 0.25.
        line.Append(CultureInfo.InvariantCulture, $"\"pivot\": [{Share(pivot[0] - box[0], box[2])}, {Share(box[1] + box[3] - pivot[1], box[3])}], \"ppu\": {drawing.PixelsPerUnit}, ");
        if (drawing.Border.Length > 0)
            line.Append(CultureInfo.InvariantCulture, $"\"border\": [{string.Join(", ", drawing.Border.Select(edge => edge * drawing.Zoom))}], ");
        line.Append(CultureInfo.InvariantCulture, $"\"drawing\": \"{drawing.Fingerprint}\" }}");
        entries[drawing.Name] = (line.ToString(), drawing.Fingerprint);
    }

    /// <summary>
    /// Rounding a tiny negative share gives negative zero; adding 0.0 turns it into plain zero, so
    /// "-0" is not written.
    /// </summary>
    static double Share(float part, float whole) => Math.Round(part / (double)whole, 5) + 0.0;

    public int RemovePicturesMissingFrom(SpriteIndex next, string folder)
    {
        int removed = 0;
        foreach (string name in entries.Keys.Where(name => !next.entries.ContainsKey(name)))
        {
            File.Delete(Path.Combine(folder, name + ".png"));
            removed++;
        }
        return removed;
    }

    public void Save(string folder)
    {
        IEnumerable<string> lines = entries.OrderBy(entry => entry.Key, StringComparer.Ordinal).Select(entry => "    " + entry.Value.Line);
        File.WriteAllText(Path.Combine(folder, FileName), "{\n  \"sprites\": {\n" + string.Join(",\n", lines) + "\n  }\n}\n");
    }
}
