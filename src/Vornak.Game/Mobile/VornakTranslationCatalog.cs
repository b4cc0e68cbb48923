using System.Text.Json;
using System.Text.RegularExpressions;

namespace Vornak.Mobile;

/// <summary>
/// English texts and their Korean. One that ends in a blank or a colon also begins longer texts, and one that begins with a
/// blank or a new line also ends them: the number or name beside it stays as it is. Where several parts change, or the Korean has them
/// in another order, the text names them: "Teleported to %player%."
/// </summary>
sealed partial class VornakTranslationCatalog
{
    readonly Dictionary<string, string> enToKo = new(StringComparer.Ordinal);

    /// <summary>Longest first.</summary>
    readonly (string English, string Korean)[] prefixes, endings;

    /// <param name="Begin">As it stands before the first part that changes.</param>
    /// <param name="End">After the last one. These two rule nearly all others out at once.</param>
    /// <param name="Pattern">Each part is a group of its name.</param>
    sealed record Sentence(string Begin, string End, string Pattern, string Korean);

    /// <summary>Those with most words of their own first.</summary>
    readonly Sentence[] sentences;

    [GeneratedRegex("%([a-z]+)%")]
    private static partial Regex Part { get; }

    /// <summary>Where two files know a text, the later one counts.</summary>
    public VornakTranslationCatalog(params string[] resources)
    {
        foreach (string resource in resources) LoadCatalog(resource);
        prefixes = Parts(static english => english[^1] is ' ' or ':');
        endings = Parts(static english => english[0] is ' ' or '\n');
        sentences = [.. from entry in enToKo where Part.IsMatch(entry.Key) orderby Part.Replace(entry.Key, "").Length descending select Read(entry.Key, entry.Value)];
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

    static Sentence Read(string english, string korean)
    {
        HashSet<string> named = [];
        string pattern = Part.Replace(Regex.Escape(english), part => part.Groups[1].Value is var name && named.Add(name) ? $"(?<{name}>.+)" : $@"\k<{name}>");
        MatchCollection parts = Part.Matches(english);
        return new(english[..parts[0].Index], english[(parts[^1].Index + parts[^1].Length)..], $"^{pattern}$", korean);
    }

    /// <summary>A text that the catalogue knows from beginning to end; null for any other.</summary>
    public string? TranslateWhole(string source)
    {
        if (enToKo.TryGetValue(source, out string? korean)) return korean;
        foreach (Sentence sentence in sentences)
            if (source.StartsWith(sentence.Begin, StringComparison.Ordinal) && source.EndsWith(sentence.End, StringComparison.Ordinal)
                && Regex.Match(source, sentence.Pattern) is { Success: true } found)
                return Part.Replace(sentence.Korean, part => Show(part.Groups[1].Value, found));
        return null;
    }

    /// <summary>Whatever players call themselves and their levels, it is no word of the game.</summary>
    string Show(string part, Match found) => part is "player" or "killer" or "name" ? found.Groups[part].Value : Translate(found.Groups[part].Value);

    /// <summary>An unknown text stays English.</summary>
    public string Translate(string source)
    {
        if (TranslateWhole(source) is { } korean) return korean;
        (string? English, string? Korean) begin = Array.Find(prefixes, p => source.StartsWith(p.English, StringComparison.Ordinal));
        string rest = source[(begin.English?.Length ?? 0)..];
        (string? English, string? Korean) end = Array.Find(endings, e => rest.EndsWith(e.English, StringComparison.Ordinal));
        return begin.Korean + rest[..^(end.English?.Length ?? 0)] + end.Korean;
    }
}
