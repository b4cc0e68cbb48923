/*
 * Runs three games over a slow line that loses messages and writes down how each of them sees the
 * crates while players kick and push them. The first player opens the lobby and, once all have
 * joined, starts the level from a file. Then 80 rounds ask every game for its state and give
 * orders at fixed rounds; the printed lines allow a comparison of the games round by round.
 */
using System.Globalization;
using Vornak.Levels;
using Xunit.Abstractions;

namespace Vornak.Tests.Processes;

/// <summary>The things of one level in everybody's game.</summary>
public sealed class WorldTests(ITestOutputHelper output)
{
    const string BadLine = "--loss 10 --delay 70-130 --seed 1";

    /// <summary>A long floor with crates on it, 20 units apart.</summary>
    static readonly string storeLevel = new Level
    {
        parts =
        [
            new(new(0, -1), 0, "Building/WhiteTile") { size = new(200, 2) }, new(new(-40, 1), 0, "Building/PlayerSpawn"),
            .. Enumerable.Range(0, 4).Select(static i => new LevelPart(new(20 * i, 0.5f), 0, "Building/MetalCrate"))
        ]
    }.Write();

    [Fact]
    public void A_crate_tumbles_alike_everywhere_whoever_kicks_it()
    {
        using Party party = new(BadLine);
        Player[] all = [.. new[] { "Ann", "Bob", "Eve" }.Select(party.Join)];
        all[0].Does("create Store --max-players 4");
        foreach (Player guest in all[1..]) guest.Does("join Store");
        party.Until("all are in the lobby", () => all.All(p => p.Sees().Names.Count == all.Length));
        all[0].Does($"level {party.NewFile(storeLevel)}");
        party.Until("all see each other", () => all.All(p => p.Sees().Bodies.Count == all.Length));
        Thread.Sleep(3000);
        for (int round = 0; round < 80; round++)
        {
            foreach (Player p in all)
            {
                Player.View v = p.Sees();
                output.WriteLine($"{round} {p.Name} {v.World.Snapshots} {v.World.States} at {v.Bodies[v.Id].X:0.00} {v.Bodies[v.Id].Y:0.00} " + string.Join(" | ", v.World.Things.Values.OrderBy(static t => t.Id).Select(static t => string.Create(CultureInfo.InvariantCulture, $"{t.X:0.00} {t.Y:0.00} {t.Angle:0} {(t.IsAwake ? "a" : "-")} {t.Fastest:0.0} {t.MovedAfter:0.00}"))));
            }
            if (round == 3)
            {
                // The crates lie at 0, 20, 40 and 60, so both players stand 1.5 to the left of
                // one, each at his own. In round 6 they point 2 to the right of its centre, and in
                // round 8 they kick.
                all[0].Does("body stand -1.5"); 
                all[1].Does("body stand 18.5");
            }
            if (round == 6) { all[0].Does("body point 2 0.8"); all[1].Does("body point 22 0.8"); }
            if (round == 8) foreach (Player p in all) p.Does("survey");
            if (round == 8) foreach (Player p in all[..2]) p.Does("body do Kick");
            // Bob and Eve stand 2 to either side of the crate at 40, and hold their keys from
            // round 42 to 52.
            if (round == 35) { all[1].Does("body stand 38"); all[2].Does("body stand 42"); }
            if (round == 42) { foreach (Player p in all) p.Does("survey"); all[1].Does("hold D"); all[2].Does("hold A"); }
            if (round == 52) { all[1].Does("release D"); all[2].Does("release A"); }
            // Rounds 9 to 19 and 43 to 59 pause half as long, which gives a finer picture after
            // the kick and around the push.
            Thread.Sleep(round is > 8 and < 20 or > 42 and < 60 ? 100 : 200);
        }
    }
}
