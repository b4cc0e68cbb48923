using Vornak.Menu;

namespace Vornak.Online;

/// <summary>What players call the scenes of the game.</summary>
static class LevelNames
{
    static readonly Dictionary<string, string> names = new() { [MainMenuManager.Scene] = "Host chooses level", ["LevelLoader"] = "Custom level" };

    /// <summary>The menu knows the missions.</summary>
    public static void Learn(IEnumerable<Mission> missions)
    {
        foreach (Mission mission in missions) names[mission.sceneName] = mission.name;
    }

    /// <summary>The scene's own name where it has no other.</summary>
    public static string Resolve(string scene) => names.GetValueOrDefault(scene, scene);
}
