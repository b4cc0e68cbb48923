using System.Runtime.InteropServices;

namespace Vornak.Online;

/// <summary>Packets between the receiving thread and the place in play that takes them at its own time, each kind by itself.</summary>
public static partial class MultiplayerSession
{
    /// <summary>A kind tells either what happened, and all of it counts, or how things stand.</summary>
    static class Waiting<T>
    {
        public static readonly EventQueue<T> Events = new();
        public static readonly NewestOfEach<T> States = new();
    }

    /// <summary>
    /// Of one kind from one player. The host tells whoever comes late of each fire, broken lamp and corpse by itself, all in one frame.
    /// </summary>
    internal const int MostWaiting = 256, MostOfHost = 1024;

    internal static void Enqueue<T>(ushort sender, T packet)
    {
        lock (statusLock) Waiting<T>.Events.Add(sender, packet, !isHost && sender == hostPeerId ? MostOfHost : MostWaiting);
    }

    internal static bool TryTake<T>(out ushort sender, out T packet, HashSet<ushort>? except = null)
    {
        lock (statusLock) return Waiting<T>.Events.TryTake(out sender, out packet, except) || Waiting<T>.States.TryTake(out sender, out packet);
    }

    /// <summary>Of one kind from one player in a frame, as when all pellets of a shotgun hit. Hundreds would stop the game.</summary>
    internal const int MostAtOnce = 16;

    /// <summary>
    /// Hands on what has come, in its order. A player who floods waits for the next frame with the rest; the host never does. An error
    /// costs the packet that caused it.
    /// </summary>
    internal static void TakeAll<T>(Action<ushort, T> take, int most = MostAtOnce) => TakeOfEach(most, HostPeerId, take);

    /// <summary>
    /// One packet of each player; the others wait for the next frame. For what costs so much that somebody could stop the game with a
    /// dozen of them.
    /// </summary>
    internal static void TakeOneOfEach<T>(Action<ushort, T> take) => TakeOfEach(1, 0, take);

    static void TakeOfEach<T>(int most, ushort free, Action<ushort, T> take)
    {
        int waiting;
        lock (statusLock) waiting = Waiting<T>.Events.Count;
        Dictionary<ushort, int>? taken = waiting > most ? [] : null;
        HashSet<ushort>? served = null;
        while (TryTake(out ushort sender, out T packet, served))
        {
            if (taken != null && sender != free && ++CollectionsMarshal.GetValueRefOrAddDefault(taken, sender, out _) == most) (served ??= []).Add(sender);
            HandOn(sender, packet, take);
        }
    }

    /// <summary>What has come is over.</summary>
    internal static void Discard<T>() => TakeAll<T>(static (_, _) => { }, int.MaxValue);

    static void HandOn<T>(ushort sender, T packet, Action<ushort, T> take)
    {
        try { take(sender, packet); }
        catch (Exception error) { Log.Warning($"A {typeof(T).Name} of player {sender} was left out: {error}"); }
    }
}
