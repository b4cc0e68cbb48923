using System.Text.Json;

namespace Vornak.Mobile;

/// <summary>
/// English texts and their Korean. One that ends in a blank or a colon is a beginning too: what follows it, such as a number,
/// stays as it is.
/// </summary>
sealed class VornakTranslationCatalog
{
    readonly Dictionary<string, string> enToKo = new(StringComparer.Ordinal);

    /// <summary>Longest first.</summary>
    readonly List<(string English, string Korean)> prefixes = [];

    /// <summary>Where two files know a text, the later one counts.</summary>
    public VornakTranslationCatalog(params string[] resources)
    {
        foreach (string resource in resources) LoadCatalog(resource);
        prefixes.AddRange(enToKo.Where(static e => e.Key.Length > 2 && e.Key[^1] is ' ' or ':').Select(static e => (e.Key, e.Value)));
        prefixes.Sort(static (a, b) => b.English.Length - a.English.Length);
        Log.Information($"[QV Vornak Language] Loaded {enToKo.Count} English/Korean strings.");
    }

    void LoadCatalog(string resource)
    {
        string file = Path.Combine(Resources.Folder, "texts", resource + ".json");
        if (!File.Exists(file))
        {
            EngineCalls.LogError($"[QV Vornak Language] Resources/{resource}.json not found.");
            return;
        }
        try
        {
            using JsonDocument catalog = JsonDocument.Parse(File.ReadAllBytes(file));
            foreach (JsonElement entry in catalog.RootElement.GetProperty("translations").EnumerateArray())
                if (entry.GetProperty("english").GetString() is { Length: > 0 } english && entry.GetProperty("korean").GetString() is { Length: > 0 } korean)
                    enToKo[english] = korean;
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException or KeyNotFoundException)
        {
            EngineCalls.LogError($"[QV Vornak Language] JSON parse failed: {error.Message}");
        }
    }

    /// <summary>An unknown text stays English.</summary>
    public string Translate(string source)
    {
        if (source.Length == 0) return source;
        if (enToKo.TryGetValue(source, out string? korean)) return korean;
        foreach ((string english, string beginning) in prefixes)
            if (source.StartsWith(english, StringComparison.Ordinal)) return beginning + source[english.Length..];
        return source;
    }
}
