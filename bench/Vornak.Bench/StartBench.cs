using System.Diagnostics;
using Raylib_cs;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;

namespace Vornak.Bench;

/// <summary>The game starts as a process of its own, as it does for a player, and tells when something can be seen.</summary>
static class StartBench
{
    /// <summary>Argument of the process that starts the game.</summary>
    public const string Launch = "launch";

    public static void Run()
    {
        if (!Display.Exists) { Table.Line("Start to first picture", "no display", ""); return; }
        // The second start finds its files in memory, like every one but the first of a day.
        string[] times = [];
        for (int i = 0; i < 2; i++)
        {
            using Process game = Process.Start(new ProcessStartInfo("dotnet", [typeof(StartBench).Assembly.Location, Launch]) { RedirectStandardOutput = true })!;
            times = game.StandardOutput.ReadToEnd().Split();
            game.WaitForExit();
        }
        Table.Line("Start to first picture", $"{times[1]} s", $"an empty window after {times[0]} s");
        Table.Line("Start to play in the arena", $"{times[2]} s", "");
    }

    /// <summary>Seconds since the process began: to a window, to the first picture in it, to the first one of the arena.</summary>
    public static void TakeTimes()
    {
        DateTime start = Process.GetCurrentProcess().StartTime;
        string Now() => $"{(DateTime.Now - start).TotalSeconds:0.00}";
        GameWindow.Open("bench");
        Raylib.SwapScreenBuffer();
        string window = Now();
        Startup.BeforeFirstScene();
        SceneLoader.Ensure().LoadScene("arena");
        GraphicsBench.ShowFrame();
        string picture = Now();
        while (SceneLoader.main!.isLoading) GraphicsBench.ShowFrame();
        GraphicsBench.ShowFrame();
        Console.WriteLine($"{window} {picture} {Now()}");
    }
}
