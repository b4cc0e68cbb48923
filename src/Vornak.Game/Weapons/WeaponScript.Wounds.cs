namespace Vornak.Weapons;

// What a ray does to bodies: one that stands is hit as a whole, one that lies by its limbs.
public sealed partial class WeaponScript
{
    /// <summary>More damage than this tears.</summary>
    const float TearingDamage = 25;

    /// <summary>Degrees that a shot arm may be thrown off, and where it has been thrown too far already.</summary>
    const float ArmJolt = 140, MostArmJolt = 250;

    /// <summary>From the box that stands for a body to the limbs: arms held in front are hit before the chest.</summary>
    const float SkinDepth = 0.1f;

    /// <summary>On the limb of somebody whom the shot has thrown down, for each unit of the weapon's knockback.</summary>
    internal const float FallPush = 1.65f;

    /// <summary>Charge of slow motion for each damage.</summary>
    const float SlowmoGain = 0.075f;

    void HitBody(BodyScript victim, in RayHit hit, float damage, ref Flight flight)
    {
        LimbScript limb = victim.GetClosestLimb(hit.Point + SkinDepth * Forward);
        limb.DoWallDrop(Forward);
        if (victim.crouchAmount < 0.4f) victim.crouchAmount += 0.15f;
        if (damage > TearingDamage && !victim.isRobot) victim.DropFur();
        float total = Hurt(limb, damage, ref flight);
        DoWound(limb, hit.Point + 0.3f * Forward, Forward, stats.bloodSplash);
        if (limb.limbType == LimbScript.Arm && MathF.Abs(victim.currentRecoil) < MostArmJolt)
            ThrowOffAim(victim, victim.crouchAmount > 0.5f ? 0.5f : 1);
        Maim(limb, damage, total);
        if (victim.controlState != RagdollState.FullControl) WeaponHooks.Push.Call(limb.rb, FallPush * stats.knockback * Forward, hit.Point);
        flight.Share *= 0.33f;
    }

    void HitLimb(LimbScript limb, in RayHit hit, float damage, ref Flight flight)
    {
        BodyScript victim = limb.body;
        float total = damage;
        if (!limb.dismembered)
        {
            if (body.isPlayer) Sound.Play(Resources.Load<AudioClip>("Sounds/Hitmark"), hit.Point, twoDimensional: true);
            total = Hurt(limb, damage, ref flight);
        }
        limb.DoWallDrop(Forward);
        DoWound(limb, hit.Point, Forward, victim.isInWater ? Resources.Load<Template>("Spawnables/BloodSplashWater") : stats.bloodSplash);
        if (limb.limbType == LimbScript.Arm) ThrowOffAim(victim, 1);
        Maim(limb, damage, total);
        flight.Share *= 0.5f;
    }

    /// <summary>Takes health and stamina and lets the body react. Returns the damage with what a critical limb adds.</summary>
    float Hurt(LimbScript limb, float damage, ref Flight flight)
    {
        BodyScript victim = limb.body;
        bool wasAlive = victim.isAlive;
        if (damage > TearingDamage && !victim.isRobot)
            Resources.Load<Template>("Spawnables/BloodSplashGoreBleed")?.Show(limb.Transform.Position, limb.Transform.Angle, 10).Transform.SetParent(limb.Transform);
        float critical = limb.isCritical ? damage * stats.critDamage : 0;
        Blow blow = new(damage, damage * (victim.isPlayer ? 1.38f : 1.5f) + critical) { IsCritical = limb.isCritical, CriticalDamage = critical };
        if (limb.isCritical) BodyHooks.ActionSound.Call(victim.headshotSound, limb.Transform.Position, false, true, null, 1, 1);
        if (wasAlive) CountDamage(victim, blow.Health, limb.isCritical);
        flight.HitLiving |= wasAlive;
        flight.CountsAsShot &= wasAlive;
        victim.Hurt(blow);
        victim.DoGrunt();
        return blow.Health;
    }

    void CountDamage(BodyScript victim, float damage, bool isHeadShot)
    {
        if (body.isPlayer && PlayerScript.player is { inSlowmo: false } player) player.slowmoBar += SlowmoGain * damage;
        if (MissionManager.main is not { } mission) return;
        if (victim.IsMine) mission.damageReceived += damage;
        else if (body.IsMine)
        {
            mission.damageDealt += damage;
            if (isHeadShot) mission.headShots++;
        }
    }

    internal static void ThrowOffAim(BodyScript victim, float share)
    {
        if (victim.IsMine && PlayerScript.player is { } player)
        {
            victim.currentRecoil += share * player.aimPunchAmount;
            player.aimPunchAmount = -player.aimPunchAmount;
        }
        else victim.currentRecoil += share * Chance.Range(-ArmJolt, ArmJolt);
    }

    /// <summary>What the hit means for the limb, and for whoever sees it.</summary>
    void Maim(LimbScript limb, float damage, float total)
    {
        BodyScript victim = limb.body;
        victim.ShowDamage(limb.Transform.Position, total);
        if (limb.passer?.relevantDismember is { } cut && cut != null) cut.currentDamage += damage;
        if (limb.limbType == LimbScript.Leg) victim.temporarySlowdown += 0.065f * damage;
        if (isRoza) victim.temporarySlowdown = Math.Max(victim.temporarySlowdown, 0.5f);
        if (victim.IsMine && CameraFollow.cam is { } camera) JoltView(camera, total, damage > 20 || limb.isCritical);
    }

    static void JoltView(CameraFollow camera, float damage, bool cracks)
    {
        camera.AddOffset(0.3f * Chance.Range(-damage, damage), 0.3f * Chance.Range(-damage, damage));
        camera.AddRot(0.2f * Chance.Range(-damage, damage));
        if (cracks) camera.CreateScreenCrack();
    }

    /// <summary>A hole in a limb, between the point that was hit and the limb's middle, and the blood that comes out of it.</summary>
    public void DoWound(LimbScript limb, Vector2 hitpoint, Vector2 dir, Template? splash)
    {
        WoundCall call = new() { Weapon = this, Limb = limb, Point = hitpoint, Direction = dir, Splash = splash };
        WeaponHooks.Wound.Run(ref call, static (ref c) => c.Weapon.Wound(c.Limb, c.Point, c.Direction, c.Splash));
    }

    void Wound(LimbScript limb, Vector2 point, Vector2 direction, Template? splash)
    {
        Vector2 place = Maths.Lerp(point, limb.Transform.Position, Chance.Range(limb.isCritical ? 0.1f : 0.4f, 0.9f));
        SpriteRenderer hole = LeaveHole(limb);
        hole.Sprite = Chance.Of(stats.woundSprites);
        hole.Transform.SetPose(place, Chance.Range(0f, 360));
        if (!limb.body.isRobot) splash?.Show(place, Angles.Of(direction), 20);
    }

    /// <summary>Without a picture, in the limb's middle.</summary>
    internal static SpriteRenderer LeaveHole(LimbScript limb)
    {
        SpriteRenderer hole = Marks.Wound(limb.Transform), skin = limb.Get<SpriteRenderer>()!;
        (hole.SortingLayer, hole.Order) = (skin.SortingLayer, skin.Order + 1);
        hole.Color = limb.body.bloodColor with { A = 0.9f };
        return hole;
    }
}
