namespace Vornak.Online;

/// <summary>What a player has done in this level.</summary>
public readonly record struct PlayerPerformance(int Hits, int Misses, int Heads, int Kills, int Deaths, float DamageDealt, float DamageReceived)
{
    public float Accuracy => Ratio(Hits, Misses);
    public float HeadshotRatio => Hits > 0 ? Maths.Clamp01((float)Heads / Hits) : 0;
    public float DamageRatio => Ratio(DamageDealt, DamageReceived);

    /// <summary>0 for who has done nothing yet.</summary>
    public static float Ratio(float good, float bad) => good + bad > 0 ? good / (good + bad) : 0;
}

/// <summary>A player tells the host of himself (0), who counts the kills, and the host tells all of everybody.</summary>
public readonly record struct PlayerPerformancePacket(ushort PlayerId, PlayerPerformance Score) : IGamePacket
{
    public PacketType Type => PacketType.PlayerPerformance;
    public DeliverySettings Settings => DeliverySettings.Default;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt16(PlayerId);
        writer.WriteInt32(Score.Hits);
        writer.WriteInt32(Score.Misses);
        writer.WriteInt32(Score.Heads);
        writer.WriteSingle(Score.DamageDealt);
        writer.WriteSingle(Score.DamageReceived);
        writer.WriteInt32(Score.Kills);
        writer.WriteInt32(Score.Deaths);
    }

    public static PlayerPerformancePacket Read(ref PacketReader reader)
    {
        ushort player = reader.ReadUInt16();
        (int hits, int misses, int heads) = (reader.ReadInt32(), reader.ReadInt32(), reader.ReadInt32());
        (float dealt, float received) = (reader.ReadFinite(), reader.ReadFinite());
        (int kills, int deaths) = (reader.ReadInt32(), reader.ReadInt32());
        // They would make anybody the best of all.
        if (Math.Min(Math.Min(hits, misses), Math.Min(heads, Math.Min(kills, deaths))) < 0 || dealt < 0 || received < 0) throw new InvalidDataException("Invalid score.");
        return new(player, new(hits, misses, heads, kills, deaths, dealt, received));
    }
}
