using System.Buffers.Binary;
using System.Net;
using System.Text;

namespace Vornak.Net;

/// <summary>
/// The datagrams between players and relay, and between players. Each begins with "VUDP" and its kind; numbers have the low byte
/// first. A packet travels in fragments of 1,000 bytes, each behind a header of 12: message id, index (16 bits), count (16 bits)
/// and the length of the whole packet.
/// </summary>
public static class UdpDatagram
{
    /// <summary>Player to relay: lobby id and relay key, 32 letters each.</summary>
    public const byte UdpAuth = 1;
    /// <summary>Relay to player: the player's peer id, and the key for direct links if the lobby allows them.</summary>
    public const byte UdpAuthOk = 2;
    /// <summary>Player to relay: a fragment, behind the id of the peer it is for; 0 = everybody else.</summary>
    public const byte UdpData = 3;
    /// <summary>Relay to player: the same, behind the id of the peer it came from.</summary>
    public const byte UdpForwarded = 4;
    /// <summary>Relay to player: a reason, behind two bytes that nobody reads.</summary>
    public const byte UdpAuthFailed = 5;
    /// <summary>Player to relay: send me the others' addresses, and mine to them.</summary>
    public const byte UdpP2PEnable = 6;
    /// <summary>Relay to player: another one's peer id and address.</summary>
    public const byte UdpCandidate = 7;
    /// <summary>Player to player: a fragment, behind the sender's peer id and the lobby's key.</summary>
    public const byte UdpDirectData = 8;
    /// <summary>Player to relay: I am still here.</summary>
    public const byte UdpKeepAlive = 9;

    public const int KindOffset = 4;
    public const int PeerOffset = 5;
    public const int RelayMetadataOffset = 7;
    public const int DirectMetadataOffset = RelayMetadataOffset + P2PKeySize;
    public const int FragmentHeaderSize = 12;
    public const int FragmentPayload = 1000;
    public const int MaxDatagramLength = DirectMetadataOffset + FragmentHeaderSize + FragmentPayload;
    public const int MaxPacketLength = PacketCodec.MaxPayloadLength + PacketHeader.Size + OutboundPacket.ReliableHeaderSize;

    /// <summary>Letters of a lobby id and of a relay key.</summary>
    public const int CredentialLength = 32;
    public const int P2PKeySize = 16;

    static ReadOnlySpan<byte> Magic => "VUDP"u8;

    public static bool HasUdpMagic(ReadOnlySpan<byte> datagram) => datagram.StartsWith(Magic);

    /// <summary>The kind of a datagram; 0 for what is none.</summary>
    public static byte Kind(ReadOnlySpan<byte> datagram) => datagram.Length > KindOffset && HasUdpMagic(datagram) ? datagram[KindOffset] : (byte)0;

    public static ushort Peer(ReadOnlySpan<byte> datagram) => BinaryPrimitives.ReadUInt16LittleEndian(datagram[PeerOffset..]);

    static void WriteHead(Span<byte> datagram, byte kind)
    {
        Magic.CopyTo(datagram);
        datagram[KindOffset] = kind;
    }

    /// <summary>A datagram without content.</summary>
    public static byte[] Control(byte kind)
    {
        byte[] datagram = new byte[KindOffset + 1];
        WriteHead(datagram, kind);
        return datagram;
    }

    public static byte[] Auth(string lobbyId, string relayKey)
    {
        byte[] datagram = new byte[PeerOffset + 2 * CredentialLength];
        WriteHead(datagram, UdpAuth);
        Encoding.ASCII.GetBytes(lobbyId + relayKey, datagram.AsSpan(PeerOffset));
        return datagram;
    }

    public static bool TryReadAuth(ReadOnlySpan<byte> datagram, out string lobbyId, out string relayKey)
    {
        lobbyId = relayKey = "";
        if (Kind(datagram) != UdpAuth || datagram.Length != PeerOffset + 2 * CredentialLength) return false;
        lobbyId = Encoding.ASCII.GetString(datagram.Slice(PeerOffset, CredentialLength));
        relayKey = Encoding.ASCII.GetString(datagram[(PeerOffset + CredentialLength)..]);
        return true;
    }

