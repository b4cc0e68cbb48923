namespace Vornak.Online;

/// <summary>Who is here: how players come, are told of each other, measured, and go.</summary>
public static partial class MultiplayerSession
{
    const long PeerTimeoutTicks = 30 * TimeSpan.TicksPerSecond, NoticedSilenceTicks = 4 * TimeSpan.TicksPerSecond, PingTicks = TimeSpan.TicksPerSecond;

    /// <summary>By then the relay has cut a kicked player off, and the next one may have his id.</summary>
    const long BlockedTicks = 60 * TimeSpan.TicksPerSecond;

    /// <summary>What one who left has sent before may still come so long.</summary>
    const long FarewellTicks = 5 * TimeSpan.TicksPerSecond;

    const int LongestPingMs = 9999;

    static readonly PeerRegistry peers = new();
    static readonly Queue<ushort> disconnectedPeers = new();
    static readonly Dictionary<ushort, long> blockedPeers = [], departedPeers = [];
    static int peerListRevision;
    static long nextPingTicks, pendingPingTicks, connectStarted;
    static bool helloSent;

    /// <summary>When the host said that it is over; 0 before.</summary>
    static long hostFarewellTicks;

    /// <summary>The host tells everybody that this player leaves.</summary>
    static volatile bool wasSentAway;

    /// <summary>Both are sent at once, and either may come first.</summary>
    const long ReasonTicks = TimeSpan.TicksPerSecond / 4;

    /// <summary>Changes whenever somebody comes or goes.</summary>
    public static int PeerListRevision
    {
        get { lock (statusLock) return peerListRevision; }
    }

    /// <summary>To the host and back; -1 for the host himself and until it was measured.</summary>
    public static int PingMs => PeerPing(HostPeerId);

    public static bool HasPeer(ushort id)
    {
        lock (statusLock) return peers.Contains(id);
    }

    public static ushort[] PeerIds()
    {
        lock (statusLock) return peers.Ids();
    }

    public static string PlayerName(ushort id)
    {
        lock (statusLock) return id == localPeerId ? localPlayerName : peers.TryGet(id, out PeerState? peer) ? peer.Name : DefaultName;
    }

    /// <summary>The one under which he came.</summary>
    public static string FirstPlayerName(ushort id)
    {
        lock (statusLock) return peers.TryGet(id, out PeerState? peer) ? peer.FirstName : DefaultName;
    }

    /// <summary>The template of the character that this player has chosen; empty while it is not known.</summary>
    public static string PeerCharacterPrefab(ushort id)
    {
        lock (statusLock) return peers.TryGet(id, out PeerState? peer) ? peer.CharacterPrefab : "";
    }

    public static int PeerPing(ushort id)
    {
        lock (statusLock) return peers.TryGet(id, out PeerState? peer) ? peer.PingMs : -1;
    }

    /// <summary>
    /// On a client whose host has said nothing for a while: how long he still has. A living one answers each second, also while he loads.
    /// </summary>
    internal static int? SecondsLeftForHost(long now)
    {
        lock (statusLock)
        {
            if (isHost || link == null || !peers.TryGet(hostPeerId, out PeerState? host)) return null;
            long silence = now - host.LastPacketTicks;
            return silence < NoticedSilenceTicks ? null : (int)Math.Max(0, (PeerTimeoutTicks - silence) / TimeSpan.TicksPerSecond);
        }
    }

    /// <summary>On the host: players who have gone since the last call.</summary>
    public static bool TryTakePeerDisconnected(out ushort id)
    {
        lock (statusLock) return disconnectedPeers.TryDequeue(out id);
    }

    /// <summary>
    /// A peer was heard. The caller holds the lock. Whoever is not known is from now on, except one who has just left: what he sent
    /// before is still coming in.
    /// </summary>
    /// <param name="joins">He says hello, or the host does for him.</param>
    static PeerState? TouchPeerLocked(ushort id, string name = "", bool joins = false)
    {
        if (id == 0 || id == localPeerId) return null;
        long now = Clock.Now;
        if (!peers.Contains(id))
        {
            if (!joins && HasLeft(id)) return null;
            departedPeers.Remove(id);
            news.Add(new(id, null, Came: true));
            peerListRevision++;
        }
        PeerState peer = peers.Touch(id, now);
        if (name == "") return peer;
        peer.Name = NormalizePlayerName(name);
        if (peer.FirstName == "") peer.FirstName = peer.Name;
        return peer;
    }

