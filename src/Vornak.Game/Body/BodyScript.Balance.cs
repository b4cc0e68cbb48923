namespace Vornak.Body;

// Getting up, losing balance, being buried.
public sealed partial class BodyScript
{
    /// <summary>A body that lies gets up only slower than this.</summary>
    const float RestingSpeed = 3.3f;

    /// <summary>The last moments of a knock-down, in which the torso rises.</summary>
    const float RisingTime = 0.4f;

    /// <summary>How fast the torso of a lying body comes upright, and how fast a seat holds it so. At once would look like pulled by a string.</summary>
    const float RisingRate = 9, SeatRate = 60;

    /// <summary>Seconds in a crouch from which the legs push the body up.</summary>
    const float PushingTime = 0.12f;

    /// <summary>Most of its own weight that a body is lifted by as it rises. More would throw it up.</summary>
    const float MostLift = 0.9f;

    /// <summary>Seconds for which a knocked-down body tries to rise in vain before it gets up as it can.</summary>
    const float PatienceWhenHelpless = 1;

    /// <summary>Of thigh and shin, and what the middle of the lower torso is higher up.</summary>
    const float LegLength = 0.86f, FeetAndHips = 0.2f;

    /// <summary>Degrees that one leg stands further ahead and the other further back.</summary>
    const float StanceAngle = 12;

    const float GatherRate = 8;

    /// <summary>Faster than this limbs may get into the ground before they are stopped, and pull the body after them for so many seconds.</summary>
    const float FastFall = 12, SettlingTime = 1.5f;

    const float MostWayOut = 3, WayOutStep = 0.25f;

    static readonly int ground = Layers.Mask(Layers.Ground);
    static readonly List<DismemberManager> joints = [];

    /// <summary>A draught has taken the knocked-down body off the ground.</summary>
    internal bool isAdrift;

    float helplessTime;

    float sinceFastFall = SettlingTime;

    /// <summary>Where the body was in its last fast fall, before it touched anything.</summary>
    Vector2 freePlace;

    void CountDownKnockDown()
    {
        if (!IsConsc() || isInWater) return;
        if (IsHelpless())
        {
            if (shockTime < RisingTime) EnterFullControl();
        }
        else if (grounded && actualVelocity() < 6)
        {
            if (shockTime < 0 && canStandUp) StandUp();
        }
        // The time stands still in a fall, but not in the hops of a crawling body.
        else if (crawlDelay <= 0 && shockTime < 1.3f) shockTime = Math.Max(shockTime, 0) + Time.StepLength;
    }

    void StandUp()
    {
        if (controlState == RagdollState.FullControl) return;
        EnterFullControl();
        forcedCrouchTime = Math.Max(forcedCrouchTime, PushingTime);
    }

    /// <summary>
    /// Jammed between things, caught over an edge or carried by a draught, a body never gets upright by itself. In free
    /// fall, or in somebody's grip, it does not even try.
    /// </summary>
    bool IsHelpless()
    {
        if (controlState != RagdollState.HalfControl || grounded && shockTime >= RisingTime) helplessTime = 0;
        else if (grounded || isAdrift || LimbTouchingGround()) helplessTime += Time.StepLength;
        isAdrift &= !grounded;
        return helplessTime > PatienceWhenHelpless;
    }

    /// <summary>Whoever is held, by whatever limb, does not get free by standing up in the air.</summary>
    internal void FeelGrip() => helplessTime = 0;

    void KeepBalance()
    {
        canStandUp = false;
        if (grounded || inVehicle)
        {
            if (CanRise()) Rise();
            walkedOffAt = isPlayer ? Transform.Position.Y + GroundLevel * characterScale : AnyHeight;
            return;
        }
        if (rb.Velocity.Y > EdgeHop) walkedOffAt = AnyHeight;
        TryClimb();
        if (MathF.Abs(rb.Velocity.Y) <= 1.35f * minFallSpeedDamage) return;
        KnockDown(0.5f);
    }

    bool CanRise() => IsConsc() && (controlState == RagdollState.HalfControl || inVehicle) && !isInWater
        && shockTime < RisingTime && MathF.Abs(rb.Velocity.X) < RestingSpeed && oxygen > BreathToStand;

