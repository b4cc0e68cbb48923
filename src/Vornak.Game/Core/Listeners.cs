namespace Vornak.Core;

/// <summary>
/// Who wants to know that something happened, called in the order of joining. Joining twice counts once, and one
/// <see cref="Remove"/> ends it.
/// </summary>
public sealed class Listeners
{
    // Replaced at each change, so that a listener may join or leave while being called.
    Action[] listeners = [];

    public void Add(Action listener)
    {
        if (!listeners.Contains(listener)) listeners = [.. listeners, listener];
    }

    public void Remove(Action listener) => listeners = [.. listeners.Where(l => l != listener)];

    public void Raise()
    {
        foreach (Action listener in listeners) listener();
    }
}
