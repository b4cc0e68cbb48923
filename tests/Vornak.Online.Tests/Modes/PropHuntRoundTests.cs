/*
 * Tests the rules of a prop hunt round without a game or a network. Time is a number handed to
 * each call, so nothing has to wait, and each test starts from the same round with one hunter and
 * two props. Advance moves the round through its phases, and each player's act is judged by his
 * side, the phase and the time since he last did it. The last test writes and reads the packet
 * that tells the round's state.
 */
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Modes;

public sealed class PropHuntRoundTests
{
    const ushort Hunter = 1, Prop = 2, Other = 3;

    static readonly string[] things = ["Crate", "Pallet", "Barrel"];

    readonly PropHuntRound round = new();

    /// <summary>It hides until 130 and hunts until 430.</summary>
    public PropHuntRoundTests() => round.Start([Hunter, Prop, Other], [Hunter], now: 100, seconds: 300);

    void Leave(params ushort[] players)
    {
        foreach (ushort player in players) round.Forget(player);
    }

    /// <summary>
    /// Hiding lasts 30 seconds from 100, and the hunt 300 more. A finished round stays for five
    /// seconds counted from when it was noticed: 431 gives 436. If both props leave at 120 the
    /// hunter wins even while they hide, and if the only hunter leaves the props win.
    /// </summary>
    [Theory]
    [InlineData(129.9, "", PropHuntPhase.Hiding, 130)]
    [InlineData(140, "", PropHuntPhase.Hunting, 430)]
    [InlineData(431, "", PropHuntPhase.PropsWin, 436)]
    [InlineData(120, "23", PropHuntPhase.HunterWins, 125)]
    [InlineData(200, "1", PropHuntPhase.PropsWin, 205)]
    public void A_round_ends_with_its_time_or_with_the_last_of_one_side(double now, string gone, PropHuntPhase phase, double deadline)
    {
        // Each digit is the number of one player who leaves, so 23 stands for both props.
        Leave([.. gone.Select(static id => (ushort)(id - '0'))]);
        round.Advance(now);
        Assert.Equal((phase, deadline), (round.Phase, round.Deadline));
        // A restart is due from the deadline on, not just before it, and only once a side has won.
        Assert.Equal((false, phase is PropHuntPhase.PropsWin or PropHuntPhase.HunterWins), (round.IsRestartDue(deadline - 0.1), round.IsRestartDue(deadline)));
    }

    [Fact]
    public void A_round_needs_both_sides()
    {
        // Refused in turn: no prop, no hunter, a hunter who is not among the players, and the same
        // hunter twice.
        Assert.Throws<ArgumentException>(() => round.Start([Hunter], [Hunter], 0, 1));
        Assert.Throws<ArgumentException>(() => round.Start([Hunter, Prop], [], 0, 1));
        Assert.Throws<ArgumentException>(() => round.Start([Hunter, Prop], [Other], 0, 1));
        Assert.Throws<ArgumentException>(() => round.Start([Hunter, Prop, Other], [Hunter, Hunter], 0, 1));
    }

    [Fact]
    public void Who_hides_changes_into_something_else_now_and_then()
    {
        Assert.True(round.Change(Prop, things, 100, 30));
        // Nineteen changes among three things, since a choice that could repeat itself might pass
        // once by luck. In the first turn the try at 129 fails with 1 second left and the one at
        // 130 succeeds.
        for (int i = 1; i < 20; i++)
        {
            string before = round.Props[Prop];
            Assert.False(round.Change(Prop, things, 99 + i * 30, 30));
            Assert.Equal(1, round.ChangeCooldown(Prop, 99 + i * 30));
            Assert.True(round.Change(Prop, things, 100 + i * 30, 30));
            Assert.NotEqual(before, round.Props[Prop]);
        }
        // With nothing to choose from there is no change, and hunters have none at all.
        Assert.False(round.Change(Other, [], 100, 30));
        Assert.False(round.Change(Hunter, things, 100, 30));
        // The next player with this number is not in the round.
        Leave(Prop);
        // The time is long past his wait, so only his having left can be the reason.
        Assert.False(round.Change(Prop, things, 9999, 30));
    }

