/*
 * Plays whole missions on a flat floor and checks the rank, the texts and the saved scores at the
 * end. Enemy and Exit supply the level parts; in Exit a zone for the player's team and a special
 * trigger share an id, so that walking in ends the mission. The graded test goes all the way with
 * mouse and keys, with Shoot for the killing, while the others call FinishMission or set the
 * counters themselves to reach one case. Results are read from MissionManager.main and from
 * Settings, so a level must have begun before either is looked at.
 */
using System.Globalization;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Npc;
using Vornak.Player;
using Vornak.Weapons;

namespace Vornak.Tests.Game;

/// <summary>A shooting range with an exit, played with mouse and keys.</summary>
public sealed class RankTests
{
    /// <summary>Whoever shoots well is graded by how many are left; the best ranks ask for more than that.</summary>
    [Theory]
    [InlineData("D", 2, 1, 2, false, "Your performance is undesirable.")]
    [InlineData("C", 5, 4, 2, false, "You can do better.")]
    [InlineData("B", 8, 7, 2, false, "Not terrible.")]
    [InlineData("A", 11, 10, 2, false, "Not bad.")]
    [InlineData("S", 3, 3, 0, false, "Kill all for rank U\n& don't die twice")]
    [InlineData("U", 3, 3, 1, false, "Finish on brutal mode for rank X")]
    [InlineData("X", 3, 3, 1, true, "Well done.")]
    public void A_mission_is_graded_by_what_the_player_did(string rank, int enemies, int kills, int swapsLeft, bool isBrutal, string hint)
    {
        // The lower ranks each leave one enemy alive, so the share decides: 1 of 2 is D, 4 of 5 is
        // C, 7 of 8 is B and 10 of 11 is A. With all dead, no swap left gives S, one left gives U,
        // and brutal mode turns that into X. The difficulty is set before the level begins.
        Settings.SetInt("difficulty", isBrutal ? 1 : 0);
        Played.BeginOnFloor([.. Enumerable.Range(0, enemies).SelectMany(Enemy), .. Exit]);
        double start = Time.Now - 0.2;
        GameManager.main.swapAmount = swapsLeft;
        MissionManager mission = MissionManager.main!;
        BodyScript[] targets = [.. Find.All<BodyScript>().Where(static body => body.team != BodyScript.PlayersTeam)];
        Assert.Equal($"Enemies: {enemies}/{enemies}", mission.killsText.Text);
        // They stand still, so that only the player decides.
        foreach (AIScript brain in Find.All<AIScript>()) brain.Active = false;

        int wounds = Shoot(targets, kills);
        Assert.Equal($"Enemies: {enemies - kills}/{enemies}", mission.killsText.Text);
        ScriptedInput.Hold(Key.A);
        // At most 500 frames of 0.02, thus 10 seconds, to walk to the exit. If he does not arrive,
        // the loop still ends and the checks below fail.
        for (int i = 0; i < 500 && !mission.finished; i++) Played.Run(0.02f);
        ScriptedInput.Release(Key.A);

        Assert.Equal((rank, hint), (mission.finalRankText.Text, mission.finalToNextText.Text));
        // The dead are counted from the bodies at this moment, so one who died after Shoot
        // returned is expected in the text as well.
        Assert.Equal(targets.Count(static body => !body.isAlive) + $"/{enemies} kills", mission.finalKillsText.Text);
        // A shot that goes through a corpse first does not count.
        Assert.InRange(mission.hitShots, kills, wounds);
        // For example, 3 hits and 1 miss give 75%.
        Assert.Equal($"Accuracy: {Maths.Round(100f * mission.hitShots / (mission.hitShots + mission.missedShots))}%", mission.shotsText.Text);
        float seconds = float.Parse(mission.timeText.Text.Split(' ')[0], CultureInfo.InvariantCulture);
        Assert.Equal(Time.Now - start, seconds, 0.2);
        // Ranks are saved as numbers from 1 for D to 7 for X, so that a better one is also the
        // greater one.
        Assert.Equal("DCBASUX".IndexOf(rank, StringComparison.Ordinal) + 1, Settings.GetInt("LevelLoaderscore"));
    }

