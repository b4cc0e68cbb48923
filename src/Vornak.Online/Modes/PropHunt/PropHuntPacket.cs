namespace Vornak.Online;

public enum PropHuntPhase : byte { Waiting, Hiding, Hunting, PropsWin, HunterWins }

/// <summary>What players ask of the host, and what he tells them.</summary>
public enum PropHuntAction : byte
{
    /// <summary>The whole round, told to all.</summary>
    State,

    // Asked by a player. The host answers the first with ChangeResult, and others only if he agrees.
    Change, Stun, Hit, Miss,

    // Told to the one whom it concerns; Shock to all.
    Damage, Penalty, Reward, Shock,

    /// <summary>Asked by a hunter, and told to the prop.</summary>
    Push,

    // Asked by a hunter; Located is told to all.
    KickMiss, Locator, Located,

    ChangeResult
}

/// <summary>Everything that players and host say about a round in which some hide as things.</summary>
/// <param name="Player">Whom it concerns; 0 for nobody.</param>
/// <param name="Value">Seconds, damage, distance or direction.</param>
/// <param name="Hunters">In an answer to a shot, who has shot.</param>
public readonly record struct PropHuntPacket(
    int Epoch, uint Sequence, PropHuntAction Action, ushort Player, PropHuntPhase Phase, float Value, (ushort Peer, string Thing)[] Props, ushort[] Alive,
    ushort[] Hunters) : IGamePacket
{
    const int MostPlayers = 64;

    /// <summary>Of a packet without a state, in bytes; older games leave out the hunters.</summary>
    internal const int Least = 18, Most = 16 << 10;

    public PropHuntPacket(PropHuntAction action, ushort player = 0, float value = 0, ushort[]? hunters = null)
        : this(MultiplayerSession.CurrentSceneEpoch, 0, action, player, default, value, [], [], hunters ?? Only(player)) { }

    static ushort[] Only(ushort player) => player == 0 ? [] : [player];

    public PacketType Type => PacketType.PropHunt;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(Epoch);
        writer.WriteUInt32(Sequence);
        writer.WriteByte((byte)Action);
        writer.WriteUInt16(Player);
        writer.WriteByte((byte)Phase);
        writer.WriteSingle(Value);
        writer.WriteByte((byte)Props.Length);
        foreach ((ushort peer, string thing) in Props)
        {
            writer.WriteUInt16(peer);
            writer.WriteBinaryString(thing);
        }
        WriteIds(ref writer, Alive);
        WriteIds(ref writer, Hunters);
    }

    public static PropHuntPacket Read(ref PacketReader reader)
    {
        (int epoch, uint sequence, PropHuntAction action) = (reader.ReadInt32(), reader.ReadUInt32(), (PropHuntAction)reader.ReadByte());
        (ushort player, PropHuntPhase phase, float value) = (reader.ReadUInt16(), (PropHuntPhase)reader.ReadByte(), reader.ReadSingle());
        (ushort, string)[] props = new (ushort, string)[ReadCount(ref reader, MostPlayers, "props")];
        for (int i = 0; i < props.Length; i++) props[i] = (reader.ReadUInt16(), reader.ReadBinaryString());
        ushort[] alive = ReadIds(ref reader, MostPlayers, "players");
        ushort[] hunters = reader.Remaining > 0 ? ReadIds(ref reader, MostPlayers - 1, "hunters") : Only(player);
        return new(epoch, sequence, action, player, phase, value, props, alive, hunters);
    }

    static void WriteIds(ref PacketWriter writer, ushort[] ids)
    {
        writer.WriteByte((byte)ids.Length);
        foreach (ushort id in ids) writer.WriteUInt16(id);
    }

    static ushort[] ReadIds(ref PacketReader reader, int most, string what)
    {
        ushort[] ids = new ushort[ReadCount(ref reader, most, what)];
        for (int i = 0; i < ids.Length; i++) ids[i] = reader.ReadUInt16();
        return ids;
    }

    static int ReadCount(ref PacketReader reader, int most, string what)
    {
        int count = reader.ReadByte();
        return count <= most ? count : throw new InvalidDataException($"Too many {what}.");
    }
}
