/*
 * Plays whole levels through the real frame loop and then reads the game's shared state: the scene
 * loader, the player, the mission manager and the settings. Most tests load a scene by name and
 * run frames until it stands, while some build a small level of their own on a flat floor. They
 * then act by scripted input or by setting fields, let game time pass, and compare. Level scripts
 * are also read without playing, to see what is refused. Hooks are static and outlive a scene, so
 * a test that attaches one detaches it again.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Player;
using Vornak.Tools.Levels;
using Vornak.Weapons;
using Vornak.World;
using Mission = Vornak.Tools.Levels.Mission;

namespace Vornak.Tests.Levels;

public sealed class MissionTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance for each case, so the collection starts empty and holds what one
    /// case alone has caused. Dispose ends the listening.
    /// </summary>
    readonly Complaints errors = new(LogKind.Error);

    public void Dispose() => errors.Dispose();

    static void Load(string scene)
    {
        // Loading advances only while frames run, so frames of 0.02 s are run until the loader
        // reports that it is done. After this, objects of the scene before must be fetched anew.
        SceneLoader.Ensure().LoadScene(scene);
        while (SceneLoader.main!.isLoading) Loop.RunFrame(0.02f);
    }

    /// <summary>
    /// The cases come from the folder itself: a new .level file is tested without a change here.
    /// </summary>
    public static TheoryData<string> Walked => [.. Directory.GetFiles(Path.Combine(Resources.Folder, "levels"), "*.level")
        .Select(static file => Path.GetFileNameWithoutExtension(file)).Where(static name => name != "showcase")];

    /// <summary>With the player's own keys, from the start through all doors to the exit.</summary>
    [Theory]
    [MemberData(nameof(Walked))]
    public void A_mission_can_be_walked(string name)
    {
        // The script and its .json share folder and name. Line breaks are taken out of the .json
        // before it is compared, so it may be broken over lines but must otherwise match what the
        // script writes.
        string file = Path.Combine(Resources.Folder, "levels", name + ".level");
        (Level level, Mission mission) = LevelScript.Read(file);
        // What was changed in the level alone is lost when it is written again.
        Assert.Equal(level.Write(), File.ReadAllText(Path.ChangeExtension(file, ".json")).Replace("\n", ""));
        (string report, bool isFine) = new Check(level, mission).Report();
        Assert.True(isFine, report);
        // A fine report is not enough: the word proves that the way was really walked and not left
        // out.
        Assert.Contains("Walked", report);
        Assert.True(PlayerScript.player!.bodyScript.isAlive);
        Assert.Empty(errors);
    }

    /// <summary>What would be built, and then do nothing or something else, is told with its line.</summary>
    [Theory]
    [InlineData("finish 19 3", "needs the name")]
    [InlineData("button 2 0 once", "needs the name")]
    [InlineData("finish 18..20 0..3 gate", "no area")]
    [InlineData("spawn 2 0 \"Shotgun\"", "no use for \"Shotgun\"")]
    [InlineData("exit 19 3", "no such part")]
    public void What_a_written_level_cannot_mean_is_refused(string line, string reason)
    {
        // The file name has to agree with the mission name on its first line, or reading is
        // refused for that reason and not for the one under test.
        string file = Path.Combine(Directory.CreateTempSubdirectory("vornak").FullName, "yard.level");
        // The first two lines are valid, so the tested line is the third and the message must
        // begin its complaint with "yard.level:3:". The door gives the name gate a meaning, yet
        // "finish 18..20 0..3 gate" is refused because a door is no area.
        File.WriteAllText(file, $"mission yard \"The Yard\" LevelLoader\ndoor 4..5 0..3 gate by=0,3\n{line}\n");
        string message = Assert.Throws<FormatException>(() => LevelScript.Read(file)).Message;
        Assert.Contains($"yard.level:3: {line}: ", message);
        Assert.Contains(reason, message);
        Directory.Delete(Path.GetDirectoryName(file)!, recursive: true);
    }

    /// <summary>Each mission opens the next one, up to the secret ones.</summary>
    [Fact]
    public void The_campaign_goes_from_the_menu_through_all_missions()
    {
        // From no progress at all, each later mission depends on FinishMission having opened it in
        // the round before.
        Settings.SetInt("progress", 0);
        Load("LevelSelect");
        int count = MissionSelect.main!.missions.Count;
        for (int i = 0; i < count; i++)
        {
            // The selection is fetched again in each round, because LevelSelect has been loaded
            // anew since the last one.
            string scene = MissionSelect.main!.missions[i].sceneName;
            MissionSelect.main.TryLoadMission(i);
            while (SceneLoader.main!.isLoading) Loop.RunFrame(0.02f);
            // Had the mission been refused, the current scene would still be LevelSelect and this
            // would fail.
            Assert.Equal(scene, SceneList.Current.Name);
            Assert.True(MissionManager.main!.totalEnemyCount > 0);
            MissionManager.main.FinishMission();
            // The preferred level moves to the next index and stays on the last one: with three
            // missions, finishing 0, 1 and 2 stores 1, 2 and 2.
            Assert.Equal(Math.Min(i + 1, count - 1), Settings.GetInt("levelPref"));
            Load("LevelSelect");
        }
        Assert.Empty(errors);
    }

    [Fact]
    public void A_written_level_is_called_like_its_scene()
    {
        // The copy differs from a good level in its name alone, so the error can come from nothing
        // else. The message has to end with the name that the file should bear.
        string file = Path.Combine(Directory.CreateTempSubdirectory("vornak").FullName, "other.level");
        File.Copy(Path.Combine(Resources.Folder, "levels", "arena.level"), file);
        Assert.EndsWith("arena.level", Assert.Throws<FormatException>(() => LevelScript.Read(file)).Message);
        Directory.Delete(Path.GetDirectoryName(file)!, recursive: true);
    }

    /// <summary>What another layer keeps in a level is not in the missions that are played after it.</summary>
    [Fact]
    public void Others_take_their_things_out_of_levels_and_leave_missions_alone()
    {
        int built = 0;
        // The start callback runs before the level is built and changes the text it is built from.
        // Returning true lets the building go on.
        LevelHooks.Build.Attach(0, start: (ref _, _, ref _) =>
        {
            built++;
            // The level exists only as text at this point, so it is parsed, filtered and written
            // back. Without the last step the custom part would still reach the builder.
            Level level = Level.Read(SceneLoader.main!.levelEditString);
            level.parts = [.. level.parts.Where(static part => part.path != "MP/CustomProp")];
            SceneLoader.main.levelEditString = level.Write();
            return true;
        });
        Played.BeginOnFloor(new LevelPart(new(3, 3), 0, "MP/CustomProp") { team = "{}" }, new(new(5, 0.5f), 0, "Building/Crate"));
        Assert.Single(Find.All<CrateScript>());
        // Loading a mission must not call the hook, so the count below stays at 1 from the level
        // built before.
        Load("arena");
        // Detached before the assertions, so that a failing one does not leave the hook to later
        // tests.
        LevelHooks.Build.Detach(0);
        Assert.Equal(1, built);
        Assert.Empty(errors);
    }

    [Fact]
    public void Near_the_machine_of_the_training_all_swims_until_it_dies()
    {
        Load("tutorial1");
        // The distortion may lie in an inactive branch, hence the search among inactive objects
        // and the switching on of the whole root below.
        SceneObject swimming = Find.First<TutorialDistortion>(includeInactive: true)!.Owner;
        BodyScript machine = swimming.GetInParents<BodyScript>()!;
        machine.Transform.Root.Owner.Active = true;
        // Half of the health is to be heard as half of the volume.
        machine.health = machine.maxHealth / 2;
        Played.Run(0.1f);
        Assert.Equal(0.5f, swimming.Get<AudioSource>()!.Volume, 0.01f);
        Assert.Equal(0.36f, swimming.Get<PostVolume>()!.Weight, 0.01f);
        machine.Death();
        Played.Run(0.05f);
        Assert.True(swimming.IsRemoved);
        Assert.InRange(ScreenFXManager.main!.bonusSat, 0.9f, 1);
    }

    [Fact]
    public void Others_may_count_enemies_and_hold_the_end_back()
    {
        Load("arena");
        MissionManager mission = MissionManager.main!;
        int ended = 0;
        GameHooks.EnemyKilled.Attach(0, start: static (ref _, _, ref _) => false);
        // The end callback is called even when start has refused, and ran tells which it was. A
        // finish held back adds 1 and one carried out would add 10, so the 1 below shows a single
        // call that was refused.
        GameHooks.FinishMission.Attach(0, start: static (ref _, _, ref _) => false, end: (ref _, ran, ref _) => ended += ran ? 10 : 1);
        mission.EnemyKilled();
        mission.FinishMission();
        Assert.Equal((0, false, 1), (mission.killAmount, mission.finished, ended));
        GameHooks.EnemyKilled.Detach(0);
        GameHooks.FinishMission.Detach(0);
        mission.EnemyKilled();
        mission.FinishMission();
        // Without the hooks the same two calls take effect, and ended stays 1 because nothing
        // listens any more.
        Assert.Equal((1, true, 1), (mission.killAmount, mission.finished, ended));
    }

    [Fact]
    public void A_level_can_be_paused_left_and_begun_again_at_any_moment()
    {
        // A fixed seed gives the same moments in each run, so a failure can be repeated.
        Random moments = new(1);
        void Wait(int most)
        {
            // Next(most) excludes its limit: Wait(5) runs 0 to 4 frames, so some steps follow each
            // other within one frame.
            for (int i = moments.Next(most); i > 0; i--) Loop.RunFrame(0.02f);
        }
        Load("arena");
        long before = 0;
        for (int round = 0; round < 120; round++)
        {
            Wait(40);
            GameManager.main.Pause();
            Wait(5);
            // Even rounds leave a running game and odd ones a paused game.
            if (round % 2 == 0) GameManager.main.UnPause();
            Wait(5);
            // Rounds 0, 6, 12 load the arena and 3, 9, 15 the training; the others restart what is
            // there. The last round, 119, restarts from a pause, which gives the checks on pause
            // and time scale at the end their meaning.
            if (round % 3 == 0) Load(round % 2 == 0 ? "arena" : "tutorial1");
            else GameManager.main.Restart();
            Wait(5);
            while (SceneLoader.main!.isLoading) Loop.RunFrame(0.02f);
            // Measured after 21 rounds, when both scenes have been loaded several times and what
            // is kept on purpose is already in memory. Later growth above 15 percent means that
            // old scenes are being held.
            if (round == 20) before = GC.GetTotalMemory(forceFullCollection: true);
        }
        Assert.InRange(GC.GetTotalMemory(forceFullCollection: true), 0, before * 1.15);
        Assert.Empty(errors);
        Played.Run(2);
        Assert.False(GameManager.main.paused);
        Assert.Equal(1, Time.Scale, 0.05f);
        Assert.True(PlayerScript.player!.bodyScript.grounded);
    }

    /// <summary>Two minutes of all keys and the mouse at random, among everything that a level can hold.</summary>
    [Theory]
    [InlineData("arena")]
    [InlineData("showcase")]
    public void Nothing_that_a_player_does_breaks_the_game(string mission)
    {
        // The game's own chance is seeded as well as the test's, or the same keys would lead to
        // another course.
        Chance.Seed(1);
        Random whim = new(1);
        Load(mission);
        Key[] keys = [.. PlayerScript.player!.keys.Values, Key.Escape];
        for (int frame = 0; frame < 6000; frame++)
        {
            Key key = keys[whim.Next(keys.Length)];
            // Four of the 40 numbers do something, so about one frame in ten brings an input. A
            // held key stays down until a release happens to draw the same key, which lets several
            // overlap for a long time.
            switch (whim.Next(40))
            {
                case 0: ScriptedInput.Tap(key); break;
                case 1: ScriptedInput.Hold(key); break;
                case 2: ScriptedInput.Release(key); break;
                case 3: ScriptedInput.Point(new(whim.Next(1280), whim.Next(720))); break;
            }
            Loop.RunFrame(0.02f);
            // Checked in each frame, so that a failure stops at the frame that caused it.
            Assert.Empty(errors);
            // The player is fetched anew because the restart key is among those pressed and
            // replaces him.
            Assert.True(Maths.IsFinite(PlayerScript.player!.bodyScript.Transform.Position));
        }
    }

    [Fact]
    public void The_dead_go_on_in_the_body_that_they_click()
    {
        Load("tutorial1");
        Played.Run(0.5f);
        PlayerScript player = PlayerScript.player!;
        BodyScript first = player.bodyScript;
        BodyScript robot = Find.All<BodyScript>().First(static b => b.isRobot);
        void Click()
        {
            // The pointer works in screen coordinates and the camera may have moved, so the place
            // is worked out at each click.
            ScriptedInput.Point(Camera.Main!.WorldToScreen(robot.Transform.Position));
            ScriptedInput.Tap(Key.Mouse0);
            Played.Run(0.1f);
        }
        // While the player lives, a click on another body must change nothing.
        Click();
        Assert.Same(first, player.bodyScript);
        first.Arm(Resources.Load<WeaponPreset>("Pistol")!);
        first.Death();
        Played.Run(3);
        // Read after the death, as this is the count that the robot's weapon has to take over.
        int rounds = first.weaponAmmos[0];
        Click();
        Assert.Same(robot, player.bodyScript);
        Assert.Equal(rounds, robot.weapon.ammo);
        Assert.Contains(Find.All<WorldText>(), tip => tip.Text == robot.afterSwapTip);
        Assert.Equal((1, 1, 1), (GameManager.main.swapAmount, MissionManager.main!.killAmount, Settings.GetInt("charUnlocked2")));
        // Some more time shows that neither the new body nor the player dies from what befell the
        // old one.
        Played.Run(3);
        Assert.True(robot.isAlive && !player.died);
        Assert.Empty(errors);
    }

    [Fact]
    public void The_rosy_look_stays_over_scenes()
    {
        Load("arena");
        SceneLoader loader = SceneLoader.main!;
        loader.ShowRoza();
        Load("tutorial1");
        // The loader outlives scenes, so the flag is cleared before the assertions and a failing
        // one cannot pass it on to later tests.
        loader.didRoza = false;
        Assert.All(Find.All<SpriteRenderer>(includeInactive: true), picture => Assert.Same(loader.rozaMaterial, picture.Material));
        Assert.All(Find.All<WorldText>(includeInactive: true), text => Assert.Same(loader.rozaFontAsset, text.Font));
    }

    [Fact]
    public void Whoever_falls_out_of_a_mission_dies()
    {
        Load("tutorial1");
        Played.Run(0.5f);
        // Put below the level instead of walked there; the fall itself then has three seconds to
        // kill.
        PlayerScript.player!.bodyScript.rb.Position = new(45, -10);
        Played.Run(3);
        Assert.False(PlayerScript.player.bodyScript.isAlive);
        Assert.Empty(errors);
    }

    [Fact]
    public void Things_far_away_rest_and_are_found_as_they_stood()
    {
        Load("tutorial1");
        DroppedWeapon gun = Find.All<DroppedWeapon>().Single(static d => d.stats!.name == "Pistol");
        // The crate is known by the pistol within one unit of it, which is the pair that must
        // still stand together after waking.
        CrateScript crate = Find.All<CrateScript>().Single(c => Vector2.Distance(c.Transform.Position, gun.Transform.Position) < 1);
        Played.Run(5);
        Assert.False(crate.Active);
        // Without this the camera would follow the player back, and the crate would be far away
        // again.
        CameraFollow.cam!.active = false;
        Camera.Main!.Transform.Position = crate.Transform.Position;
        Played.Run(6);
        Assert.True(crate.Active);
        // A gun that woke before the crate under it would have dropped below this range.
        Assert.InRange(gun.Transform.Position.Y, 1, 1.3f);
    }

    /// <summary>However the picture gets there: a guard and a gun on towers of crates wake after the crates.</summary>
    [Theory]
    [InlineData(4, 0.02f)]
    [InlineData(30, 0.02f)]
    [InlineData(15, 0.1f)]
    public void Towers_far_away_stand_when_one_comes(float speed, float frameTime)
    {
        // Six crates with centres at 0.5 to 5.5 make each tower 6 high. Guards and gun are placed
        // just above that.
        LevelPart[] towers = [.. from x in (float[])[55, 62, 69] from i in Enumerable.Range(0, 6) select new LevelPart(new(x, 0.5f + i), 0, "Building/Crate")];
        Played.BeginOnFloor([.. towers,
            new(new(55, 6.9f), 0, "Enemies/BaseEnemy") { team = "badguys" }, new(new(62, 6.9f), 0, "Enemies/BaseEnemy") { team = "badguys" },
            new(new(69, 6.3f), 0, "Building/Weapon") { team = "Pistol", id = 12 }]);
        BodyScript[] guards = [.. Find.All<BodyScript>(includeInactive: true).Where(static b => b.team == "badguys")];
        Transform gun = Find.First<DroppedWeapon>()!.Transform;
        // A guard that thinks might walk off his tower, which would look like a fall.
        foreach (BodyScript guard in guards) guard.Brain!.Active = false;
        CameraFollow.cam!.active = false;
        // The step is speed times frame time: 0.08, 0.6 and 1.5 units for the three cases, or
        // about 750, 100 and 40 frames. The long steps bring much into reach at once.
        for (float x = 0; x < 60; x += speed * frameTime)
        {
            Camera.Main!.Transform.Position = new(x, 3);
            Loop.RunFrame(frameTime);
        }
        Played.Run(3);
        // One crate missing beneath would lower a guard from about 6.9 to 5.9, outside the range.
        // The same holds for the gun below, from 6.3 to 5.3.
        Assert.All(guards, static guard => Assert.InRange(guard.Transform.Position.Y, 6.5f, 7.2f));
        Assert.InRange(gun.Position.Y, 6, 6.5f);
    }
}
