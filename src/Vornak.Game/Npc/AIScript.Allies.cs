namespace Vornak.Npc;

// Those who fight for the player: they go along, aim where the player aims and fire when the player does.
public sealed partial class AIScript
{
    const float FollowingDistance = 1.5f, NearEnough = 0.5f;

    /// <summary>No jump leads through the floor to a leader who is so much lower.</summary>
    const float Storey = 2;

    void FollowPlayer()
    {
        BodyScript leader = PlayerScript.player!.bodyScript;
        Vector2 way = leader.Transform.Position - body.Transform.Position;
        float ahead = way.X;
        bool isRightOf = IsOnRightSideOfPlayer();
        bool isAbove = way.Y < -Storey;
        if (!IsClear(body.Transform.Position, leader.Transform.Position) && !isAbove || leader.isClimbing) body.Jump();
        else ahead += isRightOf ? FollowingDistance : -FollowingDistance;

        body.CurrentState = isRightOf && ahead < -NearEnough ? EntityState.MoveLeft
            : !isRightOf && ahead > NearEnough ? EntityState.MoveRight : EntityState.Idle;
        // Nobody waits on somebody's shoulders.
        if (body.CurrentState == EntityState.Idle && body.standingRb?.Get<BodyScript>() != null)
            body.CurrentState = isRightOf ? EntityState.MoveRight : EntityState.MoveLeft;
        body.isCrouching = leader.crouchAmount > 0.5f;
        if (way.Y > 0.5f && MathF.Abs(way.X) > 2)
        {
            body.Jump();
            body.upVector = 1;
        }
        if (way.Y < 1) body.DropLedge();
        AimWith(leader);
    }

    void AimWith(BodyScript leader)
    {
        Vector2 goal = leader.targetLookPos;
        Face(goal.X);
        body.targetLookPos = goal;
        body.armRotation = body.ArmAngleTo(goal);
        if (PlayerScript.player!.HoldsTrigger) body.Shoot();
        if (weapon.ammo < 1) weapon.ReloadWeapon();
    }
}
