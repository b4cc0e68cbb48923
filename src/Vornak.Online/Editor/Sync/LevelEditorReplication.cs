using Vornak.Editor;
using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>
/// The level editor, shared by a lobby. The host has the one true level: clients propose what they change, and what he takes he tells all.
/// Everybody keeps his own unconfirmed changes on top of what the host tells, so nobody sees his hand step back.
/// </summary>
public sealed partial class LevelEditorReplication : LobbyPart
{
    /// <summary>Seconds between two looks for own changes, and between two words of the host about what his level is like.</summary>
    const double TickInterval = 0.1, DigestInterval = 2;

    const int MostPacketsInFrame = 256;

    static LevelEditorReplication? instance;

    // For tests.
    internal static LevelEditorReplication? Instance => instance;
    internal SceneObject? Find(Guid part) => world.Find(part);
    internal static EditorDocument? SharedDocument => instance is { editor: not null, ready: true } all ? all.document : null;

    /// <summary>All that this player has built is in the host's level.</summary>
    internal static bool IsConfirmed => instance is not { editor: not null } all || all.pending == null && all.FindUnconfirmed().IsEmpty;

    /// <summary>The shared one; none outside the editor, or where the host is elsewhere.</summary>
    LevelEditor? editor;
    EditorWorld world = null!;

    /// <summary>The host's true level, or what he has told of it.</summary>
    EditorDocument document = new();

    /// <summary>The epoch of the scene in which the editor stands.</summary>
    int epoch;

    /// <summary>A client has got the level.</summary>
    bool ready;

    /// <summary>Nothing is shared any more after an error.</summary>
    bool failed;

    /// <summary>All that the player has built is safe, and he may go.</summary>
    bool leaving;

    /// <summary>The change is none of the player's own.</summary>
    bool applying;

    /// <summary>This player hosts the lobby, or the one that has just ended.</summary>
    bool isHost;
    string hostScene = "";

    /// <summary>Where a guest has looked last: after a test he goes on there.</summary>
    (Vector2 Place, float Height)? lastView;
    double nextTick, nextDigest;
    readonly HashSet<ushort> heard = [];

    public LevelEditorReplication() => instance = this;

    static ushort Self => MultiplayerSession.LocalPeerId;

    /// <summary>Whether the player may change the level that is open in his editor.</summary>
    public static bool CanEdit => instance is not { editor: { } shared } all || shared != LevelEditor.main || all.applying || all.MayBuild;

    /// <summary>Whether the host lets this player build. A part with a long text is one large edit of his. Any thread.</summary>
    internal static bool MayBuildHere(ushort peer) => instance?.document.CanEdit(peer) == true;

    static bool IsHostSilent => MultiplayerSession.SecondsLeftForHost(Clock.Now) != null;

    bool MayBuild => !leaving && !failed && ready && (isHost || !closing && document.CanEdit(Self));

    // ---- Lobby ----

    protected internal override void LobbyBegan()
    {
        (isHost, hostScene, lastView) = (MultiplayerSession.IsHosting, "", null);
        wasBuilding = SceneList.Current.Name == LevelEditor.Scene;
        document.AllowedEditors = [];
        processed.Clear();
    }

    protected internal override void PacketCame(ushort sender, IGamePacket packet)
    {
        if (packet is ScenePacket scene) hostScene = scene.Scene;
    }

    /// <summary>The next player may get his id.</summary>
    protected internal override void PeerLeft(ushort id)
    {
        hands?.Remove(id);
        processed.Remove(id);
        lastSnapshot.Remove(id);
        if (isHost) SetAllowedEditors([.. document.AllowedEditors.Where(other => other != id)]);
    }

    protected internal override void SceneEnds()
    {
        if (editor != null && !isHost && Camera.Main is { } camera) lastView = (camera.Transform.Position, camera.ViewHeight);
        Release();
    }

    protected internal override void LobbyEnded()
    {
        if (editor == null) return;
        // Alone he may build on, also where no copy could be kept.
        PrepareToLeave();
        Release();
    }

    // ---- The editor ----

    void Bind(LevelEditor shared)
    {
        Release();
        editor = shared;
        world = new(shared);
        epoch = MultiplayerSession.CurrentSceneEpoch;
        // Who could build before a test can do so after it.
        document = new() { AllowedEditors = document.AllowedEditors };
        nextTick = nextDigest = nextCheckpoint = 0;
        checkpointRevision = -1;
        ready = isHost;
        if (!isHost) BeginAsClient(shared);
        hands = new();
        InstallLock(shared);
    }

    void Release()
    {
        hands?.Close();
        hands = null;
        permissions?.Close();
        permissions = null;
        lockButton?.Owner.Remove();
        lockButton = null;
        editor = null;
        (ready, failed, leaving, closing) = (false, false, false, false);
        (pending, parked) = (null, null);
        buffered.Clear();
        hostRevision = 0;
    }

    protected internal override void Frame()
    {
        // From a silent host no level comes, and the player keeps his own until he is heard again.
        if (editor == null && SceneList.Current.Name == LevelEditor.Scene && LevelEditor.main is { } open && (isHost || hostScene == LevelEditor.Scene && !IsHostSilent)) Bind(open);
        if (editor == null)
        {
            MultiplayerSession.ForgetEditorPackets();
            return;
        }
        if (epoch != MultiplayerSession.CurrentSceneEpoch || !isHost && hostScene != LevelEditor.Scene)
        {
            // A load of which nothing came has told the guests to begin anew, here.
            if (isHost) Release();
            else PrepareToLeave();
            return;
        }
        if (leaving) return;
        try { Work(); }
        catch (Exception error) { Fail(error); }
    }

    void Fail(Exception error)
    {
        failed = true;
        permissions?.Hide();
        editor!.SetInfoText("Editor sync failed! Save a recovery.");
        VornakMultiplayerPlugin.LogInfo($"Editor replication failed: {error}");
        TryPreserveRecovery();
    }

    void Work()
    {
        double now = Time.UnscaledNow;
        world.Glide(now);
        TakePackets();
        TakeCursors();
        if (!isHost) AnswerClose();
        if (failed) return;
        if (!ready)
        {
            RequestSnapshot();
            return;
        }
        SendCursor();
        if (now >= nextTick)
        {
            nextTick = now + TickInterval;
            if (isHost) CommitLocal();
            else TickClient();
        }
        if (isHost && now >= nextDigest)
        {
            nextDigest = now + DigestInterval;
            MultiplayerSession.Send(new EditorChecksumPacket(epoch, document.Session, document.Revision, document.Checksum()), 0);
        }
        KeepCheckpoint();
        ShowAccess();
    }

    /// <summary>The host takes one of each player, for each may cost a look at the whole level.</summary>
    void TakePackets()
    {
        heard.Clear();
        for (int i = 0; i < MostPacketsInFrame && MultiplayerSession.TryTakeEditorPacket(heard, out ushort peer, out IGamePacket packet); i++)
        {
            if (!isHost) ReceiveFromHost(packet);
            else
            {
                heard.Add(peer);
                ReceiveFromClient(peer, packet);
            }
        }
    }
}