    /// <summary>The torso turns upright and is lifted; once it stands and the time is over, control comes back.</summary>
    void Rise()
    {
        RigidBody head = limbs[Head].rb;
        mainTorso.TurnTo(Angles.Lerp(mainTorso.Rotation, 0, (inVehicle ? SeatRate : RisingRate) * Time.StepLength));
        float headGoal = Angles.Lerp(mainTorso.Rotation, 0, shockTime / RisingTime);
        head.TurnTo(Angles.Lerp(head.Rotation, headGoal, 30 * Time.StepLength));

        float lift = 0.4f * runForce;
        if (mainTorso.Transform.Up.Y > 0.9f)
        {
            float height = PhysicsWorld.Raycast(mainTorso.Position, -Vector2.UnitY, characterScale, ground, out RayHit hit) ? hit.Distance / characterScale : 1;
            GatherLegs(height);
            // Once it is up, the legs carry it.
            lift = (lift + 0.1f * runForce) * Maths.Clamp01(5 * (1 - height));
            canStandUp = shockTime < 0.05f;
        }
        else if (shockTime < 0.3f) shockTime = 0.3f;
        mainTorso.AddForce(new(0, Math.Min(lift, MostLift * LooseMass() * MathF.Abs(PhysicsWorld.Gravity.Y))));
    }

    /// <summary>The feet come under the torso, with knees bent as far as its height demands.</summary>
    void GatherLegs(float height)
    {
        float bend = MathF.Acos(Math.Clamp((height - FeetAndHips) / LegLength, 0, 1)) * Angles.ToDegrees;
        for (int i = NearThigh; i + 1 < limbs.Count; i += 3)
        {
            float ahead = i == NearThigh ? -StanceAngle : StanceAngle;
            Gather(limbs[i], ahead + bend);
            Gather(limbs[i + 1], ahead - bend);
        }
    }

    void Gather(LimbScript limb, float goal)
    {
        if (!limb.dismembered) limb.rb.TurnTo(Angles.Lerp(limb.rb.Rotation, goal * Facing, GatherRate * Time.StepLength));
    }

    float LooseMass()
    {
        float mass = rb.Mass;
        foreach (LimbScript limb in limbs)
            if (limb.rb.Simulated && !limb.dismembered) mass += limb.rb.Mass;
        return mass;
    }

    void FallFromTiltedLedge()
    {
        if (isClimbing && Transform.Up.Y < 0.2f) KnockDown(0.3f);
    }

    /// <summary>A lift may have followed the body to where it came from: then the way out is up. Out of a press there is none.</summary>
    bool FindWayOut(Collider around)
    {
        if (around.Body is { Velocity.Y: < 0 }) return IsFree(freePlace);
        for (float way = 0; way < MostWayOut; way += WayOutStep, freePlace.Y += WayOutStep)
            if (IsFree(freePlace)) return true;
        return false;
    }

    bool IsFree(Vector2 place) => BodyHooks.GroundAt.Call(place, ground, this) == null;

    /// <summary>To where the body came from, with all limbs that stay behind in the ground.</summary>
    void ComeOut()
    {
        Vector2 way = freePlace - Transform.Position;
        rb.Position = freePlace;
        rb.Velocity = default;
        foreach (LimbScript limb in limbs)
        {
            if (!limb.rb.Simulated || limb.dismembered) continue;
            Vector2 place = limb.rb.Position + way, fromHips = place - freePlace;
            limb.rb.Position = PhysicsWorld.Raycast(freePlace, fromHips, fromHips.Length(), ground, out _) ? freePlace : place;
            limb.rb.Velocity = default;
        }
    }

    /// <summary>Two steps inside solid ground knock the body down, five tear it apart. A fall is no reason for that.</summary>
    void NoticeBurial()
    {
        if (lastMoveDir.LengthSquared() > FastFall * FastFall && !LimbTouchingGround()) (freePlace, sinceFastFall) = (Transform.Position, 0);
        sinceFastFall += Time.StepLength;
        if (!grounded || !isAlive || inVehicle) return;
        Collider? around = BodyHooks.GroundAt.Call(Transform.Position, ground, this);
        if (around == null || around.Owner.Tag == "Platform") framesInGround = (short)Math.Max(framesInGround - 1, 0);
        else if (sinceFastFall < SettlingTime && FindWayOut(around)) ComeOut();
        else if (around.Body == null || around.Body.Type != BodyType.Dynamic) framesInGround++;
        if (framesInGround < 2) return;
        if (CanMove()) KnockDown(1);
        if (framesInGround < 5) return;
        joints.Clear();
        Owner.GetAllInChildren(joints);
        foreach (DismemberManager joint in joints) joint.currentDamage = 99999;
    }
}
