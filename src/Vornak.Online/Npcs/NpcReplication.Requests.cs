/*
 * Applies on the host what clients did to NPCs: blows, wounds, drags, pushes and the noise of
 * their shots. Frame calls TakeRequests while this peer is the host, and it hands each waiting
 * packet to its handler. The handlers look the NPC up by id in hostNpcs and limit the numbers that
 * came with the packet. Damage works on the living, while grabs and impulses reach only corpses,
 * through FindCorpsePart. AlertForRemoteShot stands apart from the packets and is called with the
 * shooter's peer id.
 */
using Vornak.Engine.Physics;
using Vornak.Npc;
using Vornak.Player;

namespace Vornak.Online;

// What clients do to the host's NPCs. Each request is carried out or dropped, and the next snapshot tells what came of it.
public sealed partial class NpcReplication
{
    /// <summary>Whatever a packet says.</summary>
    const float MostDamage = 1000, MostShock = 5, MostImpulse = 1000;

    /// <summary>Limping after a shot that lames.</summary>
    const float RozaSlowdown = 0.5f;

    /// <summary>Seconds that NPCs look towards a shot.</summary>
    const float LookTime = 5, HearingDistance = 40;

    void TakeRequests()
    {
        MultiplayerSession.TakeAll<NpcDamagePacket>(ApplyClientDamage);
        MultiplayerSession.TakeAll<NpcGrabPacket>(ApplyClientGrab);
        MultiplayerSession.TakeAll<NpcImpulsePacket>(ApplyClientImpulse);
    }

    BodyScript? HostNpcForId(ulong id) => hostNpcs.GetValueOrDefault(id)?.Body is { } body && body != null ? body : null;

    void ApplyClientDamage(ushort sender, NpcDamagePacket packet)
    {
        if (HostNpcForId(packet.NpcId) is not { } npc) return;
        // A negative amount becomes 0, which skips the hurting below, yet the blow and the wound
        // still count; 5000 becomes 1000.
        float amount = Math.Clamp(packet.Amount, 0, MostDamage);
        // Must come before Hurt: Strike ignores the dead, so a killing hit would otherwise lose
        // its push.
        if (packet.Blow is { } blow) Strike(npc, blow);
        if (npc.isAlive && amount > 0)
        {
            // Recorded before Hurt, because Die reads the source peer from this record when the
            // NPC dies.
            if (NetworkAvatarManager.RemoteBodyForPeer(sender) is { } attacker) DamageRecord.Of(npc).HurtBy(attacker, attacker.weapon.stats.name);
            npc.Hurt(new(amount) { IsCritical = packet.Critical });
            npc.DoGrunt();
            if (packet.IsRozaShot) npc.temporarySlowdown = Math.Max(npc.temporarySlowdown, RozaSlowdown);
        }
        // Outside the check for life, so corpses take wounds too.
        if (packet.Blow?.Wound is { } wound) NetworkAvatarManager.ApplyNetworkWound(npc, wound);
    }

    static void Strike(BodyScript npc, in NpcBlow blow)
    {
        if (!npc.isAlive) return;
        // The limb index comes from the packet: with 13 limbs, -1 or 13 falls back to the main
        // body, as does any NPC in full control.
        RigidBody met = blow.Limb >= 0 && blow.Limb < npc.limbs.Count && npc.controlState != RagdollState.FullControl ? npc.limbs[blow.Limb].rb : npc.rb;
        met.AddImpulse(Maths.ClampLength(blow.Push, MostImpulse));
        // A longer shock is kept: 2 with a told 9 gives 5, but 6 stays 6.
        npc.shockTime = Math.Max(npc.shockTime, Math.Min(blow.ShockTime, MostShock));
        if (blow.Falls) npc.EnterHalfControl();
        npc.stamina -= Math.Clamp(blow.Stamina, 0, MostDamage);
    }

    void ApplyClientGrab(ushort sender, NpcGrabPacket packet)
    {
        if (FindCorpsePart(sender, packet.NpcId, packet.RigidBodyId) is { } part) LevitatorScript.Pull(part, packet.Point, packet.LocalPoint);
    }

    void ApplyClientImpulse(ushort sender, NpcImpulsePacket packet)
    {
        if (FindCorpsePart(sender, packet.NpcId, packet.RigidBodyId) is { } part)
            part.AddImpulseAt(Maths.ClampLength(packet.Force, MostImpulse), part.Transform.PointToWorld(packet.LocalPoint));
    }

    /// <summary>
    /// Null, which drops the request, unless the sender's own body lives and the NPC is dead but
    /// not yet removed.
    /// </summary>
    RigidBody? FindCorpsePart(ushort sender, ulong npcId, ulong partId) =>
        NetworkAvatarManager.RemoteBodyForPeer(sender) is { isAlive: true } && hostNpcs.GetValueOrDefault(npcId) is { Body: { isAlive: false, IsRemoved: false } } npc
            ? npc.Layout.FindPart(partId) : null;

    /// <summary>NPCs hear a client's shot as they hear the host's.</summary>
    public static void AlertForRemoteShot(ushort peerId, Vector2 origin)
    {
        if (Instance is not { role: Role.Host } npcs || NetworkAvatarManager.RemoteBodyForPeer(peerId) is not { isAlive: true } shooter) return;
        Vector2 place = shooter.Transform.Position;
        foreach (HostNpc npc in npcs.hostNpcs.Values)
        {
            BodyScript listener = npc.Body;
            // Hearing is measured from the shooter's body, not from the told origin, which only
            // steers where they look and go.
            if (listener is not { isAlive: true, IsRemoved: false } || listener.team == shooter.team || Vector2.Distance(listener.Transform.Position, place) > HearingDistance) continue;
            foreach (AIScript brain in npc.Layout.Brains)
            {
                brain.alerted = true;
                if (brain.targetBody == shooter) brain.lastSeen = place;
                if (Vector2.Distance(listener.Transform.Position, origin) < GameManager.main.maxAlertDist) brain.targetX = origin.X;
                brain.CustomLook(origin, LookTime);
            }
        }
    }
}
