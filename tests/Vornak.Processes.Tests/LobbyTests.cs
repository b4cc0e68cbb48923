/*
 * Plays whole sessions with separate processes: a Party starts the server, Join and StartGame add
 * games, Does sends an order, and Sees asks a game for its present state. An order returns before
 * it has taken effect, so party.Until polls for the effect before the next step relies on it.
 * InSamePlace is the usual goal of such a wait, while a bare Assert stands where something must
 * hold at that very moment. Each test makes a Party of its own, so lobby names and ids do not
 * carry over.
 */
using System.Diagnostics;
using Vornak.Engine.Scenes;
using Vornak.Levels;

namespace Vornak.Tests.Processes;

/// <summary>Several games on one machine. These tests wait for real time, and no others do.</summary>
public sealed class LobbyTests
{
    /// <summary>A level that nobody has, with so many characters that no packing makes shorter.</summary>
    static string NewLevel(Party party, int characters = 0)
    {
        Level level = Level.Read(File.ReadAllText(Path.Combine(Resources.Folder, "levels", "arena.json")));
        // The 32 random hex digits make each level new, even with no further characters. The rest
        // is drawn from 64 characters, which is 6 bits each, so 2,000,000 of them cannot be packed
        // below about 1,500,000 bytes.
        level.parts[0].team = Random.Shared.GetHexString(32) + new string(Random.Shared.GetItems<char>("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789+-", characters));
        return party.NewFile(level.Write());
    }

    [Fact]
    public void Over_a_bad_line_players_meet_follow_their_host_and_lose_no_message()
    {
        using Party party = new("--loss 10 --twice 2 --delay 40-120 --seed 1");
        Player ann = party.Join("Ann"), bob = party.Join("Bob"), eve = party.Join("Eve"), max = party.Join("Max");
        Player[] all = [ann, bob, eve];
        ann.Does("create Den --pvp --lives 3 --max-players 5");
        bob.Does("join Den");
        eve.Does("join Den");
        party.Until("all know each other's names and the same rules", () =>
        {
            // One snapshot of each player serves both comparisons. Names are sorted because a
            // dictionary promises no order.
            Player.View[] views = [.. all.Select(static p => p.Sees())];
            return views.All(v => v.Names.Values.Order().SequenceEqual(["Ann", "Bob", "Eve"]) && v.Settings == views[0].Settings);
        });

        ushort bobs = bob.Sees().Id, eves = eve.Sees().Id;
        // The numbers run both ways while the large level is on its way and Max joins, so small
        // messages, a big transfer and a newcomer compete on the bad line.
        bob.Does($"numbers {eves} 2000 200");
        eve.Does($"numbers {bobs} 2000 200");
        ann.Does($"level {NewLevel(party, 2_000_000)}");
        max.Does("join Den");
        // Numbers is kept by sender. Until the first one arrives the default is null, which merely
        // makes the comparison false. Count(2000, 0) means 2000 different numbers and none that
        // came twice.
        party.Until("each number has come once", () => bob.Sees().Numbers.GetValueOrDefault(eves) == new Player.Count(2000, 0)
            && eve.Sees().Numbers.GetValueOrDefault(bobs) == new Player.Count(2000, 0));
        party.Until("everybody is in the level", () => InSamePlace([.. all, max], "LevelLoader"));

        ann.Does("restart");
        // The third scene tells the restart from what was there before: LevelSelect, LevelLoader,
        // LevelLoader. InSamePlace alone would be true already, since neither scene nor level
        // changes.
        party.Until("the host restarts", () => ann.Sees().Scenes.Count == 3);
        party.Until("everybody restarts", () => ((Player[])[bob, eve, max]).All(static p => p.Sees().Scenes.Count == 3) && InSamePlace([.. all, max], "LevelLoader"));
        foreach (string order in (string[])[$"level {NewLevel(party)}", "scene arena", "scene LevelSelect"])
        {
            // Counted before the order is given; afterwards the new scene might be in the count
            // already, and the wait would never end.
            int before = ann.Sees().Scenes.Count;
            ann.Does(order);
            party.Until($"the host follows \"{order}\"", () => ann.Sees().Scenes.Count > before);
            // The host's own last scene is the goal, because an order need not name it: "level"
            // with a file leads to LevelLoader.
            string place = ann.Sees().Scenes[^1];
            party.Until($"everybody is in {place}", () => InSamePlace([.. all, max], place));
        }
        // Gives a late, repeated scene change time to show up. The exact list below would then be
        // one entry too long.
        Thread.Sleep(2000);
        string[] way = ["LevelSelect", "LevelLoader", "LevelLoader", "LevelLoader", "arena", "LevelSelect"];
        Assert.All([.. all, max], player => Assert.Equal(way, player.Sees().Scenes));
        Assert.All([.. all, max], player => Assert.Equal(0, player.Sees().Errors));
    }

