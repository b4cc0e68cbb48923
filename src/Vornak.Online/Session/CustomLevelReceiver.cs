/*
 * Collects the pieces of one level in any order and returns its text from the call that brings the
 * last missing one; every other call returns null. A newer transfer id throws away what was
 * gathered.
 */
using System.Text;

namespace Vornak.Online;

/// <summary>Puts the host's level together. The newest transfer counts; pieces of older ones may still be on their way.</summary>
sealed class CustomLevelReceiver
{
    int transferId, filled;
    byte[]?[] chunks = [];
    int totalLength, received;
    bool complete;

    /// <summary>The level's code once its last piece has come.</summary>
    public string? Accept(in CustomLevelPacket packet)
    {
        if (packet.TotalLength is < 2 or > CustomLevelSender.MaxLevelBytes || packet.ChunkIndex >= packet.ChunkCount) return null;
        if (packet.TransferId != transferId)
        {
            // The difference, not the ids themselves, is compared, so the order survives overflow:
            // int.MinValue after int.MaxValue differs by 1 and counts as newer.
            if (transferId != 0 && packet.TransferId - transferId < 0) return null;
            transferId = packet.TransferId;
            complete = false;
            chunks = [];
        }
        if (complete) return null;
        if (chunks.Length != packet.ChunkCount || totalLength != packet.TotalLength)
        {
            chunks = new byte[packet.ChunkCount][];
            totalLength = packet.TotalLength;
            received = filled = 0;
        }
        // A repeated piece must not be counted twice in filled and received.
        if (chunks[packet.ChunkIndex] != null || received + packet.Data.Count > totalLength) return null;
        chunks[packet.ChunkIndex] = packet.Data.ToArray();
        received += packet.Data.Count;
        if (++filled < chunks.Length) return null;

        using MemoryStream level = new(totalLength);
        foreach (byte[]? chunk in chunks) level.Write(chunk);
        chunks = [];
        // With too few bytes the transfer stays incomplete, and the emptied array lets the same id
        // start over.
        if (received != totalLength) return null;
        complete = true;
        return Encoding.UTF8.GetString(level.GetBuffer(), 0, totalLength);
    }
}
