/*
 * Writes and reads the pieces from which editor packets are built: ids, counts, permissions, light
 * and object changes. Each Read method takes the fields in exactly the order in which its Write
 * method put them, so the two must change together. Readers check as they go and throw
 * InvalidDataException, which leaves no half-read result to use. EditorDocument.Checksum hashes
 * the output of these writers, so host and clients must also agree on the layout for their
 * checksums to match.
 */
using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>A thing of the shared level in a packet. Without a state it is deleted.</summary>
/// <param name="Version">The revision that changed it last; from a client the one that he knows, and 0 for a new thing.</param>
public readonly record struct EditorObjectChange(Guid Id, int Version, EditorObject? Part);

/// <summary>What the packets of the shared editor have in common. Whatever makes no sense costs the whole packet.</summary>
static class EditorPacketData
{
    /// <summary>
    /// The shortest change is a deletion: 16 bytes of id, 4 of version and 1 for the flag make 21.
    /// </summary>
    const int MostChanges = 100_000, LeastBytesOfChange = 21;
    const int LongestPath = 512, LongestTeam = 1 << 20;
    /// <summary>
    /// A SHA-256 hash has 32 bytes, and Base64 turns each begun group of 3 into 4 characters: 11
    /// groups make 44.
    /// </summary>
    const int ChecksumLength = 44;

    public static void WriteId(ref PacketWriter writer, Guid id)
    {
        Span<byte> bytes = stackalloc byte[16];
        id.TryWriteBytes(bytes);
        writer.WriteBytes(bytes);
    }

    /// <summary>
    /// An empty id is refused, so each object and session that is read has a real one.
    /// </summary>
    public static Guid ReadId(ref PacketReader reader)
    {
        Guid id = new(reader.ReadBytes(16));
        return id != Guid.Empty ? id : throw new InvalidDataException("Missing editor identity.");
    }

    /// <summary>
    /// Serves for lengths and for versions alike. It only rules out negatives; whoever allocates by
    /// the number must set an upper bound too.
    /// </summary>
    public static int ReadCount(ref PacketReader reader)
    {
        int number = reader.ReadInt32();
        return number >= 0 ? number : throw new InvalidDataException("Invalid editor revision.");
    }

    public static string ReadChecksum(ref PacketReader reader)
    {
        string checksum = reader.ReadBinaryString();
        return checksum.Length == ChecksumLength ? checksum : throw new InvalidDataException("Invalid editor checksum.");
    }

    /// <summary>
    /// Writes the peers as they come. They must already be ascending, without 0 or duplicates, or
    /// ReadAllowedEditors refuses them.
    /// </summary>
    public static void WriteAllowedEditors(ref PacketWriter writer, ushort[] peers)
    {
        writer.WriteInt32(peers.Length);
        foreach (ushort peer in peers) writer.WriteUInt16(peer);
    }

    public static ushort[] ReadAllowedEditors(ref PacketReader reader)
    {
        int count = ReadCount(ref reader);
        // Checked before the array is made, so that a false count can't claim memory for it. Each
        // peer takes 2 bytes: with 5 bytes left, a count of 3 exceeds 5 / 2 = 2 and is refused.
        if (count > ushort.MaxValue || count > reader.Remaining / 2) throw new InvalidDataException("Invalid editor permission count.");
        ushort[] peers = new ushort[count];
        int last = 0;
        for (int i = 0; i < count; i++)
        {
            peers[i] = reader.ReadUInt16();
            // Strictly ascending from above 0: [1, 4, 4] fails at its third entry, and 0 fails
            // anywhere. EditorDocument.CanEdit needs this order for its binary search.
            if (peers[i] <= last) throw new InvalidDataException("Invalid editor permission identity.");
            last = peers[i];
        }
        return peers;
    }

