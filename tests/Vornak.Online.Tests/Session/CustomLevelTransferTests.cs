/*
 * Checks how CustomLevelSender cuts a level into chunks for several players and how
 * CustomLevelReceiver joins them again, with lists in place of a network. TrySendNext first asks
 * one callback whether a target can take a chunk now, then hands the chunk to the other, and
 * returns false when nothing can go out.
 */
using System.Text;
using Vornak.Online;

namespace Vornak.Tests.Session;

public class CustomLevelTransferTests
{
    /// <summary>
    /// 88,890 ASCII characters, which makes 92 chunks of up to 974 bytes for each player.
    /// </summary>
    static readonly string Level = string.Concat(Enumerable.Range(0, 20_000));

    [Fact]
    public void A_slow_player_holds_nobody_up()
    {
        CustomLevelSender sender = new();
        Dictionary<ushort, CustomLevelReceiver> players = new() { [2] = new(), [3] = new(), [4] = new() };
        Dictionary<ushort, string?> levels = [];
        List<(ushort Target, CustomLevelPacket Chunk)> way = [];
        sender.Enqueue(Encoding.UTF8.GetBytes(Level), 1, [2, 3]);
        int turn = 0;
        // Player 3 is ready on every tenth turn, and not at all while slowToo is false. Up to turn
        // 3000 that leaves him far more turns than his 92 chunks need.
        bool Send(bool slowToo) => sender.TrySendNext(target => target != 3 || slowToo && turn % 10 == 0, (chunk, target) =>
        {
            way.Add((target, chunk));
            return true;
        });

        while (Send(false)) turn++;
        Assert.All(way, static sent => Assert.Equal(2, sent.Target));
        // One who comes later gets it too, while the slow one still receives.
        sender.Enqueue(Encoding.UTF8.GetBytes(Level), 2, [4]);
        for (; turn < 3000; turn++) Send(true);

        new Random(4).Shuffle(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(way));
        // The chunks come shuffled and twice over. Accept gives the text once, when it is
        // complete, and null otherwise, so the earlier result must be kept.
        foreach ((ushort target, CustomLevelPacket chunk) in way.Concat(way)) levels[target] = players[target].Accept(chunk) ?? levels.GetValueOrDefault(target);
        Assert.Equal([Level, Level, Level], levels.Values);
    }

    [Fact]
    public void Only_the_newest_level_arrives()
    {
        CustomLevelSender sender = new();
        CustomLevelReceiver player = new();
        List<CustomLevelPacket> old = [], fresh = [];
        void Take(List<CustomLevelPacket> to, int most)
        {
            while (most-- > 0 && sender.TrySendNext(static _ => true, (chunk, _) => { to.Add(chunk); return true; })) { }
        }
        sender.Enqueue(Encoding.UTF8.GetBytes(Level), 5, [2]);
        Take(old, 20);
        // Replaces what is still unsent of revision 5: twenty chunks are asked for below, and one
        // comes.
        sender.Enqueue("new level"u8.ToArray(), 6, [2]);
        Take(fresh, 20);
        Assert.Single(fresh);
        Assert.All(old[..10], chunk => Assert.Null(player.Accept(chunk)));
        Assert.Equal("new level", player.Accept(fresh[0]));
        // Chunks of an older revision must not restart a transfer once a newer level is there.
        Assert.All(old[10..], chunk => Assert.Null(player.Accept(chunk)));
        Assert.Null(player.Accept(fresh[0]));

        sender.Enqueue("another"u8.ToArray(), 7, [2]);
        sender.RemovePeer(2);
        // Leaving empties the player's queue, so fresh keeps its single chunk.
        Take(fresh, 1);
        Assert.Single(fresh);
        Assert.Throws<InvalidDataException>(() => sender.Enqueue(new byte[CustomLevelSender.MaxLevelBytes + 1], 8, [2]));
    }

    [Theory]
    [InlineData(974, 1)]
    [InlineData(975, 2)]
    public void A_piece_fills_a_datagram(int length, int pieces)
    {
        CustomLevelSender sender = new();
        sender.Enqueue(new byte[length], 1, [2]);
        int sent = 0;
        while (sender.TrySendNext(static _ => true, static (_, _) => true)) sent++;
        Assert.Equal(pieces, sent);
    }
}
