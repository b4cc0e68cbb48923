using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Vornak.Net;

/// <summary>
/// Keeps every reliable packet until its receiver has acknowledged it, and hands each received one on once. Packets are not put in
/// order. A packet is, in turn: waiting behind the window of its target, ready, in flight, sent and due again, gone. Times are ticks of 100 ns.
/// </summary>
public sealed class ReliableChannel
{
    public const int MaxPendingPacketsPerTarget = 1024, MaxWaitingPacketsPerTarget = 1024;
    public const long MaxPendingBytes = 64 << 20, MaxPendingBytesPerTarget = 32 << 20;

    /// <summary>Longer than a peer may be silent, so that nothing is lost to somebody who is still there.</summary>
    const long GivenUpAfter = 35 * TimeSpan.TicksPerSecond;

    /// <summary>Longer than any packet is repeated.</summary>
    const long ReceiptLifetime = 60 * TimeSpan.TicksPerSecond;
    const int MaxReceiptsPerSender = 65_536;

    sealed class PendingPacket(OutboundPacket packet, bool waiting)
    {
        public readonly OutboundPacket Packet = packet;
        public long LastSent, RetryNotBefore;
        /// <summary>With or without success.</summary>
        public long? FirstTried;
        /// <summary>When it was acknowledged while still being sent.</summary>
        public long? Acknowledged;
        public int Attempts;
        public bool WaitingForWindow = waiting, InitialReady, InFlight;
    }

    sealed class Target
    {
        public readonly RttEstimator RTT = new();
        public readonly Queue<int> Waiting = new();
        public int Pending, Active;
        public long Bytes;
    }

    sealed class Receipts
    {
        public readonly HashSet<int> Ids = [];
        public readonly Queue<(int Id, long Time)> Order = new();
    }

    readonly Lock sync = new();
    readonly Dictionary<int, PendingPacket> pending = [];
    readonly Dictionary<ushort, Target> targets = [];
    readonly Dictionary<ushort, Receipts> received = [];
    readonly List<PendingPacket> expired = [];
    int sequence;
    long pendingBytes;

    public int NextSequenceId() => Interlocked.Increment(ref sequence);

    /// <summary>Takes charge of a packet, or refuses it when too much is on its way already.</summary>
    public bool Track(in OutboundPacket packet, out bool waiting)
    {
        lock (sync)
        {
            Target target = TargetOf(packet.TargetId);
            waiting = target.Active >= MaxPendingPacketsPerTarget;
            if (target.Pending >= MaxPendingPacketsPerTarget + MaxWaitingPacketsPerTarget || pendingBytes + packet.WireLength > MaxPendingBytes ||
                target.Bytes + packet.WireLength > MaxPendingBytesPerTarget || !pending.TryAdd(packet.SequenceId, new(packet, waiting))) return false;
            target.Pending++;
            target.Bytes += packet.WireLength;
            pendingBytes += packet.WireLength;
            if (waiting) target.Waiting.Enqueue(packet.SequenceId);
            else target.Active++;
            return true;
        }
    }

    Target TargetOf(ushort id) => CollectionsMarshal.GetValueRefOrAddDefault(targets, id, out _) ??= new();

    /// <summary>The send queue was full: the packet is sent from here.</summary>
    public void ScheduleInitialSend(int sequenceId)
    {
        lock (sync)
        {
            if (pending.TryGetValue(sequenceId, out PendingPacket? packet) && packet.Attempts == 0) packet.InitialReady = true;
        }
    }

    /// <summary>False when the packet need not be sent any more, or not now.</summary>
    public bool TryBeginSend(int sequenceId)
    {
        lock (sync)
        {
            if (!pending.TryGetValue(sequenceId, out PendingPacket? packet) || packet.WaitingForWindow || packet.InFlight) return false;
            packet.InFlight = true;
            packet.InitialReady = false;
            return true;
        }
    }

    public void MarkSent(int sequenceId, long time)
    {
        lock (sync)
        {
            if (!pending.TryGetValue(sequenceId, out PendingPacket? packet)) return;
            packet.InFlight = false;
            packet.LastSent = time;
            packet.FirstTried ??= time;
            if (packet.Attempts++ > 0) TargetOf(packet.Packet.TargetId).RTT.NoteLoss();
            packet.RetryNotBefore = 0;
            if (packet.Acknowledged is { } acknowledged) Complete(packet, acknowledged);
        }
    }

    /// <summary>As while a device changes from one network to another.</summary>
    public void SendFailed(int sequenceId, long time)
    {
        lock (sync)
        {
            if (!pending.TryGetValue(sequenceId, out PendingPacket? packet)) return;
            packet.InFlight = false;
            packet.FirstTried ??= time;
            if (packet.Acknowledged != null || time - packet.FirstTried >= GivenUpAfter)
            {
                RemovePending(packet);
                return;
            }
            packet.InitialReady = packet.Attempts == 0;
            packet.RetryNotBefore = time + TargetOf(packet.Packet.TargetId).RTT.RetryMs * TimeSpan.TicksPerMillisecond;
        }
    }

    /// <summary>Fills the list with what is to be sent now, for the first time or again.</summary>
    public void TakeDue(long now, List<OutboundPacket> due)
    {
        due.Clear();
        lock (sync)
        {
            foreach (PendingPacket packet in pending.Values)
            {
                if (packet.WaitingForWindow || packet.InFlight || packet.RetryNotBefore > now) continue;
                if (packet.Attempts == 0 ? packet.InitialReady : now - packet.LastSent >= RetryInterval(packet))
                {
                    if (packet.Attempts > 0 && now - packet.FirstTried >= GivenUpAfter) expired.Add(packet);
                    else due.Add(packet.Packet);
                }
            }
            foreach (PendingPacket packet in expired) RemovePending(packet);
            expired.Clear();
        }
    }

