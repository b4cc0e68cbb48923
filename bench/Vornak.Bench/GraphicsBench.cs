using System.Diagnostics;
using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Graphics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Bench;

/// <summary>
/// 3,000 moving sprites of all kinds under 40 lamps. The processor's own part is measured up to the hand-over to the
/// graphics device; the whole frame tells what the device adds, which is much where it draws in software.
/// </summary>
static class GraphicsBench
{
    const int Sprites = 3000, LampCount = 40, Frames = 120;

    public static void Run()
    {
        if (OperatingSystem.IsLinux() && Environment.GetEnvironmentVariable("DISPLAY") is null) { Console.WriteLine("graphics: no display"); return; }
        Stopwatch start = Stopwatch.StartNew();
        GameWindow.Open("bench");
        double opened = start.Elapsed.TotalMilliseconds;
        SceneList.Open("bench", static _ => Fill());
        Frame();
        double first = start.Elapsed.TotalMilliseconds;

        for (int i = 0; i < 30; i++) Frame();
        long before = GC.GetAllocatedBytesForCurrentThread();
        double collecting = 0;
        Stopwatch whole = Stopwatch.StartNew();
        for (int i = 0; i < Frames; i++) { Frame(); collecting += Stage.Collecting.TotalMilliseconds; }
        double frame = whole.Elapsed.TotalMilliseconds / Frames;
        long bytes = (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
        Console.WriteLine($"{Sprites} sprites, {LampCount} lamps: {collecting / Frames:0.00} ms of processor time, {Stage.DrawCalls} draw calls, "
            + $"{bytes} bytes allocated a frame; whole frame {frame:0.0} ms; window after {opened:0} ms, first picture after {first:0} ms");
    }

    static void Frame()
    {
        Loop.RunFrame(1 / 60f);
        Rlgl.DrawRenderBatchActive();
        Raylib.SwapScreenBuffer();
    }

    static void Fill()
    {
        new SceneObject("camera").Add<Camera>().Owner.Add<PostEffects>();
        IReadOnlyList<Sprite> pictures = [.. Resources.LoadAll<Sprite>("base"), .. Resources.LoadAll<Sprite>("shark"), .. Resources.LoadAll<Sprite>("weapons")];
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

    sealed class Turning : Component
    {
        protected internal override void Frame() => Transform.LocalAngle += 1;
    }
}
