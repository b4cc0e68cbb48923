/*
 * Turns directory answers into values and lobby entries. Members parses the text into a
 * dictionary, Text reads a member as a string, and the typed readers parse that string again, so a
 * number or flag sent in quotes reads the same as a bare one. ParseAndSortLobbies builds the list
 * from these readers.
 */
using System.Globalization;

namespace Vornak.Online;

/// <summary>Reads the answers of lobby directories. What is missing or makes no sense reads as empty, 0 or the default.</summary>
static class DirectoryJson
{
    /// <summary>
    /// A root that is no object gives an empty dictionary, so callers need no null check and later
    /// find the id missing.
    /// </summary>
    public static IDictionary<string, object?> Members(string answer) =>
        MiniJson.Deserialize(answer) as IDictionary<string, object?> ?? new Dictionary<string, object?>();

    public static string Text(IDictionary<string, object?> json, string name) =>
        json.TryGetValue(name, out object? value) ? Convert.ToString(value, CultureInfo.InvariantCulture) ?? "" : "";

    /// <summary>One short line, whatever a stranger has written.</summary>
    static string Line(IDictionary<string, object?> json, string name, int most = 64)
    {
        string text = Text(json, name);
        // Cut first, then each break or tab becomes one space, so the result never exceeds the
        // limit; "a\r\nb" ends up with two spaces.
        return string.Join(' ', text[..Math.Min(text.Length, most)].Split('\r', '\n', '\t'));
    }

    /// <summary>
    /// Going through double accepts "3.0" and drops fractions toward zero: 7.9 gives 7. NaN,
    /// infinity and 3000000000 fail the range test and give 0, so the cast cannot overflow.
    /// </summary>
    public static int Int(IDictionary<string, object?> json, string name) =>
        double.TryParse(Text(json, name), NumberStyles.Float, CultureInfo.InvariantCulture, out double value) && Math.Abs(value) <= int.MaxValue ? (int)value : 0;

    /// <summary>
    /// The fallback also stands in for a value that is present but unreadable, such as "1".
    /// </summary>
    public static bool Bool(IDictionary<string, object?> json, string name, bool absent = false) =>
        bool.TryParse(Text(json, name), out bool value) ? value : absent;

    /// <summary>
    /// TryParse accepts any number that fits, even one that names no mode; IsDefined turns that
    /// into Relay.
    /// </summary>
    public static ConnectionMode Mode(string name) =>
        Enum.TryParse(name, ignoreCase: true, out ConnectionMode mode) && Enum.IsDefined(mode) ? mode : ConnectionMode.Relay;

    /// <summary>The reason that a directory gave, out of the whole failure.</summary>
    public static string GetDirectoryErrorMessage(string message)
    {
        if (string.IsNullOrWhiteSpace(message)) return "unknown error";
        int start = message.IndexOf('{');
        try
        {
            // From 'Directory request failed (HTTP 403): {"error":"Full"}' the slice starts at the
            // brace and yields "Full".
            if (start >= 0 && Text(Members(message[start..]), "error") is var reason && !string.IsNullOrWhiteSpace(reason)) return reason;
        }
        // An answer that is no JSON is shown as it is.
        catch (FormatException) { }
        return message;
    }

    /// <summary>A list of lobbies, or an object that holds one. Without an id there is no way into a lobby.</summary>
    public static List<LobbyInfo> ParseAndSortLobbies(string json)
    {
        object? answer = MiniJson.Deserialize(json);
        // Without a "lobbies" member this sets answer to null, and the next line returns an empty
        // list.
        if (answer is IDictionary<string, object?> holder) holder.TryGetValue("lobbies", out answer);
        if (answer is not List<object?> listed) return [];
        // Entries that are no objects are dropped. The sort is stable, so lobbies of equal name
        // keep the directory's order.
        return [.. listed.OfType<IDictionary<string, object?>>().Select(Lobby).Where(static l => l.id.Length > 0).OrderBy(static l => l.name, StringComparer.OrdinalIgnoreCase)];
    }

    /// <summary>
    /// The id stays uncut because joining sends it back in the path. The server is left empty here;
    /// AskDirectory fills it in before the lobby is listed.
    /// </summary>
    static LobbyInfo Lobby(IDictionary<string, object?> json) => new()
    {
        id = Text(json, "id"), name = Line(json, "name"), hostName = Line(json, "hostName", 32), map = Line(json, "map"),
        players = Int(json, "players"), maxPlayers = Int(json, "maxPlayers"), modVersion = Line(json, "modVersion", 16),
        hasPassword = Bool(json, "hasPassword"), brutalMode = Bool(json, "brutalMode"), pvp = Bool(json, "pvp"),
        propHunt = Bool(json, "propHunt"), gunGame = Bool(json, "gunGame"), canGrab = Bool(json, "canGrab"),
        grabOnlyUnconscious = Bool(json, "grabOnlyUnconscious"), allowRespawn = Bool(json, "allowRespawn"),
        respawnTime = Int(json, "respawnTime"), numberOfLives = Int(json, "numberOfLives"), blackout = Bool(json, "blackout"),
        restrictLight = Bool(json, "restrictLight"), respawnAtStart = Bool(json, "respawnAtStart"),
        playerCollisions = Bool(json, "playerCollisions"), cheats = Bool(json, "cheats"), allowSwap = Bool(json, "allowSwap", absent: true),
        teams = Bool(json, "teams"), hostP2P = Bool(json, "HostP2P") || Bool(json, "hostP2P"), connectionMode = Mode(Text(json, "connectionMode"))
    };
}