    [Fact]
    public void A_large_level_reaches_the_fast_before_the_slow_and_who_is_cut_off_makes_room()
    {
        using Party party = new("--delay 3:100 --loss 3:5 --ids 2");
        Player doomed = party.Join("Doomed"), host = party.Join("Host"), guest = party.Join("Guest");
        doomed.Does("create Ruin");
        host.Does("create Inn");
        guest.Does("join Inn");
        // Both must be listed before the kills. Otherwise "Ruin" would count as gone further down
        // without ever having been there.
        party.Until("both lobbies are listed", () => party.PlayersListed("Ruin") == 1 && party.PlayersListed("Inn") == 2);
        doomed.Process.Kill();
        guest.Process.Kill();
        Stopwatch since = Stopwatch.StartNew();

        party.Server.Say("ids 64");
        Player ann = party.Join("Ann"), fast = party.Join("Fast"), slow = party.Join("Slow"), late = party.Join("Late");
        ann.Does("create Den");
        fast.Does("join Den");
        // Waiting for each id in turn fixes who is 2 and who is 3. The delays are set for 3, so
        // the slow one must be the third to come in.
        party.Until("the fast one is in", () => fast.Sees() is { Id: 2, IsInLobby: true });
        slow.Does("join Den");
        party.Until("the slow one is in", () => slow.Sees() is { Id: 3, IsInLobby: true });
        party.Server.Say("delay 3:2000");
        ann.Does($"level {NewLevel(party, 6_200_000)}");
        party.Until("the fast one plays", () => InSamePlace([ann, fast], "LevelLoader"));
        // Holds only if the host lets the fast one begin without waiting for the rest. The same
        // check after the late one shows that a newcomer can overtake a transfer that is still
        // going on.
        Assert.Equal("LevelSelect", slow.Sees().Scenes[^1]);
        late.Does("join Den");
        party.Until("the late one plays", () => InSamePlace([ann, late], "LevelLoader"));
        Assert.Equal("LevelSelect", slow.Sees().Scenes[^1]);
        // With the long delay gone, the slow one can finish within the limit of the last wait.
        party.Server.Say("delay 3:100");

        party.Until("the dead guest is gone", () => party.PlayersListed("Inn") == 1);
        Assert.True(since.Elapsed.TotalSeconds > 25, "A player is given up too soon.");
        Player heir = party.Join("Heir");
        heir.Does("join Inn");
        // Id 2 has to be free again for this, so the wait above for the dead guest to leave the
        // list comes first.
        party.Until("the next one has his id and is answered", () => heir.Sees() is { Id: 2, IsInLobby: true });
        heir.Does("say Good evening");
        party.Until("he is heard", () => host.HasRead("Heir: Good evening"));
        party.Until("the dead host's lobby is gone", () => party.PlayersListed("Ruin") == null);
        party.Until("the slow one plays", () => InSamePlace([ann, slow], "LevelLoader"));
    }

    [Fact]
    public void Neighbours_talk_directly_also_while_something_large_is_on_its_way()
    {
        using Party party = new();
        Player ann = party.Join("Ann"), bob = party.Join("Bob");
        ann.Does("create Den --connection Auto");
        bob.Does("join Den");
        party.Until("a direct link stands", () => ann.Sees().ActiveTransport == "AUTO: P2P" && bob.Sees().ActiveTransport == "AUTO: P2P");
        // Read only once the direct link stands, so that what the relay carried until then is not
        // counted.
        long relayed = party.BytesForwarded;
        for (int i = 0; i < 4; i++) ann.Does($"big {bob.Sees().Id} 3000000");
        ann.Does($"numbers {bob.Sees().Id} 50 1000");
        ann.Does("say Mind your head");
        party.Until("Bob hears her", () => bob.HasRead("Ann: Mind your head"));
        party.Until("all have come", () => bob.Sees().Numbers.GetValueOrDefault(ann.Sees().Id) == new Player.Count(50, 0));
        // Four times 3,000,000 makes 12,000,000; a fiftieth of it, 240,000, may still pass through
        // the relay for other traffic. Had the big ones gone that way, the sum would be far above.
        Assert.InRange(party.BytesForwarded - relayed, 0, 12_000_000 / 50);
    }

