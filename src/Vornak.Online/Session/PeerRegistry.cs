using System.Diagnostics.CodeAnalysis;

namespace Vornak.Online;

/// <summary>What is known of another player of the lobby.</summary>
sealed class PeerState
{
    public string Name = "Player";
    /// <summary>The directory knows him by this name, whatever he is called since.</summary>
    public string FirstName = "";
    public string CharacterPrefab = "";
    /// <summary>On the host: his hello has come. Whatever else he sends may overtake it.</summary>
    public bool HasJoined;
    public long FirstPacketTicks, LastPacketTicks;
    /// <summary>-1 until it was measured.</summary>
    public int PingMs = -1;
}

/// <summary>The other players, by peer id. The session uses it under its status lock.</summary>
sealed class PeerRegistry
{
    /// <summary>A game that runs is heard every second.</summary>
    const long DeadSilenceTicks = 5 * TimeSpan.TicksPerSecond;

    readonly Dictionary<ushort, PeerState> states = [];

    public int Count => states.Count;

    /// <summary>For a loop over ids and states that leaves nothing behind.</summary>
    public Dictionary<ushort, PeerState>.Enumerator GetEnumerator() => states.GetEnumerator();

    public void Clear() => states.Clear();
    public bool Contains(ushort id) => states.ContainsKey(id);
    public bool Remove(ushort id, [NotNullWhen(true)] out PeerState? state) => states.Remove(id, out state);
    public bool TryGet(ushort id, [NotNullWhen(true)] out PeerState? state) => states.TryGetValue(id, out state);
    public ushort[] Ids() => [.. states.Keys];

    /// <summary>
    /// His game has died and he has joined anew: until the old one is let go he stands beside himself. Friends may have one name, as all
    /// who never typed any: whoever was there before is another.
    /// </summary>
    public bool HasComeAgain(PeerState peer)
    {
        foreach (PeerState other in states.Values)
            if (other.LastPacketTicks - peer.LastPacketTicks > DeadSilenceTicks && other.FirstPacketTicks > peer.LastPacketTicks && other.Name == peer.Name) return true;
        return false;
    }

    /// <summary>The peer was heard; one who was not known is from now on.</summary>
    public PeerState Touch(ushort id, long now)
    {
        if (!states.TryGetValue(id, out PeerState? state)) states[id] = state = new() { FirstPacketTicks = now };
        state.LastPacketTicks = now;
        return state;
    }
}
