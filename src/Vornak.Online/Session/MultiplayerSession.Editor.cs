namespace Vornak.Online;

/// <summary>
/// Packets of the shared editor between the receiving thread and the frame that takes them, in their order. The session uses it under its
/// status lock.
/// </summary>
sealed class EditorPacketQueue : LobbyMemory
{
    const int MostPackets = 2048, MostBytes = 32 << 20;

    /// <summary>A client's next edit waits for the answer to his last. Whoever has more here floods, and loses it.</summary>
    const int MostFromPlayer = 8;

    readonly List<(ushort Peer, IGamePacket Packet, int Bytes)> waiting = [];
    int bytes;

    public void Add(ushort peer, IGamePacket packet, int size, bool isFromHost)
    {
        if (waiting.Count >= MostPackets || bytes + size > MostBytes || !isFromHost && waiting.Count(w => w.Peer == peer) >= MostFromPlayer) return;
        waiting.Add((peer, packet, size));
        bytes += size;
    }

    /// <summary>The next of anybody who is not among these.</summary>
    public bool TryTake(HashSet<ushort> except, out ushort peer, out IGamePacket packet)
    {
        int next = waiting.FindIndex(w => !except.Contains(w.Peer));
        (peer, packet, int size) = next >= 0 ? waiting[next] : (default, null!, 0);
        if (next < 0) return false;
        waiting.RemoveAt(next);
        bytes -= size;
        return true;
    }

    public override void Clear()
    {
        waiting.Clear();
        bytes = 0;
    }

    public override void Forget(ushort peerId)
    {
        waiting.RemoveAll(w => w.Peer == peerId);
        bytes = waiting.Sum(static w => w.Bytes);
    }
}

/// <summary>What the shared editor is told.</summary>
public static partial class MultiplayerSession
{
    static readonly EditorPacketQueue editorPackets = new();

    /// <summary>By the player whose cursor it is.</summary>
    static readonly NewestOfEach<EditorCursorPacket> editorCursors = new();

    static DispatchRow ToEditor<T>(Accepts accepts, Reading<T> read) where T : IGamePacket => new(accepts, (sender, payload) =>
    {
        T packet = ReadWhole(payload, read);
        lock (statusLock)
        {
            if (TouchPeerLocked(sender) != null) editorPackets.Add(sender, packet, payload.Count, isFromHost: !isHost);
        }
        return true;
    });

    static bool ReceiveEditorCursor(ushort sender, ArraySegment<byte> payload)
    {
        EditorCursorPacket cursor = ReadWhole(payload, EditorCursorPacket.Read);
        lock (statusLock)
        {
            if (TouchPeerLocked(sender) != null) editorCursors[isHost ? sender : cursor.Peer] = cursor;
        }
        return true;
    }

    static T ReadWhole<T>(ArraySegment<byte> payload, Reading<T> read)
    {
        PacketReader reader = new(payload);
        T packet = read(ref reader);
        return reader.Remaining == 0 ? packet : throw new InvalidDataException("Trailing editor packet data.");
    }

    internal static bool TryTakeEditorPacket(HashSet<ushort> exceptOf, out ushort peer, out IGamePacket packet)
    {
        lock (statusLock) return editorPackets.TryTake(exceptOf, out peer, out packet);
    }

    internal static bool TryTakeEditorCursor(out ushort owner, out EditorCursorPacket cursor)
    {
        lock (statusLock) return editorCursors.TryTake(out owner, out cursor);
    }

    /// <summary>The editor is not open.</summary>
    internal static void ForgetEditorPackets()
    {
        lock (statusLock)
        {
            editorPackets.Clear();
            editorCursors.Clear();
        }
    }
}
