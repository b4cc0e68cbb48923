namespace Vornak.Body;

// Getting up, losing balance, being buried.
public sealed partial class BodyScript
{
    /// <summary>A body that lies gets up only slower than this.</summary>
    const float RestingSpeed = 3.3f;

    /// <summary>The last moments of a knock-down, in which the torso rises.</summary>
    const float RisingTime = 0.4f;

    /// <summary>Most of its own weight that a body is lifted by as it rises. More would throw it up.</summary>
    const float MostLift = 0.9f;

    /// <summary>Squared speed of a body that only trembles, and how long it may do so while it should rise.</summary>
    const float Trembling = 0.15f, PatienceWhenWedged = 0.5f;

    static readonly int ground = Layers.Mask(Layers.Ground);

    float wedgedTime;

    void CountDownKnockDown()
    {
        if (!IsConsc() || isInWater) return;
        if (IsWedged())
        {
            if (shockTime < RisingTime) EnterFullControl();
        }
        else if (grounded && actualVelocity() < 6)
        {
            if (shockTime < 0 && canStandUp) EnterFullControl();
        }
        else if (shockTime < 0) shockTime = Time.StepLength;
        else if (shockTime < 1.3f) shockTime += Time.StepLength;
    }

    /// <summary>Caught over an edge or jammed between things, a body never gets upright by itself.</summary>
    bool IsWedged()
    {
        bool getsNowhere = controlState == RagdollState.HalfControl && (!grounded || shockTime < RisingTime)
            && rb.Velocity.LengthSquared() < Trembling && LimbTouchingGround();
        wedgedTime = getsNowhere ? wedgedTime + Time.StepLength : 0;
        return wedgedTime > PatienceWhenWedged;
    }

    void KeepBalance()
    {
        canStandUp = false;
        if (grounded || inVehicle)
        {
            if (CanRise()) Rise();
            return;
        }
        TryClimb();
        if (MathF.Abs(rb.Velocity.Y) <= 1.35f * minFallSpeedDamage) return;
        EnterHalfControl();
        shockTime = 0.5f;
    }

    bool CanRise() => IsConsc() && (controlState == RagdollState.HalfControl || inVehicle) && !isInWater
        && shockTime < RisingTime && MathF.Abs(rb.Velocity.X) < RestingSpeed && oxygen > BreathToStand;

    /// <summary>The torso turns upright and is lifted; once it stands and the time is over, control comes back.</summary>
    void Rise()
    {
        RigidBody head = limbs[Head].rb;
        mainTorso.TurnTo(Angles.Lerp(mainTorso.Rotation, 0, 60 * Time.StepLength));
        float headGoal = Angles.Lerp(mainTorso.Rotation, 0, shockTime / RisingTime);
        head.TurnTo(Angles.Lerp(head.Rotation, headGoal, 30 * Time.StepLength));

        float lift = 0.4f * runForce;
        if (mainTorso.Transform.Up.Y > 0.9f)
        {
            lift += 0.1f * runForce;
            canStandUp = shockTime < 0.05f;
        }
        else if (shockTime < 0.3f) shockTime = 0.3f;
        mainTorso.AddForce(new(0, Math.Min(lift, MostLift * LooseMass() * MathF.Abs(PhysicsWorld.Gravity.Y))));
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
        if (!isClimbing || Transform.Up.Y >= 0.2f) return;
        shockTime = 0.3f;
        EnterHalfControl();
    }

    /// <summary>Two steps inside solid ground knock the body down, five tear it apart.</summary>
    void NoticeBurial()
    {
        if (!grounded) return;
        Collider? around = BodyHooks.GroundAt(Transform.Position, ground, this);
        if (around == null || around.Owner.Tag == "Platform") framesInGround = (short)Math.Max(framesInGround - 1, 0);
        else if (around.Body == null || around.Body.Type != BodyType.Dynamic) framesInGround++;
        if (framesInGround < 2 || !isAlive) return;
        if (CanMove())
        {
            EnterHalfControl();
            shockTime = 1;
        }
        if (framesInGround < 5) return;
        foreach (DismemberManager joint in GetAllInChildren<DismemberManager>()) joint.currentDamage = 99999;
    }
}
