namespace Vornak.Engine.Scenes;

/// <summary>
/// Components in the order of creation. Removed ones stay among them until there are enough to be worth a sweep: in a fight
/// something goes in every frame.
/// </summary>
sealed class ComponentList
{
    public readonly List<Component> Items = [];
    int removed;

    public void ForgetOne() => removed++;

    public void Sweep()
    {
        const int share = 8;
        if (removed == 0 || removed < Items.Count / share) return;
        removed = 0;
        Items.RemoveAll(static c => c.IsRemoved);
    }
}

/// <summary>The components that have one callback, in the order of its calls. New ones join before the next round.</summary>
sealed class CallbackList
{
    static readonly IComparer<Component> order = Comparer<Component>.Create(Compare);

    readonly List<Component> items = [], joining = [];
    bool hasRemoved;

    public void Add(Component component) => joining.Add(component);
    public void ForgetRemoved() => hasRemoved = true;

    public List<Component> ForNextRound()
    {
        if (hasRemoved)
        {
            hasRemoved = false;
            items.RemoveAll(static c => c.IsRemoved);
        }
        foreach (Component c in joining)
        {
            if (c.IsRemoved) continue;
            int place = items.Count == 0 || Compare(items[^1], c) < 0 ? items.Count : ~items.BinarySearch(c, order);
            items.Insert(place, c);
        }
        joining.Clear();
        return items;
    }

    static int Compare(Component a, Component b) =>
        a.Kind.Order != b.Kind.Order ? a.Kind.Order.CompareTo(b.Kind.Order) : a.Sequence.CompareTo(b.Sequence);
}
