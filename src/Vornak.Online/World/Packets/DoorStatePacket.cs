namespace Vornak.Online;

/// <summary>Where a door goes, and by which count of its changes.</summary>
/// <param name="Target">The place that it travels to; in the world, like the others.</param>
/// <param name="Position">Of the door; with its turn only where the whole packet tells positions.</param>
/// <param name="Rotation">Degrees.</param>
public readonly record struct DoorStateEntry(
    ulong Id, uint Revision, bool FollowingFirstPoint, bool IsMoving, Vector2 Target, Vector2 Position = default, float Rotation = 0)
{
    /// <summary>Bytes on the wire, without and with a position.</summary>
    public const int ShortSize = 22, FullSize = 34;

    public bool IsFinite => Maths.IsFinite(Target) && Maths.IsFinite(Position) && float.IsFinite(Rotation);
}

public enum DoorStateOpCode : byte { RequestSnapshot = 1, States }

/// <summary>Asks the host for all doors, or tells of some.</summary>
public readonly record struct DoorStatePacket(DoorStateOpCode OpCode, int SceneEpoch, bool IncludesPositions, DoorStateEntry[] States) : IGamePacket
{
    public static DoorStatePacket RequestSnapshot(int epoch) => new(DoorStateOpCode.RequestSnapshot, epoch, false, []);

    public static DoorStatePacket StatesUpdate(int epoch, bool includesPositions, DoorStateEntry[] states) =>
        new(DoorStateOpCode.States, epoch, includesPositions, states);

    public PacketType Type => PacketType.DoorState;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteByte((byte)OpCode);
        writer.WriteInt32(SceneEpoch);
        if (OpCode == DoorStateOpCode.RequestSnapshot) return;
        writer.WriteBoolean(IncludesPositions);
        int count = Math.Min(States.Length, ushort.MaxValue);
        writer.WriteUInt16((ushort)count);
        foreach (DoorStateEntry door in States.AsSpan(0, count))
        {
            writer.WriteUInt64(door.Id);
            writer.WriteUInt32(door.Revision);
            writer.WriteBoolean(door.FollowingFirstPoint);
            writer.WriteBoolean(door.IsMoving);
            writer.WriteVector(door.Target);
            if (!IncludesPositions) continue;
            writer.WriteVector(door.Position);
            writer.WriteSingle(door.Rotation);
        }
    }

    public static DoorStatePacket Read(ref PacketReader reader)
    {
        DoorStateOpCode code = (DoorStateOpCode)reader.ReadByte();
        int epoch = reader.ReadInt32();
        if (code == DoorStateOpCode.RequestSnapshot) return RequestSnapshot(epoch);
        if (code != DoorStateOpCode.States) throw new InvalidDataException("Invalid door state opcode.");
        bool positions = reader.ReadBoolean();
        int count = reader.ReadUInt16();
        if (reader.Remaining / (positions ? DoorStateEntry.FullSize : DoorStateEntry.ShortSize) < count) throw new InvalidDataException("Truncated door states.");
        DoorStateEntry[] states = new DoorStateEntry[count];
        for (int i = 0; i < count; i++)
        {
            DoorStateEntry door = new(reader.ReadUInt64(), reader.ReadUInt32(), reader.ReadBoolean(), reader.ReadBoolean(), AnyVector(ref reader));
            states[i] = positions ? door with { Position = AnyVector(ref reader), Rotation = reader.ReadSingle() } : door;
        }
        return StatesUpdate(epoch, positions, states);
    }

    /// <summary>One door that makes no sense does not cost the others.</summary>
    static Vector2 AnyVector(ref PacketReader reader) => new(reader.ReadSingle(), reader.ReadSingle());
}
