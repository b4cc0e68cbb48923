/*
 * Holds outgoing packets in two linked lists until a sender takes them out. An unreliable,
 * replaceable packet is also indexed by target, type and slot, so that TryEnqueue finds the
 * waiting node and overwrites it. An indexed node must stand in a lane, so whatever takes it out
 * drops its index entry too. One lock guards lists, index and spare nodes; the private methods
 * that change them expect the caller to hold it.
 */
namespace Vornak.Net;

/// <summary>
/// What waits to be sent: a priority lane ahead of a normal one. Of state that soon changes again only the newest waits, in the place
/// of the one before.
/// </summary>
/// <param name="mergeWorldSnapshots">Makes one packet of a waiting world snapshot and a newer one, since each tells only what changed.</param>
public sealed class PacketSendQueue(Func<byte[], byte[], byte[]>? mergeWorldSnapshots = null)
{
    /// <summary>
    /// Counts both lanes together: with 2,000 priority packets and 48 normal ones waiting, a new
    /// node is refused in either.
    /// </summary>
    public const int Capacity = 2048;

    sealed class StateGroup
    {
        public int Generation;
        public readonly Dictionary<int, LinkedListNode<OutboundPacket>> Slots = [];
    }

    readonly Lock sync = new();
    readonly LinkedList<OutboundPacket> priority = new(), normal = new();
    readonly Dictionary<(ushort Target, PacketType), StateGroup> states = [];
    /// <summary>
    /// Emptied nodes for reuse. A new one is made only when this is empty, so lanes and stack
    /// together stay within Capacity.
    /// </summary>
    readonly Stack<LinkedListNode<OutboundPacket>> recycled = new();

    static bool IsState(in OutboundPacket packet) => packet.Policy.Replaceable && !packet.Reliable;

    LinkedList<OutboundPacket> Lane(in OutboundPacket packet) => packet.Priority ? priority : normal;

    public int Available
    {
        get { lock (sync) return Capacity - priority.Count - normal.Count; }
    }

    /// <summary>False when the queue is full.</summary>
    public bool TryEnqueue(OutboundPacket packet)
    {
        lock (sync)
        {
            StateGroup? group = IsState(packet) ? GroupOf(packet) : null;
            // Looked up before the check for room, so a newer state still replaces its predecessor
            // in a full queue.
            if (group != null && group.Slots.TryGetValue(packet.StateSlot, out LinkedListNode<OutboundPacket>? waiting))
            {
                if (packet.Type == PacketType.WorldSnapshot && mergeWorldSnapshots != null)
                    packet = packet with { Data = mergeWorldSnapshots(waiting.Value.Data, packet.Data) };
                // In the same lane the packet keeps its turn; if its priority changed, it goes to
                // the end of the other lane.
                if (waiting.List != Lane(packet))
                {
                    waiting.List!.Remove(waiting);
                    Lane(packet).AddLast(waiting);
                }
                waiting.Value = packet;
                return true;
            }
            if (priority.Count + normal.Count >= Capacity) return false;
            if (recycled.TryPop(out LinkedListNode<OutboundPacket>? node)) node.Value = packet;
            else node = new(packet);
            Lane(packet).AddLast(node);
            group?.Slots.Add(packet.StateSlot, node);
            return true;
        }
    }

    /// <summary>The waiting packets of the same state. Those of another generation go.</summary>
    StateGroup GroupOf(in OutboundPacket packet)
    {
        if (!states.TryGetValue((packet.TargetId, packet.Type), out StateGroup? group)) states[(packet.TargetId, packet.Type)] = group = new();
        if (group.Generation != packet.StateGeneration)
        {
            foreach (LinkedListNode<OutboundPacket> old in group.Slots.Values) Recycle(old);
            group.Slots.Clear();
            group.Generation = packet.StateGeneration;
        }
        return group;
    }

    /// <summary>
    /// The node must be in a lane, and its slot entry is the caller's to drop. Clearing the value
    /// lets go of the packet's data while the node is spare.
    /// </summary>
    void Recycle(LinkedListNode<OutboundPacket> node)
    {
        node.List!.Remove(node);
        node.Value = default;
        recycled.Push(node);
    }

    public bool TryDequeue(out OutboundPacket packet)
    {
        lock (sync) return Take(priority.First ?? normal.First, out packet);
    }

    public bool TryDequeuePriority(out OutboundPacket packet)
    {
        lock (sync) return Take(priority.First, out packet);
    }

    bool Take(LinkedListNode<OutboundPacket>? node, out OutboundPacket packet)
    {
        packet = default;
        if (node == null) return false;
        packet = node.Value;
        // A slot left behind would point to a spare node, and the next packet of that state would
        // be written into it.
        if (IsState(packet)) states[(packet.TargetId, packet.Type)].Slots.Remove(packet.StateSlot);
        Recycle(node);
        return true;
    }

    public void RemovePeer(ushort peerId)
    {
        lock (sync)
        {
            foreach (LinkedList<OutboundPacket> lane in (LinkedList<OutboundPacket>[])[priority, normal])
                for (LinkedListNode<OutboundPacket>? node = lane.First, next; node != null; node = next)
                {
                    // Read first, since removal cuts the node's links.
                    next = node.Next;
                    if (node.ValueRef.TargetId == peerId) Recycle(node);
                }
            // Dictionary allows removal during enumeration.
            foreach ((ushort Target, PacketType) key in states.Keys)
                if (key.Target == peerId) states.Remove(key);
        }
    }

    public void Clear()
    {
        lock (sync)
        {
            priority.Clear();
            normal.Clear();
            states.Clear();
            recycled.Clear();
        }
    }
}
