namespace Vornak.Net;

/// <summary>Numbers the local player's snapshots and the transfers of snapshots of NPCs, from 1 in each session.</summary>
public static class PacketSequences
{
    static int playerSnapshot, npcTransfer;

    public static int NextPlayerSnapshot() => Interlocked.Increment(ref playerSnapshot);

    public static int NextNpcTransfer() => Interlocked.Increment(ref npcTransfer);

    public static void Reset()
    {
        Volatile.Write(ref playerSnapshot, 0);
        Volatile.Write(ref npcTransfer, 0);
    }
}
