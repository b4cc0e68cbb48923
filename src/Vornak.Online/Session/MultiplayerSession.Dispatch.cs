namespace Vornak.Online;

/// <summary>Who may send what, and who gets it. A kind without a row is dropped; it keeps its sender alive all the same.</summary>
public static partial class MultiplayerSession
{
    enum Accepts
    {
        FromAnyone,
        /// <summary>Only when this player is the host.</summary>
        AsHost,
        /// <summary>Only when this player is a client, and only from his host.</summary>
        FromHost,
        /// <summary>The host takes it from anyone, a client only from his host: players ask, and he tells all.</summary>
        ThroughHost
    }

    /// <summary>Handles a packet. False when it does not count as a sign of life.</summary>
    delegate bool Handler(ushort sender, ArraySegment<byte> payload);

    /// <param name="Least">Bytes; shorter and longer ones are dropped.</param>
    /// <param name="Most">Where nothing is said, the host's packets may be of any length, and those of players <see cref="MostFromPlayers"/>.</param>
    /// <param name="DamagedCounts">Also one that can't be read tells that its sender is there.</param>
    /// <param name="HasRoomFor">Asked for the sender of what is large, before it is inflated.</param>
    /// <param name="Trusts">Players whose packets may be as long as the host's.</param>
    readonly record struct DispatchRow(
        Accepts Accepts, Handler Handle, int Least = 0, int? Most = null, bool DamagedCounts = false, Func<ushort, bool>? HasRoomFor = null, Func<ushort, bool>? Trusts = null);

    /// <summary>Far more than any of them needs. A few bytes can be inflated to 16 MiB.</summary>
    const int MostFromPlayers = 256 << 10;

    static readonly LobbyNewsQueue news = new();
    static readonly GraffitiQueue graffiti = new();
    static readonly EventQueue<HostFpsPacket> hostFpsPackets = new();
    static readonly EventQueue<CustomLevelSuggestionPacket> customLevelSuggestions = new();
    static readonly EventQueue<IdentityPacket> identities = new(capacity: 64);

    const int MostSuggestedKiB = 8 << 10;

