namespace Vornak.Body;

// The physics step: what the controller wants becomes forces.
public sealed partial class BodyScript
{
    const float RollSpeed = 7;
    const float BackwardsShare = 0.75f;
    const float CrouchedShare = 0.25f;
    const float WalkingShare = 0.4f;

    /// <summary>Speed that the ground takes from a runner in one step.</summary>
    const float FrictionLoss = 0.092f;

    /// <summary>So much faster than its own top speed a body on the ground falls over.</summary>
    const float OverspeedToFall = 7;

    /// <summary>
    /// Friction of the root where it stands still, in place of the little that lets it run. With little it would creep down
    /// every slope, with much it would cling to walls.
    /// </summary>
    const float StandingFriction = 1;

    /// <summary>Slower than this the feet take hold. Braking alone leaves a body on a steep slope at 1.2.</summary>
    const float GripSpeed = 1.5f;

    const float EdgeHop = 2;

    /// <summary>A runner gets over a step of this height without a jump, by this speed upwards.</summary>
    const float LowStep = 0.27f, StepHop = 3.9f;

    /// <summary>What is lower, such as the seam between a floor and a lid in it, is only felt.</summary>
    const float Sill = 0.05f;

    float runningFriction;

    /// <summary>Runs against something loose.</summary>
    bool isPushing;

    /// <summary>What the last physics step turned into forces.</summary>
    EntityState followedState;

    protected override void Step()
    {
        BodyCall call = new() { Body = this };
        BodyHooks.Step.Run(ref call, static (ref c) => c.Body.DoStep());
    }

    /// <summary>The body's work of a physics step, in order.</summary>
    void DoStep()
    {
        isPushing = loadSide != 0 && loadSide == WantedDirection && grounded;
        (shoulders, loadSide) = (null, 0);
        followedState = CurrentState;
        LeaveRoom();
        float limit = SpeedLimit();
        if (rollTime > 0.1f) CarryRoll();
        else
        {
            if (!isClimbing && isAlive) FollowIntent(limit);
            if (MathF.Abs(actualVelocity()) > 1.1f * limit) BrakeOnGround();
        }
        firmSide = 0;
        GripGround();
        FallFromOverspeed();
        LookForWater();
        CountDownKnockDown();
        if (isInWater && IsConsc()) HoldSwimmingPose();
        KeepBalance();
        SwingDown();
        FallFromTiltedLedge();
        lastMoveDir = rb.Velocity;
        NoticeBurial();
        AimHead();
        MeasureLaser();
        FadeScrapeSound();
        WagTail();
        if (!isAlive && !isPlayer && onScreen && corpseCheck > 0) corpseCheck--;
        currentAcceleration = Maths.Lerp(currentAcceleration, actualVelocity() - lastAccelSpeed, 15 * Time.Delta);
        lastAccelSpeed = actualVelocity();
    }

    float SpeedLimit()
    {
        float limit = maxSpeed;
        if (isCrouching || crouchAmount > 0.9f) limit = Maths.Lerp(maxSpeed, CrouchedShare * maxSpeed, crouchAmount);
        else if (isWalking || oxygen < 10) limit *= WalkingShare;
        if (temporarySlowdown > 0) limit *= 0.3f;
        if (IsKicking) limit *= 0.3f;
        if (isInWater) limit *= swimSpeed;
        return limit;
    }

    /// <summary>+1 to the right, -1 to the left, 0 to stay.</summary>
    int WantedDirection => CurrentState switch { EntityState.MoveRight => 1, EntityState.MoveLeft => -1, _ => 0 };

    void FollowIntent(float limit)
    {
        int direction = WantedDirection;
        if (CanMove())
        {
            if (direction == -wayOver) wayOver = 0;
            if (wayOver != 0) GoOver(direction == 0 ? WalkingShare * maxSpeed : limit);
            else if (direction == 0) DoSlowdown();
            else Run(direction, limit);
        }
        else if (IsConsc())
        {
            if (isInWater) Swim(direction, limit);
            else if (direction != 0) Crawl(direction);
        }
    }

