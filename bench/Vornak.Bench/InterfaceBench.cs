/*
 * Measures the interface alone, without running the game loop: Frame applies a change, dispatches
 * the pointer and draws all canvases, and Measure averages 200 such frames. Run does this once
 * with a change that does nothing and once with one that gives every label a new text. It needs a
 * display and opens a window if none is open.
 */
using System.Diagnostics;
using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Bench;

/// <summary>
/// A crowded menu: 300 buttons with pictures and texts. What a frame costs while nothing changes, and what a new text
/// costs in each of them.
/// </summary>
static class InterfaceBench
{
    const int Buttons = 300, Frames = 200;

    public static void Run()
    {
        if (!Display.Exists) { Console.WriteLine("interface: no display"); return; }
        if (!GameWindow.IsOpen) GameWindow.Open("bench");
        List<Label> labels = [];
        SceneList.Open("interface", _ => Fill(labels));
        (double still, long garbage) = Measure(static () => { });
        int number = 0;
        (double changing, _) = Measure(() =>
        {
            // Counts up so that the text differs from that of the frame before; setting the same
            // one again would not be a new text.
            number++;
            foreach (Label label in labels) label.Text = $"LEVEL {number}";
        });
        Console.WriteLine($"{Buttons} buttons: {still:0.00} ms a frame, {garbage} bytes allocated; {changing:0.00} ms with {Buttons} new texts");
    }

    static void Fill(List<Label> labels)
    {
        Canvas canvas = new SceneObject("Canvas").Add<Canvas>();
        for (int i = 0; i < Buttons; i++)
        {
            SceneObject button = Template.Named("Interface/Button").Create(canvas.Transform);
            // Fifteen to a row, in steps of 125 by 50: button 16 lies at (125, 50). A size of 120
            // by 45 leaves gaps of 5.
            button.Get<Box>()!.Pin(Vector2.Zero, new(i % 15 * 125, i / 15 * 50), new(120, 45));
            labels.Add(button.GetInChildren<Label>()!);
        }
    }

    static (double Milliseconds, long Bytes) Measure(Action change)
    {
        // Fifty frames go by uncounted, so that first-time work enters neither the time nor the
        // bytes.
        for (int i = 0; i < 50; i++) Frame(change);
        long before = GC.GetAllocatedBytesForCurrentThread();
        double collecting = 0;
        for (int i = 0; i < Frames; i++) collecting += Frame(change);
        return (collecting / Frames, (GC.GetAllocatedBytesForCurrentThread() - before) / Frames);
    }

    /// <summary>Milliseconds of processor time, without what the graphics device takes.</summary>
    static double Frame(Action change)
    {
        long start = Stopwatch.GetTimestamp();
        change();
        Pointer.Dispatch();
        // Taken before drawing. Of DrawAll only the time it reports as collecting is added, and
        // the swap, which may wait for the device, is left out.
        double before = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        Canvas.DrawAll();
        Raylib.SwapScreenBuffer();
        return before + Canvas.Collecting.TotalMilliseconds;
    }
}
