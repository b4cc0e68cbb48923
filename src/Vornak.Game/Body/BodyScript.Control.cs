namespace Vornak.Body;

// Between standing, lying and being dead.
public sealed partial class BodyScript
{
    /// <summary>Mass of the root while the limbs carry the body.</summary>
    const float LooseRootMass = 1;

    /// <summary>What holds each joint of the legs, for each unit of the body's mass, and for how many seconds.</summary>
    const float ToppleTorque = 1, ToppleTime = 0.2f;

    /// <summary>Degrees per second.</summary>
    const float ToppleSpeed = 100, KneeSpeed = 500;

    const float LimbRadius = 0.1f;

    /// <summary>From the middle of the body.</summary>
    const float KneeHeight = -0.3f;

    /// <summary>Of the speed that a push gives, up to the most: how much more the hips get, and how much less for each unit away from them.</summary>
    const float HipsLead = 0.55f, LagPerUnit = 1.8f, MostFold = 8;

    /// <summary>Knocks the body down, if it stands, and keeps it there for so many seconds.</summary>
    public void KnockDown(float seconds)
    {
        shockTime = seconds;
        EnterHalfControl();
    }

    /// <summary>Lets a standing body fall. Without a <see cref="shockTime"/> it gets up at once.</summary>
    public void EnterHalfControl()
    {
        BodyCall call = new() { Body = this };
        BodyHooks.EnterHalfControl.Run(ref call, static (ref c) => c.Body.FallDown());
    }

    void FallDown()
    {
        if (controlState != RagdollState.FullControl) return;
        WakeUp();
        StepOutOfWalls();
        controlState = RagdollState.HalfControl;
        foreach (LimbScript limb in limbs)
            if (limb.stopOnHalfControl) Loosen(limb);
        bool hung = isClimbing;
        HandOverToLimbs();
        bool stood = FallingVelocity().LengthSquared() < 1;
        if (IsDying()) Topple(stood);
        else if (hung) LeanBack(KneeHeight, 2 * ToppleSpeed);
        else if (stood)
        {
            BendKnees();
            if (!isInWater) LeanBack(GroundLevel, ToppleSpeed);
        }
    }

    /// <summary>Makes every limb hang free.</summary>
    public void EnterNoControl()
    {
        bool stood = controlState == RagdollState.FullControl && FallingVelocity().LengthSquared() < 1;
        if (controlState == RagdollState.FullControl) StepOutOfWalls();
        controlState = RagdollState.NoControl;
        foreach (LimbScript limb in limbs) Loosen(limb);
        gunTransform.Owner.Active = false;
        HandOverToLimbs();
        Topple(stood);
    }

    /// <summary>
    /// Limbs of a running or rolling figure reach further than the box that stands for them. Let loose inside a wall, they
    /// would be pressed through it.
    /// </summary>
    void StepOutOfWalls()
    {
        float left = 0, right = 0;
        foreach (LimbScript limb in limbs)
        {
            Vector2 place = limb.Transform.Position;
            float aside = place.X - Transform.Position.X, reach = MathF.Abs(aside) + LimbRadius * characterScale;
            Vector2 start = new(Transform.Position.X, place.Y);
            if (!PhysicsWorld.Raycast(start, new(aside, 0), reach, ground, out RayHit wall)) continue;
            if (wall.Distance == 0 || MathF.Abs(wall.Normal.X) < 0.7f || wall.Collider.HoldsFromAboveOnly) continue;
            if (aside < 0) left = MathF.Max(left, reach - wall.Distance);
            else right = MathF.Max(right, reach - wall.Distance);
        }
        if (left != right) Transform.Position += new Vector2(left - right, 0);
    }

    /// <summary>The speed before the last impact, with the pushes that came after it.</summary>
    Vector2 FallingVelocity() => lastMoveDir + rb.PushedBy;

    /// <summary>Lets one limb hang free. A push throws the hips ahead of head and feet, and the body folds.</summary>
    internal void Loosen(LimbScript limb)
    {
        if (limb.rb == null || limb.dismembered) return;
        float fromHips = Vector2.Distance(limb.Transform.Position, mainTorso.Transform.Position) / characterScale;
        Vector2 velocity = FallingVelocity() + (HipsLead - LagPerUnit * fromHips) * Maths.ClampLength(rb.PushedBy, MostFold);
        limb.rb.Simulated = true;
        limb.Owner.Layer = Layers.Entity;
        limb.rb.Velocity = velocity;
        if (limb.Get<Collider>() is { } collider) collider.Active = true;
    }

    void HandOverToLimbs()
    {
        rb.Mass = LooseRootMass;
        coll.Active = false;
        dropKicking = false;
        StopClimbing();
    }

    /// <summary>Straight legs would carry a body that stood still for another moment.</summary>
    void BendKnees()
    {
        for (int i = NearThigh; i + 1 < limbs.Count; i += 3)
        {
            limbs[i].rb.AngularVelocity = KneeSpeed * Facing;
            limbs[i + 1].rb.AngularVelocity = -KneeSpeed * Facing;
        }
    }

    /// <summary>The legs of the dying stay stiff for a moment, or they would fold up on their own heels.</summary>
    void Topple(bool stood)
    {
        if (stood) LeanBack(GroundLevel, ToppleSpeed);
        StiffenLegs(ToppleTorque * LooseMass() * characterScale);
        CallLater(ToppleTime, static body => ((BodyScript)body).StiffenLegs(0));
    }

    /// <summary>
    /// Turns the whole body backwards about that height. Whoever falls in perfect balance would sink into himself, kneel
    /// until he gets up, or come down from a ledge upright.
    /// </summary>
    void LeanBack(float height, float degreesPerSecond)
    {
        float pivot = Transform.Position.Y + height * characterScale;
        foreach (LimbScript limb in limbs)
        {
            limb.rb.AngularVelocity += degreesPerSecond * Facing;
            limb.rb.Velocity -= new Vector2((limb.rb.Position.Y - pivot) * degreesPerSecond * Angles.ToRadians * Facing, 0);
        }
    }

    void StiffenLegs(float torque)
    {
        for (int i = NearThigh; i < limbs.Count; i++)
        {
            if (limbs[i].hingeJoint is not { } hinge || hinge == null) continue;
            hinge.MotorTorque = torque;
            hinge.UseMotor = torque > 0;
        }
    }

    /// <summary>The body stands, as far as it has legs.</summary>
    public void EnterFullControl()
    {
        if (noLegs || controlState == RagdollState.FullControl) return;
        controlState = RagdollState.FullControl;
        foreach (LimbScript limb in limbs)
        {
            if (limb.dismembered) continue;
            if (limb.rb != null) limb.rb.Simulated = false;
            limb.Owner.Layer = Layers.EntityStand;
        }
        gunTransform.Owner.Active = !weapon.dismembered;
        rb.Mass = baseWeight;
        coll.Active = true;
        if (characterScale < 1.5f) CrouchAsFarAsNeeded();
    }

    /// <summary>The box must not begin inside the ground, so a body that gets up starts from a crouch.</summary>
    void CrouchAsFarAsNeeded()
    {
        float legs = GetFullColliderSize().Y / 2;
        if (!PhysicsWorld.Raycast(Transform.Position, -Vector2.UnitY, legs, ground, out RayHit hit)) return;
        crouchAmount = Maths.Clamp01((legs - hit.Distance) / (CrouchDepth * characterScale));
        ResizeBox();
    }
}
