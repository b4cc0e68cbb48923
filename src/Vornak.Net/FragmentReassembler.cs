using System.Buffers.Binary;

namespace Vornak.Net;

/// <summary>
/// Puts packets together from their fragments. What it keeps is bounded in number, bytes and time, whatever is sent to it. When it is
/// full, whoever has begun most gives way to those who have begun less. Times are ticks of 100 ns.
/// </summary>
public sealed class FragmentReassembler(double lifetimeSeconds)
{
    public const int MaxTransfers = 128;
    public const int MaxBufferedBytes = 64 << 20;

    sealed class Transfer(int length, int count)
    {
        public readonly byte[] Data = new byte[length];
        public readonly bool[] Received = new bool[count];
        public long Updated;
        public int Count;
    }

    readonly long transferLifetime = (long)(lifetimeSeconds * TimeSpan.TicksPerSecond);
    readonly Lock sync = new();
    readonly Dictionary<(ushort Sender, int MessageId), Transfer> transfers = [];
    readonly Dictionary<ushort, long> weights = [];
    long bufferedBytes;

    /// <summary>
    /// True when this fragment completes a packet. One that needs no other is handed on as a view of its datagram.
    /// </summary>
    public bool TryAccept(ArraySegment<byte> datagram, int metadataOffset, ushort senderId, long now, out ArraySegment<byte> packet)
    {
        packet = default;
        if (senderId == 0 || datagram.Count < metadataOffset + UdpDatagram.FragmentHeaderSize) return false;
        ReadOnlySpan<byte> header = datagram.AsSpan(metadataOffset);
        int messageId = BinaryPrimitives.ReadInt32LittleEndian(header), total = BinaryPrimitives.ReadInt32LittleEndian(header[8..]);
        int index = BinaryPrimitives.ReadUInt16LittleEndian(header[4..]), count = BinaryPrimitives.ReadUInt16LittleEndian(header[6..]);
        if (total is < 0 or > UdpDatagram.MaxPacketLength || index >= count || count != UdpDatagram.FragmentCount(total)) return false;
        ArraySegment<byte> bytes = datagram[(metadataOffset + UdpDatagram.FragmentHeaderSize)..];
        int offset = index * UdpDatagram.FragmentPayload;
        if (bytes.Count != Math.Min(UdpDatagram.FragmentPayload, total - offset)) return false;

        lock (sync)
        {
            foreach (((ushort, int) old, Transfer stale) in transfers)
                if (now - stale.Updated >= transferLifetime) Remove(old, stale);
            if (count == 1)
            {
                packet = bytes;
                return true;
            }
            (ushort, int) key = (senderId, messageId);
            if (!transfers.TryGetValue(key, out Transfer? transfer))
            {
                if (!MakeRoom(senderId, total)) return false;
                transfers[key] = transfer = new(total, count) { Updated = now };
                bufferedBytes += total;
                weights[senderId] = weights.GetValueOrDefault(senderId) + Weight(total);
            }
            else if (transfer.Data.Length != total) return false;
            if (transfer.Received[index]) return false;
            transfer.Received[index] = true;
            transfer.Updated = now;
            bytes.CopyTo(transfer.Data, offset);
            if (++transfer.Count < count) return false;
            Remove(key, transfer);
            packet = transfer.Data;
            return true;
        }
    }

    /// <summary>A place counts like the bytes that it could hold on average.</summary>
    static long Weight(int length) => length + MaxBufferedBytes / MaxTransfers;

    bool MakeRoom(ushort senderId, int length)
    {
        while (transfers.Count >= MaxTransfers || bufferedBytes + length > MaxBufferedBytes)
        {
            (ushort greediest, long most) = weights.MaxBy(static w => w.Value);
            if (most <= weights.GetValueOrDefault(senderId) + Weight(length)) return false;
            ((ushort, int) oldest, Transfer transfer) = transfers.Where(t => t.Key.Sender == greediest).MinBy(static t => t.Value.Updated);
            Remove(oldest, transfer);
        }
        return true;
    }

    void Remove((ushort Sender, int) key, Transfer transfer)
    {
        transfers.Remove(key);
        bufferedBytes -= transfer.Data.Length;
        weights[key.Sender] -= Weight(transfer.Data.Length);
    }

    /// <summary>What this peer has begun is of no use to the next one with its id.</summary>
    public void RemovePeer(ushort peerId)
    {
        lock (sync)
        {
            foreach (((ushort Sender, int) key, Transfer transfer) in transfers)
                if (key.Sender == peerId) Remove(key, transfer);
        }
    }

    public void Reset()
    {
        lock (sync)
        {
            transfers.Clear();
            weights.Clear();
            bufferedBytes = 0;
        }
    }
}
