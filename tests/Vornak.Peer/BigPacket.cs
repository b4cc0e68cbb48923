using Vornak.Net;

namespace Vornak.Peer;

/// <summary>Bytes that only take up the line: their receiver has no use for them.</summary>
readonly record struct BigPacket(int Length) : IGamePacket
{
    public PacketType Type => PacketType.Graffiti;
    public DeliverySettings Settings => new(Reliable: true, Replaceable: false, Priority: false, Compress: false);

    public void Write(ref PacketWriter writer)
    {
        byte[] bytes = new byte[Length];
        Random.Shared.NextBytes(bytes);
        writer.WriteBytes(bytes);
    }
}
