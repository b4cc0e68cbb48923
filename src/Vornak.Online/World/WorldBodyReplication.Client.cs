using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

// On a client: things follow the host's word, except those that this player pushes. They yield to him at once, and the host gets his word.
public sealed partial class WorldBodyReplication
{
    /// <summary>Seconds for which a thing that this player has moved stays his, after it has come to rest.</summary>
    internal const double ClientAuthorityGrace = 0.35;

    /// <summary>
    /// Seconds for which the host may have a thing somewhere else. Then he has listened to another player who moves it too, and hears this
    /// one no more.
    /// </summary>
    const double Patience = 1;

    /// <summary>Seconds from this player's push to the host's word of it, on a bad line.</summary>
    const float OldestWord = 0.5f;

    /// <summary>Units and degrees per second of what lies still.</summary>
    const float SlowestSpeed = 0.02f, SlowestTurn = 1;

    /// <summary>What loose things bear, so that the pictures of other players pass through them: these come late, and would push them away.</summary>
    internal const int PropMark = 1;

    /// <summary>What all things of the level bear, so that players who look like one can walk through them.</summary>
    internal const int ThingMark = 2;

    readonly List<WorldBody> own = [];
    readonly List<RigidBody> touched = [];
    RigidBody[] localContactBodies = [];
    Transform? localContactRoot;

    // ---- The player's own things ----

    /// <summary>Whatever moves while the player touches it is his.</summary>
    internal void CaptureLocalContacts()
    {
        if (NetworkAvatarManager.LocalBody is not { } player) return;
        Transform root = player.Transform.Root;
        if (root != localContactRoot) (localContactRoot, localContactBodies) = (root, root.Owner.GetAllInChildren<RigidBody>());
        touched.Clear();
        foreach (RigidBody part in localContactBodies)
            if (part.Simulated && !part.IsRemoved) part.GetTouching(touched);
        // What he looks like falls and rolls among the others.
        if (player.Get<PropHuntDisguise>() is { IsLoose: true } disguise) disguise.Thing!.Owner.Get<RigidBody>()!.GetTouching(touched);
        foreach (RigidBody body in touched)
            if (FindBody(body) is { } known && IsMoving(body)) Take(known);
    }

    static bool IsMoving(RigidBody body) => body.Velocity.Length() > SlowestSpeed || MathF.Abs(body.AngularVelocity) > SlowestTurn;

    /// <summary>This player moves it now.</summary>
    internal void Take(WorldBody known)
    {
        if (!known.CanBePushed || known.Body is not { Type: BodyType.Dynamic, Simulated: true }) return;
        known.OwnUntil = Time.UnscaledNow + ClientAuthorityGrace;
        if (own.Contains(known)) return;
        own.Add(known);
        known.AgreedAt = Time.UnscaledNow;
        MarkProp(known);
    }

    /// <summary>What has come to rest goes back to the host, with whatever he has said meanwhile.</summary>
    internal void MaintainMovingLocalAuthorities()
    {
        double now = Time.UnscaledNow;
        for (int i = own.Count - 1; i >= 0; i--)
        {
            WorldBody known = own[i];
            if (known.Body != null && IsMoving(known.Body)) known.OwnUntil = now + ClientAuthorityGrace;
            if (known.Body != null && IsWhereHostHasIt(known)) known.AgreedAt = now;
            if (known.Body != null && known.OwnUntil > now && now - known.AgreedAt < Patience) continue;
            own.RemoveAt(i);
            known.OwnUntil = 0;
            if (known.Body == null) continue;
            MarkProp(known);
            if (known.State is { } state) Follow(known, state);
        }
    }

    /// <summary>Or a little ahead: his word of a fast thing is old.</summary>
    static bool IsWhereHostHasIt(WorldBody known) => known.State is not { } state
        || Vector2.Distance(known.Body.Position, state.Position) < WorldReplication.LongestPush + OldestWord * known.Body.Velocity.Length();

    /// <summary>Others bump into what this player pushes: both hold it from their sides.</summary>
    static void MarkProp(WorldBody known)
    {
        bool letsPuppetsPass = (known.IsProp || known.IsRailing || known.Glass is not null) && WorldReplication.IsShared && known.OwnUntil == 0;
        foreach (Collider part in known.Body.GetAllInChildren<Collider>(includeInactive: true)) part.Marks = ThingMark | (letsPuppetsPass ? PropMark : 0);
    }

    internal WorldInputState[] OwnStates() =>
        [.. own.Select(static known => new WorldInputState(known.WireId, known.Body.Position, known.Body.Rotation, known.Body.Velocity, known.Body.AngularVelocity))];

    // ---- The host's word ----

