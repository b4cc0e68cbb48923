/*
 * Measures the way between players and spreads what the host knows of it, along with its frame
 * rate. A ping carries a time that the pong brings back unchanged, so whoever sent it can take the
 * difference on one clock, and the two clocks need not agree. The numbers have fixed widths and no
 * marks, so each Read must follow the order of its Write.
 */
namespace Vornak.Online;

public readonly record struct PingPacket(long Timestamp) : IGamePacket
{
    public PacketType Type => PacketType.Ping;
    public DeliverySettings Settings => DeliverySettings.Default;
    public void Write(ref PacketWriter writer) => writer.WriteInt64(Timestamp);
    public static PingPacket Read(ref PacketReader reader) => new(reader.ReadInt64());
}

/// <summary>Gives the time of a ping back.</summary>
public readonly record struct PongPacket(long Timestamp) : IGamePacket
{
    public PacketType Type => PacketType.Pong;
    public DeliverySettings Settings => DeliverySettings.Default;
    public void Write(ref PacketWriter writer) => writer.WriteInt64(Timestamp);
    public static PongPacket Read(ref PacketReader reader) => new(reader.ReadInt64());
}

/// <summary>The host tells everybody how long the way to a player is.</summary>
public readonly record struct HostPingPacket(ushort PeerId, ushort PingMs) : IGamePacket
{
    public PacketType Type => PacketType.HostPing;
    public DeliverySettings Settings => DeliverySettings.Default;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt16(PeerId);
        writer.WriteUInt16(PingMs);
    }

    /// <summary>
    /// Both numbers are 16 bits wide, so swapping them would go unnoticed here. Neither can be
    /// negative: the -1 of an unmeasured PeerState.PingMs has no form in this packet.
    /// </summary>
    public static HostPingPacket Read(ref PacketReader reader) => new(reader.ReadUInt16(), reader.ReadUInt16());
}

/// <summary>How many frames a second the host's game runs at.</summary>
public readonly record struct HostFpsPacket(ushort FPS) : IGamePacket
{
    public PacketType Type => PacketType.HostFps;
    public DeliverySettings Settings => DeliverySettings.Default;
    public void Write(ref PacketWriter writer) => writer.WriteUInt16(FPS);
    public static HostFpsPacket Read(ref PacketReader reader) => new(reader.ReadUInt16());
}
