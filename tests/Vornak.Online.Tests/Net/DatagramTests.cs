/*
 * Pins the layout of UDP datagrams and the rules by which their pieces become packets again.
 * Packet makes an outbound packet with predictable bytes, Cut splits it as the sender would, and
 * Accept feeds one datagram to a FragmentReassembler under a chosen sender and time. Time is
 * passed in as ticks, so expiry is tested without waiting. A reassembler keeps state between
 * calls, so the order of the Accept calls within a test matters.
 */
using System.Net;
using Vornak.Net;

namespace Vornak.Tests.Net;

public class DatagramTests
{
    static readonly byte[] Key = [.. Enumerable.Range(1, 16).Select(static n => (byte)n)];

    /// <summary>
    /// Bytes run 0, 7, 14 and so on, wrapping at 256, so a fragment put in the wrong place shows up
    /// in the comparison.
    /// </summary>
    static OutboundPacket Packet(int length, bool reliable = false) =>
        new(PacketType.Chat, new(reliable, false, false, false), 7, [.. Enumerable.Range(0, length).Select(static n => (byte)(n * 7))], false, 5);

    /// <summary>All datagrams of a packet, as the peer gets them.</summary>
    static byte[][] Cut(OutboundPacket packet, int messageId, byte[]? key = null) =>
    [
        .. Enumerable.Range(0, UdpDatagram.FragmentCount(packet.WireLength)).Select(index =>
        {
            byte[] buffer = new byte[UdpDatagram.MaxDatagramLength];
            return buffer[..UdpDatagram.WriteFragment(buffer, packet, messageId, index, 3, key)];
        })
    ];

    static bool Accept(FragmentReassembler pieces, byte[] datagram, ushort sender, double seconds, out ArraySegment<byte> packet) =>
        pieces.TryAccept(datagram, UdpDatagram.RelayMetadataOffset, sender, (long)(seconds * TimeSpan.TicksPerSecond), out packet);

    [Fact]
    public void Control_datagrams_carry_what_they_were_given()
    {
        string lobby = new('a', 32), key = new('7', 32);
        Assert.True(UdpDatagram.TryReadAuth(UdpDatagram.Auth(lobby, key), out string readLobby, out string readKey));
        Assert.Equal((lobby, key), (readLobby, readKey));
        // Peer 5 stands as 0500, low byte first, and the sixteen key bytes follow it unchanged.
        Assert.Equal("56554450 02 0500 0102030405060708090A0B0C0D0E0F10".Replace(" ", ""), Convert.ToHexString(UdpDatagram.AuthOk(5, Key)));
        foreach (string address in (string[])["10.0.0.1", "fe80::1"])
        {
            IPEndPoint place = new(IPAddress.Parse(address), 27015);
            byte[] candidate = UdpDatagram.Candidate(9, place);
            Assert.True(UdpDatagram.TryReadCandidate(candidate, out ushort peer, out IPEndPoint read));
            Assert.Equal((9, place), (peer, read));
            // A candidate one byte short is refused, and so is one naming peer 0.
            Assert.False(UdpDatagram.TryReadCandidate(candidate.AsSpan(..^1), out _, out _));
            Assert.False(UdpDatagram.TryReadCandidate(UdpDatagram.Candidate(0, place), out _, out _));
        }
    }

