using Vornak.Body;
using Vornak.Creatures;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Npc;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Tools.Levels;

/// <summary>
/// Plays a mission without a window and walks its way with the player's own keys. Nobody else is there and nothing explodes:
/// it shows whether the place itself lets the player through.
/// </summary>
sealed partial class Journey
{
    const float FrameLength = 1 / 60f;

    /// <summary>Height of the body's middle above its feet.</summary>
    const float Middle = 0.9f;

    /// <summary>Higher than a ledge that a body gets hold of by a jump from below.</summary>
    const float TooHigh = 2.9f;

    /// <summary>So much higher it may stand: on a thing that has come there.</summary>
    const float Crate = 1.2f;

    /// <summary>Ledges at which it takes hold by the way and that lead no higher are let go.</summary>
    const float WorthClimbing = 0.5f;

    /// <summary>Seconds between two jumps.</summary>
    const float JumpPause = 0.25f;

    /// <summary>Seconds in which a jump goes up, also through platforms, which only seem to hold it.</summary>
    const float JumpTime = 0.5f;

    /// <summary>Seconds after which it stops shooting at a thing that won't break.</summary>
    const float ShootingTime = 20;

    const int Attempts = 3;

    /// <summary>Seconds to wait until a lift comes, where there is nothing to stand on.</summary>
    const float LiftTime = 3;

    /// <summary>Seconds before another try, so that what moves on a beat stands elsewhere.</summary>
    const float AnotherMoment = 0.7f;

    static BodyScript Me => PlayerScript.player!.bodyScript;
    static Vector2 Feet => Me.Transform.Position - new Vector2(0, Middle);
    static int Ground => Layers.Mask(Layers.Ground);

    float lastJump;

    /// <summary>To the other side after a jump off a wall, until the next wall or the ground; else 0.</summary>
    int offWall;

    public float Seconds { get; private set; }

    public Hands Hands { get; init; } = new();

    /// <summary>What else there is to do at a place of the way.</summary>
    public Action<Vector2>? Reached { get; init; }

    /// <summary>It has ended the mission.</summary>
    public static bool HasFinished => MissionManager.main!.finished;

    /// <summary>What stopped it, or null. Like any player it may die of a bad jump, and begins again.</summary>
    public string? Walk(Mission mission)
    {
        string? fault = null;
        for (int attempt = 1; attempt <= Attempts && (fault = WalkOnce(mission, attempt)) != null; attempt++) { }
        return fault;
    }

    string? WalkOnce(Mission mission, int attempt)
    {
        Chance.Seed(attempt);
        SceneLoader.Ensure().LoadScene(mission.Scene);
        while (SceneLoader.main!.isLoading) Frame();
        if (!Fights) RemoveOthers();
        foreach (CrateScript thing in Find.All<CrateScript>(includeInactive: true))
            if (thing.breakType == CrateScript.BreakType.Explode) thing.Owner.Remove();
        Wait(attempt);
        if (Fights && !IsMortal) Arm();
        (Seconds, lastJump, offWall) = (0, 0, 0);
        string? fault = null;
        for (int i = 0; i < mission.Way.Count && fault == null; i++)
        {
            Step step = mission.Way[i];
            if (step.Place is { } place && !Go(place) && !TryAgain(mission.Way, i)) fault = $"no way to {place}: it ends at {Feet}";
            if (fault == null && step.Place is { } reached) Reached?.Invoke(reached);
            if (fault == null && step.Target is { } target && !Clear(target)) fault = $"what stands at {target} bears all shots";
            if (step.Presses) Hands.Tap("Use");
            Wait(step.Pause);
        }
        Hands.LetGo();
        return fault;
    }

    static void RemoveOthers()
    {
        foreach (AIScript brain in Find.All<AIScript>(includeInactive: true))
            if (Me.GetInParents<AIScript>() != brain) brain.Owner.Remove();
        foreach (DroneScript drone in Find.All<DroneScript>(includeInactive: true)) drone.Owner.Remove();
        MissionManager.main!.killAmount = MissionManager.main.totalEnemyCount;
    }

    /// <summary>After a missed jump: from the place before the last one, or from one before that, and at another moment.</summary>
    bool TryAgain(List<Step> way, int missed)
    {
        for (int from = missed - 1, tries = 0; from >= 0 && tries < 3 && Me.isAlive; from--)
        {
            if (way[from].Place == null) continue;
            tries++;
            Wait(AnotherMoment);
            if (way[from..(missed + 1)].All(GoAndWait)) return true;
        }
        return false;

        bool GoAndWait(Step step)
        {
            bool isThere = step.Place is not { } place || Go(place);
            Wait(step.Pause);
            return isThere;
        }
    }

