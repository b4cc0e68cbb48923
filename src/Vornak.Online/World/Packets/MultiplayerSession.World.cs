namespace Vornak.Online;

/// <summary>What the host tells of the world and what clients ask of him, between the receiving thread and the step that acts on it.</summary>
public static partial class MultiplayerSession
{
    static readonly NewestOfEach<WorldSnapshotPacket> worldSnapshots = new();
    static readonly NewestOfEach<WorldInputPacket> worldInputs = new();
    static readonly NewestOfEach<int> worldInputSequences = new();
    internal static readonly EventQueue<WorldDamagePacket> WorldDamage = new();
    internal static readonly EventQueue<WorldExplosionPacket> WorldExplosions = new();

    internal static bool TryTakeWorldSnapshot(out WorldSnapshotPacket snapshot) => TryTakeNewest(worldSnapshots, out _, out snapshot);

    internal static bool TryTakeWorldInput(out ushort sender, out WorldInputPacket input) => TryTakeNewest(worldInputs, out sender, out input);

    /// <summary>Each tells only what has changed, so two that wait become one. A late one of the scene before must not take that place.</summary>
    static bool ReceiveWorldSnapshot(ushort sender, ArraySegment<byte> payload)
    {
        WorldSnapshotPacket snapshot = Read(payload, WorldSnapshotPacket.Read);
        if (!IsSnapshotEpochCurrent(snapshot.SceneEpoch)) return false;
        lock (statusLock) worldSnapshots[sender] = worldSnapshots.TryGet(sender, out WorldSnapshotPacket waiting) ? WorldSnapshotPacket.Merge(waiting, snapshot) : snapshot;
        return true;
    }

    static bool ReceiveWorldInput(ushort sender, ArraySegment<byte> payload)
    {
        WorldInputPacket input = Read(payload, WorldInputPacket.Read);
        lock (statusLock)
        {
            if (worldInputSequences.TryGet(sender, out int last) && !WorldSnapshotPacket.IsNewer(input.Sequence, last)) return true;
            (worldInputs[sender], worldInputSequences[sender]) = (input, input.Sequence);
        }
        return true;
    }

    static bool ReceiveWorldDamage(ushort sender, ArraySegment<byte> payload) => Enqueue(WorldDamage, sender, WorldDamagePacket.Read, payload);
    static bool ReceiveWorldExplosion(ushort sender, ArraySegment<byte> payload) => Enqueue(WorldExplosions, sender, WorldExplosionPacket.Read, payload);
}
