/*
 * Builds direct UDP paths between players while the relay goes on as the way to arrange them.
 * EnableP2P asks the relay for addresses, RegisterCandidate and TryAcceptLocalCandidate enter them
 * in p2pPeers, and SendDirectProbe knocks there. TryAcceptDirectPacket marks a peer as connected
 * once a datagram with the right key comes from a fitting place. UpdateP2PConnection has to be
 * called again and again: it repeats lost requests and knocks, and decides when a client says
 * hello or gives up. The peers are read and changed under statusLock, and datagrams are sent
 * outside it.
 */
using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;

namespace Vornak.Online;

/// <summary>
/// Ways past the relay. It tells players each other's addresses, they tell each other those behind their routers, and each knocks at
/// all of them until a datagram with the lobby's key comes back. What has to go to that peer then goes there straight.
/// </summary>
public static partial class MultiplayerSession
{
    const long P2PConnectTimeoutTicks = 5 * TimeSpan.TicksPerSecond, KeepAliveTicks = 10 * TimeSpan.TicksPerSecond, ProbeRetryTicks = TimeSpan.TicksPerSecond / 2;

    /// <summary>A player counts from a place that nobody knew only when he was silent for so long: his router may have moved him.</summary>
    const long MoveTicks = 2 * TimeSpan.TicksPerSecond;

    /// <summary>Fragments that no packet has: a knock, its answer, and a local address on its way through the relay.</summary>
    const ushort Probe = 0, ProbeAnswer = 1;
    /// <summary>
    /// By the lengths that TryAcceptLocalCandidate takes this is 19: a port of 2 bytes follows,
    /// then 0, 4 or 16 bytes of address, which makes 21, 25 or 37.
    /// </summary>
    const int LocalCandidateOffset = UdpDatagram.RelayMetadataOffset + UdpDatagram.FragmentHeaderSize;

    /// <summary>
    /// What is known of one player's places. The fields change under statusLock; a new announced
    /// address replaces the whole object, so that Connected and LocalEndpoint start afresh.
    /// </summary>
    sealed class P2PPeer(IPEndPoint announced)
    {
        /// <summary>As the relay sees it.</summary>
        public readonly IPEndPoint Announced = announced;
        /// <summary>Where it was heard last.</summary>
        public IPEndPoint Endpoint = announced;
        /// <summary>
        /// Null until he tells it. As long as it is null, each knock also sends him this device's
        /// own local address through the relay.
        /// </summary>
        public IPEndPoint? LocalEndpoint;
        public bool Connected;
        /// <summary>
        /// NextProbeTicks keeps knocks half a second apart until he is connected. HeardTicks is the
        /// time of his last accepted direct datagram, against which MoveTicks is measured.
        /// </summary>
        public long NextProbeTicks, HeardTicks;

        public bool IsAt(IPEndPoint place) => place.Equals(Endpoint) || place.Equals(Announced) || place.Equals(LocalEndpoint);
    }

    static readonly Dictionary<ushort, P2PPeer> p2pPeers = [];
    static bool relayFallback;
    static long nextKeepAliveTicks, nextEnableTicks;

    static void EnableP2P(RelayLink open)
    {
        if (open.P2PKey == null)
        {
            VornakMultiplayerPlugin.LogInfo("P2P unavailable: UDP relay did not provide a valid P2P key.");
            return;
        }
        // Failing here does not stop the rest: LocalCandidate then sends the port without an
        // address.
        try { open.FindLocalAddress(); }
        catch (SocketException error) { VornakMultiplayerPlugin.LogInfo($"P2P local address unavailable: {error.Message}"); }
        VornakMultiplayerPlugin.LogInfo($"P2P enabled; local endpoint {open.LocalAddress?.ToString() ?? "unknown"}:{open.LocalPort}; waiting for relay candidates.");
        open.SendControl(UdpDatagram.UdpP2PEnable);
    }

