using System.Runtime.InteropServices;

namespace Vornak.Engine.Platform;

/// <summary>What the system shows windows on.</summary>
public static partial class Display
{
    /// <summary>Shorter than any system waits.</summary>
    const double SecondsBetweenResets = 20;

    const uint SystemIsNeeded = 1, DisplayIsNeeded = 2;

    static double nextReset;

    /// <summary>A window can be opened. The drawing library does not ask and crashes without one.</summary>
    public static bool Exists
    {
        get
        {
            if (!OperatingSystem.IsLinux()) return true;
            try
            {
                nint display = XOpenDisplay(0);
                if (display != 0) XCloseDisplay(display);
                return display != 0;
            }
            catch (DllNotFoundException) { return false; }
        }
    }

    /// <summary>Resets the clock of inactivity, which dims the screen: watching the game is no inactivity.</summary>
    internal static void StayOn(double now)
    {
        if (now < nextReset) return;
        nextReset = now + SecondsBetweenResets;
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
