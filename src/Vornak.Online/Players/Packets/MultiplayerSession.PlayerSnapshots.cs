namespace Vornak.Online;

/// <summary>Only the newest picture of each player waits for the frame that takes it.</summary>
public static partial class MultiplayerSession
{
    static readonly Dictionary<ushort, PlayerSnapshotPacket> snapshots = [];
    static readonly Dictionary<ushort, PlayerStatePacket> playerStates = [];
    static readonly Dictionary<ushort, PlayerSpecialLinesPacket> playerSpecialLines = [];

    public static bool TryTakeSnapshot(out ushort sender, out PlayerSnapshotPacket snapshot) => TryTakeNewest(snapshots, out sender, out snapshot);
    public static bool TryTakePlayerState(out ushort sender, out PlayerStatePacket state) => TryTakeNewest(playerStates, out sender, out state);

    public static bool TryTakePlayerSpecialLines(out ushort sender, out PlayerSpecialLinesPacket lines) =>
        TryTakeNewest(playerSpecialLines, out sender, out lines);

    static bool TryTakeNewest<T>(Dictionary<ushort, T> waiting, out ushort sender, out T packet)
    {
        lock (statusLock)
        {
            sender = waiting.Keys.FirstOrDefault();
            return waiting.Remove(sender, out packet!);
        }
    }

    static bool ReceivePlayerSnapshot(ushort sender, ArraySegment<byte> payload)
    {
        PlayerSnapshotPacket packet = Read(payload, PlayerSnapshotPacket.Read);
        lock (statusLock)
        {
            if (snapshotLosses.Accept(sender, packet.Sequence)) snapshots[sender] = packet;
        }
        return true;
    }

    static bool KeepNewest<T>(Dictionary<ushort, T> waiting, ushort sender, Reading<T> read, ArraySegment<byte> payload)
    {
        T packet = Read(payload, read);
        lock (statusLock) waiting[sender] = packet;
        return true;
    }

    /// <summary>The caller holds the lock.</summary>
    static void ForgetSnapshotsLocked(ushort peer)
    {
        snapshots.Remove(peer);
        playerStates.Remove(peer);
        playerSpecialLines.Remove(peer);
        worldInputs.Remove(peer);
        worldInputSequences.Remove(peer);
    }

    static void ClearSnapshotsLocked()
    {
        snapshots.Clear();
        playerStates.Clear();
        playerSpecialLines.Clear();
    }
}
