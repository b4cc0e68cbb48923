namespace Vornak.Engine.Scenes;

/// <summary>
/// A scene object, its transform or a component. Once removed it compares as null wherever a reference to it is kept, while its
/// identity and hash go on working as a key. ("is null" and "?." look at the bare reference.)
/// </summary>
public abstract class LiveObject
{
    static int lastId;

    /// <summary>Never 0 and never used again in a run.</summary>
    public int Id { get; } = ++lastId;

    public bool IsRemoved { get; internal set; }

    /// <summary>Set while the object is being copied.</summary>
    internal LiveObject? copy;

    public static bool operator ==(LiveObject? a, LiveObject? b) =>
        ReferenceEquals(a, b) || (a is null || a.IsRemoved) && (b is null || b.IsRemoved);

    public static bool operator !=(LiveObject? a, LiveObject? b) => !(a == b);

    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);
    public sealed override int GetHashCode() => Id;
}
