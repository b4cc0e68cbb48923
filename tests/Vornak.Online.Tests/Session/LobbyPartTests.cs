using Vornak.Engine.Scenes;
using Vornak.Net;
using Vornak.Online;

namespace Vornak.Tests.Session;

public sealed class LobbyPartTests
{
    sealed class Diary : LobbyPart
    {
        readonly List<string> lines = [];
        public readonly List<(ushort, IGamePacket)> Packets = [];

        public string Take()
        {
            string all = string.Join(", ", lines);
            lines.Clear();
            return all;
        }

        protected internal override void LobbyBegan() => lines.Add("began");
        protected internal override void PeerCame(ushort id) => lines.Add($"+{id}");
        protected internal override void PeerLeft(ushort id) => lines.Add($"-{id}");
        protected internal override void SceneBegan(Scene scene) => lines.Add(scene.Name);
        protected internal override void PacketCame(ushort sender, IGamePacket packet) => Packets.Add((sender, packet));
        protected internal override void LobbyEnded() => lines.Add("ended");
    }

    sealed class Broken : LobbyPart
    {
        protected internal override void Frame() => throw new InvalidOperationException("broken");
        protected internal override void LobbyBegan() => throw new InvalidOperationException("broken");
        protected internal override void PacketCame(ushort sender, IGamePacket packet) => throw new InvalidOperationException("broken");
    }

    [Fact]
    public void A_part_is_told_all_that_happens_in_its_lobby_and_nothing_else()
    {
        Diary diary = new();
        LobbyParts parts = new(new Broken(), diary);
        SceneList.Open("menu", static _ => { });
        parts.Update();
        Assert.Equal("", diary.Take());

        for (int lobby = 1; lobby <= 2; lobby++)
        {
            using Others others = new(1);
            LobbySettings settings = new() { ConnectionMode = ConnectionMode.Relay };
            MultiplayerSession.StartHost(new('l', 32), new('k', 32), others.Address, settings, settings.Parse(8), "Ann", 1);
            parts.Update();
            // The one before has ended between two frames.
            Assert.Equal(lobby == 1 ? "began, menu" : "ended, began, arena", diary.Take());

            Hello(others, 2);
            parts.Update();
            Assert.Equal("+2", diary.Take());

            // A frame in which a level was loaded: somebody has gone, and another one has his number.
            others.Send(2, DisconnectPacket.ClientClosed());
            SceneList.Open("arena", static _ => { });
            Hello(others, 2);
            parts.Update();
            Assert.Equal("-2, +2, arena", diary.Take());
            parts.Update();
            Assert.Equal("", diary.Take());
        }
        MultiplayerSession.Shutdown();
        parts.Update();
        Assert.Equal("ended", diary.Take());
    }

    [Fact]
    public void A_packet_comes_to_every_part()
    {
        Diary scores = new(), weapons = new();
        LobbyParts parts = new(scores, new Broken(), weapons);
        PlayerKillPacket kill = new(3);
        ScenePacket restart = new("arena", 4, Reload: true, Automatic: true, 0, "");
        using (Others others = new(1))
        {
            LobbySettings settings = new() { ConnectionMode = ConnectionMode.Relay };
            MultiplayerSession.StartHost(new('l', 32), new('k', 32), others.Address, settings, settings.Parse(8), "Ann", 1);
            Hello(others, 2);
            others.Send(2, kill);
            // Only a host says so.
            others.Send(2, new KillScreenEffectPacket());
            Listen(others, 2, parts);
        }
        using (Others others = new(3))
        {
            Assert.True(MultiplayerSession.Connect(others.Address, new('l', 32), new('k', 32), "Ben", 3, 1, 8, ConnectionMode.Relay, out string error), error);
            others.Send(1, new AcceptedPacket("Ann"));
            others.Send(1, restart);
            others.Send(1, new KillScreenEffectPacket());
            Listen(others, 1, parts);
        }
        MultiplayerSession.Shutdown();
        Assert.Equal([(2, kill), (1, restart), (1, new KillScreenEffectPacket())], scores.Packets);
        Assert.Equal(scores.Packets, weapons.Packets);
    }

    /// <summary>What the player has sent before his ping is here when it is answered.</summary>
    static void Listen(Others others, ushort sender, LobbyParts parts)
    {
        others.Send(sender, new PingPacket(1));
        others.Expect(PacketType.Pong);
        parts.Update();
    }

    static void Hello(Others others, ushort id)
    {
        others.Send(id, new HelloPacket("Cid"));
        others.Expect(PacketType.Accepted);
    }
}
