/*
 * Checks which events LobbyParts passes on to its parts, and in what order. Two diaries write down
 * what they hear, with a part between them that throws; Hear runs one update and demands that both
 * diaries agree, so a failing part must not cut off the next. Host and Hello set up a lobby with a
 * guest, and one test joins as a client instead. Scene changes come through SceneList, packets
 * through Others.
 */
using Vornak.Engine.Scenes;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Session;

public sealed class LobbyPartTests : IDisposable
{
    sealed class Diary : LobbyPart
    {
        readonly List<string> lines = [];

        public string Take()
        {
            string all = string.Join(", ", lines);
            lines.Clear();
            return all;
        }

        protected internal override void LobbyBegan() => lines.Add($"began with {Rules.NumberOfLives}");
        /// <summary>
        /// Rules holds the new values by the time of this call; the old ones are found in the
        /// argument alone.
        /// </summary>
        protected internal override void RulesChanged(SettingsPacket before) => lines.Add($"{before.NumberOfLives} to {Rules.NumberOfLives} lives");
        protected internal override void SceneBegan(Scene scene) => lines.Add(scene.Name);
        /// <summary>
        /// Names the scene that is ending: SceneList.Current must not have moved on yet when this
        /// is called.
        /// </summary>
        protected internal override void SceneEnds() => lines.Add($"no {SceneList.Current.Name}");
        protected internal override void PeerCame(ushort id) => lines.Add($"+{id}");
        protected internal override void PeerLeft(ushort id) => lines.Add($"-{id}");
        protected internal override void PacketCame(ushort sender, IGamePacket packet) => lines.Add($"{sender}: {packet switch
        {
            PlayerKillPacket kill => $"killed by {kill.KillerId}",
            ScenePacket scene => $"to {scene.Scene}",
            _ => packet.Type
        }}");
        protected internal override void Step() => lines.Add("step");
        protected internal override void AfterFrame() => lines.Add("after");
        /// <summary>
        /// Must still show the rules of the lobby that ended, even if the next one has already
        /// begun with others.
        /// </summary>
        protected internal override void LobbyEnded() => lines.Add($"ended with {Rules.NumberOfLives}");
    }

    sealed class Broken : LobbyPart
    {
        protected internal override void Frame() => throw new InvalidOperationException("broken");
        protected internal override void LobbyBegan() => throw new InvalidOperationException("broken");
        protected internal override void PacketCame(ushort sender, IGamePacket packet) => throw new InvalidOperationException("broken");
    }

    readonly Diary diary = new(), other = new();
    readonly LobbyParts parts;
    Others others = null!;

    public LobbyPartTests()
    {
        // The broken part stands in the middle, so that the second diary shows whether its
        // exceptions were contained.
        parts = new(diary, new Broken(), other);
        SceneList.Open("menu", static _ => { });
    }

    public void Dispose()
    {
        MultiplayerSession.Shutdown();
        // After the shutdown one more update lets the parts hear the end of the lobby while the
        // relay still exists.
        parts.Update();
        others?.Dispose();
    }

    static readonly string lobby = new('l', 32), key = new('k', 32);

    static LobbySettings Lives(int lives) => new() { ConnectionMode = ConnectionMode.Relay, NumberOfLives = $"{lives}" };

    void Host(int lives = 1)
    {
        // A test may host twice. The former relay is closed first, while StartHost takes over from
        // the running session without a shutdown.
        others?.Dispose();
        others = new(1);
        MultiplayerSession.StartHost(lobby, key, others.Address, Lives(lives), Lives(lives).Parse(8), "Ann", 1);
    }

    void Hello(ushort id)
    {
        others.Send(id, new HelloPacket("Cid"));
        others.Expect(PacketType.Accepted);
    }

    /// <summary>What all parts hear in a frame.</summary>
    string Hear()
    {
        parts.Update();
        string heard = diary.Take();
        Assert.Equal(heard, other.Take());
        return heard;
    }