    /// <summary>Keeps the relay's way open, knocks again, and lets a client say hello once it can reach its host.</summary>
    static void UpdateP2PConnection(RelayLink open, long now)
    {
        // Both are worked out before the times move on, as they are needed again below. While a
        // client waits to say hello, the request for addresses goes out every half second, later
        // only with the keep-alive every ten.
        bool keepsAlive = now >= nextKeepAliveTicks, waits = !helloSent && connectionMode != ConnectionMode.Relay;
        if (keepsAlive)
        {
            open.SendControl(UdpDatagram.UdpKeepAlive);
            nextKeepAliveTicks = now + KeepAliveTicks;
        }
        open.StayKnown(now);
        if (connectionMode == ConnectionMode.Relay) return;
        // The request may have got lost.
        if (open.P2PKey != null && (keepsAlive || waits && now >= nextEnableTicks))
        {
            open.SendControl(UdpDatagram.UdpP2PEnable);
            nextEnableTicks = now + ProbeRetryTicks;
        }
        while (TryTakeDueProbe(now, out ushort id)) SendDirectProbe(open, id, Probe);
        // Once hello is sent, only the upkeep above is left to do; the timeout no longer applies.
        if (!waits) return;
        if (IsP2PConnected(HostPeerId)) SendInitialHello();
        else if (now - connectStarted < P2PConnectTimeoutTicks) return;
        else if (connectionMode == ConnectionMode.Auto)
        {
            // Auto goes on through the relay after five seconds, while the mode without fallback
            // ends the connection below.
            lock (statusLock) relayFallback = true;
            VornakMultiplayerPlugin.LogInfo("P2P direct connection timed out; falling back to relay.");
            SendInitialHello();
        }
        else
        {
            VornakMultiplayerPlugin.LogInfo("P2P direct connection timed out.");
            // The goodbye goes out before DropRelay, while the link is still there to carry it.
            SendGoodbye(DisconnectPacket.ClientClosed(), HostPeerId);
            DropRelay(open, hostLeft: true, "P2P connection timed out. Try Auto or Relay mode.");
        }
    }

    /// <summary>
    /// Hands out one due peer for each call and moves his next time on before returning. With the
    /// same now he is not due again, so the caller's loop comes to an end, and it can send without
    /// holding the lock.
    /// </summary>
    static bool TryTakeDueProbe(long now, out ushort due)
    {
        lock (statusLock)
            foreach ((ushort id, P2PPeer peer) in p2pPeers)
            {
                if (peer.Connected || now < peer.NextProbeTicks) continue;
                peer.NextProbeTicks = now + ProbeRetryTicks;
                due = id;
                return true;
            }
        due = 0;
        return false;
    }

    public static bool IsP2PConnected(ushort id)
    {
        lock (statusLock) return p2pPeers.TryGetValue(id, out P2PPeer? peer) && peer.Connected;
    }

    /// <summary>The relay tells where another player is.</summary>
    static void RegisterCandidate(RelayLink open, ReadOnlySpan<byte> datagram)
    {
        // An address of another family than the relay's is left out, as is this player's own.
        if (!UdpDatagram.TryReadCandidate(datagram, out ushort id, out IPEndPoint endpoint) || id == localPeerId || endpoint.AddressFamily != open.Relay.AddressFamily) return;
        lock (statusLock)
        {
            // A new or changed address starts a fresh entry, even for a connected peer. The same
            // address told again leaves a connected peer alone, and makes one not yet connected be
            // knocked at once more.
            if (!p2pPeers.TryGetValue(id, out P2PPeer? peer) || !peer.Announced.Equals(endpoint)) p2pPeers[id] = peer = new(endpoint);
            else if (peer.Connected) return;
            // The knock below counts as this round's, so UpdateP2PConnection does not repeat it at
            // once.
            peer.NextProbeTicks = Clock.Now + ProbeRetryTicks;
        }
        SendDirectProbe(open, id, Probe);
    }

