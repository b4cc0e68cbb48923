namespace Vornak.Online;

public enum BiteResult : byte { Asked, Done, Refused }

/// <summary>Somebody would bite a limb off a body that is another device's, and hears whether he has.</summary>
/// <param name="NpcId">0 where the victim is a player; else there is no <paramref name="Victim"/>.</param>
public readonly record struct DuneEatPacket(uint Request, ulong NpcId, ushort Victim, short Limb, BiteResult Result = BiteResult.Asked) : IGamePacket
{
    public PacketType Type => PacketType.DuneEat;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt32(Request);
        writer.WriteUInt64(NpcId);
        writer.WriteUInt16(Victim);
        writer.WriteInt16(Limb);
        writer.WriteByte((byte)Result);
    }

    public static DuneEatPacket Read(ref PacketReader reader)
    {
        DuneEatPacket bite = new(reader.ReadUInt32(), reader.ReadUInt64(), reader.ReadUInt16(), reader.ReadInt16(), (BiteResult)reader.ReadByte());
        bool isOfOne = bite.NpcId == 0 != (bite.Victim == 0);
        return isOfOne && bite.Limb >= 0 && bite.Result <= BiteResult.Refused ? bite : throw new InvalidDataException("Invalid Dune bite.");
    }
}
