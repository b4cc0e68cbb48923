/*
 * Once a blast has run on the host, its place, range, force, shooter and source body go out in a
 * packet. Applying that packet cracks walls and floors, then throws and jolts the local player.
 * The source travels as a wire id, which each side looks up in its own bodies.
 */
using Vornak.Engine.Audio;
using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

// Explosions happen at the host's. What they take from a player he is told by other ways; here they throw him about.
public sealed partial class WorldReplication
{
    internal static void AttachExplosions() => ExplosionHooks.Explosion.Attach(HookPlace.World, end: static (ref call, ran, ref _) =>
    {
        if (ran && MultiplayerSession.IsConnected && Instance is { role: Role.Host } world) world.BroadcastExplosion(call);
    });

    /// <summary>
    /// The negated tests also stop a range or force that is NaN, since NaN &gt; 0 is false.
    /// </summary>
    void BroadcastExplosion(in ExplosionCall blast)
    {
        BodyScript? shooter = NetworkAvatarManager.CurrentShooter;
        // Friends neither hurt nor push each other.
        if (shooter is { isPlayer: true } && !MultiplayerSession.PvpEnabled || !Maths.IsFinite(blast.Position) || !(blast.Range > 0) || !(blast.Force > 0)) return;
        // 0 when the blast has no object or its body is not registered.
        ulong source = bodies.FindBody(blast.Object?.Get<RigidBody>())?.WireId ?? 0;
        // Everybody hears rockets and grenades from whoever has fired them.
        bool isBarrel = blast.Object?.Get<CrateScript>() != null;
        MultiplayerSession.Send(new WorldExplosionPacket(source, blast.Position, blast.Range, blast.Force, NetworkAvatarManager.PeerIdOfBody(shooter), isBarrel), 0);
    }

    void ApplyRemoteExplosion(in WorldExplosionPacket packet)
    {
        if (packet.Range <= 0 || packet.Force <= 0) return;
        if (packet.PlaySound)
        {
            ExplosionHandler.CrackWall(packet.Position, null);
            if (ExplosionHandler.FloorBelow(packet.Position) is { } floor) ExplosionHandler.CrackFloor(floor, null);
        }
        // Whoever fired it gets only the cracks above: no throw, sound or jolt from this packet.
        if (NetworkAvatarManager.LocalBody is not { } body || packet.ShooterId == MultiplayerSession.LocalPeerId) return;
        // Shooter 0 skips the MayHurt test; a refusal there stops only the throw, not the sound or
        // jolt.
        if (packet.ShooterId == 0 || NetworkAvatarManager.MayHurt(packet.ShooterId, MultiplayerSession.LocalPeerId))
            ExplosionHandler.Throw(body, new() { Object = bodies.FindBody(packet.SourceId)?.Thing, Position = packet.Position, Range = packet.Range, Force = packet.Force });
        if (packet.PlaySound) Sound.Play(Resources.Load<AudioClip>("Sounds/ExplosionBad"), packet.Position);
        ExplosionHandler.JoltPlayer(packet.Position);
    }
}
