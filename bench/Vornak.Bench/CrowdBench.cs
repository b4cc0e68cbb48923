using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Bench;

/// <summary>Forty who fight each other for a minute in view of a camera, without drawing.</summary>
public static class CrowdBench
{
    const int Fighters = 40, Frames = 3600;

    /// <summary>Frames in which twice as many make everything that is used again, and in which half of them come to terms without the others.</summary>
    const int WarmUp = 3000, Settling = 300;

    public static void Run()
    {
        // No hats fall, whatever the season.
        Settings.Open(null);
        Chance.Seed(1);
        CrowdScene.Open(2 * Fighters);
        for (int i = 0; i < WarmUp; i++) CrowdScene.Fight();
        CrowdScene.Dismiss(Fighters);
        for (int i = 0; i < Settling; i++) CrowdScene.Fight();

        long sum = 0, worst = 0;
        TimeSpan start = Environment.CpuUsage.TotalTime;
        for (int i = 0; i < Frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            CrowdScene.Fight();
            long left = GC.GetAllocatedBytesForCurrentThread() - before;
            sum += left;
            worst = Math.Max(worst, left);
        }
        double time = (Environment.CpuUsage.TotalTime - start).TotalMilliseconds / Frames;
        Table.Line($"Frame with {Fighters} fighting characters", $"{time:0.0} ms", "10 ms");
        Table.Line("Garbage of their fight in a minute", $"{sum} bytes", "0");
        Table.Line("Garbage of its worst frame", $"{worst} bytes", "0");
    }
}
