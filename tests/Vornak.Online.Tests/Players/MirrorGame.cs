using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Session;

namespace Vornak.Tests.Players;

/// <summary>
/// One game in a lobby whose other players are the test: it sends what they do and say, and sees what reaches them. A rule of online play
/// is tested so in a second. As a host this game has somebody who does what the own player does: what is sent comes back under his number.
/// </summary>
public abstract class MirrorGame : IDisposable
{
    /// <summary>Others as this game hosts them, and the host of whom it is a guest.</summary>
    private protected const ushort Mirrored = 2, Host = 1;

    const ushort Guest = 3;

    static readonly string lobby = new('l', 32), key = new('k', 32);

    private protected Others others = null!;

    /// <summary>Those of the lobby, for a host.</summary>
    private protected readonly LobbySettings rules = new() { ConnectionMode = ConnectionMode.Relay };

    /// <summary>Set before it begins. A guest's begin when the test has sent him the host's <see cref="SettingsPacket"/>.</summary>
    private protected LobbyPart[] parts = [];

    sealed class Parts : Component
    {
        public LobbyParts All = null!;

        protected internal override void Step() => All.Step();
        protected internal override void Frame() => All.Update();
        protected internal override void AfterFrame() => All.AfterFrame();
    }

    public virtual void Dispose()
    {
        MultiplayerSession.Shutdown();
        others?.Dispose();
    }

    private protected static BodyScript Own => NetworkAvatarManager.LocalBody!;
    private protected static BodyScript? Puppet => NetworkAvatarManager.RemoteBodyForPeer(Mirrored);

    /// <summary>Where all are.</summary>
    private protected virtual string SceneName => "LevelLoader";

    private protected virtual void Enter(LevelPart[] things) => Play(things);

    /// <summary>As a host.</summary>
    private protected void Begin(params LevelPart[] things)
    {
        Enter(things);
        others = new(Host);
        MultiplayerSession.StartHost(lobby, key, others.Address, rules, rules.Parse(8), "Ann", Host);
        BeginPlugin();
    }

    /// <summary>As a guest. The host has come to this level too; <see cref="Follow"/> tells of the next one.</summary>
    private protected void BeginAsGuest(params LevelPart[] things)
    {
        Enter(things);
        others = new(Guest);
        Connect();
        BeginPlugin();
        Follow(epoch: 1);
    }

    void Connect()
    {
        Assert.True(MultiplayerSession.Connect(others.Address, lobby, key, "Ben", Guest, Host, 8, ConnectionMode.Relay, out string error), error);
        others.Send(Host, new AcceptedPacket("Ann"));
    }

    /// <summary>A guest who has left, into the level where he is.</summary>
    private protected void ComeBack()
    {
        Connect();
        Follow(epoch: 1);
    }

    /// <summary>The host says that he goes to another level, or begins this one again. The test plays it.</summary>
    private protected void Follow(int epoch)
    {
        others.Send(Host, new ScenePacket(SceneName, epoch, false, false, 0, ""));
        Until(static () => MultiplayerSession.TryTakeScene(out _, out _, out _, out _, out _));
    }

    /// <summary>A long floor with the player and these things.</summary>
    private protected static void Play(params LevelPart[] things)
    {
        SceneLoader.PlayLevel(new Level
        {
            parts = [new(new(0, -1), 0, "Building/WhiteTile") { size = new(400, 2) }, new(new(0, 0.9f), 0, "Building/PlayerSpawn") { id = 1 }, .. things]
        }.Write());
        for (int i = 0; i < 1000 && SceneLoader.main!.isLoading; i++) Loop.RunFrame(0.02f);
        Run(0.2f);
    }

    void BeginPlugin()
    {
        SceneObject plugin = new("Plugin");
        plugin.Keep();
        plugin.Add<Parts>().All = new(parts);
        plugin.Add<LocalPlayerReplication>();
        plugin.Add<NetworkAvatarManager>();
        plugin.Add<NpcReplication>();
        plugin.Add<WorldReplication>();
    }

    private protected static void Run(float seconds)
    {
        for (float t = 0; t < seconds; t += 0.02f) Loop.RunFrame(0.02f);
    }

    /// <summary>Runs frames until what other threads do has come.</summary>
    private protected static void Until(Func<bool> isSo)
    {
        for (int i = 0; !isSo(); i++)
        {
            Assert.True(i < 5000, "Nothing came.");
            Loop.RunFrame(0.001f);
            Thread.Sleep(1);
        }
    }

    private protected void Join(ushort id, string character = "Enemies/BaseEnemy")
    {
        others.Send(id, new HelloPacket("Ben"));
        Until(() => MultiplayerSession.HasPeer(id));
        others.Send(id, new IdentityPacket("Ben", character));
    }

    private protected int sequence;

    /// <summary>Does all that the own player does just now.</summary>
    private protected void Mirror(ushort id = Mirrored)
    {
        // Two in one place push each other aside: all is told before the other one stands there.
        PlayerSnapshotPacket snapshot = LocalPlayerReplication.Serialize(++sequence, Own);
        PlayerStatePacket state = new LocalPlayerReplication().SerializeState(Own, 0);
        others.Send(id, snapshot);
        Until(() => NetworkAvatarManager.RemoteBodyForPeer(id) != null);
        others.Send(id, state);
        Until(() => NetworkAvatarManager.ReplicaForBody(NetworkAvatarManager.RemoteBodyForPeer(id)) is { receivedPlayerState: true });
        others.Send(id, snapshot with { Sequence = ++sequence });
        Thread.Sleep(50);
        Run(0.5f);
    }

    private protected readonly record struct Look(string Name, Sprite Sprite, Vector2 Position, float Angle, bool IsMirrored);

    private protected static Dictionary<string, Look> LookOf(BodyScript body) => VisualLayout.Get(null, body.Transform).Renderers
        .Where(static r => r.Renderer is { IsActive: true, Sprite: not null }).ToDictionary(static r => r.Path, static r => new Look(
            r.Renderer.Owner.Name, r.Renderer.Sprite!, r.Renderer.Transform.Position, r.Renderer.Transform.Angle, r.Renderer.Transform.IsMirrored));

    private protected static void AssertAlike(Dictionary<string, Look> expected, Dictionary<string, Look> actual)
    {
        foreach ((string path, Look look) in expected)
        {
            string what = $"{look.Name} ({path})";
            Assert.True(actual.TryGetValue(path, out Look copy), $"{what} is missing.");
            Assert.True(copy.Sprite == look.Sprite && copy.IsMirrored == look.IsMirrored, $"{what} shows {copy.Sprite.Name} for {look.Sprite.Name}.");
            Assert.True(Vector2.Distance(copy.Position, look.Position) < 0.02f, $"{what} is at {copy.Position}, not at {look.Position}.");
            Assert.True(MathF.Abs(Angles.Between(copy.Angle, look.Angle)) < 1, $"{what} is turned by {copy.Angle}, not by {look.Angle}.");
        }
        Assert.Equal(expected.Values.Select(static look => look.Name).Order(), actual.Values.Select(static look => look.Name).Order());
    }
}
