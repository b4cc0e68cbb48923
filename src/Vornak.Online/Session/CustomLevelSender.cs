namespace Vornak.Online;

/// <summary>
/// Sends levels to players in pieces, each player at his own pace: a slow one holds nobody up. Each gets one level at a time, the
/// one asked for last.
/// </summary>
sealed class CustomLevelSender
{
    public const int MaxLevelBytes = 8 << 20;

    /// <summary>So that a piece fills one datagram with the reliable header and its own.</summary>
    public const int ChunkPayload = UdpDatagram.FragmentPayload - OutboundPacket.ReliableHeaderSize - PacketHeader.Size - CustomLevelPacket.HeaderSize;

    sealed class Transfer(byte[] data, int id, ushort target)
    {
        public readonly byte[] Data = data;
        public readonly int Id = id, ChunkCount = Math.Max(1, (data.Length + ChunkPayload - 1) / ChunkPayload);
        public readonly ushort Target = target;
        public int NextChunk;
    }

    readonly Lock sync = new();

    /// <summary>Whose turn is next stands first.</summary>
    readonly List<Transfer> transfers = [];

    public void Enqueue(byte[] data, int transferId, ReadOnlySpan<ushort> targets)
    {
        if (data.Length > MaxLevelBytes) throw new InvalidDataException("Custom level is too large.");
        lock (sync)
        {
            foreach (ushort target in targets)
            {
                RemovePeer(target);
                transfers.Add(new(data, transferId, target));
            }
        }
    }

    /// <summary>Sends the next piece to the next player who can take one; false when there is none.</summary>
    public bool TrySendNext(Func<ushort, bool> canSend, Func<CustomLevelPacket, ushort, bool> trySend)
    {
        lock (sync)
        {
            for (int i = 0; i < transfers.Count; i++)
            {
                Transfer transfer = transfers[i];
                if (!canSend(transfer.Target)) continue;
                int start = transfer.NextChunk * ChunkPayload;
                CustomLevelPacket chunk = new(transfer.Id, (ushort)transfer.NextChunk, (ushort)transfer.ChunkCount, transfer.Data.Length,
                    new(transfer.Data, start, Math.Min(ChunkPayload, transfer.Data.Length - start)));
                if (!trySend(chunk, transfer.Target)) continue;
                transfers.RemoveAt(i);
                if (++transfer.NextChunk < transfer.ChunkCount) transfers.Add(transfer);
                return true;
            }
            return false;
        }
    }

    public void RemovePeer(ushort peerId)
    {
        lock (sync) transfers.RemoveAll(transfer => transfer.Target == peerId);
    }
}
