using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>
/// Something that a player walks up to and uses, and that then needs a while. The host decides who was first; what it does to a body
/// happens on that player's own device, and all see it.
/// </summary>
public sealed class StationRuntime : Component
{
    const float Reach = 1.25f;

    /// <summary>Other players are a little elsewhere on the host's screen.</summary>
    const float ReachOfOthers = 2.5f;

    /// <summary>Seconds in which a second press of the key asks for nothing.</summary>
    const double Patience = 0.5;

    const float TimerHeight = 0.55f;

    static readonly List<StationRuntime> stations = [];

    readonly HashSet<ushort> usedPlayers = [];
    ulong id;
    bool oneTimeUse;
    int cooldown, useCount;
    double readyAt, requestedAt = -10;
    float promptHeight;
    WorldText timer = null!;
    int shownSeconds;

    /// <summary>What it does: to whom, if he is here, and whether he is the player of this device.</summary>
    Action<BodyScript?, bool> use = null!;

    public static IReadOnlyList<StationRuntime> All => stations;

    /// <summary>Seconds.</summary>
    public double CooldownRemaining => Math.Max(0, readyAt - Time.UnscaledNow);

    public Vector2 PromptPosition => Transform.Position + promptHeight * Transform.Up;

    internal static void Attach() => PlayerHooks.Frame.Attach(HookPlace.Stations, end: static (ref call, _, ref _) => Offer(call.Player));

    protected override void Created() => stations.Add(this);
    protected override void Removed() => stations.Remove(this);

    internal void Configure(bool oneTimeUse, int cooldown, float promptHeight, Action<BodyScript?, bool> use)
    {
        (this.oneTimeUse, this.cooldown, this.promptHeight, this.use) = (oneTimeUse, Math.Max(0, cooldown), promptHeight, use);
        id = NetworkWireId.FromString(Owner.Name);
        timer = new SceneObject("Timer", Transform).Add<WorldText>();
        (timer.SortingLayer, timer.Order, timer.Bold) = (SortingLayer.Foreground, 900, true);
    }

    /// <summary>Who hides or seeks gets no help.</summary>
    internal bool AvailableFor(ushort player) => CooldownRemaining == 0 && !PropHuntSystem.Enabled && !(oneTimeUse && usedPlayers.Contains(player));

    static StationRuntime? Find(ulong id) => stations.FindLast(station => station.id == id);

    // ---- This player ----

    /// <summary>There is one key for buttons, zones and stations: those that offered it before come first.</summary>
    static void Offer(PlayerScript player)
    {
        if (player.buttonKeyIcon.Active || Nearby() is not { } station) return;
        player.buttonKeyIcon.Active = true;
        player.buttonKeyIcon.Transform.Position = station.PromptPosition;
        if (player.Pressed("Use")) station.Ask();
    }

    static StationRuntime? Nearby()
    {
        if (stations.Count == 0 || NetworkAvatarManager.LocalBody is not { } body || !body.IsConsc() || GameManager.main is not { paused: false }) return null;
        StationRuntime? nearest = null;
        float least = Reach;
        foreach (StationRuntime station in stations)
        {
            float distance = Vector2.Distance(station.Transform.Position, body.Transform.Position);
            if (distance >= least || !station.IsActive || !station.AvailableFor(MultiplayerSession.LocalPeerId)) continue;
            (nearest, least) = (station, distance);
        }
        return nearest;
    }

    void Ask()
    {
        if (Time.UnscaledNow < requestedAt + Patience) return;
        requestedAt = Time.UnscaledNow;
        if (LogicTickService.CanSimulate) TryUse(id, MultiplayerSession.LocalPeerId);
        else MultiplayerSession.Send(new WorldInteractionPacket(InteractionType.StationUse, id), MultiplayerSession.HostPeerId);
    }

    // ---- On the host ----

    /// <summary>The first one gets it; nobody else hears anything.</summary>
    internal static void TryUse(ulong id, ushort player)
    {
        if (Find(id) is not { IsActive: true } station || !station.AvailableFor(player)) return;
        float reach = player == MultiplayerSession.LocalPeerId ? Reach : ReachOfOthers;
        if (NetworkAvatarManager.BodyOf(player) is not { } body || !body.IsConsc() || Vector2.Distance(body.Transform.Position, station.Transform.Position) > reach) return;
        WorldInteractionPacket used = station.State(player, station.useCount + 1, station.cooldown) with { Manual = true };
        ApplyUsed(used);
        if (MultiplayerSession.IsInLobby) MultiplayerSession.Send(used, 0);
    }

    internal static void SendHistory(ushort player)
    {
        foreach (StationRuntime station in stations)
            if (station.useCount > 0)
                MultiplayerSession.Send(station.State(station.usedPlayers.Contains(player) ? player : (ushort)0, station.useCount, (float)station.CooldownRemaining), player);
    }

    WorldInteractionPacket State(ushort player, int count, float seconds) =>
        new(InteractionType.StationUsed, id) { WeaponSlot = player, PreviousAmmo = count, Damage = seconds };

    /// <summary>The next player with the number of one who has left has used nothing.</summary>
    internal sealed class Users : LobbyPart
    {
        protected internal override void PeerLeft(ushort id)
        {
            foreach (StationRuntime station in stations) station.usedPlayers.Remove(id);
        }
    }

    // ---- On all ----

    internal static void ApplyUsed(in WorldInteractionPacket told)
    {
        int count = told.PreviousAmmo;
        if (Find(told.TargetId) is not { } station || count < 1 || count < station.useCount || told.Manual && count == station.useCount || told.Damage < 0) return;
        ushort player = (ushort)told.WeaponSlot;
        station.useCount = count;
        station.readyAt = Time.UnscaledNow + told.Damage;
        if (told.Manual || player != 0) station.usedPlayers.Add(player);
        if (told.Manual) station.use(NetworkAvatarManager.BodyOf(player), player == MultiplayerSession.LocalPeerId);
    }

    protected override void Frame()
    {
        int seconds = (int)Math.Ceiling(CooldownRemaining);
        if (seconds == shownSeconds) return;
        shownSeconds = seconds;
        timer.Text = seconds == 0 ? "" : $"{seconds / 60:00}:{seconds % 60:00}";
        timer.Transform.SetPose(PromptPosition + TimerHeight * Transform.Up, 0);
    }
}
