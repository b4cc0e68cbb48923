namespace Vornak.Online;

/// <summary>
/// One world for all: the host simulates the things of a level and tells the others, who show them and ask for the rest. This file has
/// the order of the work and its beginning and end; each part of the world has files or an object of its own.
/// </summary>
public sealed partial class WorldReplication : Component
{
    const string EditorScene = "LevelEditor";

    /// <summary>The scene that the registries describe, and whether they are filled.</summary>
    int activeSceneHandle;
    bool discoveredScene;

    /// <summary>In the last frame.</summary>
    bool wasConnected, wasHost;

    public static WorldReplication? Instance { get; private set; }

    static bool IsInEditor => SceneList.Current.Name == EditorScene;

    protected override void Created() => Instance = this;

    protected override void Removed() => Instance = null;

    protected override void Frame()
    {
        if (IsInEditor) return;
        FollowSession();
        if (!MultiplayerSession.IsConnected) return;
        if (MultiplayerSession.IsHost) UpdateHostFrame();
        else UpdateClientFrame();
    }

    void UpdateHostFrame()
    {
    }

    void UpdateClientFrame()
    {
    }

    protected override void Step()
    {
        if (IsInEditor || !MultiplayerSession.IsConnected) return;
        try
        {
            if (MultiplayerSession.IsHost) UpdateHostWorld();
            else UpdateClientWorld();
        }
        catch (Exception error)
        {
            Log.Warning($"Failed to update world on {(MultiplayerSession.IsHost ? "host" : "client")}: {error}");
        }
    }

    void UpdateHostWorld()
    {
    }

    void UpdateClientWorld()
    {
    }

    /// <summary>
    /// The registries live as long as a scene and this player's part in a session. A host without company keeps them too, ready for whoever joins.
    /// </summary>
    void FollowSession()
    {
        bool isConnected = MultiplayerSession.IsConnected, isHost = MultiplayerSession.IsHost, wasInSession = wasConnected || wasHost;
        if (SceneList.Current.Handle != activeSceneHandle || (wasInSession && isHost != wasHost) || (wasConnected && !isConnected && !isHost))
        {
            if (wasInSession) RestoreWorld();
            activeSceneHandle = SceneList.Current.Handle;
            discoveredScene = false;
        }
        if ((isConnected && !wasConnected) || (!discoveredScene && (isConnected || isHost))) DiscoverScene();
        (wasConnected, wasHost) = (isConnected, isHost);
    }

    /// <summary>Finds and names the things of the scene, in the same order on every device.</summary>
    void DiscoverScene() => discoveredScene = true;

    /// <summary>The level goes on as if it had never been shared.</summary>
    void RestoreWorld() => ForgetIds();
}
