using Vornak.Online;

/// <summary>The list of lobbies, and the way into one.</summary>
public sealed partial class VornakMultiplayerPlugin
{
    /// <summary>Whoever sees no lobby at all waits for a friend's.</summary>
    const double SecondsBetweenRefreshes = 10, SecondsWithoutLobbies = 3;

    /// <summary>A lobby is being created or joined.</summary>
    bool joinInProgress;
    int lobbyRefreshVersion;
    bool isRefreshing;
    double nextRefresh;
    HashSet<string> askedDirectories = [];
    string joinedLobbyId = "";

    /// <summary>The chosen server did not answer when it was asked last.</summary>
    internal bool IsServerSilent { get; private set; }

    public List<LobbyInfo> lobbies = [];

    public bool CanJoinLobby => !joinInProgress && !MultiplayerSession.IsActive;

    /// <summary>Where the player is: in the lobby that he joined, or in his own.</summary>
    public string GetCurrentLobbyId() => joinedLobbyId.Length > 0 ? joinedLobbyId : hostedLobbyId;

    public string JoinedLobbyName => lobbies.Find(l => l.id == joinedLobbyId && !IsLobbyOnAnotherServer(l))?.name ?? "Current lobby";

    public bool IsLobbyOnAnotherServer(LobbyInfo lobby) => !lobby.server.Equals(CurrentDirectory, StringComparison.OrdinalIgnoreCase);

    /// <summary>Without a password the player is asked for it, where one is needed.</summary>
    public void JoinLobby(LobbyInfo lobby, string? password = null)
    {
        if (!CanJoinLobby) return;
        if (lobby.hasPassword && password == null && Get<MultiplayerLobbyUi>() is { } window)
        {
            window.ShowPasswordDialog(lobby, "");
            return;
        }
        joinInProgress = true;
        if (IsLobbyOnAnotherServer(lobby)) UseDirectory(lobby.server);
        status = "Joining lobby...";
        string body = MiniJson.Serialize(new OrderedDictionary<string, object?>
        {
            ["password"] = password ?? "", ["playerName"] = playerName, ["modVersion"] = PluginVersion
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
        if (!reason.StartsWith("Incorrect password.", StringComparison.Ordinal)) return;
        lobby.hasPassword = true;
        Get<MultiplayerLobbyUi>()?.ShowPasswordDialog(lobby, reason);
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
            (ushort)Math.Clamp(DirectoryJson.Int(json, "hostPeerId"), 1, 64), DirectoryJson.Int(json, "maxPlayers"), mode, out string error);
        joinInProgress = false;
        joinedLobbyId = isConnected ? id : "";
        ForgetReceivedLevel();
        status = isConnected ? $"Connecting via {mode} through UDP relay {relay}..." : error;
    }

    public void RefreshLobbies()
    {
        status = "Refreshing lobbies...";
        AskForLobbies(isAsked: true);
    }

    /// <summary>While somebody looks at the list. The status line speaks only of what the player has done himself.</summary>
    internal void KeepLobbyListFresh()
    {
        if (!isRefreshing && CanJoinLobby && Time.UnscaledNow >= nextRefresh) AskForLobbies(isAsked: false);
    }

    /// <summary>The lobby that has just ended is still listed.</summary>
    internal void RefreshLobbyListSoon() => nextRefresh = Time.UnscaledNow + 1;

    /// <summary>Asks all known directories at once. Answers to an older question are not shown.</summary>
    /// <param name="isAsked">By the player, who is told what comes of it. Other directories than last time are looked for only then.</param>
    void AskForLobbies(bool isAsked)
    {
        int version = ++lobbyRefreshVersion;
        string own = CurrentDirectory;
        string[] known = isAsked || askedDirectories.Count == 0 ? [.. servers.Select(static s => s.address), own] : [.. askedDirectories];
        isRefreshing = true;
        Beside(() => AskAllDirectories(known, version, isAsked), silent =>
        {
            if (version != lobbyRefreshVersion) return;
            EndRefresh();
            IsServerSilent = silent.Contains(own, StringComparer.OrdinalIgnoreCase);
            ListLobbies(lobbies.Where(l => !silent.Contains(l.server, StringComparer.OrdinalIgnoreCase)));
            if (isAsked) status = IsServerSilent ? $"{Unavailable}{string.Join(", ", silent)}" : FoundLobbies;
            // A server may answer again.
            else if (status.StartsWith("Found ", StringComparison.Ordinal) || !IsServerSilent && status.StartsWith(Unavailable, StringComparison.Ordinal)) status = FoundLobbies;
        }, reason =>
        {
            EndRefresh();
            status = $"Could not refresh lobbies: {reason}";
        });
    }

    const string Unavailable = "Unavailable servers: ";

    string FoundLobbies => $"Found {lobbies.Count} lobby(ies).";

    void EndRefresh() => (isRefreshing, nextRefresh) = (false, Time.UnscaledNow + (lobbies.Count > 0 ? SecondsBetweenRefreshes : SecondsWithoutLobbies));

    /// <summary>The list is another one only if something in it has changed.</summary>
    void ListLobbies(IEnumerable<LobbyInfo> open)
    {
        List<LobbyInfo> sorted = [.. open.OrderBy(static l => l.name, StringComparer.OrdinalIgnoreCase)];
        if (!sorted.SequenceEqual(lobbies)) lobbies = sorted;
    }

    /// <summary>Returns those that did not answer.</summary>
    async Task<List<string>> AskAllDirectories(string[] known, int version, bool isAsked)
    {
        try
        {
            if (isAsked) known = [.. known, .. (await DownloadServerList()).Select(static s => s.address)];
        }
        catch (Exception error) { LogInfo($"Could not refresh server catalog: {error.Message}"); }
        HashSet<string> directories = new(StringComparer.OrdinalIgnoreCase);
        foreach (string address in known)
            if (TryNormalizeServerAddress(address, out string normalized)) directories.Add(normalized);
        RunOnMainThread(() =>
        {
            if (version != lobbyRefreshVersion) return;
            askedDirectories = directories;
            ListLobbies(lobbies.Where(l => directories.Contains(l.server)));
        });
        string?[] silent = await Task.WhenAll(directories.Select(async directory => await AskDirectory(directory, version, isAsked) ? null : directory));
        return [.. silent.OfType<string>()];
    }

    async Task<bool> AskDirectory(string directory, int version, bool isAsked)
    {
        try
        {
            List<LobbyInfo> found = DirectoryJson.ParseAndSortLobbies(await DirectoryClient.HttpAt(directory, HttpMethod.Get, "/v1/lobbies"));
            foreach (LobbyInfo lobby in found) lobby.server = directory;
            RunOnMainThread(() =>
            {
                if (version == lobbyRefreshVersion) ListLobbies(lobbies.Where(l => !l.server.Equals(directory, StringComparison.OrdinalIgnoreCase)).Concat(found));
            });
            return true;
        }
        catch (Exception error)
        {
            if (isAsked) LogInfo($"Lobby server unavailable ({directory}): {error.Message}");
            return false;
        }
    }
}
