/*
 * Checks what a host's rules do to bodies and levels, and in what order and number his guests read
 * chat lines. Those lines wait in a queue: SendDueLines lets the next one go, and only after the
 * one before has been received. The tests therefore wait with AwaitReceipts, send, and then read
 * with Heard, which takes one packet for one guest. The server tests cast votes straight through
 * HeadlessLobbyService.
 */
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class LobbyRuleTests : MirrorGame
{
    [Fact]
    public void Who_bears_more_is_down_at_the_same_share_of_it_until_he_leaves()
    {
        rules.HealthFactor = "4";
        Begin();
        Run(0.1f);
        Join(Mirrored);
        Mirror();
        Assert.Equal((Own.maxHealth, Own.health), (Puppet!.maxHealth, Puppet.health));
        (float most, float down) = (Own.maxHealth, Own.dyingStateTreshold);
        MultiplayerSession.Shutdown();
        Run(0.1f);
        Assert.Equal((4 * Own.maxHealth, 4 * Own.dyingStateTreshold), (most, down));
        Assert.True(down > 0);
    }

    [Fact]
    public void Without_npcs_there_is_nobody_to_fight()
    {
        rules.NoNpcs = true;
        Begin();
        // One of them comes near only later.
        Play([.. ((float[])[8, 300]).Select(static (x, i) => new LevelPart(new(x, 1.1f), 0, "Enemies/BaseEnemy") { id = i + 1, activId = 1, team = "badguys" })]);
        Run(0.5f);
        Assert.Equal([Own], Find.All<BodyScript>(includeInactive: true));
        Assert.Equal(0, MissionManager.main!.totalEnemyCount);
    }

    /// <summary>Packets overtake one another, and a heading in the middle of its list says nothing.</summary>
    [Fact]
    public void Guests_read_what_the_host_has_changed_line_by_line()
    {
        Begin();
        Join(Mirrored);
        // Takes the line about joining out of the way.
        Assert.Contains("joined", Heard());
        // Forty names and 39 semicolons make 279 characters, more than the 230 that go into one
        // line. The text is put together before the rule is changed, while it still holds the old
        // sequence.
        string chain = string.Join(';', Enumerable.Repeat("Garand", 40)), chained = $"GG Sequence: {rules.GGSequence} to {chain}";
        (rules.Pvp, rules.Teams, rules.GGSequence) = (true, true, chain);
        MultiplayerSession.UpdateHostSettings(rules, rules.Parse(8));
        foreach (string line in (string[])["Lobby settings changed:", "PvP Enabled: Off to On", "Teams: Off to On", chained[..230], chained[230..]])
        {
            AwaitReceipts();
            // Nothing may go out by itself; each line needs its own call, or two of them could
            // change places on the way.
            Assert.False(others.HasCome(PacketType.Chat));
            MultiplayerSession.SendDueLines();
            Assert.Equal(line, Heard());
        }
    }

    static void AwaitReceipts()
    {
        while (MultiplayerSession.PeerIds().Any(static peer => MultiplayerSession.HasPendingReliablePacket(peer, PacketType.Chat))) Thread.Yield();
    }

    string Heard()
    {
        PacketReader said = others.Expect(PacketType.Chat).Fields;
        return ChatPacket.Read(ref said).Text;
    }

    [Fact]
    public void Nobody_reads_what_came_of_a_vote_before_the_vote()
    {
        const ushort third = 3;
        using HeadlessLobbyService server = new(null!, ["-headlessLobby"]);
        Begin();
        Join(Mirrored);
        Join(third);
        // Three lines for two arrivals: the first guest hears of himself and of the second, the
        // second only of himself.
        for (int i = 0; i < 3; i++) Assert.Contains("joined", Heard());
        foreach (ushort voter in (ushort[])[Mirrored, third]) Assert.True(server.TryHandleLobbyChatCommand(voter, "!vote change campaign99"));
        // With two guests, both have to vote. The scene does not exist, so the vote passes and the
        // failure follows as a line of its own.
        foreach (string line in (string[])
            ["Vote change to campaign99: 1/2.", "Vote change to campaign99: 2/2.", "Vote passed: change to campaign99.", "Could not load scene: there is no scene campaign99"])
        {
            AwaitReceipts();
            Assert.False(others.HasCome(PacketType.Chat));
            MultiplayerSession.SendDueLines();
            // Each line comes twice, once for each guest.
            Assert.Equal([line, line], [Heard(), Heard()]);
        }
    }

    [Fact]
    public void Whoever_floods_a_server_with_votes_leaves_it_little_to_tell()
    {
        using HeadlessLobbyService server = new(null!, ["-headlessLobby"]);
        Begin();
        Join(Mirrored);
        Join(3);
        for (int i = 0; i < 3; i++) Assert.Contains("joined", Heard());
        // A thousand votes for different scenes, far more than may wait to be told.
        for (int i = 0; i < 1000; i++) server.TryHandleLobbyChatCommand(Mirrored, $"!vote change {i}");
        int told = 0;
        // Counts rounds, including the last one in which nothing came. A result of 2 thus means
        // one line told, and the upper bound is one more than the number that may wait.
        for (bool any = true; any; told++)
        {
            MultiplayerSession.SendDueLines();
            AwaitReceipts();
            for (any = false; others.HasCome(PacketType.Chat); any = true) Heard();
        }
        Assert.InRange(told, 2, MultiplayerSession.MostLinesDue + 1);
    }
}
