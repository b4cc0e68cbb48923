using System.Net;
using System.Security.Cryptography;

namespace Vornak.Server;

/// <summary>One lobby with everybody in it. Whoever left stays for a moment, since the parting notice is on its way.</summary>
sealed class Lobby
{
    public const ushort HostId = 1;
    const ushort HighestId = 64;

    /// <summary>By address; on one machine, where all have the same, by name.</summary>
    readonly record struct Ban(IPAddress Origin, string Name, double Until);

    readonly Queue<ushort> freeIds = new();
    readonly List<Ban> bans = [];

    /// <summary>Several players have the name that was banned, or none: it falls on the one that the host removes next.</summary>
    double undecidedBanSeconds;

    public readonly string Id = Secret.New();
    public readonly Member Host;
    public readonly List<Member> Members;

    /// <summary>Shared by all members for datagrams from one to the other; none where everything goes through the relay.</summary>
    public readonly byte[]? DirectKey;

    public LobbyRequest Rules { get; private set; }
    public double LastHeartbeat { get; set; }
    public double ClosedAt { get; private set; } = double.PositiveInfinity;
    public bool IsOpen => double.IsPositiveInfinity(ClosedAt);

    public Lobby(LobbyRequest rules, IPAddress origin, ushort highestId, double now)
    {
        Rules = Own(rules);
        Host = new(HostId, rules.HostName, origin, now);
        Members = [Host];
        DirectKey = rules.ConnectionMode == "Relay" ? null : RandomNumberGenerator.GetBytes(16);
        LastHeartbeat = now;
        for (ushort id = HostId + 1; id <= Math.Min(highestId, HighestId); id++) freeIds.Enqueue(id);
    }

    /// <summary>The way its datagrams take was settled when it opened.</summary>
    public void Change(LobbyRequest rules)
    {
        rules.ConnectionMode = Rules.ConnectionMode;
        rules.HostP2P = Rules.HostP2P;
        Rules = Own(rules);
    }

    /// <summary>What the list says of the lobby and no host decides.</summary>
    LobbyRequest Own(LobbyRequest rules)
    {
        rules.Id = Id;
        rules.HasPassword = rules.Password.Length > 0;
        return rules;
    }

    public void Beat(Heartbeat beat)
    {
        Rules.Players = beat.Players;
        Rules.Map = beat.Map ?? "";
    }

    public Member Admit(JoinRequest request, IPAddress origin, double now)
    {
        string name = PlayerName(request.PlayerName);
        if (bans.Exists(b => b.Until > now && b.Origin.Equals(origin) && (b.Name == name || !IPAddress.IsLoopback(origin))))
            throw new Refusal(StatusCodes.Status403Forbidden, "You are banned from this lobby.");
        if (request.ModVersion != Rules.ModVersion)
            throw new Refusal(StatusCodes.Status409Conflict, $"This lobby plays version {Rules.ModVersion}.");
        if (!Secret.Matches(Rules.Password, request.Password ?? ""))
            throw new Refusal(StatusCodes.Status403Forbidden, "Incorrect password.");
        if (Members.Count(static m => m.IsPresent) >= Rules.MaxPlayers || !freeIds.TryDequeue(out ushort id))
            throw new Refusal(StatusCodes.Status409Conflict, "This lobby is full.");
        Member member = new(id, name, origin, now);
        Members.Add(member);
        return member;
    }

    public void Remove(Member member, double now)
    {
        if (member == Host || !member.IsPresent) return;
        member.LeftAt = now;
        freeIds.Enqueue(member.Id);
    }

    /// <summary>On the host's word. It may be asked twice for the same.</summary>
    public void RemoveByHost(int id, double now)
    {
        if (Members.Find(m => m.Id == id && m.IsPresent) is not { } member || member == Host) return;
        if (undecidedBanSeconds > 0) Bar(member, now + undecidedBanSeconds);
        undecidedBanSeconds = 0;
        Remove(member, now);
    }

    /// <summary>Returns the banned one where the name alone tells who it is.</summary>
    public Member? BanPlayer(string? name, double seconds, double now)
    {
        string wanted = PlayerName(name);
        Member[] named = [.. Members.Where(m => m.IsPresent && m != Host && m.Name == wanted)];
        if (named.Length != 1)
        {
            undecidedBanSeconds = seconds;
            return null;
        }
        Bar(named[0], now + seconds);
        return named[0];
    }

    void Bar(Member member, double until) => bans.Add(new(member.Origin, member.Name, until));

    public void Close(double now) => ClosedAt = Math.Min(ClosedAt, now);

    /// <summary>As players see each other's names in the lobby.</summary>
    static string PlayerName(string? name)
    {
        string line = (name ?? "").Replace('\r', ' ').Replace('\n', ' ').Trim();
        return line.Length == 0 ? "Player" : line.Length > 32 ? line[..32] : line;
    }
}

/// <summary>Why a player does not get what he asked for. He reads the message.</summary>
sealed class Refusal(int status, string message) : Exception(message)
{
    public readonly int Status = status;
}
