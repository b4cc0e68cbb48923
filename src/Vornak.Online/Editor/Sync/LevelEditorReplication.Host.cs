namespace Vornak.Online;

// The host's side: he takes what fits to his level, and tells all.
public sealed partial class LevelEditorReplication
{
    /// <summary>The last edit of each client, and whether it was taken.</summary>
    readonly Dictionary<ushort, (int Request, bool Taken)> processed = [];
    readonly Dictionary<ushort, double> lastSnapshot = [];

    /// <summary>Seconds between two whole levels for one player.</summary>
    const double SnapshotInterval = 1;

    void ReceiveFromClient(ushort peer, IGamePacket packet)
    {
        switch (packet)
        {
            case EditorSnapshotRequestPacket request when request.Epoch == epoch:
                if (!document.CanEdit(peer) && !lastSnapshot.ContainsKey(peer))
                    editor!.SetInfoText($"{MultiplayerSession.PlayerName(peer)} is here. \"Edit Access\" lets friends build.");
                CommitLocal();
                SendSnapshot(peer, 0);
                break;
            case EditorEditPacket edit when edit.Epoch == epoch && edit.Session == document.Session:
                ReceiveEdit(peer, edit);
                break;
        }
    }

    void ReceiveEdit(ushort peer, in EditorEditPacket edit)
    {
        (int last, bool wasTaken) = processed.GetValueOrDefault(peer);
        if (edit.Request <= last)
        {
            // What was taken he hears for certain. Otherwise he has not found out by himself that it was refused.
            if (edit.Request == last && !wasTaken) SendSnapshot(peer, edit.Request);
            return;
        }
        processed[peer] = (edit.Request, document.CanEdit(peer) && Take(peer, edit));
    }

    bool Take(ushort peer, in EditorEditPacket edit)
    {
        // What the host has changed himself comes first.
        CommitLocal();
        // Where it does not fit to what others have changed, he will see that and try anew.
        if (document.Merge(peer, edit) is not { } merged) return false;
        try
        {
            if (!EditorWorld.CanBuild(merged)) throw new InvalidDataException("There is no such part.");
            Apply(merged, edit.Environment);
            Commit(edit.Environment, merged, edit.Request, peer);
            return true;
        }
        catch (Exception error)
        {
            // It ends neither the session nor the level.
            MultiplayerSession.LogSparingly($"Refused what {MultiplayerSession.PlayerName(peer)} has built: {error.Message}");
            applying = true;
            try { world.ShowAll(document, null); }
            finally { applying = false; }
            SendSnapshot(peer, edit.Request);
            return false;
        }
    }

    void CommitLocal()
    {
        EditorDraft draft = world.Compare(document);
        if (!draft.IsEmpty) Commit(draft.Environment?.Own, [.. draft.Changes.Select(static change => new EditorObjectChange(change.Id, 0, change.Own))], 0, Self);
    }

    void Commit(EditorEnvironment? environment, EditorObjectChange[] changes, int request, ushort author)
    {
        int revision = checked(document.Revision + 1);
        EditorCommitPacket commit = new(epoch, document.Session, revision, request, author, document.AllowedEditors, "", environment,
            Array.ConvertAll(changes, change => change with { Version = revision }));
        document.Apply(commit);
        MultiplayerSession.Send(commit with { Checksum = document.Checksum() }, 0);
    }

    void SendSnapshot(ushort peer, int request)
    {
        double now = Time.UnscaledNow;
        if (MultiplayerSession.HasPendingReliablePacket(peer, PacketType.EditorSnapshot)) return;
        if (lastSnapshot.TryGetValue(peer, out double last) && now < last + SnapshotInterval) return;
        if (MultiplayerSession.Send(document.Snapshot(epoch, request), peer)) lastSnapshot[peer] = now;
    }

    /// <summary>Whoever is among them may build.</summary>
    public void SetAllowedEditors(ushort[] peers)
    {
        ushort[] allowed = [.. peers.Intersect(MultiplayerSession.PeerIds()).Order()];
        if (!isHost || allowed.AsSpan().SequenceEqual(document.AllowedEditors)) return;
        bool isOpen = editor != null && !failed && !leaving;
        if (isOpen) CommitLocal();
        document.AllowedEditors = allowed;
        if (!isOpen) return;
        Commit(null, [], 0, Self);
        ShowAccess();
    }
}
