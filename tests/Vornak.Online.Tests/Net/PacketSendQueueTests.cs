/*
 * Checks in which order PacketSendQueue hands out packets and which waiting ones it replaces,
 * merges or drops. Each packet carries a single byte as its mark, and Drain empties the queue into
 * a string of marks, so a whole order is compared at once.
 */
using Vornak.Net;

namespace Vornak.Tests.Net;

public class PacketSendQueueTests
{
    static readonly DeliverySettings State = new(false, true, false, false);

    static OutboundPacket Packet(int mark, PacketType type = PacketType.Chat, bool state = false, bool priority = false, ushort target = 2, int generation = 0, int slot = 0) =>
        new(type, state ? State : default, target, [(byte)mark], priority, 0, generation, slot);

    static string Drain(PacketSendQueue queue)
    {
        string marks = "";
        while (queue.TryDequeue(out OutboundPacket packet)) marks += packet.Data[0] + " ";
        return marks.TrimEnd();
    }

    [Fact]
    public void Priority_goes_first_and_new_state_takes_the_old_place()
    {
        // The function merges world snapshots that wait together, here by adding their marks.
        PacketSendQueue queue = new(static (waiting, newer) => [(byte)(waiting[0] + newer[0])]);
        queue.TryEnqueue(Packet(1, PacketType.PlayerSnapshot, true));
        queue.TryEnqueue(Packet(2, PacketType.PlayerSnapshot, true, target: 3));
        queue.TryEnqueue(Packet(3));
        queue.TryEnqueue(Packet(4, priority: true));
        queue.TryEnqueue(Packet(5, PacketType.PlayerSnapshot, true));
        queue.TryEnqueue(Packet(6, PacketType.PlayerSnapshot, true, priority: true, target: 3));
        queue.TryEnqueue(Packet(10, PacketType.WorldSnapshot, true));
        queue.TryEnqueue(Packet(20, PacketType.WorldSnapshot, true));
        // 5 takes the place of 1, which has the same type and target. 6 replaces 2 but joins the
        // priority packets behind 4. 10 and 20 merge to 30, while 1 and 5 do not become 6.
        Assert.Equal("4 6 5 3 30", Drain(queue));
        queue.TryEnqueue(Packet(7, PacketType.PlayerSnapshot, true));
        Assert.Equal("7", Drain(queue));
    }

    [Fact]
    public void A_newer_transfer_drops_the_one_that_waits()
    {
        PacketSendQueue queue = new();
        // Generation 8 drops both packets of 7; then 5 replaces 3 in slot 0, ahead of 4.
        foreach ((int mark, int generation, int slot) in ((int, int, int)[])[(1, 7, 0), (2, 7, 1), (3, 8, 0), (4, 8, 1), (5, 8, 0)])
            queue.TryEnqueue(Packet(mark, PacketType.NpcSnapshot, true, generation: generation, slot: slot));
        Assert.Equal("5 4", Drain(queue));
    }

    [Fact]
    public void A_full_queue_still_takes_new_state()
    {
        PacketSendQueue queue = new();
        queue.TryEnqueue(Packet(1, PacketType.PlayerSnapshot, true));
        while (queue.Available > 0) Assert.True(queue.TryEnqueue(Packet(2, target: 3)));
        Assert.False(queue.TryEnqueue(Packet(3, priority: true)));
        // Replacing needs no free place, so this succeeds where even a priority packet was
        // refused.
        Assert.True(queue.TryEnqueue(Packet(4, PacketType.PlayerSnapshot, true)));
        queue.RemovePeer(3);
        Assert.True(queue.TryDequeue(out OutboundPacket state));
        Assert.Equal(4, state.Data[0]);
        Assert.Equal(PacketSendQueue.Capacity, queue.Available);
    }
}
