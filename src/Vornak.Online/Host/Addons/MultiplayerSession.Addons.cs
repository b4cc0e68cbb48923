/*
 * Handles the exchange of channel lists between players and the traffic that depends on it.
 * Channels are registered while no session is active. From then on UpdateAddonChannels, once a
 * frame, sends the own list to each peer, tells add-ons of peers whose list has come too, and
 * delivers waiting messages. The receive thread fills the peer records and the inbox through
 * ReceiveAddonPacket. Both sides meet under the status lock, but add-on callbacks run outside it,
 * on the thread that calls the update.
 */
using System.Text;
using VornakMultiplayer;

namespace Vornak.Online;

/// <summary>
/// The channels of add-ons. Each player tells every other which he has, in which version; only then do messages flow, and a
/// bounded number in a frame.
/// </summary>
public static partial class MultiplayerSession
{
    /// <summary>
    /// At 32 deliveries a frame, a full inbox of 128 takes at least four frames to empty.
    /// </summary>
    const int MaxAddonChannels = 32, MaxAddonGuidBytes = 96, MaxPendingAddonMessages = 128, MaxAddonMessagesPerFrame = 32;

    /// <summary>Records of players who have told their channels, but not yet who they are.</summary>
    const int MaxUnknownAddonPeers = 64;

    /// <summary>A message waits so long for its sender's list of channels.</summary>
    const long AddonManifestWaitTicks = 5 * TimeSpan.TicksPerSecond;

    /// <summary>
    /// How far the exchange with one peer has come: ManifestSent means our list went out, Versions
    /// that his came in, and Notified that both are done and his messages may be delivered.
    /// </summary>
    sealed class AddonPeer
    {
        public bool ManifestSent, Notified;

        /// <summary>By GUID; none until the peer has told.</summary>
        public Dictionary<string, ushort>? Versions;

        public bool IsCompatible(AddonChannel channel) => Versions != null && Versions.TryGetValue(channel.Guid, out ushort version) && version == channel.Version;
    }

    /// <summary>
    /// Peer is kept beside the ID because an ID can pass to another player while the message waits.
    /// </summary>
    readonly record struct AddonMessage(ushort Sender, PeerState Peer, AddonChannel Channel, byte[] Bytes, long ReceivedAt);

    // All under the status lock.
    static readonly OrderedDictionary<string, AddonChannel> addonChannels = [];
    /// <summary>
    /// A record may exist before its peer is in the peer list, since his manifest can arrive first.
    /// </summary>
    static readonly Dictionary<ushort, AddonPeer> addonPeers = [];
    static readonly Queue<AddonMessage> addonInbox = new();

    /// <summary>Filled and emptied within a frame.</summary>
    static readonly Queue<(AddonPeer Peer, ushort Id)> readyAddonPeers = new();

    static bool ValidAddonGuid(string? guid) =>
        !string.IsNullOrWhiteSpace(guid) && guid.Trim() == guid && Encoding.UTF8.GetByteCount(guid) <= MaxAddonGuidBytes;

    internal static AddonChannel RegisterAddonChannel(string pluginGuid, ushort version, Action<ushort, byte[]>? onMessage, Action<ushort>? onPeerReady)
    {
        if (!ValidAddonGuid(pluginGuid)) throw new ArgumentException("Invalid plugin GUID.", nameof(pluginGuid));
        // Zero is refused because ReceiveAddonManifest rejects a whole list that contains it.
        ArgumentOutOfRangeException.ThrowIfZero(version);
        lock (statusLock)
        {
            if (IsActive) throw new InvalidOperationException("Register addon channels before joining a lobby.");
            if (addonChannels.Count == MaxAddonChannels) throw new InvalidOperationException("Too many addon channels.");
            // The count serves as the index, which keeps the slot bases apart as long as no
            // channel is removed.
            AddonChannel channel = new(pluginGuid, version, addonChannels.Count, onMessage, onPeerReady);
            // Throws if the GUID is already registered.
            addonChannels.Add(pluginGuid, channel);
            return channel;
        }
    }

    internal static ushort[] AddonChannelPeers(AddonChannel channel)
    {
        // A snapshot: a peer may leave before the caller sends to him, and TrySendAddonMessage
        // then returns false.
        lock (statusLock)
            return IsActive ? [.. addonPeers.Where(p => peers.Contains(p.Key) && p.Value.ManifestSent && p.Value.IsCompatible(channel)).Select(static p => p.Key)] : [];
    }