    /// <summary>Just now: what he sent before is still coming in.</summary>
    static bool HasLeft(ushort id)
    {
        lock (statusLock) return !peers.Contains(id) && departedPeers.TryGetValue(id, out long left) && Clock.Now - left < FarewellTicks;
    }

    static void SendInitialHello()
    {
        if (helloSent) return;
        helloSent = true;
        Send(new HelloPacket(LocalPlayerName), HostPeerId, true);
    }

    /// <summary>But not of whoever is let go now, since he has come again: his name would arrive after his farewell, and he would stay.</summary>
    static void SendPeerNames(ushort target)
    {
        List<PeerNamePacket> names = [new(LocalPeerId, LocalPlayerName)];
        lock (statusLock)
        {
            foreach ((ushort id, PeerState peer) in peers)
                if (!peers.HasComeAgain(peer)) names.Add(new(id, peer.Name));
        }
        foreach (PeerNamePacket name in names) Send(name, target);
    }

    /// <summary>Once a frame: keeps the line open, finds direct paths, measures them, and lets go of whoever is silent.</summary>
    public static void UpdateConnection() => UpdateConnection(Clock.Now);

    internal static void UpdateConnection(long now)
    {
        if (link is not { } open) return;
        UpdateP2PConnection(open, now);
        UpdatePing(now);
        ushort silent = 0;
        string? hostLost;
        lock (statusLock)
        {
            foreach ((ushort id, PeerState peer) in peers)
                if (now - peer.LastPacketTicks > PeerTimeoutTicks || (isHost && peers.HasComeAgain(peer))) silent = id;
            long hostHeard = peers.TryGet(hostPeerId, out PeerState? host) ? host.LastPacketTicks : connectStarted;
            hostLost = hostFarewellTicks != 0 && wasSentAway ? "You were removed from the lobby."
                : hostFarewellTicks != 0 && now - hostFarewellTicks > ReasonTicks ? "Host closed the lobby."
                : !isHost && now - hostHeard > PeerTimeoutTicks ? "Host connection timed out."
                : null;
        }
        if (hostLost != null) DropRelay(open, hostLeft: true, hostLost);
        else if (silent != 0) LetGo(silent, $"{PlayerName(silent)} timed out.");
    }

    /// <summary>The host tells everybody.</summary>
    static void LetGo(ushort id, string message)
    {
        if (isHost) SendGoodbye(DisconnectPacket.PeerLeft(id), 0);
        DropPeer(id, message);
    }

    static void UpdatePing(long now)
    {
        ushort[] targets;
        lock (statusLock)
        {
            if (now < nextPingTicks) return;
            nextPingTicks = now + PingTicks;
            pendingPingTicks = now;
            targets = isHost ? peers.Ids() : [hostPeerId];
        }
        foreach (ushort target in targets) Send(new PingPacket(now), target);
    }

    /// <summary>Somebody has gone. Nothing of him stays: the next player may get his id.</summary>
    static void DropPeer(ushort id, string message)
    {
        PeerState? peer;
        bool isBack;
        lock (statusLock)
        {
            ForgetAddonPeer(id);
            p2pPeers.Remove(id);
            if (!peers.Remove(id, out peer)) return;
            isBack = peers.HasComeAgain(peer);
            peerListRevision++;
            LobbyMemory.ForgetPeer(id);
            receivedChatIds.RemoveAll(key => key.Sender == id);
            departedPeers[id] = Clock.Now;
            news.Add(new(id, null));
            if (isHost) disconnectedPeers.Enqueue(id);
            status = message;
        }
        link?.RemovePeer(id);
        if (peer.HasJoined && !isBack) BroadcastSystemChat($"{peer.Name} left the game.", yellow: true);
    }

    /// <summary>On the host: this player leaves, and is not heard again.</summary>
    public static void KickPeer(ushort id, string message)
    {
        if (!IsHosting || id == 0 || id == LocalPeerId) return;
        lock (statusLock) blockedPeers[id] = Clock.Now + BlockedTicks;
        LetGo(id, message);
        SendGoodbye(DisconnectPacket.ClientClosed(), id);
    }

    static bool IsBlocked(ushort id)
    {
        lock (statusLock) return isHost && blockedPeers.TryGetValue(id, out long until) && Clock.Now < until;
    }
}
