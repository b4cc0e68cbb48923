using Vornak.Editor;

namespace Vornak.Online;

/// <summary>
/// One world for all: the host simulates the things of a level and tells the others, who show them and ask for the rest. This file has
/// the order of the work and its beginning and end; each part of the world has files or an object of its own.
/// </summary>
public sealed partial class WorldReplication : Component
{
    enum Role { Alone, Host, Client }

    /// <summary>That of this player in the last frame, and the scene that the registries describe.</summary>
    Role role;
    int activeSceneHandle;

    internal readonly WorldBodyReplication bodies;

    public WorldReplication() => (bodies, environment, fires, weapons) = (new(this), new(this), new(this), new(this));

    public static WorldReplication? Instance { get; private set; }

    /// <summary>Somebody else simulates this world.</summary>
    public static bool IsClient => Instance is { role: Role.Client };

    /// <summary>It belongs to a lobby, if only to that of a host who waits for company.</summary>
    public static bool IsShared => Instance is { role: not Role.Alone };

    /// <summary>This player simulates it for others, and its scene has begun.</summary>
    internal static bool IsSharing => Instance is { role: Role.Host, IsReady: true };

    static bool IsInEditor => SceneList.Current.Name == LevelEditor.Scene;

    /// <summary>The registries don't describe what was there before.</summary>
    bool IsReady => !IsInEditor && SceneList.Current.Handle == activeSceneHandle && role == PresentRole;

    static Role PresentRole => MultiplayerSession.IsHost ? Role.Host : MultiplayerSession.IsConnected ? Role.Client : Role.Alone;

    protected override void Created() => Instance = this;

    protected override void Removed() => Instance = null;

    protected override void Frame()
    {
        if (IsInEditor) return;
        using MultiplayerPerformance.Measurement time = MultiplayerPerformance.Measure(MultiplayerPerformance.Figure.World);
        FollowSession();
        if (role == Role.Host) UpdateHostFrame();
        else if (role == Role.Client) UpdateClientFrame();
    }

    /// <summary>Also while he waits for company: what rested far from all players must not do so for ever when the others have gone.</summary>
    void UpdateHostFrame()
    {
        UpdateHostSurroundings();
        LoadDistanceSystem.Refresh(bodies.All);
    }

    void UpdateClientFrame()
    {
        if (!VornakMultiplayerPlugin.IsWithHost)
        {
            // They must not all go off in the next level.
            MultiplayerSession.Discard<WorldExplosionPacket>();
            return;
        }
        UpdateClientSurroundings();
        MultiplayerSession.TakeAll<WorldExplosionPacket>((_, packet) => ApplyRemoteExplosion(packet));
        bodies.FreezeFarClientProps();
    }

    protected override void Step()
    {
        paths.Tick();
        if (!IsReady || !MultiplayerSession.IsConnected) return;
        using MultiplayerPerformance.Measurement time = MultiplayerPerformance.Measure(MultiplayerPerformance.Figure.World);
        try
        {
            if (role == Role.Host) UpdateHostWorld();
            else UpdateClientWorld();
        }
        catch (Exception error)
        {
            Log.Warning($"Failed to update world on {(role == Role.Host ? "host" : "client")}: {error}");
        }
    }

    void UpdateHostWorld()
    {
        TakeRequests();
        if (!IsLeaving) SendWorldSnapshot();
    }

    void UpdateClientWorld()
    {
        if (!VornakMultiplayerPlugin.IsWithHost) return;
        bodies.CaptureLocalContacts();
        bodies.MaintainMovingLocalAuthorities();
        TakeWorldSnapshot();
        SendRequests();
    }

    /// <summary>
    /// The registries are filled when a scene begins, also for who plays alone: he may open a lobby later, and must still know what was
    /// there. They begin anew when the player becomes host or client, or is alone again.
    /// </summary>
    void FollowSession()
    {
        if (IsReady) return;
        RestoreWorld();
        if (SceneList.Current.Handle != activeSceneHandle) BeginScene();
        (activeSceneHandle, role) = (SceneList.Current.Handle, PresentRole);
        LoadDistanceSystem.Apply(IsShared);
        DiscoverScene();
    }

    /// <summary>Finds and names the things of the scene, in the same order on every device. The <see cref="role"/> is known by then.</summary>
    void DiscoverScene()
    {
        bodies.RefreshWorldBodies();
        DiscoverSurroundings();
        RefreshWorldControllers();
    }

    /// <summary>The level goes on as if it had never been shared.</summary>
    void RestoreWorld()
    {
        bodies.Restore();
        RestoreControllers();
        (worldSnapshotSequence, lastReceivedWorldSnapshotSequence, nextFullWorldSnapshot) = (0, null, 0);
        (Sent, knowsAll) = (default, false);
        paths = new();
        RestoreSurroundings();
    }

    /// <summary>Nothing of the last one counts.</summary>
    void BeginScene()
    {
        bodies.Clear();
        ForgetIds();
        CountRoots();
    }
}