    [Fact]
    public void Parts_are_told_all_that_happens_in_their_lobby_and_nothing_else()
    {
        // Without a lobby a step reaches nobody.
        parts.Step();
        Assert.Equal("", Hear());
        Host(lives: 1);
        Assert.Equal("began with 1, menu", Hear());
        MultiplayerSession.UpdateHostSettings(Lives(2), Lives(2).Parse(8));
        Assert.Equal("1 to 2 lives", Hear());
        parts.Step();
        parts.AfterFrame();
        Assert.Equal("step, after", Hear());

        // One lobby after the other, between two frames.
        Host(lives: 3);
        parts.Step();
        // Both changes are found in one update and told in order. The step came before the parts
        // knew the new lobby, so it is missing.
        Assert.Equal("ended with 2, began with 3, menu", Hear());
        MultiplayerSession.Shutdown();
        SceneList.Open("arena", static _ => { });
        // The scene opened after the shutdown belongs to no lobby and is not mentioned.
        Assert.Equal("ended with 3", Hear());
    }

    [Fact]
    public void What_a_player_has_sent_counts_neither_for_the_next_one_nor_in_the_next_level()
    {
        Host();
        Hello(2);
        Hear();
        // Of the kills sent by player 2, number 3 counts for his first stay and 5 for his second.
        // Number 4 comes after his goodbye and before his new greeting, and is dropped.
        others.Tell(2, new PlayerKillPacket(3));
        // Only a host says so.
        others.Tell(2, new KillScreenEffectPacket());
        others.Tell(2, DisconnectPacket.ClientClosed());
        others.Tell(2, new PlayerKillPacket(4));
        Hello(2);
        others.Tell(2, new PlayerKillPacket(5));
        // What a level enters while it is built is not forgotten with the last one.
        SceneList.Open("arena", _ => Assert.Equal("2: killed by 3, -2, +2, 2: killed by 5, no menu", diary.Take()));
        // The callback emptied one diary; the other has to be emptied too, or Hear would find them
        // unequal.
        other.Take();
        // The parts have not yet been told that arena began, so this step is not passed on.
        parts.Step();
        others.Tell(2, new PlayerKillPacket(6));
        Assert.Equal("arena, 2: killed by 6", Hear());
    }

    [Fact]
    public void What_a_host_tells_of_his_next_level_waits_for_a_client_who_loads_slowly()
    {
        others = new(3);
        Assert.True(MultiplayerSession.Connect(others.Address, lobby, key, "Ben", 3, 1, 8, ConnectionMode.Relay, out string error), error);
        others.Tell(1, new AcceptedPacket("Ann"));
        // Being accepted is not enough: the lobby begins for the parts when the host's settings
        // have come.
        Assert.Equal("", Hear());
        others.Tell(1, new SettingsPacket { NumberOfLives = 4 });
        Assert.Equal("began with 4, menu, +1", Hear());

        others.Tell(1, new KillScreenEffectPacket());
        others.Tell(1, new ScenePacket("arena", 1, false, false, 0, ""));
        others.Tell(1, new KillScreenEffectPacket());
        // The second effect was sent after the call to arena, so it is held back until the client
        // has changed scenes.
        Assert.Equal("1: KillScreenEffect, 1: to arena", Hear());
        Assert.True(MultiplayerSession.TryTakeScene(out _, out _, out _, out _, out _));
        others.Tell(1, new ScenePacket("cave", 2, false, false, 0, ""));
        others.Tell(1, new PlayerTeleportPacket(default, false));
        others.Tell(1, new KillScreenEffectPacket());
        // The client has taken the call to arena but still stands in menu, so nothing more is
        // told.
        Assert.Equal("", Hear());
        Assert.True(MultiplayerSession.TryTakeScene(out _, out _, out _, out _, out _));
        SceneList.Open("cave", static _ => { });
        // Opening cave releases what waited. Whatever came before the call to cave is told ahead
        // of the end of menu, and the last effect after cave has begun.
        Assert.Equal("1: KillScreenEffect, 1: to cave, no menu, cave, 1: KillScreenEffect", Hear());
    }

    [Fact]
    public void A_flood_costs_only_itself()
    {
        Host();
        Hello(2);
        Hello(3);
        Hear();
        others.Tell(3, new PlayerKillPacket(1));
        for (ushort i = 0; i < 3000; i++) others.Send(2, new PlayerKillPacket(i));
        others.Tell(2, new PlayerKillPacket(9999));
        string[] heard = Hear().Split(", ");
        // The single kill of player 3 outlives 3,000 from player 2. The flood loses its own oldest
        // entries, which is why its newest one still ends the list.
        Assert.Equal("3: killed by 1", heard[0]);
        Assert.Equal("2: killed by 9999", heard[^1]);
        Assert.InRange(heard.Length, 100, 300);
    }
}
