namespace Vornak.Body;

// Entering and leaving water, and swimming.
public sealed partial class BodyScript
{
    /// <summary>Share of the running force in a stroke.</summary>
    const float StrokeShare = 0.6f;

    /// <summary>Legs that only hold the body up move as at this speed.</summary>
    const float TreadingPace = 4;

    /// <summary>Of head and trunk from a ceiling over the water: what is drawn of them is larger than what collides.</summary>
    const float CeilingDistance = 0.65f;

    /// <summary>Speed away from the ceiling, for each unit that they are too near.</summary>
    const float SinkingRate = 8;

    void LookForWater()
    {
        bool isUnder = false;
        headInWater = false;
        Vector2 waist = limbs[Pelvis].Transform.Position, head = headTransform.Position;
        foreach (BoxCollider water in waterCols)
        {
            if (water == null) continue;
            isUnder |= water.Contains(waist);
            if (!water.Contains(head)) continue;
            headInWater = true;
            break;
        }
        if (isUnder && !isInWater) EnterWater();
        else if (!isUnder && isInWater) LeaveWater();
        // Only a head under water breathes out bubbles.
        if (bubbles.IsPlaying == (headInWater && isAlive)) return;
        if (bubbles.IsPlaying) bubbles.Stop();
        else bubbles.Play();
    }

    void EnterWater()
    {
        isInWater = true;
        waterDripAmount = 1;
        EnterHalfControl();
    }

    void LeaveWater()
    {
        isInWater = false;
        waterDripAmount = 1;
        if (!IsConsc()) return;
        if (oxygen > BreathToStand)
        {
            EnterFullControl();
            if (upVector > 0.1f) rb.AddImpulse(new(0, 0.65f * jumpForce));
        }
        if (oxygen < 20)
            Sound.Play(Resources.Load<AudioClip>($"Sounds/gasp{Chance.Range(1, 3)}"), headTransform.Position,
                pitchShift: false, follow: headTransform, volume: 0.5f, pitch: gaspPitch);
    }

    void Swim(int direction, float limit)
    {
        if (health <= BodyHooks.DyingThreshold.Call(this)) return;
        Vector2 velocity = mainTorso.Velocity;
        Vector2 stroke = default;
        if (direction != 0 && velocity.X * direction < limit) stroke.X = direction;
        if (MathF.Abs(upVector) > 0.1f && velocity.Y * MathF.Sign(upVector) < limit) stroke.Y = upVector;
        if (stroke != default) limbs[Chest].rb.AddForce(stroke * StrokeShare * runForce * characterScale);
    }

    /// <summary>Torso, chest and kicking legs turn the way the body swims. Who swims nowhere treads water.</summary>
    void HoldSwimmingPose()
    {
        Vector2 goal = new(WantedDirection, upVector);
        bool isIdle = goal == default;
        if (isIdle) goal = Vector2.UnitY;
        float strength = isIdle ? 0.5f : Math.Min(0.2f * mainTorso.Velocity.Length(), 1);
        shockTime = 0.5f;
        KeepBelowCeiling(limbs[Head].rb);
        KeepBelowCeiling(limbs[Chest].rb);
        KeepBelowCeiling(mainTorso);
        swimDir = Maths.Normal(Maths.Lerp(swimDir, goal, 5 * Time.Delta));
        if (MathF.Abs(limbs[Head].rb.AngularVelocity) > 500)
            foreach (LimbScript limb in limbs) limb.rb.AngularVelocity = 0;
        if (swimDir == default) return;
        TurnTowards(mainTorso, swimDir, 0.35f * strength);
        TurnTowards(limbs[Chest].rb, swimDir, 0.35f * strength);
        if (isIdle) swimTime += TreadingPace * Time.Delta;
        float kick = 1.1f * swimTime;
        KickWater(NearThigh, kick, strength);
        KickWater(FarThigh, kick + MathF.PI, strength);
    }

    void KeepBelowCeiling(RigidBody limb)
    {
        float distance = CeilingDistance * characterScale;
        if (!PhysicsWorld.Raycast(limb.Position, Vector2.UnitY, distance, ground, out RayHit ceiling) || ceiling.Collider.HoldsFromAboveOnly) return;
        float most = SinkingRate * (ceiling.Distance - distance);
        if (limb.Velocity.Y > most) limb.Velocity = limb.Velocity with { Y = most };
    }

    /// <summary>The shin comes after the thigh and never bends forwards.</summary>
    void KickWater(int thigh, float phase, float strength)
    {
        float turn = 35 * MathF.Sin(phase), bend = 25 + 25 * MathF.Sin(phase - 1.2f);
        TurnTowards(limbs[thigh].rb, Angles.Turn(swimDir, turn), 0.33f * strength);
        TurnTowards(limbs[thigh + 1].rb, Angles.Turn(swimDir, turn - bend * Facing), 0.25f * strength);
    }

    static void TurnTowards(RigidBody limb, Vector2 direction, float torquePerDegree) =>
        limb.AddTorque(Angles.Between(limb.Transform.Up, direction) * torquePerDegree);
}
