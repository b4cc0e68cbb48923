/*
 * Holds who is prop, hunter and alive, which phase runs and when it ends, and leads a
 * hide-and-seek round through each frame. The host advances the round in Frame and answers
 * requests; the others send theirs to it and take its State packets through Accept, which replaces
 * their whole picture, and its other packets through Feel. After that, each frame plays the own
 * player, dresses the props and shows the message from these shared fields. Reset clears them
 * between levels.
 */
using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>
/// Some players hide as things of the level, the others seek and shoot them. The host runs the round and tells all how it stands; this file
/// has what every device knows of it, and the way of the packets.
/// </summary>
public sealed partial class PropHuntSystem : LobbyPart
{
    const int LongestName = 128;
    const float LongestPhase = 3630;

    /// <summary>
    /// Peer to the name of its thing, a key of things. Dead props keep their entry, so with five
    /// props of whom two are in alive, the counter says 2/5.
    /// </summary>
    static readonly Dictionary<ushort, string> props = [];
    /// <summary>
    /// Props and hunters share alive; a role alone doesn't say that somebody still plays.
    /// </summary>
    static readonly HashSet<ushort> alive = [], hunters = [];
    static PropHuntPhase phase;

    /// <summary>When the phase ends.</summary>
    static double deadline;
    static uint lastSequence;

    /// <summary>What one can hide as, by its name. Read when somebody first plays it.</summary>
    static readonly Lazy<Dictionary<string, RigidBody>> things = new(FindThings);

    // ---- In the lobby ----

    protected internal override void SceneBegan(Scene scene)
    {
        // Reading Value here loads the things as the level begins, not in the middle of play.
        if (Enabled) _ = things.Value;
        else previousHunters.Clear();
    }

    protected internal override void SceneEnds() => Reset();

    protected internal override void RulesChanged(SettingsPacket before)
    {
        // Goes on only when the mode has just been switched off; other changes of rules leave a
        // round alone.
        if (Rules.PropHunt || !before.PropHunt) return;
        LobbyEnded();
        OwnLoadout.GiveBack();
    }

    protected internal override void LobbyEnded()
    {
        Reset();
        previousHunters.Clear();
    }

    protected internal override void PeerLeft(ushort id)
    {
        round.Forget(id);
        props.Remove(id);
        alive.Remove(id);
        hunters.Remove(id);
        previousHunters.Remove(id);
    }

    protected internal override void Frame()
    {
        if (!Enabled) return;
        if (MultiplayerSession.IsHosting) RunRound(Time.UnscaledNow);
        if (!HeadlessLobbyService.IsHeadlessServer && NetworkAvatarManager.LocalBody is { } body) Play(body);
        DressProps();
        if (!HeadlessLobbyService.IsHeadlessServer) ShowMessage();
    }

    protected internal override void AfterFrame() => HoldHealth();

    /// <summary>
    /// Leaves previousHunters as it is, so that it outlasts a change of level; LobbyEnded clears
    /// it.
    /// </summary>
    static void Reset()
    {
        TakeOffDisguises();
        overlay.Hide();
        round.Reset();
        props.Clear();
        alive.Clear();
        hunters.Clear();
        phase = default;
        (deadline, lastSequence, sequence, broadcastAt, readySince) = (0, 0, 0, 0, 0);
        (changeAt, stunAt, pushAt, locatorAt, locatorUntil, isChangePending, gravityPenaltyTime) = (0, 0, 0, 0, 0, false, 0);
    }

    // ---- Packets ----

    /// <summary>This player asks for something. The host's own player passes the same tests as everybody.</summary>
    static bool Request(PropHuntPacket asked)
    {
        // False means that the request was not sent, and Play then lets the player ask again. On
        // the host the answer has already run when this returns, so callers set their own state
        // first.
        if (!MultiplayerSession.IsHosting) return MultiplayerSession.Send(asked, MultiplayerSession.HostPeerId);
        Answer(MultiplayerSession.LocalPeerId, asked);
        return true;
    }

    protected internal override void PacketCame(ushort sender, IGamePacket packet)
    {
        // The epoch drops packets that belong to another level.
        if (packet is not PropHuntPacket told || !Enabled || told.Epoch != MultiplayerSession.CurrentSceneEpoch) return;
        if (MultiplayerSession.IsHosting) Answer(sender, told);
        else if (told.Action == PropHuntAction.State) Accept(told);
        else Feel(told);
    }

    static void Accept(in PropHuntPacket state)
    {
        // Value is the seconds left, so clocks need not agree: 90 received at local time 1000
        // gives a deadline of 1090. NaN fails the range too. Both tests come before any change, so
        // a refused packet leaves the old state whole.
        if (state.Sequence <= lastSequence || !Enum.IsDefined(state.Phase) || state.Value is not (>= 0 and <= LongestPhase)) return;
        if (Array.Exists(state.Props, static prop => prop.Thing.Length > LongestName)) return;
        (lastSequence, phase, deadline) = (state.Sequence, state.Phase, Time.UnscaledNow + state.Value);
        props.Clear();
        // The indexer lets a peer named twice keep the last thing, where Add would throw.
        foreach ((ushort peer, string thing) in state.Props) props[peer] = thing;
        alive.Clear();
        alive.UnionWith(state.Alive);
        hunters.Clear();
        hunters.UnionWith(state.Hunters);
    }

    // ---- Disguises ----

    /// <summary>Loose things that stand in levels, and what becomes of pallets.</summary>
    static Dictionary<string, RigidBody> FindThings()
    {
        Dictionary<string, RigidBody> found = [];
        foreach (Template template in (Template[])[.. Resources.LoadAll<Template>("Building"), Template.Named("Spawnables/HalfPallet"), Template.Named("Spawnables/PalletSplit")])
            foreach (RigidBody thing in template.GetAllInChildren<RigidBody>())
                if ((thing.Get<World.CrateScript>() ?? thing.Get<SoundOnJointBreak>() ?? (Component?)null) != null) found.TryAdd(thing.Owner.Name, thing);
        VornakMultiplayerPlugin.LogInfo($"Prop Hunt: loaded {found.Count} disguises.");
        return found;
    }

    static void DressProps()
    {
        bool areLocated = phase == PropHuntPhase.Hunting && Time.UnscaledNow < locatorUntil && !HeadlessLobbyService.IsHeadlessServer;
        foreach ((ushort peer, string name) in props)
        {
            // Without a body or a known thing the prop is passed over and tried again in the next
            // frame.
            if (NetworkAvatarManager.BodyOf(peer) is not { } body || !things.Value.TryGetValue(name, out RigidBody? thing)) continue;
            PropHuntDisguise disguise = body.Get<PropHuntDisguise>() ?? body.Owner.Add<PropHuntDisguise>();
            disguise.Wear(peer, thing);
            if (areLocated && alive.Contains(peer)) disguise.Locate(locatorUntil);
            else disguise.Introduce();
        }
    }

    static void TakeOffDisguises()
    {
        foreach (PropHuntDisguise disguise in Find.All<PropHuntDisguise>(includeInactive: true)) disguise.Remove();
    }
}
