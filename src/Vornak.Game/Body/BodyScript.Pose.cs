namespace Vornak.Body;

// What is added to the animated pose: leaning, aiming, crouching.
public sealed partial class BodyScript
{
    /// <summary>How much lower a crouching body is.</summary>
    const float CrouchDepth = 0.4f;

    /// <summary>Of the box once a flying kick has laid the body back.</summary>
    const float DropKickHeight = 0.25f;

    /// <summary>How high the figure stands in its box.</summary>
    float figureHeight;

    /// <summary>From the joint of the head forward to the tip of the nose.</summary>
    const float FaceLength = 0.45f;

    /// <summary>From the joint of the head up to the tips of the ears.</summary>
    const float EarHeight = 0.6f;

    /// <summary>From the middle of a standing body up to the tips of the ears, and of the hat.</summary>
    const float EarTop = 1.3f;

    /// <summary>From the chin, which is a little lower than the joint of the head, to the brow.</summary>
    const float ChinDepth = 0.1f, FaceHeight = 0.4f;

    /// <summary>From the joint of the head back to the ear behind, and from the chin up to its tip.</summary>
    const float BackOfHead = 0.42f, HeadHeight = 0.75f;

    const float StepBackSpeed = 10;

    /// <summary>Degrees. The side of a limb that lies underfoot is steeper, but no slope.</summary>
    const float SteepestSlope = 50;

    /// <summary>Degrees that a body leans against what it pushes, and lifts its bare hands to it.</summary>
    const float PushingLean = 24, PushingArms = 55;

    /// <summary>Slower than this a fall is part of a jump. Faster, the limbs swing by so many degrees, this often (radians per second).</summary>
    const float CalmFall = 10, FlailRate = 14;
    static readonly float[] flailing = [45, 30, 0, -45, -30];

    /// <summary>Degrees that thighs, shins and the near foot turn in a full crouch, facing right.</summary>
    static readonly float[] crouchedLegs = [18, -80, -70, 80, -30];

    /// <summary>The figure leans with slope, speed and flight, and the legs give way to them.</summary>
    void Lean()
    {
        float passed = Time.Delta;
        if (inVehicle)
        {
            limbsTransform.LocalAngle = 0;
            legAirRot = 0;
            return;
        }
        if (grounded)
        {
            legAirRot = Angles.Lerp(legAirRot, 1.325f * surfaceAngle, 5 * passed);
            float lean = isPushing ? PushingLean * WantedDirection : 20 * currentAcceleration;
            limbRotation = Angles.Lerp(limbsTransform.Angle, -lean - 0.5f * surfaceAngle, 7 * passed);
        }
        else
        {
            float legs = 0, figure = 0;
            if (flipTime <= 0)
            {
                Vector2 velocity = rb.Velocity;
                legs = Math.Clamp(-3.3f * velocity.X * Math.Clamp(velocity.Y, -1, 0.5f), -75, 75);
                figure = Math.Clamp(-2.2f * velocity.X * Math.Clamp(velocity.Y, -0.3f, 1), -75, 75);
            }
            legAirRot = Angles.Lerp(legAirRot, legs, 5 * passed);
            limbRotation = Angles.Lerp(limbRotation, figure, 5 * passed);
        }
        limbsTransform.Angle = limbRotation;
    }

    /// <summary>Within the box that stands for the body.</summary>
    void PlaceFigure()
    {
        Vector2 goal = new(HeadInWall(-1, BackOfHead, HeadHeight) - HeadInWall(1, FaceLength, FaceHeight), figureHeight);
        // The box stands on its lower corner, and the lower foot must reach down even further. A crouching body has long legs.
        if (grounded) goal.Y -= Maths.Lerp(0.36f, 0.16f, crouchAmount) * MathF.Tan(Math.Min(MathF.Abs(surfaceAngle), SteepestSlope) * Angles.ToRadians);
        Vector2 old = limbsTransform.LocalPosition, place = Maths.Lerp(old, goal, 12 * Time.Delta);
        // At a run or in a jump there is no time to ease back before the head is in the wall.
        place.X = Math.Min(place.X, Maths.MoveTowards(old.X, goal.X, StepBackSpeed * Time.Delta));
        place.Y = Math.Min(place.Y, Maths.MoveTowards(old.Y, figureHeight - HeadInCeiling(), StepBackSpeed * Time.Delta));
        limbsTransform.LocalPosition = place;
    }

