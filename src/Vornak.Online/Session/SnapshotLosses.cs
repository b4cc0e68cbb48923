namespace Vornak.Online;

/// <summary>Players number their snapshots: late ones are told from new ones, and lost ones are counted. Used under the status lock.</summary>
sealed class SnapshotLosses : LobbyMemory
{
    readonly Dictionary<ushort, int> sequences = [];
    long received, lost;

    public float Percent => received == 0 ? 0 : lost * 100f / (received + lost);

    /// <summary>False for a snapshot that comes after a newer one. Counting begins with the first that comes from a peer.</summary>
    public bool Accept(ushort peerId, int sequence)
    {
        if (sequences.TryGetValue(peerId, out int last))
        {
            if (sequence <= last) return false;
            lost += (long)sequence - last - 1;
        }
        sequences[peerId] = sequence;
        received++;
        return true;
    }

    public void CountAnew() => received = lost = 0;
    public override void Clear() => sequences.Clear();
    public override void Forget(ushort peerId) => sequences.Remove(peerId);
}
