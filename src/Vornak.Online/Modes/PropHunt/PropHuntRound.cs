/*
 * Keeps the rules of a round as plain state, without clock or network: callers pass in the time
 * and get back whether something was allowed. Start sets the roles and begins the hiding, Advance
 * moves on through hunting to a winner, and IsRestartDue tells when the end has been shown long
 * enough. The requests of players check phase and role first and then the shared table of pauses.
 */
namespace Vornak.Online;

/// <summary>
/// A round, as the host counts it: who hides as what, who seeks, who is still in, and what each may do again when. Times are given in
/// seconds.
/// </summary>
sealed class PropHuntRound
{
    const double HidingTime = 30, EndTime = 5;

    /// <summary>Seconds between two pushes, and between two kicks that cost something.</summary>
    public const double PushPause = 0.1;
    const double KickPause = 0.4;

    public const float StunReach = 2.4f;
    const float PushReach = 1;

    /// <summary>
    /// By action and player, the time from which it is allowed again. No entry means at once.
    /// </summary>
    readonly Dictionary<(PropHuntAction, ushort), double> allowedAt = [];
    double huntingTime;

    public readonly Dictionary<ushort, string> Props = [];

    /// <summary>Props and hunters who are still in.</summary>
    public readonly HashSet<ushort> Alive = [], Hunters = [];

    public PropHuntPhase Phase { get; private set; }

    /// <summary>Of the phase; then the level begins again if somebody has won.</summary>
    public double Deadline { get; private set; }

    bool IsRunning => Phase is PropHuntPhase.Hiding or PropHuntPhase.Hunting;

    public void Reset()
    {
        Props.Clear();
        Alive.Clear();
        Hunters.Clear();
        allowedAt.Clear();
        (Phase, Deadline) = (PropHuntPhase.Waiting, 0);
    }

    public void Start(IReadOnlyCollection<ushort> players, IReadOnlyCollection<ushort> hunters, double now, double seconds)
    {
        // Refuses no hunters, one named twice, one who does not play, and a round without props:
        // players 1 and 2 with hunter 1 will do, with hunters 1 and 2 it throws. Checked before
        // Reset, so a refused start leaves the round as it was.
        if (hunters.Count == 0 || hunters.Distinct().Count() < hunters.Count || hunters.Except(players).Any() || players.Distinct().Count() <= hunters.Count)
            throw new ArgumentException("A hunter and at least one prop are required.");
        Reset();
        Alive.UnionWith(players);
        Hunters.UnionWith(hunters);
        (Phase, Deadline, huntingTime) = (PropHuntPhase.Hiding, now + HidingTime, seconds);
    }

    /// <summary>He has gone, and the next player may have his number.</summary>
    public void Forget(ushort player)
    {
        Props.Remove(player);
        Alive.Remove(player);
        Hunters.Remove(player);
        // Dictionary in current .NET allows removing while its keys are gone through; adding here
        // would throw.
        foreach ((PropHuntAction, ushort) action in allowedAt.Keys)
            if (action.Item2 == player) allowedAt.Remove(action);
    }

    public void Advance(double now)
    {
        if (!IsRunning) return;
        // Asked first, so if the last hunter and the last prop go together, the props win.
        if (!Hunters.Overlaps(Alive)) End(PropHuntPhase.PropsWin, now);
        else if (Alive.IsSubsetOf(Hunters)) End(PropHuntPhase.HunterWins, now);
        else if (now >= Deadline && Phase == PropHuntPhase.Hiding)
        {
            (Phase, Deadline) = (PropHuntPhase.Hunting, Deadline + huntingTime);
            // Hunting is counted from the old deadline, not from now, so a late call gives no
            // extra time. Started at 100 with 300 seconds, hiding ends at 130 and hunting at 430;
            // a first call at 431 ends the round at once.
            if (now >= Deadline) End(PropHuntPhase.PropsWin, now);
        }
        else if (now >= Deadline) End(PropHuntPhase.PropsWin, now);
    }

    void End(PropHuntPhase phase, double now) => (Phase, Deadline) = (phase, now + EndTime);

    /// <summary>
    /// The pattern takes in both winners before the time is compared, so either one waits for the
    /// deadline.
    /// </summary>
    public bool IsRestartDue(double now) => Phase is PropHuntPhase.PropsWin or PropHuntPhase.HunterWins && now >= Deadline;

    // ---- What players ask for ----

    bool IsProp(ushort player) => IsRunning && Alive.Contains(player) && !Hunters.Contains(player);
    public bool IsHunting(ushort player) => Phase == PropHuntPhase.Hunting && Alive.Contains(player) && Hunters.Contains(player);

    /// <summary>
    /// Notes the next time as soon as it agrees, so it has to be the last condition asked. A
    /// refusal changes nothing: with a pause of 0.4 from 10, asking at 10.3 fails and does not put
    /// off 10.5.
    /// </summary>
    bool MayUse(PropHuntAction action, ushort player, double now, double pause)
    {
        if (now < allowedAt.GetValueOrDefault((action, player), double.MinValue)) return false;
        allowedAt[(action, player)] = now + pause;
        return true;
    }

    public double ChangeCooldown(ushort player, double now) => Math.Max(0, allowedAt.GetValueOrDefault((PropHuntAction.Change, player), now) - now);

    /// <summary>Another thing than before, by chance.</summary>
    public bool Change(ushort player, IEnumerable<string> things, double now, double cooldown)
    {
        if (!IsProp(player)) return false;
        // Without a thing so far nothing is left out, as null equals no name.
        string[] others = [.. things.Where(thing => thing != Props.GetValueOrDefault(player))];
        // The choice is checked before the pause, so having nothing else to become costs no
        // cooldown.
        if (others.Length == 0 || !MayUse(PropHuntAction.Change, player, now, cooldown)) return false;
        Props[player] = Chance.Of(others);
        return true;
    }

    /// <summary>
    /// Allowed during hiding as well as hunting, unlike what hunters ask for.
    /// </summary>
    public bool Stun(ushort player, ushort hunter, float distance, double now, double cooldown) =>
        IsProp(player) && Alive.Contains(hunter) && Hunters.Contains(hunter) && distance <= StunReach && MayUse(PropHuntAction.Stun, player, now, cooldown);

    /// <summary>Hits and misses alike.</summary>
    public bool Shoot(ushort hunter, double now, double pause) => IsHunting(hunter) && MayUse(PropHuntAction.Hit, hunter, now, pause);

    /// <summary>
    /// The direction has to be exactly 1 or -1, so a player cannot ask for a stronger push.
    /// </summary>
    public bool Push(ushort hunter, ushort prop, float direction, float distance, double now) =>
        IsHunting(hunter) && IsProp(prop) && direction is 1 or -1 && distance <= PushReach && MayUse(PropHuntAction.Push, hunter, now, PushPause);

    public bool KickMiss(ushort hunter, double now) => IsHunting(hunter) && MayUse(PropHuntAction.KickMiss, hunter, now, KickPause);

    public bool Locate(ushort hunter, double now, double cooldown) => IsHunting(hunter) && MayUse(PropHuntAction.Locator, hunter, now, cooldown);
}
