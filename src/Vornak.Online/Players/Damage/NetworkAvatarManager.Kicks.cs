/*
 * Marks kicks, webs and this player's own landings as deeds under way, so that a push on a puppet
 * can be traced to whoever caused it. A start hook opens a ShotState with Begin, the wrapped Push
 * and MayKick read it while the game's code runs, and EndDeed closes it. The push reaches the
 * other player as a wound without a limb, which his device hands to TakePush.
 */
namespace Vornak.Online;

public sealed partial class NetworkAvatarManager
{
    const short NoLimb = -1;

    static void AttachKicks()
    {
        foreach (Core.Operation<BodyCall> kick in (Core.Operation<BodyCall>[])[BodyHooks.Kick, BodyHooks.KickDelayed])
            kick.Attach(HookPlace.Players,
                start: static (ref call, _, ref handed) =>
                {
                    if (MultiplayerSession.IsInLobby) handed = Begin(call.Body);
                    return true;
                },
                finalizer: EndDeed);
        CreatureHooks.WebHarm.Attach(HookPlace.Players,
            start: static (ref call, _, ref handed) =>
            {
                if (MultiplayerSession.IsInLobby) handed = Begin(call.Web.spitter);
                return true;
            },
            finalizer: EndDeed);
        // He may come down on somebody. How hard others fall they know themselves.
        BodyHooks.ContactBegan.Attach(HookPlace.Players,
            start: static (ref call, _, ref handed) =>
            {
                // Only the own body opens a deed here; puppets get false as the answer below,
                // since their falls are reckoned elsewhere.
                if (MultiplayerSession.IsInLobby && call.Body == LocalBody) handed = Begin(call.Body);
                return !IsRemoteAvatarBody(call.Body);
            },
            finalizer: EndDeed);
        BodyHooks.Push.Wrap(push => (pushed, impulse) =>
        {
            // The puppet is still pushed here as well; the packet is sent in addition.
            if (activeShotState != null && ReplicaHolding(pushed) is { } kicked) TellOfPush(kicked, impulse);
            push(pushed, impulse);
        });
        BodyHooks.MayKick.Wrap(may => (kicker, collider) => may(kicker, collider) && (activeShotState == null || MayReach(CurrentShooter, collider)));
    }

    /// <summary>
    /// Runs as a finalizer, so the state is closed even when the game's code throws; otherwise
    /// later pushes would be put down to this shooter. Outside a lobby nothing was handed over and
    /// nothing is closed. The error is passed on unchanged.
    /// </summary>
    static Exception? EndDeed<T>(ref T call, Exception? error, ref object? handed)
    {
        if (handed is ShotState state) End(state);
        return error;
    }

    /// <summary>A wound without weapon or limb: it only throws him down.</summary>
    static void TellOfPush(NetworkAvatarReplication kicked, Vector2 impulse)
    {
        bool isPlayer = CurrentShooter is { isPlayer: true };
        // The host speaks for every shooter, NPCs included, any other device only for its own
        // player. MayHurt is asked for players alone.
        if (!MultiplayerSession.IsHost && CurrentShooter != LocalBody || isPlayer && !MayHurt(PeerIdOfBody(CurrentShooter), kicked.remotePeerId)) return;
        PlayerWound push = new(NoLimb, Vector2.Zero, Vector2.Zero, "", "", false, false, 0, true, false, impulse);
        PacketType type = MultiplayerSession.IsHost ? PacketType.PlayerDamage : PacketType.PvpDamage;
        MultiplayerSession.Send(new PlayerWoundPacket(type, isPlayer, PeerIdOfBody(CurrentShooter), push), kicked.remotePeerId);
    }

    static void TakePush(BodyScript body, Vector2 impulse)
    {
        // Read before KnockDown, which may change the state: whoever stands is pushed at his main
        // body, whoever lies at the torso.
        bool stands = body.controlState == RagdollState.FullControl;
        (stands ? body.rb : body.mainTorso).AddImpulse(impulse);
        body.KnockDown(1);
    }
}
