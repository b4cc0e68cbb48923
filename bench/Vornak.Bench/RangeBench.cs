using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Player;
using Vornak.Weapons;

namespace Vornak.Bench;

/// <summary>
/// What each weapon is good for, shot by the player on the range with mouse and trigger: seconds from the first shot to a
/// target's death, reloads included, and how the weapon handles.
/// </summary>
public static class RangeBench
{
    const int Tries = 9;

    /// <summary>A fight that lasts longer counts as lost.</summary>
    const float Patience = 12;

    /// <summary>The edge of the ground from which the far targets are shot.</summary>
    const float Stand = -0.4f;

    /// <summary>Where targets stand, and from where they are shot.</summary>
    static readonly (float Target, float From)[] shots = [(6, 4), (6, Stand), (12, Stand), (20, Stand), (30, Stand)];

    /// <summary>Four who stand together.</summary>
    static readonly float[] group = [4.6f, 5.3f, 6, 6.7f];

    /// <summary>Of one weapon, less is better: seconds to kill at each distance, to fell four in a row, to turn, to reload.</summary>
    readonly record struct Row(WeaponPreset Weapon, float[] Measures);

    static BodyScript Player => PlayerScript.player!.bodyScript;

    public static void Run()
    {
        Console.WriteLine($"{"seconds to kill at",-18}{string.Concat(shots.Select(static s => $"{s.Target - s.From,7:0}"))}{"four",8}{"turn",7}{"reload",8}{"rounds",8}");
        Row[] rows = [.. Resources.LoadAll<WeaponPreset>("Weapons").Select(Rate)];
        foreach (Row better in rows)
            foreach (Row worse in rows)
                if (better != worse && better.Measures.Zip(worse.Measures).All(static m => m.First <= m.Second))
                    Console.WriteLine($"{better.Weapon.name} is better than {worse.Weapon.name} in everything");
    }

    static Row Rate(WeaponPreset weapon)
    {
        float reload = weapon.hasSpecialReload ? weapon.specialAnims[0].Length : weapon.ReloadAnim!.Length;
        float[] measures =
        [
            .. shots.Select(shot => TimeToWin(weapon, shot.From, [shot.Target], untilDeath: true)),
            TimeToWin(weapon, Stand, group, untilDeath: false), TimeToTurn(weapon), reload, -weapon.magSize,
        ];
        string shown = string.Concat(measures.Select(static m => m == float.PositiveInfinity ? $"{"-",7}" : $"{MathF.Abs(m),7:0.##}"));
        Console.WriteLine($"{weapon.name,-18}{shown}");
        return new(weapon, measures);
    }

    /// <summary>Usual time until all of them are dead, or lie for good.</summary>
    static float TimeToWin(WeaponPreset weapon, float from, float[] targets, bool untilDeath)
    {
        float[] times = [.. Enumerable.Range(0, Tries).Select(seed => Fight(weapon, from, targets, seed, untilDeath)).Order()];
        return times[Tries / 2];
    }

    static float Fight(WeaponPreset weapon, float from, float[] places, int seed, bool untilDeath)
    {
        Enter(weapon, from, seed);
        foreach (float place in places)
            if (!Targets().Any(target => IsAt(target, place))) AddTarget(place);
        List<BodyScript> targets = [.. places.Select(static place => Targets().First(target => IsAt(target, place)))];
        // Nobody else stands in the way.
        foreach (BodyScript other in Targets().Except(targets)) other.Transform.Position = new(-20, 1);
        Aim(targets[0], 1);
        for (float passed = 0; passed < Patience; passed += 1 / 60f)
        {
            if (weapon.fullAuto && Player.weapon.ammo > 0) ScriptedInput.Hold(Key.Mouse0);
            else
            {
                ScriptedInput.Release(Key.Mouse0);
                ScriptedInput.Tap(Player.weapon.ammo > 0 ? Key.Mouse0 : PlayerScript.player!.keys["Reload"]);
            }
            Aim(targets[0], 1 / 60f);
            if (!Player.isAlive) break;
            targets.RemoveAll(target => target.health <= (untilDeath ? 0 : target.dyingStateTreshold));
            if (targets.Count == 0) return passed;
        }
        return float.PositiveInfinity;
    }

    /// <summary>Seconds until the barrel has followed the pointer over a right angle, up to five degrees.</summary>
    static float TimeToTurn(WeaponPreset weapon)
    {
        Enter(weapon, Stand, seed: 0);
        Point(Player.Arms.Position + new Vector2(0.01f, 5), 2);
        float passed = 0;
        for (; MathF.Abs(Angles.Between(Player.Arms.Angle, 0)) > 5; passed += 1 / 60f) Point(Player.Arms.Position + new Vector2(5, 0), 1 / 60f);
        return passed;
    }

    static void Enter(WeaponPreset weapon, float place, int seed)
    {
        ScriptedInput.Reset();
        Chance.Seed(seed);
        TestScenes.TryOpen("range");
        Loop.RunFrame(1 / 60f);
        BodyScript body = Player;
        body.Transform.Position = new(place, 1);
        body.Arm(weapon);
        body.ammoAmount[weapon.ammoType] = 1000;
    }

    static IEnumerable<BodyScript> Targets() => Find.All<BodyScript>().Where(static body => !body.isPlayer);

    static bool IsAt(BodyScript body, float place) => MathF.Abs(body.Transform.Position.X - place) < 0.3f;

    static void AddTarget(float place)
    {
        BodyScript target = TestScenes.AddBody(new(place, 1));
        target.WakeUp();
        target.ChangeToUnarmed();
    }

    /// <summary>At the middle of the figure, as somebody does who knows the weapon.</summary>
    static void Aim(BodyScript target, float seconds) => Point(target.mainTorso.Transform.Position, seconds);

    static void Point(Vector2 place, float seconds)
    {
        for (float passed = 0; passed < seconds; passed += 1 / 60f)
        {
            ScriptedInput.Point(Camera.Main!.WorldToScreen(place));
            Loop.RunFrame(1 / 60f);
        }
    }
}
