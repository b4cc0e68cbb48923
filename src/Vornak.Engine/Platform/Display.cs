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
    public static bool Exists => !OperatingSystem.IsLinux() || Connection != 0;

    /// <summary>Stays open: a virtual display begins anew when the last program leaves it, and lets nobody in meanwhile.</summary>
    internal static nint Connection
    {
        get
        {
            try { return field != 0 ? field : field = XOpenDisplay(0); }
            catch (DllNotFoundException) { return 0; }
        }
    }

    /// <summary>Resets the clock of inactivity, which dims the screen: watching the game is no inactivity.</summary>
    internal static void StayOn(double now)
    {
        if (now < nextReset) return;
        nextReset = now + SecondsBetweenResets;
        if (OperatingSystem.IsWindows()) SetThreadExecutionState(SystemIsNeeded | DisplayIsNeeded);
        if (!OperatingSystem.IsLinux() || Connection == 0) return;
        XResetScreenSaver(Connection);
        XFlush(Connection);
    }

    [LibraryImport("kernel32")]
    private static partial uint SetThreadExecutionState(uint state);

    [LibraryImport("libX11.so.6")]
    private static partial nint XOpenDisplay(nint name);

    [LibraryImport("libX11.so.6")]
    private static partial int XResetScreenSaver(nint display);

    [LibraryImport("libX11.so.6")]
    private static partial int XFlush(nint display);
}
