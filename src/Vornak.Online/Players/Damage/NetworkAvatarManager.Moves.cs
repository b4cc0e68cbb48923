/*
 * Moves players by packet. On the host a teleport zone looks for puppets inside it and sends their
 * players the destination, while TakeMoves carries out on the receiving device what has come in.
 * It also answers requests to be brought to a teammate, and that answer is again a
 * PlayerTeleportPacket, which ends in Teleport.
 */
using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

// Only its own device moves a player: others ask it to.
public sealed partial class NetworkAvatarManager
{
    static readonly List<Collider> inZone = [];

    /// <summary>The host's zones take along whose puppet stands in them.</summary>
    static void AttachTeleports() => TriggerHooks.Teleport.Attach(HookPlace.Players, start: static (ref call, _, ref _) =>
    {
        // Another zone's call, a zone without a box or a device that is not hosting is left to the
        // game alone.
        if (!MultiplayerSession.IsHosting || call.Id != call.Zone.id || call.Zone.Get<BoxCollider>() is not { } area) return true;
        PhysicsWorld.OverlapBox(call.Zone.Transform.Position, area.Size, call.Zone.Transform.Angle, Layers.All, inZone);
        foreach (NetworkAvatarReplication replica in replicas.Values)
            if (replica.remoteBody is { } body && body != null && inZone.Exists(c => c.Transform.Root == body.Transform.Root))
                MultiplayerSession.Send(new PlayerTeleportPacket(call.Zone.teleportPoint.Position, false), replica.remotePeerId);
        return true;
    });

    /// <summary>
    /// The packets are taken even when body is null, so that none waits for the next body.
    /// </summary>
    static void TakeMoves(BodyScript? body)
    {
        MultiplayerSession.TakeAll<HalfControlPacket>((_, packet) =>
        {
            if (body != null && body.CanMove()) body.KnockDown(packet.Duration);
        });
        MultiplayerSession.TakeAll<PlayerTeleportPacket>((_, packet) =>
        {
            if (body == null) return;
            if (packet.ResetVelocity) Teleport(body, packet.Position);
            else TeleportZone.Move(body, packet.Position);
        });
        // Needs no body of its own, as it only answers the sender. He gets a place near the
        // target, provided that PvP is off and the target is alive; otherwise no answer goes out.
        // The true makes him arrive without speed, unlike in a zone, which sends false.
        MultiplayerSession.TakeAll<TeleportRequestPacket>(static (sender, packet) =>
        {
            BodyScript? target = packet.TargetPeerId == MultiplayerSession.LocalPeerId ? LocalBody : RemoteBodyForPeer(packet.TargetPeerId);
            if (!MultiplayerSession.PvpEnabled && target is { isAlive: true })
                MultiplayerSession.Send(new PlayerTeleportPacket(LocalPlayerReplication.Stray(target.Transform.Position), true), sender);
        });
    }

    /// <summary>He stands still there.</summary>
    internal static void Teleport(BodyScript body, Vector2 place)
    {
        TeleportZone.Move(body, place);
        body.lastMoveDir = Vector2.Zero;
        // Each part has its own speed, so stopping the main body alone would let the limbs drag it
        // on. Inactive parts are included, lest they bring old speed back later.
        foreach (RigidBody part in body.GetAllInChildren<RigidBody>(includeInactive: true)) (part.Velocity, part.AngularVelocity) = (Vector2.Zero, 0);
    }
}
