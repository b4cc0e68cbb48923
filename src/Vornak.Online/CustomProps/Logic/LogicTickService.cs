using Vornak.Core;
using Vornak.World;

namespace Vornak.Online;

interface ILogicTickNode
{
    void LogicEvaluate();
}

/// <summary>
/// Runs the circuits of a level. In each physics step all logic props look at what has reached them since the last one and say
/// which numbers are high now; then these are delivered, so that each prop adds one step of delay. Other things act at once, and
/// only once for a number that stays high: a door would open and close all the time, and a message fill the chat.
/// </summary>
public sealed class LogicTickService : Component
{
    /// <summary>Things that hand on within each other; the rest waits its turn in the same step.</summary>
    const int Deepest = 64;

    /// <summary>
    /// Steps that circuits need to settle when a player has left his host: doors and lamps are as that one's circuits wanted them, and only
    /// what changes afterwards changes them.
    /// </summary>
    const int Settling = 50;

    /// <summary>A level that hands on more than this in a step would never come to an end.</summary>
    const int MostForwarded = 100_000;

    sealed class Route
    {
        public readonly List<Component> Receivers = [];
        public bool IsHigh;

        /// <summary>Delivered in the step before this one too, or by the host whom the player has just left.</summary>
        public bool Lasts;
        public int LastStep = int.MinValue;
    }

    static LogicTickService? instance;

    readonly List<ILogicTickNode> nodes = [];
    readonly List<(int Id, Route Route)> outputs = [];
    readonly Queue<int> waiting = [];
    Dictionary<int, Route>? routes;
    int step, depth, forwarded, settledAt;

    /// <summary>Only the host's level thinks.</summary>
    public static bool CanSimulate => !MultiplayerSession.IsActive || MultiplayerSession.IsHost;

    static LogicTickService Ensure() => instance ??= EngineCalls.NewObject.Call("MP Logic Tick Manager", typeof(LogicTickService)).Get<LogicTickService>()!;

    protected override void Removed()
    {
        if (ReferenceEquals(instance, this)) instance = null;
    }

    /// <summary>In a level with many props, timers and buttons would ask each of them.</summary>
    internal static void Attach() => TriggerHooks.Activate.Wrap(tellAll => id =>
    {
        if (instance == null || id < 0) tellAll(id);
        else if (instance.Find(id) is { } route)
            foreach (Component receiver in route.Receivers) Tell(receiver, id);
    });

    internal static void Register(ILogicTickNode node) => Ensure().nodes.Add(node);

    // ---- Steps ----

    protected override void Step()
    {
        step++;
        forwarded = 0;
        if (CanSimulate)
        {
            foreach (ILogicTickNode node in nodes) node.LogicEvaluate();
            for (int i = 0; i < outputs.Count; i++) Deliver(outputs[i].Route, outputs[i].Id);
        }
        else settledAt = step + Settling;
        foreach ((_, Route route) in outputs) route.IsHigh = false;
        outputs.Clear();
    }

    /// <summary>The number is high in this step. Several props may say so: it is delivered once.</summary>
    internal static void OutputHigh(int id)
    {
        if (Ensure().Find(id) is not { IsHigh: false } route) return;
        route.IsHigh = true;
        instance!.outputs.Add((id, route));
    }

    // ---- Delivery ----

    /// <summary>At once, to the same receivers in the same order as if everybody were asked.</summary>
    internal static void Send(int id)
    {
        if (CanSimulate) Ensure().Forward(id);
    }

    void Forward(int id)
    {
        if (depth == Deepest)
        {
            waiting.Enqueue(id);
            return;
        }
        depth++;
        try
        {
            if (Find(id) is { } route && HasRoomFor(route)) Deliver(route, id);
        }
        finally { depth--; }
        while (depth == 0 && waiting.TryDequeue(out int next)) Forward(next);
    }

    bool HasRoomFor(Route route)
    {
        if (forwarded > MostForwarded) return false;
        forwarded += route.Receivers.Count;
        if (forwarded > MostForwarded) VornakMultiplayerPlugin.LogInfo("The hubs of this level feed each other without end; the rest of this step is left out.");
        return forwarded <= MostForwarded;
    }

    void Deliver(Route route, int id)
    {
        if (route.LastStep != step) (route.Lasts, route.LastStep) = (route.LastStep == step - 1 || step <= settledAt, step);
        foreach (Component receiver in route.Receivers)
            if (!route.Lasts || receiver is ILogicTickNode or HubRuntime or TeleportZone) Tell(receiver, id);
    }

    static void Tell(Component receiver, int id)
    {
        if (receiver.IsRemoved || !receiver.Owner.IsActive) return;
        if (receiver is CustomPropRuntime prop) prop.Activate(id);
        else receiver.Owner.Send("Activate", id);
    }

    /// <summary>All that hear something stand in the level from its beginning on, and keep their numbers.</summary>
    Route? Find(int id)
    {
        routes ??= FindRoutes();
        return routes.GetValueOrDefault(id);
    }

    static Dictionary<int, Route> FindRoutes()
    {
        Dictionary<int, Route> found = [];
        foreach (Component receiver in Activation.Receivers)
        {
            if (receiver is CustomPropRuntime prop)
                foreach (int id in prop.Inputs) Add(found, id, receiver);
            else if (Activation.NumberOf(receiver) is { } number) Add(found, number, receiver);
        }
        return found;
    }

    static void Add(Dictionary<int, Route> routes, int id, Component receiver)
    {
        if (id < 0) return;
        if (!routes.TryGetValue(id, out Route? route)) routes[id] = route = new();
        // An object hears each number once.
        if (route.Receivers.Count == 0 || route.Receivers[^1].Owner != receiver.Owner) route.Receivers.Add(receiver);
    }
}
