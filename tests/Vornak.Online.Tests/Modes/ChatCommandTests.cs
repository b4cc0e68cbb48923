/*
 * Types chat commands as a player would and compares the answers, then looks at what became of the
 * body, the species or the lobby. Say hands a line to ChatCommandSystem and collects the answer
 * through Read, which empties the queue of chat lines. Whatever is still waiting there would
 * therefore be taken for part of the next answer, so some tests read it away first.
 */
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Menu;
using Vornak.Online;
using Vornak.Tests.Players;
using VornakMultiplayer;

namespace Vornak.Tests.Modes;

public sealed class ChatCommandTests : MirrorGame
{
    /// <summary>What this player reads since the last time.</summary>
    static string Read()
    {
        // Gives an empty text if nothing is waiting, which is also how a command without an answer
        // shows.
        List<string> lines = [];
        while (MultiplayerSession.TryTakeChat(out _, out _, out string line)) lines.Add(line);
        return string.Join('\n', lines);
    }

    /// <summary>
    /// A line that TryHandle turns down is ordinary talk, marked here with a text no command
    /// answers.
    /// </summary>
    static string Say(string line) => ChatCommandSystem.TryHandle(line) ? Read() : "(said)";

    [Fact]
    public void Commands_act_and_answer_whoever_types_them()
    {
        // Without a lobby even a known command is not handled.
        Assert.Equal("(said)", Say("/kill"));
        Begin();
        Join(Mirrored);
        // Besides waiting for Ben, this uses up the line about his coming.
        Until(static () => Read().Contains("Ben joined the game."));
        Run(0.1f);
        // The name must match as a whole but in any case: /scaled is not /scale, while /ME works
        // and its text is trimmed. A scale of 3.5 lies above 3.0 and brings the usage. The line
        // stands in both tuples so that a failure names it.
        foreach ((string line, string answer) in ((string, string)[])
        [
            ("hello", "(said)"), ("/scaled 2", "(said)"), ("/kill me", "(said)"), ("/me", "Usage: /me &lt;text&gt;"), ("/ME  waves ", "Ann waves"),
            ("/scale 3.5", "Usage: /scale &lt;0.25-3.0&gt;"), ("/scale 1.5", "Character scale set to 1.5."), ("/swap nobody", "Usage: /swap &lt;character name&gt;"),
            ("/swap shark", "Ann will respawn as Shark."), ("/tp Zoe", "Player Zoe is not in the lobby."), ("/ban Ben", "Only the lobby host can use /ban."),
            ("/spawn", "Teleported to a map spawn point."), ("/changeteam", "Teams are disabled in this lobby."), ("/clearblood", "")
        ]) Assert.Equal((line, answer), (line, Say(line)));
        Assert.Equal((1.5f, "Enemies/SharkEnemy"), (Own.characterScale, LocalPlayerReplication.CharacterPrefab));

        // An action asked for by another peer is told under his name, not under this player's.
        Assert.True(ChatCommandSystem.TryBroadcastActionRequest(Mirrored, "/me sings"));
        Assert.Equal("Ben sings", Read());
        Say("/kill");
        Assert.False(Own.isAlive);
        Say("/kick ben");
        Assert.False(MultiplayerSession.HasPeer(Mirrored));
    }

    [Fact]
    public void Who_swaps_while_he_is_dead_comes_back_as_that()
    {
        (rules.AllowRespawn, rules.RespawnTime) = (true, "1");
        Begin();
        Say("/kill");
        Assert.Equal((false, 0), (Own.isAlive, Own.health));
        Say("/swap shark");
        // Slightly longer than the respawn time of 1 second.
        Run(1.2f);
        Assert.Equal((true, "Enemies/SharkEnemy"), (Own.isAlive, LocalPlayerReplication.ResolveCharacterPrefab(Own)));
    }

    [Fact]
    public void A_guest_reads_that_nobody_can_go_to_the_dead()
    {
        BeginAsGuest();
        others.Send(Host, new IdentityPacket("Ann", "Enemies/BaseEnemy"));
        Mirror(Host);
        // Drops the lines that came with the lobby.
        Read();
        Assert.Equal("Teleporting to ann...", Say("/tp ann"));
        // Only the mirrored body is marked dead; the peer is still there, so the answer differs
        // from that for an unknown name.
        NetworkAvatarManager.RemoteBodyForPeer(Host)!.isAlive = false;
        Assert.Equal("Player ann is unavailable.", Say("/tp ann"));
    }

    [Fact]
    public void Who_swaps_keeps_his_species_when_the_lobby_comes_back_to_the_menu()
    {
        Begin();
        Say("/swap shark");
        SceneLoader.main!.LoadScene(MainMenuManager.Scene);
        Run(1);
        MainMenuManager menu = Find.First<MainMenuManager>()!;
        // The menu's selection must agree with the stored species, or it would show another one
        // than is played.
        Assert.Equal(("Enemies/SharkEnemy", "Enemies/SharkEnemy"), (LocalPlayerReplication.CharacterPrefab, menu.characters[menu.charIndex].prefabPath));
    }

    [Fact]
    public void Add_ons_bring_commands_of_their_own()
    {
        string heard = "";
        // The handler throws when it gets no text. The bare /dance below must still count as
        // handled, and what was heard before must stay.
        MultiplayerApi.RegisterChatCommand("/dance", steps => heard = steps.Length > 0 ? steps : throw new InvalidOperationException());
        Begin();
        Assert.True(ChatCommandSystem.TryHandle("/dance  two steps "));
        Assert.True(ChatCommandSystem.TryHandle("/dance"));
        Assert.Equal("two steps", heard);
        // Refused are a name without a slash, a slash alone, a name with a space, and one that
        // differs from a registered name only in case.
        foreach (string faulty in (string[])["dance", "/", "/two steps", "/DANCE"])
            Assert.ThrowsAny<ArgumentException>(() => MultiplayerApi.RegisterChatCommand(faulty, static _ => { }));
    }
}
