/*
 * Answers searches by type and tag from two indexes, while the search by name walks the hierarchy,
 * the current scene before the kept one. ListOf hands out the list behind a type, and TagChanged
 * moves an object between tag lists. Type searches test IsRemoved themselves, as removals come
 * before the Sweep that Removals calls at the end of its round.
 */
namespace Vornak.Engine.Scenes;

/// <summary>Searches over everything alive. Results come in the order of creation; "missing" is null or an empty list.</summary>
public static class Find
{
    static readonly Dictionary<Type, ComponentList> byType = [];
    static readonly Dictionary<string, List<SceneObject>> byTag = [];

    /// <summary>The first active component of a type or of one derived from it.</summary>
    public static T? First<T>(bool includeInactive = false) where T : Component
    {
        foreach (Component c in ListOf(typeof(T)).Items)
            if (!c.IsRemoved && (includeInactive || c.Owner.IsActive)) return (T)c;
        return null;
    }

    public static void All<T>(List<T> into, bool includeInactive = false) where T : Component
    {
        foreach (Component c in ListOf(typeof(T)).Items)
            if (!c.IsRemoved && (includeInactive || c.Owner.IsActive)) into.Add((T)c);
    }

    public static T[] All<T>(bool includeInactive = false) where T : Component
    {
        List<T> found = [];
        All(found, includeInactive);
        return [.. found];
    }

    public static SceneObject? WithTag(string tag)
    {
        if (byTag.TryGetValue(tag, out List<SceneObject>? tagged))
            foreach (SceneObject o in tagged)
                if (o.IsActive) return o;
        return null;
    }

    /// <summary>
    /// Appends without clearing, so a caller who reuses a list must empty it first.
    /// </summary>
    public static void AllWithTag(string tag, List<SceneObject> into, bool includeInactive = false)
    {
        if (!byTag.TryGetValue(tag, out List<SceneObject>? tagged)) return;
        foreach (SceneObject o in tagged)
            if (includeInactive || o.IsActive) into.Add(o);
    }

    /// <summary>The first in the hierarchy with that name or path of names, such as "Canvas/Settings", inactive objects included.</summary>
    public static SceneObject? Named(string path) =>
        (AnywhereIn(SceneList.Current.roots, path) ?? AnywhereIn(SceneList.Kept.roots, path))?.Owner;

    static Transform? AnywhereIn(List<Transform> siblings, ReadOnlySpan<char> path)
    {
        int slash = path.IndexOf('/');
        ReadOnlySpan<char> name = slash < 0 ? path : path[..slash];
        foreach (Transform t in siblings)
        {
            // For "Canvas/Settings" a transform named "Canvas" counts only if Transform.Find gets
            // "Settings" from its children; otherwise the search goes on below it, then with its
            // next sibling.
            if (name.SequenceEqual(t.Owner.Name) && (slash < 0 ? t : Transform.Find(t.children, path[(slash + 1)..])) is { } found) return found;
            if (AnywhereIn(t.children, path) is { } below) return below;
        }
        return null;
    }

    internal static ComponentList ListOf(Type type)
    {
        if (!byType.TryGetValue(type, out ComponentList? list)) byType[type] = list = new();
        return list;
    }

    internal static void TagChanged(SceneObject tagged, string before, string now)
    {
        if (before.Length > 0) byTag[before].Remove(tagged);
        if (now.Length == 0) return;
        if (!byTag.TryGetValue(now, out List<SceneObject>? list)) byTag[now] = list = [];
        // Keeps the list sorted by Id: an object with Id 5 going into 3, 8 lands at index 1. With
        // no smaller Id, FindLastIndex gives -1 and the object goes to the front.
        int place = list.FindLastIndex(o => o.Id < tagged.Id) + 1;
        list.Insert(place, tagged);
    }

    internal static void Sweep()
    {
        foreach (ComponentList list in byType.Values) list.Sweep();
    }
}
