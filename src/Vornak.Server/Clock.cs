using System.Diagnostics;

namespace Vornak.Server;

/// <summary>Seconds that no change of the system's clock disturbs.</summary>
static class Clock
{
    public static double Now => Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;
}
