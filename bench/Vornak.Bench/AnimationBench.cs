/*
 * Times Animator.AdvanceAll by itself on a hundred animators, a body and a pair of arms for each
 * of the 50 bodies. Make builds them while the scene opens, 200 whole frames then pass uncounted,
 * and the stopwatch covers 2,000 bare advances whose mean is printed.
 */
using System.Diagnostics;
using Vornak.Engine.Animation;
using Vornak.Engine.Scenes;

namespace Vornak.Bench;

/// <summary>Fifty running bodies, each with legs and armed hands.</summary>
static class AnimationBench
{
    const int Bodies = 50, Frames = 2000;

    public static void Run()
    {
        SceneList.Open("bench", static _ =>
        {
            for (int i = 0; i < Bodies; i++)
            {
                Animator body = Make("body", "0", "1", "8", "9", "10", "11", "12", "13", "14");
                body.SetBool("grounded", true);
                body.SetFloat("speed", 3 + i * 0.08f);
                Make("arms", "2", "3", "4", "5", "6", "7", "gun").Play("ShotgunReload0");
            }
        });
        for (int i = 0; i < 200; i++) Loop.RunFrame(1 / 60f);
        Stopwatch time = Stopwatch.StartNew();
        for (int i = 0; i < Frames; i++)
        {
            // Loop.RunFrame is not called here, so the frame number has to be moved on by hand
            // before each advance.
            Time.FrameNumber++;
            Animator.AdvanceAll();
        }
        // Milliseconds times 1000 are microseconds: 100 ms over 2,000 frames print as 50.
        Console.WriteLine($"animation of {Bodies} bodies: {time.Elapsed.TotalMilliseconds * 1000 / Frames:0} µs a frame");
    }

    static Animator Make(string states, params string[] bones)
    {
        SceneObject figure = new(states);
        foreach (string bone in bones) _ = new SceneObject(bone, figure.Transform);
        Animator animator = figure.Add<Animator>();
        animator.States = Resources.Load<AnimatorStates>(states);
        return animator;
    }
}
