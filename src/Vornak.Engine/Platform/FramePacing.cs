using System.Diagnostics;
using Raylib_cs;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Platform;

/// <summary>How many frames the window shows in a second.</summary>
public static class FramePacing
{
    /// <summary>Displays keep their rate to well within this; frames that come faster don't wait for the display.</summary>
    const double FasterThanDisplay = 1.25;

    static long nextFrame;

    /// <summary>The display decides when a frame is shown, and the target rate rests.</summary>
    public static bool VerticalSync
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            if (!GameWindow.IsOpen) return;
            if (value) Raylib.SetWindowState(ConfigFlags.VSyncHint);
            else Raylib.ClearWindowState(ConfigFlags.VSyncHint);
        }
    } = true;

    /// <summary>Frames a second without vertical sync; -1 for as many as the machine can make.</summary>
    public static int TargetRate { get; set; } = 60;

    /// <summary>Of the display that shows the window, in frames a second; 0 where it is not known.</summary>
    public static int DisplayRate => GameWindow.IsOpen ? Raylib.GetMonitorRefreshRate(Raylib.GetCurrentMonitor()) : 0;

    /// <summary>
    /// Some drivers ignore vertical sync, and none keeps it for a minimised window: such frames wait here, or the game
    /// would heat the machine for pictures that nobody sees. Without a window a frame is as long as a physics step.
    /// </summary>
    internal static void WaitForNextFrame()
    {
        double rate = !GameWindow.IsOpen ? 1 / Time.StepLength : VerticalSync ? Math.Max(60, DisplayRate) * FasterThanDisplay : TargetRate;
        long now = Stopwatch.GetTimestamp();
        if (rate > 0 && now < nextFrame)
        {
            TimeSpan left = Stopwatch.GetElapsedTime(now, nextFrame);
            // The library waits to the microsecond, by its window's clock.
            if (GameWindow.IsOpen) Raylib.WaitTime(left.TotalSeconds);
            else Thread.Sleep(left);
        }
        if (rate <= 0) return;
        // After a late frame the next ones are not hurried.
        nextFrame = Math.Max(nextFrame, now) + (long)(Stopwatch.Frequency / rate);
    }
}
