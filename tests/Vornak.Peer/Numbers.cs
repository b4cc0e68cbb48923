using System.Buffers.Binary;
using Vornak.Engine.Scenes;
using VornakMultiplayer;

namespace Vornak.Peer;

/// <summary>Sends numbered messages as an add-on does, and counts those that come.</summary>
sealed class Numbers
{
    readonly AddonChannel channel;
    readonly Dictionary<ushort, Dictionary<int, int>> received = [];

    ushort target;
    int next, last;
    double perSecond, owed;

    public Numbers() => channel = MultiplayerApi.RegisterChannel("vornak.tests.numbers", 1, Receive);

    public void Begin(int peer, int count, int aSecond)
    {
        (target, next, last, perSecond, owed) = ((ushort)peer, 0, count, aSecond, 0);
    }

    /// <summary>Once a frame.</summary>
    public void Send()
    {
        if (next == last) return;
        owed += Time.UnscaledDelta * perSecond;
        byte[] message = new byte[4];
        for (; owed >= 1 && next < last; owed--, next++)
        {
            BinaryPrimitives.WriteInt32LittleEndian(message, next);
            // Not before the other one has told his channels.
            if (!channel.TrySend(target, [.. message])) return;
        }
    }

    void Receive(ushort sender, byte[] message)
    {
        if (!received.TryGetValue(sender, out Dictionary<int, int>? numbers)) received[sender] = numbers = [];
        int number = BinaryPrimitives.ReadInt32LittleEndian(message);
        numbers[number] = numbers.GetValueOrDefault(number) + 1;
    }

    public Dictionary<ushort, NumbersReceived> Report() =>
        received.ToDictionary(static r => r.Key, static r => new NumbersReceived(r.Value.Count, r.Value.Values.Count(static times => times > 1)));
}

sealed record NumbersReceived(int Different, int MoreThanOnce);
