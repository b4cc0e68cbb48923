/*
 * Runs MultiplayerSession as host or client against Others over loopback UDP and checks what the
 * game can take from it: chat, scenes, statuses and typed packets. Datagrams are handled on other
 * threads, so a test waits with Until, or sends a ping and expects the pong, before it looks at
 * the result. Long silences are played by giving UpdateConnection a later time. The session is
 * shared by the whole process, so Dispose must end it before the next test begins.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Vornak.Engine.Platform;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Session;

public sealed class SessionTests : IDisposable
{
    /// <summary>
    /// Both need 32 characters; a key of 31 is refused in the test of failing joins.
    /// </summary>
    static readonly string Lobby = new('l', 32), Key = new('k', 32);

    Others others = null!;

    public void Dispose()
    {
        MultiplayerSession.Shutdown();
        others?.Dispose();
    }

    void Host(ConnectionMode mode = ConnectionMode.Relay)
    {
        others = new(1);
        LobbySettings settings = new() { ConnectionMode = mode };
        MultiplayerSession.StartHost(Lobby, Key, others.Address, settings, settings.Parse(8), "Ann", 1);
        MultiplayerSession.NoteHostSceneHandle(7);
        MultiplayerSession.SetHostScene("arena");
    }

    void Join(ConnectionMode mode = ConnectionMode.Relay)
    {
        // For P2P the first request is left unanswered, so Connect succeeds there just if it asks
        // again.
        others = new(3, losesFirstRequest: mode == ConnectionMode.P2P);
        Assert.True(MultiplayerSession.Connect(others.Address, Lobby, Key, "Ben", 3, 1, 8, mode, out string error), error);
    }

    /// <summary>What other threads do takes a moment.</summary>
    static void Until(Func<bool> condition)
    {
        long began = Stopwatch.GetTimestamp();
        // The condition is tested once a round and may therefore take things from the session. The
        // update in between does the work that waits for the game's own thread.
        while (!condition())
        {
            Assert.True(Stopwatch.GetElapsedTime(began).TotalSeconds < 60, "Nothing came.");
            MultiplayerSession.UpdateConnection();
            Thread.Yield();
        }
    }

    /// <summary>
    /// The packets' Read methods take the reader by reference, which a Func cannot express.
    /// </summary>
    delegate T Reading<T>(ref PacketReader reader);

    T Read<T>(PacketType type, Reading<T> read)
    {
        PacketReader fields = others.Expect(type).Fields;
        return read(ref fields);
    }

    /// <summary>
    /// Empties the chat, so a second call shows just what is new. Tests that wait for a line must
    /// add the pieces together.
    /// </summary>
    static string Chat()
    {
        string all = "";
        while (MultiplayerSession.TryTakeChat(out ushort peer, out string sender, out string message)) all += $"{peer} {sender}: {message}|";
        return all;
    }

    [Fact]
    public void The_host_answers_every_newcomer()
    {
        Host();
        Assert.Equal((true, true, false, 1, "RELAY"), (MultiplayerSession.IsHosting, MultiplayerSession.IsInLobby, MultiplayerSession.IsConnected,
            MultiplayerSession.PlayerCount, MultiplayerSession.ActiveTransport));
        // The second greeting stands for one whose answer was lost: all answers are given again,
        // yet the chat below has a single line about his joining.
        for (int time = 1; time <= 2; time++)
        {
            others.Send(2, new HelloPacket(" Cid "));
            Assert.Equal("Ann", Read(PacketType.Accepted, AcceptedPacket.Read).PlayerName);
            // Name and epoch without a reload mark, since a newcomer is not in the scene yet.
            Assert.Equal("arena\n1", others.Expect(PacketType.Scene).Fields.ReadRemainingUtf8());
            others.Expect(PacketType.Settings);
            // The host's own name comes first, then the newcomer's, with the blanks around it
            // removed.
            foreach ((ushort id, string name) in ((ushort, string)[])[(1, "Ann"), (2, "Cid"), (2, "Cid")])
                Assert.Equal(new(id, name), Read(PacketType.PeerName, PeerNamePacket.Read));
        }
        Assert.Equal("Cid", MultiplayerSession.PlayerName(2));
        Until(static () => MultiplayerSession.PeerPing(2) < 0);
        Assert.Equal("0 SYSTEM: <color=#D4AF37>Cid joined the game.</color>|", Chat());
    }

    [Fact]
    public void A_newcomer_is_announced_whatever_of_him_comes_first()
    {
        Host();
        // A ping makes the player known before his greeting. The greeting must still count as his
        // arrival and be announced.
        others.Send(2, new PingPacket(1));
        others.Expect(PacketType.Pong);
        others.Send(2, new HelloPacket("Cid"));
        string said = "";
        Until(() => (said += Chat()) != "");
        Assert.Equal("0 SYSTEM: <color=#D4AF37>Cid joined the game.</color>|", said);
    }

    [Fact]
    public void Whoever_comes_again_after_his_game_has_died_does_not_stand_beside_himself()
    {
        PeerRegistry peers = new();
        // Two friends are called Player, and one of them is not heard for a while.
        (ushort Id, string Name, int Came, int Heard)[] all =
            [(2, "Bob", 0, 0), (3, "Cid", 0, 0), (4, "Dan", 0, 5), (5, "Dan", 6, 10), (6, "Bob", 8, 10), (7, "Player", 0, 1), (8, "Player", 0, 10)];
        foreach ((ushort id, string name, int came, int heard) in all)
        {
            // The first Touch sets when the peer came, the second when he was last heard.
            peers.Touch(id, came * TimeSpan.TicksPerSecond).Name = name;
            peers.Touch(id, heard * TimeSpan.TicksPerSecond);
        }
        // Bob 6 came eight seconds after Bob 2 fell silent, so 2 is the old one. Dan 5 came just
        // one second after Dan 4 was heard, and Player 8 was there before Player 7 fell silent;
        // neither pair is taken for one person.
        Assert.Equal([2], peers.Ids().Where(id => peers.TryGet(id, out PeerState? peer) && peers.HasComeAgain(peer)));
    }

    [Fact]
    public void A_flood_costs_only_who_sends_it()
    {
        EventQueue<int> queue = new();
        queue.Add(3, -1);
        for (int i = 0; i < 1000; i++) queue.Add(2, i);
        Assert.True(queue.TryTake(out ushort sender, out int first) && (sender, first) == (3, -1));
        // Of the thousand entries the newest 256 are kept, so the first is 1000 - 256 = 744. The
        // single entry of player 3 is untouched, since the bound holds for each sender.
        Assert.True(queue.TryTake(out sender, out first) && (sender, first) == (2, 744));

        // Nor does it hold up a frame, and nothing of it is lost.
        for (int i = 0; i < MultiplayerSession.MostWaiting - 1; i++) MultiplayerSession.Enqueue<int>(2, i);
        // Brings the number of entries to MostWaiting: all but this one belong to player 2.
        MultiplayerSession.Enqueue(3, -1);
        List<int> taken = [];
        MultiplayerSession.TakeAll<int>((_, number) => taken.Add(number));
        // One call takes at most MostAtOnce from player 2 and still reaches player 3 in the same
        // frame.
        Assert.Equal([.. Enumerable.Range(0, MultiplayerSession.MostAtOnce), -1], taken);
        for (int frame = 1; frame < MultiplayerSession.MostWaiting / MultiplayerSession.MostAtOnce; frame++) MultiplayerSession.TakeAll<int>((_, number) => taken.Add(number));
        // Player 2 sent 0 to MostWaiting - 2, so that is the last number taken once every call is
        // done.
        Assert.Equal((MultiplayerSession.MostWaiting, MultiplayerSession.MostWaiting - 2), (taken.Count, taken[^1]));
    }

    [Fact]
    public void Nothing_that_happens_while_the_game_stands_still_is_lost()
    {
        // A machine gun that goes through two enemies, in the hands of each guest, for four seconds.
        for (int hit = 0; hit < 100; hit++)
            for (ushort guest = 2; guest < 17; guest++) MultiplayerSession.Enqueue(guest, (long)hit);
        int taken = 0;
        for (int frame = 0; frame < 10; frame++) MultiplayerSession.TakeAll<long>((_, _) => taken++);
        // A hundred hits from each of the 15 guests 2 to 16. None may be dropped for having
        // waited, and ten frames must suffice to take them.
        Assert.Equal(1500, taken);

        // Whoever comes late hears of each broken lamp by itself.
        Join();
        for (int lamp = 0; lamp < 600; lamp++) others.Send(1, new WorldInteractionPacket(InteractionType.LampBreak));
        // The pong proves that the 600 lamps sent before have been handled, so one TakeAll must
        // find them: 1500 + 600 = 2100.
        others.Tell(1, new PingPacket(1));
        MultiplayerSession.TakeAll<WorldInteractionPacket>((_, _) => taken++);
        Assert.Equal(2100, taken);
    }

    [Fact]
    public void A_player_whose_packets_swell_leaves_time_for_the_others()
    {
        InflationAllowance allowance = new();
        // Each claim is for 256 KiB, spread over one second. 32 to 48 granted claims amount to 8
        // to 12 MiB, far less than the 8,000 claims ask for.
        int taken = Enumerable.Range(0, 8000).Count(n => allowance.TryTake(2, 256 << 10, n * TimeSpan.TicksPerSecond / 8000));
        Assert.InRange(taken, 32, 48);
        // The allowance is kept for each player: 3 can still take the whole amount after 2 has
        // used up his.
        Assert.True(allowance.TryTake(3, InflationAllowance.Most, 0));
    }

    [Fact]
    public void Nobody_speaks_for_the_game_but_its_host_and_whoever_has_died()
    {
        Host();
        others.Tell(2, new IdentityPacket("Cid", ""));
        // The sender claims to speak for the game each time. That is granted for the last line
        // alone, a death message about himself; a plain text and the death of Bob appear under his
        // own name.
        string[] lines = ["The lobby closes.", KillMessageService.Create(PlayerDeathCause.Fall, "Bob", "", ""), KillMessageService.Create(PlayerDeathCause.Fall, "Cid", "", "")];
        for (int i = 0; i < lines.Length; i++) others.Tell(2, new ChatPacket(i, true, lines[i]));
        Assert.Equal($"2 Cid: {lines[0]}|2 Cid: {lines[1]}|0 SYSTEM: {lines[2]}|", Chat());
    }

    [Fact]
    public void The_next_player_with_an_id_begins_anew()
    {
        Host();
        for (int time = 1; time <= 2; time++)
        {
            // Both players use sequence number 1, and the chat below repeats its number too. Had
            // anything been kept from the first, the second's packets would be thrown away as
            // repeats.
            others.Send(2, new ReliableNote(1, new HelloPacket("Cid" + time)));
            others.Expect(PacketType.Accepted);
            others.Send(2, new ChatPacket(1, false, "hi"));
            others.Send(2, new PingPacket(5));
            Assert.Equal(5, Read(PacketType.Pong, PongPacket.Read).Timestamp);
            Assert.Equal($"0 SYSTEM: <color=#D4AF37>Cid{time} joined the game.</color>|2 Cid{time}: hi|", Chat());
            // The first one was here for a hundred snapshots; the second begins to count.
            others.Send(2, default(PlayerSnapshotPacket) with { Sequence = time == 1 ? 100 : 1, Limbs = [], TailBases = [], Tails = [] });
            Until(static () => MultiplayerSession.TryTake<PlayerSnapshotPacket>(out _, out _));

            // The limit of silence lies between 29 and 31 seconds.
            MultiplayerSession.UpdateConnection(Clock.Now + 29 * TimeSpan.TicksPerSecond);
            Assert.True(MultiplayerSession.HasPeer(2));
            MultiplayerSession.UpdateConnection(Clock.Now + 31 * TimeSpan.TicksPerSecond);
            Assert.True(MultiplayerSession.TryTakeStatus(out string status));
            Assert.Equal($"Cid{time} timed out.", status);
            Assert.True(MultiplayerSession.TryTakePeerDisconnected(out ushort gone) && gone == 2);
            Assert.Equal(DisconnectPacket.PeerLeft(2), Read(PacketType.Disconnect, DisconnectPacket.Read));
            // What he sent before does not bring him back, and is not kept for the next one.
            others.Send(2, default(PlayerSnapshotPacket) with { Sequence = 101, Limbs = [], TailBases = [], Tails = [] });
            // The ping is still answered, which shows that the late snapshot was handled, yet
            // neither packet makes him a peer again.
            others.Send(2, new PingPacket(6));
            others.Expect(PacketType.Pong);
            Assert.False(MultiplayerSession.HasPeer(2) || MultiplayerSession.TryTake<PlayerSnapshotPacket>(out _, out _));
            // Takes away the remaining lines, such as the one about his leaving, so the next round
            // can compare the chat exactly.
            Chat();
        }
    }

    [Fact]
    public void A_kicked_player_is_not_heard_again()
    {
        Host();
        others.Send(2, new HelloPacket("Cid"));
        others.Send(4, new HelloPacket("Dan"));
        string said = "";
        Until(() => (said += Chat()).Contains("Dan joined"));
        MultiplayerSession.KickPeer(2, "Cid was kicked from the lobby.");
        // Goodbyes with another reason may be read first, so this goes on until the one that
        // closes the kicked player's own connection.
        Until(() => Read(PacketType.Disconnect, DisconnectPacket.Read).Reason == DisconnectReason.ClientClosed);
        others.Send(2, new HelloPacket("Cid"));
        others.Send(2, new ChatPacket(1, false, "what?"));
        // Sent last on purpose: once Dan's line is there, the two packets of the kicked player
        // have been handled, and their absence from the chat means something.
        others.Send(4, new ChatPacket(1, false, "good"));
        said = "";
        Until(() => (said += Chat()).Contains("good"));
        // One line tells of the departure, and there is none about a second arrival.
        Assert.Equal("0 SYSTEM: <color=#D4AF37>Cid left the game.</color>|4 Dan: good|", said);
        Assert.Equal([4], MultiplayerSession.PeerIds());
    }

    [Fact]
    public void A_client_follows_its_host()
    {
        Join();
        Assert.Equal("Ben", Read(PacketType.Hello, HelloPacket.Read).PlayerName);
        Assert.False(MultiplayerSession.IsConnected);
        others.Send(1, new AcceptedPacket("Ann"));
        others.Send(1, new PeerNamePacket(2, "Cid"));
        // The client himself, the host and Cid.
        Until(static () => MultiplayerSession.PlayerCount == 3);
        Assert.Equal(("Ann", "Cid"), (MultiplayerSession.PlayerName(1), MultiplayerSession.PlayerName(2)));

        // From another player, late, repeated, damaged: nothing of it is followed.
        string level = new('b', 64), heard = "";
        // Followed are epochs 3, 4, 5, 6 and 7, each once and from player 1. Epoch 2 is old, the
        // office at 4 comes from another player, and the reload at 5 repeats a known epoch. The
        // hash "abc" is not 64 letters long; that note must not use up epoch 7, or the good one
        // after it would be ignored.
        foreach ((ushort sender, string scene) in ((ushort, string)[])
        [
            (1, "arena\n3"), (2, "office\n4"), (1, "arena\n3"), (1, "arena\n2\nR"), (1, "arena\n4\nR"), (1, "arena\n4"), (1, "arena\n5"), (1, "arena\n5\nR"),
            (1, $"LevelLoader\n6\nH{level}"), (1, "office\n7\nHabc"), (1, "office\n7")
        ])
        {
            others.Send(sender, new Note(PacketType.Scene, scene));
            // Each note is followed by a ping, so that it has been handled before the scene is
            // asked for.
            others.Send(sender, new PingPacket(1));
            others.Expect(PacketType.Pong);
            if (MultiplayerSession.TryTakeScene(out string name, out bool reload, out bool advanced, out _, out string hash))
                heard += $"{name}{(reload ? " again" : "")}{(advanced ? " on" : "")}{(hash == level ? " custom" : "")}, ";
        }
        Assert.Equal("arena, arena again on, arena on, LevelLoader on custom, office on, ", heard);
        Assert.Equal(7, MultiplayerSession.CurrentSceneEpoch);
        MultiplayerSession.TryTakeStatus(out _);
        // A repeated acceptance must not announce the connection a second time.
        others.Tell(1, new AcceptedPacket("Ann"));
        Assert.False(MultiplayerSession.TryTakeStatus(out string waitsFor), waitsFor);

        // Puts back a scene that the game cannot open yet. The newer call to menu must replace it,
        // not queue behind it.
        MultiplayerSession.DeferScene("office", false, true, 0, "");
        others.Send(1, new Note(PacketType.Scene, "menu\n8"));
        Until(static () => MultiplayerSession.CurrentSceneEpoch == 8);
        Assert.True(MultiplayerSession.TryTakeScene(out string next, out _, out _, out _, out _));
        MultiplayerSession.DeferScene(next, false, true, 0, "");
        Assert.Equal("menu", next);

        others.Send(1, DisconnectPacket.PeerLeft(2));
        Until(static () => !MultiplayerSession.HasPeer(2));
        // The same goodbye that ends one guest's stay ends the whole session when the host sends
        // it.
        others.Send(1, DisconnectPacket.ClientClosed());
        Until(static () => !MultiplayerSession.IsActive);
        Assert.True(MultiplayerSession.TryTakeStatus(out string status) && MultiplayerSession.TryTakeHostDisconnected());
        Assert.Equal("Host closed the lobby.", status);
    }

    [Fact]
    public void Another_client_cannot_speak_for_the_host()
    {
        Join();
        others.Send(1, new AcceptedPacket("Ann"));
        List<ushort> heard = [];
        // Player 2 sends the same seven kinds before the host does. One entry of each kind must be
        // left, and it must be the host's.
        foreach (ushort sender in (ushort[])[2, 1])
        {
            others.Send(sender, new PlayerDamagePacket(1, false, false, 0, "", ""));
            others.Send(sender, new PlayerTeleportPacket(default, false));
            others.Send(sender, default(VehicleEjectPacket));
            others.Send(sender, new HalfControlPacket(1));
            others.Send(sender, default(MissionFinishedPacket));
            others.Send(sender, DoorStatePacket.StatesUpdate(0, false, []));
            others.Send(sender, new WorldInteractionPacket(InteractionType.LampBreak));
            others.Send(sender, new PingPacket(sender));
            others.Expect(PacketType.Pong);
        }
        Take<PlayerDamagePacket>();
        Take<PlayerTeleportPacket>();
        Take<VehicleEjectPacket>();
        Take<HalfControlPacket>();
        Take<MissionFinishedPacket>();
        Take<DoorStatePacket>();
        Take<WorldInteractionPacket>();
        Assert.Equal([1, 1, 1, 1, 1, 1, 1], heard);

        // What nobody has taken ends with the lobby.
        others.Send(1, new HalfControlPacket(1));
        others.Send(1, new PingPacket(1));
        others.Expect(PacketType.Pong);
        // The packet was received but not taken. The list stays at seven because a shutdown clears
        // what is waiting.
        MultiplayerSession.Shutdown();
        Take<HalfControlPacket>();
        Assert.Equal(7, heard.Count);

        void Take<T>() => MultiplayerSession.TakeAll<T>((sender, _) => heard.Add(sender));
    }

    [Fact]
    public void A_snapshot_counts_as_lost_when_a_newer_one_has_come()
    {
        SnapshotLosses losses = new();
        foreach (int sequence in (int[])[5, 6, 8, 9]) Assert.True(losses.Accept(2, sequence));
        // Number 7 comes after 8 and 9, so it is refused and stays counted as lost: one of the
        // five from 5 to 9, which is 20 percent.
        Assert.False(losses.Accept(2, 7));
        Assert.Equal(20, losses.Percent);
    }

    [Fact]
    public void Who_waits_for_a_silent_host_knows_how_long()
    {
        Join();
        others.Send(1, new AcceptedPacket("Ann"));
        Until(static () => MultiplayerSession.HasPeer(1));
        // A silence of three seconds is not worth a word yet, hence null.
        Assert.Null(MultiplayerSession.SecondsLeftForHost(Clock.Now + 3 * TimeSpan.TicksPerSecond));
        // Ten of the thirty seconds are gone, so about 20 are left. The range allows for the time
        // the test itself takes; -1 makes a null fail.
        Assert.InRange(MultiplayerSession.SecondsLeftForHost(Clock.Now + 10 * TimeSpan.TicksPerSecond) ?? -1, 18, 20);
    }

    [Fact]
    public void A_client_does_not_wait_for_ever()
    {
        Join();
        // The host has not accepted at all here, and the same limit between 29 and 31 seconds must
        // hold.
        MultiplayerSession.UpdateConnection(Clock.Now + 29 * TimeSpan.TicksPerSecond);
        Assert.True(MultiplayerSession.IsActive);
        MultiplayerSession.UpdateConnection(Clock.Now + 31 * TimeSpan.TicksPerSecond);
        Assert.False(MultiplayerSession.IsActive);
        Assert.True(MultiplayerSession.TryTakeStatus(out string status) && MultiplayerSession.TryTakeHostDisconnected());
        Assert.Equal("Host connection timed out.", status);
        // After the end a send reports failure and does not throw.
        Assert.False(MultiplayerSession.Send(new PingPacket(1), 1));
    }

    /// <summary>
    /// The rows are a wrong scheme, port 0, an empty address and credentials one letter short. Each
    /// must give its own reason and leave no session active.
    /// </summary>
    [Theory]
    [InlineData("http://127.0.0.1:9", 32, "UDP relay address must start with udp://.")]
    [InlineData("127.0.0.1:0", 32, "Invalid UDP relay port.")]
    [InlineData("", 32, "Invalid UDP relay address.")]
    [InlineData("127.0.0.1", 31, "Invalid relay credentials.")]
    public void A_join_that_fails_says_why(string address, int letters, string reason)
    {
        Assert.False(MultiplayerSession.Connect(address, new('l', letters), Key, "Ben", 3, 1, 8, ConnectionMode.Relay, out string error));
        Assert.Equal("UDP connection failed: " + reason, error);
        Assert.False(MultiplayerSession.IsActive);
    }

    [Fact]
    public void A_direct_path_is_taken_once_it_is_proven()
    {
        Join(ConnectionMode.Auto);
        using Socket host = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp) { ReceiveTimeout = 10_000 };
        host.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        byte[] buffer = new byte[UdpDatagram.MaxDatagramLength];
        // Shows the shared buffer, so the result holds until the next call. The socket's receive
        // timeout makes a missing datagram fail the test where it would otherwise hang.
        ReadOnlySpan<byte> Next() => buffer.AsSpan(0, host.Receive(buffer));
        // The last argument tells a probe, 0, from the answer to one, 1. The first is the id of
        // whoever sends it, here the client.
        byte[] probe = MultiplayerSession.DirectProbe(3, Others.Key, 0), answer = MultiplayerSession.DirectProbe(3, Others.Key, 1);

        // Through the relay the client learns where the host may be reached directly, and begins
        // to probe there.
        others.SendRaw(UdpDatagram.Candidate(1, (IPEndPoint)host.LocalEndPoint!));
        Assert.Equal(probe, Next());
        // Its last key byte is 9 where the session has 16. The next probe has the right key but
        // names player 2, who is not the host. Neither may open the path.
        host.SendTo(MultiplayerSession.DirectProbe(1, [.. Others.Key[..15], 9], 0), others.Session!);
        host.SendTo(MultiplayerSession.DirectProbe(2, Others.Key, 0), others.Session!);
        Assert.Equal("AUTO: CONNECTING", MultiplayerSession.ActiveTransport);
        host.SendTo(MultiplayerSession.DirectProbe(1, Others.Key, 0), others.Session!);
        // The client may repeat its own probes meanwhile; these are skipped until the answer
        // comes.
        while (!Next().SequenceEqual(answer)) { }
        Until(static () => MultiplayerSession.HasPendingReliablePacket(1, PacketType.Hello));
        ReadOnlySpan<byte> hello = Next();
        // The greeting takes the direct path and carries the client's own id, 3.
        Assert.Equal((UdpDatagram.UdpDirectData, 3), (UdpDatagram.Kind(hello), UdpDatagram.Peer(hello)));
        Assert.True(hello.EndsWith("Ben"u8));
        others.Send(1, new AcceptedPacket("Ann"));
        Until(static () => MultiplayerSession.ActiveTransport == "AUTO: P2P");

        // Nobody else can speak for the host while he is heard.
        using Socket intruder = new(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        // The intruder's probe is a valid one from another port, sent between two of the host's.
        // Once both of those are answered, his has been passed over, so an empty socket proves
        // that he got nothing.
        foreach (Socket sender in (Socket[])[host, intruder, host]) sender.SendTo(MultiplayerSession.DirectProbe(1, Others.Key, 0), others.Session!);
        for (int answers = 0; answers < 2;)
            if (Next().SequenceEqual(answer)) answers++;
        Assert.Equal(0, intruder.Available);
    }

    [Fact]
    public void Without_a_direct_path_auto_takes_the_relay()
    {
        Join(ConnectionMode.Auto);
        // Six seconds without a proven path are enough for Auto to greet the host through the
        // relay. In P2P mode the same wait ends the session.
        MultiplayerSession.UpdateConnection(Clock.Now + 6 * TimeSpan.TicksPerSecond);
        others.Expect(PacketType.Hello);
        Assert.Equal("AUTO: RELAY", MultiplayerSession.ActiveTransport);
        // The next Join puts a new relay in this field, so the old one has to be closed here.
        others.Dispose();

        Join(ConnectionMode.P2P);
        MultiplayerSession.UpdateConnection(Clock.Now + 6 * TimeSpan.TicksPerSecond);
        Assert.True(MultiplayerSession.TryTakeStatus(out string status) && !MultiplayerSession.IsActive);
        Assert.Equal("P2P connection timed out. Try Auto or Relay mode.", status);
        // His place is free for his next attempt.
        Assert.Equal(DisconnectPacket.ClientClosed(), Read(PacketType.Disconnect, DisconnectPacket.Read));
    }

    [Fact]
    public void A_level_of_the_host_arrives()
    {
        Join();
        string level = string.Concat(Enumerable.Range(0, 3000));
        CustomLevelSender sender = new();
        // 10,890 characters, which need twelve chunks; each is sent as a packet of the host.
        sender.Enqueue(System.Text.Encoding.UTF8.GetBytes(level), 1, [3]);
        while (sender.TrySendNext(static _ => true, (chunk, _) => { others.Send(1, chunk); return true; })) { }
        string code = "";
        Until(() => MultiplayerSession.TryTakeCustomLevel(out code, out _));
        Assert.Equal(level, code);
    }

    [Fact]
    public void A_late_word_of_the_last_scene_takes_nothing_from_the_new_one()
    {
        Join();
        others.Send(1, new Note(PacketType.Scene, "arena\n3"));
        // The snapshot of epoch 2 arrives last, but scene 3 has been announced. It must not take
        // the place of the one that is waiting.
        foreach (int epoch in (int[])[3, 2]) others.Send(1, new WorldSnapshotPacket(epoch, epoch, [], 0));
        others.Send(1, new PingPacket(1));
        others.Expect(PacketType.Pong);
        Assert.True(MultiplayerSession.TryTake(out _, out WorldSnapshotPacket waiting) && waiting.SceneEpoch == 3);
    }

    [Fact]
    public void A_few_bytes_that_unfold_to_millions_stay_folded()
    {
        Host();
        byte[] chat = new byte[PacketHeader.Size + PacketCodec.MaxPayloadLength];
        PacketHeader.Write(chat, PacketType.Chat);
        // A payload of zeros at the greatest allowed length shrinks to very little, so a small
        // message would cost its receiver the full length if it were unfolded on arrival.
        OutboundPacket packet = new(PacketType.Chat, default, 2, PacketCodec.FinishEncoding(chat, PacketType.Chat, compress: true), false);
        int pieces = UdpDatagram.FragmentCount(packet.WireLength);
        byte[] datagram = new byte[UdpDatagram.MaxDatagramLength];
        // Counts for this thread alone, which is why the datagrams are handed to TakeDatagram here
        // and not sent through the socket.
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int piece = 0; piece < 10 * pieces; piece++)
        {
            // Ten whole messages one after the other: the quotient is the message number, the
            // remainder the fragment within it. With 3 fragments, piece 7 is fragment 1 of message
            // 2.
            int length = UdpDatagram.WriteFragment(datagram, packet, piece / pieces, piece % pieces, 0, null);
            datagram[UdpDatagram.KindOffset] = UdpDatagram.UdpForwarded;
            MultiplayerSession.TakeDatagram(MultiplayerSession.link!, new(datagram, 0, length), others.Endpoint);
        }
        // The lower bound shows that the messages were really taken in; the upper one is less than
        // unfolding a single one of them would need.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 10 * packet.WireLength, PacketCodec.MaxPayloadLength);
    }

    /// <summary>Whatever comes, from anybody: nobody drops, no line warns, and memory stays.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Rubbish_does_no_harm(bool asHost)
    {
        if (asHost) Host();
        else Join();
        ushort friend = asHost ? (ushort)2 : (ushort)1;
        if (asHost) others.Send(2, new HelloPacket("Cid"));
        else others.Send(1, new AcceptedPacket("Ann"));
        Until(static () => MultiplayerSession.IsConnected);
        using Complaints complaints = new(LogKind.Warning);

        // A fixed seed gives the same rubbish on each run, so a failure can be repeated.
        Random chance = new(5);
        byte[] noise = new byte[1400];
        long before = 0;
        for (int round = 0; round < 500_000; round++)
        {
            // Measured after 100,000 rounds, when buffers and queues have had time to fill, so
            // that later growth stands for something kept too long.
            if (round == 100_000) before = GC.GetTotalMemory(true);
            chance.NextBytes(noise);
            // Kind 0 is plain noise and 1 has a true beginning; 2 and 3 look like forwarded
            // packets, and a quarter of kind 3 pose as the first part of a large one.
            int length = chance.Next(noise.Length), kind = chance.Next(4);
            // A true beginning, so that more of it is read; then a packet of any kind, in one piece or as a part of a large one.
            if (kind > 0) UdpDatagram.Control((byte)chance.Next(1, 10)).CopyTo(noise, 0);
            if (kind > 1)
            {
                length = Math.Max(length, 30);
                noise[UdpDatagram.KindOffset] = UdpDatagram.UdpForwarded;
                // Two thirds come in the name of the known player; the rest bear any id from 0 to
                // 69, strangers among them.
                UdpDatagram.WriteUInt16(noise, UdpDatagram.PeerOffset, (ushort)(chance.Next(3) == 0 ? chance.Next(70) : friend));
                int total = length - 19;
                bool isPart = length == 1019 || kind == 3 && chance.Next(4) == 0;
                // A part is a full datagram: 19 bytes of header and 1,000 of content, with a
                // claimed total that needs at least one more piece.
                if (isPart) (length, total) = (1019, chance.Next(1001, UdpDatagram.MaxPacketLength));
                UdpDatagram.WriteFragmentHeader(noise.AsSpan(7), chance.Next(), 0, (ushort)UdpDatagram.FragmentCount(Math.Min(total, 1000 * (isPart ? 20_000 : 1))), total);
                "VMP1"u8.CopyTo(noise.AsSpan(19));
                // Goodbyes of the host end a session, as they should.
                if ((noise[23] & 0x7F) == (byte)PacketType.Disconnect) noise[23] = (byte)PacketType.Settings;
            }
            // Apart from plain noise, one datagram in ten seems to come from an endpoint that is
            // not the relay.
            MultiplayerSession.TakeDatagram(MultiplayerSession.link!, new(noise, 0, length), kind == 0 || chance.Next(10) > 0 ? others.Endpoint : new(System.Net.IPAddress.Loopback, 9));
            MultiplayerSession.TryTakeStatus(out _);
        }
        Assert.True(MultiplayerSession.IsActive && MultiplayerSession.HasPeer(friend));
        Assert.Empty(complaints);
        // Allows 20 MiB of growth over the 400,000 rounds after the first measurement.
        Assert.InRange(GC.GetTotalMemory(true), 0, before + (20 << 20));
    }

    /// <summary>
    /// Writes its text as it stands under any packet type, so that a test can send scene notes with
    /// old, repeated or damaged fields.
    /// </summary>
    readonly record struct Note(PacketType Type, string Text) : IGamePacket
    {
        public DeliverySettings Settings => default;
        public void Write(ref PacketWriter writer) => writer.WriteUtf8(Text);
    }

    /// <summary>A packet that its receiver acknowledges, and takes once.</summary>
    readonly record struct ReliableNote(int SequenceId, IGamePacket Inner) : IGamePacket
    {
        public PacketType Type => PacketType.Reliable;
        public DeliverySettings Settings => default;

        public void Write(ref PacketWriter writer)
        {
            writer.WriteInt32(SequenceId);
            // The inner packet goes in whole, with its own header, so the receiver can decode it
            // like any other after unwrapping.
            writer.WriteBytes(PacketCodec.Encode(Inner));
        }
    }
}
