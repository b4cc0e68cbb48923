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
    readonly Action<Exception, string> logFailedHook = EngineCalls.LogFailedHook;

    public void Dispose() => EngineCalls.LogFailedHook = logFailedHook;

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
    [InlineData(false, "a False, b False, work 7, end a True, end b True, last")]
    [InlineData(true, "a False, b True, end a False, end b False, last")]
    public void Hooks_run_in_their_places_and_one_that_refuses_stops_only_the_work(bool refuses, string expected)
    {
        operation.Attach(2, (ref _, refused) => { events.Add($"b {refused}"); return true; }, (ref _, ran) => events.Add($"end b {ran}"));
        operation.Attach(1, (ref c, refused) => { events.Add($"a {refused}"); c.Given = 7; return !refuses; }, (ref _, ran) => events.Add($"end a {ran}"),
            (ref _, error) => { events.Add("last"); return error; });
        Run();
        Assert.Equal(expected, string.Join(", ", events));
    }

    [Fact]
    public void Finalizers_follow_a_failure_and_one_that_fails_itself_is_only_logged()
    {
        Exception failure = new("work"), replaced = new("replaced");
        EngineCalls.LogFailedHook = (error, name) => events.Add($"{name}: {error.Message}");
        operation.Attach(1, end: (ref _, _) => events.Add("end"), finalizer: (ref _, error) => error == failure ? replaced : null);
        operation.Attach(2, finalizer: FailingFinalizer);
        Assert.Same(replaced, Assert.Throws<Exception>(() => Run(failure)));
        Assert.Equal(["work 0", "OperationTests.FailingFinalizer: broken"], events);
    }

    static Exception? FailingFinalizer(ref Call call, Exception? error) => throw new InvalidOperationException("broken");
}
