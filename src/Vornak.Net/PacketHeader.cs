namespace Vornak.Net;

/// <summary>The five bytes that each packet begins with: "VMP1", then the type with a flag for a deflated payload.</summary>
public readonly record struct PacketHeader(PacketType Type, bool Compressed)
{
    public const int Size = 5;
    public const byte CompressedFlag = 0x80;

    static ReadOnlySpan<byte> Magic => "VMP1"u8;

    public static void Write(ref PacketWriter writer, PacketType type, bool compressed)
    {
        writer.WriteBytes(Magic);
        writer.WriteByte(compressed ? (byte)((byte)type | CompressedFlag) : (byte)type);
    }

    /// <summary>Puts the header of a packet that is not compressed into bytes that are there already.</summary>
    public static void Write(Span<byte> place, PacketType type)
    {
        Magic.CopyTo(place);
        place[4] = (byte)type;
    }

    public static bool TryRead(ReadOnlySpan<byte> packet, out PacketHeader header)
    {
        header = default;
        if (packet.Length < Size || !packet.StartsWith(Magic)) return false;
        header = new((PacketType)(packet[4] & ~CompressedFlag), (packet[4] & CompressedFlag) != 0);
        return true;
    }
}
