using System.Buffers.Binary;
using System.IO.Compression;

namespace Vornak.Net;

/// <summary>A packet as it arrived: its kind and the bytes of its fields.</summary>
public readonly record struct PayloadPacket(PacketType PacketType, ArraySegment<byte> Payload);

/// <summary>Turns packets into bytes and back.</summary>
public static class PacketCodec
{
    public const int MaxPayloadLength = 16 << 20;
    public const int CompressionThreshold = 1024;

    /// <summary>The most bytes after the header, before compression.</summary>
    public static int PayloadLimit(PacketType type) => type switch
    {
        PacketType.Reliable => MaxPayloadLength + OutboundPacket.ReliableHeaderSize,
        PacketType.Graffiti => 3_276_838,
        PacketType.AddonManifest => 3_168,
        PacketType.AddonMessage => 16_483,
        _ => MaxPayloadLength
    };

    public static byte[] Encode<TPacket>(TPacket? packet) where TPacket : IGamePacket
    {
        if (packet is null) return [];
        PacketWriter writer = new(128);
        PacketHeader.Write(ref writer, packet.Type, false);
        packet.Write(ref writer);
        return FinishEncoding(writer.ToArray(), packet.Type, packet.Settings.Compress);
    }

    /// <summary>Refuses what is too large with an <see cref="InvalidDataException"/>; compresses what asks for it and gains by it.</summary>
    public static byte[] FinishEncoding(byte[] packet, PacketType type, bool compress)
    {
        int length = packet.Length - PacketHeader.Size;
        if (length > PayloadLimit(type)) throw new InvalidDataException("Packet payload is too large.");
        if (length < CompressionThreshold || !compress) return packet;

        PacketWriter head = new(PacketHeader.Size + 4);
        PacketHeader.Write(ref head, type, true);
        head.WriteInt32(length);
        using MemoryStream packed = new();
        packed.Write(head.data);
        using (DeflateStream deflate = new(packed, CompressionLevel.Fastest, leaveOpen: true)) deflate.Write(packet, PacketHeader.Size, length);
        return packed.Length < packet.Length ? packed.ToArray() : packet;
    }

    /// <summary>The kind of a packet and how long it says that its payload is, without the work of inflating it.</summary>
    public static bool TryPeek(ArraySegment<byte> bytes, out PacketType type, out int length)
    {
        (type, length) = (default, 0);
        if (!PacketHeader.TryRead(bytes, out PacketHeader header)) return false;
        ArraySegment<byte> payload = bytes[PacketHeader.Size..];
        if (header.Compressed && payload.Count < 4) return false;
        (type, length) = (header.Type, header.Compressed ? BinaryPrimitives.ReadInt32LittleEndian(payload) : payload.Count);
        return true;
    }

    /// <summary>False for whatever is no packet. A payload that was not compressed is a view of the given bytes.</summary>
    public static bool TryDecode(ArraySegment<byte> bytes, out PayloadPacket packet)
    {
        packet = default;
        if (!PacketHeader.TryRead(bytes, out PacketHeader header)) return false;
        ArraySegment<byte> payload = bytes[PacketHeader.Size..];
        int limit = PayloadLimit(header.Type);
        if (payload.Count > limit) return false;
        if (header.Compressed)
        {
            if (payload.Count < 4 || header.Type is PacketType.Reliable or PacketType.ReliableAck) return false;
            int length = BinaryPrimitives.ReadInt32LittleEndian(payload);
            if (length < 0 || length > limit || Inflate(payload[4..], length) is not { } inflated) return false;
            payload = inflated;
        }
        packet = new(header.Type, payload);
        return true;
    }

    /// <summary>
    /// Nothing when the stream is damaged or holds more or less than it says. The buffer grows with what arrives: a few bytes
    /// can claim to be 16 MiB.
    /// </summary>
    static byte[]? Inflate(ArraySegment<byte> packed, int length)
    {
        try
        {
            using DeflateStream stream = new(new MemoryStream(packed.Array!, packed.Offset, packed.Count), CompressionMode.Decompress);
            byte[] result = new byte[Math.Min(length, 64 << 10)];
            for (int filled = 0; ; )
            {
                int read = stream.Read(result, filled, result.Length - filled);
                filled += read;
                if (filled == length) return stream.ReadByte() < 0 ? result : null;
                if (read == 0) return null;
                if (filled == result.Length) Array.Resize(ref result, (int)Math.Min(length, result.Length * 2L));
            }
        }
        catch (Exception error) when (error is IOException or InvalidDataException or ArgumentException)
        {
            return null;
        }
    }
}
