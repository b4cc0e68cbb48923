using Vornak.Levels;

namespace Vornak.Online;

/// <summary>
/// The host decides which scene everybody plays. He counts the scenes that he loads, and announces each once: when its load begins, or,
/// for one that comes about otherwise, when it stands. Until a load has ended, nobody is told anything else.
/// </summary>
public static partial class MultiplayerSession
{
    /// <summary>The host: what was announced last.</summary>
    static ScenePacket hostScene = new("", 0, false, false, 0, "");
    static int hostSceneEpoch, lastHostSceneHandle;
    static bool hostSceneLoading, autoRestartSceneReload;

    /// <summary>A client: what it follows, and what its next frame has to do about it.</summary>
    static int expectedSceneEpoch = -1;
    static string lastReceivedHostScene = "";
    static SceneChange? pendingScene;

    readonly record struct SceneChange(string Scene, bool Reload, bool EpochAdvanced, int CustomLevelTransferId, string CustomLevelHash);

    static void ForgetScenes()
    {
        hostScene = hostScene with { Scene = "" };
        hostSceneEpoch = lastHostSceneHandle = 0;
        hostSceneLoading = autoRestartSceneReload = false;
        expectedSceneEpoch = -1;
        lastReceivedHostScene = hostCustomLevel = hostCustomLevelHash = "";
        pendingScene = null;
        receivedLevel = null;
    }

    /// <summary>Tells the session of every change of scene. Once, before the first scene.</summary>
    public static void FollowSceneLoads() => LevelHooks.LoadScene.Attach(HookPlace.Scenes, end: static (ref call, _, ref _) =>
    {
        if (call.Started) AnnounceLoad(call.Scene);
    });

    static void AnnounceLoad(string scene)
    {
        if (!IsHosting) return;
        LocalPlayerReplication.ResetExhaustedLives();
        // He chooses how hard it is with the mission, after he has opened the lobby.
        if (BrutalModeEnabled != ReadBrutalMode())
        {
            RefreshHostBrutalMode();
            SendSettingsToAll();
        }
        lock (statusLock)
        {
            TakeComingLevel(scene);
            bool reload = scene == SceneList.Current.Name;
            hostScene = new(scene, hostSceneEpoch + 1, reload, reload && autoRestartSceneReload, 0, hostCustomLevelHash);
            hostSceneLoading = true;
            autoRestartSceneReload = false;
        }
        SendHostScene(0);
    }

    /// <summary>The caller holds the lock.</summary>
    static void TakeComingLevel(string scene)
    {
        if (scene != LevelLoader.Scene) hostCustomLevel = hostCustomLevelHash = "";
        else if (comingLevel is { } level)
        {
            (hostCustomLevel, hostCustomLevelHash) = level;
            QueueCustomLevelTransfer(peers.Ids());
        }
        comingLevel = null;
    }

    /// <summary>Each frame, with the handle of the scene that stands.</summary>
    public static void NoteHostSceneHandle(int handle)
    {
        if (handle == 0 || !IsHosting) return;
        lock (statusLock)
        {
            if (handle == lastHostSceneHandle) return;
            lastHostSceneHandle = handle;
            EndSceneLoad();
        }
    }

    /// <summary>From now on the scene is told without its restart, so that nobody does it again.</summary>
    static void EndSceneLoad()
    {
        hostSceneEpoch++;
        hostSceneLoading = false;
        hostScene = hostScene with { Epoch = hostSceneEpoch, Reload = false, Automatic = false };
    }

    /// <summary>Each frame, with the name of the scene that stands.</summary>
    public static void SetHostScene(string scene)
    {
        if (!IsHosting || scene == "") return;
        lock (statusLock)
        {
            if (hostSceneLoading)
            {
                if (SceneLoader.main is { isLoading: true }) return;
                // Nothing came of it: all go back to where the host is.
                EndSceneLoad();
            }
            if (scene == hostScene.Scene) return;
        }
        if (scene == LevelLoader.Scene) ShareOpenLevel();
        lock (statusLock)
        {
            TakeComingLevel(scene);
            hostScene = hostScene with { Scene = scene, Epoch = hostSceneEpoch, LevelHash = hostCustomLevelHash };
        }
        SendHostScene(0);
    }

