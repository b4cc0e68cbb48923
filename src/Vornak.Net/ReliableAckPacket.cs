namespace Vornak.Net;

/// <summary>Tells the sender of a reliable packet that it arrived.</summary>
public readonly record struct ReliableAckPacket(int SequenceId) : IGamePacket
{
    public PacketType Type => PacketType.ReliableAck;
    public DeliverySettings Settings => DeliverySettings.Default;

    public void Write(ref PacketWriter writer) => writer.WriteInt32(SequenceId);
}