    [Fact]
    public void A_host_changes_the_rules_bans_a_player_and_closes_the_lobby()
    {
        using Party party = new();
        Player ann = party.Join("Ann"), bob = party.Join("Bob"), eve = party.Join("Eve");
        ann.Does("create Den --password sesame");
        bob.Does("join Den");
        party.Until("nobody comes in without the password", () => bob.Sees().Status == "Could not join lobby: Incorrect password.");
        ann.Does("update --cheats --max-players 3");
        // Bob and Eve join only after this, so that they meet the changed rules from the start.
        party.Until("the list knows the new rules", () => ann.Sees().Status == "Lobby settings updated.");
        bob.Does("join Den sesame");
        eve.Does("join Den sesame");
        party.Until("they play by the new rules", () => eve.Sees() is { IsInLobby: true } seen && seen.Settings == bob.Sees().Settings && seen.Settings.Contains("CheatsEnabled = True"));

        eve.Does("leave");
        party.Until("one has left", () => party.PlayersListed("Den") == 2);
        ann.Does("ban Bob");
        party.Until("the other one must go", () => !bob.Sees().IsInLobby && party.PlayersListed("Den") == 1);
        // The password is right this time, so only the ban can keep him out. Eve, who left by
        // herself, gets in with the same words.
        bob.Does("join Den sesame");
        party.Until("he does not come back", () => bob.Sees().Status == "Could not join lobby: You are banned from this lobby.");
        eve.Does("join Den sesame");
        party.Until("the first one may", () => eve.Sees().IsInLobby);
        ann.Does("close");
        party.Until("the lobby is gone for all", () => party.PlayersListed("Den") == null && !eve.Sees().IsInLobby);
        Assert.Equal("Host closed the lobby.", eve.Sees().Status);
    }

    [Fact]
    public void A_server_without_a_window_keeps_its_pace_and_obeys_its_operator()
    {
        using Party party = new();
        PartyProcess server = party.StartGame("host", "-headlessLobby", "-headlessMap", NewLevel(party), "--master", party.DirectoryAddress, "--name", "Arena", "--operator", "Ann");
        Player[] all = [party.Join("Ann"), party.Join("Bob"), party.Join("Eve")];
        foreach (Player player in all) player.Does("join Arena");
        // Four names for three players, since the server's own game counts as one.
        party.Until("three play in the arena", () => InSamePlace(all, "LevelLoader") && all.All(static p => p.Sees().Names.Count == 4));

        party.Until("the server makes 50 steps a second", () =>
        {
            // Asked anew in each round, because the pace may need a while to settle. One matching
            // line in all the output is enough.
            all[1].Does("say !tps");
            return server.HasSaid("TPS: 50 |");
        });
        all[1].Does("say !vote restart");
        // With three players voting, two votes are needed. The second is written in capitals,
        // which must make no difference.
        party.Until("one vote is not enough", () => all[0].HasRead("Vote restart: 1/2."));
        all[2].Does("say !VOTE RESTART");
        party.Until("the level begins again", () => all.All(static p => p.Sees().Scenes.Count == 3) && InSamePlace(all, "LevelLoader"));

        all[0].Does("say !stop");
        party.Until("a name alone makes no operator", () => all[0].HasRead("Only the lobby operator can stop the server."));
        // The server keeps the code in its own folder, so whoever can read it there proves more
        // than a name does.
        string code = File.ReadAllText(party.FileOf("host", "operator.txt"));
        all[0].Does($"say !operator {code}");
        all[0].Does("say !stop");
        Assert.Equal(0, server.WaitForEnd());
        // Asked once and without a wait: the lobby must be off the list by the time the process
        // has ended.
        Assert.Null(party.PlayersListed("Arena"));
        Assert.False(all[1].HasRead(code));
        party.Until("all are back in the menu", () => InSamePlace(all, "LevelSelect"));
    }

    [Theory]
    [InlineData("No option \"--livs\". There are: --scene NAME, ", "--no-window", "--for", "0", "--LIVES", "3", "--no-pvp", "--livs", "3")]
    [InlineData("\"x\" is no number of seconds.", "--no-window", "--for", "x")]
    [InlineData("Something is missing: --for SECONDS", "--no-window", "--for")]
    public void Who_mistypes_an_option_reads_what_is_wrong(string complaint, params string[] arguments)
    {
        using Party party = new();
        PartyProcess game = party.StartGame("game", arguments);
        Assert.Equal(1, game.WaitForEnd());
        Assert.True(game.HasSaid(complaint), game.Story);
    }

    static bool InSamePlace(Player[] players, string scene)
    {
        Player.View[] views = [.. players.Select(static p => p.Sees())];
        // The last scene must match, be fully loaded and hold the same level as the first
        // player's. Needs at least one player, and a scene in each list.
        return views.All(v => v.Scenes[^1] == scene && !v.IsLoading && v.Level == views[0].Level);
    }
}