    /// <summary>The key has 16 bytes, or none where the lobby allows no direct links.</summary>
    public static byte[] AuthOk(ushort peerId, ReadOnlySpan<byte> p2pKey)
    {
        byte[] datagram = new byte[RelayMetadataOffset + p2pKey.Length];
        WriteHead(datagram, UdpAuthOk);
        BinaryPrimitives.WriteUInt16LittleEndian(datagram.AsSpan(PeerOffset), peerId);
        p2pKey.CopyTo(datagram.AsSpan(RelayMetadataOffset));
        return datagram;
    }

    public static byte[] AuthFailed(string reason)
    {
        byte[] datagram = new byte[RelayMetadataOffset + Encoding.UTF8.GetByteCount(reason)];
        WriteHead(datagram, UdpAuthFailed);
        Encoding.UTF8.GetBytes(reason, datagram.AsSpan(RelayMetadataOffset));
        return datagram;
    }

    public static byte[] Candidate(ushort peerId, IPEndPoint endpoint)
    {
        byte[] address = endpoint.Address.GetAddressBytes(), datagram = new byte[10 + address.Length];
        WriteHead(datagram, UdpCandidate);
        BinaryPrimitives.WriteUInt16LittleEndian(datagram.AsSpan(PeerOffset), peerId);
        BinaryPrimitives.WriteUInt16LittleEndian(datagram.AsSpan(7), (ushort)endpoint.Port);
        datagram[9] = (byte)address.Length;
        address.CopyTo(datagram, 10);
        return datagram;
    }

    public static bool TryReadCandidate(ReadOnlySpan<byte> datagram, out ushort peerId, out IPEndPoint endpoint)
    {
        peerId = 0;
        endpoint = new(IPAddress.None, 0);
        if (Kind(datagram) != UdpCandidate || datagram.Length < 10 || datagram[9] is not (4 or 16) || datagram.Length != 10 + datagram[9]) return false;
        peerId = Peer(datagram);
        endpoint = new(new IPAddress(datagram[10..]), BinaryPrimitives.ReadUInt16LittleEndian(datagram[7..]));
        return peerId != 0 && endpoint.Port != 0;
    }

    /// <summary>Numbers the fragments of one packet. Two bits tell the receiver how to treat it.</summary>
    public static int MessageId(int sequence, bool reliable, bool editor) => sequence << 2 | (editor ? 2 : 0) | (reliable ? 0 : 1);

    public static bool IsEditorMessage(int messageId) => (messageId & 2) != 0;

    public static int FragmentCount(int length)
    {
        if (length is < 0 or > MaxPacketLength) throw new InvalidDataException("UDP packet is too large.");
        return Math.Max(1, (length + FragmentPayload - 1) / FragmentPayload);
    }

    /// <summary>
    /// Puts a fragment into the buffer and returns the length of its datagram: for the relay, or with the lobby's key for the peer itself.
    /// </summary>
    public static int WriteFragment(byte[] buffer, in OutboundPacket packet, int messageId, int index, ushort localPeerId, byte[]? directKey)
    {
        int total = packet.WireLength, count = FragmentCount(total);
        if (index < 0 || index >= count) throw new ArgumentOutOfRangeException(nameof(index));
        if (directKey is { Length: not P2PKeySize }) throw new ArgumentException("Invalid direct key.");
        int metadata = directKey == null ? RelayMetadataOffset : DirectMetadataOffset, start = metadata + FragmentHeaderSize;
        int offset = index * FragmentPayload, length = Math.Min(FragmentPayload, total - offset);
        if (buffer.Length < start + length) throw new ArgumentException("Datagram buffer is too small.");

        WriteHead(buffer, directKey == null ? UdpData : UdpDirectData);
        WriteUInt16(buffer, PeerOffset, directKey == null ? packet.TargetId : localPeerId);
        directKey?.CopyTo(buffer, RelayMetadataOffset);
        WriteFragmentHeader(buffer.AsSpan(metadata), messageId, (ushort)index, (ushort)count, total);
        packet.CopyWireBytes(offset, buffer.AsSpan(start, length));
        return start + length;
    }

    public static void WriteFragmentHeader(Span<byte> place, int messageId, ushort index, ushort count, int total)
    {
        BinaryPrimitives.WriteInt32LittleEndian(place, messageId);
        BinaryPrimitives.WriteUInt16LittleEndian(place[4..], index);
        BinaryPrimitives.WriteUInt16LittleEndian(place[6..], count);
        BinaryPrimitives.WriteInt32LittleEndian(place[8..], total);
    }

    public static void WriteUInt16(byte[] array, int offset, ushort value) => BinaryPrimitives.WriteUInt16LittleEndian(array.AsSpan(offset), value);
}