    /// <summary>A player tells his address behind the router. True when the datagram was that and no part of a packet.</summary>
    static bool TryAcceptLocalCandidate(RelayLink open, ReadOnlySpan<byte> datagram, ushort id)
    {
        ReadOnlySpan<byte> header = datagram[UdpDatagram.RelayMetadataOffset..];
        // Eight zero bytes include a fragment count of 0, which no part of a packet has. The
        // length in the header must fit too: with an IPv4 address the datagram has 25 bytes and
        // the header says 6.
        if (datagram.Length is not (21 or 25 or 37) || header[..8].ContainsAnyExcept((byte)0) || BinaryPrimitives.ReadInt32LittleEndian(header[8..]) != datagram.Length - LocalCandidateOffset)
            return false;
        int port = BinaryPrimitives.ReadUInt16LittleEndian(datagram[LocalCandidateOffset..]);
        ReadOnlySpan<byte> bytes = datagram[(LocalCandidateOffset + 2)..];
        // One who does not know his address runs on this device.
        IPAddress address = bytes.Length > 0 ? new(bytes) : open.Relay.AddressFamily == AddressFamily.InterNetwork ? IPAddress.Loopback : IPAddress.IPv6Loopback;
        // An address that is no use still gives true, since the datagram must not be taken for a
        // part of a packet.
        if (connectionMode == ConnectionMode.Relay || port == 0 || address.AddressFamily != open.Relay.AddressFamily || !IsOnePlace(address)) return true;
        lock (statusLock)
        {
            // A message without an address stands for loopback, and that guess must not replace a
            // local address already known.
            if (!p2pPeers.TryGetValue(id, out P2PPeer? peer) || peer.Connected || bytes.Length == 0 && peer.LocalEndpoint != null) return true;
            peer.LocalEndpoint = new(address, port);
        }
        // LocalEndpoint is set now, so this knock goes to both places when they differ.
        SendDirectProbe(open, id, Probe);
        return true;
    }

    static bool IsOnePlace(IPAddress address) =>
        !address.Equals(IPAddress.Any) && !address.Equals(IPAddress.IPv6Any) && !address.IsIPv6Multicast &&
        (address.AddressFamily != AddressFamily.InterNetwork || address.GetAddressBytes()[0] < 224);

    static void SendDirectProbe(RelayLink open, ushort id, ushort kind)
    {
        IPEndPoint endpoint;
        IPEndPoint? local;
        lock (statusLock)
        {
            // The places are copied under the lock, so that sending does not hold it.
            if (open.P2PKey == null || !p2pPeers.TryGetValue(id, out P2PPeer? peer)) return;
            (endpoint, local) = (peer.Endpoint, peer.LocalEndpoint);
        }
        if (local == null && kind == Probe) open.TrySend(LocalCandidate(open, id), open.Relay);
        byte[] probe = DirectProbe(localPeerId, open.P2PKey, kind);
        Knock("P2P probe", endpoint);
        // An answer skips this: it goes to Endpoint alone, which TryAcceptDirectPacket has just
        // set to where the knock came from.
        if (kind == Probe && local != null && !local.Equals(endpoint)) Knock("P2P local probe", local);

        void Knock(string what, IPEndPoint place)
        {
            // A failed knock is only logged; as long as the peer is not connected, the next round
            // tries again.
            if (open.TrySend(probe, place) is var error and not SocketError.Success) LogSparingly($"{what} to {place} failed: {error}.");
        }
    }

    /// <summary>
    /// Builds a datagram of headers only: kind, sender, lobby key, then a fragment header with the
    /// knock's kind as index, a count of 1 and a length of 0. TryAcceptDirectPacket checks for just
    /// these values, so both must change together. The key has to fill the room between the two
    /// offsets exactly.
    /// </summary>
    internal static byte[] DirectProbe(ushort sender, byte[] key, ushort kind)
    {
        byte[] probe = new byte[UdpDatagram.DirectMetadataOffset + UdpDatagram.FragmentHeaderSize];
        UdpDatagram.Control(UdpDatagram.UdpDirectData).CopyTo(probe, 0);
        UdpDatagram.WriteUInt16(probe, UdpDatagram.PeerOffset, sender);
        key.CopyTo(probe, UdpDatagram.RelayMetadataOffset);
        UdpDatagram.WriteFragmentHeader(probe.AsSpan(UdpDatagram.DirectMetadataOffset), 0, kind, 1, 0);
        return probe;
    }

    static byte[] LocalCandidate(RelayLink open, ushort target)
    {
        byte[] address = open.LocalAddress?.GetAddressBytes() ?? [], datagram = new byte[LocalCandidateOffset + 2 + address.Length];
        UdpDatagram.Control(UdpDatagram.UdpData).CopyTo(datagram, 0);
        // On the relay's way this field names the target, whereas a direct datagram carries its
        // sender there.
        UdpDatagram.WriteUInt16(datagram, UdpDatagram.PeerOffset, target);
        // The count of 0 is what TryAcceptLocalCandidate knows this datagram by.
        UdpDatagram.WriteFragmentHeader(datagram.AsSpan(UdpDatagram.RelayMetadataOffset), 0, 0, 0, 2 + address.Length);
        UdpDatagram.WriteUInt16(datagram, LocalCandidateOffset, (ushort)open.LocalPort);
        address.CopyTo(datagram, LocalCandidateOffset + 2);
        return datagram;
    }

