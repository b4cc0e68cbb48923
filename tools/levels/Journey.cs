using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Npc;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Tools.Levels;

/// <summary>
/// Plays a mission without a window and walks its way with the player's own keys. Nobody else is there and nothing explodes:
/// it shows whether the place itself lets the player through.
/// </summary>
sealed class Journey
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

    static BodyScript Me => PlayerScript.player!.bodyScript;
    static Vector2 Feet => Me.Transform.Position - new Vector2(0, Middle);
    static int Ground => Layers.Mask(Layers.Ground);

    float lastJump;

    /// <summary>To the other side after a jump off a wall, until the next wall or the ground; else 0.</summary>
    int offWall;

    public float Seconds { get; private set; }

    /// <summary>It has ended the mission.</summary>
    public static bool HasFinished => MissionManager.main!.finished;

    /// <summary>What stopped it, or null.</summary>
    public string? Walk(Mission mission)
    {
        Chance.Seed(1);
        SceneLoader.Ensure().LoadScene(mission.Scene);
        while (SceneLoader.main!.isLoading) Frame();
        foreach (AIScript brain in Find.All<AIScript>(includeInactive: true))
            if (Me.GetInParents<AIScript>() != brain) brain.Owner.Remove();
        foreach (CrateScript thing in Find.All<CrateScript>(includeInactive: true))
            if (thing.breakType == CrateScript.BreakType.Explode) thing.Owner.Remove();
        MissionManager.main!.killAmount = MissionManager.main.totalEnemyCount;
        Wait(1);
        Seconds = 0;
        string? fault = null;
        foreach (Step step in mission.Way)
        {
            if (step.Place is { } place && !Go(place)) fault = $"no way to {place}: it ends at {Feet}";
            if (step.Presses) ScriptedInput.Tap(PlayerScript.player!.keys["Use"]);
            Wait(step.Pause);
            if (fault != null) break;
        }
        ScriptedInput.Reset();
        return fault;
    }

    void Frame()
    {
        Loop.RunFrame(FrameLength);
        Seconds += FrameLength;
    }

    void Wait(float seconds)
    {
        for (float end = Seconds + seconds; Seconds < end;) Frame();
    }

    static void Hold(string action, bool isHeld)
    {
        Key key = PlayerScript.player!.keys[action];
        if (isHeld) ScriptedInput.Hold(key);
        else ScriptedInput.Release(key);
    }

    /// <summary>Runs towards a place on the ground, and jumps, climbs and swims where that is needed.</summary>
    bool Go(Vector2 place)
    {
        float atMost = Seconds + 4 + Vector2.Distance(Feet, place) * 0.7f, blocked = 0;
        bool isThere = false;
        while (!isThere && !HasFinished && Seconds < atMost)
        {
            BodyScript me = Me;
            Vector2 way = place - Feet;
            if (me.grounded) offWall = 0;
            int side = offWall != 0 ? offWall : MathF.Abs(way.X) < 0.12f ? 0 : MathF.Sign(way.X);
            Steer(way, side);
            blocked = side != 0 && MathF.Abs(me.rb.Velocity.X) < 0.7f ? blocked + FrameLength : 0;
            if (Seconds > lastJump + JumpPause && WantsToJump(way, side, blocked))
            {
                lastJump = Seconds;
                ScriptedInput.Tap(PlayerScript.player!.keys["Jump"]);
            }
            Frame();
            way = place - Feet;
            isThere = me.grounded && MathF.Abs(way.X) < 0.35f && way.Y is < 0.5f and > -Crate;
        }
        Steer(Vector2.Zero, 0);
        return isThere || HasFinished;
    }

    static void Steer(Vector2 way, int side)
    {
        Hold("MoveRight", side > 0);
        Hold("MoveLeft", side < 0);
        Hold("MoveUp", way.Y > (Me.isInWater ? 0 : WorthClimbing) && !Me.isClimbing);
        Hold("MoveDown", Me.isClimbing ? way.Y < WorthClimbing : Me.isInWater && way.Y < -0.5f);
        // Backwards it runs slower.
        ScriptedInput.Point(Camera.Main!.WorldToScreen(Me.Transform.Position + new Vector2(side >= 0 ? 4 : -4, 0)));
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
        bool hasGap = way.Y > -1 && side != 0 && !Meets(at + new Vector2(side * 0.45f, -0.5f), -Vector2.UnitY, 1.2f);
        bool runsUpWall = way.Y > TooHigh && MathF.Abs(me.rb.Velocity.X) > 6 && Meets(at, ahead, 1.3f);
        return blocked > 0.15f || hasGap || runsUpWall || way.Y > 0.6f && way.Y > MathF.Abs(way.X);
    }

    static bool Meets(Vector2 from, Vector2 direction, float length) => PhysicsWorld.Raycast(from, direction, length, Ground, out _);
}
