/*
 * Carries three kinds of world message between peers: the states of pushed bodies, damage to
 * targets, and one explosion. Each packet names its type and delivery settings, and pairs a Write
 * with a static Read that must take the same fields in the same order, since nothing on the wire
 * labels them. The two that hold arrays put a 16-bit count first, and Read uses it to ask for
 * enough bytes before it allocates. No state is shared between calls.
 */
namespace Vornak.Online;

/// <summary>Where a client has pushed a body.</summary>
/// <param name="Rotation">Degrees.</param>
public readonly record struct WorldInputState(ulong BodyId, Vector2 Position, float Rotation, Vector2 Velocity, float AngularVelocity)
{
    /// <summary>
    /// Read takes these numbers with ReadSingle and does not call this, so whoever uses a state has
    /// to ask.
    /// </summary>
    public bool IsFinite => Maths.IsFinite(Position) && Maths.IsFinite(Velocity) && float.IsFinite(Rotation) && float.IsFinite(AngularVelocity);
}

/// <summary>All that a client pushes at present.</summary>
/// <param name="Sequence">Packets overtake one another, and an older one would pull things back.</param>
public readonly record struct WorldInputPacket(WorldInputState[] States, int Sequence) : IGamePacket
{
    /// <summary>
    /// One state on the wire: 8 for the id, 8 for the position, 4 for the rotation, 8 for the
    /// velocity and 4 for the spin. It must change together with Write and Read.
    /// </summary>
    const int StateBytes = 32;

    public PacketType Type => PacketType.WorldInput;
    /// <summary>
    /// A lost packet can be borne because states hold absolute values, not differences.
    /// </summary>
    public DeliverySettings Settings => new(Reliable: false, Replaceable: true, Priority: true, Compress: false);

    public void Write(ref PacketWriter writer)
    {
        // The count must fit 16 bits, so of 70000 states the first 65535 are written and the rest
        // dropped. An empty array is valid, null throws.
        ReadOnlySpan<WorldInputState> states = States.AsSpan(0, Math.Min(States.Length, ushort.MaxValue));
        writer.WriteUInt16((ushort)states.Length);
        foreach (ref readonly WorldInputState state in states)
        {
            writer.WriteUInt64(state.BodyId);
            writer.WriteVector(state.Position);
            writer.WriteSingle(state.Rotation);
            writer.WriteVector(state.Velocity);
            writer.WriteSingle(state.AngularVelocity);
        }
        writer.WriteInt32(Sequence);
    }

    public static WorldInputPacket Read(ref PacketReader reader)
    {
        int count = reader.ReadUInt16();
        // Three states ask for 96 bytes. The largest count gives 2097120, so the product cannot
        // overflow. The sequence behind them is not included.
        reader.Require(count * StateBytes);
        WorldInputState[] states = new WorldInputState[count];
        // C# evaluates arguments from left to right, which keeps these reads in the order of
        // Write.
        for (int i = 0; i < count; i++)
            states[i] = new(reader.ReadUInt64(), new(reader.ReadSingle(), reader.ReadSingle()), reader.ReadSingle(), new(reader.ReadSingle(), reader.ReadSingle()), reader.ReadSingle());
        return new(states, reader.ReadInt32());
    }
}

public readonly record struct WorldDamageEntry(ulong TargetId, float Amount);

/// <summary>A client has hit crates; the host breaks them.</summary>
public readonly record struct WorldDamagePacket(WorldDamageEntry[] Entries) : IGamePacket
{
    /// <summary>
    /// 8 for the target's id and 4 for the amount.
    /// </summary>
    const int EntryBytes = 12;

    public PacketType Type => PacketType.WorldDamage;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        // Cut before counting, so that the prefix always matches the entries that follow. Several
        // entries for one target stay separate.
        ReadOnlySpan<WorldDamageEntry> entries = Entries.AsSpan(0, Math.Min(Entries.Length, ushort.MaxValue));
        writer.WriteUInt16((ushort)entries.Length);
        foreach (WorldDamageEntry entry in entries)
        {
            writer.WriteUInt64(entry.TargetId);
            writer.WriteSingle(entry.Amount);
        }
    }

    public static WorldDamagePacket Read(ref PacketReader reader)
    {
        int count = reader.ReadUInt16();
        reader.Require(count * EntryBytes);
        WorldDamageEntry[] entries = new WorldDamageEntry[count];
        for (int i = 0; i < count; i++) entries[i] = new(reader.ReadUInt64(), reader.ReadSingle());
        return new(entries);
    }
}

/// <summary>Something has exploded at the host's.</summary>
/// <param name="SourceId">What exploded: it shelters nobody. 0 for nothing that others know.</param>
/// <param name="ShooterId">Who has felt it already, since it was his; 0 for nobody.</param>
/// <param name="PlaySound">It is to be heard and leaves cracks.</param>
public readonly record struct WorldExplosionPacket(ulong SourceId, Vector2 Position, float Range, float Force, ushort ShooterId, bool PlaySound) : IGamePacket
{
    public PacketType Type => PacketType.WorldExplosion;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt64(SourceId);
        writer.WriteVector(Position);
        writer.WriteSingle(Range);
        writer.WriteSingle(Force);
        writer.WriteUInt16(ShooterId);
        writer.WriteBoolean(PlaySound);
    }

    /// <summary>
    /// The order of the arguments is the wire order, so reordering the record's parameters means
    /// changing Write too.
    /// </summary>
    public static WorldExplosionPacket Read(ref PacketReader reader) =>
        new(reader.ReadUInt64(), reader.ReadVector(), reader.ReadFinite(), reader.ReadFinite(), reader.ReadUInt16(), reader.ReadBoolean());
}
