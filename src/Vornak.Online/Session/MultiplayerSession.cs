using System.Diagnostics;
using System.Net.Sockets;

namespace Vornak.Online;

/// <summary>
/// The one session of this game, as its host or as a client. All of the game reaches the others through it. Three threads work here:
/// the main one, which plays; one that receives; one that sends. What they share is kept under <see cref="statusLock"/>, which nobody
/// holds while he sends a datagram.
/// </summary>
public static partial class MultiplayerSession
{
    const int MostNameCharacters = 32;

    static readonly Lock statusLock = new();

    /// <summary>Nothing while no session is open. A thread that serves another one than this has nothing more to say.</summary>
    internal static volatile RelayLink? link;
    static volatile bool isHost;

    static string localPlayerName = DefaultName, status = "";
    static ushort localPeerId, hostPeerId;
    static int maxPlayers = 2;
    static ConnectionMode connectionMode;
    static bool hostDisconnectPending;

    const string DefaultName = "Player";

    public static string LobbyId { get; private set; } = "";

    public static bool IsActive => link != null;
    public static bool IsHosting => isHost && link != null;
    public static bool IsHost => IsHosting;

    /// <summary>Somebody else is here.</summary>
    public static bool IsConnected
    {
        get { lock (statusLock) return link != null && peers.Count > 0; }
    }

    public static bool IsInLobby => IsHosting || IsConnected;

    /// <summary>In the lobby of somebody else, who has let this player in.</summary>
    public static bool IsGuest => IsConnected && !IsHosting;

    /// <summary>The others learn a new one with the player's character.</summary>
    public static string LocalPlayerName
    {
        get { lock (statusLock) return localPlayerName; }
        set { lock (statusLock) localPlayerName = NormalizePlayerName(value); }
    }

    public static ushort LocalPeerId
    {
        get { lock (statusLock) return localPeerId; }
    }

    public static ushort HostPeerId
    {
        get { lock (statusLock) return hostPeerId; }
    }

    public static int MaxPlayers
    {
        get { lock (statusLock) return maxPlayers; }
    }

    public static int PlayerCount
    {
        get { lock (statusLock) return peers.Count + 1; }
    }

    /// <summary>The newest thing to tell the player; the lobby shows it.</summary>
    public static void SetStatus(string text)
    {
        lock (statusLock) status = text;
    }

    public static bool TryTakeStatus(out string text)
    {
        lock (statusLock)
        {
            (text, status) = (status, "");
            return text != "";
        }
    }

    /// <summary>Once after the host was lost.</summary>
    public static bool TryTakeHostDisconnected()
    {
        lock (statusLock)
        {
            bool lost = hostDisconnectPending;
            hostDisconnectPending = false;
            return lost;
        }
    }

    /// <summary>Opens the lobby that the directory has made. Waits for the relay for up to 5 s, and fails with what went wrong.</summary>
    public static void StartHost(string lobbyId, string relayKey, string relayAddress, LobbySettings settings, ParsedLobbySettings parsed, string playerName, ushort assignedPeerId)
    {
        ushort id = assignedPeerId == 0 ? (ushort)1 : assignedPeerId;
        Prepare(playerName, id, id, parsed.MaxPlayers, settings.ConnectionMode);
        RelayLink opened = RelayLink.Open(relayAddress, lobbyId, relayKey, LocalPeerId, FindRoute, CountSent);
        try
        {
            VornTuner.Reset();
            ApplyHostSettings(settings, parsed, updating: false);
            LobbySettingsReceived = true;
            RefreshHostBrutalMode();
        }
        catch
        {
            opened.Dispose();
            throw;
        }
        Begin(opened, lobbyId, asHost: true);
        VornakMultiplayerPlugin.LogInfo($"Host connected to UDP relay {relayAddress} for lobby {lobbyId}.");
    }

    /// <summary>The host, alone in a lobby that the directory has lost, goes on in another one, with the same scene, level and rules.</summary>
    public static void MoveLobby(string lobbyId, string relayKey, string relayAddress)
    {
        RelayLink opened = RelayLink.Open(relayAddress, lobbyId, relayKey, LocalPeerId, FindRoute, CountSent);
        Close();
        Begin(opened, lobbyId, asHost: true);
    }

