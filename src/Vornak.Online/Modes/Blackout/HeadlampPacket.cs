namespace Vornak.Online;

/// <summary>A player has switched his headlamp; the host tells it on.</summary>
/// <param name="Sequence">Counts the owner's switches. With 0 the host says that a new player has this number.</param>
public readonly record struct HeadlampPacket(ushort OwnerId, bool Enabled, uint Sequence) : IGamePacket
{
    public const int Length = 7;

    public PacketType Type => PacketType.Headlamp;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt16(OwnerId);
        writer.WriteBoolean(Enabled);
        writer.WriteUInt32(Sequence);
    }

    public static HeadlampPacket Read(ref PacketReader reader) => new(reader.ReadUInt16(), reader.ReadBoolean(), reader.ReadUInt32());
}