    void Frame()
    {
        Hands.Move();
        Loop.RunFrame(FrameLength);
        if (Fights && !SceneLoader.main!.isLoading) Survive();
        Seconds += FrameLength;
    }

    void Wait(float seconds)
    {
        for (float end = Seconds + seconds; Seconds < end;)
        {
            Shoots();
            Frame();
        }
    }

    /// <summary>Runs towards a place on the ground, and jumps, climbs and swims where that is needed.</summary>
    bool Go(Vector2 place)
    {
        for (float end = Seconds + LiftTime; Seconds < end && !Me.isInWater && !Meets(place + new Vector2(0, 0.5f), -Vector2.UnitY, Crate);) Frame();
        float atMost = Seconds + 4 + Vector2.Distance(Feet, place) * 0.7f, blocked = 0;
        bool isThere = false;
        while (!isThere && !HasFinished && Me.isAlive && Seconds < atMost)
        {
            BodyScript me = Me;
            if (me.grounded && !StandsOnTrap() && Shoots())
            {
                Steer(Vector2.Zero, 0, aims: false);
                Frame();
                atMost += FrameLength;
                continue;
            }
            Vector2 way = place - Feet;
            if (me.grounded) offWall = 0;
            int side = offWall != 0 ? offWall : MathF.Abs(way.X) < 0.12f ? 0 : MathF.Sign(way.X);
            Steer(way, side);
            blocked = side != 0 && MathF.Abs(me.rb.Velocity.X) < 0.7f ? blocked + FrameLength : 0;
            if (Seconds > lastJump + JumpPause && WantsToJump(way, side, blocked))
            {
                lastJump = Seconds;
                Hands.Tap("Jump");
            }
            Frame();
            way = place - Feet;
            isThere = me.grounded && (me.rb.Velocity.Y < 1 || Seconds > lastJump + JumpTime) && MathF.Abs(way.X) < 0.35f && way.Y is < 0.5f and > -Crate;
        }
        Steer(Vector2.Zero, 0);
        return isThere || HasFinished;
    }

    /// <summary>Shoots away what stands at a place.</summary>
    bool Clear(Vector2 target)
    {
        for (float end = Seconds + ShootingTime; Seconds < end && IsTaken();)
        {
            Me.weapon.ammo = Me.weapon.stats.magSize;
            Hands.Aim(target);
            Hands.Hold("Fire", Seconds % (2 * Burst) < Burst);
            Frame();
        }
        Hands.Hold("Fire", false);
        return !IsTaken();

        bool IsTaken() => PhysicsWorld.OverlapCircle(target, 0.1f, Ground) != null;
    }

    void Steer(Vector2 way, int side, bool aims = true)
    {
        Hands.Hold("MoveRight", side > 0);
        Hands.Hold("MoveLeft", side < 0);
        Hands.Hold("MoveUp", way.Y > (Me.isInWater ? 0 : WorthClimbing) && !Me.isClimbing);
        Hands.Hold("MoveDown", Me.isClimbing ? way.Y < WorthClimbing : Me.isInWater && way.Y < -0.5f);
        // Backwards it runs slower.
        if (aims) Hands.Aim(Me.Transform.Position + new Vector2(side >= 0 ? 4 : -4, 0));
    }

    bool WantsToJump(Vector2 way, int side, float blocked)
    {
        BodyScript me = Me;
        Vector2 at = me.Transform.Position, ahead = new(side, 0);
        if (me.isClimbing) return way.Y > WorthClimbing;
        if (me.isInWater) return blocked > 0.2f;
        if (!me.grounded)
        {
            // Where the wall ends it takes hold of the ledge instead.
            int wall = MathF.Sign(me.lastBigHitVel);
            if (way.Y < (offWall == 0 ? 1.5f : -0.3f) || me.wallJumpTime < 0 || me.rb.Velocity.Y > 3 || !Meets(at + new Vector2(0, 0.8f), new(wall, 0), 0.6f)) return false;
            offWall = -wall;
            return true;
        }
        bool hasGap = way.Y > -1 && side != 0 && !HasFloor(0.45f) && !HasFloor(0.8f);
        bool runsUpWall = way.Y > TooHigh && MathF.Abs(me.rb.Velocity.X) > 6 && Meets(at, ahead, 1.3f);
        return blocked > 0.15f || hasGap || runsUpWall || way.Y > 0.6f && way.Y > MathF.Abs(way.X);

        // It runs over narrow gaps.
        bool HasFloor(float farther) => Meets(at + new Vector2(side * farther, -0.5f), -Vector2.UnitY, 1.2f);
    }

    static bool Meets(Vector2 from, Vector2 direction, float length) => PhysicsWorld.Raycast(from, direction, length, Ground, out _);
}
