/*
 * Plays custom levels within a multiplayer session and checks what the session adds to them:
 * starting places by team, suggestions sent to the host, the editor button in the pause menu, and
 * the best rank per level. The session tests first set rules and parts where they need them, then
 * begin as host or guest, and advance time by running frames. PlaySpawns loads a level whose
 * starting places stand 20 units apart, so that Place can tell from the player's position alone
 * where he started.
 */
using System.Numerics;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Players;

namespace Vornak.Tests.Levels;

public sealed class LobbyLevelTests : MirrorGame
{
    /// <summary>
    /// The places stand at x = 20, 40, 60 and 80, so Red owns 1 and 3, Blue owns 2, and 4 belongs
    /// to no team.
    /// </summary>
    static readonly LevelPart[] spawns = [.. ((string[])["Red", "Blue", "Red", ""]).Select(static (team, i) => new LevelPart(new(20 * (i + 1), 0.9f), 0, "Building/PlayerSpawn") { team = team })];

    /// <summary>
    /// Rounding forgives a small drift after the start: x = 41.3 still gives 2.
    /// </summary>
    static int Place => (int)MathF.Round(Own.Transform.Position.X / 20);

    static void PlaySpawns()
    {
        SceneLoader.PlayLevel(new Level { parts = [new(new(0, -1), 0, "Building/WhiteTile") { size = new(400, 2) }, .. spawns] }.Write());
        // Loading advances only with frames. The cap of 1000 ends the wait if it never finishes.
        for (int i = 0; i < 1000 && SceneLoader.main!.isLoading; i++) Vornak.Engine.Scenes.Loop.RunFrame(0.02f);
        Run(0.2f);
    }

    [Fact]
    public void Each_team_starts_at_its_own_places_and_comes_back_there()
    {
        (rules.Teams, rules.TeamsCfg, rules.RespawnAtStart, rules.AllowRespawn, rules.RespawnTime) = (true, "Red:red;Blue:#00F", true, true, "1");
        parts = [new TeamSystem(), new CustomLevelSpawnSelection()];
        Begin();
        Run(0.04f);
        PlaySpawns();
        // Without a team he waits where nobody belongs, until he has chosen one.
        Assert.Equal(4, Place);
        TeamSystem.Choose("Blue");
        Run(0.1f);
        Assert.Equal(2, Place);
        TeamSystem.ChangeTeam();
        Run(0.1f);
        TeamSystem.Choose("Red");
        Run(0.1f);
        Assert.Contains(Place, (int[])[1, 3]);
        // The chosen team must outlast a new load of the level, so he isn't asked to choose again
        // here.
        PlaySpawns();
        Assert.Contains(Place, (int[])[1, 3]);
        // At 150 units from his start he can't be at place 1 or 3 unless the respawn brings him
        // back.
        Own.Transform.Root.Position += new Vector2(150, 0);
        Run(0.1f);
        Own.Death();
        Until(static () => Own is { isAlive: true });
        Assert.Contains(Place, (int[])[1, 3]);
    }

    [Fact]
    public void A_suggestion_reaches_the_host_unless_it_is_too_large()
    {
        BeginAsGuest();
        // 500,000 characters stay below 512 KB, which is 524,288; the doubled code further down
        // doesn't.
        string code = new('a', 500_000);
        MultiplayerSession.SuggestCustomLevel(code, 3);
        (ushort target, PacketReader fields) = others.Expect(PacketType.CustomLevelSuggestion);
        Assert.Equal((Host, code, 3), (target, fields.ReadBinaryString(), fields.ReadInt32()));
        Assert.Equal("The level is larger than 512 KB.", Assert.Throws<InvalidDataException>(() => MultiplayerSession.SuggestCustomLevel(code + code, 3)).Message);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Only_the_host_is_offered_the_way_back_to_the_editor(bool isHost)
    {
        if (isHost) Begin();
        else BeginAsGuest();
        GameManager.main.canGoToEditor = true;
        // Pause is called only once the cooldown has run below zero.
        Until(static () => GameManager.main.pauseCooldown < 0);
        GameManager.main.Pause();
        Assert.Equal((true, isHost), (GameManager.main.paused, GameManager.main.editorButton.Active));
    }

    [Fact]
    public void The_best_rank_stays_with_the_level_in_which_it_was_reached()
    {
        string first = CustomLevelProgress.GetHash("first"), second = CustomLevelProgress.GetHash("second");
        // Record writes to whichever level is active. A worse rank after S and the unknown "?"
        // after D change nothing, and with an empty hash active even X is not kept.
        foreach ((string level, string rank) in ((string, string)[])[(first, "S"), (first, "A"), ("", "X"), (second, "D"), (second, "?")])
        {
            CustomLevelProgress.SetActive(level);
            CustomLevelProgress.Record(rank);
        }
        Assert.Equal(("S", "D", null), (CustomLevelProgress.RankOf(first)?.Letter, CustomLevelProgress.RankOf(second)?.Letter, CustomLevelProgress.RankOf("")?.Letter));
    }
}
