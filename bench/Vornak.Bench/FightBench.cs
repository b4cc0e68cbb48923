/*
 * Plays a hundred seeded fights between species and prints how many were decided, the longest
 * time, the worst time against a wall and the victories of each species, most first.
 */
namespace Vornak.Bench;

/// <summary>A hundred fights without a window, all species in turn, each against the next ones in the row.</summary>
public static class FightBench
{
    const int Fights = 100;

    public static void Run()
    {
        int won = 0, species = FightScene.Species.Count;
        float longest = 0, worstWall = 0;
        Dictionary<string, int> victories = [];
        for (int i = 0; i < Fights; i++)
        {
            // With 12 species, fight 0 is species 0 against 1, and fight 12, a round later,
            // species 0 against 2.
            string left = FightScene.Species[i % species].Name, right = FightScene.Species[(i + 1 + i / species) % species].Name;
            FightScene.Outcome outcome = FightScene.Fight(left, right, seed: i);
            longest = Math.Max(longest, outcome.Time);
            worstWall = Math.Max(worstWall, outcome.AgainstWall);
            // An undecided fight still counts for the two maxima above, but for nobody's
            // victories.
            if (outcome.Winner == null) continue;
            won++;
            string winner = outcome.Winner.team == "left" ? left : right;
            victories[winner] = victories.GetValueOrDefault(winner) + 1;
        }
        Console.WriteLine($"{won} of {Fights} fights have a winner, the longest lasts {longest:0} s; at most {worstWall:0.#} s against a wall");
        Console.WriteLine(string.Join(", ", victories.OrderByDescending(static v => v.Value).Select(static v => $"{v.Key} {v.Value}")));
    }
}
