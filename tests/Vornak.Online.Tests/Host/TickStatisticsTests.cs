/*
 * Checks that tick figures cover the last second alone, so the hour's gap before the 20 ms ticks
 * shows neither as maximum nor as jitter.
 */
using Vornak.Online;

namespace Vornak.Tests.Host;

public class TickStatisticsTests
{
    /// <summary>After an hour in which nobody asked.</summary>
    [Fact]
    public void A_server_tells_of_its_last_second()
    {
        TickStatistics ticks = new();
        ticks.Tick(0);
        for (double now = 3600; now < 3601.5; now += 0.02) ticks.Tick(now);
        Assert.Equal("TPS: 50 | tick interval: avg 20.0 ms | max 20.0 ms | jitter 0.0 ms | late ticks: 0%", ticks.ToString());
    }
}
