namespace Vornak.Online;

/// <summary>A packet and who sent it.</summary>
readonly record struct PeerPacket<T>(ushort PeerId, T Packet);

/// <summary>
/// Packets of one kind between the receiving thread and the frame that takes them, in their order. When nobody does, the oldest of
/// whoever has sent most go. The session uses it under its status lock.
/// </summary>
sealed class EventQueue<T>(int capacity = 256) : LobbyMemory
{
    readonly List<PeerPacket<T>> packets = [];

    public void Add(ushort peerId, T packet)
    {
        if (packets.Count == capacity)
        {
            ushort greediest = packets.CountBy(static waiting => waiting.PeerId).MaxBy(static count => count.Value).Key;
            packets.RemoveAt(packets.FindIndex(waiting => waiting.PeerId == greediest));
        }
        packets.Add(new(peerId, packet));
    }

    public bool TryTake(out ushort peerId, out T packet) => TryTake(static _ => true, out peerId, out packet);

    /// <summary>The next of anybody who is not among these.</summary>
    public bool TryTake(HashSet<ushort> except, out ushort peerId, out T packet) => TryTake(next => !except.Contains(next.PeerId), out peerId, out packet);

    bool TryTake(Predicate<PeerPacket<T>> isWanted, out ushort peerId, out T packet)
    {
        int place = packets.FindIndex(isWanted);
        (peerId, packet) = place >= 0 ? packets[place] : default;
        if (place >= 0) packets.RemoveAt(place);
        return place >= 0;
    }

    public override void Clear() => packets.Clear();
}
