namespace Vornak.Online;

/// <summary>
/// A player wants to carry another one, and the host tells all that he does. At the end the carrier says how fast he throws him. Who wants it
/// to end without knowing that asks without a velocity.
/// </summary>
public readonly record struct PlayerCarryPacket(bool IsCarrying, ushort Carrier, ushort Carried, Vector2? Throw = null) : IGamePacket
{
    public PacketType Type => PacketType.PlayerCarry;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteBoolean(IsCarrying);
        writer.WriteUInt16(Carrier);
        writer.WriteUInt16(Carried);
        writer.WriteBoolean(Throw != null);
        if (Throw is { } velocity) writer.WriteVector(velocity);
    }

    public static PlayerCarryPacket Read(ref PacketReader reader)
    {
        PlayerCarryPacket carry = new(reader.ReadBoolean(), reader.ReadUInt16(), reader.ReadUInt16(), reader.ReadBoolean() ? reader.ReadVector() : null);
        return carry.Carrier != carry.Carried ? carry : throw new InvalidDataException("Nobody carries himself.");
    }
}
