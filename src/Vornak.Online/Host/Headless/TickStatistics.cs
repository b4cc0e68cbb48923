using System.Globalization;

namespace Vornak.Online;

/// <summary>How evenly the physics steps of a server came in the last second. Times are real seconds.</summary>
sealed class TickStatistics
{
    const double SampleSeconds = 1;

    /// <summary>A step that comes later than this many step lengths after the one before.</summary>
    const double Late = 1.5;

    double sampleStart = -1, lastTick, maximumMs;
    int ticks, lateTicks;

    (double Rate, double AverageMs, double MaximumMs, double LatePercent) last;

    public void Tick(double now)
    {
        if (sampleStart < 0) sampleStart = lastTick = now;
        else
        {
            double interval = (now - lastTick) * 1000;
            maximumMs = Math.Max(maximumMs, interval);
            ticks++;
            if (interval > Late * Time.StepLength * 1000) lateTicks++;
            lastTick = now;
        }
        double seconds = now - sampleStart;
        if (seconds < SampleSeconds) return;
        last = (ticks / seconds, seconds * 1000 / ticks, maximumMs, lateTicks * 100.0 / ticks);
        (sampleStart, ticks, lateTicks, maximumMs) = (now, 0, 0, 0);
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"TPS: {last.Rate:0} | tick interval: avg {last.AverageMs:0.0} ms | max {last.MaximumMs:0.0} ms | jitter {last.MaximumMs - last.AverageMs:0.0} ms | late ticks: {last.LatePercent:0}%");
}
