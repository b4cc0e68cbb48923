/*
 * Begins levels from their written text and checks what then stands in the scene: parts, markers,
 * spawn points, ground outlines, triggers and the mission. Most tests go through Play, which adds
 * a floor, writes the level, begins it and demands that no error was logged; those that need
 * another floor, or expect a refusal, call Played.Begin themselves. Further tests give the loader
 * foreign paths, extreme numbers and crowds of parts, and check that the game keeps running. The
 * game's objects are reached through static fields, so a new level replaces what the tests read
 * there.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Tests.Levels;

public sealed class LevelLoaderTests : IDisposable
{
    /// <summary>
    /// Gathers the errors logged during one test. xUnit makes a new instance of the class for each
    /// test, so none carry over.
    /// </summary>
    readonly Complaints errors = new(LogKind.Error);

    public void Dispose() => errors.Dispose();

    static LevelPart Part(string path, float x, float y = 0) => new(new(x, y), 0, path);

    /// <summary>
    /// Centred at y -1 and 2 high, its top lies at y 0; 100 wide, it reaches from x -50 to 50. The
    /// heights of the other parts are chosen to match.
    /// </summary>
    static LevelPart Floor => new(new(0, -1), 0, "Building/WhiteTile") { size = new(100, 2) };

    /// <summary>
    /// The floor goes first in the list, before the given parts. The level passes through its text
    /// form, so writing and reading are tested along with it.
    /// </summary>
    void Play(params LevelPart[] parts)
    {
        Played.Begin(new Level { lightColor = new(1, 0.5f, 0, 1), lightIntensity = 0.5f, parts = [Floor, .. parts] }.Write());
        Assert.Empty(errors);
    }

    [Fact]
    public void Parts_stand_as_listed_with_what_their_records_say()
    {
        Play(
            new(new(5, 1), 90, "Building/MetalTile") { size = new(4, 2) },
            new(new(9, 3), 0, "Building/ColorLamp") { team = "#00FF00", force = new(0.5f, 0) },
            new(new(9, 6), 0, "Building/ColorLamp") { team = "no colour", force = new(2, 0) },
            new(new(12, 3), 0, "Building/Text") { team = "Привет", size = new(5, 1) },
            new(new(20, 2), 0, "Enemies/BaseEnemy") { id = 0, team = "others" });

        SceneObject tile = Find.Named("MetalTile(Clone)")!;
        Assert.Equal((new Vector2(5, 1), 90, new Vector2(4, 2), new Vector2(4, 2)),
            (tile.Transform.Position, tile.Transform.Angle, tile.Get<SpriteRenderer>()!.Size, tile.Get<BoxCollider>()!.Size));
        Assert.Equal("Building/MetalTile", tile.Get<LevelPartGame>()!.part.path);
        // A lamp takes its colour from the team text and its intensity from the x of force. Text
        // that is no colour gives white.
        PointLight[] lamps = [.. Find.All<ColorLampTag>().Select(l => l.Get<PointLight>()!)];
        Assert.Equal([(new Color(0, 1, 0), 0.5f), (Color.White, 2f)], lamps.Select(l => (l.Color, l.Intensity)));
        Assert.Equal(new Color(0, 1, 0, 0.1f), lamps[0].Transform.Child(0).Child(0).Owner.Get<SpriteRenderer>()!.Color);
        Assert.Equal("Привет", Find.First<Vornak.Engine.Interface.WorldText>()!.Text);
        BodyScript enemy = Find.All<BodyScript>().Single(b => b.team == "others");
        Assert.False(enemy.crateDamage);
        Assert.Equal((new Color(1, 0.5f, 0), 0.5f), (Find.First<GlobalLight>()!.Color, Find.First<GlobalLight>()!.Intensity));
        // The background is the light colour times 0.15, alpha included: green is 0.5 * 0.15 =
        // 0.075.
        Assert.Equal(new Color(0.15f, 0.075f, 0, 0.15f), Camera.Main!.Background);
    }

    [Fact]
    public void Markers_arm_disarm_turn_and_win_over_who_stands_on_them()
    {
        // A marker acts on the enemy at its own position. At 10 an enemy gets a shotgun; at 20 one
        // is disarmed by an Armer without a team text and turned to the left; at 25 one changes
        // sides.
        Play(
            Part("Enemies/BaseEnemy", 10, 0.9f), new(new(10, 0.9f), 0, "Enemies/Armer") { id = 1, team = "shotgun" },
            Part("Enemies/BaseEnemy", 20, 0.9f), Part("Enemies/Armer", 20, 0.9f), Part("Enemies/TurnAround", 20, 0.9f),
            new(new(25, 0.9f), 0, "Enemies/BaseEnemy") { team = "badguys" }, Part("Enemies/AllyMarker", 25, 0.9f));
        BodyScript[] enemies = [.. Find.All<BodyScript>().Where(static b => b.team == "").OrderBy(static b => b.Transform.Position.X)];
        Assert.Equal([("Shotgun", false, true), ("Unarmed", true, false)], enemies.Select(static b => (b.weapon.stats.name, b.unarmed, b.isRight)));
        Assert.DoesNotContain(Find.All<BodyScript>(), static b => b.team == "badguys");
        // The ally does not count as an enemy, so two of the three remain.
        Assert.Equal(2, MissionManager.main!.totalEnemyCount);

        // An ally is strong already.
        BodyScript ally = Find.All<BodyScript>().Single(static b => b.Brain is { followPlayer: true });
        float health = ally.health;
        GameManager.main.Switch(ally.limbs[BodyScript.Head]);
        Assert.Equal((health, health), (ally.health, ally.maxHealth));
    }

    [Theory]
    [InlineData(1, 0, true)]
    [InlineData(0, 1, false)]
    public void The_player_starts_at_a_spawn_point_and_the_last_one_decides_about_the_weapon(int first, int last, bool losesWeapon)
    {
        Play(Part("Building/PlayerSpawn", 30, 1), Part("Building/PlayerSpawn", 30, 1));
        Assert.InRange(PlayerScript.player!.bodyScript.Transform.Position.X, 29, 31);
        Assert.InRange(Camera.Main!.Transform.Position.X, 20, 40);
        // Both spawn points share a place and differ in id alone. An id of 0 on the last one takes
        // the weapon away, whatever the first one says.
        Play(new LevelPart(new(30, 1), 0, "Building/PlayerSpawn") { id = first }, new(new(30, 1), 0, "Building/PlayerSpawn") { id = last });
        Assert.Equal(losesWeapon, PlayerScript.player!.removeSpawnWep);
    }

    [Fact]
    public void Ground_points_of_a_group_become_one_outline()
    {
        Play(
            Part("Building/GroundPoint", 0, 9), Part("Building/GroundPoint", 1, 9), Part("Building/GroundPoint", 3, 9),
            new(new(8, 9), 0, "Building/GroundPoint") { id = 7 }, new(new(9, 9), 0, "Building/GroundPoint") { id = 7 }, new(new(9, 10), 0, "Building/GroundPoint") { id = 7 });
        // Points with the same id form one outline, in the order of the list except that the first
        // two change places: x 0, 1, 3 becomes 1, 0, 3. The points themselves are gone afterwards,
        // and the collider has the same outline as the picture.
        GroundRenderer[] shapes = [.. Find.All<GroundRenderer>().Where(g => g.InsideOf == null)];
        Assert.Equal([1, 0, 3], shapes[0].Points.Select(p => p.X));
        Assert.Equal([new(9, 9), new(8, 9), new(9, 10)], shapes[1].Points);
        Assert.Equal(shapes[1].Points, shapes[1].Get<PolygonCollider>()!.Points);
        Assert.Empty(Find.All<GroundPoint>());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_level_may_have_a_far_view(bool has)
    {
        Played.Begin(new Level { hasBackground = has, parts = [Floor] }.Write());
        Assert.Equal(has, Find.Named("BackgroundParallax(Clone)") != null);
    }

    [Fact]
    public void Tour_points_join_the_mission()
    {
        Play(Part("Building/CamFinishPoint", 7), Part("Building/CamFinishPoint", 8));
        Transform tour = MissionManager.main!.Transform.Child(1);
        // The points become children of the mission's second child and keep the order in which the
        // level lists them.
        Assert.Equal([7, 8], Enumerable.Range(0, tour.ChildCount).Select(i => tour.Child(i).Position.X));
    }

    /// <summary>The second kind of end waits until every enemy has fallen.</summary>
    [Theory]
    [InlineData(3, false, true)]
    [InlineData(4, false, false)]
    [InlineData(4, true, true)]
    public void A_trigger_ends_the_mission(int action, bool areDead, bool ends)
    {
        // Sending 7 sets off the trigger with that id, and its activId chooses the action: 3 ends
        // the mission at once, 4 only when the enemies are dead. The living body of the team
        // "goodguys" does not hold up the end.
        Play(
            new(new(10, 0.9f), 0, "Enemies/BaseEnemy") { team = "badguys" }, new(new(12, 0.9f), 0, "Enemies/BaseEnemy") { team = "goodguys" },
            new(default, 0, "Building/Triggers/Special") { id = 7, activId = action });
        MissionManager mission = MissionManager.main!;
        if (areDead) Find.All<BodyScript>().Single(static b => b.team == "badguys").Death();
        Activation.Send(7);
        Played.Run(2);
        Assert.Equal((ends, ends), (mission.finished, mission.finishScreen!.IsActive));
        // Nothing hurts any more.
        BodyScript me = PlayerScript.player!.bodyScript;
        // Far more than a deadly loss of health. The player survives it only where the mission has
        // ended, so isAlive must equal ends.
        me.health -= 1000;
        me.Damaged(false);
        Assert.Equal(ends, me.isAlive);
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData("Base/SceneLoader")]
    [InlineData("Building/Nothing")]
    [InlineData("Editor/Building/Crate")]
    [InlineData("../levels/arena")]
    [InlineData("/etc/hostname")]
    public void Nothing_but_level_parts_is_made_from_a_level(string path)
    {
        // A good level is opened first, to show that a refused one leaves it running: the player
        // still stands on its floor half a second later.
        Play();
        string strange = new Level { parts = [Part(path, 0)] }.Write();
        FormatException refusal = Assert.Throws<FormatException>(() => Played.Begin(strange));
        Assert.Contains(path, refusal.Message);
        Assert.Throws<FormatException>(() => Played.Begin("[]"));
        Played.Run(0.5f);
        Assert.True(PlayerScript.player!.bodyScript.grounded);

        // One that comes in unseen ends on the error screen.
        SceneLoader.main!.levelEditString = strange;
        // On this way the refusal is not thrown to the caller but logged, so the path is looked
        // for in the first error. The error screen stops time until it is closed.
        SceneLoader.main.LoadScene("LevelLoader");
        while (SceneLoader.main.isLoading) Loop.RunFrame(0.02f);
        Assert.Contains(path, errors[0]);
        Assert.True(ErrorDetector.main!.image.Active);
        Assert.Equal(0, Time.Scale);
        ErrorDetector.main.Close();
        Assert.Equal(1, Time.Scale);
    }

    [Fact]
    public void The_open_level_stays_when_another_wish_comes_while_it_begins()
    {
        Play(Part("Building/Crate", 5, 0.5f));
        // Three wishes for another scene follow while the level is still beginning. They are all
        // dropped: its one crate is still there and nothing is loading.
        GameManager.main.Restart();
        GameManager.main.MainMenu();
        SceneLoader.PlayLevel(new Level().Write());
        Played.Run(0.5f);
        Assert.False(SceneLoader.main!.isLoading);
        Assert.Single(Find.All<CrateScript>());
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-3)]
    [InlineData(1e-30f)]
    [InlineData(1e6f)]
    [InlineData(float.MaxValue)]
    public void No_number_harms_the_game(float number)
    {
        // Takes every template of the editor, with the front of its resource path cut off, as a
        // level names its parts without it.
        string[] paths = [.. Resources.PathsOf<Template>("Editor").Select(static path => path["templates/Editor/".Length..])];
        Vector2 both = new(number, number);
        // Each path appears three times, with the number as its size, as its place and angle, and
        // as its force, ids and text, so a failure in one use cannot hide behind another. The cast
        // to int drops fractions: 1e-30 becomes 0.
        Play([.. paths.SelectMany((path, i) => (LevelPart[])
        [
            new(new(i, 5), 0, path) { size = both },
            new(both, number, path) { size = Vector2.One },
            new(new(i, 8), 0, path) { size = Vector2.One, force = both, id = (int)number, activId = (int)number, team = $"{number}" },
        ])]);
        Played.Run(2);
        Assert.Empty(errors);
        Assert.True(Maths.IsFinite(PlayerScript.player!.bodyScript.Transform.Position));
    }

    [Fact]
    public void Wide_large_and_crowded_levels_stand_whole()
    {
        using Complaints warnings = new(LogKind.Warning);
        // Lays 100 rows of 300 tiles from y 40 upwards: tile 301 stands at x 1, y 41.
        IEnumerable<LevelPart> Tiles() =>
            from i in Enumerable.Range(0, 30_000) select new LevelPart(new(i % 300, 40 + i / 300), 0, "Building/WhiteTile") { size = Vector2.One };
        LevelPart[] parts =
        [
            new(new(0, -1), 0, "Building/WhiteTile") { size = new(5000, 2) }, new(new(2450, 1), 0, "Building/PlayerSpawn") { id = 1 },
            .. Enumerable.Repeat(new LevelPart(new(2460, 2), 0, "Building/Door") { size = new(1, 4), force = new(2460, 6) }, 60),
            .. Enumerable.Repeat(new LevelPart(new(2440, 1), 0, "Enemies/BaseEnemy"), 60),
            .. Tiles(),
        ];
        Played.Begin(new Level { parts = parts }.Write());
        // The spawn point has done its work.
        Assert.Equal(parts.Length - 1, Find.All<LevelPartGame>(includeInactive: true).Length);
        Played.Run(0.5f);
        Assert.True(PlayerScript.player!.bodyScript.grounded);
        Assert.Empty(warnings);
    }

    [Fact]
    public void Loose_things_that_would_stop_the_game_are_left_out_with_one_warning()
    {
        using Complaints warnings = new(LogKind.Warning);
        // All crates lie on one spot, where 300 may stay; 5000 - 300 gives the 4700 in the
        // message. The warning names the first one left out and comes once, not once for each
        // crate.
        Play([.. Enumerable.Repeat(new LevelPart(new(5.5f, 1), 0, "Building/Crate") { activId = 1 }, 5000)]);
        Assert.Equal(300, Find.All<CrateScript>(includeInactive: true).Length);
        Assert.StartsWith("4700 parts of this level are left out, the first 'Building/Crate' at 5.5, 1", Assert.Single(warnings));

        // Vehicles have a lower limit than crates: 20 of 150 stay.
        Play([.. Enumerable.Repeat(new LevelPart(new(5.5f, 1), 0, "Building/GoKart"), 150)]);
        Assert.Equal(20, Find.All<VehicleBase>(includeInactive: true).Length);
    }

    /// <summary>Whichever way gravity pulls or an explosion throws.</summary>
    [Theory]
    [InlineData(-25, 0, 2)]
    [InlineData(25, 0, 6)]
    [InlineData(0, 110, 1)]
    public void Whoever_leaves_a_level_dies(float gravity, float aside, float seconds)
    {
        // The only tile reaches from x -2 to 2, so neither the player at 6 nor the enemy at 9 has
        // ground below. They leave the level downwards, upwards, or, without gravity, by a shift
        // of 110 to the side, and must be dead within the given seconds.
        Played.Begin(new Level { parts = [new(new(0, -9), 0, "Building/WhiteTile") { size = new(4, 2) }, Part("Building/PlayerSpawn", 6), Part("Enemies/BaseEnemy", 9)] }.Write());
        BodyScript[] all = Find.All<BodyScript>();
        Assert.Equal(2, all.Length);
        PhysicsWorld.Gravity = new(0, gravity);
        foreach (BodyScript body in all) body.rb.Position += new Vector2(aside, 0);
        Played.Run(seconds);
        Assert.DoesNotContain(all, static body => body.isAlive);
    }

    [Fact]
    public void A_level_may_be_empty_or_huge()
    {
        // Even a level without parts has a player, whose position must still be finite after a
        // minute without a floor.
        Played.Begin(new Level().Write());
        Played.Run(60);
        Assert.True(Maths.IsFinite(PlayerScript.player!.bodyScript.Transform.Position));

        // Spreads the crates over rows of 90, from x -49 to 48.9 and so within the floor. As many
        // crates as in the crowded level all stay here, so the limit depends on how closely they
        // lie and not on their number alone.
        Play([.. Enumerable.Range(0, 5000).Select(static i => Part("Building/Crate", i % 90 * 1.1f - 49, 1 + i / 90))]);
        Played.Run(1);
        Assert.Equal(5000, Find.All<CrateScript>(includeInactive: true).Length);
        Assert.Empty(errors);
    }
}
