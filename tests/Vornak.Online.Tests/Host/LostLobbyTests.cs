/*
 * Runs a real relay and lobby directory beside a hosting plugin and takes the lobby through a lost
 * address, slow frames and a close by the server. The host acts only while Loop.RunFrame is
 * called, but the servers work on threads of their own, so the lobby table is read and changed
 * under lobbies.Sync. Listed joins the two by running frames until a lobby is open.
 */
using Microsoft.AspNetCore.Builder;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Net;
using Vornak.Online;
using Vornak.Server;

namespace Vornak.Tests.Host;

public sealed class LostLobbyTests : IDisposable
{
    readonly string before = Files.Data, folder = Directory.CreateTempSubdirectory("vornak-lobby").FullName;

    public LostLobbyTests() => Files.Data = folder;

    public void Dispose()
    {
        MultiplayerSession.Shutdown();
        Files.Data = before;
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public async Task A_lobby_outlives_what_happens_to_its_host_and_server()
    {
        // Port 0 lets the system pick free ports, so the real one is read from directory.Urls
        // below.
        ServerOptions options = ServerOptions.Read(["--http", "0", "--udp", "0"]);
        LobbyTable lobbies = new(options);
        using Relay relay = new(lobbies, options);
        await using WebApplication directory = LobbyDirectory.Start(lobbies, relay, options);
        VornakMultiplayerPlugin host = new SceneObject("Plugin").Add<VornakMultiplayerPlugin>();
        host.UseDirectory($"http://127.0.0.1:{new Uri(directory.Urls.First()).Port}");
        host.lobbyName = "Den";
        host.CreateLobby();
        Lobby first = Listed(lobbies);
        // His router gives the host another address.
        lock (lobbies.Sync)
        {
            relay.Forget([first.Host]);
            first.Host.Address = null;
        }
        // The host must have made himself known again, and under his old entry rather than a new
        // one.
        Assert.Same(first, Listed(lobbies));

        // His game makes two frames a second. Two heartbeats may fail before the server takes him for gone.
        double heard = first.LastHeartbeat;
        // 12.5 seconds of game time pass here in almost no real time, so the answer to the
        // heartbeat is awaited afterwards by the real clock.
        for (int i = 0; i < 25; i++) Loop.RunFrame(0.5f);
        Assert.True(SpinWait.SpinUntil(() => first.LastHeartbeat > heard, TimeSpan.FromSeconds(10)));

        lock (lobbies.Sync) first.Close(Clock.Seconds);
        Lobby second = Listed(lobbies);
        // The host opens a new lobby by himself, with the old name, and the session must take over
        // its new id.
        Assert.Equal(("Den", second.Id), (second.Rules.Name, MultiplayerSession.LobbyId));
        Assert.True(MultiplayerSession.IsHosting);
    }

    /// <summary>The only lobby that players find, once there is one.</summary>
    static Lobby Listed(LobbyTable lobbies)
    {
        for (int i = 0; i < 5000; i++)
        {
            Loop.RunFrame(0.02f);
            Thread.Sleep(1);
            // SingleOrDefault throws if two lobbies are open, so a host who leaves a double behind
            // fails at once.
            lock (lobbies.Sync)
                if (lobbies.Open(Clock.Seconds).SingleOrDefault() is { } listed) return listed;
        }
        throw new TimeoutException("No lobby is open.");
    }
}
