using System.Numerics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Mobile;

namespace Vornak.Tests.Mobile;

/// <summary>Fingers that know the controls on the screen by their words.</summary>
static class Fingers
{
    public const int Left = 0, Right = 1;

    /// <summary>From now on the game is played by touch alone.</summary>
    public static void Bring()
    {
        Device.IsMobile = true;
        ScriptedInput.Touch(9, GameWindow.Size / 2);
        ScriptedInput.Lift(9);
    }

    /// <summary>On a floor with these things, with the controls on the screen.</summary>
    public static void Begin(params LevelPart[] parts)
    {
        Bring();
        Played.BeginOnFloor(parts);
        Played.Run(0.3f);
    }

    public static Box Control(string name) =>
        Find.All<VornakMobileControls>().Single().GetAllInChildren<Box>(includeInactive: true).First(box => box.Owner.Name == name);

    public static Vector2 MiddleOf(string name) => Control(name).Transform.PointToWorld(Control(name).Area.Centre);

    public static void Press(int finger, string control)
    {
        Assert.True(Control(control).Owner.IsActive, control + " is not on the screen");
        ScriptedInput.Touch(finger, MiddleOf(control));
    }

    /// <summary>Short enough to be no long press.</summary>
    public static void Tap(int finger, string control, float seconds = 0.06f)
    {
        Press(finger, control);
        Played.Run(seconds);
        ScriptedInput.Lift(finger);
        Played.Run(0.04f);
    }

    /// <summary>Puts a finger on a stick and pushes it so far, 1 being the rim.</summary>
    public static void Lean(int finger, string stick, Vector2 way)
    {
        Vector2 middle = MiddleOf(stick);
        Press(finger, stick);
        Loop.RunFrame(0.02f);
        ScriptedInput.Touch(finger, middle + way * Control(stick).Get<TouchStick>()!.radius * Control(stick).Transform.WorldScale.X);
        Loop.RunFrame(0.02f);
    }
}
