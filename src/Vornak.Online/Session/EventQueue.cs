namespace Vornak.Online;

/// <summary>A packet and who sent it.</summary>
readonly record struct PeerPacket<T>(ushort PeerId, T Packet);

/// <summary>
/// Packets of one kind between the receiving thread and the frame that takes them, in their order. So many wait of each player, and for
/// more his oldest go: however many play, a game that stands still for some seconds loses no hit. The session uses it under its status lock.
/// </summary>
sealed class EventQueue<T> : LobbyMemory
{
    readonly List<PeerPacket<T>> packets = [];

    public int Count => packets.Count;

    public void Add(ushort peerId, T packet, int most = MultiplayerSession.MostWaiting)
    {
        if (packets.Count >= most && packets.Count(IsHis) >= most) packets.RemoveAt(packets.FindIndex(IsHis));
        packets.Add(new(peerId, packet));

        bool IsHis(PeerPacket<T> waiting) => waiting.PeerId == peerId;
    }

    /// <summary>The next, or the next of anybody who is not among these.</summary>
    public bool TryTake(out ushort peerId, out T packet, HashSet<ushort>? except = null)
    {
        int place = 0;
        while (place < packets.Count && except?.Contains(packets[place].PeerId) == true) place++;
        bool any = place < packets.Count;
        (peerId, packet) = any ? packets[place] : default;
        if (any) packets.RemoveAt(place);
        return any;
    }

    public override void Clear() => packets.Clear();
}
