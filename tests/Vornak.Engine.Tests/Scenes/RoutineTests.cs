/*
 * Tests routines, iterators that yield a Wait and are resumed by Loop.RunFrame once it is over.
 * Steps logs a numbered entry before each wait, "done" when it reaches the end and "clean" when
 * its finally block runs, so the log shows how far a routine came and how it ended.
 */
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Scenes;

public sealed class RoutineTests : IDisposable
{
    readonly ContentFixture content = new();
    readonly List<string> log = [];
    readonly Worker worker = new SceneObject("Worker").Add<Worker>();

    public sealed class Worker : Component;

    public void Dispose() => content.Dispose();

    void Run(int frames) { for (int i = 0; i < frames; i++) Loop.RunFrame(0.1f); }

    IEnumerator<Wait> Steps(string name, params Wait[] waits)
    {
        try
        {
            for (int i = 0; i < waits.Length; i++)
            {
                log.Add($"{name}{i}");
                yield return waits[i];
            }
            log.Add($"{name} done");
        }
        finally { log.Add($"{name} clean"); }
    }

    [Fact]
    public void Waits_last_as_long_as_they_say()
    {
        bool door = false;
        Routine a = worker.StartRoutine(Steps("a", Wait.Frame, Wait.Seconds(0.25f), Wait.RealSeconds(0.15f)));
        worker.StartRoutine(Steps("b", Wait.Until(a), Wait.Until(() => door)));
        worker.CallLater(0.15f, _ => log.Add("call"));
        // StartRoutine runs a routine up to its first wait at once, without a frame.
        Assert.Equal(["a0", "b0"], log);
        Run(1);
        Assert.Equal("a1", log[^1]);
        Run(1);
        Assert.Equal("call", log[^1]);
        // One frame of the 0.25 seconds has passed. Game time now stands still, so nine more
        // frames bring no progress.
        Time.Scale = 0;
        Run(9);
        Assert.Equal("call", log[^1]);
        Time.Scale = 1;
        // Two more frames make 0.3 of game time since a1, which is past 0.25.
        Run(2);
        Assert.Equal("a2", log[^1]);
        Time.Scale = 0;
        // RealSeconds ignores the scale: two frames give 0.2, past 0.15. The end of a then
        // releases b in the same frame.
        Run(2);
        Assert.Equal(["a done", "a clean", "b1"], log[^3..]);
        door = true;
        Run(1);
        Assert.Equal("b clean", log[^1]);
    }

    [Fact]
    public void Routines_rest_with_their_object_and_end_with_their_component()
    {
        worker.StartRoutine(Steps("a", Wait.Seconds(0.25f), Wait.Seconds(99)));
        Run(2);
        worker.Owner.Active = false;
        // These nine frames do not count, as the owner is off. With the 0.2 from before, the
        // single frame further down makes 0.3 and ends the wait, even though the component itself
        // is switched off.
        Run(9);
        worker.Owner.Active = true;
        worker.Active = false;
        Assert.Equal(["a0"], log);
        Run(1);
        Assert.Equal(["a0", "a1"], log);
        worker.Remove();
        Run(1);
        // There is no "a done": removal ends the routine in the middle of its wait, but its
        // finally block still runs.
        Assert.Equal(["a0", "a1", "a clean"], log);
    }

    [Fact]
    public void Clearing_up_happens_however_a_routine_ends()
    {
        IEnumerator<Wait> Failing()
        {
            try { yield return Wait.Frame; throw new InvalidOperationException("oh"); }
            finally { log.Add("failing clean"); }
        }
        Routine? own = null;
        IEnumerator<Wait> Stopping()
        {
            // Stop is called from inside the running routine, which therefore goes on to its next
            // yield. It ends there, so "never" is not logged.
            try { yield return Wait.Frame; own!.Stop(); yield return Wait.Frame; log.Add("never"); }
            finally { log.Add("stopping clean"); }
        }
        worker.StartRoutine(Failing());
        // This exception comes from the condition and not from the routine's body. The routine
        // must be ended and cleaned up all the same.
        worker.StartRoutine(Steps("b", Wait.Until(() => throw new InvalidOperationException("no"))));
        own = worker.StartRoutine(Stopping());
        worker.StartRoutine(Steps("c", Wait.EndOfFrame));
        Run(3);
        Assert.Equal(["b0", "c0", "failing clean", "b clean", "stopping clean", "c done", "c clean"], log);
        Assert.Equal(["InvalidOperationException: oh", "InvalidOperationException: no"], content.Reports);
    }
}
