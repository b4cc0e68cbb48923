using Vornak.Engine.Physics;

namespace Vornak.Online;

// What clients do to the host's things: he believes where they have pushed them, and breaks what they have hit.
public sealed partial class WorldReplication
{
    /// <summary>Nobody pushes a thing further than this from where the host has it.</summary>
    internal const float LongestPush = 3;

    /// <summary>Units and degrees per second. A weapon that somebody throws with all his strength flies at 88, half a pallet turns by 6000.</summary>
    const float FastestPush = 100, FastestTurn = 7200;

    /// <summary>No single request takes more.</summary>
    internal const float MostDamage = 100;

    /// <summary>From a player to a vehicle that he hits.</summary>
    const float LongestHit = 6;

    /// <summary>Health of crates and panes that this player has taken since the last packet.</summary>
    readonly Dictionary<ulong, float> damage = [];

    int worldInputSequence;

    // ---- On a client ----

    void SendRequests()
    {
        if (bodies.OwnStates() is { Length: > 0 } states) MultiplayerSession.Send(new WorldInputPacket(states, ++worldInputSequence), MultiplayerSession.HostPeerId);
        if (damage.Count == 0) return;
        MultiplayerSession.Send(new WorldDamagePacket([.. damage.Select(static hit => new WorldDamageEntry(hit.Key, hit.Value))]), MultiplayerSession.HostPeerId);
        damage.Clear();
    }

    internal void QueueDamage(WorldBody hit, float amount)
    {
        if (amount > 0) damage[hit.WireId] = Math.Min(MostDamage, damage.GetValueOrDefault(hit.WireId) + amount);
    }

    // ---- On the host ----

    void TakeRequests()
    {
        MultiplayerSession.TakeAll<WorldInputPacket>((sender, input) =>
        {
            foreach (WorldInputState state in input.States)
                if (state.IsFinite && bodies.FindBody(state.BodyId) is { } known) ApplyPush(known, sender, state);
        });
        MultiplayerSession.TakeAll<WorldDamagePacket>((_, packet) =>
        {
            foreach (WorldDamageEntry hit in packet.Entries)
                if (float.IsFinite(hit.Amount) && bodies.FindBody(hit.TargetId) is { } known) ApplyDamage(known, Math.Clamp(hit.Amount, 0, MostDamage));
        });
    }

    static void ApplyDamage(WorldBody known, float amount)
    {
        if (known.Crate is { IsRemoved: false } crate) crate.Damage(amount);
        if (known.Glass is { IsRemoved: false } pane) pane.Damage(amount);
    }

    internal void ApplyVehicleDamage(ushort sender, in WorldInteractionPacket packet)
    {
        if (packet.Collision || NetworkAvatarManager.RemoteBodyForPeer(sender) is not { isAlive: true } player || bodies.FindBody(packet.TargetId)?.VehiclePart is not { } part || part == null) return;
        if (Vector2.Distance(player.Transform.Position, part.Transform.Position) <= LongestHit) part.Damage(Math.Clamp(packet.Damage, 0, MostDamage));
    }

    /// <summary>One player at a time moves a thing.</summary>
    static void ApplyPush(WorldBody known, ushort sender, in WorldInputState state)
    {
        double now = Time.UnscaledNow;
        RigidBody body = known.Body;
        if (body == null || !known.CanBePushed || body.Type == BodyType.Kinematic || known.Holds != sender && known.HoldsUntil > now
            || Vector2.Distance(body.Position, state.Position) > LongestPush) return;
        (known.Holds, known.HoldsUntil) = (sender, now + WorldBodyReplication.ClientAuthorityGrace);
        body.GlideTo(state.Position, state.Rotation);
        (body.Velocity, body.AngularVelocity) = (Maths.ClampLength(state.Velocity, FastestPush), Math.Clamp(state.AngularVelocity, -FastestTurn, FastestTurn));
        body.WakeUp();
    }
}
