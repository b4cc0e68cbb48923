using System.Diagnostics;
using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Audio;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Platform;

/// <summary>The window of the game and the loop that fills it. Without one the game runs all the same.</summary>
public static class GameWindow
{
    public static bool IsOpen { get; private set; }

    /// <summary>Of the drawn area, in pixels.</summary>
    public static Vector2 Size => IsOpen ? new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight()) : new(1280, 720);

    public static void Open(string title, int width = 1280, int height = 720)
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.VSyncHint | ConfigFlags.AlwaysRunWindow);
        Raylib.InitWindow(width, height, title);
        // Escape belongs to the game.
        Raylib.SetExitKey(KeyboardKey.Null);
        IsOpen = true;
        AudioOutput.Open();
    }

    /// <summary>Plays until the window is closed.</summary>
    public static void Run()
    {
        Stopwatch clock = Stopwatch.StartNew();
        double last = 0;
        while (!Raylib.WindowShouldClose())
        {
            double now = clock.Elapsed.TotalSeconds;
            Raylib.BeginDrawing();
            Loop.RunFrame((float)(now - last));
            last = now;
            ShowFrame();
        }
        IsOpen = false;
        AudioOutput.Close();
        Raylib.CloseWindow();
    }

    /// <summary>The library's own end of a frame would also write a screenshot into the working folder at F12.</summary>
    static void ShowFrame()
    {
        Rlgl.DrawRenderBatchActive();
        Raylib.SwapScreenBuffer();
        Raylib.PollInputEvents();
    }
}
