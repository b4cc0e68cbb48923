using System.Numerics;

namespace Vornak.Engine.Scenes;

// What hangs on what.
public sealed partial class Transform
{
    public Transform? Parent { get => parent; set => SetParent(value); }
    public int ChildCount => children.Count;
    public Transform Child(int index) => children[index];

    /// <summary>So many more can come in play without leaving garbage.</summary>
    public void ExpectChildren(int count) => children.EnsureCapacity(children.Count + count);

    public Transform Root => parent?.Root ?? this;

    public int SiblingIndex
    {
        get => SiblingList.IndexOf(this);
        set
        {
            List<Transform> siblings = SiblingList;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
        }
    }

    List<Transform> SiblingList => parent?.children ?? Owner.Scene.roots;

    /// <summary>True for the transform itself and everything below it.</summary>
    public bool IsInside(Transform other)
    {
        for (Transform? t = this; t is not null; t = t.parent)
            if (ReferenceEquals(t, other)) return true;
        return false;
    }

    /// <summary>The object becomes the last child. Keeps its place in the world, or its local values.</summary>
    public void SetParent(Transform? newParent, bool keepWorld = true)
    {
        if (ReferenceEquals(newParent, parent)) return;
        if (newParent is not null && newParent.IsInside(this))
            throw new InvalidOperationException($"{Owner.Name} cannot hang below itself.");
        Vector2 position = Position, scale = WorldScale;
        float angle = Angle, z = Z;
        BeforeWrite();
        Take(this, SiblingList);
        parent?.CountWatchers(-watchersWithin);
        parent = newParent;
        if (parent is not null) Owner.MoveToScene(parent.Owner.Scene);
        SiblingList.Add(this);
        parent?.CountWatchers(watchersWithin);
        if (keepWorld)
        {
            Vector2 above = parent?.WorldScale ?? Vector2.One;
            localScale = new(above.X == 0 ? scale.X : scale.X / above.X, above.Y == 0 ? scale.Y : scale.Y / above.Y);
            localPosition = parent is null ? position : parent.PointToLocal(position);
            localAngle = AngleToLocal(angle);
            localZ = z - (parent?.Z ?? 0);
        }
        AfterWrite();
        for (int i = 0; i < Owner.Components.Count; i++) (Owner.Components[i] as IParented)?.ParentChanged();
        if (watchersWithin > 0) Owner.AncestorsChanged();
        Owner.RefreshActive();
    }

    /// <summary>From the end: most of what goes has not been there for long.</summary>
    internal static void Take(Transform one, List<Transform> from)
    {
        int place = from.LastIndexOf(one);
        if (place >= 0) from.RemoveAt(place);
    }

    /// <summary>The object below this one with that path of names, such as "Canvas/Settings", inactive ones included.</summary>
    public Transform? Find(string path) => Find(children, path);

    internal static Transform? Find(List<Transform> siblings, ReadOnlySpan<char> path)
    {
        int slash = path.IndexOf('/');
        ReadOnlySpan<char> name = slash < 0 ? path : path[..slash];
        foreach (Transform sibling in siblings)
        {
            if (!name.SequenceEqual(sibling.Owner.Name)) continue;
            if (slash < 0) return sibling;
            if (Find(sibling.children, path[(slash + 1)..]) is { } found) return found;
        }
        return null;
    }

    /// <summary>Takes a removed object out of its parent.</summary>
    internal void Detach()
    {
        parent!.CountWatchers(-watchersWithin);
        Take(this, parent.children);
    }
}
