namespace Vornak.Online;

/// <summary>A line of chat. It may get lost.</summary>
public readonly record struct ChatPacket(int MessageId, bool IsSystem, string Text) : IGamePacket
{
    public PacketType Type => PacketType.Chat;
    public DeliverySettings Settings => DeliverySettings.Default;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(MessageId);
        writer.WriteBoolean(IsSystem);
        writer.WriteUtf8(Text);
    }

    public static ChatPacket Read(ref PacketReader reader) => new(reader.ReadInt32(), reader.ReadBoolean(), reader.ReadRemainingUtf8());
}
