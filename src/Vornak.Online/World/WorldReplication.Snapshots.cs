using Vornak.Engine.Physics;

namespace Vornak.Online;

// The host tells where things are: in each physics step those that have moved, and now and then all.
public sealed partial class WorldReplication
{
    const double FullSnapshotInterval = 3;

    /// <summary>Seconds for which news are told again: packets get lost, and nothing else would tell where a thing has come to rest.</summary>
    internal const double RepeatTime = 0.5;

    /// <summary>Full snapshots that still name a thing which came about in play and is gone.</summary>
    const int MostFarewells = 10;

    double nextFullWorldSnapshot;
    int worldSnapshotSequence;

    /// <summary>The last one that was applied; null before the first.</summary>
    int? lastReceivedWorldSnapshotSequence;

    /// <summary>The host has told of all things. What he said before had happened before this player came.</summary>
    bool knowsAll;

    readonly List<WorldBodySnapshot> news = [];

    // ---- On the host ----

    /// <summary>To whoever has just come. He has no picture of the world until this arrives.</summary>
    void TellAll(ushort peer)
    {
        nextFullWorldSnapshot = 0;
        if (BuildWorldSnapshot() is { } all) MultiplayerSession.TrySendSerialized(all.Type, DeliverySettings.Lossless, PacketCodec.Encode(all), peer);
    }

    /// <summary>Since the scene or the session began: snapshots, and bodies told of in them.</summary>
    public (int Packets, int States) Sent { get; private set; }

    void SendWorldSnapshot()
    {
        if (BuildWorldSnapshot() is not { } snapshot) return;
        MultiplayerSession.Send(snapshot, 0);
        Sent = (Sent.Packets + 1, Sent.States + snapshot.Bodies.Length);
        MultiplayerPerformance.Add(MultiplayerPerformance.Figure.WorldPacketsSent, 1);
        MultiplayerPerformance.Add(MultiplayerPerformance.Figure.ThingsSent, snapshot.Bodies.Length);
    }

    WorldSnapshotPacket? BuildWorldSnapshot()
    {
        worldSnapshotSequence++;
        double now = Time.UnscaledNow;
        bool isFull = now >= nextFullWorldSnapshot;
        if (isFull) nextFullWorldSnapshot = now + FullSnapshotInterval;
        news.Clear();
        foreach (WorldBody known in bodies.All)
            if (known.Door is null && (isFull || MayHaveNews(known))) Tell(known, isFull, now);
        return isFull || news.Count > 0 ? new(MultiplayerSession.SnapshotEpoch, worldSnapshotSequence, [.. news], paths.Clock) : null;
    }

    /// <summary>Nothing new comes from what goes on sleeping or stays away.</summary>
    static bool MayHaveNews(WorldBody known) =>
        known.Told is not { Awake: false } told || told.Destroyed != known.Body.IsRemoved || known.Body.IsAwake || known.IsNews;

    void Tell(WorldBody known, bool isFull, double now)
    {
        WorldBodySnapshot state = CaptureWorldBodyState(known);
        if (known.Told is not { } told || !told.WireEquals(state)) (known.Told, known.ChangedAt) = (state, now);
        if (isFull || known.IsNews) news.Add(state);
        if (isFull && state.Destroyed && !known.IsOfLevel && ++known.Farewells == MostFarewells) bodies.Forget(known);
    }

    static WorldBodySnapshot CaptureWorldBodyState(WorldBody known)
    {
        if (known.Body == null) return new() { Id = known.WireId, Destroyed = true };
        RigidBody body = known.Body;
        bool isHeld = known.Holder != null;
        return new()
        {
            Id = known.WireId,
            IsCrate = known.Crate != null,
            CratePrefabId = known.CratePrefabId,
            Position = body.Position,
            Rotation = body.Rotation,
            Velocity = body.Velocity,
            AngularVelocity = body.AngularVelocity,
            GravityScale = body.GravityScale,
            Constraints = known.Constraints,
            BodyType = body.Type,
            Simulated = body.Simulated,
            Awake = body.IsAwake,
            SafetyRailing = known.IsRailing,
            SafetyRailingAttached = known.IsRailing && isHeld,
            IsVehiclePart = known.VehiclePart != null,
            VehiclePartHealth = known.VehiclePart?.health ?? 0,
            VehicleHealth = known.VehiclePart?.vehicle.health ?? 0,
            VehicleEngineDisabled = known.VehiclePart is { vehicle.engineDisabled: true },
            VehicleJointAttached = known.VehiclePart != null && isHeld,
            IsDroppedWeapon = known.Weapon != null,
            WeaponId = NetworkWireId.FromString(known.Weapon?.stats?.name),
            Ammo = known.Weapon?.ammoAmount ?? 0
        };
    }

    // ---- On a client ----

    void TakeWorldSnapshot()
    {
        if (!MultiplayerSession.TryTake(out _, out WorldSnapshotPacket snapshot) || !MultiplayerSession.IsSnapshotEpochCurrent(snapshot.SceneEpoch)) return;
        MultiplayerPerformance.Add(MultiplayerPerformance.Figure.WorldPacketsReceived, 1);
        MultiplayerPerformance.Add(MultiplayerPerformance.Figure.ThingsReceived, snapshot.Bodies.Length);
        // The first one of all things may be overtaken by news of some.
        bool isLate = lastReceivedWorldSnapshotSequence is { } last && !WorldSnapshotPacket.IsNewer(snapshot.Sequence, last);
        if (isLate && knowsAll) return;
        if (!isLate) lastReceivedWorldSnapshotSequence = snapshot.Sequence;
        if (!isLate && snapshot.SampleTime is { } time) paths.Observe(time, Time.RealNow);
        bool isHistory = !knowsAll;
        knowsAll = knowsAll || snapshot.Bodies.Length >= bodies.All.Count(static known => known.IsOfLevel && known.Door is null);
        foreach (WorldBodySnapshot state in snapshot.Bodies)
            if (!isLate || bodies.FindBody(state.Id)?.State == null) Take(state, snapshot.SampleTime ?? paths.Clock, isHistory);
    }

    void Take(in WorldBodySnapshot state, float sampleTime, bool isHistory)
    {
        WorldBody? known = bodies.FindBody(state.Id);
        if (state.Destroyed)
        {
            if (known == null) return;
            End(known, isHistory);
            if (known.IsMadeHere) bodies.Forget(known);
            return;
        }
        if (known is { IsEnded: true } || !state.IsFinite) return;
        if (known == null || known.Body == null) known = state.IsDroppedWeapon ? weapons.Make(state) : MakeCrate(state);
        else DroppedWeaponReplication.Synchronize(known, state);
        if (known != null) bodies.ApplyAuthoritativeState(known, state, sampleTime);
    }
}
