using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

// Vehicles run into people on the host alone. Whoever of them is another player is told, and falls or flies on his own device.
public sealed partial class NetworkAvatarManager
{
    /// <summary>Impacts above these hurt whom they hit, and throw out whoever sits there.</summary>
    const float HurtingImpact = 6, ThrowingImpact = 28;

    /// <summary>No impact counts for more, whatever a packet says.</summary>
    const float MostImpact = 1000;

    /// <summary>Lost for each unit of speed, as in the game alone.</summary>
    const float ImpactDamage = 2.5f, ImpactStamina = 3, ImpactLimp = 0.1f, ImpactShock = 3;

    /// <summary>Of a vehicle that has hit somebody, and seconds for which it passes through him.</summary>
    const float SpeedKept = 0.9f, DriveThroughTime = 1;

    /// <summary>How fast one is thrown out.</summary>
    const float EjectSpeed = 10;

    internal static void AttachVehicles() => VehicleHooks.ContactBegan.Attach(HookPlace.Players,
        start: static (ref call, _, ref handed) =>
        {
            if (!MultiplayerSession.IsConnected) return true;
            if (!MultiplayerSession.IsHost) return false;
            VehiclePart part = call.Part;
            if (part.isWheel) return true;
            BodyScript? hit = call.Contact.Other.Get<BodyScript>() ?? call.Contact.Other.Get<LimbScript>()?.Bearer;
            if (hit != null && hit.curVehicle == part.vehicle) return false;
            Contact contact = call.Contact;
            float impact = MathF.Abs(Vector2.Dot(contact.Velocity, contact.Normal));
            if (impact > HurtingImpact && ReplicaForBody(hit) is { } replica)
            {
                handed = replica;
                if (part is { dmgcooldown: <= 0, doBodyDamage: true, health: > 0 })
                    MultiplayerSession.Send(new VehicleImpactPacket(impact, part.Transform.Position, true, -impact * contact.Normal), replica.remotePeerId);
                DriveThrough(part.vehicle, contact);
            }
            if (impact > ThrowingImpact) EjectRemoteVehicleOccupants(part.vehicle);
            return true;
        },
        end: static (ref _, _, ref handed) =>
        {
            if (handed is NetworkAvatarReplication hit) hit.remoteBody!.health = hit.lastRemoteHealth;
        });

    /// <summary>A puppet gives way only when its player has heard of the blow. Until then it would stand like a wall.</summary>
    static void DriveThrough(VehicleBase vehicle, Contact contact)
    {
        PhysicsWorld.LetPass(contact.Other, vehicle.parts.Select(static part => part.col), DriveThroughTime);
        // As it was before the blow: whoever is hit may be driving himself.
        Vector2 speed = (contact.Other.Body?.Velocity ?? default) - contact.Velocity;
        foreach (VehiclePart part in vehicle.parts) part.rb.Velocity = SpeedKept * speed;
    }

    static void EjectRemoteVehicleOccupants(VehicleBase vehicle)
    {
        foreach (NetworkAvatarReplication replica in replicas.Values)
            if (replica.remoteBody is { } body && body != null && body.curVehicle == vehicle) MultiplayerSession.Send(new VehicleEjectPacket(), replica.remotePeerId);
    }

    static void TakeVehicles(BodyScript? body)
    {
        MultiplayerSession.TakeAll<VehicleImpactPacket>((_, packet) =>
        {
            if (body is { isAlive: true } && packet.Impact > HurtingImpact && !LocalPlayerReplication.HasLocalRespawnProtection) ApplyVehicleImpact(body, packet);
        });
        MultiplayerSession.TakeAll<VehicleEjectPacket>((_, _) =>
        {
            // He flies when he sees the crash, not when he hears of it.
            if (body?.curVehicle is { } vehicle) body.CallLater(WorldReplication.Instance?.paths.Delay ?? 0, _ => ThrowOut(body, vehicle));
        });
    }

    static void ThrowOut(BodyScript body, VehicleBase vehicle)
    {
        if (body.curVehicle != vehicle) return;
        // The driver's back stops whoever sits behind him.
        if (vehicle.occupant != body) body.lastMoveDir = default;
        body.ExitVehicle();
        // Another player was quicker into the seat: nothing has crashed.
        if (replicas.Values.Any(other => other.contestedVehicle == vehicle)) return;
        body.rb.Velocity = body.lastMoveDir += EjectSpeed * vehicle.mainPart.Transform.Up;
        body.EnterHalfControl();
        body.Hurt(default);
    }

    static void ApplyVehicleImpact(BodyScript body, in VehicleImpactPacket packet)
    {
        float impact = Math.Min(packet.Impact, MostImpact);
        body.shockTime += ImpactShock;
        if (packet.Ragdoll && body.controlState == RagdollState.FullControl) body.EnterHalfControl();
        Vector2 thrown = Maths.ClampLength(packet.Velocity, impact);
        body.lastMoveDir += thrown;
        foreach (RigidBody part in body.GetAllInChildren<RigidBody>(includeInactive: true))
            if (part is { Simulated: true, Type: BodyType.Dynamic }) part.Velocity += thrown;
        body.Hurt(new(ImpactDamage * impact, ImpactStamina * impact));
        body.temporarySlowdown += ImpactLimp * impact;
        body.ShowDamage(packet.Position, ImpactDamage * impact);
    }
}
