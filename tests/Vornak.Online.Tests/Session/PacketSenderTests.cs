using System.Net;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Session;

public class PacketSenderTests
{
    static readonly IPEndPoint Somewhere = new(IPAddress.Loopback, 1);

    [Fact]
    public void Urgent_packets_go_between_the_pieces_of_a_large_one()
    {
        List<PacketType> sent = [];
        int pauses = 0;
        PacketSender sender = null!;
        sender = new(static _ => new(Somewhere, null, 0), (type, _, _) =>
        {
            sent.Add(type);
            if (sent.Count == 50) sender.TryPost(PacketType.Chat, DeliverySettings.Default, [1], 2);
        }, _ => pauses++, static () => 0);
        sender.TryPost(PacketType.Graffiti, new(true, false, false, true), new byte[99_000], 2);
        Assert.True(sender.SendNext());
        Assert.Equal(101, sent.Count);
        Assert.Equal(PacketType.Chat, sent[50]);
        Assert.Equal(25, pauses);
    }

    [Fact]
    public void A_packet_that_could_not_be_sent_is_sent_again()
    {
        bool broken = true;
        int sent = 0;
        long now = 0;
        PacketSender sender = new(static _ => new(Somewhere, null, 0), (_, _, _) => sent += broken ? throw new IOException("no way") : 1, static _ => { }, () => now);
        Assert.True(sender.TryPost(PacketType.Chat, DeliverySettings.Lossless, [1], 2));
        Assert.Throws<IOException>(() => sender.SendNext());
        broken = false;
        sender.SendNext();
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
        PacketSender sender = new(static target => new(new(IPAddress.Loopback, target), null, 0),
            (_, to, _) => sent += broken || to.Port == 2 ? throw new IOException("no way") : 1, static _ => { }, () => now);
        for (int i = 0; i <= 100; i++) sender.TryPost(PacketType.Chat, DeliverySettings.Lossless, [1], (ushort)(i < 100 ? 2 : 3));
        for (int i = 0; i <= 100; i++) Assert.Throws<IOException>(() => sender.SendNext());
        broken = false;
        for (; now < 2 * TimeSpan.TicksPerSecond; now += 5 * TimeSpan.TicksPerMillisecond)
            try { sender.SendNext(); }
            catch (IOException) { }
        Assert.InRange(sent, 1, 10);
    }
}
