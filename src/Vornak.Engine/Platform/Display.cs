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
            try { return field != 0 ? field : field = Connect(); }
            catch (DllNotFoundException) { return 0; }
        }
    }

    /// <summary>Tries for some seconds: on a busy machine a virtual display takes its time to begin anew.</summary>
    static nint Connect()
    {
        nint connection = XOpenDisplay(0);
        if (string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY"))) return connection;
        for (int milliseconds = 20; connection == 0 && milliseconds < 2000; milliseconds *= 2)
        {
            Thread.Sleep(milliseconds);
            connection = XOpenDisplay(0);
        }
        return connection;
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
