using System.Net;
using System.Security.Cryptography;

namespace Vornak.Server;

/// <summary>One lobby with everybody in it. Whoever left stays for a moment, since the parting notice is on its way.</summary>
sealed class Lobby
{
    public const ushort HostId = 1;
    const ushort HighestId = 64;

    /// <summary>Seconds. A host who plays is heard every ten.</summary>
    const double HostSilence = 15;

    /// <summary>Seconds. A game that runs is heard every three, also where players talk past the relay.</summary>
    const double DeadSilence = 5;

    /// <summary>From one address, in <see cref="GuessMemory"/> seconds: a whole party may mistype twice.</summary>
    const int MostGuesses = 40;
    const double GuessMemory = 60;

    /// <summary>By address; on one machine, where all have the same, by name.</summary>
    readonly record struct Ban(IPAddress Origin, string Name, double Until);

    readonly Queue<ushort> freeIds = new();
    readonly List<Ban> bans = [];

    /// <summary>Wrong passwords.</summary>
    readonly List<(IPAddress Origin, double At)> guesses = [];

    /// <summary>Several players have the name that was banned, or none: it falls on the one that the host removes next.</summary>
    double undecidedBanSeconds;

    public readonly string Id = Secret.New();
    public readonly Member Host;
    public readonly List<Member> Members;

    /// <summary>Shared by all members for datagrams from one to the other; none where everything goes through the relay.</summary>
    public readonly byte[]? DirectKey;

    public LobbyRequest Rules { get; private set; }
    public double LastHeartbeat { get; private set; }
    public double ClosedAt { get; private set; } = double.PositiveInfinity;
    public bool IsOpen => double.IsPositiveInfinity(ClosedAt);

    /// <summary>Whom the host has heard, if he tells.</summary>
    ushort[]? heard;

    /// <summary>Whoever has shown the relay his key and says nothing to the host takes a place that nobody sees.</summary>
    public bool HasArrived(Member member) => member.Address != null && (member == Host || heard?.Contains(member.Id) != false);

    /// <summary>Without its host nobody gets anywhere in it.</summary>
    public bool HasHost(double now) => Host.Address != null && now - Host.LastHeard < HostSilence;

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

    public void HearHost(double now) => LastHeartbeat = Host.LastHeard = now;

    public void Beat(Heartbeat beat)
    {
        Rules.Players = beat.Players;
        Rules.Map = beat.Map ?? "";
        heard = beat.Peers;
    }

    public Member Admit(JoinRequest request, IPAddress origin, double now)
    {
        string name = PlayerName(request.PlayerName);
        if (bans.Exists(b => b.Until > now && b.Origin.Equals(origin) && (b.Name == name || !IPAddress.IsLoopback(origin))))
            throw new Refusal(StatusCodes.Status403Forbidden, "You are banned from this lobby.");
        if (request.ModVersion != Rules.ModVersion)
            throw new Refusal(StatusCodes.Status409Conflict, $"This lobby plays version {Rules.ModVersion}.");
        CheckPassword(request.Password ?? "", origin, now);
        if (IsFull) MakeRoom(name, origin, now);
        if (IsFull || !freeIds.TryDequeue(out ushort id))
            throw new Refusal(StatusCodes.Status409Conflict, "This lobby is full.");
        Member member = new(id, name, origin, now);
        Members.Add(member);
        return member;
    }

    void CheckPassword(string password, IPAddress origin, double now)
    {
        guesses.RemoveAll(g => now - g.At >= GuessMemory);
        if (guesses.Count(g => g.Origin.Equals(origin)) >= MostGuesses)
            throw new Refusal(StatusCodes.Status429TooManyRequests, "Too many wrong passwords. Try again in a minute.");
        if (Secret.Matches(Rules.Password, password)) return;
        // Games ask without one first.
        if (password.Length > 0) guesses.Add((origin, now));
        throw new Refusal(StatusCodes.Status403Forbidden, "Incorrect password.");
    }

    bool IsFull => Members.Count(static m => m.IsPresent) >= Rules.MaxPlayers;

    /// <summary>
    /// A place is kept for whoever is on his way to the host. An address that has the most such places gives one up to another that
    /// will still have fewer: nobody can fill a lobby with players who never come. And whoever comes again after his game has died takes
    /// the place that he had.
    /// </summary>
    void MakeRoom(string name, IPAddress origin, double now)
    {
        if (Members.Find(m => m.IsPresent && m != Host && m.Name == name && m.Origin.Equals(origin) && now - m.LastHeard >= DeadSilence) is { } himself)
        {
            Remove(himself, now);
            return;
        }
        ILookup<IPAddress, Member> expected = Members.Where(m => m.IsPresent && !HasArrived(m) && m != Host).ToLookup(static m => m.Origin);
        if (expected.MaxBy(static from => from.Count()) is { } most && most.Count() > expected[origin].Count() + 1) Remove(most.First(), now);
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
