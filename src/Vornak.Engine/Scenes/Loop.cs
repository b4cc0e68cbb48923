/*
 * Drives a frame from clocks and input through physics steps, frame callbacks and removals to
 * drawing. Components enter the callback lists through Join and leave through Leave, and Call runs
 * one list at a time. The time not yet used up by physics steps is carried from frame to frame in
 * timeToStep.
 */
using Vornak.Engine.Animation;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>Runs the game frame by frame, with or without a window.</summary>
public static class Loop
{
    /// <summary>A longer stall slows the game down instead of piling up steps.</summary>
    const int MostStepsInAFrame = 5;

    static readonly CallbackList steps = new(), frames = new(), afterFrames = new();
    static float timeToStep;

    /// <summary>The steps of one frame, in order.</summary>
    public static void RunFrame(float realSeconds)
    {
        AdvanceClocks(realSeconds);
        InputDevices.Sample();
        Canvas.FollowWindow();
        Pointer.Dispatch();
        AudioMixer.RunFrame(realSeconds);
        Log.DeliverFromOtherThreads();
        SceneList.Advance();
        // Call passes over components whose wasStarted is not set, so Starts.Run comes before each
        // round of callbacks.
        Starts.Run();
        RunPhysicsSteps();
        Starts.Run();
        Call(frames, static c => c.Frame());
        Routines.Tick(frameIsDrawn: false);
        Animator.AdvanceAll();
        Starts.Run();
        Call(afterFrames, static c => c.AfterFrame());
        ShortEffects.EndThoseThatAreOver();
        // Comes after the last callbacks and before drawing, so what was asked to go can act
        // through this frame but is not in its picture.
        Removals.CarryOut();
        Views.TellWhatWillBeDrawn();
        Camera.TellWillDraw();
        Stage.DrawWorld();
        Canvas.DrawAll();
        // This second tick ends only EndOfFrame waits; all other waits, and later calls, move on
        // in the first.
        Routines.Tick(frameIsDrawn: true);
        Settings.SaveNowAndThen();
    }

    static void AdvanceClocks(float realSeconds)
    {
        Time.FrameNumber++;
        Time.RealNow += realSeconds;
        Time.UnscaledDelta = Math.Min(realSeconds, Time.LongestFrame);
        Time.UnscaledNow += Time.UnscaledDelta;
        Time.Delta = Time.UnscaledDelta * Time.Scale;
        Time.Now += Time.Delta;
    }

    /// <summary>A new scene owes no step to the time before it, so that it always runs alike.</summary>
    internal static void ForgetTimeToStep() => timeToStep = 0;

    static void RunPhysicsSteps()
    {
        // With a StepLength of 0.02, 0.015 left over and a Delta of 0.03 give 0.045: two steps
        // run, 0.005 stays, and StepFraction becomes 0.25.
        timeToStep = Math.Min(timeToStep + Time.Delta, Time.StepLength * MostStepsInAFrame);
        float frameDelta = Time.Delta;
        // Step callbacks read the step's length as Delta; the frame's own value must be back
        // before frame callbacks and routines use it.
        Time.Delta = Time.StepLength;
        Time.InStep = true;
        if (timeToStep >= Time.StepLength) PhysicsWorld.ShowLastStep();
        while (timeToStep >= Time.StepLength)
        {
            timeToStep -= Time.StepLength;
            Starts.Run();
            Call(steps, static c => c.Step());
            PhysicsWorld.Step();
        }
        Time.InStep = false;
        Time.Delta = frameDelta;
        Time.StepFraction = timeToStep / Time.StepLength;
        PhysicsWorld.ShowBetweenSteps(Time.StepFraction);
    }

    /// <summary>A failing callback ends only itself; the others and the next frame go on.</summary>
    static void Call(CallbackList list, Action<Component> callback)
    {
        List<Component> components = list.ForNextRound();
        for (int i = 0; i < components.Count; i++)
        {
            Component component = components[i];
            // Tested just before each call, so a component switched off by an earlier callback of
            // the same round is skipped.
            if (!component.isRunning || !component.wasStarted) continue;
            try { callback(component); }
            catch (Exception error) { Log.Exception(error); }
        }
    }

    internal static void Join(Component component)
    {
        if (component.Kind.HasStep) steps.Add(component);
        if (component.Kind.HasFrame) frames.Add(component);
        if (component.Kind.HasAfterFrame) afterFrames.Add(component);
        if (component is Renderer renderer) Views.Join(renderer);
    }

    /// <summary>
    /// ForgetRemoved is not told which component goes, so Removals sets IsRemoved before it calls
    /// this.
    /// </summary>
    internal static void Leave(Component component)
    {
        if (component.Kind.HasStep) steps.ForgetRemoved();
        if (component.Kind.HasFrame) frames.ForgetRemoved();
        if (component.Kind.HasAfterFrame) afterFrames.ForgetRemoved();
        (component as Renderer)?.Changed();
    }
}
