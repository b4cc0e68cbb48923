using Vornak.Online;

/// <summary>The lobby that this device hosts, as its directory knows it.</summary>
public sealed partial class VornakMultiplayerPlugin
{
    const int DefaultMaxPlayers = 4, BanMinutes = 60;
    const double SecondsBetweenHeartbeats = 10;

    /// <summary>Given by the directory. The key proves that this is the host, there and at the relay.</summary>
    string hostedLobbyId = "", hostRelayKey = "";

    /// <summary>The directory that lists the lobby, and the way its packets take: choices made since are for the next lobby.</summary>
    string hostedLobbyServer = "";
    ConnectionMode hostedConnectionMode;

    /// <summary>In real time, as the server counts it: it takes a slow game for a dead one otherwise.</summary>
    double nextHeartbeat;
    int lastHostedPeerListRevision = -1;

    public string hostedLobbyDisplayName = "";

    public void CreateLobby()
    {
        if (!CanJoinLobby) return;
        joinInProgress = true;
        status = "Creating lobby...";
        try
        {
            if (string.IsNullOrWhiteSpace(lobbyName)) lobbyName = "Lobby";
            ParsedLobbySettings parsed = lobbySettings.Parse(DefaultMaxPlayers);
            LobbySettings settings = lobbySettings with { };
            (string name, string host, string server) = (lobbyName, playerName, CurrentDirectory);
            CreateLobbyRequest request = CreateLobbyRequest.Build(settings, parsed, name, host, "Host chooses level", 0, settings.ConnectionMode, live: null);
            Beside(() => DirectoryClient.HttpAt(server, HttpMethod.Post, "/v1/lobbies", request.ToJson()),
                answer => StartHosting(answer, server, name, host, settings, parsed), LobbyWasNotCreated);
        }
        catch (Exception error) { LobbyWasNotCreated(error.Message); }
    }

    void LobbyWasNotCreated(string reason)
    {
        joinInProgress = false;
        status = $"Could not create lobby: {reason}";
        LogInfo(status);
    }

    void StartHosting(string answer, string server, string name, string host, LobbySettings settings, ParsedLobbySettings parsed)
    {
        try
        {
            (string id, string key, string relay, ushort peer) = ReadOpenedLobby(answer);
            (hostedLobbyId, hostRelayKey, hostedLobbyServer, hostedLobbyDisplayName, hostedConnectionMode) = (id, key, server, name, settings.ConnectionMode);
            MultiplayerHud.Instance?.ResetChat();
            MultiplayerSession.StartHost(id, key, relay, settings, parsed, host, peer);
        }
        catch (Exception error)
        {
            EndHostedLobby();
            LobbyWasNotCreated(error.Message);
            return;
        }
        joinInProgress = false;
        nextHeartbeat = Time.RealNow + SecondsBetweenHeartbeats;
        status = "Lobby created, start a level.";
        NoteAppliedLobbySettings(settings);
        headlessLobbyService.OnLobbyCreated();
    }

    static (string Id, string Key, string Relay, ushort Peer) ReadOpenedLobby(string answer)
    {
        IDictionary<string, object?> json = DirectoryJson.Members(answer);
        (string id, string key, string relay) = (DirectoryJson.Text(json, "id"), DirectoryJson.Text(json, "hostRelayKey"), DirectoryJson.Text(json, "relayAddress"));
        if (id.Length == 0 || key.Length == 0) throw new InvalidDataException("Invalid directory response.");
        return (id, key, relay.Length > 0 ? relay : DefaultRelayServer, (ushort)Math.Clamp(DirectoryJson.Int(json, "hostPeerId"), 1, 64));
    }

    /// <summary>At once when somebody comes or goes, else now and then. A host whose link broke has no lobby any more.</summary>
    void KeepHostedLobbyListed()
    {
        if (hostedLobbyId.Length == 0) return;
        if (!MultiplayerSession.IsHosting)
        {
            EndHostedLobby();
            return;
        }
        bool isPeriodic = MultiplayerSession.PeerListRevision == lastHostedPeerListRevision;
        if (isPeriodic && Time.RealNow < nextHeartbeat) return;
        lastHostedPeerListRevision = MultiplayerSession.PeerListRevision;
        nextHeartbeat = Time.RealNow + SecondsBetweenHeartbeats;
        SendHeartbeat("Lobby heartbeat failed");
        if (isPeriodic) MultiplayerSession.ResendHostScene();
    }

    /// <summary>Any thread.</summary>
    internal Task SendHeartbeat(string failure)
    {
        string id = hostedLobbyId;
        return AskAsHost(HttpMethod.Put, "", MiniJson.Serialize(new OrderedDictionary<string, object?>
        {
            ["players"] = MultiplayerSession.PlayerCount, ["map"] = MultiplayerSession.GetHostMapName(), ["peers"] = MultiplayerSession.PeerIds()
        }), static _ => { }, reason =>
        {
            LogInfo($"{failure}: {reason}");
            if (hostedLobbyId == id && reason.StartsWith("Directory request failed (HTTP 404)", StringComparison.Ordinal)) ReopenHostedLobby();
        });
    }

