/*
 * Times the explosion of one barrel in a row of eight and the frames that follow it. Each of the
 * six rounds builds a new scene, lets it settle for 60 frames and damages the first barrel, but
 * only the last round prints. The scene of that round then runs on for 3,600 frames, a minute of
 * game time, before 600 frames at rest are measured for time and garbage.
 */
using System.Diagnostics;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.World;

namespace Vornak.Bench;

/// <summary>A row of barrels goes off among twenty bodies, without drawing. The first rounds only compile.</summary>
public static class BlastBench
{
    const int Bodies = 20, Barrels = 8, Rounds = 6;

    public static void Run()
    {
        for (int round = 1; round <= Rounds; round++)
        {
            CrateScript first = Build();
            for (int i = 0; i < 60; i++) Loop.RunFrame(1 / 60f);
            long start = Stopwatch.GetTimestamp();
            first.Damage(100);
            double blast = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            List<double> frames = [];
            for (int i = 0; i < 180; i++) frames.Add(TimeOf(static () => Loop.RunFrame(1 / 60f)));
            if (round < Rounds) continue;
            // Must be read before the sort, while index 0 is still the frame right after the blast
            // and not the fastest one.
            double next = frames[0];
            frames.Sort();
            Console.WriteLine(
                $"{Barrels} barrels among {Bodies} bodies: {blast:F1} ms for the blast, then {next:F1}, at most {frames[^1]:F1} and in the median {frames[90]:F1} ms a frame");
        }
        for (int i = 0; i < 60 * 60; i++) Loop.RunFrame(1 / 60f);
        long before = GC.GetAllocatedBytesForCurrentThread();
        double rest = TimeOf(static () => { for (int i = 0; i < 600; i++) Loop.RunFrame(1 / 60f); });
        Console.WriteLine($"A minute later: {rest / 600:F2} ms and {(GC.GetAllocatedBytesForCurrentThread() - before) / 600} bytes a frame");
    }

    static double TimeOf(Action work)
    {
        long start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    static CrateScript Build()
    {
        CrateScript? first = null;
        SceneList.Open("Bench", _ =>
        {
            TestScenes.AddManagers();
            new SceneObject("Camera").Add<Camera>().ViewHeight = 30;
            SceneObject ground = new("Ground") { Layer = Layers.Ground, Transform = { Position = new(0, -2) } };
            ground.Add<BoxCollider>().Size = new(200, 4);
            for (int i = 0; i < Bodies; i++) TestScenes.AddBody(new(i - Bodies / 2f, 1));
            for (int i = 0; i < Barrels; i++)
            {
                // The barrels stand 2.5 apart, from 0.5 * 2.5 - 10 = -8.75 to 7.5 * 2.5 - 10 =
                // 8.75, among bodies that reach from -10 to 9.
                CrateScript barrel = Template.Named("Building/ExplodingBarrel").Create(new Vector2((i + 0.5f) * 2.5f - 10, 0.5f)).Get<CrateScript>()!;
                // Keeps the leftmost barrel. Build returns it right after Open, so it relies on
                // this callback having run by then.
                first ??= barrel;
            }
        });
        return first!;
    }
}