    internal void ApplyAuthoritativeState(WorldBody known, in WorldBodySnapshot state, float sampleTime)
    {
        bool isFirstWord = known.State == null;
        known.State = state;
        if (known.Door != null) return;
        if (known.VehiclePart is { } part && part != null)
        {
            ApplyVehicleState(part, state);
            // It has blown up long ago.
            if (isFirstWord && part.vehicle is { health: < WorldReplication.ExplodingHealth, exploded: false }) WorldReplication.ShowExploded(part.vehicle);
        }
        if (known.IsCarried)
        {
            Carry(known.Body, state, sampleTime);
            return;
        }
        if (state is { SafetyRailing: true, SafetyRailingAttached: false } && known.Holder is { } torn)
        {
            if (!isFirstWord) torn.Break();
            else
            {
                // Until the frame ends it would pull the thing back.
                torn.Active = false;
                torn.Remove();
            }
        }
        if (known.OwnUntil == 0 || state.BodyType == BodyType.Kinematic) Follow(known, state);
    }

    /// <summary>What is far away only stands where the host has it. Once a frame.</summary>
    internal void FreezeFarClientProps()
    {
        foreach (WorldBody known in bodies.Values)
        {
            if (!known.IsProp || known.IsEnded || known.Body == null) continue;
            bool isFar = known.OwnUntil == 0 && !LoadDistanceSystem.IsNearView(known.State?.Position ?? known.Body.Position);
            if (isFar == known.IsFar) continue;
            known.IsFar = isFar;
            if (isFar) known.Body.Simulated = false;
            else if (known.State is { } state) Follow(known, state);
            else known.Body.Simulated = localSettings[known].Simulated;
        }
    }

    static void ApplyVehicleState(VehiclePart part, in WorldBodySnapshot state)
    {
        (part.health, part.vehicle.health, part.vehicle.engineDisabled) = (state.VehiclePartHealth, state.VehicleHealth, state.VehicleEngineDisabled);
        if (part.Get<Joint>() is { } holder) holder.Active = state.VehicleJointAttached;
    }

    /// <summary>Further than this it does not drive but is put there.</summary>
    const float LongestDrive = 16;

    void Carry(RigidBody body, in WorldBodySnapshot state, float sampleTime)
    {
        body.Interpolated = true;
        if (body.Type != BodyType.Kinematic || Vector2.Distance(body.Position, state.Position) > LongestDrive)
        {
            world.paths.Drop(body);
            (body.Type, body.Position, body.Rotation, body.Velocity, body.AngularVelocity) = (BodyType.Kinematic, state.Position, state.Rotation, default, 0);
        }
        world.paths.Add(body, sampleTime, state.Position, state.Rotation, state.Velocity);
    }

    static void Follow(WorldBody known, in WorldBodySnapshot state)
    {
        RigidBody body = known.Body;
        if (known.IsFar)
        {
            (body.Position, body.Rotation) = (state.Position, state.Rotation);
            return;
        }
        (body.Type, body.Constraints, body.Simulated) = (state.BodyType, state.Constraints, state.Simulated);
        if (body.GravityScale != state.GravityScale) body.GravityScale = state.GravityScale;
        // What rests in its place already stays asleep, and so does all that leans on it.
        if (body.Position != state.Position || body.Rotation != state.Rotation) body.GlideTo(state.Position, state.Rotation);
        else if (!state.Awake && !body.IsAwake) return;
        (body.Velocity, body.AngularVelocity) = (state.Velocity, state.AngularVelocity);
        if (state.Awake) body.WakeUp();
        else body.Sleep();
    }

    // ---- Joining and leaving ----

    /// <summary>What the host changes while this player is a client.</summary>
    readonly record struct LocalSettings(BodyType Type, BodyConstraints Constraints, bool Simulated, float GravityScale, float BreakForce);

    readonly Dictionary<WorldBody, LocalSettings> localSettings = [];

    void MakeClientControlled(WorldBody known)
    {
        RigidBody body = known.Body;
        localSettings[known] = new(body.Type, body.Constraints, body.Simulated, body.GravityScale, known.Holder?.BreakForce ?? 0);
        // Only the host tears it off.
        if (known.IsRailing && known.Holder is { } holder) holder.BreakForce = float.PositiveInfinity;
    }

    /// <summary>The level is this player's own again.</summary>
    internal void Restore()
    {
        foreach ((WorldBody known, LocalSettings settings) in localSettings)
        {
            if (known.Body == null) continue;
            RigidBody body = known.Body;
            (body.Type, body.Constraints, body.Simulated, body.GravityScale) = (settings.Type, settings.Constraints, settings.Simulated, settings.GravityScale);
            if (known.IsRailing && known.Holder is { } holder) holder.BreakForce = settings.BreakForce;
        }
        localSettings.Clear();
        own.Clear();
        (localContactRoot, localContactBodies) = (null, []);
        foreach (WorldBody known in bodies.Values)
        {
            (known.Told, known.State, known.OwnUntil, known.Holds, known.IsFar) = (null, null, 0, 0, false);
            if (known.Body == null) continue;
            known.Rest(false);
            // A joint that only rests would let the vehicle pull its lost wheel back.
            if (known.VehiclePart != null && known.Body.Get<Joint>() is { Active: false } lost) lost.Remove();
            // The weapons of the fallen stay with them.
            if (known.IsMadeHere && known.Weapon == null) known.Thing.Remove();
            else if (known.IsEnded) known.Thing.Active = true;
            (known.IsMadeHere, known.IsEnded) = (false, false);
        }
    }
}
