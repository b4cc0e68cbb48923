/*
 * Checks how kills, deaths and other results are counted, and how deaths are told in the chat. As
 * host, the local game receives packets from scripted peers and decides what to believe. As guest,
 * it sends its own results and takes the table from the host. Tell sends a packet and lets a
 * moment pass, after which ScoreboardSystem is asked for the totals. The last two tests leave the
 * table aside and look at the wording of the death messages.
 */
using Vornak.Engine.Platform;
using Vornak.Game;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Modes;

public sealed class ScoreTests : MirrorGame
{
    /// <summary>
    /// Scores differ only in kills and damage dealt, so comparing two whole records comes down to
    /// these two.
    /// </summary>
    static PlayerPerformance Score(int kills = 0, float dealt = 0) => new(3, 1, 1, kills, 2, dealt, 10);

    void Tell(ushort sender, IGamePacket packet)
    {
        // Each branch passes the packet on under its own type. Anything but these two kinds fails
        // at the cast.
        if (packet is PlayerKillPacket kill) others.Tell(sender, kill);
        else others.Tell(sender, (PlayerPerformancePacket)packet);
        Run(0.04f);
    }

    [Fact]
    public void The_host_counts_each_kill_once_and_believes_players_only_about_themselves()
    {
        rules.Pvp = true;
        parts = [new ScoreboardSystem()];
        Begin();
        Join(2);
        Join(3);
        // A player reports about himself with id 0. The claimed 50 kills are dropped, as the host
        // counts those, while the 20 damage are kept.
        Tell(2, new PlayerPerformancePacket(0, Score(kills: 50, dealt: 20)));
        Assert.Equal(Score(dealt: 20), ScoreboardSystem.ForPlayer(2));
        // Player 3 speaks for player 2, and then player 2 reports a negative number and one that
        // is no number. The score from before must stand.
        Tell(3, new PlayerPerformancePacket(2, Score(dealt: 999)));
        Tell(2, new PlayerPerformancePacket(0, Score(dealt: -1)));
        Tell(2, new PlayerPerformancePacket(0, Score(dealt: float.NaN)));
        Assert.Equal(Score(dealt: 20), ScoreboardSystem.ForPlayer(2));

        // He dies once, whatever he says, nobody kills himself, and who is not there kills nobody.
        foreach (ushort killer in (ushort[])[2, 2, 3, 9]) Tell(3, new PlayerKillPacket(killer));
        // The sender is the one who died and the packet names the killer. Of the four reports only
        // the first counts, so player 2 has one kill.
        Assert.Equal((1, true, false, 0), (ScoreboardSystem.KillsFor(2), ScoreboardSystem.IsMvp(2), ScoreboardSystem.IsMvp(3), ScoreboardSystem.KillsFor(9)));

        others.Tell(2, DisconnectPacket.ClientClosed());
        Run(0.04f);
        Assert.Equal(default, ScoreboardSystem.ForPlayer(2));
    }

    [Fact]
    public void A_kill_streak_ends_when_the_killer_dies()
    {
        rules.Pvp = true;
        parts = [new ScoreboardSystem()];
        Begin();
        Join(3);
        Join(Mirrored);
        Mirror();
        string said = "";
        for (int kill = 1; kill <= 6; kill++)
        {
            Tell(3, new PlayerKillPacket(Mirrored));
            Run(0.6f);
            // The last ten characters of a line are the count and the closing tag, as in
            // "3!</color>".
            while (MultiplayerSession.TryTakeChat(out _, out _, out string line))
                if (line.Contains("streak")) said += $"{kill}: {line[^10..]}|";
            if (kill != 3) continue;
            // A copy of the local player's state, marked dead, kills the puppet after the third
            // kill. The count then starts over, so the sixth kill is again announced as a streak
            // of 3.
            others.Send(Mirrored, new LocalPlayerReplication().SerializeState(Own, 0) with { IsAlive = false });
            Until(static () => !Puppet!.isAlive);
        }
        Assert.Equal("3: 3!</color>|6: 3!</color>|", said);
    }

    [Fact]
    public void A_guests_pause_menu_counts_whom_he_has_killed()
    {
        parts = [new NetworkAvatarManager.KillEffects()];
        BeginAsGuest();
        others.Tell(Host, new SettingsPacket());
        // The count is kept in the settings and may not begin at zero, so only the increase is
        // checked.
        int before = Settings.GetInt("kills");
        others.Tell(Host, new KillScreenEffectPacket());
        Run(0.1f);
        GameManager.main.pauseCooldown = -1;
        GameManager.main.Pause();
        Assert.Equal($"{before + 1} kills", GameManager.main.killsText.Text);
    }