    [Fact]
    public void A_worse_day_takes_no_rank_away_and_the_end_leads_to_the_menu()
    {
        // 5 stands for S. The only enemy is still alive when the mission ends, which is worth
        // less, so the saved number must stay.
        Settings.SetInt("LevelLoaderscore", 5);
        Played.BeginOnFloor([.. Enemy(0), .. Exit]);
        MissionManager.main!.missionIndexToLoad = 3;
        MissionManager.main.progressToSet = 4;
        MissionManager.main.FinishMission();
        Assert.Equal((5, 4), (Settings.GetInt("LevelLoaderscore"), Settings.GetInt("progress")));

        // Whoever jumps through the exit still sees the results.
        ScriptedInput.Tap(Key.Space);
        Played.Run(1.1f);
        // The first tap came just as the results appeared and must not skip them; the same key
        // works once 1.1 have passed.
        Assert.False(SceneLoader.main?.isLoading);
        ScriptedInput.Tap(Key.Space);
        // The tap has to be handled before the loop asks for isLoading, or the loop would end
        // before loading began.
        Played.Run(0.1f);
        while (SceneLoader.main!.isLoading) Played.Run(0.02f);
        MainMenuManager menu = Find.First<MainMenuManager>()!;
        Played.Run(0.1f);
        Assert.Equal((1, "Belt Dropdown", "Press SPACE to start"), (menu.currentScreen, menu.curName.Text, menu.startText.Text));
    }

    [Fact]
    public void The_results_show_alone_also_to_whom_dies_at_the_end_or_has_hidden_the_display()
    {
        Played.BeginOnFloor(Exit);
        ScriptedInput.Tap(Key.F2);
        Played.Run(0.1f);
        PlayerScript.player!.bodyScript.Death();
        MissionManager.main!.FinishMission();
        Played.Run(1.5f);
        // The results must be visible although the display was hidden with F2 before, and the
        // player's own canvas must stay away.
        Assert.True(MissionManager.main.finishScreen.Get<Image>()!.IsActive && MissionManager.main.Transform.Child(0).Owner.Get<Canvas>()!.IsActive);
        Assert.False(PlayerScript.player.mainCanvas.IsActive);

        // Nor do they shine through the pause menu.
        GameManager.main.Pause();
        Played.Run(0.1f);
        // The key that leaves the results must do nothing while the pause menu covers them.
        ScriptedInput.Tap(Key.Space);
        Played.Run(0.1f);
        Assert.False(MissionManager.main.finishScreen.IsActive || SceneLoader.main is { isLoading: true });
        GameManager.main.UnPause();
        Played.Run(0.1f);
        Assert.True(MissionManager.main.finishScreen.IsActive);
    }

    /// <summary>A body may slide into the exit, or run on from there and fall.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Time_passes_as_usual_behind_the_results_whenever_the_player_dies(bool diesFirst)
    {
        Played.BeginOnFloor(Exit);
        void Die()
        {
            PlayerScript.player!.bodyScript.Death();
            Played.Run(0.5f);
        }
        if (diesFirst) Die();
        MissionManager.main!.FinishMission();
        // Gives any slowing of time by the death or the end of the mission a chance to wear off.
        Played.Run(2);
        Assert.Equal(1, Time.Scale, 0.05f);
        if (!diesFirst) Die();
        // A death before the end is counted, one behind the results is not.
        Assert.Equal((1, diesFirst ? 1 : 0), (MathF.Round(Time.Scale, 1), Settings.GetInt("deaths")));
    }

    [Fact]
    public void Slow_motion_ends_with_the_mission()
    {
        Played.BeginOnFloor(Exit);
        PlayerScript player = PlayerScript.player!;
        // Filled by hand so that Q has something to spend.
        player.slowmoBar = 10;
        ScriptedInput.Tap(Key.Q);
        Played.Run(0.5f);
        Assert.True(player.inSlowmo);
        MissionManager.main!.FinishMission();
        Played.Run(2);
        Assert.Equal(1, Time.Scale, 0.05f);
    }

    [Fact]
    public void Two_heads_with_one_shot_are_no_more_than_all()
    {
        Played.BeginOnFloor([.. Enemy(0), .. Exit]);
        MissionManager mission = MissionManager.main!;
        (mission.hitShots, mission.headShots) = (5, 7);
        mission.FinishMission();
        Assert.Equal("Headshot ratio: 100%", mission.headshotsText.Text);
    }

