using Vornak.World;

namespace Vornak.Online;

/// <summary>
/// Doors travel on the host. He tells where to whenever that changes, and the clients' doors follow at their own speed; now and then a
/// client asks where all of them are.
/// </summary>
public sealed partial class WorldDoorReplication
{
    /// <summary>Seconds from one question of a client to the next, and to the next try when it could not be sent.</summary>
    const double SnapshotInterval = 5, RetryInterval = 1;

    /// <summary>Distance at which a door is where it should be.</summary>
    const float Arrived = 0.01f;

    sealed class WorldDoor(ulong id, DoorScript door)
    {
        public ulong Id => id;
        public DoorScript Door => door;

        /// <summary>What the host has told last, without the place. Null before that.</summary>
        public DoorStateEntry? State;
    }

    readonly WorldRegistry<DoorScript, WorldDoor> doors = new(static (id, door) => new(id, door));
    readonly List<DoorStateEntry> changed = [];
    double nextSnapshotRequest;

    internal static void Attach() => DoorHooks.Step.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
    {
        if (!WorldReplication.IsClient) return true;
        WorldReplication.Instance!.doors.Follow(call.Door);
        return false;
    });

    internal void Fill(WorldReplication world) => doors.Fill(world, Find.All<DoorScript>(includeInactive: true));

    /// <summary>Doors go on from where they are.</summary>
    internal void Restore()
    {
        foreach (WorldDoor known in doors.All) known.State = null;
        nextSnapshotRequest = 0;
        (referencePlayer, playerReference) = (null, null);
    }

    // ---- On the host ----

    internal void UpdateHost()
    {
        MultiplayerSession.TakeAll<DoorStatePacket>((sender, packet) =>
        {
            if (packet.OpCode == DoorStateOpCode.RequestSnapshot) SendDoorStateSnapshot(sender);
        });
        changed.Clear();
        foreach (WorldDoor known in doors.All)
        {
            if (known.Door == null) continue;
            DoorStateEntry state = Describe(known);
            if (state == known.State) continue;
            known.State = state = state with { Revision = state.Revision + 1 };
            changed.Add(state);
        }
        if (changed.Count > 0) MultiplayerSession.Send(DoorStatePacket.StatesUpdate(MultiplayerSession.SnapshotEpoch, false, [.. changed]), 0);
    }

    static DoorStateEntry Describe(WorldDoor known)
    {
        DoorScript door = known.Door;
        return new(known.Id, known.State?.Revision ?? 0, door.followingFirstPoint, !door.hasStopped, (door.followingFirstPoint ? door.point1 : door.point2).Position);
    }

    void SendDoorStateSnapshot(ushort peer)
    {
        DoorStateEntry[] all = [.. doors.All.Where(static known => known.Door != null).Select(static known =>
            Describe(known) with { Position = known.Door.rb.Position, Rotation = known.Door.rb.Rotation })];
        MultiplayerSession.Send(DoorStatePacket.StatesUpdate(MultiplayerSession.SnapshotEpoch, true, all), peer);
    }

    // ---- On a client ----

    internal void UpdateClient()
    {
        MultiplayerSession.TakeAll<DoorStatePacket>((_, packet) =>
        {
            if (!MultiplayerSession.IsSnapshotEpochCurrent(packet.SceneEpoch)) return;
            foreach (DoorStateEntry state in packet.States) ApplyDoorState(state, packet.IncludesPositions);
        });
        if (Time.UnscaledNow < nextSnapshotRequest || MultiplayerSession.HasPendingReliablePacket(MultiplayerSession.HostPeerId, PacketType.DoorState)) return;
        bool isSent = MultiplayerSession.Send(DoorStatePacket.RequestSnapshot(MultiplayerSession.SnapshotEpoch), MultiplayerSession.HostPeerId);
        nextSnapshotRequest = Time.UnscaledNow + (isSent ? SnapshotInterval : RetryInterval);
    }

    void ApplyDoorState(in DoorStateEntry state, bool includesPosition)
    {
        if (!state.IsFinite || doors.Find(state.Id) is not { } known || known.Door == null) return;
        // The count may run over.
        if (known.State is { } last && (int)(state.Revision - last.Revision) < 0) return;
        DoorScript door = known.Door;
        bool isNew = known.State == null, wasMoving = known.State is { IsMoving: true };
        known.State = state;
        door.followingFirstPoint = state.FollowingFirstPoint;
        (door.followingFirstPoint ? door.point1 : door.point2).Position = state.Target;
        if (includesPosition)
        {
            if (isNew || !state.IsMoving) Put(door, state);
            if (!state.IsMoving) door.source.Stop();
            else if (!door.source.IsPlaying) door.source.Play();
        }
        else if (state.IsMoving && !wasMoving) door.StartMoving();
        else if (wasMoving && !state.IsMoving) door.Stop();
        door.hasStopped = !state.IsMoving;
    }

    /// <summary>What lies on a door that is in its place is left asleep.</summary>
    static void Put(DoorScript door, in DoorStateEntry state)
    {
        if (Vector2.Distance(door.rb.Position, state.Position) < Arrived && MathF.Abs(Angles.Between(door.rb.Rotation, state.Rotation)) < Arrived) return;
        (door.rb.Position, door.rb.Rotation, door.rb.Velocity, door.rb.AngularVelocity) = (state.Position, state.Rotation, Vector2.Zero, 0);
    }

    /// <summary>In each physics step.</summary>
    void Follow(DoorScript door)
    {
        if (doors.Find(door)?.State is not { } state || door.speed <= 0) return;
        Vector2 way = state.Target - door.rb.Position;
        if (way.Length() > Arrived) door.rb.MoveTo(door.rb.Position + Maths.ClampLength(way, door.speed * Time.StepLength), door.rb.Rotation);
        else if (door.rb.Velocity != Vector2.Zero)
        {
            door.rb.Velocity = Vector2.Zero;
            door.source.Stop();
        }
    }
}
