using System.Diagnostics;

namespace Vornak.Net;

/// <summary>The time of everything online, in ticks of 100 ns: UTC as it was at the start, and from there by a timer that nobody sets.</summary>
public static class Clock
{
    static readonly long Start = DateTime.UtcNow.Ticks, Timer = Stopwatch.GetTimestamp();

    public static long Now => Start + Stopwatch.GetElapsedTime(Timer).Ticks;

    /// <summary>Since the program first asked.</summary>
    public static double Seconds => Stopwatch.GetElapsedTime(Timer).TotalSeconds;
}
