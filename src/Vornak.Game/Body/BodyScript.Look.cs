namespace Vornak.Body;

// What moves on the body by itself in a physics step: gaze, laser, tail, and the noise of sliding along.
public sealed partial class BodyScript
{
    const float MostHeadTurn = 70;

    static readonly int laserStops = Layers.Mask(Layers.Entity, Layers.EntityStand, Layers.Ground, Layers.Default);
    static readonly List<RayHit> rayHits = [];

    void AimHead()
    {
        if (!IsConsc()) return;
        LimbScript head = limbs[Head];
        Vector2 target = customLook ? customLookPos : weapon.isReloading ? weapon.Transform.Position : targetLookPos;
        Vector2 toTarget = target - head.rb.Position;
        float angle = isRight ? Angles.Of(toTarget) : Angles.Of(toTarget) + 180;
        if (controlState == RagdollState.HalfControl && shockTime > RisingTime)
        {
            bool isInFront = Vector2.Dot(Maths.Normal(toTarget), head.Transform.Right) * Facing > 0.3f;
            // Swimmers who looked back would turn their heads into the water.
            if (isInFront || !isInWater) head.rb.TurnTo(Angles.Lerp(head.rb.Rotation, angle, isInFront ? 0.24f : 0.1f));
            return;
        }
        float turn = Math.Clamp(Angles.Wrap180(angle), -MostHeadTurn, MostHeadTurn);
        if (stamina / maxHealth < 0.5f) turn -= (MathF.Sin(4 * (float)Time.Now) + 1) * 15 * Facing;
        head.bonusRot = Maths.Lerp(head.bonusRot, 0.6f * turn, 5.5f * Time.Delta);
    }

    void MeasureLaser()
    {
        if (wepLaserLine == null || wepLaser == null) return;
        Vector2 direction = wepLaserLine.Transform.Right * Facing;
        PhysicsWorld.RaycastAll(wepLaser.Transform.Position, direction, 999, laserStops, rayHits);
        if (rayHits.Count == 0) wepLaserLine.Points[1] = new(999, 0);
        foreach (RayHit hit in rayHits)
        {
            if (hit.Collider == coll || hit.Object.Tag == "Zone") continue;
            wepLaserLine.Points[1] = new(hit.Distance / ((characterScale - 1) * 0.45f + 1), 0);
            return;
        }
    }

    void FadeScrapeSound()
    {
        float speed = lastMoveDir.Length();
        bool isSliding = controlState != RagdollState.FullControl && speed > 1 && LimbTouchingGround();
        scrapeSource.Volume = isSliding
            ? Math.Clamp(scrapeSource.Volume + 4 * Time.Delta, 0, 0.08f * Math.Max(speed, actualVelocity()))
            : Maths.Clamp01(scrapeSource.Volume - 4 * Time.Delta);
    }

    /// <summary>A healthy body at ease wags: twice a second its tail segments get a push towards the next pose.</summary>
    void WagTail()
    {
        if (!IsConsc() || controlState != RagdollState.FullControl || !grounded || stamina / maxHealth <= 0.5f || oxygen <= 20)
        {
            tailForceGen = 0;
            return;
        }
        tailForceGen = Maths.Clamp01(tailForceGen + Time.Delta);
        tailBobTime += Time.Delta * tailBobSpeed * (isCrouching ? 0.5f : 1);
        if (tailForceGen <= 0.5f) return;
        float behind = isRight ? 0 : 180;
        for (int i = 0; i < tailBases.Count; i++)
        {
            float phase = tailBobTime + (i < 3 ? 0 : 2) - (i % 3 == 2 ? 1.35f : 0);
            float goal = behind + (Maths.PingPong(phase, 2) - 1) * 50;
            RigidBody segment = tailBases[i];
            // A flick that swings on, not a turn that ends with the step.
            segment.AngularVelocity = Angles.Between(segment.Rotation, goal) * 4 * tailBobForce * tailForceGen;
        }
        tailForceGen = 0;
    }
}
