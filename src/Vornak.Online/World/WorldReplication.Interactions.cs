namespace Vornak.Online;

// What players ask of the host, and how those who come later learn what has happened before.
public sealed partial class WorldReplication
{
    /// <summary>Seconds until a client asks again for the world's history: a host who still loads the scene has none.</summary>
    const double HistoryInterval = 3;

    internal readonly WorldDoorReplication doors = new();
    internal readonly WorldEnvironmentReplication environment;
    internal readonly WorldFireReplication fires;
    internal readonly DroppedWeaponReplication weapons;

    double nextHistoryRequest;

    /// <summary>On the host: who have asked for it in this frame, however often.</summary>
    readonly HashSet<ushort> newcomers = [];

    internal static void AttachSurroundings()
    {
        WorldDoorReplication.Attach();
        WorldEnvironmentReplication.Attach();
        WorldFireReplication.Attach();
        MissionEndReplication.Attach();
        DroppedWeaponReplication.Attach();
    }

    void DiscoverSurroundings()
    {
        doors.Fill(this);
        environment.Fill();
        if (!IsClient) return;
        // News of the scene before; what has happened in this one comes with its history.
        MultiplayerSession.Discard<WorldInteractionPacket>();
        MultiplayerSession.Discard<WorldEnvironmentPacket>();
        MultiplayerSession.Discard<WorldFirePacket>();
        MultiplayerSession.Discard<DoorStatePacket>();
        MultiplayerSession.Discard<MissionFinishedPacket>();
    }

    void RestoreSurroundings()
    {
        doors.Restore();
        environment.Restore();
        fires.Restore();
        nextHistoryRequest = 0;
    }

    // ---- On the host ----

    /// <summary>Whoever leaves a scene has nothing to tell of it any more: clients may be in the next one already.</summary>
    internal static bool IsLeaving => SceneLoader.main is { isLoading: true };

    void UpdateHostSurroundings()
    {
        environment.UpdatePlayer();
        // Who asks for the history a hundred times gets it once only if all of them are taken together.
        MultiplayerSession.TakeAll<WorldInteractionPacket>(ApplyWorldInteraction, int.MaxValue);
        foreach (ushort peer in newcomers) SendHistory(peer);
        newcomers.Clear();
        if (IsLeaving) return;
        environment.TakeVisits();
        fires.SendNew();
        doors.UpdateHost();
        environment.SendChanges();
    }

    void ApplyWorldInteraction(ushort peer, WorldInteractionPacket asked)
    {
        if (IsLeaving) return;
        switch (asked.InteractionType)
        {
            case InteractionType.ButtonActivate: environment.ApplyButtonActivation(asked.TargetId, peer); break;
            case InteractionType.DoorActivate: environment.ApplyDoorActivation(asked.TargetId, peer); break;
            case InteractionType.ZoneActivate: environment.ApplyZoneActivation(asked.TargetId, peer, asked.Manual); break;
            case InteractionType.VehicleDamage: ApplyVehicleDamage(peer, asked); break;
            case InteractionType.DroneDamage: environment.ApplyDroneDamage(asked.TargetId, asked.Damage); break;
            case InteractionType.LampBreak: environment.ApplyClientLampBreak(asked.TargetId, asked.Position); break;
            case InteractionType.WorldHistoryRequest: newcomers.Add(peer); break;
            case InteractionType.StationUse: StationRuntime.TryUse(asked.TargetId, peer); break;
            case InteractionType.WeaponPickup or InteractionType.WeaponAmmoGet or InteractionType.WeaponDrop: weapons.ApplyWeaponInteraction(peer, asked); break;
        }
    }

    /// <summary>The player who wants something; nobody when he is dead.</summary>
    internal static BodyScript? Asking(ushort peer) => NetworkAvatarManager.RemoteBodyForPeer(peer) is { isAlive: true } body ? body : null;

    void SendHistory(ushort peer)
    {
        TellAll(peer);
        environment.SendFullEnvironment(peer);
        environment.SendLampHistory(peer);
        fires.SendAll(peer);
        StationRuntime.SendHistory(peer);
        NpcReplication.Instance?.SendHoles(peer);
        GraffitiSystem.Instance?.SendHistory(peer);
    }

    // ---- On a client ----

    void UpdateClientSurroundings()
    {
        environment.UpdatePlayer();
        if (!environment.IsKnown && Time.UnscaledNow >= nextHistoryRequest)
        {
            nextHistoryRequest = Time.UnscaledNow + HistoryInterval;
            MultiplayerSession.Send(new WorldInteractionPacket(InteractionType.WorldHistoryRequest), MultiplayerSession.HostPeerId);
        }
        MultiplayerSession.TakeAll<WorldInteractionPacket>((_, told) =>
        {
            if (told.InteractionType == InteractionType.LampBreak) environment.ApplyRemoteLampBreak(told.TargetId, told.Position);
            else if (told.InteractionType == InteractionType.WeaponPickup) weapons.GiveBack(told);
            else if (told.InteractionType == InteractionType.StationUsed) StationRuntime.ApplyUsed(told);
        });
        MultiplayerSession.TakeAll<WorldEnvironmentPacket>((_, told) => environment.ApplyEnvironment(told));
        fires.Take();
        doors.UpdateClient();
        MissionEndReplication.Take();
    }
}
