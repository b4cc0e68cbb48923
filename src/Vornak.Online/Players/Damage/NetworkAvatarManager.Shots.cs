using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

// Every device hurts only its own player. What hits a puppet here is told to the one whom it shows.
public sealed partial class NetworkAvatarManager
{
    /// <summary>The innermost that is under way.</summary>
    static ShotState? activeShotState;

    static int nextShotSpreadSeed;

    /// <summary>Whose shot, kick or explosion is under way.</summary>
    internal static BodyScript? CurrentShooter => activeShotState?.Shooter;

    /// <summary>A shot or a kick of this player is under way. His explosions are made by the host.</summary>
    internal static bool IsOwnDeed => activeShotState is { IsExplosion: false } && CurrentShooter is { } shooter && shooter == LocalBody;

    static ShotState Begin(BodyScript? shooter, WeaponScript? weapon = null, bool isExplosion = false) =>
        activeShotState = new(activeShotState, shooter, weapon, isExplosion) { SpreadSeed = weapon == null ? 0 : ++nextShotSpreadSeed };

    static void End(ShotState state) => activeShotState = state.Previous;

    /// <summary>Nothing of a player at this device reaches those whom he may not hurt: it goes past them.</summary>
    static bool MayReach(BodyScript? shooter, Collider collider) =>
        shooter is null || shooter != LocalBody || ReplicaHolding(collider) is not { } other || MayHurt(MultiplayerSession.LocalPeerId, other.remotePeerId);

    /// <summary>Whose body it belongs to, if to a player's.</summary>
    internal static ushort? PlayerWith(Collider collider) =>
        LocalBody is { } own && collider.Transform.IsInside(own.Transform.Root) ? MultiplayerSession.LocalPeerId : ReplicaHolding(collider)?.remotePeerId;

    // ---- Shots ----

    static void AttachShots()
    {
        WeaponHooks.Shoot.Attach(HookPlace.Players,
            start: static (ref call, _, ref handed) =>
            {
                if (MultiplayerSession.IsInLobby) handed = Begin(call.Weapon.body, call.Weapon);
                return true;
            },
            finalizer: static (ref _, error, ref handed) =>
            {
                if (handed is not ShotState state) return error;
                try { if (error == null) TellOfShot(state); }
                finally { End(state); }
                return error;
            });
        FireHooks.Created.Attach(HookPlace.Players, end: static (ref _, _, ref _) => activeShotState?.HasLit = true);
        WeaponHooks.Stray.Wrap(stray => (weapon, pellet) =>
        {
            if (activeShotState is not { } state || state.Weapon != weapon) return stray(weapon, pellet);
            (state.Origin, state.Up) = (weapon.Transform.PointToWorld(weapon.stats.barrelPosition), weapon.Transform.Up);
            state.Direction = weapon.Transform.Right * (weapon.body.isRight ? 1 : -1);
            return NetworkAvatarUtilities.SpreadValue(state.SpreadSeed, pellet);
        });
        WeaponHooks.Hits.Wrap(find => (origin, direction, range, mask, into) =>
        {
            find(origin, direction, range, mask, into);
            if (activeShotState != null) into.RemoveAll(static hit => !MayReach(CurrentShooter, hit.Collider));
        });
        WeaponHooks.Push.Wrap(push => (pushed, impulse, point) =>
        {
            if (activeShotState is { } state) (state.HitRigidbody, state.HitImpulse) = (pushed, impulse);
            push(pushed, impulse, point);
        });
    }

    /// <summary>Everybody sees the shots of this player, and those of the host's NPCs. Then the wounded learn of their wounds.</summary>
    static void TellOfShot(ShotState state)
    {
        if (!MultiplayerSession.IsConnected || state.Weapon!.ammo >= state.AmmoBefore) return;
        bool isNpc = MultiplayerSession.IsHost && state.Shooter is { isPlayer: false };
        if (!isNpc && state.Shooter != LocalBody) return;
        ushort[] wounded = [.. state.Wounds.Select(static w => w.Victim).Distinct()];
        ShotVisualPacket shot = new(state.Origin, state.Direction, state.Up, state.Weapon.stats.name, isNpc, wounded, state.SpreadSeed, [], []);
        // Only the host's fires burn for all: he must hear of a shot that lights one.
        MultiplayerSession.TrySendSerialized(shot.Type, state.HasLit ? DeliverySettings.Lossless : shot.Settings, PacketCodec.Encode(shot), 0);
        PacketType type = MultiplayerSession.IsHost ? PacketType.PlayerDamage : PacketType.PvpDamage;
        foreach ((ushort victim, PlayerWound wound) in state.Wounds)
            MultiplayerSession.Send(new PlayerWoundPacket(type, !isNpc, PeerIdOfBody(state.Shooter), wound), victim);
    }

    // ---- Wounds ----

    static void AttachWounds()
    {
        BodyHooks.ClosestLimb.Attach(HookPlace.Players, end: static (ref call, _, ref _) =>
        {
            if (activeShotState is { Weapon: not null } state && IsRemoteAvatarBody(call.Body)) state.BodyColliderHit = call.Limb;
        });
        WeaponHooks.Wound.Attach(HookPlace.Players, end: static (ref call, _, ref _) =>
        {
            if (activeShotState is { } state && state.Weapon == call.Weapon && ReplicaForBody(call.Limb.body) is { } replica)
                state.Wounds.Add((replica.remotePeerId, Describe(state, call)));
        });
    }

    internal static bool IsRozaShot => activeShotState?.Weapon is { isRoza: true };

    /// <summary>In the puppet of an NPC, by the shot that is under way.</summary>
    internal static PlayerWound DescribeWound(in WoundCall call) => Describe(activeShotState!, call);

    static PlayerWound Describe(ShotState state, in WoundCall call)
    {
        LimbScript limb = call.Limb;
        bool hitBody = state.BodyColliderHit == limb;
        RigidBody pushed = hitBody ? limb.body.rb : limb.rb;
        PlayerWound wound = new(
            (short)limb.body.limbs.IndexOf(limb), limb.Transform.PointToLocal(call.Point), call.Direction,
            NetworkAvatarUtilities.SpriteId(call.Weapon.stats.sprite), NetworkAvatarUtilities.SpriteId(FindLatestWound(limb, call.Point)?.Sprite),
            call.Splash != null, state.BaseDamage > StrongHit || limb.isCritical, state.BaseDamage, hitBody, call.Weapon.isRoza,
            state.HitRigidbody == pushed ? state.HitImpulse : Vector2.Zero);
        (state.BaseDamage, state.BodyColliderHit) = (0, null);
        return wound;
    }
}
