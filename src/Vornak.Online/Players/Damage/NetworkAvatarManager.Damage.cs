using Vornak.World;

namespace Vornak.Online;

// A puppet doesn't feel what happens to it here: its player is told, if he has to bear it.
public sealed partial class NetworkAvatarManager
{
    /// <summary>Health that is not worth a packet.</summary>
    const float LeastDamage = 0.001f;

    static void AttachDamage()
    {
        BodyHooks.Damaged.Attach(HookPlace.Players, start: static (ref call, _, ref _) =>
        {
            if (!MultiplayerSession.IsInLobby) return true;
            NoteSource(call.Body);
            if (ReplicaForBody(call.Body) is not { } replica) return true;
            activeShotState?.BaseDamage = LobbyHealthRule.ClampDamage(call.Body, call.Blow.Damage);
            float lost = LobbyHealthRule.ClampDamage(call.Body, call.Blow.Health);
            if (lost > LeastDamage && replica.receivedPlayerState) RouteRemotePlayerDamage(replica, lost, call.Blow.IsCritical);
            return false;
        });
        BodyHooks.Death.Attach(HookPlace.Players, start: static (ref call, _, ref _) => !MultiplayerSession.IsInLobby || MayDie(call.Body), end: static (ref call, ran, ref _) =>
        {
            if (ran && MultiplayerSession.IsInLobby && call.Body == LocalBody && !call.Body.isAlive) EndLife(call.Body);
        });
        TriggerHooks.TeamDies.Wrap(dies => team =>
        {
            dies(team);
            if (MultiplayerSession.IsHosting && IsPlayersTeam(team))
                MultiplayerSession.Send(new PlayerDamagePacket(PlayerDamagePacket.TriggerDeathDamage, false, false, 0, "", ""), 0);
        });
        TriggerHooks.TeamIsStunned.Wrap(isStunned => (team, seconds) =>
        {
            isStunned(team, seconds);
            if (MultiplayerSession.IsHosting && (team.Length == 0 || IsPlayersTeam(team))) MultiplayerSession.Send(new HalfControlPacket(seconds), 0);
        });
        FireHooks.Filter.Wrap(filter => (fire, burning) =>
        {
            filter(fire, burning);
            if (replicas.Count > 0) burning.RemoveAll(static part => ReplicaHolding(part) != null);
            if (fire.Get<LitByPlayer>() is { } lit && lit.PeerId != MultiplayerSession.LocalPeerId && TeamSystem.IsTeammate(lit.PeerId))
                burning.RemoveAll(static part => LocalBody is { } own && part.Transform.Root == own.Transform.Root);
        });
    }

    /// <summary>
    /// Whether one player may hurt and push another. His own device asks, the victim's, and the host's. Nobody is told of what he does to
    /// himself: he has felt it already. Between hunters and props the host decides about each shot.
    /// </summary>
    public static bool MayHurt(ushort player, ushort victim) =>
        player != victim && MultiplayerSession.PvpEnabled && !TeamSystem.Same(player, victim) && !PropHuntSystem.Enabled && !NoPvpZoneRuntime.Protects(victim)
        && !KartPassengers.RideTogether(player, victim) && !PlayerCarrySystem.AreTogether(player, victim);

    static bool IsPlayersTeam(string team) => team.Equals(BodyScript.PlayersTeam, StringComparison.OrdinalIgnoreCase);

    static void NoteSource(BodyScript victim)
    {
        DamageRecord record = DamageRecord.Of(victim);
        if (activeShotState is not { } state) return;
        if (state.IsExplosion) record.HurtBy(PlayerDeathCause.Explosion);
        if (state.Shooter is { } shooter && shooter != victim) record.HurtBy(shooter, WeaponName(state));
    }

    /// <summary>
    /// A client tells what his own player has done; the host also what nobody or his NPCs have done. Explosions of clients are made
    /// once more by the host, and only those count; the shooter has felt his own already.
    /// </summary>
    static void RouteRemotePlayerDamage(NetworkAvatarReplication replica, float amount, bool critical)
    {
        BodyScript? shooter = CurrentShooter;
        if (MultiplayerSession.IsHosting)
        {
            bool isPlayer = shooter is { isPlayer: true };
            if (isPlayer && !MayHurt(PeerIdOfBody(shooter), replica.remotePeerId)) return;
            MultiplayerSession.Send(new PlayerDamagePacket(amount, critical, isPlayer, PeerIdOfBody(shooter), NameOf(shooter), WeaponName(activeShotState)), replica.remotePeerId);
        }
        else if (shooter != null && shooter == LocalBody && activeShotState is { IsExplosion: false })
            MultiplayerSession.Send(new PvpDamagePacket(amount, critical), replica.remotePeerId);
    }

    // ---- Death ----

    static bool MayDie(BodyScript body)
    {
        if (ReplicaForBody(body) is { } replica)
        {
            if (replica.lastRemoteAlive) RouteRemotePlayerDamage(replica, Math.Max(1, replica.lastRemoteHealth + 1), critical: true);
            return false;
        }
        if (!body.isAlive) return true;
        DamageRecord.Of(body).CaptureDeathCause();
        if (body.isPlayer) body.dropWeapon = false;
        return !LocalPlayerReplication.BlockLocalRespawnDeath(body);
    }

    static void EndLife(BodyScript body)
    {
        body.DropAllWeapons();
        DamageRecord record = DamageRecord.Of(body);
        if (!record.BeginDeathAnnouncement()) return;
        ScoreboardSystem.NoteDeath(MultiplayerSession.LocalPeerId);
        ushort killer = record.SourcePeerId;
        if (killer != 0 && killer != MultiplayerSession.LocalPeerId)
        {
            if (MultiplayerSession.IsHosting) MultiplayerSession.TellParts(MultiplayerSession.LocalPeerId, new PlayerKillPacket(killer));
            // A level that the host has left counts no more.
            else if (VornakMultiplayerPlugin.IsWithHost) MultiplayerSession.Send(new PlayerKillPacket(killer), MultiplayerSession.HostPeerId);
        }
        AnnounceDeath(body);
    }

    internal static void AnnounceDeath(BodyScript victim)
    {
        DamageRecord record = DamageRecord.Of(victim);
        string killer = record.SourceName.Length > 0 ? record.SourceName : NameOf(record.Source);
        // Bare hands have a name too, but are nothing that somebody could be shot with.
        string weapon = record.Weapon == GameManager.main.unarmedWep.name ? "" : record.Weapon;
        MultiplayerSession.BroadcastSystemChat(KillMessageService.Create(record.DeathCause, NameOf(victim), killer, weapon), richText: true);
    }

    public static PlayerDeathCause DeathCauseFor(BodyScript body) => body.Get<DamageRecord>()?.DeathCause ?? PlayerDeathCause.Unknown;

    public static void RecordEnvironmentalDeathCause(BodyScript body, PlayerDeathCause cause) => DamageRecord.Of(body).HurtBy(cause);

    // ---- Names ----

    static string WeaponName(ShotState? state) => (state?.Weapon ?? state?.Shooter?.weapon)?.stats?.name ?? "";

    static string NameOf(BodyScript? body) => body == null ? ""
        : !body.isPlayer ? body.characterName.Trim()
        : body == LocalBody ? MultiplayerSession.LocalPlayerName : ReplicaForBody(body)?.remoteName ?? "Player";
}
