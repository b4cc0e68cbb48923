using System.Diagnostics;
using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Platform;

/// <summary>
/// The window of the game and the loop that fills it. Without one the game runs all the same, frame by frame through
/// <see cref="Loop"/>, and counts as focused.
/// </summary>
public static class GameWindow
{
    static bool isClosing, isMinimised;
    static int exitCode;

    public static bool IsOpen { get; private set; }

    /// <summary>There is somebody to draw for.</summary>
    internal static bool IsSeen => IsOpen && !isMinimised;

    /// <summary>Of the drawn area, in pixels. Changes only between frames; without a window it can be chosen.</summary>
    public static Vector2 Size { get; set; } = new(1280, 720);

    /// <summary>The player's keys reach the game.</summary>
    public static bool HasFocus { get; private set; } = true;

    /// <summary>The screen neither dims nor sleeps while the game has the focus.</summary>
    public static bool KeepsScreenOn { get; set; }

    /// <summary>The whole display without a frame, or a window.</summary>
    public static bool IsBorderless
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            if (!IsOpen) return;
            Raylib.ToggleBorderlessWindowed();
            // Otherwise it would cover whatever the player changes to.
            Raylib.ClearWindowState(ConfigFlags.TopmostWindow);
        }
    }

    public static void Open(string title, int width = 1280, int height = 720)
    {
        FreedMemory.GiveBack();
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.VSyncHint | ConfigFlags.AlwaysRunWindow);
        Raylib.InitWindow(width, height, title);
        // Escape belongs to the game.
        Raylib.SetExitKey(KeyboardKey.Null);
        IsOpen = true;
        AudioOutput.Open();
    }

    /// <summary>Plays until the window is closed, or for so many seconds at most. Returns the exit code.</summary>
    public static int Run(double atMost = double.PositiveInfinity)
    {
        // The first frame is as long as any other, for whoever divides by its length.
        long last = Stopwatch.GetTimestamp() - Stopwatch.Frequency / 60;
        while (!isClosing && !Raylib.WindowShouldClose() && Time.RealNow < atMost)
        {
            long now = Stopwatch.GetTimestamp();
            RunFrame((float)Stopwatch.GetElapsedTime(last, now).TotalSeconds);
            last = now;
        }
        End();
        return exitCode;
    }

    internal static void RunFrame(float realSeconds)
    {
        WatchWindow();
        WindowInput.Read();
        Raylib.BeginDrawing();
        Loop.RunFrame(realSeconds);
        ShowFrame();
    }

    /// <summary>Ends the game after this frame.</summary>
    public static void Close(int exitCode = 0)
    {
        isClosing = true;
        GameWindow.exitCode = exitCode;
    }

    static void WatchWindow()
    {
        // A minimised window may have no size.
        if (Raylib.GetRenderWidth() is > 0 and var width && Raylib.GetRenderHeight() is > 0 and var height) Size = new(width, height);
        if ((bool)Raylib.IsWindowMinimized() != isMinimised)
        {
            isMinimised = !isMinimised;
            Notices.Tell(static c => c.PauseChanged(isMinimised));
        }
        if ((bool)Raylib.IsWindowFocused() != HasFocus)
        {
            HasFocus = !HasFocus;
            Notices.Tell(static c => c.FocusChanged(HasFocus));
        }
        if (KeepsScreenOn && HasFocus) Display.StayOn(Time.RealNow);
    }

    /// <summary>The library's own end of a frame would also write a screenshot into the working folder at F12.</summary>
    static void ShowFrame()
    {
        Rlgl.DrawRenderBatchActive();
        Raylib.SwapScreenBuffer();
        FramePacing.WaitForNextFrame();
        Raylib.PollInputEvents();
    }

    internal static void End()
    {
        Notices.Tell(static c => c.Quitting());
        SceneList.RemoveEverything();
        Settings.Save();
        AudioOutput.Close();
        IsOpen = false;
        Stage.ForgetDevice();
        GlyphPictures.ForgetDevice();
        Raylib.CloseWindow();
    }
}
