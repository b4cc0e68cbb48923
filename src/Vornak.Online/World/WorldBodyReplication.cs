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
            ?? body.Get<VehiclePart>() ?? body.Get<SoundOnJointBreak>() ?? (Component?)null) != null;

    /// <summary>Those of the level. All devices find the same ones.</summary>
    internal void RefreshWorldBodies()
    {
        foreach (RigidBody body in Find.All<RigidBody>(includeInactive: true))
            if (IsWorldBody(body) && !byBody.ContainsKey(body)) Register(world.IdOf(body), body).IsOfLevel = true;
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
        if (WorldReplication.IsClient) MakeClientControlled(known);
        MarkProp(known);
        return known;
    }

    internal void Forget(WorldBody known)
    {
        bodies.Remove(known.WireId);
        byBody.Remove(known.Body);
    }

    /// <summary>Another scene has taken the place of theirs.</summary>
    internal void Clear()
    {
        bodies.Clear();
        byBody.Clear();
    }
}
