namespace Vornak.Body;

// Jumping, rolling, turning round.
public sealed partial class BodyScript
{
    const float RollTime = 0.63f;

    /// <summary>A jump so late in a roll is a pounce; earlier it is a dive.</summary>
    const float PounceTime = 0.214f;

    /// <summary>A jump asked for so long before the feet touch the ground, or the body a wall, still counts.</summary>
    const float EarlyJumpTime = 0.2f;

    /// <summary>What a body falls in the moment after an edge, or running downhill. It takes nothing from the jump.</summary>
    const float SlowFall = 6;

    /// <summary>No lift is so fast that a jump adds to it.</summary>
    const float FastRise = 5;

    /// <summary>Seconds for which the last jump that was not possible is still wanted.</summary>
    float jumpWish;

    public void Jump()
    {
        if (!CanMove()) return;
        OnTryJump.Raise();
        jumpWish = 0;
        if (isClimbing)
        {
            StopClimbing();
            wayOver = Facing;
            PushUp();
            DoStepSound();
        }
        else if (grounded && rb.Velocity.Y > -SlowFall)
        {
            if (jumpCool <= 0.3f) return;
            if (rollTime <= 0.1f) JumpUp();
            else if (rollTime < PounceTime) Pounce();
            else Dive();
        }
        else if (!grounded && jumpCool > 0.25f && coyoteTime >= 0) JumpUp();
        else if (!grounded && wallJumpTime >= 0 && rb.Velocity.Y > -7 && jumpCool > 0.2f) JumpOffWall();
        else jumpWish = EarlyJumpTime;
    }

    void MakeUpForEarlyJump()
    {
        jumpWish -= Time.Delta;
        if (jumpWish > 0 && (wallJumpTime >= 0 || grounded && rb.Velocity.Y > -SlowFall)) Jump();
    }

    void PushUp() => rb.AddImpulse(new(0, jumpForce * (temporarySlowdown > 0 ? 0.5f : 1) * characterScale));

    void JumpUp()
    {
        Vector2 velocity = rb.Velocity;
        if (velocity.Y < 0) rb.Velocity = velocity with { Y = Math.Min(velocity.Y + SlowFall, 0) };
        // Whoever shoots out of water through a platform stands on it for a moment.
        else if (velocity.Y > FastRise) rb.Velocity = velocity with { Y = 0 };
        PushUp();
        legAirRot -= 15 * Maths.Lerp(-1, 1, actualVelocity());
        DoStepSound();
        jumpCool = 0;
        airCoef = 1;
    }

    void Pounce()
    {
        rb.AddImpulse(new Vector2(Facing, 1.1f) * jumpForce * characterScale);
        DoStepSound();
        jumpCool = 0;
        rollTime = 0;
        PlayHere("Sounds/Pounce");
        BodyAnimator.Play("PlayerFrontflip");
        airCoef = 1;
        flipTime = 1;
    }

    void Dive()
    {
        KnockDown(0.5f);
        rb.AddImpulse(new(Facing * 0.1f * jumpForce * characterScale, 0));
        rollTime = 0;
    }

    void JumpOffWall()
    {
        DoStepSound();
        wallJumpTime = -1;
        if (MathF.Abs(lastBigHitVel) < maxSpeed) lastBigHitVel = lastBigHitVel > 0 ? maxSpeed : -maxSpeed;
        rb.Velocity = new(-1.035f * lastBigHitVel, 1.3f * maxSpeed);
    }

    public void Roll()
    {
        if (rollTime > 0) return;
        BodyAnimator.Play("PlayerRoll");
        rollTime = RollTime;
        crouchAmount = 0;
        rb.Velocity = rb.Velocity with { X = RollSpeed * Facing };
        PlayHere("Sounds/Slide");
    }

    /// <summary>
    /// For touch play: keeps hold of a wall at the right (above 0) or left, so that a jump away from it stays possible.
    /// </summary>
    public void MobileHoldWall(int wallDirection)
    {
        if (!isPlayer || grounded || !CanMove() || wallDirection == 0) return;
        wallJumpTime = Math.Max(wallJumpTime, 0.3f);
        lastBigHitVel = wallDirection > 0 ? maxSpeed : -maxSpeed;
        if (rb.Velocity.Y < -2) rb.Velocity = rb.Velocity with { Y = -2 };
    }

    // ---- Turning round ----

    /// <summary>Faces the other way, if the body can just now or is forced to.</summary>
    public void SwitchDir(bool force)
    {
        SwitchDirCall call = new() { Body = this, Force = force };
        BodyHooks.SwitchDir.Run(ref call, static (ref c) => c.Body.TurnRound(c.Force));
    }

    void TurnRound(bool force)
    {
        bool isWeightless = PhysicsWorld.Gravity.Y > -1;
        // A floating ragdoll turns without moving a limb, and another one is turned so.
        bool keepsLimbs = isInWater || isWeightless || force && controlState == RagdollState.HalfControl;
        if (!keepsLimbs && !CanMove()) return;
        if (!force && (isClimbing || wayOver != 0 || !IsConsc() || rollTime >= 0.1f)) return;

        if (keepsLimbs) RememberLimbs();
        weapon.animFollowMult = 1;
        limbs[Head].bonusRot = -limbs[Head].bonusRot;
        isRight = !isRight;
        foreach (LimbScript limb in limbs)
            if (limb.hingeJoint is { UseLimits: true } hinge && hinge != null)
                (hinge.LowerAngle, hinge.UpperAngle) = (-hinge.UpperAngle, -hinge.LowerAngle);
        Transform.LocalScale = Transform.LocalScale * new Vector2(-1, 1);
        if (keepsLimbs) PutLimbsBack();
    }

    static readonly List<(Vector2 Position, float Angle)> limbPlaces = [];

    void RememberLimbs()
    {
        limbPlaces.Clear();
        foreach (LimbScript limb in limbs) limbPlaces.Add((limb.Transform.Position, limb.Transform.Angle));
    }

    void PutLimbsBack()
    {
        for (int i = 0; i < limbs.Count; i++) limbs[i].Transform.SetPose(limbPlaces[i].Position, limbPlaces[i].Angle);
    }
}
