using System.Globalization;

namespace Vornak.Online;

/// <summary>How evenly the physics steps of a server come. Times are real seconds.</summary>
sealed class TickStatistics
{
    const double LeastSampleSeconds = 0.25;

    /// <summary>A step that comes later than this many step lengths after the one before.</summary>
    const double Late = 1.5;

    double sampleStart = -1, lastTick = -1, totalMs, maximumMs;
    int ticks, intervals, lateIntervals;

    string line = "TPS: 0";

    public void Tick(double now)
    {
        ticks++;
        if (lastTick >= 0)
        {
            double interval = (now - lastTick) * 1000;
            totalMs += interval;
            maximumMs = Math.Max(maximumMs, interval);
            intervals++;
            if (interval > Late * Time.StepLength * 1000) lateIntervals++;
        }
        lastTick = now;
    }

    /// <summary>Sums up since the last time, unless that is too short ago to say anything.</summary>
    public string Sample(double now)
    {
        if (sampleStart < 0) sampleStart = now;
        if (now - sampleStart < LeastSampleSeconds) return line;
        double average = intervals > 0 ? totalMs / intervals : 0;
        double late = intervals > 0 ? Math.Round(lateIntervals * 100.0 / intervals) : 0;
        line = string.Create(CultureInfo.InvariantCulture, $"TPS: {Math.Round(ticks / (now - sampleStart))} | tick interval: avg {average:0.0} ms | max {maximumMs:0.0} ms | jitter {maximumMs - average:0.0} ms | late ticks: {late}%");
        (sampleStart, ticks, intervals, lateIntervals, totalMs, maximumMs) = (now, 0, 0, 0, 0, 0);
        return line;
    }
}
