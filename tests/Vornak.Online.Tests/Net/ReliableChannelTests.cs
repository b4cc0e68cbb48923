/*
 * Drives ReliableChannel through a simulated line and checks delivery, repetition, limits and
 * forgetting. Line holds a sending and a receiving channel and a queue ordered by arrival time;
 * Send hands a numbered packet to the first, and Run moves the clock, sends what is due, delivers
 * what has come and carries the acknowledgements back. The sender is peer 1 and the receiver peer
 * 2 throughout. Both the clock and the random seed are fixed, so results do not depend on the
 * machine.
 */
using Vornak.Net;

namespace Vornak.Tests.Net;

public class ReliableChannelTests
{
    const long Millisecond = TimeSpan.TicksPerMillisecond, Second = TimeSpan.TicksPerSecond;

    /// <summary>Two channels, and between them a line that loses, doubles and delays what they send. Time is made.</summary>
    sealed class Line(double loss, double twice, int delay, int spread)
    {
        public readonly ReliableChannel From = new(), To = new();
        public readonly List<int> Arrived = [];
        public long Now = Second;
        /// <summary>
        /// Counts datagrams in both directions, acknowledgements and lost ones included.
        /// </summary>
        public int Sent;
        readonly Random chance = new(3);
        readonly PriorityQueue<(ReliableChannel Receiver, ushort Sender, byte[] Bytes), long> way = new();
        readonly List<OutboundPacket> due = [];

        /// <summary>
        /// While set, what is sent counts as sent but never arrives, unlike Offline, where the
        /// sender learns of the failure.
        /// </summary>
        public bool Broken;

        /// <summary>The system refuses to send anything.</summary>
        public bool Offline;

        /// <summary>What a packet takes in a router, where the others wait behind it.</summary>
        public long PacketTime;
        /// <summary>
        /// When the router will have finished what it already holds; applies only towards the
        /// receiver.
        /// </summary>
        long free;
        public long LongestWait { get; private set; }

        /// <summary>
        /// Returns false when the channel refuses the packet. The length must be at least 4 for the
        /// number, and the buffer is sized exactly, because the whole of writer.data is sent. A
        /// packet that must wait is not scheduled here; the channel releases it later.
        /// </summary>
        public bool Send(int number, int length = 4)
        {
            PacketWriter writer = new(PacketHeader.Size + length);
            PacketHeader.Write(ref writer, PacketType.Chat, false);
            writer.WriteInt32(number);
            writer.WriteBytes(new byte[length - 4]);
            OutboundPacket packet = new(PacketType.Chat, DeliverySettings.Lossless, 2, writer.data, true, From.NextSequenceId());
            if (!From.Track(packet, out bool waiting)) return false;
            if (!waiting) From.ScheduleInitialSend(packet.SequenceId);
            return true;
        }

        void Carry(ReliableChannel receiver, ushort sender, byte[] bytes)
        {
            Sent++;
            if (receiver == To)
            {
                // With 20 ms per packet, two sent at 1000 leave at 1020 and 1040, so the second
                // has waited 40 ms.
                free = Math.Max(free, Now) + PacketTime;
                LongestWait = Math.Max(LongestWait, free - Now);
            }
            for (int copies = Broken || chance.NextDouble() < loss ? 0 : chance.NextDouble() < twice ? 2 : 1; copies > 0; copies--)
                way.Enqueue((receiver, sender, bytes), (receiver == To ? free : Now) + (delay + chance.Next(spread + 1)) * Millisecond);
        }

        public void Run(double seconds)
        {
            for (long end = Now + (long)(seconds * Second); Now < end; Now += 5 * Millisecond)
            {
                // The channel expects this order: TakeDue lists, TryBeginSend claims, then
                // MarkSent or SendFailed reports the outcome. A packet that cannot be claimed is
                // skipped.
                From.TakeDue(Now, due);
                foreach (OutboundPacket packet in due)
                {
                    if (!From.TryBeginSend(packet.SequenceId)) continue;
                    if (Offline)
                    {
                        From.SendFailed(packet.SequenceId, Now);
                        continue;
                    }
                    byte[] wire = new byte[packet.WireLength];
                    packet.CopyWireBytes(0, wire);
                    Carry(To, 1, wire);
                    From.MarkSent(packet.SequenceId, Now);
                }
                while (way.TryPeek(out (ReliableChannel Receiver, ushort Sender, byte[] Bytes) next, out long time) && time <= Now)
                {
                    way.Dequeue();
                    // The answer is handled apart from isNew, so a repeated packet can be
                    // acknowledged again without being counted as arrived twice.
                    bool isNew = next.Receiver.TryUnwrap(next.Bytes, next.Sender, Now, out ArraySegment<byte> inner, out ReliableAckPacket? answer);
                    if (answer is { } acknowledgement) Carry(From, 2, PacketCodec.Encode(acknowledgement));
                    if (isNew) Arrived.Add(BitConverter.ToInt32(inner[PacketHeader.Size..]));
                }
            }
        }
    }

    [Fact]
    public void Every_packet_arrives_once_over_a_bad_line()
    {
        Line line = new(0.1, 0.02, 40, 80);
        for (int number = 0; number < 6000; number++)
        {
            Assert.True(line.Send(number));
            // Steps 2001 to 2399 lose everything, about two seconds at 5 ms each.
            line.Broken = number is > 2000 and < 2400;
            line.Run(0.005);
        }
        line.Run(20);
        // Sorting allows any order of arrival but still reveals missing or doubled numbers.
        Assert.Equal(Enumerable.Range(0, 6000), line.Arrived.Order());
        Assert.False(line.From.HasPending(2, PacketType.Chat));
        // A tenth is lost on each way, and two seconds of everything; more than that is not repeated.
        Assert.InRange(line.Sent, 12_000, 19_000);
    }

