/*
 * Drives PacketSender step by step without a network. Its callbacks supply a route for each
 * target, a function that takes the datagrams, and a clock that moves just when the test moves it.
 * Each SendNext gives the sender a chance to send or resend, so line speed, loss and failure can
 * be played exactly.
 */
using System.Net;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Session;

public class PacketSenderTests
{
    static readonly IPEndPoint Somewhere = new(IPAddress.Loopback, 1);

    const long Millisecond = TimeSpan.TicksPerMillisecond;

    /// <summary>Of a home line: 125 bytes a millisecond go out, and half a second of them wait in the router. What comes then is lost.</summary>
    [Fact]
    public void A_picture_fills_a_slow_line_and_nothing_waits_for_it()
    {
        // The moment at which the line will have sent everything accepted so far. Its distance
        // from now is the queue in the router.
        long now = 0, free = 0;
        List<(PacketType, int Seconds)> arrived = [];
        Queue<(byte[] Datagram, long Time)> way = new();
        FragmentReassembler pieces = new(5);
        ReliableChannel receiver = new();
        PacketSender sender = new(static _ => new(Somewhere, null, 0), (_, _, datagram) =>
        {
            if (free - now > 500 * Millisecond) return;
            // At 125 bytes a millisecond a datagram of 1,000 bytes keeps the line busy for 8 ms;
            // it arrives 40 ms after that.
            free = Math.Max(free, now) + datagram.Length * Millisecond / 125;
            way.Enqueue((datagram.ToArray(), free + 40 * Millisecond));
        }, static _ => { }, () => now);

        // The large picture is posted first, so the small scene packet has to overtake it.
        foreach ((PacketType type, int length) in ((PacketType, int)[])[(PacketType.Graffiti, 1_000_000), (PacketType.Scene, 20)])
        {
            PacketWriter packet = new(length);
            PacketHeader.Write(ref packet, type, false);
            sender.TryPost(type, new(true, false, false, false), packet.data, 2);
        }
        for (; now < 20_000 * Millisecond; now += Millisecond)
        {
            sender.SendNext();
            while (way.TryPeek(out (byte[] Datagram, long Time) next) && next.Time <= now)
            {
                way.Dequeue();
                if (!pieces.TryAccept(next.Datagram, UdpDatagram.RelayMetadataOffset, 1, now, out ArraySegment<byte> packet)) continue;
                bool isNew = receiver.TryUnwrap(packet, 1, now, out ArraySegment<byte> inner, out ReliableAckPacket? answer);
                if (isNew && PacketHeader.TryRead(inner, out PacketHeader header) && header.Type != PacketType.Ping) arrived.Add((header.Type, (int)(now / TimeSpan.TicksPerSecond)));
                // Acknowledgements return at once and are not lost. They name player 2, to whom
                // the packets were posted.
                sender.Reliable.TryUnwrap(PacketCodec.Encode(answer!.Value), 2, now, out _, out _);
            }
        }
        // A million bytes need at least 8 seconds on this line. Arriving before the ninth is over
        // leaves less than an eighth for repeats and idle time.
        Assert.Equal([(PacketType.Scene, 0), (PacketType.Graffiti, 8)], arrived);
    }

    [Fact]
    public void A_packet_that_could_not_be_sent_is_sent_again()
    {
        bool broken = true;
        int sent = 0;
        long now = 0;
        // When the right side throws, the addition does not take place, so sent counts successful
        // calls alone.
        PacketSender sender = new(static _ => new(Somewhere, null, 0), (_, _, _) => sent += broken ? throw new IOException("no way") : 1, static _ => { }, () => now);
        Assert.True(sender.TryPost(PacketType.Chat, DeliverySettings.Lossless, [1], 2));
        Assert.Throws<IOException>(() => sender.SendNext());
        broken = false;
        sender.SendNext();
        // No time has passed since the failure, so the packet is not due again yet; a quarter of a
        // second later it is.
        Assert.Equal(0, sent);
        now = TimeSpan.TicksPerSecond / 4;
        sender.SendNext();
        Assert.Equal(1, sent);
    }

    [Fact]
    public void A_player_who_cannot_be_reached_holds_nobody_up()
    {
        bool broken = true;
        int sent = 0;
        long now = 0;
        // The port carries the target's id, so that the sending function can tell the players
        // apart.
        PacketSender sender = new(static target => new(new(IPAddress.Loopback, target), null, 0),
            (_, to, _) => sent += broken || to.Port == 2 ? throw new IOException("no way") : 1, static _ => { }, () => now);
        for (int i = 0; i <= 100; i++) sender.TryPost(PacketType.Chat, DeliverySettings.Lossless, [1], (ushort)(i < 100 ? 2 : 3));
        // All 101 packets fail once, that of player 3 included. Afterwards his must get through
        // among the hundred that go on failing.
        for (int i = 0; i <= 100; i++) Assert.Throws<IOException>(() => sender.SendNext());
        broken = false;
        for (; now < 2 * TimeSpan.TicksPerSecond; now += 5 * TimeSpan.TicksPerMillisecond)
            try { sender.SendNext(); }
            catch (IOException) { }
        // Nobody acknowledges, so the packet for player 3 may be sent more than once within the
        // two seconds, but not at every step.
        Assert.InRange(sent, 1, 10);
    }
}
