/*
 * Sends two lines in a fixed order with the line methods of PlayerSnapshotPacket, so two hidden
 * lines take only two bytes.
 */
namespace Vornak.Online;

/// <summary>What a player pulls with: the beam of his mind, or his tongue.</summary>
public readonly record struct PlayerSpecialLinesPacket(PlayerSnapshotLineState Levitator, PlayerSnapshotLineState CrystalTongue) : IGamePacket
{
    public PacketType Type => PacketType.PlayerSpecialLines;
    public DeliverySettings Settings => new(Reliable: false, Replaceable: true, Priority: true, Compress: false);

    public void Write(ref PacketWriter writer)
    {
        PlayerSnapshotPacket.WriteLine(ref writer, Levitator);
        PlayerSnapshotPacket.WriteLine(ref writer, CrystalTongue);
    }

    /// <summary>
    /// The first line read is the Levitator, as in Write; nothing in the bytes tells the two apart.
    /// </summary>
    public static PlayerSpecialLinesPacket Read(ref PacketReader reader) =>
        new(PlayerSnapshotPacket.ReadLine(ref reader), PlayerSnapshotPacket.ReadLine(ref reader));
}
