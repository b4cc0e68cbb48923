namespace Vornak.Online;

/// <summary>A line of chat. The one that was said later may come first.</summary>
public readonly record struct ChatPacket(int MessageId, bool IsSystem, string Text) : IGamePacket
{
    public PacketType Type => PacketType.Chat;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(MessageId);
        writer.WriteBoolean(IsSystem);
        writer.WriteUtf8(Text);
    }

    public static ChatPacket Read(ref PacketReader reader) => new(reader.ReadInt32(), reader.ReadBoolean(), reader.ReadRemainingUtf8());
}
