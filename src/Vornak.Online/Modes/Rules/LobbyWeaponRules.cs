namespace Vornak.Online;

/// <summary>
/// The text in which a lobby says who holds what: "Default", or a value for each slot, separated by semicolons. A value is a
/// weapon's name, "Default", "None" or "Random", which may name those that it draws from: "Random[in=Pistol;Garand]",
/// "Random[ex=Grenade]".
/// </summary>
public static class LobbyWeaponRules
{
    public const string Default = "Default", None = "None";
    const string Random = "Random", Beginning = "Random[", Included = "in=", Excluded = "ex=";
    const int Slots = 3, MostCharacters = 512;

    public static bool Is(string value, string word) => value.AsSpan().Trim().Equals(word, StringComparison.OrdinalIgnoreCase);

    /// <summary>The entries as they stand; semicolons between brackets do not separate.</summary>
    public static List<string> Split(string? rule)
    {
        rule ??= "";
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

    // ---- For the editors: what they throw is shown to the host as it stands ----

    /// <exception cref="ArgumentException">No weapon would be left, or a name would end the rule.</exception>
    public static string RandomRule(bool include, IEnumerable<string> names)
    {
        string[] named = [.. names.Select(static name => name.Trim()).Where(static name => name.Length > 0).Distinct(StringComparer.OrdinalIgnoreCase)];
        if (named.Any(static name => name.Contains(';'))) throw new ArgumentException("Weapon names cannot contain semicolons in a Random filter.");
        if (named.Length > 0) return $"{Beginning}{(include ? Included : Excluded)}{string.Join(';', named)}]";
        return include ? throw new ArgumentException("Select at least one weapon to include.") : Random;
    }

    /// <summary>The weapons of a gun game, stage by stage.</summary>
    public static List<string> Sequence(string? rule) => [.. Split(rule).Select(static entry => entry.Trim()).Where(static entry => entry.Length > 0)];

    public static void MoveSequenceEntry(List<string> sequence, int index, int destination)
    {
        string moved = sequence[index];
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)destination, (uint)sequence.Count, nameof(destination));
        sequence.RemoveAt(index);
        sequence.Insert(destination, moved);
    }

    public static string SlotValue(string rule, int slot)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)slot, (uint)Slots, nameof(slot));
        return Is(rule, Default) ? Default : Split(rule).ElementAtOrDefault(slot)?.Trim() is { Length: > 0 } value ? value : None;
    }

    /// <exception cref="ArgumentException">The value is no single one, or the rule grows too long.</exception>
    public static string WithSlot(string rule, int slot, string value)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual((uint)slot, (uint)Slots, nameof(slot));
        if (Split(value).Count > 1) throw new ArgumentException("Choose one weapon or Random rule for this slot.");
        List<string> entries = Is(rule, Default) ? [Default, Default, Default] : Split(rule);
        while (entries.Count < Slots) entries.Add(None);
        entries[slot] = string.IsNullOrWhiteSpace(value) ? None : value.Trim();
        if (entries.Count == Slots && entries.TrueForAll(static entry => Is(entry, Default))) return Default;
        string changed = string.Join(';', entries);
        return changed.Length <= MostCharacters ? changed : throw new ArgumentException("Weapon loadout cannot exceed 512 characters.");
    }
}