    [Fact]
    public void A_guest_sees_the_hosts_table_and_keeps_it_over_automatic_restarts()
    {
        parts = [new ScoreboardSystem()];
        BeginAsGuest();
        others.Tell(Host, new SettingsPacket());
        Run(0.04f);
        ushort own = MultiplayerSession.LocalPeerId;
        LocalPlayerReplication.KillLocalPlayer(PlayerDeathCause.SelfKill);
        // As in a zone that kills in each step whoever lies there.
        Own.Death();
        Run(1.1f);
        // KillLocalPlayer and the second call of Death must add up to one death.
        Assert.Equal(1, ScoreboardSystem.ForPlayer(own).Deaths);
        PacketReader told = others.Expect(PacketType.PlayerPerformance).Fields;
        Assert.Equal(0, PlayerPerformancePacket.Read(ref told).PlayerId);
        Tell(Host, new PlayerPerformancePacket(own, Score(kills: 3)));
        Tell(Host, new PlayerPerformancePacket(Host, Score(kills: 4)));
        Tell(Host, new PlayerPerformancePacket(9, Score(kills: 9)));
        // Player 9 isn't in the session, so his 9 kills don't take the first place from the host
        // with 4.
        Assert.Equal((3, 4, true), (ScoreboardSystem.KillsFor(own), ScoreboardSystem.KillsFor(Host), ScoreboardSystem.IsMvp(Host)));
        // An automatic restart keeps the table and the hits of the scene before, while one by hand
        // clears both. The hits are set again in each pass, so the final 0 can't come from a lack
        // of hits.
        foreach (bool isAutomatic in (bool[])[true, false])
        {
            MissionManager.main!.hitShots = 5;
            others.Send(Host, new ScenePacket("LevelLoader", isAutomatic ? 2 : 3, true, isAutomatic, 0, ""));
            Until(static () => MultiplayerSession.TryTakeScene(out _, out _, out _, out _, out _));
            Play();
            Assert.Equal(isAutomatic ? 4 : 0, ScoreboardSystem.KillsFor(Host));
            Run(1.1f);
            Assert.Equal(isAutomatic ? 5 : 0, ScoreboardSystem.ForPlayer(own).Hits);
        }
    }

    [Theory]
    [InlineData(PlayerDeathCause.Unknown, "Ann", "Pistol")]
    [InlineData(PlayerDeathCause.Unknown, "Ann", "")]
    [InlineData(PlayerDeathCause.Unknown, "", "")]
    [InlineData(PlayerDeathCause.Telekinesis, "", "")]
    [InlineData(PlayerDeathCause.Explosion, "Ann", "")]
    public void Each_death_has_a_line_without_gaps(PlayerDeathCause cause, string killer, string weapon)
    {
        // Many tries with the same arguments, so that a wording which comes up only now and then
        // is met too.
        for (int i = 0; i < 50; i++)
        {
            string line = KillMessageService.Create(cause, "<b>Ben", killer, weapon);
            // A percent sign would be a placeholder nobody filled, and an empty colour tag a name
            // that is missing.
            Assert.DoesNotContain("%", line);
            Assert.DoesNotContain("></color>", line);
            Assert.Contains("&lt;b&gt;Ben", line);
            // In the chat, too.
            Assert.Contains("&lt;b&gt;Ben", string.Concat(SystemChat.FormatColored(line)));
            // A second line would read as words of his own.
            string longest = new('W', 32);
            Assert.Single(SystemChat.FormatColored(KillMessageService.Create(cause, longest, killer + longest, weapon)));
        }
    }

    [Fact]
    public void Who_is_kicked_to_death_was_not_shot_with_bare_hands()
    {
        Begin();
        Join(Mirrored);
        Mirror();
        DamageRecord.Of(Own).HurtBy(Puppet!, GameManager.main.unarmedWep.name);
        List<string> lines = [];
        for (int i = 0; i < 50; i++)
        {
            NetworkAvatarManager.AnnounceDeath(Own);
            while (MultiplayerSession.TryTakeChat(out _, out _, out string line)) lines.Add(line);
        }
        // Without this check the next one would also pass if no message had come at all.
        Assert.Contains(lines, static line => line.Contains("Ben"));
        Assert.DoesNotContain(lines, static line => line.Contains("Unarmed"));
    }
}
