namespace Vornak.Online;

/// <param name="Limb">Its place in the body's list.</param>
/// <param name="Place">In the limb's space, like the angle.</param>
/// <param name="Picture">Hash of its name.</param>
public readonly record struct BulletHole(byte Limb, Vector2 Place, float Angle, ulong Picture)
{
    public const int Size = 21;
}

/// <summary>All holes that bullets have left in a body.</summary>
/// <param name="NpcId">0 for the sender himself. Only the host tells of others.</param>
public readonly record struct BulletHolesPacket(ulong NpcId, BulletHole[] Holes) : IGamePacket
{
    public PacketType Type => PacketType.BulletHoles;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt64(NpcId);
        writer.WriteUInt16((ushort)Holes.Length);
        foreach (BulletHole hole in Holes)
        {
            writer.WriteByte(hole.Limb);
            writer.WriteVector(hole.Place);
            writer.WriteSingle(hole.Angle);
            writer.WriteUInt64(hole.Picture);
        }
    }

    public static BulletHolesPacket Read(ref PacketReader reader)
    {
        (ulong npc, int count) = (reader.ReadUInt64(), reader.ReadUInt16());
        if (count > World.Marks.MostWounds) throw new InvalidDataException("Too many bullet holes.");
        reader.Require(count * BulletHole.Size);
        BulletHole[] holes = new BulletHole[count];
        for (int i = 0; i < count; i++) holes[i] = new(reader.ReadByte(), reader.ReadVector(), reader.ReadFinite(), reader.ReadUInt64());
        return new(npc, holes);
    }
}
