using System.Net;

namespace Vornak.Online;

/// <summary>Where a packet goes: straight to its peer with the lobby's key, or without one to the relay.</summary>
readonly record struct Route(IPEndPoint Endpoint, byte[]? DirectKey, ushort LocalPeerId);

/// <summary>
/// What a session has on its way out. Packets are queued by whoever has something to tell, and cut into datagrams on one thread.
/// A large reliable packet goes piece by piece, as fast as its way bears it, and everything else between the pieces.
/// </summary>
sealed class PacketSender(Func<ushort, Route> findRoute, Action<PacketType, IPEndPoint, ReadOnlyMemory<byte>> transmit, Action<int> pause, Func<long> clock)
{
    /// <summary>A burst of datagrams overflows the buffers on its way: where nobody tells what has come, a large packet rests 1 ms after every fourth.</summary>
    const int UnpacedFragments = 16, FragmentsBetweenPauses = 4;

    /// <summary>While a level goes to a full lobby, thousands of packets wait for their acknowledgement.</summary>
    const long TicksBetweenLooksForDue = 5 * TimeSpan.TicksPerMillisecond;

    public readonly ReliableChannel Reliable = new();
    public readonly PacketSendQueue Queue = new(WorldSnapshotPacket.MergeEncoded);

    /// <param name="Marks">Pings between the pieces. Whichever is acknowledged took all before it along.</param>
    sealed record LargePacket(OutboundPacket Packet, Queue<int> Marks)
    {
        public int NextFragment;
    }

    readonly AutoResetEvent posted = new(false);
    readonly byte[] sendBuffer = new byte[UdpDatagram.MaxDatagramLength];
    readonly List<OutboundPacket> due = [];

    /// <summary>One at a time goes to each player.</summary>
    readonly List<LargePacket> large = [];
    readonly HashSet<ushort> served = [];
    int messageSequence, nextDue;
    long nextLookForDue;

    /// <summary>False when a packet finds no room. A reliable one that is accepted arrives, unless its peer is gone.</summary>
    public bool TryPost(PacketType type, DeliverySettings policy, byte[] data, ushort targetId, bool? priority = null, int generation = 0, int slot = 0)
    {
        OutboundPacket packet = new(type, policy, targetId, data, priority ?? policy.Priority, policy.Reliable ? Reliable.NextSequenceId() : 0, generation, slot);
        bool waiting = false;
        if (policy.Reliable && !Reliable.Track(packet, out waiting)) return false;
        if (!waiting && !Queue.TryEnqueue(packet))
        {
            if (!policy.Reliable) return false;
            Reliable.ScheduleInitialSend(packet.SequenceId);
        }
        posted.Set();
        return true;
    }

    public void Wake() => posted.Set();

    /// <summary>Returns when there may be something to send.</summary>
    public void Wait(int milliseconds) => posted.WaitOne(milliseconds);

    /// <summary>Sends the next packet, all reliable ones that are due, and a little of each large one; false when there was nothing to send.</summary>
    public bool SendNext()
    {
        bool any = Queue.TryDequeue(out OutboundPacket packet);
        if (any) Send(packet);
        long now = clock();
        if (nextDue == due.Count && now >= nextLookForDue)
        {
            nextLookForDue = now + TicksBetweenLooksForDue;
            nextDue = 0;
            Reliable.TakeDue(now, due);
        }
        // One that fails leaves the others for the next call: nobody waits for a player who can't be reached.
        while (nextDue < due.Count) Send(due[nextDue++]);
        served.Clear();
        for (int i = 0; i < large.Count; i++)
            if (served.Add(large[i].Packet.TargetId)) any |= SendPieces(large[i]);
        return any;
    }

    void Send(in OutboundPacket packet)
    {
        if (packet.Reliable && !Reliable.TryBeginSend(packet.SequenceId)) return;
        if (packet.Reliable && UdpDatagram.FragmentCount(packet.WireLength) > UnpacedFragments)
        {
            large.Add(new(packet, []));
            return;
        }
        try { SendFragments(packet); }
        catch
        {
            if (packet.Reliable) Reliable.SendFailed(packet.SequenceId, clock());
            throw;
        }
    }

