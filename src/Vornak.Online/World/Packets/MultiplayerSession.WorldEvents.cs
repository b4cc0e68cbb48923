/*
 * Keeps what arrives about interactions, doors, fires, the mission's end and the environment until
 * a frame takes it. Events wait in queues, since each one counts, while of the environment only
 * the newest state is kept. Door packets are first sorted by direction. ForgetWorldEvents empties
 * all five containers under statusLock.
 */
namespace Vornak.Online;

/// <summary>What becomes of the world beside its moving things, between the receiving thread and the frame that acts on it.</summary>
public static partial class MultiplayerSession
{
    internal static readonly EventQueue<WorldInteractionPacket> WorldInteractions = new();
    internal static readonly EventQueue<DoorStatePacket> DoorStates = new();
    internal static readonly EventQueue<WorldFirePacket> WorldFires = new(capacity: 1024);
    internal static readonly EventQueue<MissionFinishedPacket> MissionEnds = new();

    static readonly NewestOfEach<WorldEnvironmentPacket> worldEnvironments = new();

    public static bool TryTakeWorldEnvironment(out ushort sender, out WorldEnvironmentPacket environment) => TryTakeNewest(worldEnvironments, out sender, out environment);

    /// <summary>Everybody may ask the host; only he answers.</summary>
    static bool ReceiveWorldInteraction(ushort sender, ArraySegment<byte> payload) => Enqueue(WorldInteractions, sender, WorldInteractionPacket.Read, payload);

    static bool ReceiveDoorState(ushort sender, ArraySegment<byte> payload)
    {
        DoorStatePacket packet = Read(payload, DoorStatePacket.Read);
        // Requests are for the host and states for clients. A request on a client (true != false)
        // is dropped, and so are states on the host (false != true). Dropping still returns true.
        if ((packet.OpCode == DoorStateOpCode.RequestSnapshot) != isHost) return true;
        lock (statusLock) DoorStates.Add(sender, packet);
        return true;
    }

    static bool ReceiveWorldEnvironment(ushort sender, ArraySegment<byte> payload) => KeepNewest(worldEnvironments, sender, WorldEnvironmentPacket.Read, payload);
    static bool ReceiveWorldFire(ushort sender, ArraySegment<byte> payload) => Enqueue(WorldFires, sender, WorldFirePacket.Read, payload);
    static bool ReceiveMissionFinished(ushort sender, ArraySegment<byte> payload) => Enqueue(MissionEnds, sender, MissionFinishedPacket.Read, payload);

    internal static void ForgetWorldEvents()
    {
        lock (statusLock) ClearWorldEventsLocked();
    }

    /// <summary>
    /// The caller must hold statusLock, because the receiving thread fills these containers.
    /// </summary>
    static void ClearWorldEventsLocked()
    {
        WorldInteractions.Clear();
        DoorStates.Clear();
        WorldFires.Clear();
        MissionEnds.Clear();
        worldEnvironments.Clear();
    }
}
