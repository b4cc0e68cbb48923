using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;

namespace Vornak.Core;

/// <summary>
/// A fixed point of the game at which other layers may step in. <typeparamref name="TCall"/> holds the object, the
/// arguments and the result of one call. Start hooks may change arguments or refuse the operation's own work; end hooks
/// run in every case that did not fail and may change the result; finalizers run last, with the exception or none, and
/// return the one to raise. An empty point costs one test.
/// </summary>
public sealed class Operation<TCall> where TCall : struct
{
    /// <summary>Returns false to refuse. <paramref name="refused"/> tells whether an earlier hook has.</summary>
    public delegate bool StartHook(ref TCall call, bool refused, ref object? handed);
    public delegate void EndHook(ref TCall call, bool ran, ref object? handed);
    public delegate Exception? Finalizer(ref TCall call, Exception? error, ref object? handed);
    public delegate void Work(ref TCall call);

    readonly record struct Hook(int Place, StartHook? Start, EndHook? End, Finalizer? Finalizer);

    Hook[] hooks = [];

    /// <summary>Adds a hook at its place in the row, whichever layer comes first. Its parts share a slot for what one hands to the next.</summary>
    public void Attach(int place, StartHook? start = null, EndHook? end = null, Finalizer? finalizer = null)
    {
        if (Array.Exists(hooks, h => h.Place == place)) throw new InvalidOperationException($"Place {place} in the row of {typeof(TCall).Name} is taken.");
        if (hooks.Length == MostHooks) throw new InvalidOperationException($"No place is left for another hook on {typeof(TCall).Name}.");
        hooks = [.. hooks.Append(new(place, start, end, finalizer)).OrderBy(static h => h.Place)];
    }

    public void Detach(int place) => hooks = [.. hooks.Where(h => h.Place != place)];

    public void Run(ref TCall call, Work work)
    {
        if (hooks.Length == 0) work(ref call);
        else RunHooked(ref call, work);
    }

    const int MostHooks = 16;

    /// <summary>What each hook hands from its start to its own end, in this one call.</summary>
    [InlineArray(MostHooks)]
    struct Handed { object? first; }

    void RunHooked(ref TCall call, Work work)
    {
        Hook[] row = hooks;
        Handed handed = default;
        Exception? error = null;
        try
        {
            bool refused = false;
            for (int i = 0; i < row.Length; i++)
                if (row[i].Start is { } start) refused |= !start(ref call, refused, ref handed[i]);
            if (!refused) work(ref call);
            for (int i = 0; i < row.Length; i++) row[i].End?.Invoke(ref call, !refused, ref handed[i]);
        }
        catch (Exception thrown) { error = thrown; }
        for (int i = 0; i < row.Length; i++)
        {
            if (row[i].Finalizer is not { } finalizer) continue;
            try { error = finalizer(ref call, error, ref handed[i]); }
            catch (Exception failed) { EngineCalls.LogFailedHook.Call(failed, $"{finalizer.Method.DeclaringType?.Name}.{finalizer.Method.Name}"); }
        }
        if (error != null) ExceptionDispatchInfo.Throw(error);
    }
}
