using System.Net;

namespace Vornak.Server;

/// <summary>All lobbies, as the directory and the relay both know them. Whoever uses them holds <see cref="Sync"/>.</summary>
sealed class LobbyTable(ServerOptions options)
{
    /// <summary>Seconds after which silence is taken for an end, and for which those who left still get their last messages.</summary>
    const double LobbySilence = 35, UnseenSilence = 30, MemberSilence = 60, Parting = 2;

    /// <summary>From one address; this machine may have any number.</summary>
    const int MostLobbies = 32;

    readonly Dictionary<string, Lobby> lobbies = [];

    public readonly Lock Sync = new();

    /// <summary>Those that can be joined.</summary>
    public IEnumerable<Lobby> Open(double now) => lobbies.Values.Where(l => l.IsOpen && l.HasHost(now));

    public Lobby Create(LobbyRequest rules, IPAddress origin, double now)
    {
        if (!IPAddress.IsLoopback(origin) && lobbies.Values.Count(l => l.Host.Origin.Equals(origin)) >= MostLobbies)
            throw new Refusal(StatusCodes.Status429TooManyRequests, "Too many lobbies are open from your address.");
        Lobby lobby = new(rules, origin, options.HighestId, now);
        lobbies.Add(lobby.Id, lobby);
        return lobby;
    }

    public Lobby? Find(string id) => lobbies.GetValueOrDefault(id) is { IsOpen: true } lobby ? lobby : null;

    /// <summary>Who shows this key, while he belongs to the lobby.</summary>
    public (Lobby Lobby, Member Member)? FindMember(string lobbyId, string key) =>
        Find(lobbyId) is { } lobby && lobby.Members.Find(m => m.IsPresent && Secret.Matches(m.Key, key)) is { } member ? (lobby, member) : null;

    /// <summary>Ends what has fallen silent and forgets what ended a moment ago. Returns those whom nobody reaches any more.</summary>
    public List<Member> Sweep(double now)
    {
        List<Member> gone = [];
        foreach (Lobby lobby in lobbies.Values.ToArray())
        {
            if (lobby.IsOpen && now - lobby.LastHeartbeat >= LobbySilence) lobby.Close(now);
            foreach (Member member in lobby.Members)
                if (now - member.LastHeard >= MemberSilence || !lobby.HasArrived(member) && now - member.JoinedAt >= UnseenSilence) lobby.Remove(member, now);
            if (now - lobby.ClosedAt >= Parting)
            {
                gone.AddRange(lobby.Members);
                lobbies.Remove(lobby.Id);
                continue;
            }
            gone.AddRange(lobby.Members.Where(m => now - m.LeftAt >= Parting));
            lobby.Members.RemoveAll(m => now - m.LeftAt >= Parting);
        }
        return gone;
    }
}
