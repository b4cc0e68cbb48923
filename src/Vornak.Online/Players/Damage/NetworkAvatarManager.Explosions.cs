/*
 * Ties a launched rocket or grenade to its launcher and settles whose explosion it is in a lobby.
 * NoteLauncher marks the projectile; when it bursts, BeginExplosion reads the mark, opens the shot
 * state and sends a ProjectileImpactPacket if this device has to tell. Explode handles such a
 * packet: the host replays the blast through ExplodeFor with replayed set, so that the same hooks
 * credit the client, while other devices show the impact and its cracks. Both static fields hold
 * for the call in progress and must be put back after it.
 */
using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>Whose rocket or grenade it is, and of which weapon: he may hold another one, or be dead, when it explodes.</summary>
sealed class LaunchedProjectile : Component
{
    public BodyScript Launcher = null!;
    public bool IsOwn;
    public string WeaponSprite = "";

    /// <summary>Who has come back meanwhile has another body.</summary>
    public BodyScript? Shooter => IsOwn ? NetworkAvatarManager.LocalBody : Launcher;
}

// Explosions of rockets and grenades. Everybody sees where; what they do to others is decided by the host, who makes those of the
// clients once more.
public sealed partial class NetworkAvatarManager
{
    /// <summary>In a lobby, against players.</summary>
    const float ProjectileStrength = 2;

    /// <summary>Seconds that the blast of somebody else's projectile stays.</summary>
    const float BlastTime = 60;

    /// <summary>
    /// Caps the fires of a replayed explosion: a weapon with 100 makes 64, one with 10 keeps its
    /// 10.
    /// </summary>
    const int MostFires = 64;

    /// <summary>
    /// The rocket whose frame runs now; it leads BeginExplosion to the launcher when the explosion
    /// call names no object.
    /// </summary>
    static RocketProjectile? activeRocketProjectile;

    /// <summary>The client whose explosion the host makes now, and its cracks.</summary>
    static (BodyScript Shooter, CrackLook Cracks)? replayed;

    static void AttachExplosions()
    {
        ExplosionHooks.RocketOwner.Attach(HookPlace.Players, end: static (ref call, _, ref _) => NoteLauncher(call.Rocket.Owner, call.Shooter));
        ExplosionHooks.GrenadeOwner.Attach(HookPlace.Players, end: static (ref call, _, ref _) =>
        {
            NoteLauncher(call.Grenade.Owner, call.Thrower);
            if (call.Thrower != LocalBody) return;
            // His own grenade passes through players whom he may not hurt. This is settled at
            // launch, for the colliders they have then.
            foreach (NetworkAvatarReplication friend in replicas.Values.Where(static r => !MayHurt(MultiplayerSession.LocalPeerId, r.remotePeerId)))
                foreach (Collider part in friend.remoteColliders) PhysicsWorld.IgnorePair(call.Grenade.Get<Collider>()!, part);
        });
        ExplosionHooks.MayHit.Wrap(may => (shooter, collider) => may(shooter, collider) && MayReach(shooter, collider));
        ExplosionHooks.RocketFrame.Attach(HookPlace.Players,
            start: static (ref call, _, ref handed) =>
            {
                (handed, activeRocketProjectile) = (activeRocketProjectile, call.Rocket);
                return true;
            },
            finalizer: static (ref _, error, ref handed) =>
            {
                // Puts back the earlier value, not null, so that a nested frame does not lose the
                // outer rocket, even after an error.
                activeRocketProjectile = (RocketProjectile?)handed;
                return error;
            });
        ExplosionHooks.Explosion.Attach(HookPlace.Players,
            start: static (ref call, _, ref handed) =>
            {
                if (MultiplayerSession.IsInLobby) handed = BeginExplosion(ref call);
                return true;
            },
            finalizer: static (ref _, error, ref handed) =>
            {
                // Outside a lobby nothing was handed over, so there is no shot state to end.
                if (handed is ShotState state) End(state);
                return error;
            });
        ExplosionHooks.FilterBlast.Wrap(filter => reached =>
        {
            filter(reached);
            // A friend's explosion does nothing to the host, whose device makes it.
            if (replayed is { } client && LocalBody is { } own && !MayHurt(PeerIdOfBody(client.Shooter), MultiplayerSession.LocalPeerId))
                reached.RemoveAll(c => c.Transform.Root == own.Transform.Root);
        });
        ExplosionHooks.CrackMade.Wrap(made => (crack, seconds) =>
        {
            made(crack, seconds);
            if (MultiplayerSession.IsInLobby) crack.Remove(seconds);
        });
    }

