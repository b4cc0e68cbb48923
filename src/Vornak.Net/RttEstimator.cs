namespace Vornak.Net;

/// <summary>How long a peer takes to answer, and from that how long to wait before a packet is sent again.</summary>
sealed class RttEstimator
{
    public const int InitRetryMs = 250, MinRetryMs = 25, MaxRetryMs = 1000;

    int smoothedRTT, RTTVariance;

    public int RetryMs { get; private set; } = InitRetryMs;

    public void AddSample(int milliseconds)
    {
        milliseconds = Math.Max(1, milliseconds);
        if (smoothedRTT == 0) (smoothedRTT, RTTVariance) = (milliseconds, milliseconds / 2);
        else
        {
            RTTVariance = (3 * RTTVariance + Math.Abs(smoothedRTT - milliseconds)) / 4;
            smoothedRTT = (7 * smoothedRTT + milliseconds) / 8;
        }
        RetryMs = Math.Clamp(smoothedRTT + 4 * RTTVariance, MinRetryMs, MaxRetryMs);
    }
}
