namespace Vornak.Body;

// Damage, falls and death.
public sealed partial class BodyScript
{
    /// <summary>Impacts slower than this make no sound.</summary>
    const float AudibleImpact = 6;

    /// <summary>Falls that hurt more than this throw the body down.</summary>
    const float DamageToFall = 10;

    /// <summary>Landings faster than this are seen: dust flies, and the player's view sinks by so much for each unit of speed.</summary>
    const float HeavyLanding = 9, ViewSinks = 0.03f;

    /// <summary>Whatever hurts a body does it here, where other layers see what it is before anything is lost.</summary>
    public void Hurt(in Blow blow)
    {
        DamagedCall call = new() { Body = this, Blow = blow };
        BodyHooks.Damaged.Run(ref call, static (ref c) => c.Body.Suffer(c.Blow));
    }

    /// <summary>The body has lost health by itself, and falls or dies of it.</summary>
    public void Damaged(bool isCrit) => Hurt(new(0) { IsCritical = isCrit });

    void Suffer(in Blow blow)
    {
        health -= blow.Health;
        stamina -= blow.Stamina;
        if (blow.Shock is { } seconds) KnockDown(shockTime + seconds);
        timeSinceLastDamaged = 0;
        if (IsDying() && IsConsc()) KnockDown(1);
        if (health <= 0) Death();
    }

    public void Death()
    {
        BodyCall call = new() { Body = this };
        BodyHooks.Death.Run(ref call, static (ref c) => c.Body.Die());
    }

    void Die()
    {
        if (!isAlive) return;
        WakeUp();
        EnterNoControl();
        isAlive = false;
        // Some die in full health, such as by their own wish.
        (health, stamina) = (Math.Min(health, 0), Math.Min(stamina, 0));
        foreach (SceneObject hidden in destroyOnDeath) hidden.Active = false;
        if (dropWeapon && isPlayer && GameManager.main.hardMode) DropAllWeapons();
        else if (dropWeapon) DropWeapon();
        DoScream();
        OnDeath.Raise();
        weapon.CancelReload();
        if (!isPlayer) CountAsKill();
        if (!isRobot) mainTorso.Owner.Add<BloodPoolCreator>();
        bubbles.Stop();
    }

    void CountAsKill()
    {
        if (ScreenFXManager.main is { } effects) effects.OnKill(GameManager.main.IsOnscreen(Transform.Position.X, Transform.Position.Y));
        if (!wasAlly && MissionManager.main is { } mission)
        {
            mission.EnemyKilled();
            Settings.SetInt("kills", Settings.GetInt("kills") + 1);
        }
        if (Time.SinceSceneLoaded > 1 && NewMusicManager.main is { } music) music.intensity += 0.12f;
    }

    // ---- Falls ----

    /// <summary>An impact counts at most as fast as the body itself was moving.</summary>
    public float FallDamageVelocity(float vel) => Math.Min(vel, lastMoveDir.Length());

    /// <summary>The body, or one of its limbs, hit something at that speed.</summary>
    public void DoFallDamage(float force, LimbScript? limb)
    {
        FallDamageCall call = new() { Body = this, Force = force, Limb = limb };
        BodyHooks.FallDamage.Run(ref call, static (ref c) => c.Body.TakeFall(c.Force, c.Limb));
    }

    void TakeFall(float speed, LimbScript? limb)
    {
        if (fallDamageCooldown >= 0) return;
        if (speed <= minFallSpeedDamage)
        {
            if (speed > AudibleImpact) PlayHere("Sounds/SmallHit");
            return;
        }
        fallDamageCooldown = 0.3f;
        float damage = (speed - minFallSpeedDamage) * fallDamagePerUnit * 1.5f;
        temporarySlowdown += damage * (GameManager.main.hardMode ? 0.26f : 0.1f);
        Hurt(new(damage, damage));
        DoGrunt();
        if (damage > 15 && controlState != RagdollState.FullControl && limb != null) Burst(limb, damage);
        if (damage > DamageToFall && !isCrouching && IsConsc()) KnockDown(1 + 0.05f * damage);
        PlayHere(damage < 12 ? "Sounds/MinorFall" : damage < 40 ? "Sounds/MediumFall" : "Sounds/MajorFall");
        ShowDamage(Transform.Position, damage);
        if (isPlayer && CameraFollow.cam is { } camera)
        {
            camera.AddOffset(0.2f * lastMoveDir.X, 0.2f * lastMoveDir.Y);
            camera.AddRot(damage * Chance.Range(-0.45f, 0.45f));
        }
    }

