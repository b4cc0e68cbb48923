using Vornak.Levels;
using Vornak.World;

namespace Vornak.Online;

/// <summary>
/// In a lobby nothing rests because it is far from this player's camera: others may be there. The host lets rest what is far from all.
/// </summary>
public static class LoadDistanceSystem
{
    /// <summary>Squared distances from the nearest player: of things and NPCs, and of what spawns things.</summary>
    public const float TickDistance = 1000, SpawnerDistance = 2400;

    const double RefreshInterval = 0.2;

    static readonly List<Vector2> playerPositions = [];
    static double nextRefresh;

    internal static void Attach()
    {
        LevelHooks.ResourcesCreated.Attach(HookPlace.World, end: static (ref _, _, ref _) => Apply(MultiplayerSession.IsInLobby));
        CrateHooks.DistanceCheck.Attach(HookPlace.World, start: static (ref call, _, ref _) => WorldReplication.Instance?.bodies.FindBody(call.Unloader.rb) is not { IsFar: true });
        CrateHooks.SpawnerFrame.Attach(HookPlace.World, start: static (ref call, _, ref _) => !WorldReplication.IsShared || IsNearAnyPlayer(call.Spawner.Transform.Position, SpawnerDistance));
    }

    /// <summary>The game's own distances count for who plays alone.</summary>
    internal static void Apply(bool isShared)
    {
        ResourceManager.SetLoadDistance(isShared ? float.PositiveInfinity : ResourceManager.ChosenLoadDistance);
        ObjectUnloader.CheckAll();
    }

    public static bool IsNearAnyPlayer(Vector2 place, float squaredDistance = TickDistance)
    {
        foreach (Vector2 player in playerPositions)
            if (Vector2.DistanceSquared(player, place) < squaredDistance) return true;
        return false;
    }

    /// <summary>On a client: near whom the camera follows.</summary>
    internal static bool IsNearView(Vector2 place) =>
        Player.CameraFollow.cam?.target is not { IsRemoved: false } view || Vector2.DistanceSquared(view.Position, place) < TickDistance;

    /// <summary>On the host, in each frame.</summary>
    internal static void Refresh(IReadOnlyCollection<WorldBody> bodies)
    {
        using MultiplayerPerformance.Measurement time = MultiplayerPerformance.Measure(MultiplayerPerformance.Figure.Distances);
        RefreshPlayerPositions();
        if (Time.UnscaledNow < nextRefresh) return;
        nextRefresh = Time.UnscaledNow + RefreshInterval;
        foreach (WorldBody known in bodies)
            if (known.Body != null && known.CanBePushed) known.Rest(!IsNearAnyPlayer(known.Body.Position));
    }

    static void RefreshPlayerPositions()
    {
        playerPositions.Clear();
        if (NetworkAvatarManager.LocalBody is { } own) playerPositions.Add(own.Transform.Position);
        foreach (ushort peer in MultiplayerSession.PeerIds())
            if (NetworkAvatarManager.RemoteBodyForPeer(peer) is { } other) playerPositions.Add(other.Transform.Position);
    }
}
