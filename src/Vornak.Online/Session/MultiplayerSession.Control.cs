/*
 * Turns packets about joining, names, pings and leaving into changes of the peer table and into
 * answers. A client's hello makes the host enter it and send back acceptance, scene, settings and
 * names; pings are echoed, averaged by whoever asked, and passed on to all by the host. Shared
 * state changes under statusLock, while packets are sent after it is released. A handler's result
 * tells whether the packet counts as a sign of life, so farewells, unusable names and add-on
 * packets give false.
 */
namespace Vornak.Online;

/// <summary>What the session itself does about packets, on the receiving thread.</summary>
public static partial class MultiplayerSession
{
    const long OldestPong = 30 * TimeSpan.TicksPerSecond;

    /// <summary>A client wants in: the host tells it all there is to know. One who says it again is told again.</summary>
    static bool ReceiveHello(ushort sender, ArraySegment<byte> payload)
    {
        string name = NormalizePlayerName(Read(payload, HelloPacket.Read).PlayerName);
        bool isKnown;
        lock (statusLock)
        {
            // With joins the code counts on getting a peer; calls without it must be ready for
            // null. The old HasJoined is read before it is set, so isKnown is false for the first
            // hello only.
            PeerState peer = TouchPeerLocked(sender, name, joins: true)!;
            (isKnown, peer.HasJoined) = (peer.HasJoined, true);
            // Queued inside the lock, as QueueCustomLevelTransfer demands: a newer level can't
            // slip in before this one.
            QueueCustomLevelTransfer(sender);
        }
        Send(new AcceptedPacket(LocalPlayerName), sender);
        SendHostScene(sender);
        Send(CreateSettingsPacket(), sender);
        SendPeerNames(sender);
        Send(new PeerNamePacket(sender, name), 0);
        SetStatus($"{name} is here.");
        // A repeated hello gets all the answers above again, but no second line in the chat.
        if (!isKnown) BroadcastSystemChat($"{name} joined the game.", yellow: true);
        return true;
    }

    static bool ReceiveAccepted(ushort sender, ArraySegment<byte> payload)
    {
        string name = NormalizePlayerName(Read(payload, AcceptedPacket.Read).PlayerName);
        lock (statusLock)
        {
            TouchPeerLocked(sender, name, joins: true);
            // The scene may have come first.
            if (lastReceivedHostScene == "") SetStatus("Connected to host. Receiving match scene...");
        }
        return true;
    }

    static bool ReceivePeerName(ushort sender, ArraySegment<byte> payload)
    {
        PeerNamePacket packet = Read(payload, PeerNamePacket.Read);
        if (packet.PeerId == 0 || string.IsNullOrWhiteSpace(packet.Name)) return false;
        lock (statusLock) TouchPeerLocked(packet.PeerId, packet.Name, joins: true);
        return true;
    }

    static bool ReceiveIdentity(ushort sender, ArraySegment<byte> payload)
    {
        IdentityPacket packet = Read(payload, IdentityPacket.Read);
        lock (statusLock)
        {
            // A sender without a peer entry is not added here. His identity still waits below,
            // where a later one takes the place of an earlier.
            if (TouchPeerLocked(sender, packet.Name) is { } peer) peer.CharacterPrefab = packet.Prefab;
            Waiting<IdentityPacket>.States[sender] = packet;
        }
        return true;
    }

    /// <summary>Somebody leaves, or the host tells that somebody has. It is never a sign of life.</summary>
    static bool ReceiveDisconnect(ushort sender, ArraySegment<byte> payload)
    {
        DisconnectPacket packet = Read(payload, DisconnectPacket.Read);
        bool fromHost = !isHost && sender == hostPeerId;
        // ClientClosed speaks of the sender himself. Any other reason speaks of packet.PeerId and
        // counts only when it comes from the host, so a host ignores it.
        if (packet.Reason == DisconnectReason.ClientClosed)
        {
            if (fromHost)
            {
                // Only the first farewell sets the time; repeated ones don't push it back. Nothing
                // is dropped here yet.
                lock (statusLock)
                    if (hostFarewellTicks == 0) hostFarewellTicks = Clock.Now;
                return false;
            }
            if (HasPeer(sender)) LetGo(sender, $"{PlayerName(sender)} left the lobby.");
        }
        else if (fromHost && packet.PeerId == localPeerId) wasSentAway = true;
        else if (fromHost && packet.PeerId != hostPeerId) DropPeer(packet.PeerId, $"{PlayerName(packet.PeerId)} left the lobby.");
        return false;
    }

    static bool ReceivePing(ushort sender, ArraySegment<byte> payload)
    {
        // The timestamp goes back unchanged, so the sender measures with his own clock alone and
        // the two clocks need not agree.
        Send(new PongPacket(Read(payload, PingPacket.Read).Timestamp), sender);
        return true;
    }

    /// <summary>Only the answer to the last ping counts; new values weigh a quarter.</summary>
    static bool ReceivePong(ushort sender, ArraySegment<byte> payload)
    {
        long sent = Read(payload, PongPacket.Read).Timestamp, latency = Clock.Now - sent;
        int ping;
        lock (statusLock)
        {
            // An answer that is late, doubled by a newer ping or out of range changes no value,
            // yet still shows that the sender is there.
            if (sent != pendingPingTicks || latency is < 0 or > OldestPong || !peers.TryGet(sender, out PeerState? peer)) return true;
            int sample = (int)Math.Min(latency / TimeSpan.TicksPerMillisecond, LongestPingMs);
            // A negative PingMs means that there is no value yet, so the first sample is taken
            // whole. After that 80 and a sample of 120 give (240 + 120) / 4 = 90.
            ping = peer.PingMs = peer.PingMs < 0 ? sample : (3 * peer.PingMs + sample) / 4;
        }
        if (isHost) Send(new HostPingPacket(sender, (ushort)ping), 0);
        return true;
    }

    /// <summary>Clients hear of each other's pings from the host, and so that they are still there.</summary>
    static bool ReceiveHostPing(ushort sender, ArraySegment<byte> payload)
    {
        HostPingPacket packet = Read(payload, HostPingPacket.Read);
        lock (statusLock)
        {
            // Without joins, so a ping about a player who gets no entry is passed over.
            if (TouchPeerLocked(packet.PeerId) is { } peer) peer.PingMs = packet.PingMs;
        }
        return true;
    }

    static bool ReceiveChat(ushort sender, ArraySegment<byte> payload)
    {
        ReceiveChat(sender, Read(payload, ChatPacket.Read));
        return true;
    }

    static bool ReceiveCustomLevelChunk(ushort sender, ArraySegment<byte> payload)
    {
        ReceiveCustomLevelChunk(Read(payload, CustomLevelPacket.Read));
        return true;
    }

    /// <summary>Add-ons look after their own peers.</summary>
    static bool ReceiveAddon(PacketType type, ushort sender, ArraySegment<byte> payload)
    {
        ReceiveAddonPacket(sender, new(type, payload));
        return false;
    }
}
