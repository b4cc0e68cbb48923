using Vornak.Engine.Audio;
using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

// The shots of another player, as they are seen and heard here. They hurt nobody: whoever is hit learns of it from the shooter.
public sealed partial class NetworkAvatarReplication
{
    /// <summary>Seconds.</summary>
    const float FlashTime = 0.4f, LaunchTime = 5, BlastTime = 60;

    /// <summary>Whatever a packet says, a shot has no more pellets than this.</summary>
    const int MostPellets = 12;

    /// <summary>How far a tracer goes that meets nothing.</summary>
    const float TracerLength = 100;

    static readonly int shootable = Layers.Mask(Layers.Entity, Layers.EntityStand, Layers.Ground, Layers.Default, Layers.Water);
    static readonly List<RayHit> onWay = [];

    /// <summary>A rocket or grenade that flies here, until its player tells where it has exploded.</summary>
    internal sealed record RemoteProjectileVisual(SceneObject? Visual, Template? ImpactEffect, AudioClip? ExplosionSound, double ExpiresAt);

    /// <summary>Oldest first, as they explode.</summary>
    readonly Queue<RemoteProjectileVisual> remoteProjectiles = new();

    public void PlayRemoteShot(ShotVisualPacket packet)
    {
        if (packet.Direction.LengthSquared() < 0.01f || packet.Up.LengthSquared() < 0.01f) return;
        if ((WeaponPresetProvider.FindWeaponPreset(packet.WeaponSprite) ?? remoteBody?.weapon.stats) is not { } weapon) return;
        Vector2 direction = Maths.Normal(packet.Direction), up = Maths.Normal(packet.Up);
        Sound.Play(weapon.fireSound, packet.Origin, pitchShift: false);
        weapon.muzzleFlash?.Show(packet.Origin, 0, FlashTime);
        if (weapon.shootType == WeaponPreset.Projectile)
        {
            Launch(weapon, packet.Origin, Stray(0), !packet.IsNpcShot);
            return;
        }
        for (int i = 0; i < Math.Clamp(weapon.bulletAmount, 1, MostPellets); i++) ShowBullet(weapon, packet.Origin, Stray(i), !packet.IsNpcShot);

        Vector2 Stray(int pellet) => pellet < packet.ExactDirections.Length && packet.ExactDirections[pellet].LengthSquared() > 0.01f
            ? Maths.Normal(packet.ExactDirections[pellet])
            : Maths.Normal(direction + up * (weapon.bulletSpread * NetworkAvatarUtilities.SpreadValue(packet.SpreadSeed, pellet)));
    }

    /// <summary>Passes through bodies as a bullet does, stains the wall behind them, and ends with a hole.</summary>
    void ShowBullet(WeaponPreset weapon, Vector2 origin, Vector2 direction, bool isOwn)
    {
        int budget = weapon.penetration;
        Vector2 end = origin + direction * TracerLength;
        PhysicsWorld.RaycastAll(origin, direction, weapon.range, shootable, onWay);
        foreach (RayHit hit in onWay)
        {
            if (WeaponScript.GoesThroughWater(hit) || !Stops(hit.Collider, isOwn)) continue;
            if (hit.Object.Get<BodyScript>() is { } body) body.GetClosestLimb(hit.Point).DoWallDrop(direction);
            else if (hit.Object.Get<LimbScript>() is { } limb) limb.DoWallDrop(direction);
            else
            {
                if (hit.Object.Tag != "Lamp") WeaponScript.ShowHit(weapon, hit);
                if (isOwn && MultiplayerSession.IsHosting) Light(hit);
            }
            budget -= WeaponScript.PassingCost(hit);
            if (budget >= 0) continue;
            end = hit.Point;
            break;
        }
        WeaponScript.DrawTracer(weapon, origin, end);
    }

    /// <summary>The shooter's own fire burns in his world alone, the host's in everybody's. One is enough, however many shots somebody claims.</summary>
    static void Light(in RayHit hit)
    {
        if (hit.Object.Get<Flammable>() != null && hit.Object.GetInChildren<FireScript>() == null) FireScript.Light(hit.Object, hit.Point);
    }

    /// <summary>A player's shot never meets himself, and goes past those whom he may not hurt.</summary>
    bool Stops(Collider collider, bool isOwn) =>
        !collider.IsTrigger && !(isOwn && NetworkAvatarManager.PlayerWith(collider) is { } id && !NetworkAvatarManager.MayHurt(remotePeerId, id));

    void Launch(WeaponPreset weapon, Vector2 origin, Vector2 direction, bool isOwn)
    {
        if (weapon.tracerLine?.Create(origin) is not { } visual) return;
        visual.Name = "MP Projectile Visual";
        visual.Transform.Right = direction;
        RocketProjectile? rocket = visual.GetInChildren<RocketProjectile>(includeInactive: true);
        GrenadeScript? grenade = visual.GetInChildren<GrenadeScript>(includeInactive: true);
        float weight = visual.GetInChildren<RigidBody>(includeInactive: true)?.GravityScale ?? 1;
        SwitchOff(visual);
        remoteProjectiles.Enqueue(new(visual, grenade?.objOnDestroy ?? rocket?.objOnDestroy, grenade?.explosionSound ?? rocket?.sound, Time.UnscaledNow + LaunchTime));
        if (grenade != null) StartRoutine(MoveRemoteGrenade(visual, direction * grenade.startSpeed, weight, isOwn));
        else if (rocket != null) StartRoutine(MoveRemoteProjectile(visual, rocket.moveSpeed, rocket.moveSpeedSpeedUp, isOwn));
    }

    /// <summary>It only looks like what it is.</summary>
    static void SwitchOff(SceneObject visual)
    {
        Puppet.SwitchOffLogic(visual);
        foreach (Component part in visual.GetAllInChildren<Component>(includeInactive: true))
            if (part is Collider or AudioSource) part.Active = false;
            else if (part is RigidBody body) body.Simulated = false;
    }

    public void PlayRemoteProjectileImpact(ProjectileImpactPacket packet)
    {
        if ((RemoveOldestProjectile() ?? Known(packet.WeaponSpriteId)) is not { } projectile) return;
        projectile.ImpactEffect?.Create(packet.Position).Remove(BlastTime);
        Sound.Play(projectile.ExplosionSound, packet.Position);
    }

    /// <summary>Impacts come in the order of the shots.</summary>
    internal RemoteProjectileVisual? RemoveOldestProjectile()
    {
        while (remoteProjectiles.TryDequeue(out RemoteProjectileVisual? oldest))
        {
            if (oldest.Visual != null) LetFade(oldest.Visual);
            if (oldest.ExpiresAt >= Time.UnscaledNow) return oldest;
        }
        return null;
    }

    /// <summary>What bursts when nobody has seen the projectile fly.</summary>
    static RemoteProjectileVisual? Known(string weaponSprite)
    {
        Template? projectile = WeaponPresetProvider.FindWeaponPreset(weaponSprite)?.tracerLine;
        if (projectile?.GetInChildren<GrenadeScript>() is { } grenade) return new(null, grenade.objOnDestroy, grenade.explosionSound, 0);
        return projectile?.GetInChildren<RocketProjectile>() is { } rocket ? new(null, rocket.objOnDestroy, rocket.sound, 0) : null;
    }
}
