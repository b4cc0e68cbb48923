using Vornak.Body;

namespace Vornak.Online;

public sealed partial class NetworkAvatarManager
{
    static void AttachKicks()
    {
        foreach (Core.Operation<BodyCall> kick in (Core.Operation<BodyCall>[])[BodyHooks.Kick, BodyHooks.KickDelayed])
            kick.Attach(0,
                start: static (ref call, _, ref handed) =>
                {
                    if (MultiplayerSession.IsInLobby) handed = Begin(call.Body);
                    return true;
                },
                finalizer: static (ref _, error, ref handed) =>
                {
                    if (handed is ShotState state) End(state);
                    return error;
                });
        BodyHooks.MayKick = static (_, collider) => activeShotState == null || MayReach(collider);
    }
}
