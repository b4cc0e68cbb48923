/*
 * Serves the web API through which games list, open, join and change lobbies, and static files if
 * a folder is set. Start builds the pipeline and returns the running application; its handlers
 * work on the LobbyTable under its Sync lock, since a Lobby has none of its own. Opening a lobby
 * hands out the host's key, which ForHost checks before later changes. Handlers refuse by
 * throwing, and AnswerRefusals turns that into a status and a JSON reason.
 */
using System.Net;
using System.Text.Json;
using Microsoft.AspNetCore.HttpOverrides;
using Microsoft.AspNetCore.WebUtilities;
using Microsoft.Extensions.FileProviders;
using Vornak.Net;

namespace Vornak.Server;

/// <summary>Lists lobbies, opens them, lets players in and tells them the relay. Only the host's key changes his lobby.</summary>
static class LobbyDirectory
{
    const int MostBytesOfRequest = 1 << 20;

    /// <summary>A day.</summary>
    const int LongestBanMinutes = 24 * 60;

    static readonly JsonSerializerOptions json = new(JsonSerializerDefaults.Web);

    public static WebApplication Start(LobbyTable lobbies, Relay relay, ServerOptions options)
    {
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.Limits.MaxRequestBodySize = MostBytesOfRequest;
            kestrel.AddServerHeader = false;
            kestrel.ListenAnyIP(options.HttpPort);
        });
        builder.Services.AddRoutingCore();
        // A list of hundreds of lobbies is long, and much alike.
        builder.Services.AddResponseCompression();
        WebApplication app = builder.Build();
        // Only a proxy on this machine is believed.
        app.UseForwardedHeaders(new() { ForwardedHeaders = ForwardedHeaders.XForwardedFor });
        app.UseResponseCompression();
        // Has to stand before routing and the endpoints, as it catches only what is thrown further
        // down the pipeline.
        app.Use(AnswerRefusals);
        if (options.Files is { } folder) app.UseStaticFiles(new StaticFileOptions { FileProvider = new PhysicalFileProvider(folder) });
        app.UseRouting();
        RouteGroupBuilder group = app.MapGroup("/v1/lobbies");

        group.MapGet("", () =>
        {
            // Written as what everybody may know.
            LobbyDescription[] open;
            // The element type of the array decides what is written: as LobbyRequest, each entry
            // would carry its password.
            lock (lobbies.Sync) open = [.. lobbies.Open(Clock.Seconds).Select(static l => l.Rules)];
            return Results.Json(open, json);
        });

        group.MapPost("", (HttpContext context, LobbyRequest rules) =>
        {
            Lobby lobby;
            lock (lobbies.Sync) lobby = lobbies.Create(rules, Origin(context), Clock.Seconds);
            return new { lobby.Id, HostRelayKey = lobby.Host.Key, RelayAddress = RelayAddress(context), HostPeerId = Lobby.HostId };
        });

        group.MapPost("{id}/join", (HttpContext context, string id, JoinRequest request) =>
        {
            lock (lobbies.Sync)
            {
                Lobby lobby = lobbies.Find(id) ?? throw NoLobby();
                // Also refuses a lobby just opened, as long as its host has no address yet.
                if (!lobby.HasHost(Clock.Seconds)) throw new Refusal(StatusCodes.Status409Conflict, "The host of this lobby does not answer.");
                Member member = lobby.Admit(request, Origin(context), Clock.Seconds);
                return new
                {
                    lobby.Id, RelayKey = member.Key, RelayAddress = RelayAddress(context), PeerId = member.Id, HostPeerId = Lobby.HostId,
                    lobby.Rules.MaxPlayers, lobby.Rules.ConnectionMode
                };
            }
        });

        // Two kinds of body come here, so it is read as raw JSON first. Either counts as a sign of
        // life from the host; one with a name replaces the rules, the other updates players, map
        // and heard peers.
        group.MapPut("{id}", (HttpContext context, string id, JsonElement changes) => ForHost(context, id, lobby =>
        {
            if (changes.ValueKind != JsonValueKind.Object) throw new JsonException();
            lobby.HearHost(Clock.Seconds);
            // A heartbeat has no name.
            if (changes.TryGetProperty("name", out _)) lobby.Change(changes.Deserialize<LobbyRequest>(json)!);
            else lobby.Beat(changes.Deserialize<Heartbeat>(json)!);
        }));

        group.MapDelete("{id}", (HttpContext context, string id) => ForHost(context, id, lobby => lobby.Close(Clock.Seconds), mayBeGone: true));

        group.MapDelete("{id}/peers/{peer:int}", (HttpContext context, string id, int peer) =>
            ForHost(context, id, lobby => lobby.RemoveByHost(peer, Clock.Seconds), mayBeGone: true));

        group.MapPost("{id}/ban", (HttpContext context, string id, BanRequest request) =>
        {
            Member? banned = null;
            // 0 minutes become 1, thus 60 seconds; 5000 become 1440, thus 86400.
            double seconds = Math.Clamp(request.DurationMinutes, 1, LongestBanMinutes) * 60;
            // A refusal leaves ForHost as an exception, so its result can be dropped. The variable
            // stays null when the name fits no player or several; the ban then waits for the
            // host's next removal.
            ForHost(context, id, lobby => banned = lobby.BanPlayer(request.PlayerName, seconds, Clock.Seconds));
            return banned is null ? Results.Json(new { }) : Results.Json(new { PeerId = banned.Id }, json);
        });

        app.Start();
        return app;

        // Without a configured address, clients get the host name that they used for this request,
        // with the relay's port.
        string RelayAddress(HttpContext context) => options.RelayAddress ?? $"udp://{new HostString(context.Request.Host.Host, relay.Port)}";

        // Runs the work under the lock once the lobby is found and the key fits. With mayBeGone, a
        // request repeated after the lobby has gone gets 204 instead of 404.
        IResult ForHost(HttpContext context, string id, Action<Lobby> work, bool mayBeGone = false)
        {
            lock (lobbies.Sync)
            {
                if (lobbies.Find(id) is not { } lobby) return mayBeGone ? Results.NoContent() : throw NoLobby();
                if (!Secret.Matches("Bearer " + lobby.Host.Key, context.Request.Headers.Authorization.ToString()))
                    throw new Refusal(StatusCodes.Status401Unauthorized, "Only the host may change his lobby.");
                work(lobby);
            }
            return Results.NoContent();
        }
    }

    static Refusal NoLobby() => new(StatusCodes.Status404NotFound, "This lobby is closed.");

    /// <summary>Where a player lives. On the internet a household has one IPv4 address, or the first half of an IPv6 one.</summary>
    static IPAddress Origin(HttpContext context)
    {
        IPAddress address = context.Connection.RemoteIpAddress ?? IPAddress.None;
        if (address.IsIPv4MappedToIPv6) return address.MapToIPv4();
        byte[] bytes = address.GetAddressBytes();
        // A first byte from 32 to 63 gives 1 here, the range of global IPv6 addresses. Their last
        // eight bytes become zero, so bans and guess counts cover the whole network. A first byte
        // of 254 gives 7, and the address stays whole.
        return bytes.Length == 16 && bytes[0] >> 5 == 1 ? new([.. bytes[..8], .. new byte[8]]) : address;
    }

    static async Task AnswerRefusals(HttpContext context, RequestDelegate next)
    {
        string? reason = null;
        try
        {
            await next(context);
            // The framework refuses what it can't read without a word.
            if (context.Response is { HasStarted: false, StatusCode: >= 400 and int status }) reason = $"{ReasonPhrases.GetReasonPhrase(status)}.";
        }
        catch (Refusal refusal) { (context.Response.StatusCode, reason) = (refusal.Status, refusal.Message); }
        catch (BadHttpRequestException error) { (context.Response.StatusCode, reason) = (error.StatusCode, "This request makes no sense."); }
        catch (JsonException) { (context.Response.StatusCode, reason) = (StatusCodes.Status400BadRequest, "This request makes no sense."); }
        // The status was set before; a response that succeeded or has already started leaves the
        // reason null and passes untouched.
        if (reason != null) await context.Response.WriteAsJsonAsync(new { error = reason });
    }
}
