using System.Diagnostics;
using Vornak.Levels;

namespace Vornak.Tests.Processes;

/// <summary>The things of one level in everybody's game, on a line that loses, delays and swaps what is told of them.</summary>
public sealed class WorldTests
{
    const string BadLine = "--loss 10 --delay 70-130 --seed 1";

    const int ResendSeconds = 3;

    static LevelPart At(float x, string thing) => new(new(x, 0.7f), 0, $"Building/{thing}");

    /// <summary>A long floor. What one player does somewhere touches nothing else.</summary>
    static readonly string storeLevel = new Level
    {
        parts =
        [
            new(new(0, -1), 0, "Building/WhiteTile") { size = new(200, 2) }, new(new(-40, 1), 0, "Building/PlayerSpawn"),
            At(0, "MetalCrate"), At(20, "MetalCrate"), At(40, "MetalCrate"), At(60, "Pallet"),
            new(new(58.5f, 1), 0, "Building/Glass")
        ]
    }.Write();

    static Player.Thing[] Sees(Player player) => [.. player.Sees().World.Things.Values.OrderBy(static t => t.Id, StringComparer.Ordinal)];

    static Player.Thing Crate(Player player, int place) => Array.Find(Sees(player), thing => thing.Id.Contains($"MetalCrate(Clone)#{place}"))!;

    /// <summary>In nobody's game a thing is thrown back and forth: it goes no longer way than where it moves most smoothly.</summary>
    static void MovesAlike(Player[] all, int crate)
    {
        float[] ways = [.. all.Select(player => Crate(player, crate).Way)];
        Assert.All(ways, way => Assert.InRange(way, 0.2f, 1.5f * ways.Min() + 1));
    }

    /// <summary>Names and places.</summary>
    static void LieAlike(Party party, string when, params Player[] all)
    {
        Thread.Sleep(ResendSeconds * 1000);
        party.Until($"things lie alike {when}", () =>
        {
            Player.Thing[][] seen = [.. all.Select(Sees)];
            return seen.All(things => things.Length == seen[0].Length && things.Zip(seen[0]).All(static pair =>
                pair.First.Id.Split('/')[^1] == pair.Second.Id.Split('/')[^1] && MathF.Abs(pair.First.X - pair.Second.X) < 0.01f && MathF.Abs(pair.First.Y - pair.Second.Y) < 0.01f));
        });
    }

    static void Survey(params Player[] all)
    {
        foreach (Player player in all) player.Does("survey");
    }

    [Fact]
    public void Things_move_alike_whoever_moves_them_and_are_as_before_when_he_has_left()
    {
        using Party party = new(BadLine);
        Player[] all = [.. new[] { "Ann", "Bob", "Eve" }.Select(party.Join)];
        (Player ann, Player bob, Player eve) = (all[0], all[1], all[2]);
        ann.Does("create Store --max-players 5");
        foreach (Player guest in all[1..]) guest.Does("join Store");
        party.Until("all are in the lobby", () => all.All(p => p.Sees().Names.Count == all.Length));
        ann.Does($"level {party.NewFile(storeLevel)}");
        party.Until("all see each other", () => all.All(p => p.Sees().Bodies.Count == all.Length));

        // At rest all is told every three seconds, and nothing in between.
        ann.Does("body stand -1.5");
        ann.Does("body point 3 0.8");
        bob.Does("body stand 18.5");
        bob.Does("body point 23 0.8");
        foreach (Player player in (Player[])[ann, bob]) player.Plays(150);
        Stopwatch since = Stopwatch.StartNew();
        Player.Survey before = ann.Sees().World;
        Thread.Sleep(2 * ResendSeconds * 1000 + 1000);
        Player.Survey after = ann.Sees().World;
        Assert.InRange(after.Snapshots - before.Snapshots, 2, 1 + since.Elapsed.TotalSeconds / ResendSeconds);
        Assert.Equal(5 * (after.Snapshots - before.Snapshots), after.States - before.States);

        // One kicked crate is told of alone, and a client's yields to him at once.
        Survey(all);
        ann.Does("body do Kick");
        LieAlike(party, "after the host's kick", all);
        MovesAlike(all, 0);
        Player.Survey kicked = ann.Sees().World;
        Assert.InRange(kicked.Snapshots - after.Snapshots, 10, 1000);
        Assert.Equal(0, (kicked.States - after.States - (kicked.Snapshots - after.Snapshots)) % 4);
        Survey(all);
        bob.Does("body do Kick");
        LieAlike(party, "after a client's kick", all);
        Assert.True(Crate(bob, 1).IsOwn);
        MovesAlike(all, 1);
        Assert.InRange(Crate(eve, 1).X, 20.2f, 25);

        // Two clients push one crate from both sides.
        bob.Does("body stand 38");
        eve.Does("body stand 42");
        foreach (Player player in (Player[])[bob, eve]) player.Plays(50);
        Survey(all);
        bob.Does("hold D");
        eve.Does("hold A");
        bob.Plays(125);
        bob.Does("release D");
        eve.Does("release A");
        LieAlike(party, "after two have pushed", all);
        MovesAlike(all, 2);
        // What is far from a client only lies where the host has it.
        Assert.Equal([false, true], [Crate(eve, 0).Simulated, Crate(eve, 2).Simulated]);

        // A broken one leaves the same pieces, also for who comes later.
        bob.Does("body stand 57");
        bob.Does("body point 60 0.1");
        bob.Does("body hold Garand");
        bob.Plays(50);
        party.Until("a client breaks a pane and a pallet behind it", () =>
        {
            bob.Does("body do Fire");
            return Array.Exists(Sees(ann), static thing => thing.Id.Contains("debris"));
        });
        Player max = party.Join("Max");
        max.Does("join Store");
        party.Until("one more has come", () => max.Sees() is { IsLoading: false, Bodies.Count: 4 });
        LieAlike(party, "for all four", [.. all, max]);

        // Whoever leaves has his own things back.
        eve.Does("leave");
        party.Until("what was broken is whole again", () => Sees(eve) is [.., { X: > 55 }] own && own.Length == 5);
        float place = Crate(eve, 0).X;
        eve.Does($"body stand {(place - 1.5f).ToString(System.Globalization.CultureInfo.InvariantCulture)}");
        eve.Does("body point 5 0.8");
        eve.Plays(50);
        eve.Does("body do Kick");
        party.Until("she kicks her own crate", () => Crate(eve, 0).X > place + 0.2f);
        Assert.Equal(place, Crate(ann, 0).X, 0.01f);
        Assert.All([.. all, max], static player => Assert.Equal(0, player.Sees().Errors));
    }
}
