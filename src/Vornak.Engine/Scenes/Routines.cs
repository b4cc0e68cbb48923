using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>What a routine waits for before it goes on.</summary>
public readonly struct Wait
{
    internal enum What { Frame, Seconds, RealSeconds, EndOfFrame, Routine, Condition }

    internal What For { get; private init; }
    internal float Length { get; private init; }
    internal Routine? Other { get; private init; }
    internal Func<bool>? Condition { get; private init; }

    public static Wait Frame => default;

    /// <summary>After the picture is drawn.</summary>
    public static Wait EndOfFrame => new() { For = What.EndOfFrame };

    /// <summary>Game time.</summary>
    public static Wait Seconds(float length) => new() { For = What.Seconds, Length = length };

    /// <summary>Goes on while the game is paused.</summary>
    public static Wait RealSeconds(float length) => new() { For = What.RealSeconds, Length = length };
    public static Wait Until(Func<bool> condition) => new() { For = What.Condition, Condition = condition };
    public static Wait Until(Routine other) => new() { For = What.Routine, Other = other };
}

/// <summary>A running sequence of steps with waits between them. An error ends only this sequence.</summary>
public sealed class Routine
{
    readonly Component owner;
    readonly IEnumerator<Wait> steps;
    Wait wait;
    double due;
    int waitsSince = Time.FrameNumber;
    bool isInStep;

    internal Routine(Component owner, IEnumerator<Wait> steps) => (this.owner, this.steps) = (owner, steps);

    public bool IsOver { get; private set; }

    /// <summary>Clean-up blocks of the steps run, at once or behind the step that stops its own routine.</summary>
    public void Stop()
    {
        if (IsOver) return;
        IsOver = true;
        if (!isInStep) CleanUp();
    }

    void CleanUp()
    {
        try { steps.Dispose(); }
        catch (Exception error) { Log.Exception(error); }
    }

    /// <summary>Time stands still for the routines of an inactive object, so waits count down instead of comparing clocks.</summary>
    internal void Tick(bool frameIsDrawn)
    {
        if (IsOver || !owner.Owner.IsActive) return;
        // A wait that begins in the middle of a frame does not count that frame.
        if (waitsSince == Time.FrameNumber && wait.For != Wait.What.EndOfFrame) return;
        try
        {
            if (!IsWaitOver(frameIsDrawn)) return;
        }
        catch (Exception error)
        {
            // The condition is a part of the sequence.
            Log.Exception(error);
            Stop();
            return;
        }
        Run();
    }

    bool IsWaitOver(bool frameIsDrawn) => wait.For switch
    {
        Wait.What.EndOfFrame => frameIsDrawn,
        _ when frameIsDrawn => false,
        Wait.What.Frame => true,
        Wait.What.Seconds => (due -= Time.Delta) <= 0 && Time.Delta > 0,
        Wait.What.RealSeconds => (due -= Time.UnscaledDelta) <= 0,
        Wait.What.Routine => wait.Other!.IsOver,
        _ => wait.Condition!(),
    };

    internal void Run()
    {
        isInStep = true;
        bool goesOn = false;
        try
        {
            goesOn = steps.MoveNext();
        }
        catch (Exception error) { Log.Exception(error); }
        isInStep = false;
        if (goesOn && !IsOver)
        {
            wait = steps.Current;
            due = wait.Length;
            waitsSince = Time.FrameNumber;
            return;
        }
        IsOver = true;
        CleanUp();
    }
}

static class Routines
{
    /// <summary>A single call. Nobody holds on to it, so it costs no object of its own.</summary>
    struct LaterCall
    {
        public Component Owner;
        public Action<Component> Operation;
        public float Due;
        public int WaitsSince;
        public bool IsOver;
    }

    static readonly List<Routine> running = [];
    static readonly List<LaterCall> calls = [];

    public static Routine Start(Component owner, IEnumerator<Wait> steps)
    {
        Routine routine = Join(owner, new(owner, steps));
        routine.Run();
        return routine;
    }

    public static void CallLater(Component owner, float seconds, Action<Component> operation) =>
        calls.Add(new() { Owner = owner, Operation = operation, Due = seconds, WaitsSince = Time.FrameNumber });

    public static void StopAll(Component owner)
    {
        if (owner.routines == null) return;
        for (int i = 0; i < owner.routines.Count; i++) owner.routines[i].Stop();
        owner.routines = null;
    }

    public static void Tick(bool frameIsDrawn)
    {
        int count = running.Count;
        for (int i = 0; i < count; i++) running[i].Tick(frameIsDrawn);
        running.RemoveAll(static r => r.IsOver);
        if (!frameIsDrawn) MakeCalls();
    }

    static void MakeCalls()
    {
        int count = calls.Count;
        for (int i = 0; i < count; i++)
        {
            LaterCall call = calls[i];
            if (call.Owner.IsRemoved || !call.Owner.Owner.IsActive || call.WaitsSince == Time.FrameNumber) continue;
            call.Due -= Time.Delta;
            call.IsOver = call.Due <= 0 && Time.Delta > 0;
            calls[i] = call;
            if (!call.IsOver) continue;
            try { call.Operation(call.Owner); }
            catch (Exception error) { Log.Exception(error); }
        }
        calls.RemoveAll(static c => c.IsOver || c.Owner.IsRemoved);
    }

    static Routine Join(Component owner, Routine routine)
    {
        owner.routines ??= [];
        owner.routines.RemoveAll(static r => r.IsOver);
        owner.routines.Add(routine);
        running.Add(routine);
        return routine;
    }
}
