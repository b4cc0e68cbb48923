using System.Globalization;
using System.Text;
using Vornak.Engine.Physics;
using Vornak.Net;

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

    /// <summary>Of a body of the level.</summary>
    public string IdOf(RigidBody body) => ids.TryGetValue(body, out string? known) ? known : ids[body] = IdOnItsObject(body, "rb");

    /// <summary>Of a button, door, lamp or zone.</summary>
    public static string ComponentId(Component component) => IdOnItsObject(component, component.GetType().Name);

    /// <summary>Of a thing that came about in play.</summary>
    string NextRuntimeId() => $"runtime/{++nextRuntimeId}";

    static string IdOnItsObject(Component component, string kind)
    {
        StringBuilder id = new(component.Owner.Scene.Name);
        AppendPath(id, component.Transform);
        int place = component.Owner.Components.TakeWhile(other => other != component).Count(other => other.GetType() == component.GetType());
        return id.Append(CultureInfo.InvariantCulture, $":{kind}#{place}").ToString();
    }

    static void AppendPath(StringBuilder id, Transform node)
    {
        if (node.Parent is { } parent) AppendPath(id, parent);
        id.Append(CultureInfo.InvariantCulture, $"/{node.Owner.Name}#{SameNameSiblingIndex(node)}");
    }

    /// <summary>How many things beside it with the same name come before it.</summary>
    public static int SameNameSiblingIndex(Transform node)
    {
        IEnumerable<SceneObject> siblings = node.Parent is { } parent
            ? Enumerable.Range(0, parent.ChildCount).Select(place => parent.Child(place).Owner) : node.Owner.Scene.Roots;
        return siblings.TakeWhile(other => other != node.Owner).Count(other => other.Name == node.Owner.Name);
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
        nextRuntimeId = 0;
    }
}
