/*
 * Starts three games that talk over a line which loses, doubles and delays messages, and waits
 * until all agree on names, rules and scene.
 */
namespace Vornak.Tests.Processes;

/// <summary>Several games on one machine. These tests wait for real time, and no others do.</summary>
public sealed class LobbyTests
{
    [Fact]
    public void Players_meet_over_a_bad_line_and_see_the_same()
    {
        using Party party = new("--loss 10 --twice 2 --delay 40-120 --seed 1");
        Player ann = party.Join("Ann"), bob = party.Join("Bob"), eve = party.Join("Eve");
        Player[] all = [ann, bob, eve];
        ann.Does("create Den --pvp --lives 3 --max-players 5");
        bob.Does("join Den");
        eve.Does("join Den");
        party.Until("all know each other's names and the same rules", () =>
        {
            // Each check asks every game afresh. Names are sorted before comparing, since each
            // game may list them in its own order.
            Player.View[] views = [.. all.Select(static p => p.Sees())];
            return views.All(v => v.Names.Values.Order().SequenceEqual(["Ann", "Bob", "Eve"]) && v.Settings == views[0].Settings && v.Scenes[^1] == "LevelSelect");
        });
    }
}
