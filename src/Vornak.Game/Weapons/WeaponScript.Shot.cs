namespace Vornak.Weapons;

// One shot: a cartridge, noise, light and a kick, then each of its rays or projectiles.
public sealed partial class WeaponScript
{
    const float HearingDistance = 40;

    /// <summary>Seconds that those who hear a shot look towards it.</summary>
    const float LookTime = 5;

    /// <summary>How much a weapon without recoil shakes the picture, what each degree of it adds, and the most: more is for explosions.</summary>
    const float LeastShake = 0.12f, RecoilShake = 0.02f, MostShake = 0.27f;

    const float FlashTime = 0.4f;

    /// <summary>From a wall to what is launched right before it.</summary>
    const float WallGap = 0.05f;

    static readonly List<Collider> nearby = [];

    /// <summary>The way the barrel points, also in the hands of a body that faces left.</summary>
    Vector2 Forward => Transform.Right * body.Facing;

    Vector2 Muzzle => Transform.PointToWorld(stats.barrelPosition);

    public void Shoot()
    {
        WeaponCall call = new() { Weapon = this };
        WeaponHooks.Shoot.Run(ref call, static (ref c) => c.Weapon.Fire());
    }

    void Fire()
    {
        if (dismembered || !CanShoot() || ammo < 1 || body.unarmed) return;
        animFollowMult = 1;
        CancelReload();
        cooldown = stats.fireDelay;
        Shoulder();
        MakeNoise();
        SpendCartridge();
        body.currentRecoil += stats.recoil * (body.isCrouching ? 0.7f : 1);
        Flash();
        PushShooter();
        if (body.isPlayer) BeNoticed();
        if (!SendPellets()) return;
        if (stats.knockDownShot && body.controlState == RagdollState.FullControl) body.KnockDown(1);
    }

    /// <summary>Whatever the hands were doing, the gun is on its line now: the shot leaves the barrel that is seen.</summary>
    void Shoulder()
    {
        PlayOnArms(stats.FireAnim, fromStart: true);
        body.ArmsAnimator.Evaluate();
        body.MoveGun();
    }

    void MakeNoise()
    {
        bool isOwn = body.isPlayer;
        BodyHooks.ActionSound.Call(stats.fireSound, Transform.Position, isOwn, false, null, isOwn ? 0.7f : 1, 1);
        if (ammo == 1) BodyHooks.ActionSound.Call(stats.emptySound, Transform.Position, false, false, null, 1, 1);
    }

    void SpendCartridge()
    {
        body.weaponAmmos[body.currentWeapon] = --ammo;
        if (ammo == 0 && stats.emptySprite != null) Picture.Sprite = stats.emptySprite;
    }

    /// <summary>Fire and light go along with a barrel that moves, smoke stays behind.</summary>
    void Flash()
    {
        stats.muzzleFlash?.Show(Muzzle, 0, FlashTime).Transform.SetParent(Transform);
    }

    void PushShooter()
    {
        Vector2 back = -stats.knockback * stats.selfKnockbackMult * stats.bulletAmount * Forward;
        if (body.controlState == RagdollState.FullControl) body.rb.AddForce(80 * back);
        else body.Arms.Parent!.Owner.Get<RigidBody>()?.AddForce(60 * back);
    }

    /// <summary>The player's shots are heard by enemies, felt in the picture and counted.</summary>
    void BeNoticed()
    {
        AlertEnemies();
        if (CameraFollow.cam is { } camera) Shake(camera, stats.recoil);
        Settings.SetInt("shotsFired", Settings.GetInt("shotsFired") + 1);
    }

    static void Shake(CameraFollow camera, float recoil)
    {
        camera.AddOffset(0.04f * Chance.Range(-recoil, recoil), 0.04f * Chance.Range(-recoil, recoil));
        camera.AddRot(0.03f * Chance.Range(-recoil, recoil));
        camera.screenShakeAmount = Math.Max(camera.screenShakeAmount, Math.Min(LeastShake + RecoilShake * recoil, MostShake));
    }

    void AlertEnemies()
    {
        Vector2 here = Transform.Position;
        PhysicsWorld.OverlapCircle(body.Transform.Position, HearingDistance, Layers.Mask(Layers.Default), nearby);
        foreach (Collider collider in nearby)
        {
            if (collider.Get<BodyScript>() is not { isPlayer: false } listener || listener.team == body.team) continue;
            if (listener.Brain is not { } brain) continue;
            brain.alerted = true;
            if (brain.targetBody == body) brain.lastSeen = body.Transform.Position;
            if (Vector2.Distance(listener.Transform.Position, here) < GameManager.main.maxAlertDist) brain.targetX = here.X;
            brain.CustomLook(here, LookTime);
        }
    }

    /// <summary>False if one of them met a friend, which ends the shot.</summary>
    bool SendPellets()
    {
        for (int i = 0; i < stats.bulletAmount; i++)
        {
            Vector2 direction = Maths.Normal(Forward + Transform.Up * (stats.bulletSpread * WeaponHooks.Stray.Call(this, i)));
            if (stats.shootType == WeaponPreset.Projectile) Launch(direction);
            else if (stats.shootType == WeaponPreset.HitScan && !TraceRay(direction)) return false;
        }
        return true;
    }

    void Launch(Vector2 direction)
    {
        if (stats.tracerLine?.Create(LaunchPlace()) is not { } projectile) return;
        projectile.Transform.Right = direction;
        projectile.Send("SetBody", body);
    }

    /// <summary>Before a wall that the barrel reaches into: nothing flies out of its other side.</summary>
    Vector2 LaunchPlace()
    {
        Vector2 start = Origin, way = Muzzle - start;
        bool isBlocked = PhysicsWorld.Raycast(start, way, way.Length(), Layers.Mask(Layers.Ground), out RayHit wall) && wall.Distance > 0;
        return isBlocked ? start + Math.Max(0, wall.Distance - WallGap) * Maths.Normal(way) : Muzzle;
    }
}