    public static void WriteEnvironment(ref PacketWriter writer, EditorEnvironment environment)
    {
        writer.WriteSingle(environment.LightIntensity);
        writer.WriteSingle(environment.LightColor.R);
        writer.WriteSingle(environment.LightColor.G);
        writer.WriteSingle(environment.LightColor.B);
        writer.WriteSingle(environment.LightColor.A);
        writer.WriteBoolean(environment.HasBackground);
    }

    /// <summary>
    /// C# evaluates arguments from left to right, so their order here is the order of the bytes:
    /// intensity, R, G, B, A, background.
    /// </summary>
    public static EditorEnvironment ReadEnvironment(ref PacketReader reader) =>
        new(reader.ReadFinite(), new Color(reader.ReadFinite(), reader.ReadFinite(), reader.ReadFinite(), reader.ReadFinite()), reader.ReadBoolean());

    public static void WriteOptionalEnvironment(ref PacketWriter writer, EditorEnvironment? environment)
    {
        // The flag tells the reader whether six more values follow; without it an unchanged light
        // could not be told from the next field.
        writer.WriteBoolean(environment != null);
        if (environment is { } changed) WriteEnvironment(ref writer, changed);
    }

    public static EditorEnvironment? ReadOptionalEnvironment(ref PacketReader reader) => reader.ReadBoolean() ? ReadEnvironment(ref reader) : null;

    public static void WriteChanges(ref PacketWriter writer, EditorObjectChange[] changes)
    {
        writer.WriteInt32(changes.Length);
        foreach (EditorObjectChange change in changes) WriteChange(ref writer, change);
    }

    public static void WriteChange(ref PacketWriter writer, in EditorObjectChange change)
    {
        WriteId(ref writer, change.Id);
        writer.WriteInt32(change.Version);
        writer.WriteBoolean(change.Part != null);
        // A deletion ends after its flag, and ReadChanges reads no object for it.
        if (change.Part is not { } part) return;
        writer.WriteVector(part.Position);
        writer.WriteSingle(part.Rotation);
        writer.WriteBinaryString(part.Path);
        writer.WriteInt32(part.Id);
        writer.WriteInt32(part.ActivId);
        writer.WriteBinaryString(part.Team);
        writer.WriteVector(part.Size);
        writer.WriteVector(part.Force);
        writer.WriteVector(part.Scale);
        // Depth, which nothing in a level has.
        writer.WriteSingle(1);
    }

    public static EditorObjectChange[] ReadChanges(ref PacketReader reader)
    {
        int count = ReadCount(ref reader);
        // The second bound ties the count to the bytes that are left: 100 bytes hold at most 4
        // changes, so a count of 5 fails before anything is allocated.
        if (count > MostChanges || count > reader.Remaining / LeastBytesOfChange) throw new InvalidDataException("Invalid editor change count.");
        EditorObjectChange[] changes = new EditorObjectChange[count];
        HashSet<Guid> known = [];
        for (int i = 0; i < count; i++)
        {
            changes[i] = new(ReadId(ref reader), ReadCount(ref reader), reader.ReadBoolean() ? ReadObject(ref reader) : null);
            // One change per object: EditorDraft.Rebase makes a dictionary of the changes by id,
            // which would throw on a second one.
            if (!known.Add(changes[i].Id)) throw new InvalidDataException("Duplicate editor object identity.");
        }
        return changes;
    }

    static EditorObject ReadObject(ref PacketReader reader)
    {
        EditorObject part = new(
            reader.ReadVector(), reader.ReadFinite(), reader.ReadBinaryString(), reader.ReadInt32(), reader.ReadInt32(), reader.ReadBinaryString(),
            reader.ReadVector(), reader.ReadVector(), reader.ReadVector());
        // The depth is dropped but has to be read, or the next change would begin 4 bytes too
        // early.
        reader.ReadFinite();
        // The path needs 1 to 512 characters, while the team may be empty. This comes after all
        // fields are read, so it limits what is accepted, not what is read.
        return part.Path.Length is > 0 and <= LongestPath && part.Team.Length <= LongestTeam ? part : throw new InvalidDataException("Invalid editor object data.");
    }
}