    [Fact]
    public void What_friends_hit_is_not_the_players_merit()
    {
        // Number -2 gives 5, which puts the friend 3 in front of the enemy at 8; only his team is
        // changed.
        LevelPart[] friend = Enemy(-2);
        friend[0].team = BodyScript.PlayersTeam;
        Played.BeginOnFloor([.. friend, .. Enemy(0)]);
        foreach (AIScript brain in Find.All<AIScript>()) brain.Active = false;
        BodyScript shooter = Find.All<BodyScript>().Single(static body => !body.isPlayer && body.team == BodyScript.PlayersTeam);
        BodyScript victim = Find.All<BodyScript>().Single(static body => body.team != BodyScript.PlayersTeam);
        shooter.Arm(Resources.Load<WeaponPreset>("Pistol")!);
        for (int frame = 0; frame < 500 && victim.isAlive; frame++)
        {
            // The angle is renewed in each frame because the head moves, also when a shot has hurt
            // him.
            shooter.armRotation = shooter.ArmAngleTo(victim.limbs[BodyScript.Head].Transform.Position);
            // The first shot comes after 19 frames of aiming, then one every 0.4 seconds.
            if (frame % 20 == 19) shooter.Shoot();
            Played.Run(0.02f);
        }
        // Without a dead victim the zeros below would prove nothing.
        Assert.False(victim.isAlive);
        Assert.Equal((0, 0), (MissionManager.main!.damageDealt, MissionManager.main.headShots));
    }

    [Fact]
    public void Whoever_takes_a_body_that_stands_in_the_exit_is_out()
    {
        Played.BeginOnFloor([new(new(-25, 0.9f), 0, "Enemies/BaseEnemy") { id = 1, team = "badguys" }, .. Exit]);
        // An enemy in the zone does not end the mission, since it answers only to the player's
        // team.
        Assert.False(MissionManager.main!.finished);
        GameManager.main.Switch(Find.All<BodyScript>().Single(static body => !body.isPlayer).limbs[BodyScript.Head]);
        // No time passes after the switch: taking the body must itself count as entering, because
        // he was already inside and will not cross the border.
        Assert.True(MissionManager.main.finished);
    }

    /// <summary>With bare hands, further away than they see.</summary>
    static LevelPart[] Enemy(int number)
    {
        // Number 0 stands at 8, number 1 at 9.5, number 10 at 23, all on the side away from the
        // exit.
        Vector2 place = new(8 + 1.5f * number, 0.9f);
        return [new(place, 0, "Enemies/BaseEnemy") { id = 1, team = "badguys" }, new(place, 0, "Enemies/Armer")];
    }

    /// <summary>So far away that nobody is kicked into it.</summary>
    static LevelPart[] Exit =>
    [
        new(new(-25, 2), 0, "Building/Triggers/ActivateZone") { id = 4, team = BodyScript.PlayersTeam, size = new(2, 4) },
        new(new(-25, 4), 0, "Building/Triggers/Special") { id = 4, activId = 3 },
    ];

    /// <summary>At the head of the next one, until so many have fallen. Returns how many shots hurt somebody.</summary>
    static int Shoot(BodyScript[] targets, int kills)
    {
        BodyScript me = PlayerScript.player!.bodyScript;
        me.Arm(Resources.Load<WeaponPreset>("Pistol")!);
        // All kinds are filled, so that no rank fails for want of ammunition.
        for (int type = 0; type < me.ammoAmount.Count; type++) me.ammoAmount[type] = 99;
        Played.Run(1);
        int wounds = 0;
        // The limit of 10000 frames is 200 seconds of play. If it is reached, fewer have fallen
        // and the caller's check of the enemies left fails.
        for (int frame = 0; frame < 10000 && MissionManager.main!.killAmount < kills; frame++)
        {
            // Needs somebody alive: kills may not exceed the number of targets, or there would be
            // no next one to aim at.
            BodyScript next = targets.Where(static body => body.isAlive).MinBy(body => Vector2.Distance(body.Transform.Position, me.Transform.Position))!;
            ScriptedInput.Point(Camera.Main!.WorldToScreen(next.limbs[BodyScript.Head].Transform.Position));
            // The first shot falls in frame 10, then one every 20 frames, which leaves time to
            // turn to the next head.
            if (frame % 20 == 10) ScriptedInput.Tap(Key.Mouse0);
            (float health, int shots) = (targets.Sum(static body => body.health), Settings.GetInt("shotsFired"));
            // Exactly one frame, so that a loss of health can be matched with the shot fired in
            // it.
            Loop.RunFrame(0.02f);
            // Health is summed over all targets, so a shot through two bodies counts once. A loss
            // of 5 or less is not taken for a wound.
            if (Settings.GetInt("shotsFired") > shots && targets.Sum(static body => body.health) < health - 5) wounds++;
        }
        return wounds;
    }
}
