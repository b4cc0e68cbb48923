using Vornak.Player;

namespace Vornak.Online;

public sealed partial class NetworkAvatarManager
{
    /// <summary>Before the first scene.</summary>
    internal static void AttachHooks()
    {
        AttachShots();
        AttachWounds();
        AttachKicks();
        AttachDamage();
        AttachExplosions();
        AttachDrops();
        AttachTeleports();
        AttachGrabs();
        AttachVehicles();
        DamageRecord.AttachHazards();
        LocalPlayerReplication.Attach();
    }

    /// <summary>Once a frame: the lobby's rules for this player, what the others do to him, and what becomes of him then.</summary>
    static void UpdateLocalPlayer()
    {
        if (LocalPlayerReplication.Instance is not { } local) return;
        PlayerScript? player = LocalBody == null ? null : PlayerScript.player;
        if (player != null) local.ApplyLobbyRules(player);
        TakeEvents(LocalBody);
        if (player == null) return;
        local.UpdateLocalRespawn(player);
        local.UpdateSpectator(player);
    }

    /// <summary>Of one player in a frame, even a slow one. All pellets of a shot come together.</summary>
    const int MostShotsAtOnce = 4;

    /// <summary>What others have done. Whatever comes while this player has no body is over: it must not hit the next one.</summary>
    static void TakeEvents(BodyScript? body)
    {
        TakeMoves(body);
        TakeVehicles(body);
        TakeBlows(body);
        MultiplayerSession.TakeAll<ShotVisualPacket>((sender, packet) =>
        {
            // Only the host has NPCs; others would shoot in silence.
            packet = packet with { IsNpcShot = packet.IsNpcShot && sender == MultiplayerSession.HostPeerId };
            if (body != null) GetOrCreateReplica(sender)?.PlayRemoteShot(packet);
            if (!packet.IsNpcShot) NpcReplication.AlertForRemoteShot(sender, packet.Origin);
        }, MostShotsAtOnce);
        MultiplayerSession.TakeOneOfEach<ProjectileImpactPacket>((sender, packet) =>
        {
            if (body != null && GetOrCreateReplica(sender) is { } replica) Explode(replica, packet);
        });
        Take<PlayerSoundPacket>(static (sender, sound) => GetOrCreateReplica(sender)?.PlayRemotePlayerSound(sound));
        Take<ReloadEffectPacket>(static (sender, effect) => GetOrCreateReplica(sender)?.PlayRemoteReloadEffect(effect));
        Take<VelvetWebPacket>(NetworkAvatarReplication.PlayRemoteVelvetWeb);
        Take<BulletHolesPacket>(static (sender, told) =>
        {
            if (told.NpcId == 0 && RemoteBodyForPeer(sender) is { } shot) BulletHoles.Show(shot, told.Holes);
            else if (told.NpcId != 0 && sender == MultiplayerSession.HostPeerId) NpcReplication.Instance?.Take(told);
        });
        MultiplayerSession.TakeAll<PlayerGrabPacket>((sender, packet) => LocalPlayerReplication.Instance?.ReceivePlayerGrab(body, sender, packet));

        void Take<T>(Action<ushort, T> take) => MultiplayerSession.TakeAll(body == null ? static (_, _) => { } : take);
    }
}
