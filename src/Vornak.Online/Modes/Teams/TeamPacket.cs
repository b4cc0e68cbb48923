namespace Vornak.Online;

/// <summary>A player asks for a team, and the host tells all who belongs where. Without a name: to none.</summary>
public readonly record struct TeamPacket(ushort PlayerId, string Team) : IGamePacket
{
    public PacketType Type => PacketType.Team;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt16(PlayerId);
        writer.WriteBinaryString(Team);
    }

    public static TeamPacket Read(ref PacketReader reader) => new(reader.ReadUInt16(), reader.ReadBinaryString());
}
