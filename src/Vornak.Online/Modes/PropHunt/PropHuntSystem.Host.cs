/*
 * Runs the round on the host and decides what players may do in it. RunRound starts a round when
 * all are ready, strikes out the dead, lets the round advance, and then restarts the level or
 * broadcasts the state. Answer takes the requests of players, measures with the bodies as the host
 * sees them, asks the round, and sends what follows through Tell. Setting broadcastAt to 0 makes
 * the next pass send the state without waiting for the interval.
 */
using Vornak.World;

namespace Vornak.Online;

// On the host: the round, and what players may do in it.
public sealed partial class PropHuntSystem
{
    const double BroadcastInterval = 0.5;

    /// <summary>Seconds to wait for those whom the host still sees dead: they may not have left the last level yet.</summary>
    const double MostPatience = 10;

    /// <summary>Of the gun's pause between two shots: they come in fits and starts.</summary>
    const float ShotHaste = 0.8f;
    const double LeastShotPause = 0.05;

    /// <summary>How much further than the gun shoots somebody may be, whom it hit a moment ago.</summary>
    const float Tolerance = 5;

    static readonly PropHuntRound round = new();

    /// <summary>Others come first.</summary>
    static readonly HashSet<ushort> previousHunters = [];

    static uint sequence;
    /// <summary>
    /// A readySince of 0 means that the wait for the dead has not begun.
    /// </summary>
    static double broadcastAt, readySince;

    static void RunRound(double now)
    {
        if (round.Phase == PropHuntPhase.Waiting) TryStart(now);
        // Before Advance, so a death counts in the same pass. A player without a body stays in,
        // and so does another who looks dead but has not told his state yet.
        round.Alive.RemoveWhere(static player => NetworkAvatarManager.BodyOf(player) is { isAlive: false } && (player == Own || IsKnown(player)));
        PropHuntPhase before = round.Phase;
        round.Advance(now);
        if (round.Phase != before) broadcastAt = 0;
        // If the restart does not succeed, the phase stays and it is tried again in the next pass.
        if (round.IsRestartDue(now)) Restart();
        else if (now >= broadcastAt) Broadcast(now);
    }

    /// <summary>He has told how he is.</summary>
    static bool IsKnown(ushort player) => NetworkAvatarManager.ReplicaForBody(NetworkAvatarManager.BodyOf(player)) is { receivedFirstSnapshot: true, receivedPlayerState: true };

    static void TryStart(double now)
    {
        List<ushort> players = [.. MultiplayerSession.PeerIds()];
        // Asked before the host adds himself, as the test needs a replica that has received
        // something.
        bool areAllHere = players.TrueForAll(IsKnown);
        if (!HeadlessLobbyService.IsHeadlessServer) players.Add(Own);
        areAllHere &= players.TrueForAll(static player => NetworkAvatarManager.BodyOf(player) != null);
        // The dead are taken out here, but remembered as a reason to wait.
        bool areAllAlive = players.RemoveAll(static player => NetworkAvatarManager.BodyOf(player) is not { isAlive: true }) == 0;
        if (!areAllHere || players.Count < 2 || things.Value.Count < 2)
        {
            readySince = 0;
            return;
        }
        if (readySince == 0) readySince = now;
        // With somebody dead the start waits up to 10 seconds from readiness, then goes ahead with
        // the living, if there are still two.
        if (!areAllAlive && now < readySince + MostPatience) return;

        // False sorts before true, so those who hunted last time come at the end; chance decides
        // among equals.
        ushort[] inTurn = [.. players.OrderBy(previousHunters.Contains).ThenBy(static _ => Chance.Value)];
        // At least one player is left to hide: with 3 players and 4 hunters wanted, 2 hunt.
        round.Start(players, inTurn[..Math.Min(MultiplayerSession.PropHuntHunters, players.Count - 1)], now, MultiplayerSession.PropHuntTime);
        IReadOnlyCollection<string> thingsHere = ThingsHere();
        // Hunters are refused by the round itself. The cooldown of 0 leaves the first change of
        // one's own free at once.
        foreach (ushort player in players) round.Change(player, thingsHere, now, cooldown: 0);
    }

    /// <summary>What stands in this level just now. Anything else gives itself away, but one kind alone leaves no choice.</summary>
    static IReadOnlyCollection<string> ThingsHere()
    {
        HashSet<string> here = [];
        foreach (Component thing in (Component[])[.. Find.All<CrateScript>(), .. Find.All<SoundOnJointBreak>()])
            here.Add(WorldReplication.CleanCloneName(thing.Owner.Name));
        // Only kinds that can be worn count. If one or none is left, all known kinds are offered
        // instead.
        here.IntersectWith(things.Value.Keys);
        return here.Count > 1 ? here : things.Value.Keys;
    }

    static void Restart()
    {
        if (!AutoRestartSystem.TryRestart()) return;
        previousHunters.Clear();
        // Copied, because the next start clears the round's own set. Only a restart that succeeded
        // gets here.
        previousHunters.UnionWith(round.Hunters);
    }

