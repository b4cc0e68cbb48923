namespace Vornak.Online;

/// <summary>Keeps the game's own logic away from the puppets of other players.</summary>
static class PuppetHooks
{
    public static void Attach()
    {
        // They fall when their players do.
        BodyHooks.EnterHalfControl.Attach(HookPlace.Puppets, static (ref call, _, ref _) => !NetworkAvatarManager.IsRemoteAvatarBody(call.Body));
        // They get out where their players do.
        BodyHooks.ExitVehicle.Attach(HookPlace.Puppets,
            start: static (ref call, _, ref handed) =>
            {
                if (NetworkAvatarManager.IsRemoteAvatarBody(call.Body)) handed = call.Body.Transform.Position;
                return true;
            },
            end: static (ref call, _, ref handed) =>
            {
                if (handed is Vector2 place) call.Body.Transform.Position = place;
            });
        // Each sees the other one late: if both stepped aside, they would walk on side by side.
        BodyHooks.StepsAsideFor.Wrap(steps => (body, other) => steps(body, other)
            && (NetworkAvatarManager.ReplicaForBody(other) is not { } player || player.remotePeerId < NetworkAvatarManager.PeerIdOfBody(body)));
    }
}
