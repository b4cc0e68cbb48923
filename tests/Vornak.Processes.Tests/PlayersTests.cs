/*
 * Checks how players' bodies move and stand in one another's games. Each test opens its own Party,
 * and Meet brings its players into one lobby and level. The tests then give commands with Does and
 * read reports with Sees, while party.Until waits for conditions that take time to come true. Both
 * tests of moving bodies hand the watchers' speeds to MovesEvenly; the third compares places a
 * second apart.
 */
using Vornak.Levels;

namespace Vornak.Tests.Processes;

/// <summary>Players in one level, on a line that loses, delays and swaps what they tell of each other.</summary>
public sealed class PlayersTests
{
    /// <summary>
    /// Swaps need no option of their own: with delays from 70 to 130 a later message can overtake
    /// an earlier one.
    /// </summary>
    const string BadLine = "--loss 10 --delay 70-130 --seed 1";

    /// <summary>A long floor and nothing else.</summary>
    static string Track(Party party) => party.NewFile(new Level
    {
        parts = [new(new(60, -1), 0, "Building/WhiteTile") { size = new(200, 2) }, new(new(0, 1), 0, "Building/PlayerSpawn") { id = 1 }]
    }.Write());

    /// <summary>
    /// The first name becomes the host and the others his guests, in the order given, so callers
    /// may pick players by index. At least one name is needed, and the lobby takes eight. The level
    /// waits until everybody lists everybody.
    /// </summary>
    static Player[] Meet(Party party, string level, params string[] names)
    {
        Player[] all = [.. names.Select(party.Join)];
        all[0].Does("create Den --max-players 8");
        foreach (Player guest in all[1..]) guest.Does("join Den");
        party.Until("all are there", () => all.All(p => p.Sees().Names.Count == all.Length));
        all[0].Does($"level {level}");
        party.Until("all see each other in the level", () => all.All(p => p.Sees().Bodies.Count == all.Length));
        return all;
    }

    /// <summary>Units per second. What waits for news trembles by the last digit of its place, which is much for a short frame.</summary>
    const float Rounding = 0.1f;

    /// <summary>Nobody's picture of another one goes back, or jumps ahead unless the machine has held somebody up.</summary>
    /// <param name="least">Units per second in any frame; the others are means.</param>
    static void MovesEvenly(Party party, Player[] all, Player[] watching, int frames, float least, float slowest, float fastest)
    {
        int Halts() => all.Sum(static player => player.Sees().Halts);
        // Halts are summed before the wait and again after the speeds are read. A halt in between,
        // in any player's game, drops the checks of mean, least and greatest speed; only the one
        // against going back remains.
        int before = Halts();
        party.Until("all have watched long enough", () => watching.All(player => player.Sees().Speeds.Count >= frames));
        List<float>[] seen = [.. watching.Select(static player => player.Sees().Speeds)];
        bool isEven = Halts() == before;
        foreach (List<float> speeds in seen)
        {
            Assert.InRange(speeds.Min(), -Rounding, float.MaxValue);
            if (!isEven) continue;
            Assert.InRange(speeds.Average(), slowest, fastest);
            Assert.InRange(speeds.Min(), least, float.MaxValue);
            // With a mean of 8 no frame may show more than 16.
            Assert.InRange(speeds.Max(), 0, 2 * speeds.Average());
        }
    }

    [Fact]
    public void A_runner_moves_evenly_in_everybodys_game()
    {
        using Party party = new(BadLine);
        Player[] all = Meet(party, Track(party), "Ann", "Bob", "Eve");
        Player runner = all[1];
        ushort id = runner.Sees().Id;
        float start = runner.Sees().Bodies[id].X;
        runner.Does("hold D");
        party.Until("he runs", () => runner.Sees().Bodies[id].X > start + 8);
        // He is more than 8 units on his way by now, which keeps his standing start out of what
        // the others measure.
        foreach (Player other in (Player[])[all[0], all[2]]) other.Does($"watch {id}");
        MovesEvenly(party, all, [all[0], all[2]], 200, 0, 3, 20);
    }

    [Fact]
    public void Two_karts_race_without_a_halt_until_a_wall_throws_the_first_driver_out()
    {
        const int wall = 400;
        using Party party = new(BadLine);
        string track = party.NewFile(new Level
        {
            parts =
            [
                new(new(200, -1), 0, "Building/WhiteTile") { size = new(500, 2) }, new(new(wall, 3), 0, "Building/WhiteTile") { size = new(4, 8) },
                new(new(0, 1), 0, "Building/PlayerSpawn") { id = 1 }, new(new(5, 0.5f), 0, "Building/GoKart"), new(new(14, 0.5f), 0, "Building/GoKart")
            ]
        }.Write());
        Player[] all = Meet(party, track, "Ann", "Bob", "Eve");
        Player[] racers = all[..2];
        party.Until("both sit in their karts", () =>
        {
            for (int i = 0; i < racers.Length; i++)
            {
                // Who drives already is left alone. The other is sent to his kart again: 5 for the
                // first, 5 + 9 = 14 for the second, as placed in the level.
                if (racers[i].Sees().Fight!.Drives) continue;
                racers[i].Does($"body stand {5 + 9 * i} 2");
                racers[i].Does("body do EnterVehicle");
                racers[i].Plays(10);
            }
            return racers.All(static r => r.Sees().Fight!.Drives);
        });
        foreach (Player racer in racers)
        {
            racer.Does("body forget");
            racer.Does("hold D");
        }
        party.Until("both are fast", () => racers.Select(static r => r.Sees()).All(static sees => sees.Bodies[sees.Id].X > 60));
        // 1 - i is the other of the two, so each driver watches his rival. Measuring starts past
        // 60 and has to be over before the wall at 400.
        for (int i = 0; i < racers.Length; i++) racers[i].Does($"watch {racers[1 - i].Sees().Id}");
        all[2].Does($"watch {racers[1].Sees().Id}");
        MovesEvenly(party, all, all, 100, 0.1f, 10, 40);
        party.Until("the wall throws the first one out", () => racers.Any(static r => r.Sees().Fight!.Falls > 0));
    }

    [Fact]
    public void Who_begin_in_one_place_step_apart_and_stand()
    {
        using Party party = new(BadLine);
        Player[] all = Meet(party, Track(party), "Ann", "Bob");
        float[] Places() => [.. all.Select(static player => player.Sees()).Select(static sees => sees.Bodies[sees.Id].X)];
        party.Until("both stand, and not in one place", () =>
        {
            // Each try takes a second. Places 0 and 1.1 pass if neither shifts by 0.02 meanwhile;
            // 0 and 0.5 are too close, 0 and 2 too far apart.
            float[] before = Places();
            Thread.Sleep(1000);
            return MathF.Abs(before[0] - before[1]) is > 0.8f and < 2 && Places().Zip(before).All(static place => MathF.Abs(place.First - place.Second) < 0.02f);
        });
    }
}
