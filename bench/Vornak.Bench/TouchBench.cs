/*
 * Times the Frame methods of the running touch components alone, called directly in a loop, after
 * the arena has loaded and played for 60 frames. The rest of the engine's frame is not in the
 * result.
 */
using System.Diagnostics;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;
using Vornak.Game;

namespace Vornak.Bench;

/// <summary>What all touch controls together cost where nobody sees them.</summary>
static class TouchBench
{
    const int Rounds = 20000;

    public static void Run()
    {
        Startup.BeforeFirstScene();
        SceneLoader.Ensure().LoadScene("arena");
        while (SceneLoader.main!.isLoading) Loop.RunFrame(1 / 60f);
        for (int i = 0; i < 60; i++) Loop.RunFrame(1 / 60f);
        // Picked by the exact name of their namespace: if that is renamed, the list is empty and
        // the time drops to almost nothing without an error.
        Component[] parts = [.. Find.All<Component>().Where(static part => part.isRunning && part.GetType().Namespace == "Vornak.Mobile")];
        long start = 0;
        // Rounds -20,000 to -1 warm up; the clock starts at round 0, so the division by Rounds
        // fits the timed half.
        for (int round = -Rounds; round < Rounds; round++)
        {
            if (round == 0) start = Stopwatch.GetTimestamp();
            foreach (Component part in parts) part.Frame();
        }
        double milliseconds = Stopwatch.GetElapsedTime(start).TotalMilliseconds / Rounds;
        int seen = Find.All<Graphic>().Count(static graphic => graphic.GetInParents<Canvas>() is { Order: > 31000 });
        Table.Line($"Touch controls on a desktop, {seen} seen", $"{milliseconds:0.0000} ms", "below 0.1 ms");
    }
}
