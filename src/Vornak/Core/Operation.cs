using System.Runtime.ExceptionServices;

namespace Vornak.Core;

/// <summary>
/// A fixed point of the game at which other layers may step in. <typeparamref name="TCall"/> holds the object, the
/// arguments and the result of one call, and whatever a hook hands to its own end. Start hooks may change arguments or
/// refuse the operation's own work; end hooks run in every case that did not fail and may change the result; finalizers
/// run last, with the exception or none, and return the one to raise. An empty point costs one test.
/// </summary>
public sealed class Operation<TCall> where TCall : struct
{
    /// <summary>Returns false to refuse. <paramref name="refused"/> tells whether an earlier hook has.</summary>
    public delegate bool StartHook(ref TCall call, bool refused);
    public delegate void EndHook(ref TCall call, bool ran);
    public delegate Exception? Finalizer(ref TCall call, Exception? error);
    public delegate void Work(ref TCall call);

    readonly record struct Hook(int Place, StartHook? Start, EndHook? End, Finalizer? Finalizer);

    Hook[] hooks = [];

    /// <summary>Adds a hook at its place in the row, whichever layer comes first. Its parts share what lies in the call.</summary>
    public void Attach(int place, StartHook? start = null, EndHook? end = null, Finalizer? finalizer = null) =>
        hooks = [.. hooks.Append(new(place, start, end, finalizer)).OrderBy(static h => h.Place)];

    public void Detach(int place) => hooks = [.. hooks.Where(h => h.Place != place)];

    public void Run(ref TCall call, Work work)
    {
        if (hooks.Length == 0) work(ref call);
        else RunHooked(ref call, work);
    }

    void RunHooked(ref TCall call, Work work)
    {
        Exception? error = null;
        try
        {
            bool refused = false;
            foreach (Hook hook in hooks)
                if (hook.Start != null) refused |= !hook.Start(ref call, refused);
            if (!refused) work(ref call);
            foreach (Hook hook in hooks) hook.End?.Invoke(ref call, !refused);
        }
        catch (Exception thrown) { error = thrown; }
        foreach (Hook hook in hooks)
        {
            if (hook.Finalizer == null) continue;
            try { error = hook.Finalizer(ref call, error); }
            catch (Exception failed) { EngineCalls.LogFailedHook(failed, $"{hook.Finalizer.Method.DeclaringType?.Name}.{hook.Finalizer.Method.Name}"); }
        }
        if (error != null) ExceptionDispatchInfo.Throw(error);
    }
}
