/*
 * Carries the shared level editor's messages between host and clients. A client asks for the level
 * and gets a snapshot, sends edits that name the revision they build on, and is told by commits
 * what the host has changed; checksums and the two closing packets go alongside. Each Write puts
 * bare values in a row, and the matching Read takes them out in the same order, so the two must be
 * changed together. The Reads of snapshot, edit and commit also check numbers and throw
 * InvalidDataException, so a packet they return keeps those rules.
 */
namespace Vornak.Online;

// The epoch in them is that of the scene: who is in another one has nothing to do with them.

/// <summary>Where somebody points.</summary>
/// <param name="Peer">From the host: whose it is.</param>
/// <param name="CharacterPrefabId">Whose hand shows there.</param>
public readonly record struct EditorCursorPacket(ushort Peer, uint Sequence, Vector2 Position, ulong CharacterPrefabId, bool LeftMouseDown) : IGamePacket
{
    public PacketType Type => PacketType.EditorCursor;
    /// <summary>
    /// The other packets ask for reliable or lossless delivery. A gap matters little here, since
    /// each packet holds the full position and EditorHands glides from where the hand is shown to
    /// the newest one.
    /// </summary>
    public DeliverySettings Settings => default;

    public void Write(ref PacketWriter writer)
    {
        // EditorHands.Take goes by its own owner argument and does not look at this.
        writer.WriteUInt16(Peer);
        // Compared by signed difference in EditorHands.Take, so the count may wrap: 2 after
        // 4294967295 gives 3 and is newer, while an equal or older number is dropped.
        writer.WriteUInt32(Sequence);
        writer.WriteVector(Position);
        // Looked up among the hashed prefab names of the characters; Take refuses the packet when
        // no hand picture is found for it.
        writer.WriteUInt64(CharacterPrefabId);
        writer.WriteBoolean(LeftMouseDown);
    }

    /// <summary>
    /// C# evaluates arguments from left to right, so their order here is the order on the wire.
    /// </summary>
    public static EditorCursorPacket Read(ref PacketReader reader) =>
        new(reader.ReadUInt16(), reader.ReadUInt32(), reader.ReadVector(), reader.ReadUInt64(), reader.ReadBoolean());
}

/// <summary>A client wants the whole level.</summary>
public readonly record struct EditorSnapshotRequestPacket(int Epoch) : IGamePacket
{
    public PacketType Type => PacketType.EditorSnapshotRequest;
    public DeliverySettings Settings => new(Reliable: true, Replaceable: false, Priority: false, Compress: false);
    public void Write(ref PacketWriter writer) => writer.WriteInt32(Epoch);
    /// <summary>
    /// Takes back what WriteInt32 wrote, so ReadCount must consume just as many bytes. The same
    /// pairing holds for the epochs, revisions, requests and transitions below.
    /// </summary>
    public static EditorSnapshotRequestPacket Read(ref PacketReader reader) => new(EditorPacketData.ReadCount(ref reader));
}

/// <summary>The whole level.</summary>
/// <param name="Request">The edit that it answers; 0 for none.</param>
public readonly record struct EditorSnapshotPacket(
    int Epoch, Guid Session, int Revision, int Request, ushort[] AllowedEditors, string Checksum, EditorEnvironment Environment, EditorObjectChange[] Changes) : IGamePacket
{
    public PacketType Type => PacketType.EditorSnapshot;
    public DeliverySettings Settings => new(Reliable: true, Replaceable: false, Priority: false, Compress: true);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(Epoch);
        EditorPacketData.WriteId(ref writer, Session);
        writer.WriteInt32(Revision);
        writer.WriteInt32(Request);
        EditorPacketData.WriteAllowedEditors(ref writer, AllowedEditors);
        writer.WriteBinaryString(Checksum);
        EditorPacketData.WriteEnvironment(ref writer, Environment);
        EditorPacketData.WriteChanges(ref writer, Changes);
    }

    public static EditorSnapshotPacket Read(ref PacketReader reader)
    {
        // Epoch, Revision and Request are all plain integers read by the same call: swapping two
        // of them would still compile and give a wrong snapshot.
        EditorSnapshotPacket snapshot = new(
            EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadId(ref reader), EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadCount(ref reader),
            EditorPacketData.ReadAllowedEditors(ref reader), EditorPacketData.ReadChecksum(ref reader), EditorPacketData.ReadEnvironment(ref reader),
            EditorPacketData.ReadChanges(ref reader));
        // A snapshot tells what exists, so a change without a part, which would be a removal, is
        // refused. At revision 7 an object may have version 1 to 7, but 0 or 8 throws. An empty
        // level passes at any revision; at revision 0 nothing else can.
        return Array.TrueForAll(snapshot.Changes, change => change.Part != null && change.Version > 0 && change.Version <= snapshot.Revision)
            ? snapshot : throw new InvalidDataException("Invalid editor snapshot version.");
    }
}

