using System.Diagnostics;
using System.Runtime.InteropServices;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Platform;

/// <summary>
/// One run of the game, from the first frame to the last: in the window if there is one, otherwise at the pace of the
/// physics steps. It ends when the game or the player says so, and on Ctrl+C or SIGTERM, always with the same last steps.
/// </summary>
public static class GameRun
{
    static volatile bool isEnding;
    static int exitCode;

    /// <summary>Plays until something ends the run, or for so many seconds at most. Returns the exit code.</summary>
    public static int Play(double atMost = double.PositiveInfinity)
    {
        using PosixSignalRegistration interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, EndOnSignal);
        using PosixSignalRegistration terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, EndOnSignal);
        // The first frame is as long as any other, for whoever divides by its length.
        long last = Stopwatch.GetTimestamp() - Stopwatch.Frequency / 60;
        while (!isEnding && !GameWindow.IsClosedByPlayer && Time.RealNow < atMost)
        {
            long now = Stopwatch.GetTimestamp();
            float realSeconds = (float)Stopwatch.GetElapsedTime(last, now).TotalSeconds;
            last = now;
            if (GameWindow.IsOpen) GameWindow.RunFrame(realSeconds);
            else
            {
                Loop.RunFrame(realSeconds);
                FramePacing.WaitForNextFrame();
            }
        }
        Finish();
        return exitCode;
    }

    /// <summary>Ends the game after this frame.</summary>
    public static void End(int exitCode = 0)
    {
        GameRun.exitCode = exitCode;
        isEnding = true;
    }

    static void EndOnSignal(PosixSignalContext signal)
    {
        signal.Cancel = true;
        End();
    }

    static void Finish()
    {
        Notices.Tell(static c => c.Quitting());
        SceneList.RemoveEverything();
        Settings.Save();
        GameWindow.Close();
    }
}
