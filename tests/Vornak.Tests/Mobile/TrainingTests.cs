using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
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
    static BodyScript Me => PlayerScript.player!.bodyScript;

    /// <summary>With all its guards awake, one life, and the weapons that lie there.</summary>
    [Fact]
    public void Basic_Training_is_finished_with_fingers_alone()
    {
        Bring();
        (_, Mission mission) = LevelScript.Read(Path.Combine(Resources.Folder, "levels", "tutorial1.level"));
        FingerHands hands = new();
        HashSet<string> learnt = [];
        void Learn(string ability, Func<bool> lesson)
        {
            hands.LetGo();
            Played.Run(0.1f);
            if (lesson()) learnt.Add(ability);
        }
        Journey journey = new()
        {
            Fights = true, IsMortal = true, Hands = hands,
            Reached = place =>
            {
                if (place == new Vector2(62, 6)) Learn("lift", LiftCrate);
                if (place == new Vector2(62, 6)) Learn("kick", KickCrate);
                // The hands take what they find while they have nothing.
                if (place == new Vector2(62, 0)) Learn("use", static () => Me.weapon.stats.name == "Pistol");
                if (place == new Vector2(20, -6)) Learn("swap", GoOnInAnother);
            },
        };
        string? fault = journey.Walk(mission);
        Assert.True(fault == null && Journey.HasFinished, fault + journey.FightReport);
        Assert.Equal(["lift", "kick", "use", "swap"], learnt);
    }

    static CrateScript NearestCrate() => Find.All<CrateScript>().MinBy(static crate => Vector2.Distance(crate.Transform.Position, Me.Transform.Position))!;

    static bool KickCrate()
    {
        CrateScript crate = NearestCrate();
        float from = crate.Transform.Position.X;
        for (int i = 0; i < 200 && Me.Transform.Position.X < from - 1.1f; i++) Lean(Left, "Move Stick", new(1, 0));
        ScriptedInput.Lift(Left);
        Played.Run(0.4f);
        Tap(Right, "KICK");
        Played.Run(1);
        return crate.Transform.Position.X > from + 0.5f;
    }

    /// <summary>A tap points at the crate, then the finger on the button leads it up.</summary>
    static bool LiftCrate()
    {
        ScriptedInput.Touch(Right, Camera.Main!.WorldToScreen(NearestCrate().Transform.Position));
        Played.Run(0.06f);
        ScriptedInput.Lift(Right);
        Played.Run(0.06f);
        Press(Right, "TK");
        Played.Run(0.1f);
        if (PlayerScript.player!.levit.currentlyLevitating is not { } held) return false;
        float low = held.Transform.Position.Y;
        for (int i = 0; i < 50; i++)
        {
            ScriptedInput.Touch(Right, MiddleOf("TK") + new Vector2(0, 1.5f) * i);
            Loop.RunFrame(0.02f);
        }
        bool isUp = held.Transform.Position.Y > low + 0.4f;
        ScriptedInput.Lift(Right);
        Played.Run(1);
        return isUp;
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
