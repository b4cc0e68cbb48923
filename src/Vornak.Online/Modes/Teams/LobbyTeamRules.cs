using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>A row in the editor of teams, as it was typed.</summary>
public sealed record LobbyTeamEntry(string Name, string ColorValue);

/// <summary>The setting "Name:colour;Name:colour" and the rows of its editor.</summary>
public static class LobbyTeamRules
{
    public static List<LobbyTeamEntry> Parse(string? rule)
    {
        if (string.IsNullOrWhiteSpace(rule)) return [];
        return [.. rule.Split(';').Select(static row => row.Split(':', 2)).Select(static parts => new LobbyTeamEntry(parts[0], parts.ElementAtOrDefault(1) ?? ""))];
    }

    /// <summary>What is wrong with a row is said as an <see cref="ArgumentException"/> that the editor shows.</summary>
    public static string Serialize(IEnumerable<LobbyTeamEntry> rows)
    {
        HashSet<string> names = [];
        return string.Join(';', rows.Select(row =>
        {
            string name = row.Name.Trim();
            if (name == "") throw new ArgumentException("Each team needs a name.");
            if (name.AsSpan().ContainsAny(':', ';')) throw new ArgumentException("Team names cannot contain : or ;.");
            if (!names.Add(name)) throw new ArgumentException($"Team names must be unique: {name}");
            if (!Color.TryParse(row.ColorValue.Trim(), out _)) throw new ArgumentException($"Choose a valid color for {name}.");
            return $"{row.Name}:{row.ColorValue}";
        }));
    }
}
