using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Mobile;
using Vornak.Player;
using Vornak.Tools.Levels;
using Vornak.World;
using static Vornak.Tests.Mobile.Fingers;

namespace Vornak.Tests.Mobile;

public sealed class TrainingTests
{
    /// <summary>Units around a sign in which stands what it speaks of.</summary>
    const float Near = 4;

    /// <summary>Units that whoever comes running needs to stand.</summary>
    const float RunOut = 5;

    /// <summary>The way through the last room, which somebody else takes.</summary>
    const int LastPlaces = 8;

    static BodyScript Me => PlayerScript.player!.bodyScript;

    /// <summary>With all its guards awake, the weapons that lie there, and one death on the way.</summary>
    [Fact]
    public void Basic_Training_is_finished_with_fingers_alone()
    {
        Bring();
        (Level level, Mission mission) = LevelScript.Read(Path.Combine(Resources.Folder, "levels", "tutorial1.level"));
        // Under its sign lifting is learnt in front of the crates; the way itself stops beside them.
        Vector2 sign = level.parts.Single(static p => p.path == "Building/Text" && p.team.Contains("lift")).pos;
        int lesson = mission.Way.FindIndex(step => step.Place is { } place && Vector2.Distance(place, sign) < Near);
        Vector2 beforeSign = new(sign.X + RunOut, mission.Way[lesson].Place!.Value.Y);
        mission.Way[lesson] = new(beforeSign);

        FingerHands hands = new();
        bool hasFired = false, hasLifted = false, hasSwapped = false;
        Journey journey = new()
        {
            Fights = true, IsMortal = true, Hands = hands,
            Reached = place =>
            {
                // Not even stray shots open the way.
                foreach (CrateScript crate in CratesNear(sign)) crate.health = float.MaxValue;
                if (place == beforeSign)
                {
                    hands.LetGo();
                    Played.Run(1);
                    hasFired = WalkUpTo(sign.X);
                    hasLifted = LiftTheWayFree(sign);
                }
                else if (place == mission.Way[^LastPlaces].Place)
                {
                    hands.LetGo();
                    hasSwapped = GoOnInAnother();
                }
            },
        };
        string? fault = journey.Walk(mission);
        Assert.True(fault == null && Journey.HasFinished, fault + journey.FightReport);
        Assert.Equal((true, true, true, true), (hands.HasClimbed, hasFired, hasLifted, hasSwapped));
        Assert.Equal(["JUMP", "KICK", "USE"], hands.Tapped.Order());
    }

    static CrateScript[] CratesNear(Vector2 place) =>
        [.. Find.All<CrateScript>().Where(crate => Vector2.Distance(crate.Transform.Position, place) < Near)];

    /// <summary>Slowly, and firing behind itself with the other thumb.</summary>
    /// <returns>Whether a shot fell on the way.</returns>
    static bool WalkUpTo(float x)
    {
        int side = MathF.Sign(x - Me.Transform.Position.X), loaded = Me.weapon.ammo;
        bool hasFired = false;
        Lean(Left, "Move Stick", new(0.3f * side, 0));
        Lean(Right, "Fire Stick", new(-side, 0));
        for (int i = 0; i < 250 && MathF.Abs(x - Me.Transform.Position.X) > 0.5f; i++)
        {
            Loop.RunFrame(0.02f);
            hasFired |= Me.weapon.ammo < loaded;
            loaded = Me.weapon.ammo;
        }
        ScriptedInput.Lift(Left);
        ScriptedInput.Lift(Right);
        Played.Run(0.5f);
        return hasFired;
    }

    /// <summary>Pulls the crates, one after the other, through the doorway that they fill. No shot helps.</summary>
    static bool LiftTheWayFree(Vector2 sign)
    {
        CrateScript[] crates = CratesNear(sign);
        float doorway = crates[0].Transform.Position.X;
        int loaded = Me.weapon.ammo;
        IEnumerable<CrateScript> inWay() => crates.Where(crate => MathF.Abs(crate.Transform.Position.X - doorway) < 1);
        // What the fight has left may lie before them and comes first.
        for (int i = 0; i < 8 && inWay().MaxBy(static crate => crate.Transform.Position.Y) is { } upper; i++) Pull(upper.Transform.Position);
        return !inWay().Any() && Me.weapon.ammo >= loaded;
    }

    /// <summary>Aims there with the stick, and leads what TK takes a few units past that place.</summary>
    static void Pull(Vector2 place)
    {
        Vector2 way = Maths.Normal(place - Me.Transform.Position);
        Lean(Right, "Fire Stick", 0.6f * way);
        Played.Run(0.1f);
        ScriptedInput.Lift(Right);
        Played.Run(0.1f);
        Press(Right, "TK");
        for (int i = 1; i <= 100; i++)
        {
            ScriptedInput.Touch(Right, MiddleOf("TK") + new Vector2(way.X * 2 * i, 0));
            Loop.RunFrame(0.02f);
        }
        ScriptedInput.Lift(Right);
        Played.Run(0.5f);
    }

    /// <summary>Whoever dies taps on somebody in the picture, or chooses him from the list.</summary>
    static bool GoOnInAnother()
    {
        BodyScript before = Me;
        before.Death();
        Played.Run(2);
        if (VornakMobileControls.FindSwapTargets(visibleOnly: true).FirstOrDefault() is { } seen)
        {
            ScriptedInput.Touch(Right, Camera.Main!.WorldToScreen(seen.mainTorso.Transform.Position));
            Played.Run(0.06f);
            ScriptedInput.Lift(Right);
        }
        else
        {
            Tap(Right, "Swap List Button");
            Tap(Right, "Swap Entry");
        }
        Played.Run(1);
        return Me != before && Me.isAlive;
    }
}