    /// <summary>
    /// A fragment holds 1000 bytes of wire data. Reliable packets add a 9-byte envelope, so 991 + 9
    /// still fits in one, 992 + 9 needs two, and 54321 + 9 = 54330 needs 55.
    /// </summary>
    [Theory]
    [InlineData(0, false, 1)]
    [InlineData(1000, false, 1)]
    [InlineData(1001, false, 2)]
    [InlineData(991, true, 1)]
    [InlineData(992, true, 2)]
    [InlineData(54321, true, 55)]
    public void A_packet_arrives_whole_in_whatever_order_its_pieces_come(int length, bool reliable, int count)
    {
        OutboundPacket packet = Packet(length, reliable);
        byte[][] pieces = Cut(packet, UdpDatagram.MessageId(5, reliable, false));
        Assert.Equal(count, pieces.Length);
        new Random(2).Shuffle(pieces);
        FragmentReassembler reassembler = new(5);
        int complete = 0;
        // Pieces come doubled, except that the second copy of the last is left out. The packet
        // therefore completes on the final element, and repeats before it must not count as
        // missing pieces.
        foreach (byte[] piece in pieces.SelectMany(static piece => (byte[][])[piece, piece]).SkipLast(1))
        {
            if (!Accept(reassembler, piece, 2, 0, out ArraySegment<byte> whole)) continue;
            complete++;
            // The envelope is four marker bytes, the type 24 and the sequence 5 as four bytes, low
            // byte first.
            byte[] expected = reliable ? [.. "VMP1"u8, 24, 5, 0, 0, 0, .. packet.Data] : packet.Data;
            Assert.Equal(expected, whole.ToArray());
        }
        Assert.Equal(1, complete);
    }

    [Fact]
    public void Messages_are_numbered_with_their_nature()
    {
        // Both values fit the sequence times four, 20, plus a remainder set by the flags: 3 here,
        // 0 below. Messages of one sequence but different nature thus stay apart.
        Assert.Equal(23, UdpDatagram.MessageId(5, false, true));
        Assert.Equal(20, UdpDatagram.MessageId(5, true, false));
        Assert.Equal("UDP packet is too large.", Assert.Throws<InvalidDataException>(static () => UdpDatagram.FragmentCount(UdpDatagram.MaxPacketLength + 1)).Message);
        // With a key the header takes 35 bytes, so 10 bytes of data make 45. The key begins at 7,
        // right after the sender's id.
        byte[] direct = Cut(Packet(10), 1, Key)[0];
        Assert.Equal((UdpDatagram.UdpDirectData, (ushort)3, 45), (UdpDatagram.Kind(direct), UdpDatagram.Peer(direct), direct.Length));
        Assert.Equal(Key, direct[7..23]);
    }

    [Fact]
    public void What_stays_incomplete_is_forgotten()
    {
        byte[][] two = Cut(Packet(1500), 1);
        FragmentReassembler reassembler = new(5);
        Accept(reassembler, two[0], 2, 0, out _);
        // Pieces are gathered per sender: the same message id from peer 3 does not complete what
        // peer 2 began.
        Assert.False(Accept(reassembler, two[1], 3, 1, out _));
        Assert.True(Accept(reassembler, two[1], 2, 4.9, out _));
        Accept(reassembler, two[0], 2, 10, out _);
        // Exactly five seconds after the beginning at 10 is already too late.
        Assert.False(Accept(reassembler, two[1], 2, 15, out _));
        // The late piece has begun a packet anew, which the first piece would complete if the peer
        // were not removed.
        reassembler.RemovePeer(2);
        Assert.False(Accept(reassembler, two[0], 2, 15, out _));
    }

    [Fact]
    public void Nobody_can_fill_the_memory_with_beginnings()
    {
        FragmentReassembler reassembler = new(5);
        // A packet of 2500 bytes needs three fragments, so each of these first ones is left
        // waiting.
        for (int id = 0; id < 500; id++) Accept(reassembler, Cut(Packet(2500), id)[0], 1, 0, out _);
        Assert.True(Accept(reassembler, Cut(Packet(10), 1000)[0], 6, 0, out _));
        // Those who have begun little still can; whoever has begun most waits until his beginnings are forgotten.
        byte[][] more = Cut(Packet(1500), 1001);
        Accept(reassembler, more[0], 6, 0, out _);
        Accept(reassembler, more[0], 1, 0, out _);
        Assert.False(Accept(reassembler, more[1], 1, 0, out _));
        Assert.True(Accept(reassembler, more[1], 6, 0, out _));
        Accept(reassembler, more[0], 1, 5, out _);
        Assert.True(Accept(reassembler, more[1], 1, 5, out _));
    }
}
