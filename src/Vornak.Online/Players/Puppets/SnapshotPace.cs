namespace Vornak.Online;

/// <summary>
/// How fast snapshots are played. They come in fits and starts, but were taken at an even pace, and so they are shown: each lasts as long
/// as it took its player. What has piled up is made good by playing a little faster.
/// </summary>
sealed class SnapshotPace
{
    /// <summary>Seconds.</summary>
    public const float ShortestWindow = 0.02f, LongestWindow = 0.3f;

    /// <summary>Of the mean, that a new measurement has, and how much faster a second of delay is made good.</summary>
    const float Weight = 0.05f, Haste = 3;

    int lastSequence;
    double lastArrival;

    /// <summary>Between two snapshots of this player.</summary>
    float interval;

    /// <summary>Seconds in which to reach the snapshot that came now.</summary>
    /// <param name="unfinished">Seconds of the last window that are not played yet.</param>
    public float Window(int sequence, double now, float unfinished)
    {
        int steps = sequence - lastSequence;
        float gap = (float)(now - lastArrival);
        (lastSequence, lastArrival) = (sequence, now);
        if (gap > 1 || steps < 1) return ShortestWindow;
        float measured = gap / steps;
        interval = interval == 0 ? measured : Maths.Lerp(interval, measured, Weight);
        float toPlay = unfinished + steps * interval;
        return Math.Clamp(toPlay / (1 + Haste * unfinished), ShortestWindow, LongestWindow);
    }
}
