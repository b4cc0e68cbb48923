namespace Vornak.Body;

// The frame: timers, footing, weather and what the animators are told.
public sealed partial class BodyScript
{
    /// <summary>Speed that the first push gives.</summary>
    const float FirstStride = 0.5f;

    internal static readonly int footing = Layers.Mask(Layers.Ground, Layers.Entity);

    /// <summary>Whoever this body stood on in the last step. The probe finds others only when they lie.</summary>
    RigidBody? shoulders;

    /// <summary>+1 or -1: on that side something loose was in the way in the last step.</summary>
    int loadSide;

    /// <summary>The same for what stands firmly: a wall, or a sill that can hardly be seen.</summary>
    int firmSide;

    protected override void ContactLasts(in Contact contact)
    {
        if (contact.Normal.Y > 0.7f && contact.Other.Owner.Layer == Layers.Default) shoulders = contact.Other.Body;
        if (MathF.Abs(contact.Normal.X) <= 0.7f) return;
        int side = -MathF.Sign(contact.Normal.X);
        if (contact.Other.Body is { Type: BodyType.Dynamic }) loadSide = side;
        else if (contact.Other.Owner.Layer == Layers.Ground) firmSide = side;
    }

    protected override void Frame()
    {
        BodyCall call = new() { Body = this };
        BodyHooks.Frame.Run(ref call, static (ref c) => c.Body.DoFrame());
    }

    /// <summary>The body's work of a frame, in order. Out of sight it only lives on.</summary>
    void DoFrame()
    {
        if (forcedOxyLoss > 0) forcedOxyLoss--;
        if (controlState == RagdollState.FullControl) Lean();
        fireImmunityTime -= Time.Delta;
        CheckWhetherOnScreen();
        if (onScreen)
        {
            CountDownOnScreen();
            if (!LiesStill) ProbeGround();
            MakeUpForEarlyJump();
            airCoef = Maths.Clamp01(airCoef + (grounded ? -Time.Delta : Time.Delta));
            standAnimForce = controlState == RagdollState.FullControl ? Math.Min(1, standAnimForce + 3 * Time.Delta) : 0;
            Dry();
            if (!LiesStill) TellAnimator();
            if (controlState == RagdollState.FullControl) PlaceFigure();
            if (IsConsc()) MoveArms();
            if (limbs.Count > 13 && !LiesStill) Crouch();
            GetRainedOn();
            Breathe();
            if (!isAlive) ActDead();
        }
        GetSnowedOn();
        if (!isAlive) deathActionTimer += Time.Delta;
        CountDownAlways();
        Heal();
        CoolDown();
        UseOxygen();
        if (isClimbing && climbObj == null) StopClimbing();
        stamina = Math.Min(stamina, health);
        if (stamina < 0) Collapse();
    }

    /// <summary>A corpse at rest finds the ground where it was.</summary>
    bool LiesStill => !isAlive && !mainTorso.IsAwake;

    void CheckWhetherOnScreen()
    {
        onscreenCheckTime -= Time.Delta;
        if (onscreenCheckTime > 0) return;
        onscreenCheckTime = 0.5f;
        onScreen = GameManager.main.IsOnscreen(this);
    }

    void CountDownOnScreen()
    {
        float passed = Time.Delta;
        flipTime -= passed * flipSpeed;
        wallJumpTime -= passed;
        forcedCrouchTime = Math.Max(0, forcedCrouchTime - passed);
        timeSinceLastDamaged += passed;
        swimTime += passed * mainTorso.Velocity.Length();
        screamTime -= passed;
        crawlDelay -= passed;
        kickCooldown -= passed;
        coyoteTime -= passed;
        jumpCool += passed / characterScale;
        if (isRobot) stamina = health;
    }

    void CountDownAlways()
    {
        rollTime -= Time.Delta;
        temporarySlowdown = Math.Max(0, temporarySlowdown - Time.Delta);
        fallDamageCooldown -= Time.Delta;
        // It stops there: a blow adds to it, and must stun those who have stood for long as well.
        if (shockTime >= 0) shockTime -= Time.Delta;
        // Without weight nobody finds their feet.
        if (MathF.Abs(PhysicsWorld.Gravity.Y) < 4) shockTime = Math.Max(shockTime, 0.5f);
    }