    static readonly Dictionary<PacketType, DispatchRow> DispatchRows = new()
    {
        [PacketType.Hello] = new(Accepts.AsHost, ReceiveHello),
        [PacketType.Accepted] = new(Accepts.FromHost, ReceiveAccepted),
        [PacketType.Scene] = new(Accepts.FromHost, static (_, payload) => ReceiveScene(new PacketReader(payload).ReadRemainingUtf8()), Least: 1),
        [PacketType.Identity] = new(Accepts.FromAnyone, ReceiveIdentity),
        [PacketType.PlayerSnapshot] = new(Accepts.FromAnyone, ReceivePlayerSnapshot),
        [PacketType.PlayerState] = new(Accepts.FromAnyone, static (sender, payload) => KeepNewest(playerStates, sender, PlayerStatePacket.Read, payload)),
        [PacketType.PlayerSpecialLines] = new(Accepts.FromAnyone, static (sender, payload) => KeepNewest(playerSpecialLines, sender, PlayerSpecialLinesPacket.Read, payload)),
        [PacketType.Settings] = new(Accepts.FromHost, static (_, payload) => ReceiveSettings(payload), Least: 11, DamagedCounts: true),
        [PacketType.Ping] = new(Accepts.FromAnyone, ReceivePing, Least: 8, Most: 8, DamagedCounts: true),
        [PacketType.Pong] = new(Accepts.FromAnyone, ReceivePong, Least: 8, Most: 8, DamagedCounts: true),
        [PacketType.Disconnect] = new(Accepts.FromAnyone, ReceiveDisconnect),
        [PacketType.Chat] = new(Accepts.FromAnyone, ReceiveChat, Least: 6, DamagedCounts: true),
        [PacketType.CustomLevel] = new(Accepts.FromHost, ReceiveCustomLevelChunk, Least: CustomLevelPacket.HeaderSize),
        [PacketType.HostFps] = new(Accepts.FromHost, static (sender, payload) => Enqueue(hostFpsPackets, sender, HostFpsPacket.Read, payload), DamagedCounts: true),
        [PacketType.HostPing] = new(Accepts.FromHost, ReceiveHostPing, DamagedCounts: true),
        [PacketType.CustomLevelSuggestion] = new(Accepts.AsHost, ReceiveSuggestion, Most: CustomLevelSuggestionPacket.MostBytes),
        [PacketType.PeerName] = new(Accepts.FromHost, ReceivePeerName),
        [PacketType.PlayerDamage] = new(Accepts.FromHost, static (sender, payload) => Enqueue(PlayerDamage, sender, PlayerDamagePacket.Read, payload), DamagedCounts: true),
        [PacketType.PvpDamage] = new(Accepts.FromAnyone, static (sender, payload) => Enqueue(PvpDamage, sender, PlayerDamagePacket.Read, payload), DamagedCounts: true),
        [PacketType.ShotVisual] = new(Accepts.FromAnyone, static (sender, payload) => Enqueue(ShotVisuals, sender, ShotVisualPacket.Read, payload), DamagedCounts: true),
        [PacketType.PlayerGrab] = new(Accepts.FromAnyone, static (sender, payload) => Enqueue(PlayerGrabs, sender, PlayerGrabPacket.Read, payload), DamagedCounts: true),
        [PacketType.ProjectileImpact] = new(Accepts.FromAnyone, static (sender, payload) => Enqueue(ProjectileImpacts, sender, ProjectileImpactPacket.Read, payload), DamagedCounts: true),
        [PacketType.VelvetWeb] = new(Accepts.FromAnyone, static (sender, payload) => Enqueue(VelvetWebs, sender, VelvetWebPacket.Read, payload), DamagedCounts: true),
        [PacketType.PlayerTeleport] = new(Accepts.FromHost, static (sender, payload) => Enqueue(PlayerTeleports, sender, PlayerTeleportPacket.Read, payload), DamagedCounts: true),
        [PacketType.TeleportRequest] = new(Accepts.AsHost, static (sender, payload) => Enqueue(TeleportRequests, sender, TeleportRequestPacket.Read, payload), DamagedCounts: true),
        [PacketType.VehicleEject] = new(Accepts.FromHost, static (sender, payload) => Enqueue(VehicleEjects, sender, VehicleEjectPacket.Read, payload), DamagedCounts: true),
        [PacketType.VehicleImpact] = new(Accepts.FromHost, static (sender, payload) => Enqueue(VehicleImpacts, sender, VehicleImpactPacket.Read, payload), DamagedCounts: true),
        [PacketType.PlayerKill] = ToParts(Accepts.AsHost, PlayerKillPacket.Read),
        [PacketType.KillScreenEffect] = ToParts(Accepts.FromHost, KillScreenEffectPacket.Read),
        [PacketType.PlayerPerformance] = ToParts(Accepts.ThroughHost, PlayerPerformancePacket.Read),
        [PacketType.DuneEat] = ToParts(Accepts.FromAnyone, DuneEatPacket.Read),
        [PacketType.PlayerCarry] = ToParts(Accepts.ThroughHost, PlayerCarryPacket.Read),
        [PacketType.Team] = ToParts(Accepts.ThroughHost, TeamPacket.Read),
        [PacketType.Headlamp] = ToParts(Accepts.FromAnyone, HeadlampPacket.Read) with { Least = HeadlampPacket.Length, Most = HeadlampPacket.Length },
        [PacketType.Graffiti] = new(Accepts.ThroughHost, ReceiveGraffiti, GraffitiPacket.Least, GraffitiPacket.Most, DamagedCounts: true, HasRoomForGraffiti),
        [PacketType.Observer] = ToParts(Accepts.ThroughHost, ObserverEventPacket.Read),
        [PacketType.ObserverKill] = ToParts(Accepts.FromHost, ObserverKillPacket.Read),
        [PacketType.ObserverState] = ToParts(Accepts.FromHost, ObserverStatePacket.Read),
        [PacketType.PropHunt] = ToParts(Accepts.ThroughHost, PropHuntPacket.Read) with { Least = PropHuntPacket.Least, Most = PropHuntPacket.Most },
        [PacketType.ReloadEffect] = new(Accepts.FromAnyone, static (sender, payload) => Enqueue(ReloadEffects, sender, ReloadEffectPacket.Read, payload), DamagedCounts: true),
        [PacketType.PlayerSound] = new(Accepts.FromAnyone, ReceivePlayerSound, DamagedCounts: true),
        [PacketType.BulletHoles] = new(Accepts.FromAnyone, static (sender, payload) => Enqueue(BulletHoles, sender, BulletHolesPacket.Read, payload), DamagedCounts: true),
        [PacketType.HalfControl] = new(Accepts.FromHost, static (sender, payload) => Enqueue(HalfControls, sender, HalfControlPacket.Read, payload), DamagedCounts: true),
        [PacketType.WorldInteraction] = new(Accepts.ThroughHost, ReceiveWorldInteraction, DamagedCounts: true),
        [PacketType.WorldEnvironment] = new(Accepts.FromHost, ReceiveWorldEnvironment, DamagedCounts: true),
        [PacketType.WorldFire] = new(Accepts.FromHost, ReceiveWorldFire, DamagedCounts: true),
        [PacketType.DoorState] = new(Accepts.ThroughHost, ReceiveDoorState, DamagedCounts: true),
        [PacketType.MissionFinished] = new(Accepts.FromHost, ReceiveMissionFinished, DamagedCounts: true),
        [PacketType.WorldSnapshot] = new(Accepts.FromHost, ReceiveWorldSnapshot),
        [PacketType.WorldInput] = new(Accepts.AsHost, ReceiveWorldInput),
        [PacketType.WorldDamage] = new(Accepts.AsHost, ReceiveWorldDamage, DamagedCounts: true),
        [PacketType.WorldExplosion] = new(Accepts.FromHost, ReceiveWorldExplosion, DamagedCounts: true),
        [PacketType.NpcSnapshot] = new(Accepts.FromHost, static (sender, payload) => Enqueue(NpcSnapshots, sender, NpcSnapshotPacket.Read, payload), DamagedCounts: true),
        [PacketType.NpcSpeech] = new(Accepts.FromHost, static (sender, payload) => Enqueue(NpcSpeeches, sender, NpcSpeechPacket.Read, payload), DamagedCounts: true),
        [PacketType.NpcDamage] = new(Accepts.AsHost, static (sender, payload) => Enqueue(NpcDamages, sender, NpcDamagePacket.Read, payload), DamagedCounts: true),
        [PacketType.NpcGrab] = new(Accepts.AsHost, static (sender, payload) => Enqueue(NpcGrabs, sender, NpcGrabPacket.Read, payload), DamagedCounts: true),
        [PacketType.NpcImpulse] = new(Accepts.AsHost, static (sender, payload) => Enqueue(NpcImpulses, sender, NpcImpulsePacket.Read, payload), DamagedCounts: true),
        [PacketType.EditorCursor] = new(Accepts.ThroughHost, ReceiveEditorCursor, DamagedCounts: true),
        [PacketType.EditorSnapshotRequest] = ToEditor(Accepts.AsHost, EditorSnapshotRequestPacket.Read),
        [PacketType.EditorSnapshot] = ToEditor(Accepts.FromHost, EditorSnapshotPacket.Read),
        [PacketType.EditorEdit] = ToEditor(Accepts.AsHost, EditorEditPacket.Read) with { Trusts = LevelEditorReplication.MayBuildHere },
        [PacketType.EditorCommit] = ToEditor(Accepts.FromHost, EditorCommitPacket.Read),
        [PacketType.EditorChecksum] = ToEditor(Accepts.FromHost, EditorChecksumPacket.Read),
        [PacketType.EditorClose] = ToEditor(Accepts.FromHost, EditorClosePacket.Read),
        [PacketType.EditorCloseReady] = ToEditor(Accepts.AsHost, EditorCloseReadyPacket.Read),
        [PacketType.AddonManifest] = new(Accepts.FromAnyone, static (sender, payload) => ReceiveAddon(PacketType.AddonManifest, sender, payload)),
        [PacketType.AddonMessage] = new(Accepts.FromAnyone, static (sender, payload) => ReceiveAddon(PacketType.AddonMessage, sender, payload))
    };