/// <summary>What a client wants changed.</summary>
/// <param name="Request">Counts his edits, from 1.</param>
public readonly record struct EditorEditPacket(int Epoch, Guid Session, int BaseRevision, int Request, EditorEnvironment? Environment, EditorObjectChange[] Changes) : IGamePacket
{
    public PacketType Type => PacketType.EditorEdit;
    public DeliverySettings Settings => new(Reliable: true, Replaceable: false, Priority: false, Compress: true);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(Epoch);
        EditorPacketData.WriteId(ref writer, Session);
        writer.WriteInt32(BaseRevision);
        writer.WriteInt32(Request);
        // Null when the edit does not touch the environment. EditorWorld.Compare relies on this:
        // it tells the environment again if the pending edit had one.
        EditorPacketData.WriteOptionalEnvironment(ref writer, Environment);
        EditorPacketData.WriteChanges(ref writer, Changes);
    }

    public static EditorEditPacket Read(ref PacketReader reader)
    {
        EditorEditPacket edit = new(
            EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadId(ref reader), EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadCount(ref reader),
            EditorPacketData.ReadOptionalEnvironment(ref reader), EditorPacketData.ReadChanges(ref reader));
        // Snapshots and commits use 0 for "answers no edit", so an edit numbered 0 could never be
        // told as answered. The versions within its changes are not checked here.
        return edit.Request > 0 ? edit : throw new InvalidDataException("Missing editor edit request.");
    }
}

/// <summary>What the host has changed.</summary>
/// <param name="Request">The edit of the author that it takes over; 0 for none.</param>
/// <param name="Checksum">Of the level as it then is.</param>
public readonly record struct EditorCommitPacket(
    int Epoch, Guid Session, int Revision, int Request, ushort Author, ushort[] AllowedEditors, string Checksum, EditorEnvironment? Environment, EditorObjectChange[] Changes) : IGamePacket
{
    public PacketType Type => PacketType.EditorCommit;
    /// <summary>
    /// Must not be replaceable: a commit holds the changes of its own revision, so a later one does
    /// not make up for it.
    /// </summary>
    public DeliverySettings Settings => new(Reliable: true, Replaceable: false, Priority: false, Compress: true);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(Epoch);
        EditorPacketData.WriteId(ref writer, Session);
        writer.WriteInt32(Revision);
        writer.WriteInt32(Request);
        writer.WriteUInt16(Author);
        EditorPacketData.WriteAllowedEditors(ref writer, AllowedEditors);
        writer.WriteBinaryString(Checksum);
        EditorPacketData.WriteOptionalEnvironment(ref writer, Environment);
        EditorPacketData.WriteChanges(ref writer, Changes);
    }

    public static EditorCommitPacket Read(ref PacketReader reader)
    {
        EditorCommitPacket commit = new(
            EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadId(ref reader), EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadCount(ref reader),
            reader.ReadUInt16(), EditorPacketData.ReadAllowedEditors(ref reader), EditorPacketData.ReadChecksum(ref reader),
            EditorPacketData.ReadOptionalEnvironment(ref reader), EditorPacketData.ReadChanges(ref reader));
        // Each change bears the revision of the commit that made it: in commit 8 a change of
        // version 7 throws. Revision 0 is refused too. No changes at all is valid, so a commit can
        // bring just an environment or a list of editors. Unlike in a snapshot, a change may lack
        // its part, and EditorWorld.Show then removes the thing.
        return commit.Revision > 0 && Array.TrueForAll(commit.Changes, change => change.Version == commit.Revision)
            ? commit : throw new InvalidDataException("Invalid editor commit version.");
    }
}

/// <summary>By it clients see whether they have missed something.</summary>
public readonly record struct EditorChecksumPacket(int Epoch, Guid Session, int Revision, string Checksum) : IGamePacket
{
    public PacketType Type => PacketType.EditorChecksum;
    public DeliverySettings Settings => new(Reliable: true, Replaceable: false, Priority: false, Compress: false);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(Epoch);
        EditorPacketData.WriteId(ref writer, Session);
        // The checksum says something only about this revision; a client at another one has a
        // different level to compare.
        writer.WriteInt32(Revision);
        writer.WriteBinaryString(Checksum);
    }

    public static EditorChecksumPacket Read(ref PacketReader reader) =>
        new(EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadId(ref reader), EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadChecksum(ref reader));
}

/// <summary>The host is about to close the editor, or stays after all.</summary>
/// <param name="Transition">Counts such wishes.</param>
public readonly record struct EditorClosePacket(int Epoch, Guid Session, int Transition, bool Closing) : IGamePacket
{
    public PacketType Type => PacketType.EditorClose;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(Epoch);
        EditorPacketData.WriteId(ref writer, Session);
        // Goes into EditorCloseReadyPacket as well, so that an answer to an earlier wish can be
        // told from one to the present wish.
        writer.WriteInt32(Transition);
        // True announces the closing, false takes it back.
        writer.WriteBoolean(Closing);
    }

    public static EditorClosePacket Read(ref PacketReader reader) =>
        new(EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadId(ref reader), EditorPacketData.ReadCount(ref reader), reader.ReadBoolean());
}

/// <summary>All that the client has built is in the host's level, or else in a file.</summary>
public readonly record struct EditorCloseReadyPacket(int Epoch, Guid Session, int Transition, int Revision, string Checksum, bool Recovered) : IGamePacket
{
    public PacketType Type => PacketType.EditorCloseReady;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(Epoch);
        EditorPacketData.WriteId(ref writer, Session);
        writer.WriteInt32(Transition);
        // Revision and checksum together say which state of the level the client is speaking of.
        writer.WriteInt32(Revision);
        writer.WriteBinaryString(Checksum);
        writer.WriteBoolean(Recovered);
    }

    /// <summary>
    /// The transition comes before the revision, as in Write; both are integers, so a mix-up would
    /// go unnoticed.
    /// </summary>
    public static EditorCloseReadyPacket Read(ref PacketReader reader) => new(
        EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadId(ref reader), EditorPacketData.ReadCount(ref reader), EditorPacketData.ReadCount(ref reader),
        EditorPacketData.ReadChecksum(ref reader), reader.ReadBoolean());
}
