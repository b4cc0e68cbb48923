/*
 * Tests the table of players shown while Tab is held and the board that follows a mission. Scores
 * of others come in as PlayerPerformancePacket, and the tests read the finished text back from the
 * one label that contains a given heading or name. The column tests need no lobby and measure a
 * written line directly.
 */
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Mobile;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Hud;

public sealed class ScoreTableTests : MirrorGame
{
    void BeginWithHud(params LobbyPart[] parts)
    {
        // The parts must be in place before Begin, which starts the lobby with them.
        this.parts = parts;
        Begin();
        new SceneObject("Hud").Add<MultiplayerHud>();
        Run(0.1f);
    }

    /// <summary>
    /// Null means that it is not shown. Two matches throw, so a heading must be found in one label
    /// only.
    /// </summary>
    static string? Table(string heading) => Find.All<Label>().SingleOrDefault(label => label.Text.Contains(heading))?.Text;

    [Theory]
    [InlineData("Kai")]
    [InlineData("<size=99>WWWWWWWWWWWWWWWWWWWWWWWWWWWW")]
    [InlineData("한국어 이름 <b>")]
    [InlineData("🦝🦝🦝🦝🦝🦝🦝🦝🦝🦝🦝🦝🦝🦝🦝🦝")]
    public void No_name_moves_a_column(string name)
    {
        PlainLabel table = new SceneObject("Table").Add<PlainLabel>();
        (table.Tags, table.FontSize) = (true, 18);
        // Equal widths mean that whatever follows the name starts at the same place. The names try
        // length, markup, wide letters and characters made of two UTF-16 units.
        Assert.Equal(Width("Ann"), Width(name));

        float Width(string who)
        {
            // The bar at the end makes trailing spaces count towards the width.
            table.Text = ScoreLine.Monospace(new ScoreLine(5, who, 42, "").Write(hasPing: true) + "|");
            return table.PreferredSize.X;
        }
    }

    [Fact]
    public void Koreans_read_the_same_columns_in_Korean()
    {
        string english = ScoreLine.Header(hasPing: true);
        VornakLocalizationRuntime.SetLanguage("ko");
        string korean = ScoreLine.Header(hasPing: true);
        // Set back before the checks, so that a failed one does not leave later tests in Korean.
        VornakLocalizationRuntime.SetLanguage("en");
        Assert.DoesNotMatch("[A-Za-z]{2}", korean);
        // The columns are laid out by characters, so the same index means the same place.
        Assert.Equal(english.IndexOf("RANK", StringComparison.Ordinal), korean.IndexOf("랭 크", StringComparison.Ordinal));
    }

    [Fact]
    public void The_key_shows_all_players_by_their_teams()
    {
        (rules.Teams, rules.TeamsCfg) = (true, "Red:red;Blue:#00F");
        BeginWithHud(new TeamSystem(), new ScoreboardSystem());
        TeamSystem.Choose("Red");
        Join(Mirrored);
        others.Tell(Mirrored, new TeamPacket(Mirrored, "Red"));
        others.Tell(Mirrored, new PlayerPerformancePacket(0, new(3, 1, 1, 0, 2, 5, 5)));
        Run(0.1f);
        Assert.Null(Table("PLAYER"));
        ScriptedInput.Hold(Key.Tab);
        Run(0.1f);
        string[] lines = Table("PLAYER")!.Split('\n');
        ScriptedInput.Release(Key.Tab);
        Run(0.1f);
        Assert.Null(Table("PLAYER"));
        // The Blue team has nobody in it and still gets its heading, which is the last of the
        // seven lines.
        Assert.Equal(7, lines.Length);
        Assert.Contains("RED  0", lines[2]);
        Assert.StartsWith("[HOST] Ann ", lines[3]);
        // The dash is a ping not known yet, and the 2 is the fifth number of the packet sent
        // above.
        Assert.Matches(@"^Ben +-    0    2    0\.75    0\.33    0\.50 ", lines[4]);
        Assert.Contains("BLUE  0", lines[6]);
    }

    [Fact]
    public void All_players_of_a_full_lobby_are_in_the_picture()
    {
        BeginWithHud();
        // The host is number 1, so IDs 2 to 64 fill the lobby to 64.
        for (ushort id = 2; id <= 64; id++) others.Send(id, new HelloPacket($"Player {id}"));
        Until(static () => MultiplayerSession.PlayerCount == 64);
        ScriptedInput.Hold(Key.Tab);
        Run(0.1f);
        Label table = Find.All<Label>().Single(static label => label.Text.Contains("Player 64 "));
        ScriptedInput.Release(Key.Tab);
        // The text hangs from the top of its box, so its lower end is the top less the height it
        // needs. That end has to be on the screen, at most 100 above the bottom.
        Assert.InRange(table.Transform.PointToWorld(new(0, table.Box.Area.Max.Y - table.PreferredSize.Y)).Y, 0, 100);
    }

    [Fact]
    public void The_last_words_of_a_lobby_outlive_it_but_no_table_does()
    {
        BeginWithHud(new ScoreboardSystem());
        // Tab stays down past the shutdown, so the table goes because the lobby ended and not
        // because the key was let go.
        ScriptedInput.Hold(Key.Tab);
        MultiplayerHud.AddSystemMessage("Host closed the lobby.");
        Run(0.5f);
        Assert.NotNull(Table("PLAYER"));
        MultiplayerSession.Shutdown();
        Run(0.1f);
        ScriptedInput.Release(Key.Tab);
        Assert.Equal((null, true), (Table("PLAYER"), Table("Host closed the lobby.") != null));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_host_is_on_the_board_only_if_he_plays(bool plays)
    {
        parts = [new ScoreboardSystem()];
        BeginAsGuest();
        new SceneObject("Hud").Add<MultiplayerHud>();
        if (plays) others.Tell(Host, new IdentityPacket("Ann", "Enemies/BaseEnemy"));
        Run(0.1f);
        MissionManager.main!.FinishMission();
        Run(1.2f);
        // Proves that the board is up, as otherwise a missing host would say nothing.
        Assert.NotNull(Table("Ben "));
        Assert.Equal(plays, Table("[HOST] Ann ") != null);
    }

    [Fact]
    public void After_a_mission_the_board_stays_as_it_is()
    {
        BeginWithHud(new ScoreboardSystem());
        Join(Mirrored);
        others.Tell(Mirrored, new PlayerPerformancePacket(0, new(1, 1, 0, 0, 7, 5, 5)));
        Run(0.1f);
        MissionManager.main!.FinishMission();
        // The last word comes late.
        Run(0.5f);
        // The board waits between 0.5 and 1.2 seconds after the end of the mission, and a score
        // that comes in meanwhile still counts. Here 7 becomes 8 in time, while the 9 and the
        // farewell come too late to change the row.
        Assert.Null(Table("MISSION LEADERBOARD"));
        others.Tell(Mirrored, new PlayerPerformancePacket(0, new(1, 1, 0, 0, 8, 5, 5)));
        Run(0.7f);
        Assert.NotNull(Table("MISSION LEADERBOARD"));
        string row = Table("Ben ")!;
        Assert.Contains("  8  ", row);
        others.Tell(Mirrored, new PlayerPerformancePacket(0, new(1, 1, 0, 0, 9, 5, 5)));
        others.Tell(Mirrored, DisconnectPacket.ClientClosed());
        Run(0.5f);
        Assert.Equal(row, Table("Ben "));
    }
}
