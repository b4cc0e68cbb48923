namespace Vornak.Online;

/// <summary>The host's NPCs follow the tuner, too: those who were there when the lobby began, and all who come.</summary>
sealed class TunedNpcs : LobbyPart
{
    internal static void AttachHooks() => BodyHooks.Started.Attach(HookPlace.Rules, end: static (ref call, _, ref _) =>
    {
        if (MultiplayerSession.IsHosting) VornTuner.Tune(call.Body);
    });

    protected internal override void LobbyBegan()
    {
        if (!MultiplayerSession.IsHosting) return;
        foreach (BodyScript body in Find.All<BodyScript>(includeInactive: true)) VornTuner.Tune(body);
    }
}
