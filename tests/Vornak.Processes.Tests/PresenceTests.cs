using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Vornak.Tests.Presence;

namespace Vornak.Tests.Processes;

public sealed partial class PresenceTests
{
    [GeneratedRegex(@"Plaza: udp port (\d+)")]
    private static partial Regex Plaza();

    [Fact]
    public void Players_without_a_lobby_meet_in_the_plaza()
    {
        using Party party = new();
        // The port is known only from the server's own output, so the test waits for that line and
        // takes the digits from the first group.
        string port = Plaza().Match(party.Server.WaitForLine(Plaza())).Groups[1].Value;
        Player ann = party.Join("Ann"), bob = party.Join("Bob");
        party.Until("the menu stands", () => !ann.Sees().IsLoading && !bob.Sees().IsLoading);
        ann.Does($"plaza {port} Ann");
        bob.Does($"plaza {port} [밥]");
        // Nobody is in his own list, hence a count of 1 for two visitors. The count is tested
        // first, so the name is looked up only in a list that has an entry.
        party.Until("they see each other at the entrance", () => ann.Sees().Plaza is { Count: 1 } hers && Math.Abs(hers["[Vornak] [밥]"]) < 1 && bob.Sees().Plaza is { Count: 1 });
        ann.Does("hold D");
        party.Until("Ann runs to the wall", () => bob.Sees().Plaza!["[Vornak] Ann"] > 30);
        bob.Does("scene LevelSelect");
        party.Until("Bob has gone", () => ann.Sees().Plaza is { Count: 0 });
    }

    [Fact]
    public void Friends_read_in_Discord_what_is_played_and_join_from_there()
    {
        using Party party = new();
        using DiscordStandIn anns = new(party.RuntimeFolder("Ann")), bobs = new(party.RuntimeFolder("Bob"));
        Player ann = party.Join("Ann"), bob = party.Join("Bob");
        ann.Does("presence 42");
        bob.Does("presence 42");
        party.Until("they are in the menu", () => Reads(anns, "In main menu", "Chooses level") && Reads(bobs, "In main menu", "Chooses level"));
        ann.Does("scene arena");
        party.Until("Ann plays", () => Reads(anns, "Base", "arena"));
        ann.Does("create Den --pvp --max-players 5");
        party.Until("she has a lobby", () => Reads(anns, "PVP", "arena"));
        JsonNode lobby = anns.Activities[^1];
        Assert.Equal("[1,5]", lobby["party"]!["size"]!.ToJsonString());
        // Counted before Bob joins: his coming may add one activity, and a second one with the
        // same content would fail the last check.
        int told = anns.Activities.Length;
        // Bob is never told the lobby's name. The secret from Ann's last activity, handed to his
        // game as Discord would, has to lead him there.
        bobs.Say(1, new JsonObject { ["cmd"] = "DISPATCH", ["evt"] = "ACTIVITY_JOIN", ["data"] = new JsonObject { ["secret"] = lobby["secrets"]!["join"]!.GetValue<string>() } }.ToJsonString());
        party.Until("Bob is in her lobby", () => bob.Sees().IsInLobby && bob.Sees().Names.ContainsValue("Ann"));
        party.Until("all read that", () => anns.Activities[^1]["party"]!["size"]!.ToJsonString() == "[2,5]");
        Assert.Equal(told + 1, anns.Activities.Length);
    }

    /// <summary>
    /// Only the newest activity counts, so a text that has since been replaced does not match;
    /// before the first one the answer is false.
    /// </summary>
    static bool Reads(DiscordStandIn discord, string details, string state) =>
        discord.Activities is [.., { } last] && last["details"]!.GetValue<string>() == details && last["state"]!.GetValue<string>() == state;
}
