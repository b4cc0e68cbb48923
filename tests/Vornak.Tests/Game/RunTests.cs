/*
 * Starts two real game processes at once, each with its own data directory below one temporary
 * home, and checks that both run, end without a word on a TERM signal and write their own
 * settings. Start records the processes in games, so that Dispose can kill what a failed test left
 * running before it deletes the home.
 */
using System.Diagnostics;
using Vornak.Engine.Platform;

namespace Vornak.Tests.Game;

public sealed class RunTests : IDisposable
{
    readonly List<Process> games = [];
    readonly string home = Directory.CreateTempSubdirectory().FullName;

    public void Dispose()
    {
        foreach (Process game in games)
        {
            if (!game.HasExited) game.Kill();
            game.Dispose();
        }
        Directory.Delete(home, recursive: true);
    }

    /// <summary>A game of its own, without a window, in the arena.</summary>
    Process Start(string name)
    {
        ProcessStartInfo start = new("dotnet", [Path.Combine(AppContext.BaseDirectory, "Vornak.dll"), "--no-window", "--scene", "arena"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            Environment = { ["XDG_DATA_HOME"] = Path.Combine(home, name) },
        };
        games.Add(Process.Start(start)!);
        return games[^1];
    }

    [SkippableFact]
    public void Two_games_without_a_window_play_side_by_side_and_end_cleanly_on_a_signal()
    {
        Skip.If(OperatingSystem.IsWindows(), "Only Ctrl+C in its own console tells a program there to end.");
        Process[] both = [Start("one"), Start("other")];
        // Reading up to this line shows that the game is up before it gets the signal. ReadLine
        // returns null at the end of the stream, so a game that dies early fails here instead of
        // looping forever.
        foreach (Process game in both)
            while (game.StandardOutput.ReadLine() is var line && line != "GameManagerStarted GameManager") Assert.NotNull(line);
        foreach (Process game in both) Process.Start("kill", ["-TERM", $"{game.Id}"]).Dispose();
        foreach (Process game in both)
        {
            Assert.Equal("", game.StandardOutput.ReadToEnd() + game.StandardError.ReadToEnd());
            game.WaitForExit();
            Assert.Equal(0, game.ExitCode);
        }
        Assert.Equal(2, Directory.GetFiles(home, "settings.json", SearchOption.AllDirectories).Length);
    }
}
