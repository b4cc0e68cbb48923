namespace Vornak.Online;

/// <summary>The mission ends for all when it ends for the host.</summary>
static class MissionEndReplication
{
    internal static void Attach() => GameHooks.FinishMission.Attach(HookPlace.World, end: static (ref _, _, ref _) =>
    {
        if (MultiplayerSession.IsHosting) MultiplayerSession.Send(new MissionFinishedPacket(), 0, priority: true);
    });

    /// <summary>On a client.</summary>
    internal static void Take() => MultiplayerSession.TakeAll<MissionFinishedPacket>(static (_, _) => MissionManager.main?.FinishMission());
}
