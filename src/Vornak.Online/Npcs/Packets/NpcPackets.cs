namespace Vornak.Online;

/// <summary>How NPCs are just now: a frame of records, deflated when that saves something. Larger ones could come in several chunks.</summary>
public readonly record struct NpcSnapshotPacket(int TransferId, ushort ChunkIndex, ushort ChunkCount, int TotalLength, byte[] Data) : IGamePacket
{
    public PacketType Type => PacketType.NpcSnapshot;
    public DeliverySettings Settings => new(Reliable: false, Replaceable: true, Priority: false, Compress: false);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(TransferId);
        writer.WriteUInt16(ChunkIndex);
        writer.WriteUInt16(ChunkCount);
        writer.WriteInt32(TotalLength);
        writer.WriteBytes(Data);
    }

    public static NpcSnapshotPacket Read(ref PacketReader reader) =>
        new(reader.ReadInt32(), reader.ReadUInt16(), reader.ReadUInt16(), reader.ReadInt32(), reader.ReadRemainingBytes());
}

/// <summary>What a shot or a kick does beside taking health.</summary>
/// <param name="Falls">The blow throws a standing body down.</param>
/// <param name="Limb">That was met; below 0 for the standing body.</param>
/// <param name="Push">The impulse on it.</param>
public readonly record struct NpcBlow(float Stamina, float ShockTime, bool Falls, short Limb, Vector2 Push, PlayerWound? Wound)
{
    public void Write(ref PacketWriter writer)
    {
        writer.WriteSingle(Stamina);
        writer.WriteSingle(ShockTime);
        writer.WriteBoolean(Falls);
        writer.WriteInt16(Limb);
        writer.WriteVector(Push);
        writer.WriteBoolean(Wound.HasValue);
        Wound?.Write(ref writer);
    }

    public static NpcBlow Read(ref PacketReader reader) => new(reader.ReadFinite(), reader.ReadFinite(), reader.ReadBoolean(), reader.ReadInt16(), reader.ReadVector(),
        reader.ReadBoolean() ? PlayerWound.Read(ref reader) : null);
}

/// <summary>A client's player has hurt an NPC.</summary>
public readonly record struct NpcDamagePacket(ulong NpcId, float Amount, bool Critical, bool IsRozaShot, NpcBlow? Blow = null) : IGamePacket
{
    public PacketType Type => PacketType.NpcDamage;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt64(NpcId);
        writer.WriteSingle(Amount);
        writer.WriteBoolean(Critical);
        if (IsRozaShot || Blow.HasValue) writer.WriteBoolean(IsRozaShot);
        Blow?.Write(ref writer);
    }

    public static NpcDamagePacket Read(ref PacketReader reader) => new(reader.ReadUInt64(), reader.ReadFinite(), reader.ReadBoolean(),
        reader.Remaining > 0 && reader.ReadBoolean(), reader.Remaining > 0 ? NpcBlow.Read(ref reader) : null);
}

/// <summary>A client's player holds a part of a corpse by telekinesis. Told again in each step.</summary>
/// <param name="Point">Where he pulls to, in the world.</param>
/// <param name="LocalPoint">Where he holds the part, in its own space.</param>
public readonly record struct NpcGrabPacket(ulong NpcId, ulong RigidBodyId, Vector2 Point, Vector2 LocalPoint) : IGamePacket
{
    public PacketType Type => PacketType.NpcGrab;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt64(NpcId);
        writer.WriteUInt64(RigidBodyId);
        writer.WriteVector(Point);
        writer.WriteVector(LocalPoint);
    }

    public static NpcGrabPacket Read(ref PacketReader reader) => new(reader.ReadUInt64(), reader.ReadUInt64(), reader.ReadVector(), reader.ReadVector());
}

/// <summary>A client's player pushes a part of an NPC.</summary>
/// <param name="LocalPoint">In the part's own space.</param>
public readonly record struct NpcImpulsePacket(ulong NpcId, ulong RigidBodyId, Vector2 Force, Vector2 LocalPoint) : IGamePacket
{
    public PacketType Type => PacketType.NpcImpulse;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt64(NpcId);
        writer.WriteUInt64(RigidBodyId);
        writer.WriteVector(Force);
        writer.WriteVector(LocalPoint);
    }

    public static NpcImpulsePacket Read(ref PacketReader reader) => new(reader.ReadUInt64(), reader.ReadUInt64(), reader.ReadVector(), reader.ReadVector());
}

/// <summary>An NPC says something.</summary>
/// <param name="Duration">Seconds.</param>
public readonly record struct NpcSpeechPacket(ulong NpcId, string Text, int Priority, float Duration) : IGamePacket
{
    public PacketType Type => PacketType.NpcSpeech;
    public DeliverySettings Settings => DeliverySettings.Default;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt64(NpcId);
        writer.WriteBinaryString(Text);
        writer.WriteInt32(Priority);
        writer.WriteSingle(Duration);
    }

    public static NpcSpeechPacket Read(ref PacketReader reader) => new(reader.ReadUInt64(), reader.ReadBinaryString(), reader.ReadInt32(), reader.ReadFinite());
}
