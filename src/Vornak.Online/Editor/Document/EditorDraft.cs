namespace Vornak.Online;

/// <summary>A thing that a player has changed: as it was, and as he wants it. Nothing stands for "not there".</summary>
public readonly record struct DraftChange(Guid Id, EditorObject? Basis, EditorObject? Own);

/// <summary>What a player has built and the host has not confirmed yet.</summary>
public sealed class EditorDraft
{
    public List<DraftChange> Changes { get; } = [];
    public (EditorEnvironment Basis, EditorEnvironment Own)? Environment { get; set; }

    public bool IsEmpty => Changes.Count == 0 && Environment == null;

    /// <summary>
    /// What is left of it when the level has become another one. Each field that only one side has changed is kept, so that two players may
    /// work on one thing at once.
    /// </summary>
    /// <param name="answered">What the host has taken over with this change of the level.</param>
    /// <param name="conflict">Both sides have changed the same: the host's stays.</param>
    public EditorDraft Rebase(EditorDocument current, EditorEditPacket? answered, out bool conflict)
    {
        conflict = false;
        EditorDraft rest = new();
        Dictionary<Guid, EditorObject?> sent = answered?.Changes.ToDictionary(static change => change.Id, static change => change.Part) ?? [];
        foreach ((Guid id, EditorObject? before, EditorObject? own) in Changes)
        {
            EditorObject? now = current.Find(id);
            EditorObject? basis = sent.TryGetValue(id, out EditorObject? taken) ? EditorObject.Confirm(before, taken, now) : before;
            EditorObject? merged = EditorObject.Merge(basis, own, now, ref conflict);
            if (merged != now) rest.Changes.Add(new(id, now, merged));
        }
        if (Environment is not { } light) return rest;
        EditorEnvironment lightBasis = answered?.Environment is { } sentLight ? EditorEnvironment.Confirm(light.Basis, sentLight, current.Environment) : light.Basis;
        EditorEnvironment mergedLight = EditorEnvironment.Merge(lightBasis, light.Own, current.Environment, ref conflict);
        if (mergedLight != current.Environment) rest.Environment = (current.Environment, mergedLight);
        return rest;
    }
}
