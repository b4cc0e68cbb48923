using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Mobile;
using Vornak.Player;
using Vornak.Tools.Levels;
using Vornak.Weapons;
using Vornak.World;
using static Vornak.Tests.Mobile.Fingers;

namespace Vornak.Tests.Mobile;

/// <summary>Two thumbs on the sticks, which now and then leave for a button.</summary>
sealed class FingerHands : Hands
{
    const int Tapping = 2;

    /// <summary>Aims without firing, and fires.</summary>
    const float Aiming = 0.6f, Firing = 1;

    /// <summary>Whoever has no gun and comes so near to an enemy, or to a crate with an enemy so near behind it, kicks.</summary>
    const float KickReach = 1.6f, BehindCrate = 4;

    readonly HashSet<string> held = [];

    /// <summary>The buttons that were needed.</summary>
    public HashSet<string> Tapped { get; } = [];

    public bool HasClimbed { get; private set; }

    Vector2 aim;
    int liftAt;

    bool Holds(string action) => held.Contains(action);

    public override void Hold(string action, bool isHeld)
    {
        if (isHeld) held.Add(action);
        else held.Remove(action);
    }

    public override void Tap(string action) => TapControl(action == "Jump" ? "JUMP" : "USE");

    void TapControl(string control)
    {
        if (liftAt > 0 || !Control(control).Owner.IsActive) return;
        Press(Tapping, control);
        Tapped.Add(control);
        liftAt = Time.FrameNumber + 3;
    }

    public override void Aim(Vector2 place) => aim = Maths.Normal(place - PlayerScript.player!.bodyScript.Transform.Position);

    static bool WantsToKick(BodyScript me)
    {
        BodyScript[] enemies = [.. Find.All<BodyScript>().Where(other => other.isAlive && other.team != me.team)];
        return enemies.Any(enemy => IsNear(enemy, me, KickReach))
            || Find.All<CrateScript>().Any(crate => IsNear(crate, me, KickReach) && enemies.Any(enemy => IsNear(enemy, crate, BehindCrate)));
    }

    static bool IsNear(Component thing, Component other, float distance) => Vector2.Distance(thing.Transform.Position, other.Transform.Position) < distance;

    public override void Move()
    {
        // A finger that came back in the same frame would have slid.
        if (Time.FrameNumber == liftAt) ScriptedInput.Lift(Tapping);
        else if (Time.FrameNumber > liftAt) liftAt = 0;
        if (PlayerScript.player == null) return;
        BodyScript me = PlayerScript.player.bodyScript;
        HasClimbed |= me.isClimbing;
        if (me.unarmed && me.Get<BodyWepPickup>()?.curDrop != null) TapControl("USE");
        else if (me.unarmed && WantsToKick(me)) TapControl("KICK");
        Vector2 way = new((Holds("MoveRight") ? 1 : 0) - (Holds("MoveLeft") ? 1 : 0), (Holds("MoveUp") ? 1 : 0) - (Holds("MoveDown") ? 1 : 0));
        Push(Left, "Move Stick", way);
        Push(Right, "Fire Stick", Holds("Fire") ? aim * Firing : held.Count > 0 ? aim * Aiming : Vector2.Zero);
    }

    /// <summary>Without a way the thumb rests beside the stick.</summary>
    static void Push(int finger, string name, Vector2 way)
    {
        TouchStick stick = Control(name).Get<TouchStick>()!;
        if (!stick.IsActive) return;
        bool holds = stick.pointer == finger;
        if (way == Vector2.Zero)
        {
            if (holds) ScriptedInput.Lift(finger);
            return;
        }
        // The stick comes to the finger, which then pushes it.
        Vector2 home = stick.Transform.Position;
        ScriptedInput.Touch(finger, holds ? home + way * stick.radius * stick.Transform.WorldScale.X : home);
    }

    public override void LetGo()
    {
        held.Clear();
        foreach (int finger in (int[])[Left, Right, Tapping]) ScriptedInput.Lift(finger);
        liftAt = 0;
    }
}
