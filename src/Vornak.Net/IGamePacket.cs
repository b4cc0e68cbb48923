namespace Vornak.Net;

/// <summary>The fields of a packet and how it travels. Each kind also has a static Read that mirrors its Write.</summary>
public interface INetworkPacket
{
    DeliverySettings Settings { get; }

    void Write(ref PacketWriter writer);
}

/// <summary>A packet of the game's own.</summary>
public interface IGamePacket : INetworkPacket
{
    PacketType Type { get; }
}
