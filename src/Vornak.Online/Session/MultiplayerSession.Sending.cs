namespace Vornak.Online;

/// <summary>What goes out. Whoever sends only queues; the sending thread cuts packets into datagrams.</summary>
public static partial class MultiplayerSession
{
    /// <summary>How long the sending thread sleeps at most: reliable packets may be due.</summary>
    const int SendPauseMs = 25;

    /// <summary>
    /// Sends a packet to a peer, or with 0 to all. False when it was not accepted, as without a session.
    /// </summary>
    /// <param name="priority">Its lane, if not the one of its kind.</param>
    public static bool Send<TPacket>(TPacket? packet, ushort targetPeerId, bool? priority = null) where TPacket : IGamePacket =>
        packet != null && IsActive && TrySendSerialized(packet.Type, packet.Settings, PacketCodec.Encode(packet), targetPeerId, priority);

    /// <summary>The same for a packet that was encoded elsewhere.</summary>
    /// <param name="generation">Of replaceable packets: a new one drops all of the last that still wait.</param>
    /// <param name="slot">Of replaceable packets: each replaces the one in its slot.</param>
    internal static bool TrySendSerialized(PacketType type, DeliverySettings policy, byte[] data, ushort targetId, bool? priority = null, int generation = 0, int slot = 0)
    {
        if (link is not { } open) return false;
        // The relay copies what is for all. But everybody acknowledges for himself, and direct paths lead to one peer each.
        if (targetId == 0 && (policy.Reliable || connectionMode != ConnectionMode.Relay))
        {
            ushort[] all = Reachable();
            // News of a crowd of enemies fills a home line as it is: one copy of it has to do for all guests.
            bool isForRelay = type == PacketType.NpcSnapshot && all.Length > 1;
            if ((all.Length > 0 || policy.Reliable) && !isForRelay)
            {
                bool accepted = true;
                foreach (ushort peer in all) accepted &= TrySendSerialized(type, policy, data, peer, priority, generation, slot);
                return accepted;
            }
        }
        if (open.Sender.TryPost(type, policy, data, targetId, priority, generation, slot)) return true;
        SetStatus(policy.Reliable ? "Reliable send window and backlog are full; packet was not accepted." : "Network send queue is overloaded; dropping a packet.");
        return false;
    }

    static ushort[] Reachable()
    {
        lock (statusLock) return [.. peers.Ids().Union(p2pPeers.Where(static path => path.Value.Connected).Select(static path => path.Key))];
    }

    /// <summary>Whoever repeats his state reliably sends nothing new before the last was acknowledged.</summary>
    public static bool HasPendingReliablePacket(ushort peer, PacketType type) => link?.Sender.Reliable.HasPending(peer, type) ?? false;

    static void SendLoop(RelayLink open)
    {
        while (link == open)
        {
            try
            {
                PumpLevels(open);
                if (!open.Sender.SendNext()) open.Sender.Wait(SendPauseMs);
            }
            catch (Exception error)
            {
                if (link != open) return;
                LogSparingly($"UDP sender skipped a packet: {error.GetType().Name}: {error.Message}");
                SetStatus("UDP send error; see multiplayer log.");
            }
        }
    }

    static Route FindRoute(RelayLink open, ushort target)
    {
        lock (statusLock)
        {
            if (connectionMode != ConnectionMode.Relay && p2pPeers.TryGetValue(target, out P2PPeer? peer) && peer.Connected) return new(peer.Endpoint, open.P2PKey, localPeerId);
            relayFallback |= connectionMode == ConnectionMode.P2P;
        }
        return new(open.Relay, null, 0);
    }
}