    static void NoteLauncher(SceneObject projectile, BodyScript? launcher)
    {
        if (!MultiplayerSession.IsInLobby || launcher == null) return;
        LaunchedProjectile launched = projectile.Add<LaunchedProjectile>();
        (launched.Launcher, launched.IsOwn) = (launcher, launcher == LocalBody);
        launched.WeaponSprite = NetworkAvatarUtilities.SpriteId(launcher.weapon.stats.sprite);
    }

    static ShotState BeginExplosion(ref ExplosionCall call)
    {
        // ExplodeFor has doubled the damage already. Leaving here keeps 50 from becoming 200
        // instead of 100, and sends no second packet.
        if (replayed is { } client)
        {
            call.Cracks = client.Cracks;
            return Begin(client.Shooter, isExplosion: true);
        }
        LaunchedProjectile? launched = (call.Object ?? activeRocketProjectile?.Owner)?.Get<LaunchedProjectile>();
        // Without a mark the blast is nobody's: its damage stays as it is and no packet is sent.
        if (launched == null) return Begin(null, isExplosion: true);
        call.Damage *= ProjectileStrength;
        // Drawn once, then both used here and sent, so that the cracks look alike elsewhere.
        CrackLook cracks = CrackLook.ByChance();
        call.Cracks = cracks;
        // The host's explosion burns.
        if (launched.IsOwn && !MultiplayerSession.IsHosting) call.FireAmount = 0;
        // The launcher's device tells of a player's projectile, the host of an NPC's; a copy of
        // somebody else's stays silent.
        if (launched.IsOwn || MultiplayerSession.IsHosting && !launched.Launcher.isPlayer)
            MultiplayerSession.Send(new ProjectileImpactPacket(call.Position, launched.WeaponSprite, TraceOf(call.Position, cracks)), 0);
        return Begin(launched.Shooter, isExplosion: true);
    }

    static ExplosionTrace TraceOf(Vector2 place, in CrackLook look)
    {
        // With no floor below, the position sent is a mere default, and HasFloorCrack makes
        // Explode pass it over.
        Vector2? floor = ExplosionHandler.FloorBelow(place);
        return new(Game.GameManager.HasWallAt(place), look.WallAngle, look.WallFlipX, look.WallFlipY, floor != null, floor ?? default, look.FloorFlipX);
    }

    static CrackLook LookOf(in ExplosionTrace trace) =>
        new(trace.BackgroundCrackRotation, trace.BackgroundCrackFlipX, trace.BackgroundCrackFlipY, trace.FloorCrackFlipX);

    static void Explode(NetworkAvatarReplication replica, in ProjectileImpactPacket packet)
    {
        // When the host cannot replay the blast, it shows the impact like the others. After a
        // replay it stops here, since that explosion was given the cracks already.
        if (MultiplayerSession.IsHosting && ExplodeFor(replica, packet)) return;
        replica.PlayRemoteProjectileImpact(packet);
        if (packet.Trace.HasBackgroundCrack) ExplosionHandler.CrackWall(packet.Position, LookOf(packet.Trace));
        if (packet.Trace.HasFloorCrack) ExplosionHandler.CrackFloor(packet.Trace.FloorCrackPosition, LookOf(packet.Trace));
    }

    /// <summary>On the host. False when it does not know what exploded, or whose.</summary>
    static bool ExplodeFor(NetworkAvatarReplication replica, in ProjectileImpactPacket packet)
    {
        if (replica.remoteBody is not { } shooter || shooter == null) return false;
        // Range, force and damage come from the host's own preset, found by the sprite id; the
        // packet gives the place and the look of the cracks.
        Template? projectile = WeaponPresetProvider.FindWeaponPreset(packet.WeaponSpriteId)?.tracerLine;
        RocketProjectile? rocket = projectile?.GetInChildren<RocketProjectile>();
        GrenadeScript? grenade = projectile?.GetInChildren<GrenadeScript>();
        if (rocket == null && grenade == null) return false;
        (float range, float force, float damage, int fires, Engine.Audio.AudioClip? sound, Template? blast) = rocket != null
            ? (rocket.range, rocket.force, rocket.damage, rocket.fireAmount, rocket.sound, rocket.objOnDestroy)
            : (grenade!.range, grenade.force, grenade.damage, grenade.fireAmount, grenade.explosionSound, grenade.objOnDestroy);
        replica.RemoveOldestProjectile();
        // BeginExplosion and the blast filter read this while CreateExplosion runs. It is cleared
        // even on an error, or the next explosion would be credited to this client.
        replayed = (shooter, LookOf(packet.Trace));
        try { ExplosionHandler.CreateExplosion(null, packet.Position, range, force, ProjectileStrength * damage, Math.Min(fires, MostFires), sound); }
        finally { replayed = null; }
        blast?.Create(packet.Position).Remove(BlastTime);
        return true;
    }
}
