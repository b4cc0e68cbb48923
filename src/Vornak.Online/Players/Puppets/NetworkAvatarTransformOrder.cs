namespace Vornak.Online;

/// <summary>
/// Sorts transforms that are placed in the world one by one: what hangs on another comes after it, or it would be dragged away again.
/// The order is kept until the transforms or what they hang on change.
/// </summary>
public sealed class NetworkAvatarTransformOrder
{
    readonly List<Transform> ordered = [];
    readonly Dictionary<Transform, int> depths = [];

    /// <summary>Of the transforms and all above them, as it was when they were sorted.</summary>
    readonly Dictionary<Transform, Transform?> parents = [];

    /// <summary>Valid until the next call.</summary>
    public List<Transform> Update<T>(Dictionary<Transform, T> targets)
    {
        if (IsValid(targets)) return ordered;
        Clear();
        foreach (Transform target in targets.Keys)
        {
            int depth = 0;
            for (Transform? t = target; t != null; depth++)
            {
                if (!parents.TryGetValue(t, out Transform? parent)) parents[t] = parent = t.Parent;
                t = parent;
            }
            depths[target] = depth;
            ordered.Add(target);
        }
        ordered.Sort((a, b) => depths[a].CompareTo(depths[b]));
        return ordered;
    }

    bool IsValid<T>(Dictionary<Transform, T> targets)
    {
        if (targets.Count != ordered.Count) return false;
        foreach (Transform target in targets.Keys)
            if (!depths.ContainsKey(target)) return false;
        foreach ((Transform t, Transform? parent) in parents)
            if (t.IsRemoved || t.Parent != parent) return false;
        return true;
    }

    public void Clear()
    {
        ordered.Clear();
        depths.Clear();
        parents.Clear();
    }
}