    /// <summary>Every part of the lobby hears of it, on the main thread.</summary>
    static DispatchRow ToParts<T>(Accepts accepts, Reading<T> read) where T : IGamePacket => new(accepts, (sender, payload) =>
    {
        T packet = Read(payload, read);
        lock (statusLock) AddNews(sender, packet);
        return true;
    }, DamagedCounts: true);

    /// <summary>His first packet may overtake his hello. One who has left is not heard: the next player may have his id. The caller holds the lock.</summary>
    static void AddNews(ushort sender, IGamePacket packet)
    {
        if (TouchPeerLocked(sender) != null) news.Add(new(sender, packet));
    }

    /// <summary>The host's own word to his parts: they hear of him, or of those for whom no player speaks (0), as they do of clients.</summary>
    internal static void TellParts(ushort sender, IGamePacket packet)
    {
        lock (statusLock) news.Add(new(sender, packet));
    }

    /// <summary>
    /// False when the packet is no sign of life. Nothing that a peer sends ends the session: an error costs the packet that caused it.
    /// </summary>
    static bool Dispatch(ushort sender, ArraySegment<byte> packet)
    {
        if (!PacketCodec.TryPeek(packet, out PacketType type, out int length)) return false;
        // Nothing of one who has left is kept, as the next player may get his id. Whoever says hello is that one.
        if (type is not (PacketType.Hello or PacketType.Ping) && HasLeft(sender)) return false;
        if (!DispatchRows.TryGetValue(type, out DispatchRow row)) return true;
        bool isFromHost = !isHost && sender == hostPeerId;
        bool isAccepted = row.Accepts switch { Accepts.AsHost => isHost, Accepts.FromHost => isFromHost, Accepts.ThroughHost => isHost || isFromHost, _ => true };
        if (!isAccepted) return true;
        int most = row.Most ?? (isFromHost || row.Trusts?.Invoke(sender) == true ? PacketCodec.MaxPayloadLength : MostFromPlayers);
        if (length < row.Least || length > most) return row.DamagedCounts;
        if (row.HasRoomFor?.Invoke(sender) == false) return true;
        try { return PacketCodec.TryDecode(packet, out PayloadPacket decoded) && row.Handle(sender, decoded.Payload); }
        catch (Exception error)
        {
            LogSparingly($"Dropped {type} packet from peer {sender} ({length} bytes): {error.GetType().Name}: {error.Message}");
            return row.DamagedCounts;
        }
    }