    /// <summary>Face, paws and ears reach further than the box, so the figure stands away from a wall before or behind it.</summary>
    float HeadInWall(int side, float length, float height)
    {
        Vector2 head = (headTransform.Position - Transform.Position) / characterScale;
        float reach = (head.X * Facing - limbsTransform.LocalPosition.X) * side + length;
        Vector2 within = Transform.Position + new Vector2(0, (head.Y - ChinDepth + height / 2) * characterScale);
        bool isBlocked = PhysicsWorld.BoxCast(within, new Vector2(0.02f, height) * characterScale, 0, new(Facing * side, 0), reach * characterScale, ground, out RayHit wall);
        // What the head touches before it reaches out is a ceiling. A platform is in the way only of whoever hangs on it.
        return isBlocked && wall.Distance > 0 && (isClimbing || !wall.Collider.HoldsFromAboveOnly) ? reach - wall.Distance / characterScale : 0;
    }

    /// <summary>The ears are higher than the box too. On the ground the body ducks instead.</summary>
    float HeadInCeiling()
    {
        if (grounded) return 0;
        Vector2 head = (headTransform.Position - Transform.Position) / characterScale;
        float reach = head.Y - limbsTransform.LocalPosition.Y + figureHeight + EarHeight;
        Vector2 below = Transform.Position + new Vector2(head.X * characterScale, 0);
        bool isBlocked = PhysicsWorld.Raycast(below, Vector2.UnitY, reach * characterScale, ground, out RayHit ceiling);
        return isBlocked && ceiling.Distance > 0 && !ceiling.Collider.HoldsFromAboveOnly ? reach - ceiling.Distance / characterScale : 0;
    }

    /// <summary>The gun follows its animation, and the arms turn as a whole to where the controller aims.</summary>
    void MoveArms()
    {
        MoveGun();
        currentRecoil = Maths.Lerp(currentRecoil, 0, Time.Delta * weapon.stats.recoilRevovery);
        float goal = !unarmed ? armRotation + currentRecoil * Facing
            : controlState != RagdollState.FullControl ? limbs[Head].Transform.Angle
            : isPushing ? PushingArms * Facing
            : Flail(0) * Facing;
        float speed = aimSpeedMult * weapon.stats.aimSpeed;
        if (isPlayer && PlayerScript.player is { inSlowmo: true }) speed *= 1.35f;
        Arms.Angle = Angles.Lerp(Arms.Angle, goal, speed * Time.Delta);
    }

    /// <summary>The <see cref="armRotation"/> that aims at a point.</summary>
    internal float ArmAngleTo(Vector2 point)
    {
        // Measured from straight down, so that the angle jumps behind the back and not in front of the face.
        Vector2 way = point - Arms.Position;
        return Angles.Of(new(-way.Y, way.X)) + (isRight ? 0 : 180) - 90;
    }

    internal void MoveGun()
    {
        float follow = weapon.animFollowMult;
        gunTransform.SetLocalPose(
            Maths.Lerp(gunTransform.LocalPosition, gunAnimTransform.LocalPosition - armsOffset, follow),
            Angles.Lerp(gunTransform.LocalAngle, gunAnimTransform.LocalAngle, follow));
    }

    /// <summary>Where the figure has level ground under its feet.</summary>
    internal float GroundLevel => CrouchDepth * crouchAmount - 0.9f;

