/*
 * Plays small levels with props that act on the world: spawners, lamps, weapons, detectors and
 * restarts. Each test builds its level with Prop and Played.BeginOnFloor, sends activation numbers
 * or moves something, lets game time pass with Played.Run, and then looks at the objects in the
 * scene. Results depend on the time that has run, so the durations are chosen to lie clearly
 * before or after the moment in question.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Npc;
using Vornak.Online;
using Vornak.Weapons;
using Vornak.World;
using static Vornak.Tests.CustomProps.PropLevels;

namespace Vornak.Tests.CustomProps;

public sealed class GameplayPropTests
{
    /// <summary>
    /// Searches the scene anew at each use, so a list taken before a Run does not show who came
    /// later.
    /// </summary>
    static BodyScript[] Enemies => [.. Find.All<BodyScript>().Where(static body => !body.isPlayer)];

    [Fact]
    public void Spawned_enemies_have_species_team_and_weapon_of_their_spawner_and_an_end()
    {
        // The spawners stand 300 apart, so the sign of x later tells whose enemy it is. The second
        // one waits for number 7.
        Played.BeginOnFloor(
            Prop("NpcSpawner", ("Mode / Team", 1), ("Interval / Limit", 0), ("Species", "shark"), ("Weapon", "pistol")).At(150, 1),
            Prop("NpcSpawner", ("Mode / Team", 2), ("Activation ID", 7), ("Weapon", "none")).At(-150, 1));
        Assert.NotEmpty(Enemies);
        Activation.Send(7);
        Played.Run(1);
        BodyScript[] sharks = [.. Enemies.Where(static body => body.Transform.Position.X > 100)];
        // With an interval of 0 a second of play could bring any number; the upper bound shows
        // that the spawning ends.
        Assert.InRange(sharks.Length, 5, 15);
        Assert.All(sharks, static shark => Assert.Equal(("badguys", "Pistol", false), (shark.team, shark.weapon.stats!.name, shark.unarmed)));
        Assert.True(Assert.Single(Enemies, static body => body.Transform.Position.X < -100).unarmed);
    }

    [Fact]
    public void Lamps_answer_their_number_and_fade_to_another_colour()
    {
        Played.BeginOnFloor(
            new LevelPart(new(0, 5), 0, "Building/Lamp") { id = 3 }, new LevelPart(new(5, 5), 0, "Building/ColorLamp") { force = new(2, 0), team = "#FF0000", size = new(60, 0) },
            new LevelPart(new(9, 5), 0, "Building/Lamp"), Prop("LampColorChanger", ("Activation ID", 8), ("Lamp ID", 3), ("Color", "Blue"), ("Delay", 1)));
        // Sorted by x, the lamps are the one with number 3, the coloured one, and the one without
        // a number. The coloured one takes its angle of 60 from the width of its part.
        PointLight[] lights = [.. Find.All<PointLight>().Where(static light => light.Owner.Tag == "Lamp").OrderBy(static light => light.Transform.Position.X)];
        Assert.Equal([125, 60, 125], lights.Select(static light => light.Angle));
        Activation.Send(3);
        Assert.Equal([false, true, true], lights.Select(static light => light.Active));
        Activation.Send(3);
        Color before = lights[0].Color;
        Activation.Send(8);
        Played.Run(0.5f);
        // The same once more does not begin anew.
        Activation.Send(8);
        // Half of the one second has passed, so about half of the red must be gone.
        Assert.InRange(lights[0].Color.R, 0.4f * before.R, 0.6f * before.R);
        // That makes 1.1 seconds since the first signal but only 0.6 since the second, so the
        // colour is fully blue only if the second did not restart the fade.
        Played.Run(0.6f);
        Assert.Equal(new Color(0, 0, 1), lights[0].Color);
        Assert.Equal(before, lights[2].Color);
    }

    [Fact]
    public void A_lamp_that_was_dark_shines_with_all_its_air_when_it_is_lit()
    {
        Played.BeginOnFloor(new LevelPart(new(0, 5), 0, "Building/ColorLamp") { id = 3 }, Prop("LampIntensityChanger", ("Activation ID", 8), ("Lamp ID", 3), ("Intensity", 2)));
        // The renderer is fetched while the lamp is still dark, so the later change has to reach
        // this same object.
        SpriteRenderer air = Find.First<LampLook>()!.Air[0];
        Assert.Equal(0, air.Color.A);
        Activation.Send(8);
        Played.Run(0.1f);
        Assert.InRange(air.Color.A, 0.2f, 0.5f);
    }

    [Fact]
    public void A_weapon_comes_back_some_time_after_it_was_taken()
    {
        LevelPart weapon = new(new(9, 0.5f), 0, "Building/Weapon") { id = 5, team = "Pistol" };
        WeaponRespawn.SetTime(weapon, 2);
        Played.BeginOnFloor(weapon);
        DroppedWeapon lying = Find.First<DroppedWeapon>()!;
        // Longer than the respawn time of 2, yet nothing may be added while the weapon still lies
        // there.
        Played.Run(3);
        Assert.Same(lying, Assert.Single(Find.All<DroppedWeapon>()));
        lying.Owner.Remove();
        // 1.5 seconds are short of the 2, and the next 1.5 go past them.
        Played.Run(1.5f);
        Assert.Empty(Find.All<DroppedWeapon>());
        Played.Run(1.5f);
        Assert.Equal(("Pistol", 5), Assert.Single(Find.All<DroppedWeapon>()) is var again ? (again.stats!.name, again.ammoAmount) : default);
    }

    /// <summary>An area that is narrow and high, and lies on its side.</summary>
    [Theory]
    [InlineData(0, "come go come")]
    [InlineData(1, "come go come")]
    [InlineData(2, "gone come gone come")]
    public void A_detector_tells_who_comes_and_goes(int mode, string expected)
    {
        // Turned by 90 degrees, the 2 by 8 area reaches from x = 16 to 24. Without the turn it
        // would end at 21, and both 23.5 and 17 would miss it.
        LevelPart area = Prop("PlayerDetector", ("Out Enter", 1), ("Out Leave", 2), ("Mode", mode)).At(20, 1, 2, 8);
        area.rot = 90;
        List<string> heard = [];
        Played.BeginOnFloor(area, Prop("Message", ("Activation ID", 1), ("Message", "come")), Prop("Message", ("Activation ID", 2), ("Message", mode == 2 ? "gone" : "go")));
        BodyScript player = NetworkAvatarManager.LocalBody!;
        foreach (float place in (float[])[23.5f, 25, 17])
        {
            player.Transform.Position = new(place, 1);
            Played.Run(0.1f);
            while (MultiplayerSession.TryTakeChat(out _, out _, out string line)) heard.Add(line);
        }
        // The three places are inside, outside and inside. Mode 2 also reports the empty area at
        // the start, hence one more word in front.
        Assert.Equal(expected, string.Join(' ', heard));
    }

    [Fact]
    public void A_level_restarts_itself_with_all_its_props()
    {
        Played.BeginOnFloor(Prop("RestartLevel", ("Activation ID", 3)), Prop("Logic/CONST", ("Output", 4)));
        Scene before = SceneList.Current;
        Activation.Send(3);
        Played.Run(3);
        Assert.NotSame(before, SceneList.Current);
        // Exactly one gate: the props are built again in the new scene, and those of the old one
        // are gone.
        Assert.Single(Find.All<ConstantGateRuntime>());
    }

    /// <summary>One wrong number is enough for it, and what was built would be lost with the game.</summary>
    [Fact]
    public void A_level_that_restarts_itself_for_ever_can_be_left()
    {
        // The gate has no input, so its output stays high and keeps asking for a restart.
        Played.BeginOnFloor(Prop("Logic/NOT", ("Output", 3)), Prop("RestartLevel", ("Activation ID", 3)));
        Scene before = SceneList.Current;
        Played.Run(1);
        GameManager.main.Pause();
        Played.Run(5);
        // The scene is still the first one after the second of play and the five of pause, so the
        // player gets time to open the menu and the restart does not run on behind it.
        Assert.Equal((before, true), (SceneList.Current, GameManager.main.paused));
    }
}