    /// <summary>For the list of lobbies. Any thread.</summary>
    public static string GetHostMapName()
    {
        lock (statusLock) return hostScene.Scene == LevelLoader.Scene ? LevelNames.ResolveCustom(hostCustomLevelHash, LevelLoader.Scene) : hostScene.Scene;
    }

    /// <summary>Of the scene to which all go just now, or in which they are.</summary>
    internal static int AnnouncedEpoch
    {
        get { lock (statusLock) return Math.Max(0, isHost ? hostScene.Epoch ?? 0 : expectedSceneEpoch); }
    }

    /// <summary>For clients that have missed something. Nobody acts twice on what he knows.</summary>
    public static void ResendHostScene()
    {
        if (IsHosting) SendHostScene(0);
    }

    static void SendHostScene(ushort target)
    {
        ScenePacket packet;
        lock (statusLock) packet = hostScene;
        if (packet.Scene != "") Send(packet, target, false);
    }

    /// <summary>The next restart is the game's own doing, and the scores stay.</summary>
    public static void MarkNextSceneReloadAutoRestart()
    {
        if (IsHosting) autoRestartSceneReload = true;
    }

    /// <summary>Stamped into snapshots of the world, so that nobody applies them to another one.</summary>
    public static int SnapshotEpoch
    {
        get { lock (statusLock) return hostSceneEpoch; }
    }

    public static int CurrentSceneEpoch
    {
        get { lock (statusLock) return isHost || expectedSceneEpoch < 0 ? hostSceneEpoch : expectedSceneEpoch; }
    }

    public static bool IsSnapshotEpochCurrent(int epoch)
    {
        lock (statusLock) return expectedSceneEpoch < 0 || epoch == expectedSceneEpoch;
    }

    /// <summary>On a client: the host has announced a scene. False when it changes nothing.</summary>
    static bool ReceiveScene(string text)
    {
        lock (statusLock)
        {
            if (text == lastReceivedHostScene || !ScenePacket.TryParse(text, out ScenePacket packet) || packet.Epoch < expectedSceneEpoch) return false;
            ScenePacket.TryParse(lastReceivedHostScene, out ScenePacket last);
            lastReceivedHostScene = text;
            bool advanced = pendingScene?.EpochAdvanced ?? false;
            if (packet.Epoch is { } epoch)
            {
                // Packets overtake one another: the announcement of a restart may come after the one of the scene that then stood.
                if (epoch == expectedSceneEpoch && packet with { Reload = last.Reload, Automatic = last.Automatic } == last) return false;
                if (epoch != expectedSceneEpoch) advanced = expectedSceneEpoch >= 0;
                expectedSceneEpoch = epoch;
            }
            pendingScene = new(packet.Scene, packet.Reload, advanced, packet.TransferId, packet.LevelHash);
            // Whether the restart is the game's own doing matters to scores.
            AddNews(hostPeerId, packet);
            return true;
        }
    }

    /// <summary>On a client: he knows where the host is, and has taken the way there.</summary>
    internal static bool HasTakenScene
    {
        get { lock (statusLock) return lastReceivedHostScene != "" && pendingScene == null; }
    }

    /// <summary>On a client: the scene to go to.</summary>
    public static bool TryTakeScene(out string scene, out bool reload, out bool epochAdvanced, out int customLevelTransferId, out string customLevelHash)
    {
        lock (statusLock)
        {
            SceneChange? taken = pendingScene;
            pendingScene = null;
            (scene, reload, epochAdvanced, customLevelTransferId, customLevelHash) = taken ?? new("", false, false, 0, "");
            return taken != null;
        }
    }

    /// <summary>The scene can't be left yet: the change is taken again later, unless a newer one has come.</summary>
    public static void DeferScene(string scene, bool reload, bool epochAdvanced, int customLevelTransferId, string customLevelHash)
    {
        lock (statusLock) pendingScene ??= new(scene, reload, epochAdvanced, customLevelTransferId, customLevelHash);
    }
}
