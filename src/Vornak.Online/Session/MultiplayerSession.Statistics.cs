/*
 * Sent and received bytes are added to running totals per kind of traffic, without a lock. Nothing
 * measures speed in the background: whoever calls DebugStats turns the growth since the last
 * sample into bytes per second, under networkStatsLock. Prepare sets all of it back before a
 * session is opened or joined. ActiveTransport works apart from this, from the peers and paths
 * under statusLock.
 */
namespace Vornak.Online;

/// <summary>How the line is, as the player can see it.</summary>
public readonly record struct NetworkDebugStats(int PingMs, int ReceivedBytesPerSecond, int SentBytesPerSecond, int SentNpcBytesPerSecond,
    int SentWorldBytesPerSecond, int SentAvatarBytesPerSecond, int SentOtherBytesPerSecond, float PacketLossPercent);

/// <summary>What travelled, and how it is called.</summary>
public static partial class MultiplayerSession
{
    const long SampleTicks = TimeSpan.TicksPerSecond / 4;

    /// <summary>
    /// The values index the three arrays of six, and DebugStats passes the rates on in this same
    /// order.
    /// </summary>
    enum Traffic { Received, Sent, Npc, World, Avatar, Other }

    static readonly Lock networkStatsLock = new();
    static readonly long[] trafficBytes = new long[6], sampledBytes = new long[6];
    static readonly int[] bytesPerSecond = new int[6];
    static long statsSampleTicks;
    static readonly SnapshotLosses snapshotLosses = new();

    static void Count(Traffic traffic, int length) => Interlocked.Add(ref trafficBytes[(int)traffic], length);

    static void CountSent(PacketType type, int length)
    {
        // Each length counts twice, in the sum and in one kind, so Sent is the total of the four
        // kinds after it.
        Count(Traffic.Sent, length);
        Count(type switch
        {
            PacketType.NpcSnapshot => Traffic.Npc,
            PacketType.WorldSnapshot or PacketType.WorldEnvironment or PacketType.WorldFire or PacketType.WorldExplosion or PacketType.DoorState => Traffic.World,
            PacketType.PlayerSnapshot or PacketType.PlayerState or PacketType.PlayerSpecialLines => Traffic.Avatar,
            _ => Traffic.Other
        }, length);
    }

    static void ResetNetworkStats()
    {
        PacketSequences.Reset();
        lock (statusLock) snapshotLosses.CountAnew();
        lock (networkStatsLock)
        {
            foreach (long[] totals in (long[][])[trafficBytes, sampledBytes]) Array.Clear(totals);
            Array.Clear(bytesPerSecond);
            statsSampleTicks = 0;
        }
    }

    public static NetworkDebugStats DebugStats()
    {
        int ping = PingMs;
        lock (networkStatsLock)
        {
            long now = Clock.Now;
            // Calls that come sooner get the last rates again; after a longer gap the rate is the
            // mean over all of it.
            if (now - statsSampleTicks >= SampleTicks)
            {
                for (int i = 0; i < trafficBytes.Length; i++)
                {
                    long total = Interlocked.Read(ref trafficBytes[i]);
                    // Zero means no sample yet, so the first one only sets the baseline. 5,000
                    // bytes in half a second give 5,000 * 10,000,000 / 5,000,000 = 10,000.
                    if (statsSampleTicks != 0) bytesPerSecond[i] = (int)((total - sampledBytes[i]) * TimeSpan.TicksPerSecond / (now - statsSampleTicks));
                    sampledBytes[i] = total;
                }
                // Only after the loop, as each rate needs the old time.
                statsSampleTicks = now;
            }
            return new(ping, bytesPerSecond[0], bytesPerSecond[1], bytesPerSecond[2], bytesPerSecond[3], bytesPerSecond[4], bytesPerSecond[5], snapshotLosses.Percent);
        }
    }

    /// <summary>Which way packets take.</summary>
    public static string ActiveTransport
    {
        get
        {
            lock (statusLock)
            {
                int all = peers.Count, direct = p2pPeers.Values.Count(static path => path.Connected);
                // The first match wins. In the last case, one direct path among three peers gives
                // "AUTO: P2P 1/3 + RELAY".
                return (connectionMode, all) switch
                {
                    (ConnectionMode.Relay, _) => "RELAY",
                    (ConnectionMode.P2P, 0) => relayFallback ? "P2P + RELAY" : "P2P: CONNECTING",
                    (ConnectionMode.P2P, _) => direct < all ? "P2P + RELAY" : "P2P",
                    (_, 0) => relayFallback ? "AUTO: RELAY" : "AUTO: CONNECTING",
                    _ => direct >= all ? "AUTO: P2P" : direct == 0 ? "AUTO: RELAY" : $"AUTO: P2P {direct}/{all} + RELAY"
                };
            }
        }
    }
}
