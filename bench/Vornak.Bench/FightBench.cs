using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Npc;

namespace Vornak.Bench;

/// <summary>A hundred fights without a window, all species in turn, each against the next ones in the row.</summary>
public static class FightBench
{
    const int Fights = 100;

    /// <summary>Seconds. A fight that lasts longer has no winner.</summary>
    const float Patience = 120;

    /// <summary>What came of a fight, and the longest time in seconds that somebody ran against a wall.</summary>
    readonly record struct Outcome(BodyScript? Winner, float Time, float AgainstWall);

    public static void Run()
    {
        int won = 0;
        float longest = 0, worstWall = 0;
        Dictionary<string, int> victories = [];
        for (int i = 0; i < Fights; i++)
        {
            int species = FightScene.Species.Count;
            string left = FightScene.Species[i % species].Name, right = FightScene.Species[(i + 1 + i / species) % species].Name;
            Outcome outcome = Fight(left, right, i);
            if (outcome.Winner != null)
            {
                won++;
                longest = Math.Max(longest, outcome.Time);
                string winner = outcome.Winner.team == "left" ? left : right;
                victories[winner] = victories.GetValueOrDefault(winner) + 1;
            }
            worstWall = Math.Max(worstWall, outcome.AgainstWall);
            if (outcome.Winner == null || outcome.AgainstWall > 5) Console.WriteLine($"{i}: {left} against {right}, {outcome.Time:0} s, {outcome.AgainstWall:0.#} s against a wall");
        }
        Console.WriteLine($"{won} of {Fights} fights have a winner, the longest after {longest:0} s; at most {worstWall:0.#} s against a wall");
        Console.WriteLine(string.Join(", ", victories.OrderByDescending(static v => v.Value).Select(static v => $"{v.Key} {v.Value}")));
    }

    static Outcome Fight(string left, string right, int seed)
    {
        Chance.Seed(seed);
        FightScene.OpenRing();
        BodyScript[] fighters = [FightScene.Place(left, null, "left", new(-10, 0.95f)), FightScene.Place(right, null, "right", new(10, 0.95f))];
        float[] still = new float[2];
        float worst = 0, passed = 0;
        for (; passed < Patience; passed += 1 / 60f)
        {
            Loop.RunFrame(1 / 60f);
            for (int i = 0; i < 2; i++)
            {
                BodyScript body = fighters[i];
                bool runs = body.CurrentState != EntityState.Idle && body.CanMove() && MathF.Abs(body.actualVelocity()) < 0.3f;
                still[i] = runs ? still[i] + 1 / 60f : 0;
                worst = Math.Max(worst, still[i]);
            }
            if (fighters.Count(static f => f.isAlive) < 2) return new(fighters.FirstOrDefault(static f => f.isAlive), passed, worst);
        }
        return new(null, passed, worst);
    }
}
