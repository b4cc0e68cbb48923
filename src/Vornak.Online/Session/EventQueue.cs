namespace Vornak.Online;

/// <summary>A packet and who sent it.</summary>
readonly record struct PeerPacket<T>(ushort PeerId, T Packet);

/// <summary>
/// Packets of one kind between the receiving thread and the frame that takes them, in their order. The oldest go when nobody does.
/// The session uses it under its status lock.
/// </summary>
sealed class EventQueue<T>(int capacity = 256) : LobbyMemory
{
    readonly Queue<PeerPacket<T>> packets = new();

    public void Add(ushort peerId, T packet)
    {
        while (packets.Count >= capacity) packets.Dequeue();
        packets.Enqueue(new(peerId, packet));
    }

    public bool TryTake(out ushort peerId, out T packet)
    {
        bool any = packets.TryDequeue(out PeerPacket<T> taken);
        (peerId, packet) = taken;
        return any;
    }

    /// <summary>The next of anybody who is not among these.</summary>
    public bool TryTake(HashSet<ushort> except, out ushort peerId, out T packet)
    {
        PeerPacket<T>? taken = null;
        // Once around, so that the others keep their order.
        for (int left = packets.Count; left > 0; left--)
        {
            PeerPacket<T> next = packets.Dequeue();
            if (taken == null && !except.Contains(next.PeerId)) taken = next;
            else packets.Enqueue(next);
        }
        (peerId, packet) = taken.GetValueOrDefault();
        return taken != null;
    }

    public override void Clear() => packets.Clear();
}
