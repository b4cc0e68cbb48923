/*
 * Lets this player's levitator take hold of other players' puppets, and tells the players whom
 * they show. When the game's own grab has ended with nothing held, a ray towards the pointer looks
 * for a part that MayHold allows. From then on each levitator step asks for the permission again
 * and sends the hold, as a packet, to the player concerned. outgoingGrabPeerId carries over from
 * step to step who was told last, so that he hears of the release too.
 */
using Vornak.Engine.Physics;
using Vornak.Player;

namespace Vornak.Online;

// Telekinesis on other players: their own devices pull, as long as they are told to.
public sealed partial class NetworkAvatarManager
{
    static readonly List<RayHit> toPointer = [];

    /// <summary>Who is held by this player; 0 for nobody.</summary>
    static ushort outgoingGrabPeerId;

    static void AttachGrabs()
    {
        PlayerHooks.Grab.Attach(HookPlace.Players, end: static (ref call, _, ref _) =>
        {
            if (MultiplayerSession.IsConnected && call.Levitator.currentlyLevitating == null) GrabPuppet(call.Levitator);
        });
        // The check comes before the step and the telling after it: a hold that has lost its
        // permission, say because remoteCanBeGrabbed turned false under GrabOnlyUnconscious, is
        // let go before TellOfGrab looks at what is held.
        PlayerHooks.LevitatorStep.Attach(HookPlace.Players,
            start: static (ref call, _, ref _) =>
            {
                if (call.Levitator.currentlyLevitating is { } held && held != null && PlayerIn(held) is { } replica && !MayGrab(replica)) call.Levitator.UnGrab();
                return true;
            },
            end: static (ref call, _, ref _) => TellOfGrab(call.Levitator));
    }

    static NetworkAvatarReplication? ReplicaHolding(Component part)
    {
        foreach (NetworkAvatarReplication replica in replicas.Values)
            if (replica.remoteBody is { } body && body != null && part.Transform.IsInside(body.Transform.Root)) return replica;
        return null;
    }

    /// <summary>Hunters hold props, and nobody else anybody.</summary>
    static bool MayGrab(NetworkAvatarReplication replica) => PropHuntSystem.Enabled
        ? PropHuntSystem.CanUseGravity(LocalBody) && PropHuntSystem.CanBeGrabbed(replica.remoteBody)
        : MultiplayerSession.CanGrabPlayers && (!MultiplayerSession.GrabOnlyUnconscious || replica.remoteCanBeGrabbed);

    /// <summary>Who hides is held by the thing that he looks like.</summary>
    static NetworkAvatarReplication? PlayerIn(RigidBody part) =>
        part.Get<PropHuntHitbox>() is { } disguise ? ReplicaOf(disguise.Peer) : ReplicaHolding(part);

    /// <summary>Nothing for what is no puppet, or one that is left to itself.</summary>
    static bool? MayHold(RigidBody part) => PlayerIn(part) is { } replica ? MayGrab(replica) : NpcReplication.CorpseWith(part) != null ? true : null;

    static void GrabPuppet(LevitatorScript levitator)
    {
        Vector2 from = levitator.refBody.Transform.Position, way = PlayerScript.PointerInWorld - from;
        PhysicsWorld.RaycastAll(from, way, way.Length(), Layers.All, toPointer);
        foreach (RayHit hit in toPointer)
        {
            if (hit.Object.Layer == Layers.Cosmetic || hit.Collider.Transform.IsInside(levitator.refBody.Transform.Root)) continue;
            if (hit.Body is { } part && MayHold(part) is { } may)
            {
                // A player who may not be held does not block the ray; the search goes on behind
                // him.
                if (!may) continue;
                (levitator.currentlyLevitating, levitator.point, levitator.localGrabPoint) = (part, hit.Point, part.Transform.PointToLocal(hit.Point));
                return;
            }
            // Reached when MayHold knows nothing of the thing. If it is solid the search ends, so
            // that nobody is grabbed through a wall; triggers let the ray pass.
            if (!hit.Collider.IsTrigger) return;
        }
    }

    /// <summary>In each step: whoever hears nothing more is free again.</summary>
    static void TellOfGrab(LevitatorScript levitator)
    {
        if (!MultiplayerSession.IsConnected) return;
        RigidBody? held = levitator.currentlyLevitating;
        NetworkAvatarReplication? replica = held == null ? null : PlayerIn(held);
        ushort holds = replica?.remotePeerId ?? 0;
        // Going over from peer 3 to peer 5 sends an empty packet to 3 and then the hold to 5.
        // Letting go of 5 makes holds 0, and only the empty packet goes out. A held corpse counts
        // as 0 too, having no replica.
        if (outgoingGrabPeerId != 0 && outgoingGrabPeerId != holds) MultiplayerSession.Send(new PlayerGrabPacket(), outgoingGrabPeerId);
        outgoingGrabPeerId = holds;
        if (replica?.remoteBody is not { } body) return;
        (GrabbedPart kind, int index) = PartOf(body, held!);
        MultiplayerSession.Send(new PlayerGrabPacket(true, kind, (short)index, levitator.point, levitator.localGrabPoint), holds);
    }

    /// <summary>
    /// A reference means nothing on another device, so the part travels as a kind and an index: the
    /// rigidbody of limbs[2] becomes (Limb, 2). What is in neither list counts as the body itself.
    /// </summary>
    static (GrabbedPart Kind, int Index) PartOf(BodyScript body, RigidBody part)
    {
        if (part.Get<PropHuntHitbox>() != null) return (GrabbedPart.Hitbox, 0);
        int limb = body.limbs.FindIndex(l => l.rb == part);
        if (limb >= 0) return (GrabbedPart.Limb, limb);
        int tail = NetworkAvatarUtilities.GetNetworkTailBodies(body).IndexOf(part);
        return tail >= 0 ? (GrabbedPart.Tail, tail) : (GrabbedPart.Body, 0);
    }

    /// <summary>
    /// The way back from PartOf, which works only if limbs and tails have the same order on both
    /// devices. The index may come from elsewhere: one beyond the list gives null instead of an
    /// exception, as does the kind Hitbox.
    /// </summary>
    internal static RigidBody? ResolveLocalPart(BodyScript body, GrabbedPart kind, int index) => kind switch
    {
        GrabbedPart.Body => body.rb,
        GrabbedPart.Limb => body.limbs.ElementAtOrDefault(index)?.rb,
        GrabbedPart.Tail => NetworkAvatarUtilities.GetNetworkTailBodies(body).ElementAtOrDefault(index),
        _ => null
    };
}