    internal static void ValidateAddonPayload(byte[] payload)
    {
        ArgumentNullException.ThrowIfNull(payload);
        if (payload.Length > AddonChannel.MaxPayloadBytes) throw new ArgumentOutOfRangeException(nameof(payload));
    }

    internal static bool TrySendAddonMessage(AddonChannel channel, ushort target, byte[] payload, DeliverySettings settings, ushort packetId)
    {
        // Comes before the test for a session, so an oversized payload throws even offline.
        ValidateAddonPayload(payload);
        lock (statusLock)
        {
            if (!IsActive || !peers.Contains(target) || !addonPeers.TryGetValue(target, out AddonPeer? peer) || !peer.ManifestSent || !peer.IsCompatible(channel))
                return false;
            PacketWriter writer = new(PacketHeader.Size + MaxAddonGuidBytes + 3 + payload.Length);
            PacketHeader.Write(ref writer, PacketType.AddonMessage, false);
            // ReceiveAddonMessage reads in this same order and takes the rest of the packet as
            // payload.
            writer.WriteBinaryString(channel.Guid);
            writer.WriteUInt16(channel.Version);
            writer.WriteBytes(payload);
            byte[] packet = PacketCodec.FinishEncoding(writer.ToArray(), PacketType.AddonMessage, settings.Compress);
            return TrySendSerialized(PacketType.AddonMessage, settings, packet, target, slot: packetId | channel.SendSlotBase);
        }
    }

    /// <summary>
    /// Pairs of GUID and version with no count before them; the reader goes on until the bytes run
    /// out. The caller holds the status lock.
    /// </summary>
    static byte[] EncodeAddonManifest()
    {
        PacketWriter writer = new(128);
        PacketHeader.Write(ref writer, PacketType.AddonManifest, false);
        foreach (AddonChannel channel in addonChannels.Values)
        {
            writer.WriteBinaryString(channel.Guid);
            writer.WriteUInt16(channel.Version);
        }
        return writer.ToArray();
    }

    /// <summary>Once a frame.</summary>
    public static void UpdateAddonChannels()
    {
        int waiting;
        lock (statusLock)
        {
            if (addonChannels.Count == 0 || !IsActive) return;
            byte[]? manifest = null;
            foreach ((ushort id, _) in peers)
            {
                if (!addonPeers.TryGetValue(id, out AddonPeer? peer)) addonPeers[id] = peer = new();
                if (!peer.ManifestSent)
                    peer.ManifestSent = TrySendSerialized(PacketType.AddonManifest, DeliverySettings.Lossless, manifest ??= EncodeAddonManifest(), id, priority: true);
                if (!peer.ManifestSent || peer.Notified || peer.Versions == null) continue;
                // Set before the add-ons are told, so they hear of him once. They are told below
                // ahead of the inbox, so the ready call precedes his first message.
                peer.Notified = true;
                readyAddonPeers.Enqueue((peer, id));
            }
            // Fixes the number of looks for this frame. Messages put back go to the end of the
            // queue, and looping until it is empty could spin on them.
            waiting = addonInbox.Count;
        }
        while (readyAddonPeers.TryDequeue(out (AddonPeer Peer, ushort Id) ready)) TellAddons(ready.Peer, ready.Id);
        // Only delivered messages count towards the frame's limit; those dropped or put back just
        // use up a look.
        for (int delivered = 0; waiting > 0 && delivered < MaxAddonMessagesPerFrame; waiting--)
        {
            if (TakeAddonMessage() is not { } message) continue;
            delivered++;
            MultiplayerApi.Invoke(message.Channel.Guid, () => message.Channel.Receive(message.Sender, message.Bytes));
        }
    }

    /// <summary>Each add-on that both have hears of the peer, unless he has left again meanwhile.</summary>
    static void TellAddons(AddonPeer peer, ushort id)
    {
        AddonChannel[] channels;
        // Compares the record itself, not the ID: whoever left and came back has a new one and
        // gets his own notice. The channels are copied so that the callbacks run without the lock.
        lock (statusLock) channels = addonPeers.GetValueOrDefault(id) == peer ? [.. addonChannels.Values.Where(peer.IsCompatible)] : [];
        foreach (AddonChannel channel in channels)
            if (channel.OnPeerReady is { } tell) MultiplayerApi.Invoke(channel.Guid, () => tell(id));
    }