    static bool HasRoomForGraffiti(ushort sender)
    {
        lock (statusLock) return graffiti.HasRoomFor(sender, isFromHost: !isHost);
    }

    static bool ReceiveGraffiti(ushort sender, ArraySegment<byte> payload)
    {
        GraffitiPacket packet = Read(payload, GraffitiPacket.Read);
        lock (statusLock)
            if (TouchPeerLocked(sender) != null) graffiti.Add(sender, packet);
        return true;
    }

    internal static bool TryTakeGraffiti(out ushort sender, out GraffitiPacket packet)
    {
        lock (statusLock) return graffiti.TryTake(Time.RealNow, isFromHost: !isHost, out sender, out packet);
    }

    delegate T Reading<T>(ref PacketReader reader);

    static T Read<T>(ArraySegment<byte> payload, Reading<T> read)
    {
        PacketReader reader = new(payload);
        return read(ref reader);
    }

    static bool Enqueue<T>(EventQueue<T> queue, ushort sender, Reading<T> read, ArraySegment<byte> payload)
    {
        T packet = Read(payload, read);
        lock (statusLock) queue.Add(sender, packet);
        return true;
    }

    static bool TryTake<T>(EventQueue<T> queue, out ushort sender, out T packet, HashSet<ushort>? except = null)
    {
        lock (statusLock) return queue.TryTake(out sender, out packet, except);
    }

    internal static bool HasNewsOfScene
    {
        get { lock (statusLock) return news.TellsOfScene; }
    }

    internal static bool TryTakeNews(out LobbyNews taken)
    {
        lock (statusLock) return news.TryTake(out taken);
    }

    public static bool TryTakeHostFps(out ushort sender, out HostFpsPacket packet) => TryTake(hostFpsPackets, out sender, out packet);
    public static bool TryTakeIdentity(out ushort sender, out IdentityPacket identity) => TryTake(identities, out sender, out identity);

    public static bool TryTakeCustomLevelSuggestion(out ushort sender, out CustomLevelSuggestionPacket suggestion) =>
        TryTake(customLevelSuggestions, out sender, out suggestion);

    /// <summary>What was received and nobody has taken yet. The caller holds the lock.</summary>
    static void ClearPeerQueuesLocked()
    {
        LobbyMemory.ClearAll();
        receivedChatIds.Clear();
        blockedPeers.Clear();
        levelReceiver = new();
    }
}
