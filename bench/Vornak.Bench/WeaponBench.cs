using System.Diagnostics;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Weapons;

namespace Vornak.Bench;

/// <summary>
/// Bodies that never stop firing at each other, before a back wall that takes their stains: what one frame of it costs, and
/// whether the last of ten minutes costs more than the first.
/// </summary>
static class WeaponBench
{
    const int Bodies = 20, Frames = 600;

    /// <summary>Until everything is compiled for speed.</summary>
    const int WarmUp = 900;

    const int TenMinutes = 36_000;

    /// <summary>Frames after which one of them is relieved.</summary>
    const int RoundLength = 60;

    const float Plenty = 1e6f;

    static BodyScript[] fighters = [];
    static readonly string[] weapons = ["Vitya", "AssaultRifle", "MachineGun"];

    public static void Run()
    {
        Open(Bodies, viewHeight: 6.4f);
        for (int i = 0; i < WarmUp; i++) Fight();
        (double first, double bytes) = Measure();
        Table.Line($"Garbage of {Bodies} bodies that fire", $"{bytes / 1000:0.0} KB a frame", "below 5 KB");
        for (int i = 0; i < TenMinutes; i++)
        {
            if (i % RoundLength == 0) Relieve(i / RoundLength % Bodies);
            Fight();
        }
        (double last, _) = Measure();
        Table.Line("  a frame after ten minutes of it", $"{last / first:0.00} x the first", $"below 1.33; the first takes {first:0.0} ms");
    }

    /// <summary>Pairs that face each other.</summary>
    public static void Open(int bodies, float viewHeight)
    {
        Startup.BeforeFirstScene();
        Chance.Seed(0);
        SceneList.Open("Bench", _ =>
        {
            TestScenes.AddManagers();
            new SceneObject("Camera").Add<Camera>().ViewHeight = viewHeight;
            SceneObject ground = new("Ground") { Layer = Layers.Ground, Transform = { Position = new(0, -2) } };
            ground.Add<BoxCollider>().Size = new(2000, 4);
            Template.Named("Building/WhiteTileBackground").Create(new Vector2(0, 5)).Get<SpriteRenderer>()!.Size = new(400, 10);
        });
        fighters = new BodyScript[bodies];
        for (int i = 0; i < bodies; i++) Place(i);
    }

    static void Place(int i)
    {
        BodyScript body = TestScenes.AddBody(new((i - fighters.Length / 2) * 1.1f, 1));
        body.team = i % 2 == 0 ? "goodguys" : "badguys";
        body.WakeUp();
        body.Arm(Resources.Load<WeaponPreset>(weapons[i % weapons.Length])!);
        if (i % 2 == 1) body.SwitchDir(true);
        foreach (DismemberManager part in body.GetAllInChildren<DismemberManager>(includeInactive: true)) part.damageReq = Plenty;
        fighters[i] = body;
    }

    /// <summary>Somebody fresh for one who is full of holes.</summary>
    static void Relieve(int i)
    {
        fighters[i].Transform.Root.Owner.Remove();
        Place(i);
    }

    /// <summary>One frame, in which nobody dies and no magazine ends.</summary>
    public static void Fight()
    {
        foreach (BodyScript fighter in fighters)
        {
            fighter.health = fighter.stamina = fighter.maxHealth = Plenty;
            if (fighter.weapon.ammo == 0) fighter.weapon.ammo = fighter.weapon.stats.magSize;
            fighter.Shoot();
        }
        Loop.RunFrame(1 / 60f);
    }

    static (double Milliseconds, double Bytes) Measure()
    {
        double[] times = new double[Frames];
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            Fight();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        long bytes = GC.GetAllocatedBytesForCurrentThread() - before;
        Array.Sort(times);
        return (times[Frames / 2], bytes / (double)Frames);
    }
}
