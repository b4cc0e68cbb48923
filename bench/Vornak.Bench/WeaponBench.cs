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

/// <summary>
/// Twenty bodies that never stop firing, without drawing; and what each weapon is good for, measured by shots at a body of
/// an enemy's health: seconds from the first shot to its death, reloads included.
/// </summary>
public static class WeaponBench
{
    const int Bodies = 20, Frames = 600, Tries = 12;

    /// <summary>Until everything is compiled for speed.</summary>
    const int WarmUp = 900;

    /// <summary>A fight that lasts longer counts as lost.</summary>
    const float Patience = 12;

    static readonly float[] distances = [2, 6, 12, 20, 35];

    /// <summary>Of one weapon, less is better: seconds to kill at each distance, to fell four in a row, to turn, to reload.</summary>
    readonly record struct Row(WeaponPreset Weapon, float[] Measures);

    public static void Run()
    {
        MeasureFire();
        Console.WriteLine($"{"seconds to kill at",-18}{string.Concat(distances.Select(static d => $"{d,7}"))}{"four",8}{"turn",7}{"reload",8}{"rounds",8}");
        Row[] rows = [.. Resources.LoadAll<WeaponPreset>("Weapons").Select(Rate)];
        foreach (Row better in rows)
            foreach (Row worse in rows)
                if (better != worse && better.Measures.Zip(worse.Measures).All(static m => m.First <= m.Second))
                    Console.WriteLine($"{better.Weapon.name} is better than {worse.Weapon.name} in everything");
    }

    static void MeasureFire()
    {
        BodyScript[] shooters = new BodyScript[Bodies];
        Open();
        string[] weapons = ["Vitya", "AssaultRifle", "MachineGun"];
        for (int i = 0; i < Bodies; i++)
        {
            shooters[i] = Arm(AddBody(i * 4 - 40, i % 2 == 0 ? "goodguys" : "badguys"), Resources.Load<WeaponPreset>(weapons[i % 3])!);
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

    static Row Rate(WeaponPreset weapon)
    {
        float reload = weapon.hasSpecialReload ? weapon.specialAnims[0].Length : weapon.ReloadAnim!.Length;
        float[] measures =
        [
            .. distances.Select(distance => TimeToWin(weapon, [distance], untilDeath: true)), TimeToWin(weapon, [5, 6, 7, 8], untilDeath: false), TimeToTurn(weapon), reload,
            -weapon.magSize,
        ];
        string shown = string.Concat(measures.Select(static m => m == float.PositiveInfinity ? $"{"-",7}" : $"{MathF.Abs(m),7:0.##}"));
        Console.WriteLine($"{weapon.name,-18}{shown}");
        return new(weapon, measures);
    }

    /// <summary>Usual time until all of them are dead, or lie for good.</summary>
    static float TimeToWin(WeaponPreset weapon, float[] targets, bool untilDeath)
    {
        float[] times = [.. Enumerable.Range(0, Tries).Select(seed => Fight(weapon, targets, seed, untilDeath)).Order()];
        return times[Tries / 2];
    }

    static float Fight(WeaponPreset weapon, float[] distances, int seed, bool untilDeath)
    {
        Open(seed);
        BodyScript shooter = Arm(AddBody(0, "goodguys"), weapon);
        List<BodyScript> targets = [.. distances.Select(static distance => AddBody(distance, "badguys"))];
        foreach (BodyScript target in targets) target.ChangeToUnarmed();
        Wait(1);
        for (float passed = 0; passed < Patience; passed += 1 / 60f)
        {
            // Aims at the middle of the nearest figure, as somebody does who knows the weapon.
            shooter.armRotation = Angles.Of(targets[0].mainTorso.Transform.Position - shooter.Arms.Position);
            if (shooter.weapon.ammo == 0) shooter.weapon.ReloadWeapon();
            shooter.health = shooter.stamina = shooter.maxHealth;
            shooter.Shoot();
            Loop.RunFrame(1 / 60f);
            targets.RemoveAll(target => target.health <= (untilDeath ? 0 : target.dyingStateTreshold));
            if (targets.Count == 0) return passed;
        }
        return float.PositiveInfinity;
    }

    /// <summary>Seconds until the barrel has followed the pointer over a right angle, up to five degrees.</summary>
    static float TimeToTurn(WeaponPreset weapon)
    {
        Open();
        BodyScript shooter = Arm(AddBody(0, "goodguys"), weapon);
        shooter.armRotation = 90;
        Wait(2);
        shooter.armRotation = 0;
        float passed = 0;
        for (; MathF.Abs(Angles.Between(shooter.Arms.Angle, 0)) > 5; passed += 1 / 60f) Loop.RunFrame(1 / 60f);
        return passed;
    }

    static void Open(int seed = 0)
    {
        Chance.Seed(seed);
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
        BodyScript body = Template.Named("Enemies/BaseEnemy").Create(new Vector2(x, 1)).GetInChildren<BodyScript>()!;
        body.team = team;
        body.WakeUp();
        return body;
    }

    static BodyScript Arm(BodyScript body, WeaponPreset weapon)
    {
        (body.weapons[weapon.slot], body.weaponAmmos[weapon.slot]) = (weapon, weapon.magSize);
        body.ChangeWeapon(weapon.slot);
        return body;
    }

    static void Wait(float seconds)
    {
        for (float passed = 0; passed < seconds; passed += 1 / 60f) Loop.RunFrame(1 / 60f);
    }
}