    static void Broadcast(double now)
    {
        broadcastAt = now + BroadcastInterval;
        // Sends the seconds left rather than the deadline, which is a time on the host's clock.
        // The single player named is a hunter, from whom a reader without a list of hunters makes
        // one.
        PropHuntPacket state = new(MultiplayerSession.CurrentSceneEpoch, ++sequence, PropHuntAction.State, round.Hunters.FirstOrDefault(), round.Phase,
            (float)Math.Max(0, round.Deadline - now), [.. round.Props.Select(static prop => (prop.Key, prop.Value))], [.. round.Alive], [.. round.Hunters]);
        Accept(state);
        MultiplayerSession.Send(state, 0);
    }

    // ---- What players ask for ----

    static void Answer(ushort player, in PropHuntPacket asked)
    {
        if (!round.Alive.Contains(player)) return;
        double now = Time.UnscaledNow;
        // Either may be null, as some requests name nobody. The cases that need a body test for
        // it, and otherwise the request goes unanswered.
        BodyScript? body = NetworkAvatarManager.BodyOf(player), target = NetworkAvatarManager.BodyOf(asked.Player);
        switch (asked.Action)
        {
            case PropHuntAction.Change:
                if (round.Change(player, ThingsHere(), now, MultiplayerSession.PropHuntChangeCooldown)) broadcastAt = 0;
                // Answered even after a refusal, so the player learns how long he really has to
                // wait.
                Tell(new(PropHuntAction.ChangeResult, player, (float)round.ChangeCooldown(player, now)));
                break;
            case PropHuntAction.Stun when body != null && target != null:
                float distance = Vector2.Distance(body.Transform.Position, target.Transform.Position);
                if (round.Stun(player, asked.Player, distance, now, MultiplayerSession.PropHuntStunCooldown)) Tell(new(PropHuntAction.Shock, asked.Player));
                break;
            case PropHuntAction.Hit when body != null && target != null: Hit(player, body, asked.Player, target, asked.Value, now); break;
            case PropHuntAction.Miss:
                // A miss uses up the same pause as a hit, so one shot cannot be told as both.
                if (round.Shoot(player, now, ShotPause)) Tell(new(PropHuntAction.Penalty, player));
                break;
            case PropHuntAction.Push when body != null && target?.Get<PropHuntDisguise>() is { } disguise:
                if (round.Push(player, asked.Player, asked.Value, disguise.DistanceFrom(body.Transform.Position), now))
                    Tell(new(PropHuntAction.Push, asked.Player, asked.Value));
                break;
            case PropHuntAction.KickMiss:
                if (round.KickMiss(player, now)) Tell(new(PropHuntAction.Penalty, player));
                break;
            case PropHuntAction.Locator:
                if (MultiplayerSession.PropHuntLocator && round.Locate(player, now, MultiplayerSession.PropHuntLocatorCooldown))
                    Tell(new(PropHuntAction.Located, player));
                break;
        }
    }

    /// <summary>
    /// A gun with a delay of 0.5 gives 0.4; one with 0.05 would give 0.04 and is held at 0.05.
    /// </summary>
    static double ShotPause => Math.Max(LeastShotPause, Magnum.fireDelay * ShotHaste);

    static void Hit(ushort hunter, BodyScript shooter, ushort prop, BodyScript hit, float distance, double now)
    {
        WeaponPreset gun = Magnum;
        // Written as a negated range, so that a distance which is no number is refused too.
        if (!round.Alive.Contains(prop) || !round.Props.ContainsKey(prop) || !(distance >= 0 && distance <= gun.range)) return;
        // The round is asked last, as its yes already starts the pause; a shot from too far away
        // costs none.
        if (Vector2.Distance(shooter.mainTorso.Position, hit.mainTorso.Position) > gun.range + Tolerance || !round.Shoot(hunter, now, ShotPause)) return;
        // With damage 40, falloff 2 and distance 5 it is 30, give or take the gun's spread. The
        // clamp below leaves at least 1, however far the shot went.
        float damage = gun.damage + Chance.Range(-gun.damageRange, gun.damageRange) - distance * gun.falloff;
        Tell(new(PropHuntAction.Damage, prop, Math.Clamp(damage, 1, MostDamage), [hunter]));
        Tell(new(PropHuntAction.Reward, hunter));
    }

    /// <summary>All see who is stunned or looks for props; everything else only its player feels.</summary>
    static void Tell(PropHuntPacket effect)
    {
        bool isForAll = effect.Action is PropHuntAction.Shock or PropHuntAction.Located;
        // The host feels his own effects directly. One meant for him alone is not sent at all,
        // while one for all is both felt here and sent.
        if (isForAll || effect.Player == Own) Feel(effect);
        if (isForAll) MultiplayerSession.Send(effect, 0);
        else if (effect.Player != Own) MultiplayerSession.Send(effect, effect.Player);
    }
}