    /// <summary>As a number at that place.</summary>
    internal void ShowDamage(Vector2 place, float damage) => GameManager.main.DamageNumber(place.X, place.Y, damage, this);

    /// <summary>A limb that hits the ground so hard bleeds, and may come off.</summary>
    void Burst(LimbScript limb, float damage)
    {
        DropFur();
        string splash = isRobot ? "Spawnables/SparkBig" : "Spawnables/BloodSplashBleed";
        SpawnOn(limb, splash, 60);
        if (damage > 40)
        {
            SpawnOn(limb, splash, 60);
            Sound.Play(Resources.Load<AudioClip>("Sounds/crateCrush"), limb.Transform.Position);
        }
        if (limb.passer?.relevantDismember is { } place && place != null && MissionManager.main is not { finished: true }) place.currentDamage += 0.46f * damage;
    }

    static void SpawnOn(LimbScript limb, string template, float seconds) =>
        Resources.Load<Template>(template)?.Create(limb.Transform).Remove(seconds);

    public void DropFur()
    {
        if (!furDarkenInWater) return;
        if (Spawn("Spawnables/FurTuft", Transform.Position, 15)?.Get<ParticleSystem>() is { } tuft) tuft.Color = furColor;
    }

    // ---- Impacts of the standing body ----

    protected override void ContactBegan(in Contact contact)
    {
        BodyContactCall call = new() { Body = this, Contact = contact };
        BodyHooks.ContactBegan.Run(ref call, static (ref c) => c.Body.TakeImpact(c.Contact));
    }

    void TakeImpact(in Contact contact)
    {
        Vector2 velocity = contact.Velocity;
        if (!inVehicle && fallDamageCooldown < 0 && contact.Other.Get<LimbScript>() == null)
        {
            if (isCrouching)
            {
                if (velocity.Y > 13) Roll();
            }
            else if (velocity.Y > 11)
            {
                forcedCrouchTime += velocity.Y / 68;
                crouchAmount += velocity.Y / 50;
            }
            DoFallDamage(velocity.Y, null);
            if (velocity.Y > HeavyLanding) ShowLanding(contact.Point, velocity.Y);
            if (contact.Other.Get<BodyScript>() is { } other && other.team != team) Stomp(other, velocity.Y);
        }
        bool isWall = MathF.Abs(contact.Normal.Y) < 0.35f, isBackwards = velocity.X * Facing > 0;
        // Who looks at one wall only can still jump off the other behind.
        if (!isWall || MathF.Abs(velocity.X) <= (isBackwards ? BackwardsShare : 1) * maxSpeed - 1) return;
        if (wallJumpTime < 0 && !grounded) PlayHere("Sounds/WallTouch");
        // Whoever learns it presses late.
        wallJumpTime = 0.4f;
        lastBigHitVel = -velocity.X;
    }

    void ShowLanding(Vector2 place, float speed)
    {
        Spawn("Spawnables/LandingDust", place with { X = Transform.Position.X }, 1);
        if (isPlayer && CameraFollow.cam is { } camera) camera.AddOffset(0, -ViewSinks * speed);
    }

    /// <summary>Landing on an enemy from high up.</summary>
    void Stomp(BodyScript other, float speed)
    {
        if (lastMoveDir.Y >= -8 || MathF.Abs(speed) <= 8) return;
        other.KnockDown(3.25f);
        other.ShowDamage(other.Transform.Position, 20);
        other.Hurt(new(20, 30));
        Sound.Play(Resources.Load<AudioClip>("Sounds/droneHit"), other.Transform.Position);
    }
}
