using System.Diagnostics;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Bench;

/// <summary>Forty who fight each other in view of a camera, without drawing. Nobody dies of it or loses a limb, which would be a new thing.</summary>
public static class CrowdBench
{
    /// <summary>In three minutes everything that is used again has been made, magazines last.</summary>
    const int Fighters = 40, WarmUp = 10_000, Frames = 1800;

    public static void Run()
    {
        Chance.Seed(1);
        List<BodyScript> fighters = [];
        SceneList.Open("Bench", _ =>
        {
            TestScenes.AddManagers();
            TestScenes.PrepareEffects();
            new SceneObject("Camera").Add<Camera>().ViewHeight = 300;
            SceneObject ground = new("Ground") { Layer = Layers.Ground, Transform = { Position = new(0, -2) } };
            ground.Add<BoxCollider>().Size = new(2000, 4);
            for (int i = 0; i < Fighters; i++)
                fighters.Add(FightScene.Place("BaseEnemy", null, i % 2 == 0 ? "left" : "right", new Vector2((i - Fighters / 2) * 4, 0.95f)));
        });
        foreach (DismemberManager limb in Find.All<DismemberManager>(includeInactive: true)) limb.damageReq = float.MaxValue;
        for (int i = 0; i < WarmUp; i++) Fight(fighters);
        List<double> times = new(Frames);
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            Fight(fighters);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        long bytes = (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
        times.Sort();
        Table.Line($"Frame with {Fighters} fighting characters", $"{times[Frames / 2]:0.0} ms, {bytes} bytes", "10 ms, 0 bytes");
    }

    static void Fight(List<BodyScript> fighters)
    {
        foreach (BodyScript body in fighters) body.health = body.stamina = body.maxHealth;
        Loop.RunFrame(1 / 60f);
    }
}
