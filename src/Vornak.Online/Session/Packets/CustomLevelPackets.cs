namespace Vornak.Online;

/// <summary>A piece of a level's code, on its way from the host. With all that stands before it, it fills one datagram.</summary>
public readonly record struct CustomLevelPacket(int TransferId, ushort ChunkIndex, ushort ChunkCount, int TotalLength, ArraySegment<byte> Data) : IGamePacket
{
    public const int HeaderSize = 12;

    public PacketType Type => PacketType.CustomLevel;
    public DeliverySettings Settings => new(true, false, false, false);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(TransferId);
        writer.WriteUInt16(ChunkIndex);
        writer.WriteUInt16(ChunkCount);
        writer.WriteInt32(TotalLength);
        writer.WriteBytes(Data);
    }

    public static CustomLevelPacket Read(ref PacketReader reader) =>
        new(reader.ReadInt32(), reader.ReadUInt16(), reader.ReadUInt16(), reader.ReadInt32(), reader.ReadRemainingSegment());
}

/// <summary>A player would like the host to play this level.</summary>
public readonly record struct CustomLevelSuggestionPacket(string LevelCode, int SizeKiB) : IGamePacket
{
    /// <summary>Of the whole packet. What is larger the host drops.</summary>
    public const int MostBytes = 512 << 10;

    /// <summary>Said of a level, whatever a packet says.</summary>
    const int MostKiB = 8 << 10;

    public PacketType Type => PacketType.CustomLevelSuggestion;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteBinaryString(LevelCode);
        writer.WriteInt32(SizeKiB);
    }

    public static CustomLevelSuggestionPacket Read(ref PacketReader reader) => new(reader.ReadBinaryString(), Math.Clamp(reader.ReadInt32(), 0, MostKiB));
}
