using Vornak.Body;

namespace Vornak.Online;

/// <summary>Keeps the game's own logic away from the puppets of other players.</summary>
static class PuppetHooks
{
    public static void Attach() =>
        // They fall when their players do.
        BodyHooks.EnterHalfControl.Attach(1, static (ref call, _, ref _) => !NetworkAvatarManager.IsRemoteAvatarBody(call.Body));
}
