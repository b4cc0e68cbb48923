/*
 * Carries the names of players between client and host, and the notice that one has left. Nothing
 * on the wire marks a field, so Write and Read of a packet must keep the same fields in the same
 * order. Where a text is read with ReadRemainingUtf8 it takes all that is left, so no field can be
 * added after it.
 */
namespace Vornak.Online;

/// <summary>A client asks to be let in.</summary>
public readonly record struct HelloPacket(string PlayerName) : IGamePacket
{
    public PacketType Type => PacketType.Hello;
    public DeliverySettings Settings => DeliverySettings.Lossless;
    public void Write(ref PacketWriter writer) => writer.WriteUtf8(PlayerName);
    public static HelloPacket Read(ref PacketReader reader) => new(reader.ReadRemainingUtf8());
}

/// <summary>The host lets a client in.</summary>
public readonly record struct AcceptedPacket(string PlayerName) : IGamePacket
{
    public PacketType Type => PacketType.Accepted;
    public DeliverySettings Settings => DeliverySettings.Lossless;
    public void Write(ref PacketWriter writer) => writer.WriteUtf8(PlayerName);
    public static AcceptedPacket Read(ref PacketReader reader) => new(reader.ReadRemainingUtf8());
}

/// <summary>The host tells who else is there.</summary>
public readonly record struct PeerNamePacket(ushort PeerId, string Name) : IGamePacket
{
    public PacketType Type => PacketType.PeerName;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt16(PeerId);
        writer.WriteBinaryString(Name);
    }

    public static PeerNamePacket Read(ref PacketReader reader) => new(reader.ReadUInt16(), reader.ReadBinaryString());
}

/// <summary>How a player is called and looks.</summary>
public readonly record struct IdentityPacket(string Name, string Prefab) : IGamePacket
{
    public PacketType Type => PacketType.Identity;
    public DeliverySettings Settings => new(false, true, true, false);
    public void Write(ref PacketWriter writer) => writer.WriteUtf8(Name + "\n" + Prefab);

    public static IdentityPacket Read(ref PacketReader reader)
    {
        // Only the first line break parts the two, so "Ann\nFox" gives Ann and Fox. A break within
        // the name would push its rest into the prefab; a text without any is all name and leaves
        // the prefab empty.
        string[] lines = reader.ReadRemainingUtf8().Split('\n', 2);
        return new(lines[0], lines.Length > 1 ? lines[1] : "");
    }
}

public enum DisconnectReason : byte
{
    /// <summary>
    /// Must stay 0: the factory PeerLeft sets no reason and relies on the default.
    /// </summary>
    PeerLeft,
    ClientClosed
}

/// <summary>Its sender leaves, or the host tells that somebody else has left.</summary>
public readonly record struct DisconnectPacket : IGamePacket
{
    public DisconnectReason Reason { get; private init; }
    public ushort PeerId { get; private init; }

    public static DisconnectPacket PeerLeft(ushort peerId) => new() { PeerId = peerId };
    public static DisconnectPacket ClientClosed() => new() { Reason = DisconnectReason.ClientClosed };

    public PacketType Type => PacketType.Disconnect;
    public DeliverySettings Settings => DeliverySettings.Default;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteByte((byte)Reason);
        // Only this reason has an id behind it; a client that closes ends its packet after one
        // byte.
        if (Reason == DisconnectReason.PeerLeft) writer.WriteUInt16(PeerId);
    }

    /// <summary>
    /// The reason is read as a yes or no, so a third one could not be told from these two.
    /// </summary>
    public static DisconnectPacket Read(ref PacketReader reader) => reader.ReadBoolean() ? ClientClosed() : PeerLeft(reader.ReadUInt16());
}
