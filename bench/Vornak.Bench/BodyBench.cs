/*
 * Measures frames with many bodies in three driven states and with corpses long at rest. Measure
 * hands the bodies to a driver before each frame and times only the frame; MeasureAtRest kills
 * everybody, waits a minute of game time and then only watches. Both take their bodies from Build,
 * which opens a new scene, so no measurement inherits the bodies of the one before.
 */
using System.Diagnostics;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Bench;

/// <summary>Fifty bodies in view of a camera, without drawing: walking to and fro, knocked down, dead.</summary>
public static class BodyBench
{
    const int Bodies = 50, Frames = 1200;

    /// <summary>Until everything is compiled for speed.</summary>
    const int WarmUp = 600;

    /// <summary>Until the solver has made as many contacts as there will ever be at once. It keeps them.</summary>
    const int Settling = 600;

    public static void Run()
    {
        Measure("walking", static (bodies, frame) =>
        {
            for (int i = 0; i < bodies.Length; i++)
            {
                // Every 60 frames each body turns round, and neighbours walk in opposite
                // directions: in frame 0 body 0 goes right and body 1 left, in frame 60 the other
                // way about.
                EntityState direction = (frame / 60 + i) % 2 == 0 ? EntityState.MoveRight : EntityState.MoveLeft;
                // Compared with the old state before that is overwritten below, so a body turns
                // only when its direction changes and not in every frame.
                if (bodies[i].CurrentState != direction) bodies[i].SwitchDir(false);
                bodies[i].CurrentState = direction;
            }
        });
        Measure("knocked down", static (bodies, _) =>
        {
            foreach (BodyScript body in bodies)
            {
                // Set again before every frame, so that the frame cannot use it up and the bodies
                // stay down throughout.
                body.shockTime = 1;
                body.EnterHalfControl();
            }
        });
        Measure("dead", static (bodies, frame) =>
        {
            // Death is called once, in the first measured frame. The times therefore include the
            // collapse, while the garbage is counted only from frame 600 on.
            if (frame == 0)
                foreach (BodyScript body in bodies) body.Death();
        });
        MeasureAtRest("seen as in play", 8);
        MeasureAtRest("all in view", 600);
    }

    static void MeasureAtRest(string how, float viewHeight)
    {
        // At 3 units apart the 150 corpses reach from -225 to 222, so a view 8 high shows only a
        // small part of the row.
        const int Corpses = 150;
        foreach (BodyScript body in Build(Corpses, 3, viewHeight)) body.Death();
        for (int i = 0; i < 60 * 60; i++) Loop.RunFrame(1 / 60f);
        List<double> times = new(Settling);
        for (int i = 0; i < Settling; i++)
        {
            long start = Stopwatch.GetTimestamp();
            Loop.RunFrame(1 / 60f);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        times.Sort();
        Console.WriteLine($"{Corpses} bodies dead for a minute, {how}: {times[Settling / 2]:F2} ms in the median");
    }

    static void Measure(string what, Action<BodyScript[], int> drive)
    {
        BodyScript[] bodies = Build();
        for (int i = 0; i < WarmUp; i++) Loop.RunFrame(1 / 60f);
        long allocated = 0;
        List<double> times = new(Frames);
        for (int i = 0; i < Frames; i++)
        {
            // Runs before both counters are read, so neither its time nor its garbage is charged
            // to the frame.
            drive(bodies, i);
            long before = GC.GetAllocatedBytesForCurrentThread();
            long start = Stopwatch.GetTimestamp();
            Loop.RunFrame(1 / 60f);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            // Only frames 600 to 1199 count, which is why the sum is divided by Frames - Settling
            // below. The times are kept for all 1,200.
            if (i >= Settling) allocated += GC.GetAllocatedBytesForCurrentThread() - before;
        }
        times.Sort();
        Console.WriteLine($"{Bodies} bodies {what}: {times[Frames / 2]:F2} ms in the median and {allocated / (Frames - Settling)} bytes a frame");
    }

    static BodyScript[] Build(int count = Bodies, float apart = 8, float viewHeight = 600)
    {
        BodyScript[] bodies = new BodyScript[count];
        SceneList.Open("Bench", _ =>
        {
            TestScenes.AddManagers();
            new SceneObject("Camera").Add<Camera>().ViewHeight = viewHeight;
            SceneObject ground = new("Ground") { Layer = Layers.Ground, Transform = { Position = new(0, -2) } };
            ground.Add<BoxCollider>().Size = new(2000, 4);
            for (int i = 0; i < count; i++)
            {
                // The row is centred on the camera's side of the floor: 50 bodies 8 apart stand
                // from -200 to 192, on ground that is 2,000 wide.
                bodies[i] = TestScenes.AddBody(new((i - count / 2) * apart, 1));
                bodies[i].WakeUp();
                bodies[i].ChangeToUnarmed();
            }
        });
        return bodies;
    }
}
