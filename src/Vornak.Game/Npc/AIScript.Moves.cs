namespace Vornak.Npc;

// Where it goes in a fight: to the distance at which it likes to shoot, after whoever hides, or away.
public sealed partial class AIScript
{
    /// <summary>It stops so near to where it wants to be, and moves on when it is so much further away: else it would only tremble.</summary>
    const float MoveUpTo = 0.3f, MoveOn = 1.2f;

    /// <summary>Seconds of running against something after which it jumps, and after which it leaves that for a while.</summary>
    const float StuckTime = 0.5f, Persistence = 2, BreakTime = 3;

    /// <summary>For how long it has got nowhere, and seconds left in which it has had enough of that.</summary>
    float blockedTime, pauseTime;

    void JumpAbout()
    {
        bool isBlocked = body.CurrentState != EntityState.Idle && timeWasStill > 0;
        blockedTime = isBlocked ? blockedTime + Time.Delta : 0;
        bool isStuck = blockedTime > StuckTime;
        jumpTimeLeft -= (body.isClimbing || isFriendInWay ? 4 : 1) * Time.Delta;
        if (jumpTimeLeft >= 0 && !isStuck) return;
        if (isStuck || (body.isCrouching ? !seesPlayer && MathF.Abs(lastSeen.X - X) > 1 : seesPlayer)) body.Jump();
        jumpTimeLeft = Chance.Range(timeBetweenJumpMin, timeBetweenJumpMax);
    }

    void Move(BodyScript target)
    {
        if (blockedTime > Persistence) pauseTime = BreakTime;
        pauseTime -= Time.Delta;
        if (body.isCrouching || pauseTime > 0) body.CurrentState = EntityState.Idle;
        else if (shunned != null) Shun(shunned);
        else if (IsRetreating) Go(toTheRight: IsOnRightSideOfPlayer());
        else if (seesPlayer && target.stamina > 0) KeepDistance(WantedPlace(target) - X);
        else if (MathF.Abs(lastSeen.X - X) > 1) Go(toTheRight: !IsOnRightSideOfPlayer());
        else body.CurrentState = EntityState.Idle;
    }

    bool IsRetreating => weapon.dismembered || body.health <= retreatHealth && !DoReloadRetreat();

    /// <summary>Nothing about its weapon makes it keep away.</summary>
    public bool DoReloadRetreat() => !weapon.isReloading || dontRetreatReload;

    void KeepDistance(float way)
    {
        bool isResting = body.CurrentState == EntityState.Idle;
        if (MathF.Abs(way) > MoveUpTo + (isResting ? MoveOn * weapon.stats.aiDistanceMult : 0)) Go(toTheRight: way > 0);
        else body.CurrentState = EntityState.Idle;
    }

    float WantedPlace(BodyScript target)
    {
        float sway = wantedDistanceDeviation * MathF.Sin(wantedDistanceSpeed * (float)Time.Now + randomOffset);
        float distance = (wantedDistance + distanceOffset + sway) * weapon.stats.aiDistanceMult;
        return target.Transform.Position.X + (IsOnRightSideOfPlayer() ? distance : -distance);
    }
}
