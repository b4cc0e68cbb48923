using System.Net;

namespace Vornak.Server;

/// <summary>A player of a lobby, from the moment the directory let him in.</summary>
sealed class Member(ushort id, string name, IPAddress origin, double now)
{
    public readonly ushort Id = id;
    public readonly string Name = name;

    /// <summary>Where he asked the directory from.</summary>
    public readonly IPAddress Origin = origin;

    /// <summary>The relay knows him by nothing else.</summary>
    public readonly string Key = Secret.New();

    /// <summary>Where the relay reaches him; none until he has shown his key there.</summary>
    public SocketAddress? Address;

    public readonly double JoinedAt = now;

    /// <summary>Seconds, as all times here: his last datagram, or his joining.</summary>
    public double LastHeard = now;

    /// <summary>Until then he waits for the answer to his key and would take anything else for a failure.</summary>
    public double QuietUntil;

    public bool WantsDirectLinks;

    /// <summary>Datagrams in a second, each recipient counted: several times what the host of a full lobby has to tell.</summary>
    const double MostForwarded = 50_000;

    double allowance = MostForwarded, allowedAt = now;

    /// <summary>False for whoever sends so much that the relay would have no time for others.</summary>
    public bool MaySendTo(int recipients, double now)
    {
        allowance = Math.Min(MostForwarded, allowance + (now - allowedAt) * MostForwarded);
        allowedAt = now;
        if (allowance < recipients) return false;
        allowance -= recipients;
        return true;
    }

    public double LeftAt = double.PositiveInfinity;

    public bool IsPresent => double.IsPositiveInfinity(LeftAt);
}