    [Fact]
    public void A_packet_is_given_up_only_after_its_peer_must_be_gone()
    {
        Line line = new(0, 0, 1, 0) { Broken = true };
        line.Send(1);
        line.Run(34);
        Assert.True(line.From.HasPending(2, PacketType.Chat));
        Assert.True(line.From.HasPending(2, PacketType.Chat));
        line.Run(3);
        Assert.False(line.From.HasPending(2, PacketType.Chat));
        // Nothing arrives, so there are no acknowledgements in this count: the packet is repeated
        // about once a second until it is given up between 34 and 37 seconds.
        Assert.InRange(line.Sent, 30, 40);
    }

    [Fact]
    public void A_device_that_changes_its_network_loses_nothing()
    {
        Line line = new(0, 0, 1, 0) { Offline = true };
        line.Send(1);
        line.Run(20);
        line.Offline = false;
        // After 20 seconds of refused sends, the next attempt must come within two seconds of the
        // network's return.
        line.Run(2);
        Assert.Equal([1], line.Arrived);
    }

    [Fact]
    public void A_level_fills_a_slow_line_once_and_holds_up_nobody()
    {
        // 500 packets of 20 ms fill ten of the eleven seconds that run. HasRoom holds the sender
        // back, so the router's queue stays within 400 ms, or 20 packets.
        Line line = new(0, 0, 30, 10) { PacketTime = 20 * Millisecond };
        for (int pieces = 0; line.Now < 12 * Second; line.Run(0.005))
            while (pieces < 500 && line.From.HasRoom(2)) line.Send(pieces++);
        // 500 packets and 500 acknowledgements: nothing was sent twice.
        Assert.Equal((500, 1000), (line.Arrived.Count, line.Sent));
        Assert.InRange(line.LongestWait / Millisecond, 0, 400);
    }

    [Fact]
    public void What_is_on_its_way_is_bounded()
    {
        Line line = new(0, 0, 10, 0);
        for (int number = 0; number < 2048; number++) Assert.True(line.Send(number));
        Assert.False(line.Send(2048));
        // Two steps of 5 ms are too short for an answer over a 10 ms line, so exactly the first
        // 1024 are on their way and the other 1024 wait.
        line.Run(0.01);
        Assert.Equal(1024, line.Sent);
        line.Run(1);
        Assert.Equal(2048, line.Arrived.Count);

        line.Broken = true;
        // Size is bounded too: one packet of 16 MiB is taken, a second is refused until the peer's
        // packets are dropped.
        Assert.True(line.Send(1, 16 << 20));
        Assert.False(line.Send(2, 16 << 20));
        line.From.RemovePeer(2);
        Assert.True(line.Send(3, 16 << 20));
    }

    [Fact]
    public void The_next_peer_with_an_id_begins_anew()
    {
        Line line = new(0, 0, 10, 0);
        line.Send(7);
        line.Run(1);
        // Reset starts the numbering over, so 8 carries the sequence id of 7 and is taken for a
        // repeat. Once the receiver forgets peer 1, the same id is new again, and 9 arrives.
        line.From.Reset();
        line.Send(8);
        line.Run(1);
        Assert.Equal([7], line.Arrived);
        line.To.RemovePeer(1);
        line.Run(1);
        line.From.Reset();
        line.Send(9);
        line.Run(1);
        Assert.Equal([7, 9], line.Arrived);
    }

    /// <summary>
    /// The three cases fit a wait of three times the measured answer time, held between 25 and 1000
    /// ms: 100 gives 300, 3 gives 9 and is raised to 25, 900 gives 2700 and is cut to 1000.
    /// </summary>
    [Theory]
    [InlineData(100, 300)]
    [InlineData(3, 25)]
    [InlineData(900, 1000)]
    public void A_packet_is_sent_again_when_its_answer_is_late(int answer, int wait)
    {
        ReliableChannel channel = new();
        List<OutboundPacket> due = [];
        OutboundPacket Begin()
        {
            OutboundPacket packet = new(PacketType.Chat, DeliverySettings.Lossless, 2, PacketCodec.Encode(new ReliableAckPacket(1)), true, channel.NextSequenceId());
            Assert.True(channel.Track(packet, out _) && channel.TryBeginSend(packet.SequenceId));
            channel.MarkSent(packet.SequenceId, 0);
            return packet;
        }
        byte[] acknowledgement = PacketCodec.Encode(new ReliableAckPacket(Begin().SequenceId));
        // An acknowledgement from peer 3 must not settle a packet meant for peer 2.
        channel.TryUnwrap(acknowledgement, 3, 0, out _, out _);
        Assert.True(channel.HasPending(2, PacketType.Chat));
        channel.TryUnwrap(acknowledgement, 2, answer * Millisecond, out _, out _);
        Assert.False(channel.HasPending(2, PacketType.Chat));

        Begin();
        // One tick before the wait ends nothing is due yet.
        channel.TakeDue(wait * Millisecond - 1, due);
        Assert.Empty(due);
        channel.TakeDue(wait * Millisecond, due);
        Assert.Single(due);
    }
}