    void Crouch()
    {
        bool isBlocked = HasLowCeiling();
        if (isClimbing || !isBlocked && !inVehicle)
        {
            crouchAmount = Maths.Lerp(crouchAmount, CrouchGoal(out float rate), rate * Time.Delta);
            if (isAlive && IsPanting()) crouchAmount = Math.Clamp(crouchAmount, 0.25f * (MathF.Sin(4 * (float)Time.Now) + 1), 1);
        }
        else if (!isInWater) crouchAmount = 1;

        ResizeBox();
        for (int i = 0; i < crouchedLegs.Length; i++)
            limbs[NearThigh + i].bonusRot = inVehicle ? 0 : (crouchedLegs[i] * crouchAmount + Flail(i)) * Facing;
    }

    /// <summary>Degrees that a limb swings in a long fall: the legs run in the air, and the arms row.</summary>
    float Flail(int limb)
    {
        if (grounded || isClimbing || dropKicking || flipTime > 0 || isInWater) return 0;
        float share = Maths.Clamp01((-rb.Velocity.Y - CalmFall) / 4);
        return share * flailing[limb] * MathF.Sin(FlailRate * (float)Time.Now - (limb % 3 == 1 ? 1 : 0));
    }

    /// <summary>On the way onto a ledge, the room there counts.</summary>
    bool HasLowCeiling()
    {
        Vector2 start = Transform.Position + new Vector2(0, 0.3f * crouchAmount);
        float room = characterScale * 0.56f * (origColliderHeight + coll.EdgeRadius);
        if (wayOver != 0) (start, room) = (Edge + new Vector2(StepBehind * wayOver, 0.1f), StandingHeight);
        return PhysicsWorld.Raycast(start, Vector2.UnitY, room, ground, out RayHit hit) && hit.Object.Tag != "Platform";
    }

    float CrouchGoal(out float rate)
    {
        rate = 7;
        if (!grounded || isClimbing) return 0;
        if (forcedCrouchTime > 0)
        {
            rate *= rollTime <= 0 ? Math.Clamp(forcedCrouchTime, 0.3f, 1) : 0;
            return 1;
        }
        if (isCrouching && controlState == RagdollState.FullControl && rollTime <= 0) return 1;
        return Math.Max(EarsInCeiling(), MathF.Abs(surfaceAngle) < 30 ? 0 : 0.5f);
    }

    /// <summary>The crouch that brings them out, where there is just room for the box.</summary>
    float EarsInCeiling()
    {
        float height = EarTop + CrouchDepth * crouchAmount;
        bool isBlocked = PhysicsWorld.Raycast(Transform.Position, Vector2.UnitY, height * characterScale, ground, out RayHit ceiling);
        return isBlocked && ceiling.Distance > 0 && !ceiling.Collider.HoldsFromAboveOnly ? Maths.Clamp01((height - ceiling.Distance / characterScale) / CrouchDepth) : 0;
    }

    /// <summary>Out of breath or hurt, a body bends its knees and heaves.</summary>
    bool IsPanting()
    {
        bool isLimping = temporarySlowdown > 0.1f;
        return (CurrentState == EntityState.Idle || isLimping || oxygen < 10)
            && (stamina / maxHealth < 0.5f || isLimping || oxygen < 13);
    }

    /// <summary>
    /// The lower a body crouches, the higher the feet of its box. Less than a millimetre is no change: each one wakes the body
    /// and all that touches it, and corpses would never come to rest.
    /// </summary>
    void ResizeBox()
    {
        float height = dropKicking
            ? Maths.Lerp(origColliderHeight, DropKickHeight, (KickPause - kickCooldown) / DropKickDelay)
            : origColliderHeight - CrouchDepth * crouchAmount;
        float offset = CrouchDepth / 2 * crouchAmount;
        if (MathF.Abs(coll.Size.Y - height) < 0.001f && MathF.Abs(coll.Offset.Y - offset) < 0.001f) return;
        coll.Size = coll.Size with { Y = height };
        coll.Offset = coll.Offset with { Y = offset };
    }
}
