/*
 * Finds what 2,000 logic gates add to a simulation step by playing one generated level twice,
 * without the gates and with them, and printing the difference of the two means. The doors and
 * timers are in both runs, so their cost falls out of the result. The startup calls in Run come
 * before the first level is played.
 */
using System.Diagnostics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Mobile;
using Vornak.Online;

namespace Vornak.Bench;

/// <summary>A level that thinks: 2,000 gates, all of which change in every step, beside 100 doors and triggers.</summary>
static class MachineBench
{
    const int Gates = 2000, Things = 100, Steps = 500;

    public static void Run()
    {
        Startup.BeforeFirstScene();
        VornakMultiplayerBootstrap.Install();
        double empty = Measure(0), full = Measure(Gates);
        Table.Line("2,000 gates beside 100 doors and triggers, a step", $"{full - empty:0.00} ms", "below 1 ms");
    }

    static double Measure(int gates)
    {
        // Door and timer ids run from 10,000 to 10,099 and aim at 20,000, apart from the numbers 1
        // to 2,000 that the gates use.
        LevelPart[] parts =
        [
            new(new(0, -1), 0, "Building/WhiteTile") { size = new(40, 2) },
            .. Enumerable.Range(0, Things).Select(static i => new LevelPart(new(50 + 2 * i, 2), 0, i % 2 == 0 ? "Building/Door" : "Building/Triggers/Timer") { id = 10_000 + i, activId = 20_000, size = new(1, 2), force = new(5, 4) }),
            .. Enumerable.Range(0, gates).Select(Gate),
        ];
        SceneLoader.PlayLevel(new Level { parts = parts }.Write());
        for (int i = 0; i < 1000 && SceneLoader.main!.isLoading; i++) Loop.RunFrame(0.02f);
        // These steps are not timed; they let the level and the runtime warm up before the clock
        // starts.
        for (int i = 0; i < Steps; i++) Loop.RunFrame(0.02f);
        long start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Steps; i++) Loop.RunFrame(0.02f);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds / Steps;
    }

    /// <summary>A ring of inverters: half of them are high, and the others in the next step.</summary>
    static LevelPart Gate(int place)
    {
        // Each gate writes the number that the next one reads: place 0 reads 1 and writes 2, and
        // place 1,999 reads 2,000 and, through the remainder, writes 1, which closes the ring.
        CustomPropInstance gate = new(CustomPropRegistry.Find("MP/Logic/NOT")!);
        ((NotGateData)gate.Data).input = 1 + place;
        ((NotGateData)gate.Data).output = 1 + (place + 1) % Gates;
        return new(new(place % 100, 10 + place / 100), 0, LevelParts.Foreign) { team = gate.Write() };
    }
}
