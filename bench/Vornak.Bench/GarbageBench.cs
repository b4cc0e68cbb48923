using Vornak.Engine.Scenes;

namespace Vornak.Bench;

/// <summary>Memory that a scene leaves to the collector while it runs and nothing new happens in it.</summary>
static class GarbageBench
{
    const int Frames = 900;

    public static void Run()
    {
        Startup.BeforeFirstScene();
        foreach (string scene in (string[])["tutorial1", "campaign14"])
        {
            SceneList.Load(scene);
            // Everything has started, found its place and filled its lists.
            for (int i = 0; i < Frames; i++) Loop.RunFrame(1 / 60f);
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int i = 0; i < Frames; i++) Loop.RunFrame(1 / 60f);
            double bytes = (GC.GetAllocatedBytesForCurrentThread() - before) / (double)Frames;
            Table.Line($"Garbage of the running scene \"{scene}\"", $"{bytes:0.#} bytes a frame", "0");
        }
    }
}
