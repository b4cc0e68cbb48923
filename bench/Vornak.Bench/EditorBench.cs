/*
 * Measures the processor's share of an editor frame while the mouse drags one part of a large
 * level. The level comes from LevelBench.Town. Whole frames are timed before a window is open;
 * then frames are shown in a window, but only the collecting times of Stage and Canvas count. The
 * sum of both medians is reported.
 */
using System.Numerics;
using Vornak.Editor;
using Vornak.Engine.Graphics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;

namespace Vornak.Bench;

/// <summary>The editor with a town of 2,000 parts, all of it in view, while a part is dragged to and fro.</summary>
static class EditorBench
{
    public static void Run()
    {
        const string what = "The editor with 2,000 parts, a frame";
        if (!Display.Exists) { Table.Line(what, "no display", ""); return; }
        Startup.BeforeFirstScene();
        SceneLoader.Ensure().levelEditString = LevelBench.Town();
        SceneList.Load("LevelEditor");
        Loop.RunFrame(1 / 60f);
        LevelEditor editor = LevelEditor.main!;
        editor.CloseWarning();
        Collider part = editor.Transform.Child(editor.Transform.ChildCount / 2).Owner.Get<Collider>()!;
        editor.SelectPart(part);
        (Camera.Main!.Transform.Position, Camera.Main.ViewHeight) = (part.Transform.Position, 45);
        // The camera was just centred on the part, so the middle of the window lies over it when
        // the button goes down.
        ScriptedInput.Point(GameWindow.Size / 2);
        ScriptedInput.Hold(Key.Mouse0);
        double editing = GraphicsBench.Measure(() => Drag(static () => Loop.RunFrame(1 / 60f)), static time => time);
        GameWindow.Open("bench");
        double drawing = GraphicsBench.Measure(() => Drag(GraphicsBench.ShowFrame), static _ => (Stage.Collecting + Canvas.Collecting).TotalMilliseconds);
        Table.Line(what, $"{editing + drawing:0.00} ms", "below 8 ms");
        GameWindow.Close();
    }

    static void Drag(Action frame)
    {
        // The pointer moves up to 99 pixels to the right of the middle, then jumps back, so the
        // part moves in each frame.
        ScriptedInput.Point(GameWindow.Size / 2 + new Vector2(Time.FrameNumber % 100, 0));
        frame();
    }
}
