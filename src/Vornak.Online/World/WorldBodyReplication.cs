using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

/// <summary>All things of the level that the host moves for everybody, by the number that packets call them.</summary>
public sealed partial class WorldBodyReplication(WorldReplication world)
{
    readonly Dictionary<ulong, WorldBody> bodies = [];
    readonly Dictionary<RigidBody, WorldBody> byBody = [];

    public IReadOnlyCollection<WorldBody> All => bodies.Values;

    public WorldBody? FindBody(ulong wireId) => bodies.GetValueOrDefault(wireId);

    public WorldBody? FindBody(RigidBody? body) => body is null ? null : byBody.GetValueOrDefault(body);

    static bool IsWorldBody(RigidBody body) => body.GetInParents<BodyScript>() == null
        && (body.GetInParents<CrateScript>() ?? body.GetInParents<DroppedWeapon>() ?? body.GetInParents<DroneScript>() ?? body.GetInParents<DoorScript>()
            ?? body.Get<VehiclePart>() ?? body.Get<SoundOnJointBreak>() ?? body.Get<GlassScript>() ?? (Component?)null) != null;

    /// <summary>At the beginning of a scene all devices find the same ones. What has come about since has a name of its own.</summary>
    internal void RefreshWorldBodies()
    {
        foreach (WorldBody known in bodies.Values)
            if (known.Body != null) Adopt(known);
        foreach (RigidBody body in Find.All<RigidBody>(includeInactive: true))
        {
            if (!IsWorldBody(body) || byBody.ContainsKey(body)) continue;
            bool isOfLevel = world.IsOfLevel(body);
            WorldBody found = Register(isOfLevel ? world.IdOf(body) : world.NextRuntimeId(), body);
            found.IsOfLevel = isOfLevel;
            // It came about while this player was alone: until he is so again, nobody else has it.
            if (!isOfLevel && found.IsProp && WorldReplication.IsClient) (found.IsEnded, found.Thing.Active) = (true, false);
        }
    }

    /// <summary>A thing that has come about at the host's. Those of a client are only his own.</summary>
    public void RegisterRuntimeWorldBodies(SceneObject thing)
    {
        foreach (RigidBody body in thing.GetAllInChildren<RigidBody>(includeInactive: true))
            if (IsWorldBody(body) && !byBody.ContainsKey(body)) Register(world.NextRuntimeId(), body);
    }

    internal WorldBody Register(string id, RigidBody body)
    {
        WorldBody known = new(id, world.WireId(id), body);
        bodies[known.WireId] = byBody[body] = known;
        Adopt(known);
        return known;
    }

    /// <summary>By the part that this player has now.</summary>
    void Adopt(WorldBody known)
    {
        if (WorldReplication.IsClient) MakeClientControlled(known);
        MarkProp(known);
    }

    internal void Forget(WorldBody known)
    {
        bodies.Remove(known.WireId);
        byBody.Remove(known.Body);
        localSettings.Remove(known);
    }

    /// <summary>Another scene has taken the place of theirs.</summary>
    internal void Clear()
    {
        bodies.Clear();
        byBody.Clear();
    }
}
