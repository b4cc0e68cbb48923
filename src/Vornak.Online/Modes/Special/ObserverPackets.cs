namespace Vornak.Online;

/// <summary>Somebody has called the observer. A client tells the host, the host all.</summary>
public readonly record struct ObserverEventPacket : IGamePacket
{
    public PacketType Type => PacketType.Observer;
    public DeliverySettings Settings => DeliverySettings.Lossless;
    public void Write(ref PacketWriter writer) { }
    public static ObserverEventPacket Read(ref PacketReader reader) => default;
}

/// <summary>He has reached the player who gets this.</summary>
public readonly record struct ObserverKillPacket : IGamePacket
{
    public PacketType Type => PacketType.ObserverKill;
    public DeliverySettings Settings => DeliverySettings.Lossless;
    public void Write(ref PacketWriter writer) { }
    public static ObserverKillPacket Read(ref PacketReader reader) => default;
}

/// <summary>Where he is, in each frame of the host.</summary>
/// <param name="Rotation">Degrees.</param>
public readonly record struct ObserverStatePacket(float PositionX, float PositionY, float Rotation, bool Active) : IGamePacket
{
    public PacketType Type => PacketType.ObserverState;
    public DeliverySettings Settings => DeliverySettings.Default;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteSingle(PositionX);
        writer.WriteSingle(PositionY);
        writer.WriteSingle(Rotation);
        writer.WriteBoolean(Active);
    }

    public static ObserverStatePacket Read(ref PacketReader reader) => new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadBoolean());
}