    /// <summary>The next pieces, unless as many are under way as the line bears.</summary>
    bool SendPieces(LargePacket sent)
    {
        OutboundPacket packet = sent.Packet;
        while (sent.Marks.TryPeek(out int mark) && !Reliable.IsWanted(mark)) sent.Marks.Dequeue();
        if (sent.Marks.Count * FragmentsBetweenPauses >= Reliable.Window(packet.TargetId)) return false;
        int count = UdpDatagram.FragmentCount(packet.WireLength);
        // He has left, or got all of it at the attempt before.
        if (!Reliable.IsWanted(packet.SequenceId)) sent.NextFragment = count;
        try
        {
            Route route = findRoute(packet.TargetId);
            int messageId = NextMessageId(packet), end = Math.Min(sent.NextFragment + FragmentsBetweenPauses, count);
            for (; sent.NextFragment < end; sent.NextFragment++) Transmit(packet, route, messageId, sent.NextFragment);
            if (end < count)
            {
                Mark(sent);
                return true;
            }
        }
        catch
        {
            large.Remove(sent);
            Reliable.SendFailed(packet.SequenceId, clock());
            throw;
        }
        large.Remove(sent);
        Reliable.MarkSent(packet.SequenceId, clock());
        return true;
    }

    void Mark(LargePacket sent)
    {
        PingPacket ping = new(0);
        OutboundPacket mark = new(ping.Type, DeliverySettings.Lossless, sent.Packet.TargetId, PacketCodec.Encode(ping), true, Reliable.NextSequenceId());
        if (Reliable.Track(mark, out _))
        {
            sent.Marks.Enqueue(mark.SequenceId);
            Send(mark);
        }
        else pause(1);
    }

    /// <summary>Sends a small, unreliable packet at once, from any thread.</summary>
    public void SendPastQueue(in OutboundPacket packet)
    {
        byte[] datagram = new byte[UdpDatagram.MaxDatagramLength];
        Route route = findRoute(packet.TargetId);
        int length = UdpDatagram.WriteFragment(datagram, packet, NextMessageId(packet), 0, route.LocalPeerId, route.DirectKey);
        transmit(packet.Type, route.Endpoint, datagram.AsMemory(0, length));
    }

    int NextMessageId(in OutboundPacket packet) => UdpDatagram.MessageId(packet.Reliable ? packet.SequenceId : Interlocked.Increment(ref messageSequence),
        packet.Reliable, packet.Type is >= PacketType.EditorCursor and <= PacketType.EditorCloseReady);

    void SendFragments(in OutboundPacket packet)
    {
        Route route = findRoute(packet.TargetId);
        int count = UdpDatagram.FragmentCount(packet.WireLength), messageId = NextMessageId(packet);
        for (int index = 0; index < count; index++)
        {
            long time = clock();
            Transmit(packet, route, messageId, index);
            if (packet.Reliable && index == count - 1) Reliable.MarkSent(packet.SequenceId, time);
            if (count > 1 && !packet.Priority && Queue.TryDequeuePriority(out OutboundPacket urgent)) Send(urgent);
            if (count > UnpacedFragments && index % FragmentsBetweenPauses == FragmentsBetweenPauses - 1) pause(1);
        }
    }

    void Transmit(in OutboundPacket packet, in Route route, int messageId, int index)
    {
        int length = UdpDatagram.WriteFragment(sendBuffer, packet, messageId, index, route.LocalPeerId, route.DirectKey);
        transmit(packet.Type, route.Endpoint, sendBuffer.AsMemory(0, length));
    }

    /// <summary>Nothing for this peer stays on its way, and nothing that came from it is remembered.</summary>
    public void RemovePeer(ushort peerId)
    {
        Reliable.RemovePeer(peerId);
        Queue.RemovePeer(peerId);
    }
}