    /// <summary>
    /// A datagram that came straight from a player. Every member knows the lobby's key, so one counts only from where its sender is.
    /// True when it holds a part of a packet.
    /// </summary>
    static bool TryAcceptDirectPacket(RelayLink open, ReadOnlySpan<byte> datagram, IPEndPoint remote, out ushort sender)
    {
        // The sender is filled in before the checks, so on false it may hold the id of a datagram
        // that was rejected.
        sender = 0;
        const int start = UdpDatagram.DirectMetadataOffset + UdpDatagram.FragmentHeaderSize;
        if (UdpDatagram.Kind(datagram) != UdpDatagram.UdpDirectData || datagram.Length < start || open.P2PKey == null) return false;
        sender = UdpDatagram.Peer(datagram);
        if (sender == 0 || sender == localPeerId) return Reject($"invalid peer ID {sender}");
        if (!datagram[UdpDatagram.RelayMetadataOffset..UdpDatagram.DirectMetadataOffset].SequenceEqual(open.P2PKey)) return Reject("lobby key mismatch");
        bool isNew;
        lock (statusLock)
        {
            if (!p2pPeers.TryGetValue(sender, out P2PPeer? peer)) return Reject($"peer {sender} has no candidate");
            // Only the address is compared, not the port, since a router may give another port
            // towards each target. Private addresses pass as well, for a player in the same
            // network who is reached by an address he did not tell.
            if (!remote.Address.Equals(peer.Announced.Address) && !remote.Address.Equals(peer.LocalEndpoint?.Address) && !IsPrivate(remote.Address))
                return Reject($"peer {sender} is elsewhere");
            long now = Clock.Now;
            // A connected peer heard 1.5 seconds ago keeps his place against an unknown one; after
            // 2 seconds of silence the new place is taken. Other ports or addresses that IsAt
            // knows are taken at once.
            if (peer.Connected && !peer.IsAt(remote) && now - peer.HeardTicks < MoveTicks) return Reject($"peer {sender} is still heard elsewhere");
            peer.HeardTicks = now;
            // Read before Connected is set, so that the log below names each new path once.
            isNew = !peer.Connected;
            peer.Endpoint = remote;
            peer.Connected = true;
        }
        if (isNew) VornakMultiplayerPlugin.LogInfo($"P2P direct path authenticated with peer {sender} from {remote}.");
        ReadOnlySpan<byte> header = datagram[UdpDatagram.DirectMetadataOffset..];
        // Matches what DirectProbe writes: packet id 0, index 0 or 1, count 1, length 0.
        bool isProbe = BinaryPrimitives.ReadInt32LittleEndian(header) == 0 && header[4] is (byte)Probe or (byte)ProbeAnswer && header[5] == 0 &&
            header[6] == 1 && header[7] == 0 && BinaryPrimitives.ReadInt32LittleEndian(header[8..]) == 0;
        // Only a knock is answered. Answering an answer would keep two players sending to each
        // other without end.
        if (isProbe && header[4] == Probe) SendDirectProbe(open, sender, ProbeAnswer);
        // A knock or its answer gives false though it was accepted: it has already marked the peer
        // as connected, and there is nothing in it to put together.
        return !isProbe;

        bool Reject(string reason)
        {
            LogSparingly($"P2P direct packet rejected from {remote}: {reason}.");
            return false;
        }
    }

    static bool IsPrivate(IPAddress address)
    {
        byte[] b = address.GetAddressBytes();
        return IPAddress.IsLoopback(address) || address.IsIPv6LinkLocal || address.IsIPv6UniqueLocal ||
            b.Length == 4 && (b[0] == 10 || b[0] == 172 && b[1] is >= 16 and < 32 || b[0] == 192 && b[1] == 168 || b[0] == 169 && b[1] == 254);
    }
}
