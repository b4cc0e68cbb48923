using System.Numerics;
using System.Text.Json;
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
        if (!File.Exists(file)) return found;
        using JsonDocument document = JsonDocument.Parse(File.ReadAllBytes(file));
        foreach (JsonProperty entry in document.RootElement.GetProperty("sprites").EnumerateObject())
        {
            Vector2 Pair(string name) => new(entry.Value.GetProperty(name)[0].GetSingle(), entry.Value.GetProperty(name)[1].GetSingle());
            float pixelsPerUnit = entry.Value.GetProperty("ppu").GetSingle();
            Edges border = default;
            if (entry.Value.TryGetProperty("border", out JsonElement edges))
            {
                float Edge(int i) => edges[i].GetSingle() / pixelsPerUnit;
                border = new(Edge(0), Edge(1), Edge(2), Edge(3));
            }
            found[entry.Name] = new(entry.Name, Pair("size"), Pair("pivot"), pixelsPerUnit, border);
        }
        return found;
    }
}