    void ProbeGround()
    {
        Vector2 size = GetFullColliderSize();
        int mask = controlState == RagdollState.FullControl ? footing : ground;
        bool hasGround = PhysicsWorld.BoxCast(Transform.Position, 0.6f * size, 0, -Vector2.UnitY, 0.4f * size.Y, mask, out RayHit hit);
        // On the way up through a platform nobody stands on it yet; who lies on it does.
        if (hasGround && (hit.Distance > 0 || hit.Object.Tag != "Platform" || controlState != RagdollState.FullControl))
        {
            if (hit.Object.Get<SurfaceType>() is { } surface) currentSurface = surface.type;
            StandOn(hit.Body, hit.Object.Tag == "Platform" ? 0 : Angles.Between(Vector2.UnitY, hit.Normal));
        }
        else if (shoulders != null) StandOn(shoulders, 0);
        else
        {
            grounded = false;
            standingRb = null;
        }
    }

    void StandOn(RigidBody? support, float slope)
    {
        standingRb = support;
        if (!grounded) Land();
        grounded = true;
        surfaceAngle = slope;
        coyoteTime = 0.15f;
    }

    /// <summary>Whoever comes down in the middle of a flip or a flying kick falls.</summary>
    void Land()
    {
        DoStepSound();
        if (flipTime < 0 && !(IsKicking && airCoef > 0.6f) && !dropKicking) return;
        KnockDown(0.5f);
    }

    void TellAnimator()
    {
        // Told to run, the legs begin at once, even if the next physics step is a frame away.
        bool isSettingOff = CurrentState != followedState && WantedDirection != 0 && grounded && CanMove() && MathF.Abs(actualVelocity()) < FirstStride;
        BodyAnimator.SetBool("grounded", HasFooting);
        BodyAnimator.SetBool("inVehicle", inVehicle);
        BodyAnimator.SetBool("dropKicking", dropKicking);
        BodyAnimator.SetBool("crouching", crouchAmount > 0.5f);
        BodyAnimator.SetFloat("speed", isSettingOff ? FirstStride * WantedDirection * Facing : actualVelocity() * Facing / characterScale);
        BodyAnimator.SetFloat("air", rb.Velocity.Y);
        // The side of the wall that can be jumped off just now: 1 ahead, -1 behind.
        BodyAnimator.SetFloat("wall", wallJumpTime < 0 ? 0 : MathF.Sign(lastBigHitVel * Facing));
    }

    // ---- Weather ----

    void Dry()
    {
        waterDripAmount = Maths.Clamp01(waterDripAmount - Time.Delta / 60);
        if (waterDripAmount > 0 && furDarkenInWater)
            for (int i = 0; i < furSprites.Count; i++)
                if (furSprites[i] != null) furSprites[i].Color = Color.Lerp(wetFur, origFurColors[i], 1 - waterDripAmount);
        dripEmmis.Rate = isInWater ? 0 : 5 * waterDripAmount;
    }

    static readonly Color wetFur = new(0.6f, 0.6f, 0.6f);

    void GetRainedOn()
    {
        float rain = GameManager.main.Rainfall;
        if (rain <= 0.01f) return;
        rainCheckCooldown -= Time.Delta;
        if (rainCheckCooldown >= 0) return;
        rainCheckCooldown = 3;
        if (IsUnderOpenSky(20)) waterDripAmount = Math.Max(waterDripAmount, rain);
    }

    void GetSnowedOn()
    {
        float snow = GameManager.main.Snowfall;
        if (snow <= 0.01f) return;
        snowCheckCooldown -= Time.Delta;
        if (snowCheckCooldown <= 0)
        {
            snowCheckCooldown = 0.33f;
            bool isGathering = snowAmount < snow && IsUnderOpenSky(100);
            snowAmount = Maths.Clamp01(snowAmount + (isGathering ? 0.008f : -0.008f));
        }
        limbMat.SnowIntensity = snowAmount;
    }

    bool IsUnderOpenSky(float height) =>
        !PhysicsWorld.Raycast(Transform.Position, Vector2.UnitY, height, ground, out _);
}
