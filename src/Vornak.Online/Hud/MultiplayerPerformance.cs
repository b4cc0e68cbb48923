using System.Diagnostics;

namespace Vornak.Online;

/// <summary>What online play takes and sends in a second, for whoever looks for the cause of a slow game. Main thread only.</summary>
public static class MultiplayerPerformance
{
    /// <summary>Milliseconds first, then numbers.</summary>
    public enum Figure
    {
        Npcs, World, Avatars, TellingOwn, ShowingOthers, Distances,
        NpcPacketsSent, NpcsSent, NpcPacketsReceived, NpcsReceived, WorldPacketsSent, ThingsSent, WorldPacketsReceived, ThingsReceived, Count
    }

    /// <summary>Adds the time until it goes out of scope.</summary>
    public readonly ref struct Measurement(Figure figure)
    {
        readonly long began = Stopwatch.GetTimestamp();

        public void Dispose() => Add(figure, Stopwatch.GetElapsedTime(began).TotalMilliseconds);
    }

    static readonly double[] pending = new double[(int)Figure.Count], lastSecond = new double[(int)Figure.Count];
    static double nextSample;

    public static double Of(Figure figure) => lastSecond[(int)figure];

    public static Measurement Measure(Figure figure) => new(figure);

    public static void Add(Figure figure, double amount) => pending[(int)figure] += amount;

    /// <summary>Once a frame.</summary>
    internal static void Sample()
    {
        if (Time.RealNow < nextSample) return;
        nextSample = Time.RealNow + 1;
        pending.CopyTo(lastSecond, 0);
        Array.Clear(pending);
    }
}
