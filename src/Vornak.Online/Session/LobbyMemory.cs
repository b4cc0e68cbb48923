namespace Vornak.Online;

/// <summary>
/// Something that is kept of the other players while a lobby lasts. All of it ends with the lobby, and what belongs to one player with
/// him: whoever adds a memory need not think of that. The session uses them under its status lock.
/// </summary>
abstract class LobbyMemory
{
    static readonly List<LobbyMemory> all = [];

    protected LobbyMemory()
    {
        lock (all) all.Add(this);
    }

    public abstract void Clear();

    /// <summary>He has gone, and the next player may get his id. What he has done still counts.</summary>
    public virtual void Forget(ushort peerId) { }

    public static void ClearAll()
    {
        lock (all)
            foreach (LobbyMemory memory in all) memory.Clear();
    }

    public static void ForgetPeer(ushort peerId)
    {
        lock (all)
            foreach (LobbyMemory memory in all) memory.Forget(peerId);
    }
}

/// <summary>One value for each player, the newest.</summary>
sealed class NewestOfEach<T> : LobbyMemory
{
    readonly Dictionary<ushort, T> values = [];

    public T this[ushort peerId]
    {
        set => values[peerId] = value;
    }

    public bool TryGet(ushort peerId, out T value) => values.TryGetValue(peerId, out value!);

    /// <summary>The value of any player, each once.</summary>
    public bool TryTake(out ushort peerId, out T value)
    {
        peerId = values.Keys.FirstOrDefault();
        return values.Remove(peerId, out value!);
    }

    public override void Clear() => values.Clear();
    public override void Forget(ushort peerId) => values.Remove(peerId);
}
