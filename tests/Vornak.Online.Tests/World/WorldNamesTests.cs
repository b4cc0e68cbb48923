/*
 * Loads levels and gathers the names by which the replication knows their things, NPCs and parts
 * of NPCs. Players can only speak of the same thing if each machine arrives at the same name by
 * itself, so the names must be distinct and must not depend on the character chosen. NamesIn does
 * the loading and gathering, and NamesOf adds what belongs to one body.
 */
using Vornak.Body;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Online;
using Vornak.World;

namespace Vornak.Tests.World;

public sealed class WorldNamesTests
{
    static string[] NamesIn(string scene, string character)
    {
        // The character has to be set before the scene is loaded with it.
        Settings.SetText("charPrefab", character);
        SceneLoader.Ensure().LoadScene(scene);
        // Waits until the scene is the current one and has finished loading, but for no more than
        // 1000 frames, which are 20 seconds of game time.
        for (int i = 0; i < 1000 && (SceneList.Current.Name != scene || SceneLoader.main!.isLoading); i++) Loop.RunFrame(0.02f);
        SceneObject plugin = new("Plugin");
        WorldReplication world = plugin.Add<WorldReplication>();
        plugin.Add<NpcReplication>();
        Loop.RunFrame(0.02f);
        Loop.RunFrame(0.02f);
        return [.. world.Names, .. Find.All<BodyScript>(includeInactive: true).SelectMany(NamesOf)];
    }

    /// <summary>Its own and those of its limbs and other parts. Nothing for players.</summary>
    static IEnumerable<string> NamesOf(BodyScript body)
    {
        ulong name = NpcReplication.GetNpcId(body);
        if (name == 0) return [];
        // The search also finds inactive bodies, so a body is woken before its layout is taken.
        body.WakeUp();
        NpcLayout npc = new(body);
        // In hexadecimal: body 42 with a part 31 gives "2A" and "2A/1F".
        return [$"{name:X}", .. npc.Parts.Select(part => $"{name:X}/{npc.RigId(part):X}")];
    }

    /// <summary>Loose things, doors, buttons, lamps, zones, NPCs and their parts, whoever each player is.</summary>
    [Fact]
    public void All_players_call_the_things_of_all_levels_alike()
    {
        foreach (string scene in SceneList.Names.Except(["LevelEditor", "LevelLoader", "LevelSelect", "ViolenceWarning"]))
        {
            string[] names = NamesIn(scene, "Enemies/BaseEnemy");
            Assert.NotEmpty(names);
            Assert.Distinct(names);
            // The order counts too, as arrays are compared item by item.
            Assert.Equal(names, NamesIn(scene, "Enemies/SharkEnemy"));
        }
    }
    [Fact]
    public void Pieces_that_somebody_left_while_he_was_alone_have_names_for_those_who_come()
    {
        SceneLoader.PlayLevel(new Level { parts = [new(new(0, -1), 0, "Building/WhiteTile") { size = new(40, 2) }, new(new(5, 0.2f), 0, "Building/Pallet")] }.Write());
        for (int i = 0; i < 1000 && SceneLoader.main!.isLoading; i++) Loop.RunFrame(0.02f);
        WorldReplication world = new SceneObject("Plugin").Add<WorldReplication>();
        Loop.RunFrame(0.02f);
        Find.All<CrateScript>().Single().Damage(1000);
        Loop.RunFrame(0.02f);
        // The broken pallet keeps its entry, and its pieces are named after it with a number each,
        // so they need no name from outside.
        Assert.Equal(["LevelLoader/Pallet(Clone)#0:rb#0", "LevelLoader/Pallet(Clone)#0:rb#0/debris#0", "LevelLoader/Pallet(Clone)#0:rb#0/debris#1"],
            world.bodies.All.Where(static thing => thing.IsOfLevel).Select(static thing => thing.Id));
    }
}
