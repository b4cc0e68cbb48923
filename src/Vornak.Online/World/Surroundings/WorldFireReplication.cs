using System.Globalization;
using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

/// <summary>The fire does nothing to this player's friends.</summary>
sealed class LitByPlayer : Component
{
    public ushort PeerId { get; private set; }

    /// <param name="player">0 for nobody.</param>
    public static void Mark(FireScript fire, ushort player)
    {
        if (player != 0) (fire.Get<LitByPlayer>() ?? fire.Owner.Add<LitByPlayer>()).PeerId = player;
    }
}

/// <summary>Fires that begin in the host's world burn in everybody's, each by its own fuel. Burning bodies are their owners' business.</summary>
sealed class WorldFireReplication(WorldReplication world)
{
    /// <summary>A client's own explosion may have lit the same fire so far away.</summary>
    const float SameFire = 0.5f;

    readonly Dictionary<string, FireScript> fires = [];

    /// <summary>On the host: new ones, by the frame in which they began. Whoever lights a fire sets it up in that frame.</summary>
    readonly Dictionary<FireScript, int> pending = [];
    int nextId;

    /// <summary>On a client: made here after the host's word.</summary>
    readonly List<FireScript> made = [];

    internal static void Attach() => FireHooks.Created.Attach(HookPlace.World, end: static (ref call, _, ref _) =>
    {
        if (!MultiplayerSession.IsHosting || WorldReplication.Instance is not { } world) return;
        world.fires.pending[call.Fire] = Time.FrameNumber;
        LitByPlayer.Mark(call.Fire, NetworkAvatarManager.PeerIdOfBody(NetworkAvatarManager.CurrentShooter));
    });

    internal void Restore()
    {
        foreach (FireScript fire in made)
            if (fire != null) fire.Owner.Remove();
        made.Clear();
        fires.Clear();
        pending.Clear();
        nextId = 0;
    }

    // ---- On the host ----

    internal void SendNew()
    {
        foreach ((FireScript fire, int frame) in pending)
        {
            if (frame == Time.FrameNumber) continue;
            pending.Remove(fire);
            if (fire == null || BelongsToSomebody(fire)) continue;
            ForgetBurntOut();
            string id = string.Create(CultureInfo.InvariantCulture, $"runtime-fire/{++nextId}");
            fires[id] = fire;
            MultiplayerSession.Send(Describe(id, fire), 0);
        }
    }

    internal void SendAll(ushort peer)
    {
        ForgetBurntOut();
        foreach ((string id, FireScript fire) in fires) MultiplayerSession.Send(Describe(id, fire), peer);
    }

    /// <summary>In a long fight there are thousands.</summary>
    void ForgetBurntOut()
    {
        foreach ((string id, FireScript fire) in fires)
            if (fire == null) fires.Remove(id);
        made.RemoveAll(static fire => fire == null);
    }

    static bool BelongsToSomebody(FireScript fire) =>
        fire.GetInParents<BodyScript>() != null || fire.GetInParents<LimbScript>() != null || fire.GetInParents<WeaponScript>() != null
        || fire.GetInParents<GrenadeScript>() != null || fire.GetInParents<RocketProjectile>() != null;

    WorldFirePacket Describe(string id, FireScript fire)
    {
        Transform place = fire.Transform;
        WorldFirePacket state = new(true, id, "", place.Position, place.Angle, fire.fuel, fire.damageMult, fire.fuelConsMult, default, 0, fire.canIgnite)
        { LitBy = fire.Get<LitByPlayer>()?.PeerId ?? 0 };
        return world.bodies.FindBody(fire.GetInParents<RigidBody>()) is not { Body: { } carrier } thing ? state : state with
        {
            ParentId = thing.Id, LocalPosition = carrier.Transform.PointToLocal(place.Position), LocalRotation = Angles.Between(carrier.Transform.Angle, place.Angle)
        };
    }

    // ---- On a client ----

    internal void Take() => MultiplayerSession.TakeAll<WorldFirePacket>((_, state) =>
    {
        if (state.Id == "") return;
        if (state.Exists) Light(state);
        else if (fires.Remove(state.Id, out FireScript? gone) && gone != null) gone.Owner.Remove();
    });

    void Light(in WorldFirePacket state)
    {
        if (!fires.TryGetValue(state.Id, out FireScript? fire) || fire == null) fires[state.Id] = fire = FindLike(state.Position) ?? Make(state.Position);
        // The host's own name of the thing; here it is known by its number.
        if (state.ParentId != "" && world.bodies.FindBody(NetworkWireId.FromString(state.ParentId))?.Body is { IsRemoved: false } carrier)
        {
            fire.Transform.Parent = carrier.Transform;
            fire.Transform.SetLocalPose(state.LocalPosition, state.LocalRotation);
        }
        else fire.Transform.SetPose(state.Position, state.Rotation);
        (fire.fuel, fire.damageMult, fire.fuelConsMult, fire.canIgnite) = (state.Fuel, state.DamageMult, state.FuelConsMult, state.CanIgnite);
        LitByPlayer.Mark(fire, state.LitBy);
    }

    FireScript? FindLike(Vector2 place) => Array.Find(Find.All<FireScript>(), fire =>
        Vector2.Distance(fire.Transform.Position, place) <= SameFire && !fires.ContainsValue(fire) && !BelongsToSomebody(fire));

    FireScript Make(Vector2 place)
    {
        FireScript fire = Template.Named("Spawnables/FireParticle").Create(place).Get<FireScript>()!;
        ForgetBurntOut();
        made.Add(fire);
        return fire;
    }
}
