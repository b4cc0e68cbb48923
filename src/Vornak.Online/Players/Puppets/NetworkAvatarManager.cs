using System.Collections.Immutable;
using Vornak.Menu;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>
/// Everybody else's player on this device. Once a frame all that was received about players goes to the own body or to the puppet of
/// its sender; each other player has one <see cref="NetworkAvatarReplication"/>, whether or not it has a puppet to show.
/// </summary>
public sealed partial class NetworkAvatarManager : Component
{
    /// <summary>Seconds after which a player tells again who he is, and how he was shot.</summary>
    const double IdentityInterval = 2;

    static readonly Dictionary<ushort, NetworkAvatarReplication> replicas = [];

    /// <summary>All other players of whom anything is known, with or without a puppet, by their ids. Made anew only when somebody comes or goes.</summary>
    public static ImmutableArray<NetworkAvatarReplication> RemotePlayers { get; private set; } = [];

    IdentityPacket identitySent;
    double nextIdentity;

    protected override void Frame()
    {
        using MultiplayerPerformance.Measurement time = MultiplayerPerformance.Measure(MultiplayerPerformance.Figure.Avatars);
        if (!MultiplayerSession.IsInLobby)
        {
            DestroyAllReplicas();
            ApplyInitialLobbyScale(null);
            return;
        }
        CleanupDisconnectedReplicas();
        UpdateLocalPlayer();
        if (SceneList.Current.Name == MainMenuManager.Scene)
        {
            SendLocalIdentity();
            return;
        }
        if (LocalBody is not { } body) return;
        ApplyInitialLobbyScale(body);
        if (!MultiplayerSession.IsConnected) return;
        SendLocalIdentity();
        MultiplayerSession.TakeAll<IdentityPacket>(static (peer, identity) => GetOrCreateReplica(peer)?.identity = identity);
        MultiplayerSession.TakeAll<PlayerSnapshotPacket>(static (peer, snapshot) => ReplicaOf(peer)?.Apply(snapshot));
        MultiplayerSession.TakeAll<PlayerStatePacket>(static (peer, state) => ReplicaOf(peer)?.Apply(state));
        MultiplayerSession.TakeAll<PlayerSpecialLinesPacket>(static (peer, lines) => ReplicaOf(peer)?.Apply(lines));
    }

    /// <summary>Null while this player has none.</summary>
    public static BodyScript? LocalBody => PlayerScript.player is { } player && player != null && player.bodyScript != null ? player.bodyScript : null;

    void SendLocalIdentity()
    {
        if (HeadlessLobbyService.IsHeadlessServer) return;
        IdentityPacket identity = new(MultiplayerSession.LocalPlayerName, LocalBody is { } body ? LocalPlayerReplication.ResolveCharacterPrefab(body) : LocalPlayerReplication.CharacterPrefab);
        if (identity == identitySent && Time.UnscaledNow < nextIdentity) return;
        if (identity != identitySent) LocalPlayerReplication.Instance?.SendInventoryForAWhile();
        (identitySent, nextIdentity) = (identity, Time.UnscaledNow + IdentityInterval);
        MultiplayerSession.Send(identity, 0);
        if (LocalBody is { } own && BulletHoles.In(own) is { Length: > 0 } holes) MultiplayerSession.Send(new BulletHolesPacket(0, holes), 0);
    }

    // ---- Who is who ----

    /// <summary>Null for nobody and for this player himself.</summary>
    public static NetworkAvatarReplication? GetOrCreateReplica(ushort peerId)
    {
        if (peerId == 0 || peerId == MultiplayerSession.LocalPeerId || LocalPlayerReplication.Instance is not { } local) return null;
        if (ReplicaOf(peerId) is { } known) return known;
        NetworkAvatarReplication replica = replicas[peerId] = local.Owner.Add<NetworkAvatarReplication>();
        replica.remotePeerId = peerId;
        ListRemotePlayers();
        return replica;
    }

    static void ListRemotePlayers() => RemotePlayers = [.. replicas.Values.OrderBy(static replica => replica.remotePeerId)];

    internal static NetworkAvatarReplication? ReplicaOf(ushort peerId) =>
        replicas.GetValueOrDefault(peerId) is { IsRemoved: false } replica ? replica : null;

    public static NetworkAvatarReplication? ReplicaForBody(BodyScript? body)
    {
        if (body == null) return null;
        foreach (NetworkAvatarReplication replica in replicas.Values)
            if (replica.remoteBody == body) return replica;
        return null;
    }

    public static BodyScript? RemoteBodyForPeer(ushort peerId) => ReplicaOf(peerId)?.remoteBody is { } body && body != null ? body : null;

    public static bool IsRemoteAvatarBody(BodyScript? body) => ReplicaForBody(body) != null;

    /// <summary>The own one, or another player's puppet. Null for whoever has no body here.</summary>
    public static BodyScript? BodyOf(ushort peerId) => peerId == MultiplayerSession.LocalPeerId ? LocalBody : RemoteBodyForPeer(peerId);

    /// <summary>0 for a body that no player has.</summary>
    public static ushort PeerIdOfBody(BodyScript? body)
    {
        if (body is not { isPlayer: true } || body == null) return 0;
        return body == LocalBody ? MultiplayerSession.LocalPeerId : ReplicaForBody(body)?.remotePeerId ?? 0;
    }

    static void CleanupDisconnectedReplicas()
    {
        foreach (ushort peerId in replicas.Keys)
            if (!MultiplayerSession.HasPeer(peerId)) Destroy(peerId);
    }

    static void DestroyAllReplicas()
    {
        foreach (ushort peerId in replicas.Keys) Destroy(peerId);
    }

    static void Destroy(ushort peerId)
    {
        if (!replicas.Remove(peerId, out NetworkAvatarReplication? replica)) return;
        ListRemotePlayers();
        replica.DestroyRemote();
        replica.Remove();
    }
}
