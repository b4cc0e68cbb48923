using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

// What carries the player: a door, a platform, a kart or another player. Here it may stand elsewhere than on his own device, and he keeps his place on it.
public sealed partial class NetworkAvatarReplication
{
    /// <summary>How fast the puppet makes good for having changed from one ground to another, per second.</summary>
    const float OffsetDecay = 8;

    /// <summary>Seconds between two reminders that his seat is taken.</summary>
    const double EjectInterval = 1;

    /// <summary>Seconds for which a vehicle passes through the puppet after he was last on it.</summary>
    const float BearingTime = 0.5f;

    Transform? carrier;

    /// <summary>On whose hip he lies.</summary>
    BodyScript? holder;

    /// <summary>Where the carrier stood on the player's own device when he told.</summary>
    Footing sentFooting;
    Vector2 footingOffset;
    double nextEject;

    /// <summary>Where he says that he sits, while somebody else does here.</summary>
    internal VehicleBase? contestedVehicle;

    bool IsSeated => remoteBody is { inVehicle: true, curVehicle: not null };

    /// <summary>Where the carrier stands here. Only vehicles and players turn whom they carry.</summary>
    Footing OwnFooting => carrier == null || carrier.IsRemoved ? sentFooting
        : holder != null ? PlayerCarryPair.PlaceOn(holder)
        : IsSeated ? new(remoteBody!.curVehicle!.SeatOf(remoteBody), remoteBody.curVehicle.mainPart.Transform.Angle) : new(carrier.Position, 0);

    void FollowCarrier(BodyScript body, in PlayerSnapshotPacket snapshot)
    {
        Footing sentBefore = sentFooting, ownBefore = OwnFooting;
        holder = snapshot.Limbs.Length > BodyScript.Pelvis ? PlayerCarrySystem.CarrierOf(remotePeerId) : null;
        Transform? now = holder != null ? holder.mainTorso.Transform
            : IsSeated ? body.curVehicle!.mainPart.Transform : WorldReplication.Instance?.doors.SupportTransform(snapshot.MechanismId);
        sentFooting = holder != null ? new(snapshot.Limbs[BodyScript.Pelvis].Body.Position, snapshot.Limbs[BodyScript.Pelvis].Body.Rotation)
            : IsSeated ? new(snapshot.Body.Position, snapshot.Body.Rotation)
            : now == null ? default : new(snapshot.Body.Position - new Vector2(snapshot.MechanismOffsetX, snapshot.MechanismOffsetY), 0);
        BeBorne(now?.Owner.Get<VehiclePart>()?.vehicle);
        if (now == carrier) return;
        carrier = now;
        if (IsSeated || holder != null) footingOffset = Vector2.Zero;
        else footingOffset += ownBefore.Position - sentBefore.Position - (OwnFooting.Position - sentFooting.Position);
        pose.GoOn(OwnFooting, footingOffset);
    }

    /// <summary>The vehicle below him takes the puppet along. If that also pushed it, or its driver, the two would drive on for ever.</summary>
    void BeBorne(VehicleBase? vehicle)
    {
        if (vehicle == null) return;
        foreach (VehiclePart part in vehicle.parts) PhysicsWorld.LetPass(part.col, remoteColliders, BearingTime);
        if (vehicle.occupant is { } driver) PhysicsWorld.LetPass(driver.coll, remoteColliders, BearingTime);
    }

    /// <summary>He sits where he says, if the seat is free here.</summary>
    void SynchronizeRemoteVehicle(BodyScript body, in PlayerSnapshotPacket snapshot)
    {
        contestedVehicle = null;
        if (WorldReplication.Instance is not { } world) return;
        if (world.VehicleWireId(body.curVehicle) == snapshot.VehicleId && (body.curVehicle == null || (body.curVehicle.occupant == body) == snapshot.IsVehicleDriver)) return;
        if (body.curVehicle != null) body.ExitVehicle();
        if (world.FindVehicle(snapshot.VehicleId) is not { } vehicle) return;
        if (vehicle.occupant == null || !snapshot.IsVehicleDriver)
        {
            // Without a joint: a puppet must not hold the vehicle.
            vehicle.Board(body, snapshot.IsVehicleDriver);
            return;
        }
        contestedVehicle = vehicle;
        if (!MultiplayerSession.IsHosting || Time.UnscaledNow < nextEject) return;
        nextEject = Time.UnscaledNow + EjectInterval;
        MultiplayerSession.Send(new VehicleEjectPacket(), remotePeerId);
    }
}
