/*
 * Checks the order and the error handling of an operation with hooks around its work. Hooks write
 * what they see into the events list, and Run adds an entry for the work itself, so one list shows
 * the whole sequence.
 */
using Vornak.Core;

namespace Vornak.Tests.Core;

public sealed class OperationTests : IDisposable
{
    struct Call
    {
        public int Given;
    }

    readonly Operation<Call> operation = new();
    readonly List<string> events = [];

    /// <summary>
    /// The log hook is static and one test replaces it, so it is kept here before the test and put
    /// back by Dispose.
    /// </summary>
    readonly Action<Exception, string> logFailedHook = EngineCalls.LogFailedHook.Call;

    public void Dispose() => EngineCalls.LogFailedHook.Wrap(_ => logFailedHook);

    void Run(Exception? failure = null)
    {
        Call call = default;
        operation.Run(ref call, (ref c) =>
        {
            events.Add($"work {c.Given}");
            if (failure != null) throw failure;
        });
    }

    [Theory]
    [InlineData(false, "a False, b False, work 7, end a True, end b True, last a")]
    [InlineData(true, "a False, b True, end a False, end b False, last a")]
    public void Hooks_run_in_their_places_and_one_that_refuses_stops_only_the_work(bool refuses, string expected)
    {
        // Attached as 2 before 1, though a is expected before b: the number decides, not the order
        // of attaching. When a refuses, b still runs and sees True, the work is skipped and both
        // ends are told that it did not run.
        operation.Attach(2, (ref _, refused, ref handed) => { events.Add($"b {refused}"); handed = "b"; return true; }, (ref _, ran, ref handed) => events.Add($"end {handed} {ran}"));
        operation.Attach(1, (ref c, refused, ref handed) => { events.Add($"a {refused}"); c.Given = 7; handed = "a"; return !refuses; }, (ref _, ran, ref handed) => events.Add($"end {handed} {ran}"),
            (ref _, error, ref handed) => { events.Add($"last {handed}"); return error; });
        Run();
        Assert.Equal(expected, string.Join(", ", events));
    }

    [Fact]
    public void Finalizers_follow_a_failure_and_one_that_fails_itself_is_only_logged()
    {
        Exception failure = new("work"), replaced = new("replaced");
        EngineCalls.LogFailedHook.Wrap(_ => (error, name) => events.Add($"{name}: {error.Message}"));
        operation.Attach(1, end: (ref _, _, ref _) => events.Add("end"), finalizer: (ref _, error, ref _) => error == failure ? replaced : null);
        operation.Attach(2, finalizer: FailingFinalizer);
        Assert.Same(replaced, Assert.Throws<Exception>(() => Run(failure)));
        // The end hook is missing because the work threw. Hook 1's finalizer swaps the error, hook
        // 2's throws and is logged, and the swapped error still reaches the caller.
        Assert.Equal(["work 0", "OperationTests.FailingFinalizer: broken"], events);
    }

    static Exception? FailingFinalizer(ref Call call, Exception? error, ref object? handed) => throw new InvalidOperationException("broken");
}