    void Run(int direction, float limit)
    {
        if (direction != Facing) limit *= BackwardsShare;
        if (direction == crowdedSide) limit *= ShovingShare;
        float speed = actualVelocity() * direction;
        // No more than what is missing: a push past the limit would be braked at the next step, and the pose would tremble.
        float missing = limit + FrictionLoss - speed;
        if (missing > 0)
        {
            float force = (temporarySlowdown > 0 ? runForce / 2 : runForce) * characterScale;
            rb.AddForce(new(direction * Math.Min(force, missing * rb.Mass / Time.StepLength), 0));
        }
        if (speed < 0) DoSlowdown();
        // Its lower corner, pressed against the very edge of a ledge, would hang there without ground under the feet.
        if (!grounded && coll.IsTouching && rb.Velocity.LengthSquared() < 0.0001f) rb.Velocity = new(0, EdgeHop);
        // Going down on the knees takes feet on the floor, also right in front of what is to be passed below.
        bool isDucking = isCrouching && crouchAmount < 0.9f;
        if (grounded && !isDucking && MathF.Abs(speed) < 0.5f) GetOverStep(direction);
    }

    void GetOverStep(int direction)
    {
        if (IsGroundAhead(direction, Sill))
        {
            if (!IsGroundAhead(direction, LowStep)) Hop(StepHop);
        }
        else if (firmSide == direction) Hop(EdgeHop);
    }

    /// <summary>Takes nothing from a jump that has just begun.</summary>
    void Hop(float speed) => rb.Velocity = rb.Velocity with { Y = Math.Max(rb.Velocity.Y, speed) };

    bool IsGroundAhead(int direction, float height)
    {
        Bounds box = coll.Bounds;
        float reach = (box.Max.X - box.Min.X) / 2 + 0.05f;
        return PhysicsWorld.Raycast(new(Transform.Position.X, box.Min.Y + height), new(direction, 0), reach, ground, out _);
    }

    /// <summary>A knocked-down body hops along on its torso, until it can get up: a hop would throw it down again.</summary>
    void Crawl(int direction)
    {
        bool isGettingUp = shockTime < RisingTime && oxygen > BreathToStand;
        if (isGettingUp || crawlDelay >= 0 || !grounded || MathF.Abs(rb.Velocity.X) >= 5) return;
        crawlDelay = 1;
        mainTorso.AddImpulse(new Vector2(30 * direction, 20) * mainTorso.Mass);
    }

    /// <summary>Brakes the root to the speed of the ground, or to that at which it makes room.</summary>
    public void DoSlowdown()
    {
        float share = temporarySlowdown > 0.1f ? 0.99f : slowdownMult;
        float ground = (standingRb != null ? standingRb.Velocity.X : 0) + wayAside;
        Vector2 velocity = rb.Velocity;
        rb.Velocity = velocity with { X = Maths.Lerp(velocity.X, ground, 1 - share) };
    }

    void BrakeOnGround()
    {
        if (grounded && CanMove()) DoSlowdown();
    }

    void GripGround()
    {
        bool isStanding = grounded && wayAside == 0 && CurrentState == EntityState.Idle && rollTime <= 0 && !isClimbing && MathF.Abs(actualVelocity()) < GripSpeed;
        coll.Friction = isStanding ? StandingFriction : runningFriction;
    }

    void CarryRoll()
    {
        if (stamina <= 0 || !CanMove()) return;
        float top = RollSpeed * characterScale;
        Vector2 velocity = rb.Velocity;
        velocity.X = Maths.Lerp(velocity.X, top * Facing, 5 * Time.Delta);
        rb.Velocity = velocity;
        if (MathF.Abs(velocity.X) < 1)
        {
            KnockDown(0.5f);
            rollTime = 0;
        }
        if (MathF.Abs(actualVelocity()) > top) BrakeOnGround();
    }

    void FallFromOverspeed()
    {
        if (inVehicle || !grounded || !IsConsc() || flipTime >= 0.8f) return;
        if (MathF.Abs(actualVelocity()) > maxSpeed + OverspeedToFall) KnockDown(1);
    }
}
