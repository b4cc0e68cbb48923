/*
 * Tells Windows or the X11 display that the machine is in use, at most once per 20 seconds of the
 * caller's clock; elsewhere a call only moves the next reset.
 */
using System.Runtime.InteropServices;

namespace Vornak.Engine.Platform;

/// <summary>The system's clock of inactivity, which dims the screen. Watching the game is no inactivity.</summary>
static partial class IdleTimer
{
    /// <summary>Shorter than any system waits.</summary>
    const double SecondsBetweenResets = 20;

    const uint SystemIsNeeded = 1, DisplayIsNeeded = 2;

    /// <summary>
    /// On the caller's clock, in seconds.
    /// </summary>
    static double nextReset;

    public static void HoldBack(double now)
    {
        if (now < nextReset) return;
        // Set before the attempt, so a display that fails to open also waits: a try at 5 allows
        // the next at 25.
        nextReset = now + SecondsBetweenResets;
        // A missing library moves the next reset to infinity, so no later call looks for it again.
        try
        {
            if (OperatingSystem.IsWindows()) SetThreadExecutionState(SystemIsNeeded | DisplayIsNeeded);
            if (OperatingSystem.IsLinux() && XOpenDisplay(0) is not 0 and var display)
            {
                XResetScreenSaver(display);
                XCloseDisplay(display);
            }
        }
        catch (DllNotFoundException) { nextReset = double.PositiveInfinity; }
    }

    [LibraryImport("kernel32")]
    private static partial uint SetThreadExecutionState(uint state);

    [LibraryImport("libX11.so.6")]
    private static partial nint XOpenDisplay(nint name);

    [LibraryImport("libX11.so.6")]
    private static partial int XResetScreenSaver(nint display);

    [LibraryImport("libX11.so.6")]
    private static partial int XCloseDisplay(nint display);
}
