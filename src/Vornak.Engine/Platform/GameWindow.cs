using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Platform;

/// <summary>
/// The window of the game. Without one the game runs all the same and counts as focused.
/// </summary>
public static class GameWindow
{
    static bool isMinimised;

    public static bool IsOpen { get; private set; }

    /// <summary>There is somebody to draw for.</summary>
    internal static bool IsSeen => IsOpen && !isMinimised;

    /// <summary>Of the drawn area, in pixels. Changes only between frames; without a window it can be chosen.</summary>
    public static Vector2 Size { get; set; } = new(1280, 720);

    /// <summary>The player's keys reach the game.</summary>
    public static bool HasFocus { get; private set; } = true;

    /// <summary>The screen neither dims nor sleeps while the game has the focus.</summary>
    public static bool KeepsScreenOn { get; set; }

    /// <summary>The whole display without a frame, or a window. May be chosen before it opens.</summary>
    public static bool IsBorderless
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            if (IsOpen) ToggleBorderless();
        }
    }

    static void ToggleBorderless()
    {
        Raylib.ToggleBorderlessWindowed();
        // Otherwise it would cover whatever the player changes to.
        Raylib.ClearWindowState(ConfigFlags.TopmostWindow);
    }

    /// <summary>The system takes its time to give a window the size of the display; a picture drawn before that stands askew.</summary>
    static void OpenBorderless()
    {
        ToggleBorderless();
        int width = Raylib.GetMonitorWidth(Raylib.GetCurrentMonitor());
        for (int i = 0; i < 50 && Raylib.GetScreenWidth() != width; i++)
        {
            Raylib.PollInputEvents();
            Raylib.WaitTime(0.01);
        }
        // What is drawn on follows with the next change of pictures.
        Raylib.SwapScreenBuffer();
    }

    /// <summary>With a picture that stands in it until the first frame.</summary>
    public static void Open(string title, int width = 1280, int height = 720, string? picture = null)
    {
        foreach (string file in (string[])["sprites/index.json", "fonts/Regular.ttf"]) Resources.Needed(file);
        if (!Display.Exists) throw new InvalidOperationException("There is no display to open a window on.");
        FreedMemory.GiveBack();
        // Without a window the library crashes. Its warnings say why there is none.
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.VSyncHint | ConfigFlags.AlwaysRunWindow);
        Raylib.InitWindow(width, height, title);
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        // Escape belongs to the game.
        Raylib.SetExitKey(KeyboardKey.Null);
        IsOpen = true;
        if (IsBorderless) OpenBorderless();
        if (picture != null) ShowAlone(Path.Combine(Resources.Folder, "sprites", picture + ".png"));
        AudioOutput.Open();
    }

    static void ShowAlone(string picture)
    {
        Texture2D texture = Raylib.LoadTexture(picture);
        Raylib.BeginDrawing();
        Raylib.ClearBackground(Raylib_cs.Color.Black);
        Raylib.DrawTexture(texture, (Raylib.GetRenderWidth() - texture.Width) / 2, (Raylib.GetRenderHeight() - texture.Height) / 2, Raylib_cs.Color.White);
        Raylib.EndDrawing();
        Raylib.UnloadTexture(texture);
    }

    /// <summary>With its own button or the system's key.</summary>
    internal static bool IsClosedByPlayer => IsOpen && Raylib.WindowShouldClose();

    internal static void RunFrame(float realSeconds)
    {
        WatchWindow();
        WindowInput.Read();
        Raylib.BeginDrawing();
        Loop.RunFrame(realSeconds);
        ShowFrame();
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

    internal static void Close()
    {
        if (!IsOpen) return;
        AudioOutput.Close();
        IsOpen = false;
        Stage.ForgetDevice();
        GlyphPictures.ForgetDevice();
        Raylib.CloseWindow();
    }
}
