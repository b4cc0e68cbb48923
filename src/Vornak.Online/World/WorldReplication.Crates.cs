using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

// How crates come and go on all devices.
public sealed partial class WorldReplication
{
    internal static void AttachCrates()
    {
        CrateHooks.Spawned.Wrap(spawned => thing =>
        {
            spawned(thing);
            if (Instance is { role: Role.Host } world) world.bodies.RegisterRuntimeWorldBodies(thing);
        });
        // Also of whoever plays alone: others may come later.
        CrateHooks.FellApart.Wrap(fellApart => (crate, pieces) =>
        {
            fellApart(crate, pieces);
            if (Instance is { } world && world.bodies.FindBody(crate.rb) is { } known) world.RegisterCrateDebrisBodies(known, pieces);
        });
    }

    /// <summary>One that has come about at the host's. Null for what comes only with something else.</summary>
    WorldBody? MakeCrate(in WorldBodySnapshot state)
    {
        if (WorldCratePrefabIds.GetTemplate(state.CratePrefabId) is not { } template) return null;
        SceneObject crate = template.Create(state.Position, state.Rotation);
        if (crate.Get<RigidBody>() is not { } body)
        {
            crate.Remove();
            return null;
        }
        WorldBody made = bodies.Register(ResolveWireId(state.Id), body);
        made.IsMadeHere = true;
        return made;
    }

    /// <summary>The host's is gone: this one goes as it did there.</summary>
    /// <param name="longAgo">Before this player came: only what is left of it counts.</param>
    void End(WorldBody known, bool longAgo)
    {
        if (known.IsEnded) return;
        known.IsEnded = true;
        if (known.Body == null) return;
        known.Body.Simulated = false;
        if (!longAgo) known.Glass?.Shatter();
        if (known.Crate is { } crate && crate.rb == known.Body)
        {
            if (!longAgo) crate.FallApart();
            else if (crate.breakType == CrateScript.BreakType.None) crate.LeavePieces();
        }
        if (known.IsMadeHere) known.Thing.Remove();
        else known.Thing.Active = false;
    }

    /// <summary>What a crate leaves can be pushed and broken too. Its pieces are the same everywhere, and so are their names.</summary>
    void RegisterCrateDebrisBodies(WorldBody crate, RigidBody[] pieces)
    {
        IEnumerable<RigidBody> sorted = pieces.OrderBy(static piece => piece.Owner.Name, StringComparer.Ordinal).ThenBy(static piece => piece.Transform.SiblingIndex);
        foreach ((int place, RigidBody piece) in sorted.Index())
        {
            WorldBody known = bodies.Register($"{crate.Id}/debris#{place}", piece);
            (known.IsMadeHere, known.IsOfLevel) = (IsClient, crate.IsOfLevel);
            known.BeginAsDebris();
        }
    }
}
