using System.Diagnostics;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Weapons;

namespace Vornak.Bench;

/// <summary>Twenty bodies that never stop firing, without drawing.</summary>
public static class WeaponBench
{
    const int Bodies = 20, Frames = 600;

    /// <summary>Until everything is compiled for speed.</summary>
    const int WarmUp = 900;

    public static void Run()
    {
        BodyScript[] shooters = new BodyScript[Bodies];
        Open();
        string[] weapons = ["Vitya", "AssaultRifle", "MachineGun"];
        for (int i = 0; i < Bodies; i++)
        {
            shooters[i] = AddBody(i * 4 - 40, i % 2 == 0 ? "goodguys" : "badguys");
            shooters[i].Arm(Resources.Load<WeaponPreset>(weapons[i % 3])!);
            if (i % 2 == 1) shooters[i].SwitchDir(true);
        }
        long allocated = 0;
        double longest = 0, total = 0;
        for (int frame = -WarmUp; frame < Frames; frame++)
        {
            foreach (BodyScript shooter in shooters)
            {
                shooter.health = shooter.stamina = shooter.maxHealth = 1e6f;
                if (shooter.weapon.ammo == 0) shooter.weapon.ammo = shooter.weapon.stats.magSize;
                shooter.Shoot();
            }
            long before = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            Loop.RunFrame(1 / 60f);
            if (frame < 0) continue;
            double ms = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            (total, longest) = (total + ms, Math.Max(longest, ms));
            allocated += GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Console.WriteLine($"{Bodies} bodies firing: {total / Frames:F2} ms a frame, longest {longest:F1}, {allocated / Frames} bytes");
    }

    static void Open()
    {
        Chance.Seed(0);
        SceneList.Open("Bench", static _ =>
        {
            TestScenes.AddManagers();
            new SceneObject("Camera").Add<Camera>().ViewHeight = 300;
            SceneObject ground = new("Ground") { Layer = Layers.Ground, Transform = { Position = new(0, -2) } };
            ground.Add<BoxCollider>().Size = new(2000, 4);
        });
    }

    static BodyScript AddBody(float x, string team)
    {
        BodyScript body = TestScenes.AddBody(new(x, 1));
        body.team = team;
        body.WakeUp();
        return body;
    }
}
