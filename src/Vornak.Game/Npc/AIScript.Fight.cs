namespace Vornak.Npc;

// Against a target it aims unsteadily, fires by chance and kicks whoever comes near. How it moves stands beside this file.
public sealed partial class AIScript
{
    /// <summary>How fast the time before the first shot runs.</summary>
    const float Resolve = 2.2f;

    /// <summary>Seconds without sight of the target in which it still aims there.</summary>
    const float AimingTime = 2;

    /// <summary>
    /// How many times its usual deviation the first shots miss by, after how many seconds of sight none do, and in how many
    /// behind cover or on the ground that is lost again.
    /// </summary>
    const float FirstMiss = 2.5f, SettlingTime = 2, UnsettlingTime = 0.7f;

    /// <summary>Degrees that a robot without its head aims wrong.</summary>
    const float BlindDeviation = 45;

    /// <summary>Degrees of recoil after which it rests, and for how many seconds.</summary>
    const float MostRecoil = 10, RecoilPause = 0.67f;

    /// <summary>How far whoever is in the middle of the picture sees.</summary>
    const float ViewAside = 12, ViewUp = 8;

    /// <summary>Nearer than this no rocket is fired, and no bullet into a wall.</summary>
    const float BlastDistance = 6, WallDistance = 2;

    const float KickDistance = 3, KickPause = 0.6f;

    /// <summary>Seconds for which somebody who stands again, or was only just seen, is not kicked and less shot at.</summary>
    const float Mercy = 1;

    /// <summary>0 for somebody who has just seen the target, to 1.</summary>
    float steadiness;

    float mercyTime;

    /// <summary>Its last shot would have hit somebody of its own.</summary>
    bool isFriendInWay;

    void Fight(BodyScript target)
    {
        Vector2 place = target.Transform.Position;
        Hunt(place);
        if (body is { isRobot: true, deHeaded: true }) aimDeviation = BlindDeviation;
        body.targetLookPos = target.limbs[BodyScript.Head].Transform.Position;
        body.isWalking = false;
        timeSinceFirstSaw += Time.Delta;
        Aim(place);
        Face(lastSeen.X);
        JumpAbout();
        Move(target);
        FireAtWill();
        KickIfNear(target);
        body.upVector = body.oxygen > 10 && body.Transform.Position.Y > place.Y ? -1 : 1;
    }

    /// <summary>Out of sight, it does not give up before it has reached the place where the target was, if there is a way.</summary>
    void Hunt(Vector2 place)
    {
        if (seesPlayer) lastSeen = place;
        else if (timeSinceLastSeen > Memory - 1 && MathF.Abs(lastSeen.X - X) > 1 && pauseTime <= 0) timeSinceLastSeen = Memory - 1;
    }

    void Aim(Vector2 place)
    {
        if (firstShotTime < 0 && timeSinceLastSeen < AimingTime)
            body.armRotation = body.ArmAngleTo(place) + aimDeviation * (MathF.Sin(5 * (float)Time.Now) + FirstMiss * (1 - steadiness) * SaferSide);
        else LowerWeapon();
        firstShotTime -= Resolve * Time.Delta;
        bool canSettle = lineOfSight && body.controlState == RagdollState.FullControl;
        steadiness = Maths.Clamp01(steadiness + (canSettle ? Time.Delta / SettlingTime : -Time.Delta / UnsettlingTime));
    }

    /// <summary>Bullets walk up to the target along the ground; what bursts there would rather fly over it.</summary>
    int SaferSide => weapon.stats.shootType == WeaponPreset.Projectile ? body.Facing : -body.Facing;

    /// <summary>Whoever it fights has so many seconds before it aims again.</summary>
    public void HoldFire(float seconds) => firstShotTime = Math.Max(firstShotTime, 0) + seconds * Resolve;

    void FireAtWill()
    {
        currentShootTime -= Time.Delta;
        if (waitBeforeShoot >= 0 || currentShootTime > 0 || body.inVehicle || !seesPlayer || firstShotTime >= 0) return;
        currentShootTime = weapon.stats.desiredFireDelay;
        if (!Chance.Happens(mercyTime > 0 ? shootChance / 2 : shootChance) || !IsWorthAShot()) return;
        body.Shoot();
        if (weapon.ammo < 1) weapon.ReloadWeapon();
        if (MathF.Abs(body.currentRecoil) > MostRecoil && waitBeforeShoot < -1.2f) waitBeforeShoot = RecoilPause;
    }

    /// <summary>The target sees whatever comes from here, or from so many times as far aside.</summary>
    internal bool IsInView(float farther = 1)
    {
        Vector2 way = lastSeen - body.Transform.Position;
        return MathF.Abs(way.X) <= ViewAside * farther && MathF.Abs(way.Y) <= ViewUp;
    }

    /// <summary>No shot comes from outside the target's view or goes into a friend, the wall before one's nose or one's own blast.</summary>
    bool IsWorthAShot()
    {
        isFriendInWay = false;
        if (!IsInView(Math.Max(1, weapon.stats.aiDistanceMult))) return false;
        if (weapon.Ahead(ViewAside) is not { } hit) return true;
        BodyScript? met = hit.Object.Get<BodyScript>() ?? hit.Object.Get<LimbScript>()?.body;
        isFriendInWay = met != null && !NpcHooks.TeamsDiffer.Call(met, body);
        if (isFriendInWay) return false;
        if (weapon.stats.shootType == WeaponPreset.Projectile) return hit.Distance > BlastDistance;
        return hit.Body != null || hit.Distance > WallDistance;
    }

    /// <summary>Whoever has just fallen may get up first, or would never stand again.</summary>
    void KickIfNear(BodyScript target)
    {
        bool isGettingUp = target.controlState != RagdollState.FullControl && target.stamina > 0;
        mercyTime = isGettingUp || timeSinceFirstSaw < 0.1f ? Mercy : mercyTime - Time.Delta;
        if (mercyTime > 0 || body.kickCooldown > 0 || Vector2.Distance(target.Transform.Position, body.Transform.Position) > KickDistance) return;
        if (body.grounded || Chance.Happens(0.15f)) body.Kick();
        body.kickCooldown = KickPause;
    }
}
