/*
 * Plays small levels built in code and checks what becomes of the player and his surroundings: new
 * bodies after death, sleeping characters, damage numbers, the pause menu and weather. A test
 * begins a level through Played, feeds it with ScriptedInput, Activation or direct changes to live
 * objects, and steps it with Played.Run before it looks at the outcome. Most of the tests about
 * death kill the player, wait, move the corpse if need be and leave the rest to PullTogether, so
 * that only the place of the new body remains to be checked.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Npc;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Tests.Game;

public sealed class GameManagerTests
{
    static GameManager Game => GameManager.main;
    /// <summary>
    /// Looked up anew at each use: after a new body is pulled together this is another object, so a
    /// test that needs the corpse must keep it in a local beforehand.
    /// </summary>
    static BodyScript Me => PlayerScript.player!.bodyScript;

    /// <summary>
    /// A height of 0.9 is also where the levels below put the player's spawn over a floor whose top
    /// is at 0.
    /// </summary>
    static LevelPart Enemy(float x) => new(new(x, 0.9f), 0, "Enemies/BaseEnemy") { id = 1, team = "badguys" };

    /// <summary>
    /// The short run lets the game handle the key before the caller looks at the result.
    /// </summary>
    static void Tap(Key key)
    {
        ScriptedInput.Tap(key);
        Played.Run(0.1f);
    }

    /// <summary>
    /// Limbs have positions of their own, so they are set along with the torso; otherwise parts of
    /// the corpse would stay where it died.
    /// </summary>
    static void MoveTo(BodyScript dead, Vector2 place)
    {
        foreach (LimbScript limb in dead.limbs) limb.Transform.Position = place;
        dead.mainTorso.Transform.Position = place;
    }

    /// <summary>
    /// Expects a player who has been dead for a while, since R does nothing right after death. The
    /// 6 that pass before the check matter: a body put together in a fire or under a press would be
    /// dead again by then, so even a test that checks no position learns whether the place was fit
    /// to live in.
    /// </summary>
    static void PullTogether(BodyScript dead)
    {
        Game.swapAmount = 0;
        Tap(Key.R);
        Played.Run(6);
        Assert.True(Me.isAlive && Me != dead);
    }

    [Fact]
    public void Without_swaps_left_a_dead_player_pulls_a_new_body_together_again_and_again()
    {
        Played.BeginOnFloor(Enemy(3));
        Game.swapAmount = 0;
        // The enemy's brain is switched off so that it cannot interfere with the player between
        // the steps.
        foreach (AIScript brain in Find.All<AIScript>()) brain.Active = false;
        for (int death = 0; death < 2; death++)
        {
            BodyScript dead = Me;
            // While the player lives, R must leave him in his body.
            Tap(Key.R);
            Assert.Same(dead, Me);
            dead.Death();
            Played.Run(0.2f);
            // Meant for the magazine.
            Tap(Key.R);
            // About 0.3 after death the key is still ignored and the advice hidden, so a player
            // who was about to reload does not give up his body by accident.
            Assert.Equal((dead, false), (Me, PlayerScript.player!.reformText.Active));
            Played.Run(3);
            Assert.True(PlayerScript.player.reformText.Active);
            Tap(Key.R);
            Assert.NotSame(dead, Me);
            Assert.Equal(("goodguys", true, 0, false), (Me.team, Me.isAlive, Game.swapAmount, PlayerScript.player.reformText.Active));
            Played.Run(6);
            // The second round starts from a body that was itself pulled together, so it must be
            // fully usable by now.
            Assert.Equal(RagdollState.FullControl, Me.controlState);
        }
    }

    [Fact]
    public void Only_who_sees_somebody_alive_is_told_to_click_on_him()
    {
        Played.BeginOnFloor(Enemy(3), Enemy(25));
        foreach (AIScript brain in Find.All<AIScript>()) brain.Active = false;
        // Sorted by position, so others[0] is the enemy at 3 and others[1] the one at 25, whatever
        // order Find returns.
        BodyScript[] others = [.. Find.All<BodyScript>().Where(static body => body != Me).OrderBy(static body => body.Transform.Position.X)];
        Me.Death();
        Played.Run(3);
        // The enemy at 3 is in sight, so the advice is to click. Once he is dead the one at 25
        // still lives but is too far to be seen, and the advice changes to the key; brought to -3,
        // he turns it back.
        Assert.Equal((true, false), Told());
        others[0].Death();
        Played.Run(0.1f);
        Assert.Equal((false, true), Told());
        others[1].Transform.Position = new(-3, 0.9f);
        Played.Run(1);
        Assert.Equal((true, false), Told());

        static (bool ToClick, bool ToPressKey) Told() => (PlayerScript.player!.swapAdvice.IsActive, PlayerScript.player.reformText.IsActive);
    }

    [Fact]
    public void Whoever_fell_out_of_the_level_pulls_a_new_body_together_where_he_last_had_room_to_lie()
    {
        // The plate reaches from -5 to 5 with its top at 0, and the start is above its middle.
        LevelPart plate = new(new(0, -1), 0, "Building/WhiteTile") { size = new(10, 2) }, start = new(new(0, 0.9f), 0, "Building/PlayerSpawn");
        LevelPart slope = new(new(-8, 2), -40, "Building/WhiteTile") { size = new(8, 1) };
        Played.Begin(new Level { parts = [plate, slope, start] }.Write());
        Played.Run(0.2f);
        BodyScript fallen = Me;
        // Two places that carry him but offer no room to lie: the tilted slope, and 4.8, only 0.2
        // from the edge of the plate.
        foreach (Vector2 place in new Vector2[] { new(-8, 3.6f), new(4.8f, 0.9f) })
        {
            fallen.Transform.Position = place;
            Played.Run(0.2f);
            // Proves that he did stand there; otherwise the places might be passed over merely
            // because he was in the air.
            Assert.True(fallen.grounded);
        }
        fallen.Transform.Position = new(9, -50);
        fallen.Death();
        Played.Run(3);
        PullTogether(fallen);
        // Near the start at 0, thus neither on the slope, nor at the edge, nor down where he died.
        Assert.InRange(Me.Transform.Position.X, -1, 1);
        Assert.InRange(Me.Transform.Position.Y, 0, 2);
    }

    [Fact]
    public void Whoever_stands_where_no_new_body_could_lie_leaves_no_garbage()
    {
        Played.BeginOnFloor(new LevelPart(new(1.3f, 5), 0, "Building/Door") { size = new(1, 1), force = new(1.3f, 0.7f) });
        // Whatever is allocated once at the beginning is over before the measurement starts.
        Played.Run(5);
        // This counter only grows, even when garbage is collected, so the difference is all that
        // this thread allocated in between.
        long before = GC.GetAllocatedBytesForCurrentThread();
        Played.Run(5);
        // The clock of the mission.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1000);
    }

    [Fact]
    public void Whoever_was_pressed_into_the_floor_pulls_a_new_body_together_above_it()
    {
        // The floor fills -1 to 0 and the top of the cellar is at -4.5. A corpse at -0.7 is inside
        // the floor, so a search straight down from it would end in the cellar; the range at the
        // end rules that out.
        LevelPart floor = new(new(0, -0.5f), 0, "Building/WhiteTile") { size = new(30, 1) }, cellar = new(new(0, -5), 0, "Building/WhiteTile") { size = new(30, 1) };
        Played.Begin(new Level { parts = [floor, cellar, new(new(0, 0.9f), 0, "Building/PlayerSpawn")] }.Write());
        Played.Run(0.5f);
        BodyScript pressed = Me;
        pressed.Death();
        Played.Run(2);
        MoveTo(pressed, new(5, -0.7f));
        PullTogether(pressed);
        Assert.InRange(Me.Transform.Position.Y, 0, 2);
    }

    [Fact]
    public void Whoever_died_at_the_foot_of_a_wall_pulls_a_new_body_together_beside_it()
    {
        // The face of the wall is at 0, where the floor begins. The corpse is put 0.15 from it,
        // too close for a body to lie centred on that spot.
        LevelPart wall = new(new(-1, 0), 0, "Building/WhiteTile") { size = new(2, 12) }, floor = new(new(5, -0.5f), 0, "Building/WhiteTile") { size = new(10, 1) };
        Played.Begin(new Level { parts = [wall, floor, new(new(3, 0.9f), 0, "Building/PlayerSpawn")] }.Write());
        Played.Run(0.5f);
        BodyScript dead = Me;
        dead.Death();
        Played.Run(2);
        MoveTo(dead, new(0.15f, 0.14f));
        PullTogether(dead);
    }

    [Fact]
    public void Whoever_burned_in_a_furnace_pulls_a_new_body_together_where_he_last_stood_safely()
    {
        // The furnace covers 3.5 to 6.5, and he is set down in its middle; the start at 0 is the
        // last safe ground he knew.
        Played.BeginOnFloor(new LevelPart(new(5, 0.5f), 0, "Building/Furnace") { size = new(3, 1) });
        BodyScript burned = Me;
        burned.Transform.Position = new(5, 0.9f);
        Played.Run(6);
        Assert.False(burned.isAlive);
        PullTogether(burned);
        Assert.InRange(Me.Transform.Position.X, -1, 1);
    }

    [Fact]
    public void Whoever_died_on_a_belt_that_leads_into_a_fire_or_in_a_shallow_one_pulls_a_new_body_together_before_both()
    {
        // The belt covers 10 to 22 and runs towards lower x, straight into the furnace at 8 to 10.
        // A body at 18 would lie well at first and burn later, so the belt is no better a place
        // than the fire itself.
        Played.BeginOnFloor(
            new LevelPart(new(16, 0.25f), 0, "Building/Belt") { size = new(12, 0.5f), force = new(-2, 0) },
            new LevelPart(new(9, 0.25f), 0, "Building/Furnace") { size = new(2, 0.5f) });
        // First a death on the belt, then one in the fire, by the body that came out of the first
        // round.
        foreach (float x in (float[])[18, 9])
        {
            BodyScript dead = Me;
            dead.Transform.Position = new(x, 1.5f);
            Played.Run(0.3f);
            dead.Death();
            Played.Run(3);
            PullTogether(dead);
            Assert.InRange(Me.Transform.Position.X, -1, 5);
        }
    }

    /// <summary>It hangs high, and comes down on whoever lies there.</summary>
    [Theory]
    [InlineData(8)]
    [InlineData(11.7f)]
    public void Whoever_died_under_a_press_or_close_beside_it_pulls_a_new_body_together_where_none_comes_down(float x)
    {
        // The press covers 5 to 11. A corpse at 8 is right under it, one at 11.7 is beside it, but
        // a body lying there could still reach below the edge.
        Played.BeginOnFloor(new LevelPart(new(8, 1), 0, "Building/Door") { id = 3, activId = 5, size = new(6, 2), force = new(8, 6) });
        Activation.Send(3);
        Played.Run(2);
        BodyScript pressed = Me;
        pressed.Death();
        Played.Run(3);
        MoveTo(pressed, new(x, 0.3f));
        PullTogether(pressed);
        Assert.InRange(Me.Transform.Position.X, -1, 1);
    }

    /// <summary>A press, or somebody who waits there, kills each new body before it stands, or it falls out of the world.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(30)]
    public void Whoever_dies_again_at_once_pulls_a_new_body_together_farther_back_each_time(float fall)
    {
        Played.BeginOnFloor();
        Game.swapAmount = 0;
        // A short stay at each place leaves a trail of ground where he stood safely, with the
        // start at 0 before them.
        foreach (float x in (float[])[10, 12, 20])
        {
            Me.Transform.Position = new(x, 0.9f);
            Played.Run(0.2f);
        }
        List<float> places = [];
        for (int death = 0; death < 3; death++)
        {
            Me.Death();
            Played.Run(1);
            // With 30 the corpse is below the level at once, with 0 it stays; the new place must
            // be the same in both cases.
            foreach (LimbScript limb in Me.limbs) limb.Transform.Position -= new Vector2(0, fall);
            Tap(Key.R);
            places.Add(Maths.Round(Me.Transform.Position.X));
        }
        // Each death goes further back along the trail: 20, then 12, then the start. The place at
        // 10, only 2 from 12, is not used.
        Assert.Equal([20, 12, 0], places);
    }

    [Fact]
    public void Characters_sleep_far_from_the_camera_until_it_comes_or_all_are_called()
    {
        Played.BeginOnFloor(Enemy(30), Enemy(60), Enemy(90));
        // The names follow the order of Game.ais, and entries whose character was removed are left
        // out.
        string Awake() => string.Join(' ', Game.ais!.Where(static a => a != null && a.Owner.Active).Select(static a => Maths.Round(a.body.Transform.Position.X)));
        Assert.Equal("30", Awake());
        // Without this the camera would follow the player again and not stay where the test puts
        // it.
        CameraFollow.cam!.active = false;
        Camera.Main!.Transform.Position = new(95, 1);
        Game.ais![0].Owner.Remove();
        Played.Run(0.2f);
        // From 95 the character at 60 is 35 away and wakes, while at the start, with the camera
        // near the player, he slept.
        Assert.Equal("60 90", Awake());
        Camera.Main.Transform.Position = new(-95, 1);
        Played.Run(0.2f);
        Assert.Equal("", Awake());
        Game.EnableAllAis();
        // The one at 30 was removed while still in the list, so waking all must pass over his
        // entry.
        Assert.Equal("60 90", Awake());
    }

    [Fact]
    public void Damage_that_follows_soon_is_added_to_the_same_number()
    {
        Played.BeginOnFloor(Enemy(3));
        BodyScript enemy = Find.All<BodyScript>().Single(static b => b.team == "badguys");
        string[] Shown() => [.. Find.All<DamageNumber>().Select(static n => n.Get<WorldText>()!.Text)];
        Game.DamageNumber(3, 2, 12.5f, enemy);
        // The sum is kept unrounded: 12.5 shows as 12, but two of them as 25 and not 24.
        Assert.Equal(["12"], Shown());
        Played.Run(0.5f);
        Game.DamageNumber(3, 2, 12.5f, enemy);
        Game.DamageNumber(0, 2, 1, Me);
        // Damage to another body gets a number of its own, however soon it follows.
        Assert.Equal(["25", "1"], Shown());
        Played.Run(1);
        // The first number is now 1.5 old, yet the other is gone by 1.3, as the last check shows;
        // so the second hit also renewed its time.
        Assert.Equal(2, Shown().Length);
        Played.Run(0.3f);
        Assert.Empty(Shown());
    }

    [Fact]
    public void The_pause_menu_opens_once_in_a_while_and_closes_at_any_time()
    {
        Played.BeginOnFloor();
        Settings.SetInt("kills", 7);
        Tap(Key.Escape);
        Assert.Equal((true, true, "7 kills"), (Game.paused, Game.pauseMenu.IsActive, Game.killsText.Text));
        Played.Run(1);
        // Time comes to rest gradually, hence the wait and the tolerance.
        Assert.Equal(0, Time.Scale, 0.01f);
        Tap(Key.Escape);
        // The first tap closes the menu, the second comes too soon to open it again.
        Tap(Key.Escape);
        Assert.Equal((false, false), (Game.paused, Game.pauseMenu.IsActive));
        // Long enough for the menu to be allowed again, so that only being observed can keep it
        // shut below.
        Played.Run(2);
        PlayerScript.player!.observed = true;
        Tap(Key.Escape);
        Assert.False(Game.paused);
        PlayerScript.player.observed = false;
        Tap(Key.Escape);
        Assert.True(Game.paused);
    }

    [Fact]
    public void Triggers_bring_fog_and_rain_and_snow_to_whoever_stands_outside()
    {
        LevelPart Weather(int id, int kind) => new(default, 0, "Building/Triggers/Weather") { id = id, activId = kind, force = new(1, 0) };
        // The tile covers 3 to 7 at a height of 4, a roof for the enemy at 5 but not for the
        // player at 0.
        Played.BeginOnFloor(Weather(7, 0), Weather(8, 1), Weather(9, 2), Enemy(5), new(new(5, 4), 0, "Building/WhiteTile") { size = new(4, 1) });
        BodyScript sheltered = Find.All<BodyScript>().Single(static b => b.team == "badguys");
        Played.Run(3.5f);
        // Triggers do nothing until they are called, so whatever falls later comes from the
        // messages.
        Assert.Equal((0, 0, 0), (Game.rain.Count, Game.snow.Count, Me.waterDripAmount));
        Activation.Send(7);
        Activation.Send(8);
        Activation.Send(9);
        Played.Run(3.5f);
        Assert.True(Game.rain.Count > 50 && Game.snow.Count > 50 && Game.fogSprite.Color.A > 0.5f);
        Assert.True(Me.waterDripAmount > 0.9f && Me.snowAmount > 0.05f, $"{Me.waterDripAmount} {Me.snowAmount}");
        Assert.Equal((0, 0), (sheltered.waterDripAmount, sheltered.snowAmount));
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void Whoever_wants_no_weather_stays_dry_among_bare_things(int setting, bool falls)
    {
        Settings.SetInt("weather", setting);
        LevelPart Weather(int kind) => new(default, 0, "Building/Triggers/Weather") { activId = kind, force = new(1, 0) };
        Played.BeginOnFloor(Weather(0), Weather(1));
        // Both triggers keep the id 0, so one message starts both.
        Activation.Send(0);
        Played.Run(3.5f);
        Assert.Equal((falls, falls, falls, falls), (Game.rain.Count > 0, Game.snow.Count > 0, Me.waterDripAmount > 0, Me.snowAmount > 0));
        // Made after the weather began: things that appear later must get their snow too, or none
        // if the player wants none.
        SceneObject crate = Template.Named("Building/Crate").Create(new Vector2(5, 0.5f));
        Played.Run(0.1f);
        Assert.Equal(falls, crate.GetAllInChildren<SpriteRenderer>().Any(static picture => picture.Owner.Name == "Snow"));
    }

    /// <summary>What can fall itself is none.</summary>
    [Theory]
    [InlineData(null, false)]
    [InlineData("Building/Crate", false)]
    [InlineData("Building/MetalTile", true)]
    public void Rain_stays_behind_whoever_is_under_a_roof(string? above, bool isRoof)
    {
        // The part hangs 30 above the player, so height alone does not stop it from being a roof.
        Played.BeginOnFloor(above == null ? [] : [new(new(0, 30), 0, above) { size = new(4, 1) }]);
        Played.Run(0.6f);
        Assert.Equal(isRoof, Game.underRoof);
        Assert.Equal(isRoof ? SortingLayer.Background : SortingLayer.Default, Game.rain.SortingLayer);
    }
}
