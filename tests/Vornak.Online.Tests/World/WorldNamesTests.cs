using Vornak.Body;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Online;

namespace Vornak.Tests.World;

public sealed class WorldNamesTests
{
    static string[] NamesIn(string scene, string character)
    {
        Settings.SetText("charPrefab", character);
        SceneLoader.Ensure().LoadScene(scene);
        for (int i = 0; i < 1000 && (SceneList.Current.Name != scene || SceneLoader.main!.isLoading); i++) Loop.RunFrame(0.02f);
        SceneObject plugin = new("Plugin");
        WorldReplication world = plugin.Add<WorldReplication>();
        plugin.Add<NpcReplication>();
        Loop.RunFrame(0.02f);
        Loop.RunFrame(0.02f);
        return [.. world.Names, .. Find.All<BodyScript>(includeInactive: true).Select(NpcReplication.GetNpcId).Where(static id => id != 0).Select(static id => $"{id:X}")];
    }

    /// <summary>Loose things, doors, buttons, lamps, zones and NPCs, whoever each player is.</summary>
    [Fact]
    public void All_players_call_the_things_of_all_levels_alike()
    {
        foreach (string scene in SceneList.Names.Except(["LevelEditor", "LevelLoader", "LevelSelect", "ViolenceWarning"]))
        {
            string[] names = NamesIn(scene, "Enemies/BaseEnemy");
            Assert.NotEmpty(names);
            Assert.Equal(names, NamesIn(scene, "Enemies/SharkEnemy"));
        }
    }
}