    /// <summary>Joins a lobby. Waits for the relay for up to 5 s; false with the reason when that fails.</summary>
    public static bool Connect(string relayAddress, string lobbyId, string relayKey, string playerName, ushort assignedPeerId, ushort assignedHostPeerId,
        int lobbyMaxPlayers, ConnectionMode mode, out string error)
    {
        error = "";
        try
        {
            Prepare(playerName, assignedPeerId, assignedHostPeerId == 0 ? (ushort)1 : assignedHostPeerId, lobbyMaxPlayers, mode);
            ResetSettings(joining: true);
            RelayLink opened = RelayLink.Open(relayAddress, lobbyId, relayKey, LocalPeerId, FindRoute, CountSent);
            Begin(opened, lobbyId, asHost: false);
            if (mode == ConnectionMode.Relay) SendInitialHello();
            VornakMultiplayerPlugin.LogInfo($"UDP relay handshake sent to {relayAddress}.");
            return true;
        }
        catch (Exception failure)
        {
            Close();
            error = $"UDP connection failed: {failure.Message}";
            VornakMultiplayerPlugin.LogInfo(error);
            return false;
        }
    }

    /// <summary>Leaves whatever is open and forgets it.</summary>
    static void Prepare(string playerName, ushort ownId, ushort hostId, int mostPlayers, ConnectionMode mode)
    {
        Close();
        ResetNetworkStats();
        lock (statusLock)
        {
            ForgetLobby();
            localPlayerName = NormalizePlayerName(playerName);
            (localPeerId, hostPeerId) = (ownId, hostId);
            maxPlayers = (int)SettingRange.MaxPlayers.Keep(mostPlayers);
            connectionMode = mode;
        }
    }

    static void Begin(RelayLink opened, string lobbyId, bool asHost)
    {
        lock (statusLock)
        {
            isHost = asHost;
            LobbyId = lobbyId;
            connectStarted = Clock.Now;
            helloSent = asHost;
            relayFallback = connectionMode == ConnectionMode.Relay;
            link = opened;
        }
        if (connectionMode != ConnectionMode.Relay) EnableP2P(opened);
        // Threads of their own: a pool that is busy would hold up acknowledgements.
        new Thread(() => SendLoop(opened)) { Name = "Vornak UDP sender", IsBackground = true, Priority = ThreadPriority.AboveNormal }.Start();
        new Thread(() => Receive(opened)) { Name = "Vornak UDP receiver", IsBackground = true, Priority = ThreadPriority.AboveNormal }.Start();
    }

    /// <summary>Leaves the session, and says so.</summary>
    public static void Shutdown()
    {
        SendGoodbye(DisconnectPacket.ClientClosed(), isHost ? (ushort)0 : HostPeerId);
        Close();
        ResetSettings(joining: false);
        lock (statusLock)
        {
            ForgetLobby();
            maxPlayers = 2;
        }
    }

    /// <summary>Past the queue, which may end with the session. Nobody repeats it later, and whoever misses it waits for 30 s.</summary>
    static void SendGoodbye(DisconnectPacket packet, ushort target)
    {
        if (link is not { } open) return;
        try
        {
            for (int copies = 0; copies < 3; copies++) open.Sender.SendPastQueue(new(packet.Type, packet.Settings, target, PacketCodec.Encode(packet), true));
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { }
    }

    /// <summary>Ends the session's line; its threads end with it. True if it was this one that is open.</summary>
    static bool Close(RelayLink? only = null)
    {
        RelayLink? closing;
        lock (statusLock)
        {
            closing = link;
            if (closing == null || only != null && only != closing) return false;
            link = null;
            isHost = false;
            p2pPeers.Clear();
            ClearAddons();
        }
        closing.Dispose();
        return true;
    }

    /// <summary>What belongs to one lobby only. The caller holds the lock.</summary>
    static void ForgetLobby()
    {
        Debug.Assert(statusLock.IsHeldByCurrentThread);
        peers.Clear();
        peerListRevision++;
        ClearPeerQueuesLocked();
        ForgetScenes();
        disconnectedPeers.Clear();
        departedPeers.Clear();
        hostDisconnectPending = false;
        hostFarewellTicks = 0;
        wasSentAway = false;
        nextPingTicks = pendingPingTicks = 0;
    }

    /// <summary>The line is dead, or the host is gone. A client then has no lobby any more.</summary>
    static void DropRelay(RelayLink dropped, bool hostLeft, string message)
    {
        if (!Close(dropped)) return;
        lock (statusLock)
        {
            peers.Clear();
            peerListRevision++;
            ClearPeerQueuesLocked();
            status = message;
            if (!hostLeft) return;
            hostDisconnectPending = true;
            ForgetHostRules();
        }
    }

    public static string NormalizePlayerName(string? value)
    {
        if (string.IsNullOrWhiteSpace(value)) return DefaultName;
        value = value.Replace('\r', ' ').Replace('\n', ' ').Trim();
        return value.Length > MostNameCharacters ? value[..MostNameCharacters] : value;
    }
}
