using System.Buffers.Binary;
using Vornak.Engine.Scenes;
using VornakMultiplayer;

namespace Vornak.Peer;

/// <summary>
/// Sends numbered messages as an add-on does, and counts those that come. A game that loads a level takes none for seconds, and
/// only so many wait for it: the sender goes on when the receiver has told how many he has.
/// </summary>
sealed class Numbers
{
    const int MostUnderWay = 100, NumbersToReceipt = 25;

    readonly AddonChannel numbers, receipts;
    readonly Dictionary<ushort, Dictionary<int, int>> received = [];

    ushort target;
    int next, last, arrived;
    double perSecond, owed;

    public Numbers()
    {
        numbers = MultiplayerApi.RegisterChannel("vornak.tests.numbers", 1, Receive);
        receipts = MultiplayerApi.RegisterChannel("vornak.tests.receipts", 1, (_, count) => arrived = Math.Max(arrived, BinaryPrimitives.ReadInt32LittleEndian(count)));
    }

    public void Begin(int peer, int count, int aSecond) => (target, next, last, arrived, perSecond, owed) = ((ushort)peer, 0, count, 0, aSecond, 0);

    /// <summary>Once a frame.</summary>
    public void Send()
    {
        if (next == last) return;
        // Not before the other one has told his channels.
        for (owed += Time.UnscaledDelta * perSecond; owed >= 1 && next < last && next - arrived < MostUnderWay; owed--, next++)
            if (!numbers.TrySend(target, Bytes(next))) return;
    }

    void Receive(ushort sender, byte[] message)
    {
        if (!received.TryGetValue(sender, out Dictionary<int, int>? known)) received[sender] = known = [];
        int number = BinaryPrimitives.ReadInt32LittleEndian(message);
        known[number] = known.GetValueOrDefault(number) + 1;
        if (known.Count % NumbersToReceipt == 0) receipts.TrySend(sender, Bytes(known.Count));
    }

    static byte[] Bytes(int number)
    {
        byte[] bytes = new byte[4];
        BinaryPrimitives.WriteInt32LittleEndian(bytes, number);
        return bytes;
    }

    public Dictionary<ushort, NumbersReceived> Report() =>
        received.ToDictionary(static r => r.Key, static r => new NumbersReceived(r.Value.Count, r.Value.Values.Count(static times => times > 1)));
}

sealed record NumbersReceived(int Different, int MoreThanOnce);
