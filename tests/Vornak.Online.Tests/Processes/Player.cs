using System.Text.Json;
using System.Text.RegularExpressions;

namespace Vornak.Tests.Processes;

/// <summary>One game without a window that does what the test says.</summary>
public sealed partial class Player(string name, PartyProcess process)
{
    public sealed record Count(int Different, int MoreThanOnce);

    /// <summary>A player in the level.</summary>
    public sealed record Body(string Character, float X, float Y, bool IsRight);

    /// <summary>What the player sees.</summary>
    /// <param name="Speeds">Of the player whom he watches, sideways, in each frame since then.</param>
    public sealed record View(
        string Status, bool IsHosting, bool IsInLobby, string ActiveTransport, ushort Id, Dictionary<ushort, string> Names, Dictionary<ushort, int> Pings,
        List<string> Scenes, bool IsLoading, string Level, string Settings, Dictionary<ushort, Count> Numbers,
        Dictionary<ushort, Body> Bodies, List<float> Speeds, int Errors, int Megabytes);

    public string Name => name;
    public PartyProcess Process => process;

    public void Does(string order) => process.Say(order);

    public View Sees()
    {
        process.Say("state");
        return JsonSerializer.Deserialize<View>(process.WaitForLine(Report()))!;
    }

    [GeneratedRegex("^{\"Status\"")]
    private static partial Regex Report();
}
