using Vornak.World;

namespace Vornak.Online;

// Timers run at the host's. Whoever leaves goes on with those that run then.
public sealed partial class WorldEnvironmentReplication
{
    sealed record WorldTimer(ulong Id, Component Timer)
    {
        public bool Runs => Timer is TimedTrigger { active: true } or DelayedTrigger { counting: true };
    }

    readonly WorldRegistry<Component, WorldTimer> timers = new(static (id, timer) => new(id, timer));

    void FillTimers() => timers.Fill(world, [.. Find.All<TimedTrigger>(includeInactive: true), .. Find.All<DelayedTrigger>(includeInactive: true)]);

    /// <summary>On a client, where no time passes for them.</summary>
    static void ApplyTimer(Component timer, bool runs)
    {
        if (timer is TimedTrigger repeating) (repeating.active, repeating.curCycleTime) = (runs, repeating.cycleTime);
        if (timer is DelayedTrigger single) (single.counting, single.curDelay) = (runs, single.desiredDelay);
    }
}
