/*
 * Reads index.json on the first use of Sprites and keeps the result, one Sprite per valid entry,
 * without opening a picture. Find cuts the folder off a content path and looks up the rest,
 * ignoring case.
 */
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics;

/// <summary>What is known of all sprites before any picture is loaded, from the file index.json beside them.</summary>
static class SpriteIndex
{
    const string Home = "sprites";
    static Dictionary<string, Sprite>? sprites;

    public static Dictionary<string, Sprite> Sprites => sprites ??= Read(Path.Combine(Resources.Folder, Home, "index.json"));

    /// <summary>The path lies below the content folder.</summary>
    public static Sprite? Find(string path) =>
        path.StartsWith(Home + "/", StringComparison.OrdinalIgnoreCase) ? Sprites.GetValueOrDefault(path[(Home.Length + 1)..]) : null;

    static Dictionary<string, Sprite> Read(string file)
    {
        Dictionary<string, Sprite> found = new(StringComparer.OrdinalIgnoreCase);
        if (!File.Exists(file) || ContentNode.Read(file)?["sprites"] is not { } entries) return found;
        foreach ((string name, ContentNode entry) in entries.Members)
        {
            // An entry with a wrong count of numbers, or a ppu not above 0, is left out with a
            // warning while the others load. Sizes are divided by ppu.
            if (Numbers("size") is [var width, var height] && Numbers("pivot") is [var x, var y] && entry["ppu"] is { Number: > 0 and var pixels })
            {
                float perUnit = (float)pixels;
                // Pixels become world units: 16 at a ppu of 32 gives 0.5. Without exactly four
                // numbers there is no border, and no warning.
                Edges border = Numbers("border") is [var a, var b, var c, var d] ? new(a / perUnit, b / perUnit, c / perUnit, d / perUnit) : default;
                found[name] = new(name, new(width, height), new(x, y), perUnit, border) { Fingerprint = entry["drawing"]?.Text ?? "" };
            }
            else entry.Warn($"the sprite '{name}' needs \"size\", \"pivot\" and \"ppu\"");

            float[]? Numbers(string member) => entry[member] is { } node ? ContentReader.Numbers(node) : null;
        }
        return found;
    }
}
