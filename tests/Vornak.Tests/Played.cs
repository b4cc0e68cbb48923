using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;

namespace Vornak.Tests;

/// <summary>Levels played from their text, without a window.</summary>
static class Played
{
    /// <summary>The level stands and everything in it has started.</summary>
    public static void Begin(string level)
    {
        SceneLoader.PlayLevel(level);
        for (int i = 0; i < 1000 && SceneLoader.main!.isLoading; i++) Loop.RunFrame(0.02f);
    }

    /// <summary>The player stands with empty hands on a wide floor, at 0,0, among these parts.</summary>
    public static void BeginOnFloor(params LevelPart[] parts)
    {
        LevelPart floor = new(new(0, -1), 0, "Building/WhiteTile") { size = new(400, 2) }, start = new(new(0, 0.9f), 0, "Building/PlayerSpawn");
        Begin(new Level { parts = [floor, start, .. parts] }.Write());
        Run(0.2f);
    }

    public static void Run(float seconds)
    {
        for (float t = 0; t < seconds; t += 0.02f) Loop.RunFrame(0.02f);
    }
}
