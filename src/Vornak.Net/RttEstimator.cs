namespace Vornak.Net;

/// <summary>
/// How long a peer takes to answer, and from that how long to wait before a packet is sent again, and how many of a large thing may be
/// under way: more would only wait in a router, and all others' packets behind them.
/// </summary>
sealed class RttEstimator
{
    public const int InitRetryMs = 250, MinRetryMs = 25, MaxRetryMs = 1000;

    /// <summary>
    /// On an even line whatever comes a little late would else be sent again, and teach nothing: only the early answers are measured.
    /// </summary>
    const int LeastVariance = 5;

    const int LeastWindow = 8, MostWindow = 128;

    /// <summary>By which the way may become longer than it is at best.</summary>
    const int MostQueueMs = 100;

    int smoothedRTT, RTTVariance, shortest = int.MaxValue;

    public int RetryMs { get; private set; } = InitRetryMs;

    /// <summary>Packets.</summary>
    public int Window { get; private set; } = 2 * LeastWindow;

    public void AddSample(int milliseconds)
    {
        milliseconds = Math.Max(1, milliseconds);
        shortest = Math.Min(shortest, milliseconds);
        Window = Math.Clamp(Window + (milliseconds - shortest < MostQueueMs ? 1 : -1), LeastWindow, MostWindow);
        if (smoothedRTT == 0) (smoothedRTT, RTTVariance) = (milliseconds, milliseconds / 2);
        else
        {
            RTTVariance = (3 * RTTVariance + Math.Abs(smoothedRTT - milliseconds)) / 4;
            smoothedRTT = (7 * smoothedRTT + milliseconds) / 8;
        }
        RetryMs = Math.Clamp(smoothedRTT + 4 * Math.Max(LeastVariance, RTTVariance), MinRetryMs, MaxRetryMs);
    }

    /// <summary>A packet or its answer was lost, perhaps because too much was under way.</summary>
    public void NoteLoss() => Window = Math.Max(LeastWindow, Window - 2);
}
