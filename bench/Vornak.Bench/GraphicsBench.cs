/*
 * Measures a crowded scene in two halves and reports their sum: the game loop before any window is
 * open, then the collecting of the picture once there is one. Afterwards it counts the draw calls
 * of a fight staged by WeaponBench. Measure and ShowFrame also serve other benches, which choose
 * with partOf what share of a frame counts.
 */
using System.Diagnostics;
using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Graphics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Bench;

/// <summary>
/// A crowd of one kind: 3,000 moving sprites under 40 lamps. The processor's own part of a frame is its work without a window and
/// what puts the picture together for the graphics device; the device adds much where it draws in software.
/// </summary>
static class GraphicsBench
{
    const int Fighters = 40;
    const int Sprites = 3000, LampCount = 40, WarmUp = 60, Frames = 120;

    public static void Run()
    {
        string what = $"{Sprites} sprites and {LampCount} lamps, a frame";
        if (!Display.Exists) { Table.Line(what, "no display", ""); return; }
        SceneList.Open("bench", static _ => Fill());
        // Has to come before GameWindow.Open, since this half is the work without a window.
        double playing = Measure(static () => Loop.RunFrame(1 / 60f), static time => time);
        GameWindow.Open("bench");
        double whole = 0, collecting = Measure(ShowFrame, time =>
        {
            // Measure calls this for the 120 counted frames only, so the sum becomes their mean,
            // whereas the value returned below enters a median.
            whole += time / Frames;
            return Stage.Collecting.TotalMilliseconds;
        });
        Table.Line(what, $"{playing + collecting:0.00} ms", $"below 3 ms; with the graphics driver {whole:0.0} ms");
        Table.Line("  calls that draw them", $"{Stage.DrawCalls}", "below 150");
        CountCallsOfFight();
        GameWindow.Close();
    }

    /// <summary>After a mission, so that the pictures lie where they lie in play.</summary>
    static void CountCallsOfFight()
    {
        // The window opened by Run must still be open here, as ShowFrame swaps its buffers.
        SceneList.Load("arena");
        for (int i = 0; i < WarmUp; i++) ShowFrame();
        WeaponBench.Open(Fighters, viewHeight: 13);
        for (int i = 0; i < WarmUp; i++) WeaponBench.Fight();
        int most = 0;
        for (int i = 0; i < Frames; i++)
        {
            WeaponBench.Fight();
            most = Math.Max(most, Stage.DrawCalls);
        }
        Table.Line($"  calls that draw {Fighters} bodies that fire", $"{most} at most", "below 400");
    }

    /// <summary>The usual one of many frames, in milliseconds.</summary>
    public static double Measure(Action frame, Func<double, double> partOf)
    {
        for (int i = 0; i < WarmUp; i++) frame();
        double[] times = new double[Frames];
        for (int i = 0; i < Frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            frame();
            times[i] = partOf(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        Array.Sort(times);
        // Element 60 of 120 sorted times, so a few slow frames do not shift the result.
        return times[Frames / 2];
    }

    public static void ShowFrame()
    {
        Loop.RunFrame(1 / 60f);
        // Sends what is still waiting in Raylib's batch to the device; without it, the swap could
        // show a picture that lacks the last shapes.
        Rlgl.DrawRenderBatchActive();
        Raylib.SwapScreenBuffer();
    }

    static void Fill()
    {
        new SceneObject("camera").Add<Camera>().Owner.Add<PostEffects>();
        IReadOnlyList<Sprite> pictures = [.. Resources.LoadAll<Sprite>("base"), .. Resources.LoadAll<Sprite>("weapons")];
        for (int i = 0; i < Sprites; i++)
        {
            SceneObject o = new("sprite") { Transform = { Position = new(Chance.Range(-11f, 11f), Chance.Range(-6f, 6f)) } };
            SpriteRenderer renderer = o.Add<SpriteRenderer>();
            renderer.Sprite = Chance.Of(pictures);
            renderer.Order = Chance.Range(-60, 60);
            o.Add<Turning>();
        }
        for (int i = 0; i < LampCount; i++)
            new SceneObject("lamp") { Transform = { Position = new(Chance.Range(-11f, 11f), Chance.Range(-6f, 6f)) } }.Add<PointLight>().Radius = 4;
    }

    /// <summary>
    /// Turns its object a little in every frame, so that no sprite stays as it was in the frame
    /// before.
    /// </summary>
    sealed class Turning : Component
    {
        protected internal override void Frame() => Transform.LocalAngle += 1;
    }
}
