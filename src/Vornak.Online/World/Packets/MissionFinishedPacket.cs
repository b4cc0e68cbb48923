namespace Vornak.Online;

/// <summary>The host's mission is over, and so is everybody's.</summary>
public readonly record struct MissionFinishedPacket : IGamePacket
{
    public PacketType Type => PacketType.MissionFinished;
    public DeliverySettings Settings => DeliverySettings.Lossless;
    public void Write(ref PacketWriter writer) { }
    public static MissionFinishedPacket Read(ref PacketReader reader) => default;
}