    /// <summary>The oldest message if it can be delivered. One that came before its sender's channels are known goes back for a while.</summary>
    static AddonMessage? TakeAddonMessage()
    {
        lock (statusLock)
        {
            // A message whose sender has gone, or whose ID now belongs to another peer, is dropped
            // here.
            if (!addonInbox.TryDequeue(out AddonMessage message) || !peers.TryGet(message.Sender, out PeerState? state) || state != message.Peer) return null;
            AddonPeer? peer = addonPeers.GetValueOrDefault(message.Sender);
            // Once the exchange is done, the message is either delivered or, if the versions
            // differ, dropped for good.
            if (peer is { Notified: true }) return peer.IsCompatible(message.Channel) ? message : null;
            // Before that it is put back until it is five seconds old, then dropped. Null covers
            // both cases, as the caller just moves on.
            if (Clock.Now - message.ReceivedAt < AddonManifestWaitTicks) addonInbox.Enqueue(message);
            return null;
        }
    }

    /// <summary>On the receive thread.</summary>
    static void ReceiveAddonPacket(ushort sender, PayloadPacket packet)
    {
        lock (statusLock)
        {
            if (!IsActive || sender == 0 || sender == localPeerId || addonChannels.Count == 0) return;
            PacketReader reader = new(packet.Payload);
            if (packet.PacketType == PacketType.AddonManifest) ReceiveAddonManifest(sender, ref reader);
            else ReceiveAddonMessage(sender, ref reader);
        }
    }

    static void ReceiveAddonManifest(ushort sender, ref PacketReader reader)
    {
        AddonPeer? peer = addonPeers.GetValueOrDefault(sender);
        // The first valid list stands until the peer is forgotten; later ones are ignored.
        if (peer?.Versions != null) return;
        // The limit holds only for senders with neither a record nor a place in the peer list, so
        // strangers cannot keep a known player's list out.
        if (peer == null && !peers.Contains(sender) && addonPeers.Keys.Count(static id => !peers.Contains(id)) >= MaxUnknownAddonPeers) return;
        Dictionary<string, ushort> versions = [];
        while (reader.Remaining > 0)
        {
            string guid = reader.ReadBinaryString();
            ushort version = reader.ReadUInt16();
            // One bad entry, a repeated GUID or a 33rd channel discards the whole list, since
            // Versions is set only after the loop. An empty list is valid and means that he has no
            // channels.
            if (versions.Count == MaxAddonChannels || version == 0 || !ValidAddonGuid(guid) || !versions.TryAdd(guid, version)) return;
        }
        // An existing record is kept, or its ManifestSent would be lost and our list sent again.
        if (peer == null) addonPeers[sender] = peer = new();
        peer.Versions = versions;
    }

    static void ReceiveAddonMessage(ushort sender, ref PacketReader reader)
    {
        // When the inbox is full the newcomer is dropped, not the oldest.
        if (addonInbox.Count >= MaxPendingAddonMessages || !peers.TryGet(sender, out PeerState? state)) return;
        string guid = reader.ReadBinaryString();
        ushort version = reader.ReadUInt16();
        if (!addonChannels.TryGetValue(guid, out AddonChannel? channel) || channel.Version != version || reader.Remaining > AddonChannel.MaxPayloadBytes) return;
        // Drops at once what a known list rules out. Without a list the message is queued, and
        // TakeAddonMessage decides later.
        if (addonPeers.GetValueOrDefault(sender) is { Versions: not null } peer && !peer.IsCompatible(channel)) return;
        addonInbox.Enqueue(new(sender, state, channel, reader.ReadRemainingBytes(), Clock.Now));
    }

    /// <summary>The peer has left; one who comes back under his id begins anew.</summary>
    static void ForgetAddonPeer(ushort peer) => addonPeers.Remove(peer);

    /// <summary>
    /// The registered channels stay, for the next lobby needs them too. Takes no lock itself, so
    /// the caller must hold the status lock.
    /// </summary>
    static void ClearAddons()
    {
        addonPeers.Clear();
        addonInbox.Clear();
    }
}
