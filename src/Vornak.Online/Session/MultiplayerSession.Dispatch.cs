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
    /// <param name="HasRoomFor">Asked for the sender of what is large, before it is inflated.</param>
    /// <param name="Trusts">Players whose packets may be as long as the host's.</param>
    readonly record struct DispatchRow(
        Accepts Accepts, Handler Handle, int Least = 0, int? Most = null, Func<ushort, bool>? HasRoomFor = null, Func<ushort, bool>? Trusts = null);

    /// <summary>Far more than any of them needs. A few bytes can be inflated to 16 MiB.</summary>
    const int MostFromPlayers = 256 << 10;

    static readonly InflationAllowance inflated = new();
    static readonly LobbyNewsQueue news = new();
    static readonly GraffitiQueue graffiti = new();

    static readonly Dictionary<PacketType, DispatchRow> DispatchRows = new()
    {
        [PacketType.Hello] = new(Accepts.AsHost, ReceiveHello),
        [PacketType.Accepted] = new(Accepts.FromHost, ReceiveAccepted),
        [PacketType.Scene] = new(Accepts.FromHost, static (_, payload) => ReceiveScene(new PacketReader(payload).ReadRemainingUtf8()), Least: 1),
        [PacketType.Identity] = new(Accepts.FromAnyone, ReceiveIdentity),
        [PacketType.PlayerSnapshot] = new(Accepts.FromAnyone, ReceivePlayerSnapshot),
        [PacketType.PlayerState] = ToNewest(Accepts.FromAnyone, PlayerStatePacket.Read),
        [PacketType.PlayerSpecialLines] = ToNewest(Accepts.FromAnyone, PlayerSpecialLinesPacket.Read),
        [PacketType.Settings] = new(Accepts.FromHost, static (_, payload) => ReceiveSettings(payload), Least: 11),
        [PacketType.Ping] = new(Accepts.FromAnyone, ReceivePing, Least: 8, Most: 8),
        [PacketType.Pong] = new(Accepts.FromAnyone, ReceivePong, Least: 8, Most: 8),
        [PacketType.Disconnect] = new(Accepts.FromAnyone, ReceiveDisconnect),
        [PacketType.Chat] = new(Accepts.FromAnyone, ReceiveChat, Least: 6),
        [PacketType.CustomLevel] = new(Accepts.FromHost, ReceiveCustomLevelChunk, Least: CustomLevelPacket.HeaderSize),
        [PacketType.HostFps] = ToQueue(Accepts.FromHost, HostFpsPacket.Read),
        [PacketType.HostPing] = new(Accepts.FromHost, ReceiveHostPing),
        [PacketType.CustomLevelSuggestion] = ToQueue(Accepts.AsHost, CustomLevelSuggestionPacket.Read) with { Most = CustomLevelSuggestionPacket.MostBytes },
        [PacketType.PeerName] = new(Accepts.FromHost, ReceivePeerName),
        [PacketType.PlayerDamage] = ToQueue(Accepts.FromHost, PlayerDamagePacket.Read),
        [PacketType.PvpDamage] = ToQueue(Accepts.FromAnyone, PvpDamagePacket.Read),
        [PacketType.ShotVisual] = ToQueue(Accepts.FromAnyone, ShotVisualPacket.Read),
        [PacketType.PlayerGrab] = ToQueue(Accepts.FromAnyone, PlayerGrabPacket.Read),
        [PacketType.ProjectileImpact] = ToQueue(Accepts.FromAnyone, ProjectileImpactPacket.Read),
        [PacketType.VelvetWeb] = ToQueue(Accepts.FromAnyone, VelvetWebPacket.Read),
        [PacketType.PlayerTeleport] = ToQueue(Accepts.FromHost, PlayerTeleportPacket.Read),
        [PacketType.TeleportRequest] = ToQueue(Accepts.AsHost, TeleportRequestPacket.Read),
        [PacketType.VehicleEject] = ToQueue(Accepts.FromHost, VehicleEjectPacket.Read),
        [PacketType.VehicleImpact] = ToQueue(Accepts.FromHost, VehicleImpactPacket.Read),
        [PacketType.PlayerKill] = ToParts(Accepts.AsHost, PlayerKillPacket.Read),
        [PacketType.KillScreenEffect] = ToParts(Accepts.FromHost, KillScreenEffectPacket.Read),
        [PacketType.PlayerPerformance] = ToParts(Accepts.ThroughHost, PlayerPerformancePacket.Read),
        [PacketType.DuneEat] = ToParts(Accepts.FromAnyone, DuneEatPacket.Read),
        [PacketType.PlayerCarry] = ToParts(Accepts.ThroughHost, PlayerCarryPacket.Read),
        [PacketType.Team] = ToParts(Accepts.ThroughHost, TeamPacket.Read),
        [PacketType.Headlamp] = ToParts(Accepts.FromAnyone, HeadlampPacket.Read) with { Least = HeadlampPacket.Length, Most = HeadlampPacket.Length },
        [PacketType.Graffiti] = new(Accepts.ThroughHost, ReceiveGraffiti, GraffitiPacket.Least, GraffitiPacket.Most, HasRoomForGraffiti),
        [PacketType.Observer] = ToParts(Accepts.ThroughHost, ObserverEventPacket.Read),
        [PacketType.ObserverKill] = ToParts(Accepts.FromHost, ObserverKillPacket.Read),
        [PacketType.ObserverState] = ToParts(Accepts.FromHost, ObserverStatePacket.Read),
        [PacketType.PropHunt] = ToParts(Accepts.ThroughHost, PropHuntPacket.Read) with { Least = PropHuntPacket.Least, Most = PropHuntPacket.Most },
        [PacketType.ReloadEffect] = ToQueue(Accepts.FromAnyone, ReloadEffectPacket.Read),
        [PacketType.PlayerSound] = ToQueue(Accepts.FromAnyone, PlayerSoundPacket.Read),
        [PacketType.BulletHoles] = ToQueue(Accepts.FromAnyone, BulletHolesPacket.Read),
        [PacketType.HalfControl] = ToQueue(Accepts.FromHost, HalfControlPacket.Read),
        [PacketType.WorldInteraction] = ToQueue(Accepts.ThroughHost, WorldInteractionPacket.Read),
        [PacketType.WorldEnvironment] = ToNewest(Accepts.FromHost, WorldEnvironmentPacket.Read),
        [PacketType.WorldFire] = ToQueue(Accepts.FromHost, WorldFirePacket.Read),
        [PacketType.DoorState] = ToQueue(Accepts.ThroughHost, DoorStatePacket.Read),
        [PacketType.MissionFinished] = ToQueue(Accepts.FromHost, MissionFinishedPacket.Read),
        [PacketType.WorldSnapshot] = new(Accepts.FromHost, ReceiveWorldSnapshot),
        [PacketType.WorldInput] = new(Accepts.AsHost, ReceiveWorldInput),
        [PacketType.WorldDamage] = ToQueue(Accepts.AsHost, WorldDamagePacket.Read),
        [PacketType.WorldExplosion] = ToQueue(Accepts.FromHost, WorldExplosionPacket.Read),
        [PacketType.NpcSnapshot] = ToQueue(Accepts.FromHost, NpcSnapshotPacket.Read),
        [PacketType.NpcSpeech] = ToQueue(Accepts.FromHost, NpcSpeechPacket.Read),
        [PacketType.NpcDamage] = ToQueue(Accepts.AsHost, NpcDamagePacket.Read),
        [PacketType.NpcGrab] = ToQueue(Accepts.AsHost, NpcGrabPacket.Read),
        [PacketType.NpcImpulse] = ToQueue(Accepts.AsHost, NpcImpulsePacket.Read),
        [PacketType.EditorCursor] = new(Accepts.ThroughHost, ReceiveEditorCursor),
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

    /// <summary>One place takes it at its own time, with <see cref="TakeAll"/>.</summary>
    static DispatchRow ToQueue<T>(Accepts accepts, Reading<T> read) => new(accepts, (sender, payload) =>
    {
        Enqueue(sender, Read(payload, read));
        return true;
    });

    /// <summary>Likewise, but only the newest of each player waits.</summary>
    static DispatchRow ToNewest<T>(Accepts accepts, Reading<T> read) => new(accepts, (sender, payload) =>
    {
        T packet = Read(payload, read);
        lock (statusLock) Waiting<T>.States[sender] = packet;
        return true;
    });

    /// <summary>Every part of the lobby hears of it, on the main thread.</summary>
    static DispatchRow ToParts<T>(Accepts accepts, Reading<T> read) where T : IGamePacket => new(accepts, (sender, payload) =>
    {
        T packet = Read(payload, read);
        lock (statusLock) AddNews(sender, packet);
        return true;
    });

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
        if (length < row.Least || length > most) return true;
        if (row.HasRoomFor?.Invoke(sender) == false) return true;
        if (!isFromHost && length > packet.Count && !MayInflate(sender, length)) return true;
        try { return PacketCodec.TryDecode(packet, out PayloadPacket decoded) && row.Handle(sender, decoded.Payload); }
        catch (Exception error)
        {
            LogSparingly($"Dropped {type} packet from peer {sender} ({length} bytes): {error.GetType().Name}: {error.Message}");
            return true;
        }
    }

    static bool MayInflate(ushort sender, int bytes)
    {
        lock (statusLock) return inflated.TryTake(sender, bytes, Clock.Now);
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

    internal static bool HasNewsOfScene
    {
        get { lock (statusLock) return news.TellsOfScene; }
    }

    internal static bool TryTakeNews(out LobbyNews taken)
    {
        lock (statusLock) return news.TryTake(out taken);
    }

    /// <summary>What was received and nobody has taken yet. The caller holds the lock.</summary>
    static void ClearPeerQueuesLocked()
    {
        LobbyMemory.ClearAll();
        receivedChatIds.Clear();
        blockedPeers.Clear();
        levelReceiver = new();
    }
}