    /// <summary>
    /// The server was started anew, or has not heard of this host for long. Nobody finds his lobby any more, and its relay is closed to it;
    /// those whom direct links still hold together play on first. What fails here is tried again at the next heartbeat.
    /// </summary>
    void ReopenHostedLobby()
    {
        if (joinInProgress || !MultiplayerSession.IsHosting) return;
        if (MultiplayerSession.IsConnected)
        {
            status = "The lobby server has lost this lobby. It opens again when nobody else is here.";
            return;
        }
        CreateLobbyRequest request = DescribeHostedLobby(lobbySettings.Parse(MultiplayerSession.MaxPlayers), hostedLobbyDisplayName);
        string server = hostedLobbyServer;
        joinInProgress = true;
        Beside(() => DirectoryClient.HttpAt(server, HttpMethod.Post, "/v1/lobbies", request.ToJson()), answer =>
        {
            joinInProgress = false;
            if (!MultiplayerSession.IsHosting) return;
            (string id, string key, string relay, _) = ReadOpenedLobby(answer);
            MultiplayerSession.MoveLobby(id, key, relay);
            (hostedLobbyId, hostRelayKey) = (id, key);
            status = "The lobby server had lost this lobby. It is open again.";
        }, LobbyWasNotCreated);
    }

    CreateLobbyRequest DescribeHostedLobby(ParsedLobbySettings parsed, string name) => CreateLobbyRequest.Build(lobbySettings, parsed, name, playerName,
        MultiplayerSession.GetHostMapName(), MultiplayerSession.PlayerCount, hostedConnectionMode, MultiplayerSession.CreateSettingsPacket());

    /// <summary>Of the hosted lobby. A failure stands in the log: the session goes on without its directory.</summary>
    Task AskAsHost(HttpMethod method, string path, string? body, string failure) =>
        AskAsHost(method, path, body, static _ => { }, reason => LogInfo($"{failure}: {reason}"));

    Task AskAsHost(HttpMethod method, string path, string? body, Action<string> done, Action<string> failed)
    {
        (string server, string lobby, string authorization) = (hostedLobbyServer, $"/v1/lobbies/{Uri.EscapeDataString(hostedLobbyId)}", $"Bearer {hostRelayKey}");
        return Beside(() => DirectoryClient.HttpAt(server, method, lobby + path, body, authorization), done, failed);
    }

    void RemoveHostedPeer(ushort peer)
    {
        if (hostedLobbyId.Length > 0 && peer != 0) AskAsHost(HttpMethod.Delete, $"/peers/{peer}", null, "Lobby peer removal failed");
    }

    /// <summary>Takes the lobby off the list.</summary>
    Task EndHostedLobby()
    {
        if (hostedLobbyId.Length == 0) return Task.CompletedTask;
        headlessLobbyService.OnLobbyClosed();
        Task deleted = AskAsHost(HttpMethod.Delete, "", null, "Could not remove hosted lobby");
        hostedLobbyId = hostRelayKey = hostedLobbyServer = hostedLobbyDisplayName = "";
        lastHostedPeerListRevision = -1;
        return deleted;
    }

    /// <summary>What the host has changed holds from now on, and the list shows it.</summary>
    public void UpdateHostedLobby()
    {
        if (!MultiplayerSession.IsHosting)
        {
            status = "Create a lobby first.";
            return;
        }
        try
        {
            if (string.IsNullOrWhiteSpace(lobbyName)) lobbyName = "Lobby";
            ParsedLobbySettings parsed = lobbySettings.Parse(MultiplayerSession.MaxPlayers);
            if (!MultiplayerSession.UpdateHostSettings(lobbySettings, parsed))
            {
                status = "Could not update lobby settings.";
                return;
            }
            hostedLobbyDisplayName = lobbyName;
            status = "Lobby settings updated.";
            NoteAppliedLobbySettings(lobbySettings);
            if (hostedLobbyId.Length == 0) return;
            CreateLobbyRequest request = DescribeHostedLobby(parsed, lobbyName);
            status = "Updating on lobby server...";
            string id = hostedLobbyId;
            AskAsHost(HttpMethod.Put, "", request.ToJson(),
                _ => { if (hostedLobbyId == id) status = "Lobby settings updated."; },
                reason => { if (hostedLobbyId == id) LobbyWasNotUpdated(reason); });
        }
        catch (Exception error) { LobbyWasNotUpdated(error.Message); }
    }

    void LobbyWasNotUpdated(string reason)
    {
        LogInfo($"Could not update hosted lobby: {reason}");
        status = $"Could not update lobby server: {reason}";
    }

    public bool CanBanPlayers => MultiplayerSession.IsHosting && hostedLobbyId.Length > 0;

    /// <summary>The directory knows the player by name; where it does not, the one whom the host means is kicked.</summary>
    public void BanPlayerFromCommand(string name, ushort peer)
    {
        string body = MiniJson.Serialize(new OrderedDictionary<string, object?> { ["playerName"] = MultiplayerSession.FirstPlayerName(peer), ["durationMinutes"] = BanMinutes });
        AskAsHost(HttpMethod.Post, "/ban", body, answer =>
        {
            int banned = DirectoryJson.Int(DirectoryJson.Members(answer), "peerId");
            status = $"{name} was banned for {BanMinutes} minutes.";
            MultiplayerSession.KickPeer(banned == 0 ? peer : (ushort)Math.Clamp(banned, 1, 65_534), status);
        }, reason => status = $"Could not ban {name}: {reason}");
    }
}
