namespace Vornak.Online;

/// <summary>A fire of the host's world, or that it is no more.</summary>
/// <param name="ParentId">The body that carries the fire; nothing for one that stands by itself.</param>
/// <param name="LocalPosition">In the space of that body.</param>
public readonly record struct WorldFirePacket(
    bool Exists, string Id, string ParentId, Vector2 Position, float Rotation, float Fuel, float DamageMult, float FuelConsMult,
    Vector2 LocalPosition, float LocalRotation, bool CanIgnite) : IGamePacket
{
    /// <summary>The player who lit it; 0 for nobody.</summary>
    public ushort LitBy { get; init; }

    public PacketType Type => PacketType.WorldFire;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteBoolean(Exists);
        writer.WriteBinaryString(Id);
        if (!Exists) return;
        writer.WriteVector(Position);
        writer.WriteSingle(Rotation);
        writer.WriteSingle(Fuel);
        writer.WriteBoolean(CanIgnite);
        writer.WriteSingle(DamageMult);
        writer.WriteSingle(FuelConsMult);
        writer.WriteBinaryString(ParentId);
        writer.WriteVector(LocalPosition);
        writer.WriteSingle(LocalRotation);
        writer.WriteUInt16(LitBy);
    }

    public static WorldFirePacket Read(ref PacketReader reader)
    {
        WorldFirePacket fire = new(reader.ReadBoolean(), reader.ReadBinaryString(), "", default, 0, 0, 1, 1, default, 0, false);
        return !fire.Exists ? fire : fire with
        {
            Position = reader.ReadVector(), Rotation = reader.ReadFinite(), Fuel = reader.ReadFinite(), CanIgnite = reader.ReadBoolean(),
            DamageMult = reader.ReadFinite(), FuelConsMult = reader.ReadFinite(), ParentId = reader.ReadBinaryString(),
            LocalPosition = reader.ReadVector(), LocalRotation = reader.ReadFinite(), LitBy = reader.Remaining > 1 ? reader.ReadUInt16() : (ushort)0
        };
    }
}
