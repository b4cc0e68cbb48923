/*
 * Starts the lobby directory on a free port and talks to it over real HTTP, to see how it refuses
 * bad bodies, cleans names and learns a caller's address. Post sends a body as it is. Open expects
 * success, takes the id from the answer and looks the lobby up in the server's own table, so the
 * checks see what was stored.
 */
using System.Net;
using System.Net.Http.Json;
using System.Text;
using System.Text.Json;
using Microsoft.AspNetCore.Builder;
using Vornak.Server;

namespace Vornak.Tests.Server;

/// <summary>The lobby directory as its clients see it.</summary>
public sealed class DirectoryTests
{
    [Fact]
    public async Task Whoever_asks_nonsense_reads_why_and_the_list_shows_clean_names()
    {
        ServerOptions options = ServerOptions.Read(["--http", "0", "--udp", "0"]);
        LobbyTable lobbies = new(options);
        using Relay relay = new(lobbies, options);
        await using WebApplication directory = LobbyDirectory.Start(lobbies, relay, options);
        using HttpClient http = new() { BaseAddress = new($"http://127.0.0.1:{new Uri(directory.Urls.First()).Port}/v1/lobbies") };
        // Whoever sends on while he is refused may lose the answer.
        http.DefaultRequestHeaders.ExpectContinue = true;

        // A number where a text belongs, JSON that breaks off, and a name of 2,097,152 characters.
        foreach ((string body, HttpStatusCode status) in ((string, HttpStatusCode)[])[("{\"name\":5}", HttpStatusCode.BadRequest), ("{", HttpStatusCode.BadRequest),
            ($"{{\"name\":\"{new string('x', 2 << 20)}\"}}", HttpStatusCode.RequestEntityTooLarge)])
        {
            HttpResponseMessage refused = await Post(body);
            Assert.Equal(status, refused.StatusCode);
            Assert.NotEmpty((await refused.Content.ReadFromJsonAsync<JsonElement>()).GetProperty("error").GetString()!);
        }

        // The line break and the bell each become a blank, hence two between "Den" and "of". The
        // break at the end is cut off, and -5 players become 0.
        Lobby opened = await Open("""{"name":"Den\n\u0007of Ann","hostName":"Ann\r\n","players":-5}""");
        Assert.Equal(("Den  of Ann", "Ann", 0), (opened.Rules.Name, opened.Rules.HostName, opened.Rules.Players));

        // Behind a proxy each player has his own address all the same.
        http.DefaultRequestHeaders.Add("X-Forwarded-For", "203.0.113.7");
        Assert.Equal(IPAddress.Parse("203.0.113.7"), (await Open("{}")).Host.Origin);

        Task<HttpResponseMessage> Post(string body) => http.PostAsync("", new StringContent(body, Encoding.UTF8, "application/json"));

        async Task<Lobby> Open(string body)
        {
            JsonElement answer = await (await Post(body)).Content.ReadFromJsonAsync<JsonElement>();
            // The server's threads use the same table, so it is read under its lock. The answer is
            // awaited before, as C# allows no await inside a lock.
            lock (lobbies.Sync) return lobbies.Find(answer.GetProperty("id").GetString()!)!;
        }
    }
}