    [Fact]
    public void Everybody_may_do_only_what_his_part_allows_and_when_it_does()
    {
        // The third value has to be below 2.5: 2.4 passes and 2.5 does not, nor does NaN. After
        // the stun at 101 the prop must wait 30 seconds, so 130.9 is too early. Only a prop may
        // stun, and only a hunter can be stunned.
        Assert.True(round.Stun(Prop, Hunter, 2.4f, 101, 30));
        Assert.False(round.Stun(Prop, Hunter, 1, 130.9, 30));
        Assert.False(round.Stun(Other, Hunter, 2.5f, 101, 30));
        Assert.False(round.Stun(Other, Hunter, float.NaN, 101, 30));
        Assert.False(round.Stun(Other, Prop, 1, 101, 30));
        Assert.False(round.Stun(Hunter, Hunter, 0, 101, 30));
        // The hunter's own acts are all refused while the props still hide.
        Assert.False(round.Push(Hunter, Prop, 1, 0.5f, 101) || round.KickMiss(Hunter, 101) || round.Locate(Hunter, 101, 30) || round.Shoot(Hunter, 101, 1));

        // The hunt opens as soon as the deadline itself is reached.
        round.Advance(130);
        Assert.False(round.Push(Hunter, Prop, 0.5f, 0.5f, 131) || round.Push(Hunter, Prop, 1, 1.1f, 131) || round.Push(Prop, Other, 1, 0.5f, 131));
        // Allowed although other pushes were refused at the same moment: a refusal starts no wait.
        // The next push fails 0.05 seconds later even against another prop, so the wait belongs to
        // the hunter and not to his target.
        Assert.True(round.Push(Hunter, Prop, -1, 1, 131));
        Assert.False(round.Push(Hunter, Other, -1, 1, 131.05));
        // A kick 0.3 seconds after the last is too early and one after 0.4 is not, though the
        // early try lies between them.
        Assert.True(round.KickMiss(Hunter, 131) && !round.KickMiss(Hunter, 131.3) && round.KickMiss(Hunter, 131.4) && !round.KickMiss(Prop, 131));
        // With a wait of 30 seconds, 160 is one second short and 161 just enough.
        Assert.True(round.Locate(Hunter, 131, 30) && !round.Locate(Hunter, 160, 30) && round.Locate(Hunter, 161, 30) && !round.Locate(Prop, 131, 30));
    }

    [Fact]
    public void Packets_keep_what_they_say_and_stay_within_bounds()
    {
        PropHuntPacket state = new(7, 9, PropHuntAction.State, 2, PropHuntPhase.Hunting, 12.5f, [(3, new('a', 200)), (4, "")], [1, 2, 3], [2, 5]);
        PropHuntPacket read = Read(Written(state));
        // Records compare arrays by reference, so they are emptied on both sides here and compared
        // by content below.
        Assert.Equal(state with { Props = [], Alive = [], Hunters = [] }, read with { Props = [], Alive = [], Hunters = [] });
        Assert.Equal(state.Props, read.Props);
        Assert.Equal([.. state.Alive, .. state.Hunters], read.Alive.Concat(read.Hunters));

        byte[] request = Written(state with { Props = [], Alive = [], Hunters = [] });
        Assert.Equal((19, 0), (request.Length, Read(request).Hunters.Length));
        // A packet that ends after its least length has no lists, and the hunters are then taken
        // from the single number 2. In the longer packet of 19 bytes the empty list counts and
        // there are none.
        Assert.Equal([2], Read(request[..PropHuntPacket.Least]).Hunters);
        // One more than allowed in each case: 64 props, 64 living players and 63 hunters are the
        // most.
        Assert.Equal("Too many props.", Refusal(state with { Props = new (ushort, string)[65] }));
        Assert.Equal("Too many players.", Refusal(state with { Alive = new ushort[65] }));
        Assert.Equal("Too many hunters.", Refusal(state with { Hunters = new ushort[64] }));

        static byte[] Written(PropHuntPacket packet)
        {
            PacketWriter writer = new(16);
            packet.Write(ref writer);
            return writer.ToArray();
        }
        static PropHuntPacket Read(byte[] bytes)
        {
            PacketReader reader = new(bytes);
            return PropHuntPacket.Read(ref reader);
        }
        static string Refusal(PropHuntPacket packet) => Assert.Throws<InvalidDataException>(() => Read(Written(packet))).Message;
    }
}
