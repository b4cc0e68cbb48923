namespace Vornak.Online;

/// <summary>A part of a body, by its number.</summary>
public enum GrabbedPart : byte { Body, Limb, Tail, Hitbox }

/// <summary>Telekinesis holds the player who gets it, or lets go.</summary>
/// <param name="Point">In the world; <paramref name="LocalPoint"/> in the part's space.</param>
public readonly record struct PlayerGrabPacket(bool IsGrabbing, GrabbedPart PartKind, short PartIndex, Vector2 Point, Vector2 LocalPoint) : IGamePacket
{
    public PacketType Type => PacketType.PlayerGrab;
    public DeliverySettings Settings => DeliverySettings.Default;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteBoolean(IsGrabbing);
        if (!IsGrabbing) return;
        writer.WriteByte((byte)PartKind);
        writer.WriteInt16(PartIndex);
        writer.WriteVector(Point);
        writer.WriteVector(LocalPoint);
    }

    public static PlayerGrabPacket Read(ref PacketReader reader) =>
        reader.ReadBoolean() ? new(true, (GrabbedPart)reader.ReadByte(), reader.ReadInt16(), reader.ReadVector(), reader.ReadVector()) : default;
}

/// <summary>The host moves a player.</summary>
public readonly record struct PlayerTeleportPacket(Vector2 Position, bool ResetVelocity) : IGamePacket
{
    public PacketType Type => PacketType.PlayerTeleport;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteVector(Position);
        writer.WriteBoolean(ResetVelocity);
    }

    public static PlayerTeleportPacket Read(ref PacketReader reader) => new(reader.ReadVector(), reader.ReadBoolean());
}

/// <summary>A player wants to be where another one is.</summary>
public readonly record struct TeleportRequestPacket(ushort TargetPeerId) : IGamePacket
{
    public PacketType Type => PacketType.TeleportRequest;
    public DeliverySettings Settings => DeliverySettings.Default;
    public void Write(ref PacketWriter writer) => writer.WriteUInt16(TargetPeerId);
    public static TeleportRequestPacket Read(ref PacketReader reader) => new(reader.ReadUInt16());
}

/// <summary>Throws the player out of a vehicle. Some send a byte with it.</summary>
public readonly record struct VehicleEjectPacket : IGamePacket
{
    public PacketType Type => PacketType.VehicleEject;
    public DeliverySettings Settings => DeliverySettings.Lossless;
    public void Write(ref PacketWriter writer) { }
    public static VehicleEjectPacket Read(ref PacketReader reader) => default;
}

/// <summary>A vehicle has run into the player.</summary>
public readonly record struct VehicleImpactPacket(float Impact, Vector2 Position, bool Ragdoll, Vector2 Velocity) : IGamePacket
{
    public PacketType Type => PacketType.VehicleImpact;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteSingle(Impact);
        writer.WriteVector(Position);
        writer.WriteBoolean(Ragdoll);
        writer.WriteVector(Velocity);
    }

    public static VehicleImpactPacket Read(ref PacketReader reader) =>
        new(reader.ReadFinite(), reader.ReadVector(), reader.ReadBoolean(), reader.Remaining > 0 ? reader.ReadVector() : default);
}
