using Vornak.Editor;
using Vornak.Engine.Graphics;

namespace Vornak.Online;

// The client's side: he keeps the host's level, and on top of it what the host has not confirmed yet.
public sealed partial class LevelEditorReplication
{
    /// <summary>
    /// Seconds without an answer after which an edit is sent again, and without the next commit after which the whole level is asked for:
    /// a commit that got lost twice comes by itself before that.
    /// </summary>
    const double ResendAfter = 2, LongestGap = 3;

    /// <summary>Seconds between two wishes for the whole level.</summary>
    const double ResyncInterval = 2;

    /// <summary>So many commits wait for those before them.</summary>
    const int MostBuffered = 512;

    /// <summary>An edit has to fit into what the host takes from players. The rest goes with the next one.</summary>
    const int MostBytesInEdit = 128 << 10, MostBytesBesideText = 100;

    /// <summary>The edit that the host has not answered yet.</summary>
    EditorEditPacket? pending;

    /// <summary>How the things in <see cref="pending"/> were before the player changed them.</summary>
    readonly Dictionary<Guid, EditorObject?> pendingBasis = [];
    double pendingSince, nextResync, gapSince;

    /// <summary>Counts on for as long as the game runs: the host remembers the highest.</summary>
    int lastRequest;

    /// <summary>What the player has built and may not show any more: it comes back with his access.</summary>
    EditorDraft? parked;

    readonly Dictionary<int, EditorCommitPacket> buffered = [];

    /// <summary>Of the host's level, as he told last.</summary>
    int hostRevision;

    /// <summary>A commit is on its way, or lost.</summary>
    bool MissesCommit => buffered.Count > 0 || hostRevision > document.Revision;

    /// <summary>He came into the lobby with a level open in the editor.</summary>
    bool wasBuilding;

    void BeginAsClient(LevelEditor shared)
    {
        nextResync = 0;
        // What stands there is the host's from now on, and no draft of a level on the player's shelf. Alone he opens his own one again.
        VornakMultiplayerPlugin.Instance?.KeepDraft();
        VornakMultiplayerPlugin.Instance?.EndLocalLevelEditing();
        SceneLoader.main!.levelEditString = "";
        if (shared.isOwn)
        {
            // It is there again when he builds alone.
            shared.KeepLevel();
            shared.isOwn = false;
            applying = true;
            shared.ClearAll();
            applying = false;
        }
        else if (wasBuilding) TrySave(shared.GetLevelCode(false));
        wasBuilding = false;
        if (lastView is { } view && Camera.Main is { } camera) (camera.Transform.Position, camera.ViewHeight) = view;
    }

    void TickClient()
    {
        double now = Time.UnscaledNow;
        if (MissesCommit && now > gapSince + LongestGap) RequestSnapshot();
        if (pending is { } waiting)
        {
            // A large one may need longer than that on a slow line, and must not be in its own way.
            if (now <= pendingSince + ResendAfter || MultiplayerSession.HasPendingReliablePacket(MultiplayerSession.HostPeerId, PacketType.EditorEdit)) return;
            pendingSince = now;
            MultiplayerSession.Send(waiting, MultiplayerSession.HostPeerId);
        }
        else if (document.CanEdit(Self)) Propose();
    }

    /// <summary>What this player has built and the host has not confirmed.</summary>
    EditorDraft FindUnconfirmed() => parked ?? (ready ? world.Compare(document, pending) : new());

    void Propose()
    {
        EditorDraft draft = FindUnconfirmed();
        if (draft.IsEmpty) return;
        List<EditorObjectChange> changes = [];
        int bytes = 0;
        pendingBasis.Clear();
        foreach (DraftChange change in draft.Changes)
        {
            bytes += MostBytesBesideText + 3 * ((change.Own?.Team.Length ?? 0) + (change.Own?.Path.Length ?? 0));
            if (bytes > MostBytesInEdit && changes.Count > 0) break;
            pendingBasis[change.Id] = change.Basis;
            changes.Add(new(change.Id, document.Objects.GetValueOrDefault(change.Id).Version, change.Own));
        }
        EditorEditPacket edit = new(epoch, document.Session, document.Revision, ++lastRequest, draft.Environment?.Own, [.. changes]);
        (pending, pendingSince) = (edit, Time.UnscaledNow);
        MultiplayerSession.Send(edit, MultiplayerSession.HostPeerId);
    }

    void RequestSnapshot()
    {
        if (isHost || Time.UnscaledNow < nextResync) return;
        nextResync = Time.UnscaledNow + ResyncInterval;
        MultiplayerSession.Send(new EditorSnapshotRequestPacket(epoch), MultiplayerSession.HostPeerId);
    }

    void ReceiveFromHost(IGamePacket packet)
    {
        switch (packet)
        {
            case EditorSnapshotPacket snapshot when snapshot.Epoch == epoch && !failed: ReceiveSnapshot(snapshot); break;
            case EditorCommitPacket commit when commit.Epoch == epoch && !failed: ReceiveCommit(commit); break;
            case EditorChecksumPacket checksum when checksum.Epoch == epoch && !failed: ReceiveChecksum(checksum); break;
            case EditorClosePacket close when close.Epoch == epoch: ReceiveClose(close); break;
        }
    }

    // ---- Commits ----

    /// <summary>They overtake one another and are applied in their order.</summary>
    void ReceiveCommit(in EditorCommitPacket commit)
    {
        if (ready && (commit.Session != document.Session || commit.Revision <= document.Revision)) return;
        if (!MissesCommit) gapSince = Time.UnscaledNow;
        // Before the level is here nobody knows which come next.
        if (ready ? commit.Revision <= document.Revision + MostBuffered : buffered.Count < MostBuffered) buffered[commit.Revision] = commit;
        ApplyBuffered();
    }

