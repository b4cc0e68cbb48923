using Vornak.Engine.Scenes;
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

    public static void Run(float seconds)
    {
        for (float t = 0; t < seconds; t += 0.02f) Loop.RunFrame(0.02f);
    }
}
