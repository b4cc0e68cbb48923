/*
 * Receiving handlers decode a packet and put it into a store with one place per sender; the frame
 * empties the stores through the TryTake methods. Both sides touch the stores only under
 * statusLock. Decoding comes before the lock, so a long packet doesn't hold up the other side, and
 * one that can't be read leaves the store as it was.
 */
namespace Vornak.Online;

/// <summary>Only the newest picture of each player waits for the frame that takes it.</summary>
public static partial class MultiplayerSession
{
    static readonly NewestOfEach<PlayerSnapshotPacket> snapshots = new();
    static readonly NewestOfEach<PlayerStatePacket> playerStates = new();
    static readonly NewestOfEach<PlayerSpecialLinesPacket> playerSpecialLines = new();

    public static bool TryTakeSnapshot(out ushort sender, out PlayerSnapshotPacket snapshot) => TryTakeNewest(snapshots, out sender, out snapshot);
    public static bool TryTakePlayerState(out ushort sender, out PlayerStatePacket state) => TryTakeNewest(playerStates, out sender, out state);

    public static bool TryTakePlayerSpecialLines(out ushort sender, out PlayerSpecialLinesPacket lines) =>
        TryTakeNewest(playerSpecialLines, out sender, out lines);

    static bool TryTakeNewest<T>(NewestOfEach<T> waiting, out ushort sender, out T packet)
    {
        lock (statusLock) return waiting.TryTake(out sender, out packet);
    }

    static bool ReceivePlayerSnapshot(ushort sender, ArraySegment<byte> payload)
    {
        PlayerSnapshotPacket packet = Read(payload, PlayerSnapshotPacket.Read);
        lock (statusLock)
        {
            // A packet whose sequence number is refused is dropped, yet the method returns true.
            // Check and write share one lock, so no other packet comes between them.
            if (snapshotLosses.Accept(sender, packet.Sequence)) snapshots[sender] = packet;
        }
        return true;
    }

    static bool KeepNewest<T>(NewestOfEach<T> waiting, ushort sender, Reading<T> read, ArraySegment<byte> payload)
    {
        T packet = Read(payload, read);
        // No sequence number is compared here: what arrives last wins.
        lock (statusLock) waiting[sender] = packet;
        return true;
    }
}
