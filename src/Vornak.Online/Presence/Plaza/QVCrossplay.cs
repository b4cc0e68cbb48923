using System.Text.Json;
using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>What the players of the plaza look like, in this game and in the partner's: each character is a list of pictures, one for each part of the body.</summary>
public static class QVCrossplay
{
    public const string GameYX = "YX", GameVornak = "Vornak";

    /// <summary>The first part of a pose that comes from this game.</summary>
    public static readonly uint VornakMarker = StableHash("Vornak plaza player");

    static readonly Dictionary<string, QVXCManifest?> manifests = [];
    static readonly JsonSerializerOptions plainRecords = new() { IncludeFields = true };

    public static uint StableHash(string text)
    {
        uint hash = 2166136261;
        foreach (char letter in text) hash = (hash ^ letter) * 16777619;
        return hash;
    }

    /// <summary>By which a pose names a part of a body. All machines find the same number.</summary>
    public static uint HashOf(string character, Transform root, Transform part) => StableHash($"{character}:{PartPath(root, part)}");

    /// <summary>Each level as its name and its place among its siblings, such as "Limbs#0/Chest#1".</summary>
    public static string PartPath(Transform root, Transform node)
    {
        if (node == root) return ".";
        string own = $"{node.Owner.Name}#{node.SiblingIndex}";
        return node.Parent is { } parent && parent != root ? $"{PartPath(root, parent)}/{own}" : own;
    }

    /// <summary>Nothing for a game of which none can be read.</summary>
    public static QVXCManifest? Manifest(string game)
    {
        if (manifests.TryGetValue(game, out QVXCManifest? known)) return known;
        try
        {
            known = JsonSerializer.Deserialize<QVXCManifest>(File.ReadAllText(Path.Combine(Resources.Folder, "texts", "QVCrossplay", game, "manifest.json")), plainRecords);
            known?.Prepare(game);
        }
        catch (Exception error) when (error is JsonException or IOException) { Log.Warning($"[QV Crossplay] manifest {game}: {error.Message}"); }
        return manifests[game] = known;
    }
}

public sealed class QVXCManifest
{
    /// <summary>A pose names a character by its place, so new ones go last.</summary>
    public QVXCCharacter[] characters = [];

    internal void Prepare(string game)
    {
        foreach (QVXCCharacter character in characters) character.Prepare(game);
    }

    /// <summary>The first one for a number that stands for none.</summary>
    public QVXCCharacter? Get(int index) => characters.ElementAtOrDefault(index) ?? characters.FirstOrDefault();

    public int IndexOf(string key) => Array.FindIndex(characters, c => string.Equals(c.key, key, StringComparison.OrdinalIgnoreCase));
}

public sealed class QVXCCharacter
{
    public string key = "";

    /// <summary>In units of its own game.</summary>
    public float height = 1.8f;
    public QVXCPart[] parts = [];

    /// <summary>Those of this game are the sprites of its bodies.</summary>
    string folder = "";

    internal void Prepare(string game) => folder = game == QVCrossplay.GameVornak ? "" : $"QVCrossplay/{game}/";
    internal Sprite? SpriteFor(QVXCPart part) => Resources.Load<Sprite>(folder + part.sprite);
}

/// <summary>A picture and how it hangs on a character that stands still, seen from the middle of the body.</summary>
public sealed class QVXCPart
{
    public uint hash;
    public string sprite = "";
    public int sorting;
    public float r = 1, g = 1, b = 1, a = 1, restX, restY, restRot, restScaleX = 1, restScaleY = 1;
}