    void ApplyBuffered()
    {
        while (ready && buffered.Remove(document.Revision + 1, out EditorCommitPacket next))
        {
            gapSince = Time.UnscaledNow;
            if (EditorWorld.CanBuild(next.Changes)) ApplyCommit(next);
            else
            {
                RequestSnapshot();
                return;
            }
        }
    }

    void ApplyCommit(in EditorCommitPacket commit)
    {
        bool couldBuild = document.CanEdit(Self);
        bool losesAccess = couldBuild && Array.IndexOf(commit.AllowedEditors, Self) < 0;
        if (losesAccess) EndEdits();
        EditorDraft draft = FindUnconfirmed();
        EditorEditPacket? answered = pending is { } sent && commit.Author == Self && commit.Request == sent.Request ? sent : null;
        document.Apply(commit);
        // Where his work is kept is the later word.
        if (couldBuild != document.CanEdit(Self)) editor!.SetInfoText(losesAccess ? "Editing Denied" : "Editing Allowed");
        EditorDraft rest = draft.Rebase(document, answered, out bool conflict);
        if (conflict || losesAccess && !rest.IsEmpty) SaveConflict(draft, commit.Changes);
        if (answered != null || IsRefusedBy(commit)) pending = null;
        Apply(commit.Changes, commit.Environment, rest);
        if (document.Checksum() != commit.Checksum) RequestSnapshot();
    }

    /// <summary>Had the host taken the pending edit, his commit of it would have come before this one. He will not take it on top of this one.</summary>
    bool IsRefusedBy(EditorCommitPacket commit)
    {
        if (pending is not { } sent) return false;
        bool conflict = !document.CanEdit(Self) || sent.Environment != null && commit.Environment != null;
        foreach (EditorObjectChange change in commit.Changes)
            if (Array.Find(sent.Changes, own => own.Id == change.Id) is { Id: var id, Part: var own } && id != Guid.Empty)
                EditorObject.Merge(pendingBasis[id], own, change.Part, ref conflict);
        return conflict;
    }

    /// <summary>Shows what has changed, and what is left of the player's own work, if he may build.</summary>
    void Apply(EditorObjectChange[] changes, EditorEnvironment? environment, EditorDraft? own = null)
    {
        bool mayShow = isHost || document.CanEdit(Self);
        HashSet<Guid> kept = own == null || !mayShow ? [] : [.. own.Changes.Select(static change => change.Id)];
        applying = true;
        try
        {
            foreach (EditorObjectChange change in changes)
                if (!kept.Contains(change.Id)) world.Show(change.Id, change.Part, glides: true);
            if (environment is { } light && (own?.Environment == null || !mayShow)) world.Show(light);
            if (own != null) ShowOwn(own);
            if (changes.Length > 0) editor!.UpdateLighting();
        }
        finally { applying = false; }
    }

    void ShowOwn(EditorDraft own)
    {
        parked = document.CanEdit(Self) || own.IsEmpty ? null : own;
        if (parked == null) world.Show(own);
        else world.Revert(own, document);
    }

    // ---- The whole level ----

    void ReceiveSnapshot(in EditorSnapshotPacket snapshot)
    {
        bool answers = pending is { } sent && snapshot.Request == sent.Request;
        if (ready)
        {
            if (snapshot.Session != document.Session) return;
            // Commits overtake a large snapshot. What it answers is answered all the same.
            if (snapshot.Revision < document.Revision || snapshot.Revision == document.Revision && snapshot.Checksum == document.Checksum())
            {
                if (answers) pending = null;
                return;
            }
        }
        EditorDocument told = EditorDocument.Restore(snapshot);
        if (told.Checksum() != snapshot.Checksum || !EditorWorld.CanBuild(snapshot.Changes))
        {
            editor!.SetInfoText("Editor snapshot cannot be reproduced with installed props.");
            return;
        }
        EditorDraft draft = FindUnconfirmed();
        document = told;
        EditorDraft rest = draft.Rebase(document, pending, out bool conflict);
        if (conflict) SaveConflict(draft, snapshot.Changes);
        applying = true;
        try
        {
            bool mayShow = document.CanEdit(Self) || rest.IsEmpty;
            parked = mayShow ? null : rest;
            world.ShowAll(document, mayShow ? rest : null);
        }
        finally { applying = false; }
        if (!ready)
        {
            editor!.SetInfoText(document.CanEdit(Self) ? "Editor synced." : "Editor synced. Editing access is denied.");
            // To load it again brings no other level to all who build here.
            editor.loadString = editor.GetLevelCode(false);
        }
        ready = true;
        // Whoever may not build hears no answer to a large edit.
        if (answers || !document.CanEdit(Self) || pending is { } waiting && document.Contains(waiting)) pending = null;
        foreach (int old in buffered.Keys)
            if (old <= document.Revision) buffered.Remove(old);
        ApplyBuffered();
        nextResync = Time.UnscaledNow + 1;
    }

    void ReceiveChecksum(in EditorChecksumPacket told)
    {
        if (!ready || told.Session != document.Session) return;
        if (told.Revision == document.Revision && told.Checksum != document.Checksum()) RequestSnapshot();
        // While somebody builds, this often overtakes his last commit.
        if (!MissesCommit) gapSince = Time.UnscaledNow;
        hostRevision = told.Revision;
    }
}
