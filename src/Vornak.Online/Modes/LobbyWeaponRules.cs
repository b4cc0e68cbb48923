namespace Vornak.Online;

/// <summary>
/// The text in which a lobby says who holds what: "Default", or a value for each slot, separated by semicolons. A value is a
/// weapon's name, "Default", "None" or "Random", which may name those that it draws from: "Random[in=Pistol;Garand]",
/// "Random[ex=Grenade]".
/// </summary>
public static class LobbyWeaponRules
{
    const string Random = "Random", Beginning = "Random[", Included = "in=", Excluded = "ex=";

    public static bool Is(string value, string word) => value.AsSpan().Trim().Equals(word, StringComparison.OrdinalIgnoreCase);

    /// <summary>The entries as they stand; semicolons between brackets do not separate.</summary>
    public static List<string> Split(string rule)
    {
        List<string> entries = [];
        int depth = 0, start = 0;
        for (int i = 0; i < rule.Length; i++)
        {
            if (rule[i] == '[') depth++;
            else if (rule[i] == ']') depth = Math.Max(0, depth - 1);
            else if (rule[i] == ';' && depth == 0)
            {
                entries.Add(rule[start..i]);
                start = i + 1;
            }
        }
        entries.Add(rule[start..]);
        return entries;
    }

    /// <summary>Whether chance decides, and from which names, or from all but which.</summary>
    public static bool TryParseRandom(string value, out bool include, out string[] names)
    {
        (include, names) = (false, []);
        value = value.Trim();
        if (Is(value, Random)) return true;
        if (!value.StartsWith(Beginning, StringComparison.OrdinalIgnoreCase) || !value.EndsWith(']')) return false;
        string inner = value[Beginning.Length..^1].Trim();
        include = inner.StartsWith(Included, StringComparison.OrdinalIgnoreCase);
        if (!include && !inner.StartsWith(Excluded, StringComparison.OrdinalIgnoreCase)) return false;
        names = inner[Included.Length..].Split(';', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        return true;
    }
}
