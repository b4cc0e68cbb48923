using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>Components whose start is still to come, by the start order of their kind, then by creation.</summary>
static class Starts
{
    static readonly PriorityQueue<Component, (int, int)> waiting = new();

    public static void Ask(Component component)
    {
        if (!component.Kind.HasStarted) { component.wasStarted = true; return; }
        if (component.isWaitingToStart) return;
        component.isWaitingToStart = true;
        waiting.Enqueue(component, (component.Kind.StartOrder, component.Sequence));
    }

    /// <summary>Runs all that are due, with those that are made meanwhile.</summary>
    public static void Run()
    {
        while (waiting.TryDequeue(out Component? component, out _))
        {
            component.isWaitingToStart = false;
            // What was switched off meanwhile asks again when it is switched on.
            if (component.wasStarted || !component.isRunning) continue;
            component.wasStarted = true;
            try { component.Started(); }
            catch (Exception error) { Log.Exception(error); }
        }
    }
}
