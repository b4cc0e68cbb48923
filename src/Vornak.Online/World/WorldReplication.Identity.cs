using System.Globalization;
using System.Text;
using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>
/// Names of the level's things that all devices find alike, without asking each other: scene, path and place among things of the same
/// name. Packets carry the hash of a name. What comes about in play has a name of this device only; the others know it by its hash.
/// </summary>
public sealed partial class WorldReplication
{
    readonly Dictionary<RigidBody, string> ids = [];
    readonly Dictionary<string, ulong> wireIds = [];
    readonly Dictionary<ulong, string> idsByWire = [];
    int nextRuntimeId;

    /// <summary>All that packets have called by a number here, or may.</summary>
    internal IReadOnlyCollection<string> Names => wireIds.Keys;

    /// <summary>Of the things at the root, as the scene began: none takes the number of another that is gone.</summary>
    readonly Dictionary<SceneObject, int> rootPlaces = [];

    /// <summary>The name under which all devices know a body of the level.</summary>
    public string IdOf(RigidBody body) => ids.TryGetValue(body, out string? known) ? known : ids[body] = IdOnItsObject(body, "rb");

    /// <summary>The same for a button, door, lamp or zone.</summary>
    public string ComponentId(Component component) => IdOnItsObject(component, component.GetType().Name);

    /// <summary>Of a thing that came about in play. No two players give the same one.</summary>
    internal string NextRuntimeId() => IsClient ? $"runtime/{MultiplayerSession.LocalPeerId}/{++nextRuntimeId}" : $"runtime/{++nextRuntimeId}";

    internal string IdOnItsObject(Component component, string kind)
    {
        StringBuilder id = new(component.Owner.Scene.Name);
        AppendPath(id, component.Transform);
        int place = component.Owner.Components.TakeWhile(other => other != component).Count(other => other.GetType() == component.GetType());
        return id.Append(CultureInfo.InvariantCulture, $":{kind}#{place}").ToString();
    }

    void AppendPath(StringBuilder id, Transform node)
    {
        if (node.Parent is { } parent) AppendPath(id, parent);
        id.Append(CultureInfo.InvariantCulture, $"/{node.Owner.Name}#{SameNameSiblingIndex(node)}");
    }

    /// <summary>How many things beside it with the same name came before it.</summary>
    public int SameNameSiblingIndex(Transform node) => node.Parent is { } parent ? PlaceAmongNamesakes(parent, node) : rootPlaces.GetValueOrDefault(node.Owner);

    internal static int PlaceAmongNamesakes(Transform parent, Transform node) =>
        Enumerable.Range(0, node.SiblingIndex).Count(place => parent.Child(place).Owner.Name == node.Owner.Name);

    /// <summary>It stood there when the scene began.</summary>
    internal bool IsOfLevel(Component part) => rootPlaces.ContainsKey(part.Transform.Root.Owner);

    void CountRoots()
    {
        Dictionary<string, int> sameName = [];
        foreach (SceneObject root in SceneList.Current.Roots)
        {
            int before = sameName.GetValueOrDefault(root.Name);
            rootPlaces[root] = before;
            sameName[root.Name] = before + 1;
        }
    }

    /// <summary>For packets. Whoever registers a thing asks for it at once, so that <see cref="ResolveWireId"/> finds the thing.</summary>
    public ulong WireId(string id)
    {
        if (id == "") return 0;
        if (wireIds.TryGetValue(id, out ulong known)) return known;
        ulong wire = NetworkWireId.FromString(id);
        Remember(id, wire);
        return wire;
    }

    /// <summary>The name behind a number from a packet. One that nobody here has named gets a name that keeps the number.</summary>
    public string ResolveWireId(ulong wire)
    {
        if (wire == 0) return "";
        if (idsByWire.TryGetValue(wire, out string? known)) return known;
        string id = $"net/{wire:X16}";
        Remember(id, wire);
        return id;
    }

    void Remember(string id, ulong wire)
    {
        wireIds[id] = wire;
        idsByWire[wire] = id;
    }

    /// <summary>"Crate(Clone)" is a Crate.</summary>
    public static string CleanCloneName(string? name) => (name ?? "").Replace("(Clone)", "").Trim();

    void ForgetIds()
    {
        ids.Clear();
        wireIds.Clear();
        idsByWire.Clear();
        rootPlaces.Clear();
        nextRuntimeId = 0;
    }
}
