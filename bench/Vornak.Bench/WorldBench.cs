/*
 * Fills one scene after another with objects of a level and prints what a frame of each costs in
 * time and memory. Run hands a label and a filling callback to Measure, which opens a scene with
 * managers, camera and ground and calls the callback while that scene is being built. Frames then
 * run unmeasured first, so that starting costs stay out of the result.
 */
using System.Diagnostics;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.World;

namespace Vornak.Bench;

/// <summary>Things of a level, without drawing: what lies far away, what is in view, and what burns.</summary>
public static class WorldBench
{
    const int Frames = 600, WarmUp = 300;

    public static void Run()
    {
        Measure("1000 crates far from the camera", static () => Lay(1000, from: 100));
        Measure("100 crates in view", static () => Lay(100, from: -60));
        Measure("100 crates in view and 25 fires among them", static () =>
        {
            Lay(100, from: -60);
            // The fires stand from x = 0 to 9.6, inside the row of crates, which runs from -60 to
            // 68.7.
            for (int i = 0; i < 25; i++) Template.Named("Spawnables/FireParticle").Create(new Vector2(i * 0.4f, 0)).Get<FireScript>()!.fuel = 60;
        });
        Measure("20 belts with a crate each", static () =>
        {
            for (int i = 0; i < 20; i++)
            {
                Template.Named("Building/Belt").Create(new Vector2(i * 5, 2));
                Template.Named("Building/MetalCrate").Create(new Vector2(i * 5, 3));
            }
        });
        Measure("20 karts on the way", static () =>
        {
            for (int i = 0; i < 20; i++)
            {
                VehicleBase kart = Template.Named("Building/GoKart").Create(new Vector2(i * 20 - 400, 0.35f)).Get<VehicleBase>()!;
                BodyScript driver = TestScenes.AddBody(new(i * 20 - 400, 1.5f));
                driver.CurrentState = EntityState.MoveRight;
                // The delay ends within the 300 frames of warm-up, so getting in is not measured.
                driver.CallLater(0.5f, _ => kart.EnterVehicle(driver));
            }
        });
    }

    static void Lay(int crates, float from)
    {
        for (int i = 0; i < crates; i++) Template.Named("Building/MetalCrate").Create(new Vector2(from + i * 1.3f, 0.6f));
    }

    static void Measure(string what, Action fill)
    {
        SceneList.Open("Bench", _ =>
        {
            TestScenes.AddManagers();
            new SceneObject("Camera").Add<Camera>().ViewHeight = 40;
            SceneObject ground = new("Ground") { Layer = Layers.Ground, Transform = { Position = new(0, -2) } };
            // Reaches from -2000 to 2000 with its top at y = 0; the farthest crate lies at 100 +
            // 999 * 1.3 = 1398.7.
            ground.Add<BoxCollider>().Size = new(4000, 4);
            fill();
        });
        for (int i = 0; i < WarmUp; i++) Loop.RunFrame(1 / 60f);
        long before = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Frames; i++) Loop.RunFrame(1 / 60f);
        double ms = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        // The time is a mean, so single slow frames raise it. Bytes are those of this thread only,
        // in whole numbers: fewer than 600 in all print as 0.
        Console.WriteLine($"{what}: {ms / Frames:F3} ms and {(GC.GetAllocatedBytesForCurrentThread() - before) / Frames} bytes a frame");
    }
}
