using System.Net.NetworkInformation;
using System.Text;
using System.Text.RegularExpressions;
using Vornak.Online;

/// <summary>Which directory is asked, and which there are.</summary>
public sealed partial class VornakMultiplayerPlugin
{
    const int PingMilliseconds = 1500, MostCharactersOfAddress = 255, MostBytesOfServerList = 1 << 20;

    /// <summary>A lobby server on this machine, as it begins without being told anything.</summary>
    public static string DefaultDirectory { get; set; } = "http://localhost:8080";
    public static string DefaultRelayServer { get; set; } = "udp://localhost:27015";

    /// <summary>Other lobby servers; levels that players share, a list of the files beside them, their pictures and names, and where to share one. They lie at the lobby server where no other is named.</summary>
    public static string ServersUrl { get; set; } = "servers.json";
    public static string CustomLevelsUrl { get; set; } = "Levels.json";
    public static string LevelCoverListUrl { get; set; } = "files.json";
    public static string LevelCoversUrl { get; set; } = "Images/";
    public static string LevelHashesUrl { get; set; } = "hashes.txt";
    public static string LevelCodesPage { get; set; } = "levels.html";

    public List<ServerInfo> servers = [];
    public bool serverListLoading;
    public string serverListError = "";

    /// <summary>As the player sees and edits it.</summary>
    public string lobbyServerAddress = "";

    string CurrentDirectory => masterUrl.Value.TrimEnd('/');
    internal string ServerAddress => masterUrl.Value;

    /// <summary>The machine on which it runs, and whatever else belongs to that server.</summary>
    internal string DirectoryHost => new Uri(CurrentDirectory).Host;

    /// <summary>Of a file that lies at the lobby server, unless it names its own.</summary>
    internal string AddressOf(string file) => new Uri(new Uri(CurrentDirectory + "/"), file).AbsoluteUri;

    /// <summary>Scheme, host and port; a bare name is taken for a safe address.</summary>
    public static bool TryNormalizeServerAddress(string? value, out string normalized)
    {
        normalized = "";
        if (string.IsNullOrWhiteSpace(value)) return false;
        string text = value.Trim();
        if (!text.Contains("://", StringComparison.Ordinal)) text = $"https://{text}";
        if (!Uri.TryCreate(text, UriKind.Absolute, out Uri? address) || address.Scheme is not ("http" or "https") || address.Host.Length == 0) return false;
        normalized = $"{address.Scheme}://{HostAndPort(address)}";
        return true;
    }

    public static string DisplayServerAddress(string value)
    {
        if (!Uri.TryCreate(value, UriKind.Absolute, out Uri? address)) return value;
        return address.Scheme == "https" ? HostAndPort(address) : $"{address.Scheme}://{HostAndPort(address)}";
    }

    static string HostAndPort(Uri address) => address.IsDefaultPort ? address.Host : $"{address.Host}:{address.Port}";

    public void ConnectLobbyServer()
    {
        if (MultiplayerSession.IsHosting)
        {
            status = "Close the hosted lobby before changing lobby server.";
            lobbyServerAddress = DisplayServerAddress(masterUrl.Value);
            return;
        }
        if (!TryNormalizeServerAddress(WithScheme(lobbyServerAddress.Trim()), out string address))
        {
            status = "Invalid lobby server address.";
            return;
        }
        UseDirectory(address);
        RefreshLobbies();
        status = $"Connecting to lobby server {lobbyServerAddress}...";
    }

    /// <summary>The player has written another address and turns to something else: to a lobby of his own, perhaps.</summary>
    internal void FollowLobbyServer()
    {
        if (lobbyServerAddress != DisplayServerAddress(masterUrl.Value)) ConnectLobbyServer();
    }

    /// <summary>A friend's machine has a number and no certificate.</summary>
    static string WithScheme(string address) => !address.Contains("://", StringComparison.Ordinal)
        && Uri.TryCreate($"http://{address}", UriKind.Absolute, out Uri? plain) && (plain.IsLoopback || plain.HostNameType != UriHostNameType.Dns) ? plain.OriginalString : address;

    /// <summary>What a friend has sent: the address, perhaps with words around it.</summary>
    public void PasteLobbyServer()
    {
        string? address = Clipboard.Text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries)
            .OrderByDescending(static word => word.Contains("://", StringComparison.Ordinal)).FirstOrDefault(static word => word.Contains('.') || word.Contains(':'));
        if (address == null || address.Length > MostCharactersOfAddress) status = "Copy the address of a lobby server first.";
        else SelectLobbyServer(address);
    }

    public void SelectLobbyServer(string? address)
    {
        lobbyServerAddress = address ?? "";
        ConnectLobbyServer();
    }

    internal void UseDirectory(string address)
    {
        masterUrl.Value = address;
        lobbyServerAddress = DisplayServerAddress(address);
        Config.Save();
    }

    public void RefreshServerList()
    {
        if (serverListLoading) return;
        serverListLoading = true;
        serverListError = "";
        Beside(async () =>
        {
            List<ServerInfo> listed = await DownloadServerList();
            if (listed.Count == 0) throw new InvalidDataException("The server list is empty.");
            return listed.ConvertAll(static s => s with { pingMs = MeasureServerPing(s.address) });
        }, listed => (servers, serverListLoading) = (listed, false), reason => (serverListError, serverListLoading) = (reason, false));
    }

    async Task<List<ServerInfo>> DownloadServerList() =>
        ParseServerList(Encoding.UTF8.GetString(await DirectoryClient.Download(AddressOf(ServersUrl), MostBytesOfServerList)));

    [GeneratedRegex("""\{\s*"address"\s*:\s*"((?:\\.|[^"\\])*)"\s*,\s*"location"\s*:\s*"((?:\\.|[^"\\])*)"\s*\}""")]
    private static partial Regex ListedServer();

    /// <summary>Each server once, whatever else the text holds.</summary>
    public static List<ServerInfo> ParseServerList(string text) => [.. ListedServer().Matches(text)
        .Select(static m => new ServerInfo(Regex.Unescape(m.Groups[1].Value).Trim(), Regex.Unescape(m.Groups[2].Value).Trim()))
        .Where(static s => s.address.Length > 0)
        .DistinctBy(static s => s.address, StringComparer.OrdinalIgnoreCase)
        .Select(static s => s.location.Length > 0 ? s : s with { location = "Unknown location" })];

    /// <summary>In milliseconds. Takes a second and a half where nobody answers.</summary>
    static int MeasureServerPing(string address)
    {
        try
        {
            using Ping ping = new();
            PingReply reply = ping.Send(address, PingMilliseconds);
            return reply.Status == IPStatus.Success ? (int)reply.RoundtripTime : -1;
        }
        catch (Exception error) when (error is PingException or ArgumentException or PlatformNotSupportedException) { return -1; }
    }
}
