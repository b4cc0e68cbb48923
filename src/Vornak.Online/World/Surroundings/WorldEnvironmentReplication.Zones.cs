using Vornak.Engine.Physics;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Online;

// Zones that switch something on answer once to whoever comes in first, and then only to the key. Teleports answer every time.
public sealed partial class WorldEnvironmentReplication
{
    /// <summary>Seconds.</summary>
    const double ZoneCooldown = 0.2;

    /// <summary>From its edge.</summary>
    const float ZoneReach = 2;

    sealed class WorldZone(ulong id, ActivateZoneScript zone)
    {
        public ulong Id => id;
        public ActivateZoneScript Zone => zone;

        /// <summary>Somebody has come in.</summary>
        public bool WasActivated;

        /// <summary>This player has been there, and may use it once more by the key.</summary>
        public bool IsOffered;

        /// <summary>This player drives through it now.</summary>
        public bool IsDrivenThrough;
        public double NextActivation;

        public bool IsNear(BodyScript body) =>
            zone != null && zone.Get<Collider>() is { } area && area.Bounds.Grow(ZoneReach).Contains(body.Transform.Position);
    }

    /// <summary>Seconds that the host waits for the picture of a player whose word was faster.</summary>
    const double PatienceWithPictures = 1;

    readonly record struct Visit(WorldZone Zone, ushort Peer, bool IsManual, double Until);

    readonly List<Visit> visits = [];

    readonly WorldRegistry<ActivateZoneScript, WorldZone> zones = new(static (id, zone) => new(id, zone));

    /// <summary>Where the key hangs above a player who may set off a zone once more.</summary>
    const float KeyHeight = 1.7f;

    static void AttachZones()
    {
        TriggerHooks.ZoneEntered.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
        {
            if (!MultiplayerSession.IsInLobby || Environment.zones.Find(call.Zone) is not { } known) return true;
            BodyScript? entered = call.Entered.Get<BodyScript>() ?? call.Entered.Get<LimbScript>()?.body;
            if (entered is { isPlayer: false } && !WorldReplication.IsClient) return true;
            if (entered != null && entered == NetworkAvatarManager.LocalBody) Environment.Enter(known);
            return false;
        });
        PlayerHooks.Frame.Attach(HookPlace.Prompts, end: static (ref call, _, ref _) =>
        {
            if (MultiplayerSession.IsInLobby) Environment.OfferZone(call.Player);
        });
    }

    void FillZones() => zones.Fill(world, Find.All<ActivateZoneScript>(includeInactive: true));

    /// <summary>Whoever plays alone has been there.</summary>
    void RestoreZones()
    {
        foreach (WorldZone known in zones.All)
        {
            if (known.Zone is { activateOnce: true } zone && zone != null && (known.WasActivated || known.IsOffered)) zone.Remove();
            (known.WasActivated, known.IsOffered, known.IsDrivenThrough, known.NextActivation) = (false, false, false, 0);
        }
        visits.Clear();
    }

    // ---- This player ----

    /// <summary>A ragdoll comes in limb by limb.</summary>
    void Enter(WorldZone known)
    {
        if (Time.UnscaledNow < known.NextActivation) return;
        if (WorldReplication.IsClient) known.NextActivation = Time.UnscaledNow + ZoneCooldown;
        known.IsOffered |= WorldReplication.IsClient || known.WasActivated;
        Use(known, isManual: false);
    }

    static void Use(WorldZone known, bool isManual)
    {
        if (WorldReplication.IsClient) Ask(new(InteractionType.ZoneActivate, known.Id) { Manual = isManual });
        else Activate(known, isManual);
    }

    /// <summary>Each frame on all devices.</summary>
    internal void UpdatePlayer()
    {
        if (offersAgain) PlayerScript.player?.buttons = null;
        offersAgain = false;
        DriveThroughZones(NetworkAvatarManager.LocalBody is { isAlive: true } living ? living : null);
    }

    /// <summary>The key sets off once more what somebody has used already.</summary>
    internal bool OffersUsed { get; private set; }

    /// <summary>A button comes first: there is one key for both.</summary>
    void OfferZone(PlayerScript player)
    {
        OffersUsed = player.buttonKeyIcon.Active && IsUsed(player.buttonOutline.Transform.Position);
        if (NetworkAvatarManager.LocalBody is not { isAlive: true } body || player.buttonKeyIcon.Active) return;
        foreach (WorldZone known in zones.All)
        {
            // Some answer only to a team that is not the players'.
            if (!known.IsOffered || !known.WasActivated || !known.IsNear(body)) continue;
            player.buttonKeyIcon.Active = OffersUsed = true;
            player.buttonKeyIcon.Transform.Position = body.Transform.Position + new Vector2(0, KeyHeight);
            if (player.Pressed("Use")) Use(known, isManual: true);
            return;
        }
    }

    /// <summary>Whoever sits in a vehicle touches nothing.</summary>
    void DriveThroughZones(BodyScript? body)
    {
        foreach (WorldZone known in zones.All)
        {
            bool isInside = body is { inVehicle: true } && known.Zone is { IsActive: true } zone && zone != null
                && zone.Get<Collider>() is { IsActive: true } area && area.Contains(body.Transform.Position);
            if (isInside && !known.IsDrivenThrough) Enter(known);
            known.IsDrivenThrough = isInside;
        }
    }

    // ---- On the host ----

    internal void ApplyZoneActivation(ulong id, ushort peer, bool isManual)
    {
        if (zones.Find(id) is { } known) visits.Add(new(known, peer, isManual, Time.UnscaledNow + PatienceWithPictures));
    }

    internal void TakeVisits() => visits.RemoveAll(static visit =>
    {
        if (WorldReplication.Asking(visit.Peer) is not { } body || !visit.Zone.IsNear(body)) return Time.UnscaledNow > visit.Until;
        Activate(visit.Zone, visit.IsManual);
        return true;
    });

    static void Activate(WorldZone known, bool isManual)
    {
        if (known.Zone == null || Time.UnscaledNow < known.NextActivation || !isManual && known.WasActivated && !ActivatesTeleport(known.Zone.id)) return;
        // Whoever asks is a player, whatever the team of his puppet in a fight among them.
        if (known.Zone.team != "" && known.Zone.team != BodyScript.PlayersTeam) return;
        known.NextActivation = Time.UnscaledNow + ZoneCooldown;
        known.WasActivated = true;
        Activation.Send(known.Zone.id);
    }

    /// <summary>And nothing else.</summary>
    static bool ActivatesTeleport(int id)
    {
        List<Component> receivers = Activation.ReceiversOf(id);
        return receivers.Count > 0 && receivers.TrueForAll(static receiver => receiver is TeleportZone);
    }
}
