/*
 * Flip-flops and a latch, each holding one bit from step to step. In each step Evaluate asks the
 * subclass's Next for the new bit, stores it and reports either q or notQ as high. The order of
 * ListInputs decides which argument of Next an input becomes, so the two must be changed together.
 */
namespace Vornak.Online;

public abstract class MemoryData
{
    public int q = -1, notQ = -1, initialQ;
}

/// <summary>A prop that remembers one bit, and says in each step which it is.</summary>
public abstract class MemoryRuntime<TData> : LogicRuntimeBase<TData> where TData : MemoryData
{
    bool q, wasClockHigh;

    private protected override void Begin(Vector2 size)
    {
        // Registers the prop with the tick service; without it Evaluate would not be called.
        base.Begin(size);
        q = data.initialQ != 0;
    }

    private protected sealed override void Evaluate(bool first, bool second, bool third)
    {
        q = Next(q, first, second, third);
        LogicTickService.OutputHigh(q ? data.q : data.notQ);
    }

    private protected abstract bool Next(bool q, bool first, bool second, bool third);

    /// <summary>A clock counts in the step in which it rises. Asked once a step.</summary>
    private protected bool Rises(bool clock)
    {
        // The first step compares with low, so a clock that is high from the start rises there.
        // Low, high, high, low, high rises in steps 2 and 5.
        bool rises = clock && !wasClockHigh;
        wasClockHigh = clock;
        return rises;
    }
}

public sealed class DFlipFlopData : MemoryData
{
    public int d = -1, clock = -1;
}

public sealed class DFlipFlopRuntime : MemoryRuntime<DFlipFlopData>
{
    private protected override int[] ListInputs() => [data.d, data.clock];
    private protected override bool Next(bool q, bool d, bool clock, bool _) => Rises(clock) ? d : q;
}

public sealed class TFlipFlopData : MemoryData
{
    public int t = -1, clock = -1;
}

public sealed class TFlipFlopRuntime : MemoryRuntime<TFlipFlopData>
{
    private protected override int[] ListInputs() => [data.t, data.clock];
    /// <summary>
    /// Rises stands first because it also stores the clock. Behind t, a low t would skip it, and a
    /// clock held high could later pass for a new rise.
    /// </summary>
    private protected override bool Next(bool q, bool t, bool clock, bool _) => Rises(clock) && t ? !q : q;
}

public sealed class JkFlipFlopData : MemoryData
{
    public int j = -1, k = -1, clock = -1;
}

public sealed class JkFlipFlopRuntime : MemoryRuntime<JkFlipFlopData>
{
    private protected override int[] ListInputs() => [data.j, data.k, data.clock];
    /// <summary>
    /// On a rise a set bit asks only k, a cleared one only j. With both high, 1 becomes 0 and 0
    /// becomes 1.
    /// </summary>
    private protected override bool Next(bool q, bool j, bool k, bool clock) => !Rises(clock) ? q : q ? !k : j;
}

public sealed class SrLatchData : MemoryData
{
    public int set = -1, reset = -1;
}

public sealed class SrLatchRuntime : MemoryRuntime<SrLatchData>
{
    private protected override int[] ListInputs() => [data.set, data.reset];
    /// <summary>
    /// Both high keeps the bit, just as both low does. Otherwise set alone tells the result, since
    /// reset is then its opposite.
    /// </summary>
    private protected override bool Next(bool q, bool set, bool reset, bool _) => set == reset ? q : set;
}
