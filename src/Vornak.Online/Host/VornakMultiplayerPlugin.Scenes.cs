using Vornak.Levels;
using Vornak.Menu;
using Vornak.Online;

/// <summary>A client goes where its host goes.</summary>
public sealed partial class VornakMultiplayerPlugin
{
    const int MostBytesOfReceivedLevel = 8 << 20;

    string requestedHostScene = "";
    bool isOnItsWay;

    /// <summary>The last level that came from the host, and the hash of the one that was started.</summary>
    string receivedCustomLevelJson = "", receivedCustomLevelHash = "", loadedCustomLevelHash = "";
    int receivedCustomLevelTransferId;

    /// <summary>The host is in a level that has not arrived yet.</summary>
    bool waitingForCustomLevel;
    int waitingForCustomLevelTransferId;
    string waitingForCustomLevelHash = "";

    /// <summary>On a client: what the host tells of his scene is about the one that is here.</summary>
    internal static bool IsWithHost =>
        MultiplayerSession.HasTakenScene && SceneLoader.main is not { isLoading: true } && Instance is null or { waitingForCustomLevel: false, IsInHostScene: true };

    /// <summary>He may have gone on from the results already, while the host still looks at his.</summary>
    bool IsInHostScene => SceneList.Current.Name == requestedHostScene;

    void TakeCustomLevel()
    {
        if (!MultiplayerSession.TryTakeCustomLevel(out string code, out int transferId)) return;
        try
        {
            receivedCustomLevelJson = CustomLevelCode.DecodeAndValidateLevelCode(code, MostBytesOfReceivedLevel);
            receivedCustomLevelHash = CustomLevelProgress.GetHash(code);
            receivedCustomLevelTransferId = transferId;
        }
        catch (Exception error) { status = $"Could not load custom level from host: {error.Message}"; }
    }

    /// <summary>The host names his level by its hash, or by the transfer that brings it.</summary>
    bool IsInHand(int transferId, string hash) => receivedCustomLevelJson.Length > 0
        && (hash.Length > 0 ? hash == receivedCustomLevelHash : transferId == 0 || transferId == receivedCustomLevelTransferId);

    /// <summary>The level may come before the host's word that he is in it, after it, or while another scene is loading.</summary>
    void StartAwaitedLevel()
    {
        if (!waitingForCustomLevel || SceneLoader.Ensure().isLoading || !IsInHand(waitingForCustomLevelTransferId, waitingForCustomLevelHash)) return;
        try
        {
            // The editor may have to keep the player's work first.
            waitingForCustomLevel = !StartCustomLevelLocally(receivedCustomLevelJson, receivedCustomLevelHash);
            if (!waitingForCustomLevel) loadedCustomLevelHash = receivedCustomLevelHash;
        }
        catch (Exception error)
        {
            waitingForCustomLevel = false;
            status = $"Could not load custom level from host: {error.Message}";
        }
    }

    void NoteArrival()
    {
        isOnItsWay = false;
        status = SceneList.Current.Name == MainMenuManager.Scene ? "You are in the lobby. The host starts a level." : "You are in the lobby.";
    }

    void FollowHostScene()
    {
        if (isOnItsWay && IsWithHost) NoteArrival();
        if (!MultiplayerSession.TryTakeScene(out string scene, out bool reload, out bool advanced, out int transferId, out string hash)) return;
        if (SceneLoader.Ensure().isLoading)
        {
            MultiplayerSession.DeferScene(scene, reload, advanced, transferId, hash);
            return;
        }
        string current = SceneList.Current.Name;
        bool isRestart = reload || (advanced && scene == current) || (scene == LevelLoader.Scene && hash.Length > 0 && hash != loadedCustomLevelHash);
        // Whoever has finished the host's mission alone begins it anew with him, instead of looking at his results.
        bool isOver = requestedHostScene == "" && MissionManager.main is { finished: true };
        if (!isRestart && !isOver && (scene == requestedHostScene || scene == current))
        {
            requestedHostScene = scene;
            NoteArrival();
            return;
        }
        requestedHostScene = scene;
        isOnItsWay = true;
        LocalPlayerReplication.ResetExhaustedLives();
        waitingForCustomLevel = scene == LevelLoader.Scene;
        if (!waitingForCustomLevel)
        {
            FollowIntoScene(scene, isRestart);
            return;
        }
        (waitingForCustomLevelTransferId, waitingForCustomLevelHash) = (transferId, hash);
        status = "Receiving custom level from host...";
    }

    void FollowIntoScene(string scene, bool isRestart)
    {
        // The level that was received may be the next one: it can come before the host's word that he is in it.
        loadedCustomLevelHash = "";
        if (!SceneList.Exists(scene))
        {
            status = $"Could not load scene: {scene}";
            return;
        }
        status = isRestart ? "Host restarted the level. Reloading..." : $"Loading host scene {scene}...";
        if (SceneLoader.Ensure().LoadScene(scene)) return;
        // The editor has to keep the player's work first.
        requestedHostScene = "";
        MultiplayerSession.DeferScene(scene, isRestart, false, 0, "");
    }

    void ForgetReceivedLevel()
    {
        waitingForCustomLevel = false;
        receivedCustomLevelTransferId = 0;
        requestedHostScene = receivedCustomLevelHash = loadedCustomLevelHash = receivedCustomLevelJson = "";
    }
}