    /// <summary>Twice as long after each attempt: a line that is slow for a moment is not flooded.</summary>
    long RetryInterval(PendingPacket packet) =>
        Math.Min(RttEstimator.MaxRetryMs, (long)TargetOf(packet.Packet.TargetId).RTT.RetryMs << Math.Min(packet.Attempts - 1, 10)) * TimeSpan.TicksPerMillisecond;

    void Acknowledge(int sequenceId, ushort peerId, long now)
    {
        lock (sync)
        {
            if (!pending.TryGetValue(sequenceId, out PendingPacket? packet) || packet.Packet.TargetId != 0 && packet.Packet.TargetId != peerId) return;
            if (packet.InFlight) packet.Acknowledged = now;
            else if (packet.Attempts > 0) Complete(packet, now);
        }
    }

    /// <summary>Only what was sent once tells how long the way is: nobody knows which copy was acknowledged.</summary>
    void Complete(PendingPacket packet, long acknowledged)
    {
        if (packet.Attempts == 1)
            TargetOf(packet.Packet.TargetId).RTT.AddSample((int)Math.Clamp((acknowledged - packet.LastSent) / TimeSpan.TicksPerMillisecond, 0, int.MaxValue));
        RemovePending(packet);
    }

    void RemovePending(PendingPacket packet)
    {
        pending.Remove(packet.Packet.SequenceId);
        pendingBytes -= packet.Packet.WireLength;
        Target target = TargetOf(packet.Packet.TargetId);
        target.Pending--;
        target.Bytes -= packet.Packet.WireLength;
        if (packet.WaitingForWindow) return;
        target.Active--;
        while (target.Waiting.TryDequeue(out int id))
        {
            if (!pending.TryGetValue(id, out PendingPacket? next)) continue;
            next.WaitingForWindow = false;
            next.InitialReady = true;
            target.Active++;
            break;
        }
    }

    /// <summary>
    /// True when there is a packet to handle: the given one, or the one that came in it for the first time. Whatever is reliable
    /// gives an acknowledgement for its sender, copies too.
    /// </summary>
    public bool TryUnwrap(ArraySegment<byte> packet, ushort senderId, long now, out ArraySegment<byte> innerPacket, out ReliableAckPacket? acknowledgement)
    {
        innerPacket = packet;
        acknowledgement = null;
        if (!PacketHeader.TryRead(packet, out PacketHeader header)) return false;
        if (header.Type is not (PacketType.Reliable or PacketType.ReliableAck)) return true;
        ArraySegment<byte> payload = packet[PacketHeader.Size..];
        if (header.Compressed || payload.Count < 4) return false;
        int sequenceId = BinaryPrimitives.ReadInt32LittleEndian(payload);
        if (header.Type == PacketType.ReliableAck)
        {
            if (payload.Count == 4) Acknowledge(sequenceId, senderId, now);
            return false;
        }
        innerPacket = payload[4..];
        if (!PacketHeader.TryRead(innerPacket, out PacketHeader inner) || inner.Type is PacketType.Reliable or PacketType.ReliableAck) return false;
        acknowledgement = new(sequenceId);
        lock (sync) return IsNew(senderId, sequenceId, now);
    }

    bool IsNew(ushort senderId, int sequenceId, long now)
    {
        Receipts receipts = CollectionsMarshal.GetValueRefOrAddDefault(received, senderId, out _) ??= new();
        while (receipts.Order.TryPeek(out (int Id, long Time) oldest) && (now - oldest.Time >= ReceiptLifetime || receipts.Order.Count > MaxReceiptsPerSender))
        {
            receipts.Order.Dequeue();
            receipts.Ids.Remove(oldest.Id);
        }
        if (!receipts.Ids.Add(sequenceId)) return false;
        receipts.Order.Enqueue((sequenceId, now));
        return true;
    }

    /// <summary>Forgets all that was sent to this peer or came from it: the next one with its id begins anew.</summary>
    public void RemovePeer(ushort peerId)
    {
        lock (sync)
        {
            received.Remove(peerId);
            if (!targets.Remove(peerId)) return;
            foreach ((int id, PendingPacket packet) in pending)
            {
                if (packet.Packet.TargetId != peerId) continue;
                pending.Remove(id);
                pendingBytes -= packet.Packet.WireLength;
            }
        }
    }

    public void Reset()
    {
        lock (sync)
        {
            pending.Clear();
            targets.Clear();
            received.Clear();
            pendingBytes = 0;
            sequence = 0;
        }
    }

    public bool HasPending(ushort targetId, PacketType type)
    {
        lock (sync)
        {
            foreach (PendingPacket packet in pending.Values)
                if (packet.Packet.TargetId == targetId && packet.Packet.Type == type) return true;
            return false;
        }
    }

    /// <summary>How many datagrams of what is large may be under way to this peer.</summary>
    public int Window(ushort targetId)
    {
        lock (sync) return TargetOf(targetId).RTT.Window;
    }

    public bool HasRoom(ushort targetId)
    {
        lock (sync) return TargetOf(targetId) is var target && target.Pending < target.RTT.Window;
    }

    /// <summary>Nobody has acknowledged it, and its peer is still there.</summary>
    public bool IsWanted(int sequenceId)
    {
        lock (sync) return pending.TryGetValue(sequenceId, out PendingPacket? packet) && packet.Acknowledged == null;
    }
}
