/*
 * Steers a character on screen while it has no fight. Idle settles the gaze first, then the
 * movement, where a vehicle goes before wandering. Both share targetX: LookAtNoise may move the
 * goal to which Wander then walks.
 */
namespace Vornak.Npc;

// Without anybody to fight it wanders about, and looks where it heard something.
public sealed partial class AIScript
{
    const float WanderPause = 4, WanderDistance = 3, NearTarget = 0.3f;

    /// <summary>Degrees at which a lowered weapon points.</summary>
    const float Lowered = 45;

    void Idle()
    {
        body.isWalking = true;
        body.upVector = 1;
        if (customLookTime < 0)
        {
            body.targetLookPos = body.headTransform.Position + new Vector2(body.Facing, 0);
            LowerWeapon();
        }
        else LookAtNoise();
        if (body.inVehicle || wantedVehicle != null) GetAway();
        else if (moveIdle) Wander();
        else body.CurrentState = EntityState.Idle;
    }

    void LowerWeapon() => body.armRotation = -Lowered * body.Facing;

    void LookAtNoise()
    {
        // The point follows the object. Seen from X 0, one at X 2 and 4 higher sets targetX to -3.
        if (customLookTrans != null)
        {
            customLookPos = customLookTrans.Position;
            // To see what is high up it steps back.
            if (customLookPos.Y > body.Transform.Position.Y + 3) targetX = customLookPos.X + (IsPosOnRightSide(customLookPos.X) ? -5 : 5);
        }
        body.targetLookPos = customLookPos;
        Face(customLookPos.X);
        if (alerted) body.armRotation = body.ArmAngleTo(customLookPos);
        else LowerWeapon();
    }

    void Wander()
    {
        timeBetweenChangeX -= Time.Delta;
        if (timeBetweenChangeX < 0)
        {
            timeBetweenChangeX = WanderPause;
            // Measured from startX, not from here, so its strolls never add up to a long way.
            targetX = startX + Chance.Range(-WanderDistance, WanderDistance);
            timeWasStill = 0;
        }
        if (shunned != null)
        {
            Shun(shunned);
            // Drops the old goal, which might lead straight back once nothing is shunned.
            targetX = X;
        }
        else if (MathF.Abs(targetX - X) > NearTarget)
        {
            Go(toTheRight: !IsOnRightSideOfTarget());
            if (customLookTime < 0) Face(targetX);
            // After half a second without progress it jumps if alerted, else gives the goal up
            // until the next draw.
            if (timeWasStill <= 0.5f) return;
            if (alerted) body.Jump();
            else targetX = X;
        }
        else body.CurrentState = EntityState.Idle;
    }

    void Shun(Transform place) => Go(toTheRight: X > place.Position.X);
}
