using Vornak.Online;

/// <summary>The list of lobbies, and the way into one.</summary>
public sealed partial class VornakMultiplayerPlugin
{
    /// <summary>A lobby is being created or joined.</summary>
    bool joinInProgress;
    int lobbyRefreshVersion;
    string joinedLobbyId = "";

    public List<LobbyInfo> lobbies = [];

    public bool CanJoinLobby => !joinInProgress && !MultiplayerSession.IsActive;

    /// <summary>Where the player is: in the lobby that he joined, or in his own.</summary>
    public string GetCurrentLobbyId() => joinedLobbyId.Length > 0 ? joinedLobbyId : hostedLobbyId;

    public string JoinedLobbyName => lobbies.Find(l => l.id == joinedLobbyId && !IsLobbyOnAnotherServer(l))?.name ?? "Current lobby";

    public bool IsLobbyOnAnotherServer(LobbyInfo lobby) => !lobby.server.Equals(CurrentDirectory, StringComparison.OrdinalIgnoreCase);

    public void JoinLobby(LobbyInfo lobby, string password = "")
    {
        if (!CanJoinLobby) return;
        joinInProgress = true;
        if (IsLobbyOnAnotherServer(lobby)) UseDirectory(lobby.server);
        status = "Joining lobby...";
        string body = MiniJson.Serialize(new OrderedDictionary<string, object?>
        {
            ["password"] = password, ["playerName"] = playerName, ["modVersion"] = PluginVersion
        });
        Beside(() => DirectoryClient.HttpAt(lobby.server, HttpMethod.Post, $"/v1/lobbies/{Uri.EscapeDataString(lobby.id)}/join", body),
            answer => EnterLobby(lobby, answer), reason => LobbyWasNotJoined(lobby, reason));
    }

    /// <summary>By the id alone, as an invitation names it. Any thread.</summary>
    public void JoinLobby(string lobbyId) => RunOnMainThread(() =>
        JoinLobby(lobbies.Find(l => l.id == lobbyId && !IsLobbyOnAnotherServer(l)) ?? new() { id = lobbyId, server = CurrentDirectory }));

    void LobbyWasNotJoined(LobbyInfo lobby, string failure)
    {
        joinInProgress = false;
        string reason = DirectoryJson.GetDirectoryErrorMessage(failure);
        status = $"Could not join lobby: {reason}";
        if (reason.StartsWith("Incorrect password.", StringComparison.Ordinal)) lobby.hasPassword = true;
    }

    void EnterLobby(LobbyInfo lobby, string answer)
    {
        IDictionary<string, object?> json;
        string id, key;
        try
        {
            json = DirectoryJson.Members(answer);
            (id, key) = (DirectoryJson.Text(json, "id"), DirectoryJson.Text(json, "relayKey"));
            if (id.Length == 0 || key.Length == 0) throw new FormatException("Invalid directory response.");
        }
        catch (FormatException invalid)
        {
            LobbyWasNotJoined(lobby, invalid.Message);
            return;
        }
        string relay = DirectoryJson.Text(json, "relayAddress"), modeName = DirectoryJson.Text(json, "connectionMode");
        if (relay.Length == 0) relay = DefaultRelayServer;
        ConnectionMode mode = modeName.Length > 0 ? DirectoryJson.Mode(modeName) : lobby.connectionMode;
        MultiplayerHud.Instance?.ResetChat();
        bool isConnected = MultiplayerSession.Connect(relay, id, key, playerName, (ushort)Math.Clamp(DirectoryJson.Int(json, "peerId"), 2, 64),
            (ushort)Math.Clamp(DirectoryJson.Int(json, "hostPeerId"), 1, 64), Math.Clamp(DirectoryJson.Int(json, "maxPlayers"), 2, 64), mode, out string error);
        joinInProgress = false;
        joinedLobbyId = isConnected ? id : "";
        ForgetReceivedLevel();
        status = isConnected ? $"Connecting via {mode} through UDP relay {relay}..." : error;
    }

    /// <summary>Asks all known directories at once. Answers to an older question are not shown.</summary>
    public void RefreshLobbies()
    {
        int version = ++lobbyRefreshVersion;
        string[] known = [.. servers.Select(static s => s.address), CurrentDirectory];
        lobbies = [];
        status = "Refreshing lobbies...";
        Beside(() => AskAllDirectories(known, version), failures =>
        {
            if (version == lobbyRefreshVersion) status = $"Found {lobbies.Count} lobby(ies).{(failures > 0 ? $" Unavailable servers: {failures}." : "")}";
        }, reason => status = $"Could not refresh lobbies: {reason}");
    }

    /// <summary>Returns how many did not answer.</summary>
    async Task<int> AskAllDirectories(string[] known, int version)
    {
        try { known = [.. known, .. ParseServerList(await DirectoryClient.Download(ServersUrl)).Select(static s => s.address)]; }
        catch (Exception error) { LogInfo($"Could not refresh server catalog: {error.Message}"); }
        HashSet<string> directories = new(StringComparer.OrdinalIgnoreCase);
        foreach (string address in known)
            if (TryNormalizeServerAddress(address, out string normalized)) directories.Add(normalized);
        bool[] answered = await Task.WhenAll(directories.Select(directory => AskDirectory(directory, version)));
        return answered.Count(static a => !a);
    }

    async Task<bool> AskDirectory(string directory, int version)
    {
        try
        {
            List<LobbyInfo> found = DirectoryJson.ParseAndSortLobbies(await DirectoryClient.HttpAt(directory, HttpMethod.Get, "/v1/lobbies"));
            foreach (LobbyInfo lobby in found) lobby.server = directory;
            RunOnMainThread(() =>
            {
                if (version != lobbyRefreshVersion) return;
                lobbies = [.. lobbies.Concat(found).OrderBy(static l => l.name, StringComparer.OrdinalIgnoreCase)];
                status = $"Found {lobbies.Count} lobby(ies). Refreshing...";
            });
            return true;
        }
        catch (Exception error)
        {
            LogInfo($"Lobby server unavailable ({directory}): {error.Message}");
            return false;
        }
    }
}
