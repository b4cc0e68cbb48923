namespace Vornak.Online;

/// <summary>Snapshots get lost and overtake each other: what a late one says is no longer true.</summary>
public static partial class MultiplayerSession
{
    static readonly NewestOfEach<int> worldInputSequences = new();

    static bool ReceivePlayerSnapshot(ushort sender, ArraySegment<byte> payload)
    {
        PlayerSnapshotPacket packet = Read(payload, PlayerSnapshotPacket.Read);
        lock (statusLock)
        {
            if (snapshotLosses.Accept(sender, packet.Sequence)) Waiting<PlayerSnapshotPacket>.States[sender] = packet;
        }
        return true;
    }

    /// <summary>Each tells only what has changed, so two that wait become one. A late one of the scene before must not take that place.</summary>
    static bool ReceiveWorldSnapshot(ushort sender, ArraySegment<byte> payload)
    {
        WorldSnapshotPacket snapshot = Read(payload, WorldSnapshotPacket.Read);
        if (!IsSnapshotEpochCurrent(snapshot.SceneEpoch)) return false;
        NewestOfEach<WorldSnapshotPacket> newest = Waiting<WorldSnapshotPacket>.States;
        lock (statusLock) newest[sender] = newest.TryGet(sender, out WorldSnapshotPacket waiting) ? WorldSnapshotPacket.Merge(waiting, snapshot) : snapshot;
        return true;
    }

    static bool ReceiveWorldInput(ushort sender, ArraySegment<byte> payload)
    {
        WorldInputPacket input = Read(payload, WorldInputPacket.Read);
        lock (statusLock)
        {
            if (worldInputSequences.TryGet(sender, out int last) && !WorldSnapshotPacket.IsNewer(input.Sequence, last)) return true;
            (Waiting<WorldInputPacket>.States[sender], worldInputSequences[sender]) = (input, input.Sequence);
        }
        return true;
    }
}
