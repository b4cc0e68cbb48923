using System.Security.Cryptography;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>
/// A level that several players build. The host's is the true one, and each change that he takes gives it another revision. Clients have
/// a copy, which his commits keep alike.
/// </summary>
public sealed class EditorDocument
{
    /// <summary>For the checksum, which is asked for with every commit.</summary>
    static PacketWriter written = new(256);

    readonly SortedDictionary<Guid, EditorObjectChange> objects = [];

    /// <summary>How things were: whoever changes one of them may not know yet that somebody else has, too.</summary>
    const int MostRemembered = 4096;
    readonly Dictionary<(Guid Id, int Version), EditorObject?> past = [];
    readonly Queue<(Guid Id, int Version)> remembered = [];

    /// <summary>The revision in which the light was last changed.</summary>
    int environmentRevision;

    public Guid Session { get; private set; } = Guid.NewGuid();
    public int Revision { get; private set; }

    /// <summary>Peers who may build, in the order of their ids.</summary>
    public ushort[] AllowedEditors { get; set; } = [];
    public EditorEnvironment Environment { get; private set; }

    /// <summary>Things by their ids, which are in the order in which they were made.</summary>
    public IReadOnlyDictionary<Guid, EditorObjectChange> Objects => objects;

    public EditorObject? Find(Guid id) => objects.GetValueOrDefault(id).Part;

    public bool CanEdit(ushort peer) => Array.BinarySearch(AllowedEditors, peer) >= 0;

    /// <summary>
    /// What becomes of the things that a peer has changed: where others have changed them since he saw them, both changes, field by field.
    /// Null when he may not, or both have changed the same field.
    /// </summary>
    public EditorObjectChange[]? Merge(ushort peer, in EditorEditPacket edit)
    {
        if (edit.Session != Session || !CanEdit(peer) || edit.Environment != null && edit.BaseRevision < environmentRevision) return null;
        EditorObjectChange[] merged = [.. edit.Changes];
        foreach (ref EditorObjectChange change in merged.AsSpan())
        {
            EditorObjectChange known = objects.GetValueOrDefault(change.Id);
            if (known.Version == change.Version && (known.Part ?? change.Part) != null) continue;
            bool conflict = !past.TryGetValue((change.Id, change.Version), out EditorObject? basis);
            change = change with { Part = EditorObject.Merge(basis, change.Part, known.Part, ref conflict) };
            if (conflict) return null;
        }
        return merged;
    }

    public void Apply(in EditorCommitPacket commit)
    {
        (Revision, AllowedEditors) = (commit.Revision, commit.AllowedEditors);
        if (commit.Environment is { } changed) (Environment, environmentRevision) = (changed, commit.Revision);
        foreach (EditorObjectChange change in commit.Changes)
        {
            if (objects.TryGetValue(change.Id, out EditorObjectChange before)) Remember(before);
            if (change.Part != null) objects[change.Id] = change;
            else objects.Remove(change.Id);
        }
    }

    void Remember(in EditorObjectChange before)
    {
        if (!past.TryAdd((before.Id, before.Version), before.Part)) return;
        remembered.Enqueue((before.Id, before.Version));
        if (remembered.Count > MostRemembered) past.Remove(remembered.Dequeue());
    }

    /// <summary>It already is as the edit wants it.</summary>
    public bool Contains(in EditorEditPacket edit)
    {
        foreach (EditorObjectChange change in edit.Changes)
            if (Find(change.Id) != change.Part) return false;
        return edit.Environment == null || edit.Environment == Environment;
    }

    public EditorSnapshotPacket Snapshot(int epoch, int request = 0) =>
        new(epoch, Session, Revision, request, AllowedEditors, Checksum(), Environment, [.. objects.Values]);

    public static EditorDocument Restore(in EditorSnapshotPacket snapshot)
    {
        EditorDocument document = new()
        {
            Session = snapshot.Session, Revision = snapshot.Revision, AllowedEditors = snapshot.AllowedEditors, Environment = snapshot.Environment
        };
        foreach (EditorObjectChange change in snapshot.Changes) document.objects[change.Id] = change;
        return document;
    }

    public string Checksum()
    {
        written.length = 0;
        EditorPacketData.WriteId(ref written, Session);
        written.WriteInt32(Revision);
        EditorPacketData.WriteAllowedEditors(ref written, AllowedEditors);
        EditorPacketData.WriteEnvironment(ref written, Environment);
        written.WriteInt32(objects.Count);
        foreach (EditorObjectChange known in objects.Values) EditorPacketData.WriteChange(ref written, known);
        return Convert.ToBase64String(SHA256.HashData(written.data.AsSpan(0, written.length)));
    }

    /// <summary>The level as players keep it, with what somebody has changed in it.</summary>
    public Level ToLevel(EditorDraft? draft = null)
    {
        SortedDictionary<Guid, EditorObject?> parts = new(objects.ToDictionary(static known => known.Key, static known => known.Value.Part));
        foreach (DraftChange change in draft?.Changes ?? []) parts[change.Id] = change.Own;
        EditorEnvironment light = draft?.Environment?.Own ?? Environment;
        return new()
        {
            lightIntensity = light.LightIntensity, lightColor = light.LightColor, hasBackground = light.HasBackground,
            parts = [.. parts.Values.OfType<EditorObject>().Select(static part => part.ToPart())]
        };
    }
}
