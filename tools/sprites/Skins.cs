using System.Text.Json;

namespace Vornak.Tools.Sprites;

/// <summary>What skins.json says: which folders borrow drawings of others, and where the middle of a limb lies.</summary>
sealed record Skins(List<Skin> List, Dictionary<string, float[]> Limbs)
{
    const string Bodies = "base";

    public static Skins Load(string folder)
    {
        using JsonDocument document = JsonDocument.Parse(File.ReadAllText(Path.Combine(folder, "skins.json")));
        JsonSerializerOptions options = new(JsonSerializerDefaults.Web);
        return new Skins(
            document.RootElement.GetProperty("skins").Deserialize<List<Skin>>(options)!,
            document.RootElement.GetProperty("limbs").Deserialize<Dictionary<string, float[]>>(options)!);
    }

    /// <summary>Null for everything that is no limb of a body.</summary>
    public float[]? MiddleOfLimb(string name)
    {
        string folder = Path.GetDirectoryName(name)!;
        if (folder != Bodies && !List.Exists(skin => skin.Into == folder && skin.Drawings == Bodies))
            return null;
        string limb = Path.GetFileName(name);
        if (limb.EndsWith("-far", StringComparison.Ordinal))
            limb = limb[..^"-far".Length];
        return Limbs.GetValueOrDefault($"{folder}/{limb}") ?? Limbs.GetValueOrDefault(limb);
    }
}

sealed record Skin(string Drawings, string Into, string Palette);
