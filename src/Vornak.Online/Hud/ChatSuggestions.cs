namespace Vornak.Online;

/// <summary>How the line that somebody is typing may go on.</summary>
static class ChatSuggestions
{
    const string Swap = "/swap";

    /// <summary>Commands that are followed by the name of a species or of a player.</summary>
    static readonly string[] wantNames = [Swap, "/tp", "/ban", "/kick"];

    /// <summary>Whole lines, the best one first.</summary>
    public static List<string> For(string input)
    {
        if (input.StartsWith('/')) return ForCommand(input);
        int colon = input.LastIndexOf(':');
        // The colon behind a whole name ends it.
        if (colon < 0 || Array.Exists(ChatText.Pictures, picture => input.EndsWith($":{picture}:", StringComparison.OrdinalIgnoreCase))) return [];
        return [.. ChatText.Pictures.Where(picture => Begins(picture, input[(colon + 1)..])).Select(picture => $"{input[..colon]}:{picture}:")];
    }

    static List<string> ForCommand(string input)
    {
        int blank = input.IndexOf(' ');
        if (blank < 0) return [.. ChatCommandSystem.CommandNames.Where(name => Begins(name, input)).Order().Select(static name => WantsName(name) ? name + " " : name)];
        string command = input[..blank], start = input[blank..].TrimStart();
        if (!WantsName(command)) return [];
        IEnumerable<string> names = command.Equals(Swap, StringComparison.OrdinalIgnoreCase)
            ? Characters.All.Select(static character => character.Name).Order(StringComparer.OrdinalIgnoreCase)
            : MultiplayerSession.PeerIds().Select(MultiplayerSession.PlayerName);
        return [.. names.Where(name => name.Length > 0 && Begins(name, start)).Select(name => $"{command} {name}").Distinct()];
    }

    static bool WantsName(string command) => wantNames.Contains(command, StringComparer.OrdinalIgnoreCase);

    static bool Begins(string name, string start) => name.StartsWith(start, StringComparison.OrdinalIgnoreCase);
}
