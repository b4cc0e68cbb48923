using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Mobile;
using Vornak.Player;
using Vornak.Tools.Levels;
using static Vornak.Tests.Mobile.Fingers;

namespace Vornak.Tests.Mobile;

public sealed class TrainingTests
{
    static BodyScript Me => PlayerScript.player!.bodyScript;

    /// <summary>With all its guards awake, the weapons that lie there, and one death on the way.</summary>
    [Fact]
    public void Basic_Training_is_finished_with_fingers_alone()
    {
        Bring();
        (_, Mission mission) = LevelScript.Read(Path.Combine(Resources.Folder, "levels", "tutorial1.level"));
        FingerHands hands = new();
        bool hasGun = false, hasSwapped = false;
        Journey journey = new()
        {
            Fights = true, IsMortal = true, Hands = hands,
            Reached = place =>
            {
                if (place == new Vector2(62, 0)) hasGun = Me.weapon.stats.name == "Pistol";
                if (place != new Vector2(20, -6)) return;
                hands.LetGo();
                hasSwapped = GoOnInAnother();
            },
        };
        string? fault = journey.Walk(mission);
        Assert.True(fault == null && Journey.HasFinished, fault + journey.FightReport);
        Assert.Equal((true, true), (hasGun, hasSwapped));
        Assert.Equal(["JUMP", "KICK", "USE"], hands.Tapped.Order());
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
