using System.Text.Json;

namespace Vornak.Mobile;

/// <summary>
/// English texts and their Korean. One that ends in a blank or a colon also begins longer texts, and one that begins with a
/// blank or a new line also ends them: the number or name beside it stays as it is.
/// </summary>
sealed class VornakTranslationCatalog
{
    readonly Dictionary<string, string> enToKo = new(StringComparer.Ordinal);

    /// <summary>Longest first.</summary>
    readonly (string English, string Korean)[] prefixes, endings;

    /// <summary>Where two files know a text, the later one counts.</summary>
    public VornakTranslationCatalog(params string[] resources)
    {
        foreach (string resource in resources) LoadCatalog(resource);
        prefixes = Parts(static english => english[^1] is ' ' or ':');
        endings = Parts(static english => english[0] is ' ' or '\n');
        Log.Information($"[QV Vornak Language] Loaded {enToKo.Count} English/Korean strings.");
    }

    (string, string)[] Parts(Func<string, bool> isPart) =>
        [.. from entry in enToKo where entry.Key.Length > 2 && isPart(entry.Key) orderby entry.Key.Length descending select (entry.Key, entry.Value)];

    void LoadCatalog(string resource)
    {
        string file = Path.Combine(Resources.Folder, "texts", resource + ".json");
        if (!File.Exists(file))
        {
            EngineCalls.LogError.Call($"[QV Vornak Language] Resources/{resource}.json not found.");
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
            EngineCalls.LogError.Call($"[QV Vornak Language] JSON parse failed: {error.Message}");
        }
    }

    /// <summary>An unknown text stays English.</summary>
    public string Translate(string source)
    {
        if (enToKo.TryGetValue(source, out string? korean)) return korean;
        (string? English, string? Korean) begin = Array.Find(prefixes, p => source.StartsWith(p.English, StringComparison.Ordinal));
        string rest = source[(begin.English?.Length ?? 0)..];
        (string? English, string? Korean) end = Array.Find(endings, e => rest.EndsWith(e.English, StringComparison.Ordinal));
        return begin.Korean + rest[..^(end.English?.Length ?? 0)] + end.Korean;
    }
}
