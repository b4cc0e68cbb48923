/*
 * Turns an add-on's packets or bytes into payloads for MultiplayerSession, and hands what arrives
 * to the add-on's handlers. A channel built with a raw handler takes bytes; one built without it
 * needs its packet types registered while no session is active. On the way out, Encode puts a
 * two-byte packet ID before the body, and the session adds the channel's GUID and version. On the
 * way in, the session calls Receive, which reads that ID and runs the handler stored under it.
 */
using Vornak.Online;

namespace VornakMultiplayer;

/// <summary>
/// Carries an add-on's messages to the same add-on of other players. A raw channel carries bytes; on a packet channel the add-on
/// registers its packet types first. Main thread.
/// </summary>
public sealed class AddonChannel
{
    public const int MaxPayloadBytes = 16_384;

    /// <summary>
    /// Raw sends carry packet ID 0 and so share one slot of the channel; they must not be
    /// replaceable, or a newer message could push out an older one.
    /// </summary>
    static readonly DeliverySettings RawDelivery = new(Reliable: true, Replaceable: false, Priority: false, Compress: false);

    readonly Action<ushort, byte[]>? rawHandler;
    /// <summary>
    /// Filled together by RegisterPacket: sending looks up the ID by type, receiving looks up the
    /// handler by ID.
    /// </summary>
    readonly Dictionary<Type, ushort> packetIds = [];
    readonly Dictionary<ushort, Action<ushort, PacketReader>> packetHandlers = [];

    public string Guid { get; }
    public ushort Version { get; }
    internal Action<ushort>? OnPeerReady { get; }

    /// <summary>Packets that replace one another share a slot of the send queue; no two channels do.</summary>
    internal int SendSlotBase { get; }

    internal AddonChannel(string guid, ushort version, int index, Action<ushort, byte[]>? onMessage, Action<ushort>? onPeerReady)
    {
        (Guid, Version, rawHandler, OnPeerReady) = (guid, version, onMessage, onPeerReady);
        // Leaves the low 16 bits to the packet ID: on the channel with index 2 the base is 131072,
        // and packet 5 gets slot 131077.
        SendSlotBase = index << 16;
    }

    public delegate T PacketRead<T>(ref PacketReader reader);

    /// <summary>
    /// The ID comes from the type's full name, so renaming or moving the type changes it, and
    /// players with the other name no longer understand the packet.
    /// </summary>
    public void RegisterPacket<T>(PacketRead<T> read, Action<ushort, T> onMessage) where T : INetworkPacket =>
        RegisterPacket((ushort)NetworkWireId.FromString(typeof(T).FullName), read, onMessage);

    public void RegisterPacket<T>(ushort packetId, PacketRead<T> read, Action<ushort, T> onMessage) where T : INetworkPacket
    {
        if (rawHandler != null) throw new InvalidOperationException("Register packets on a packet channel.");
        if (MultiplayerSession.IsActive) throw new InvalidOperationException("Register packets before hosting or joining a lobby.");
        ArgumentNullException.ThrowIfNull(read);
        ArgumentNullException.ThrowIfNull(onMessage);
        if (packetHandlers.ContainsKey(packetId))
            throw new ArgumentException($"Packet ID {packetId} is already registered. Choose a different explicit ID.", nameof(packetId));
        // Throws if the type already has an ID, and does so before a handler is added.
        packetIds.Add(typeof(T), packetId);
        packetHandlers.Add(packetId, (sender, reader) =>
        {
            T packet;
            try { packet = read(ref reader); }
            catch (Exception error) when (error is InvalidDataException or ArgumentOutOfRangeException) { return; }
            // Bytes left over mean that read and Write disagree, and the packet is dropped. The
            // handler runs outside the try, so its own exceptions reach the caller.
            if (reader.Remaining == 0) onMessage(sender, packet);
        });
    }

    /// <summary>True when the packet is on its way.</summary>
    public bool TrySend<T>(ushort peerId, T packet) where T : INetworkPacket
    {
        byte[] payload = Encode(packet, out ushort packetId);
        return MultiplayerSession.TrySendAddonMessage(this, peerId, payload, packet.Settings, packetId);
    }

    /// <summary>To everybody who has the add-on in this version. Returns to how many.</summary>
    public int Broadcast<T>(T packet) where T : INetworkPacket
    {
        byte[] payload = Encode(packet, out ushort packetId);
        // Count does the sending: each peer is tried once, with the same encoded bytes.
        return GetCompatiblePeerIds().Count(peer => MultiplayerSession.TrySendAddonMessage(this, peer, payload, packet.Settings, packetId));
    }

    public bool TrySend(ushort peerId, byte[] payload) => MultiplayerSession.TrySendAddonMessage(this, peerId, payload, RawDelivery, 0);

    public int Broadcast(byte[] payload)
    {
        // Checked before the peers are looked up, so a bad payload throws even when nobody would
        // get it.
        MultiplayerSession.ValidateAddonPayload(payload);
        return GetCompatiblePeerIds().Count(peer => TrySend(peer, payload));
    }

    public ushort[] GetCompatiblePeerIds() => MultiplayerSession.AddonChannelPeers(this);

    byte[] Encode<T>(T packet, out ushort packetId) where T : INetworkPacket
    {
        if (packet is null) throw new ArgumentNullException(nameof(packet));
        // Goes by the static type T, not by the object's own: a packet held in an interface
        // variable is not found.
        if (!packetIds.TryGetValue(typeof(T), out packetId)) throw new ArgumentException("Packet type is not registered on this channel.", nameof(packet));
        PacketWriter writer = new(128);
        writer.WriteUInt16(packetId);
        packet.Write(ref writer);
        return writer.ToArray();
    }

    internal void Receive(ushort sender, byte[] message)
    {
        if (rawHandler != null)
        {
            rawHandler(sender, message);
            return;
        }
        PacketReader reader = new(message);
        // The length is tested first, as the ID takes two bytes. An unknown ID is dropped
        // silently.
        if (reader.Remaining >= 2 && packetHandlers.TryGetValue(reader.ReadUInt16(), out Action<ushort, PacketReader>? handler)) handler(sender, reader);
    }
}
