/*
 * Reads the player's body into one snapshot packet: poses of root, arms, gun, limbs and tails,
 * with its vehicle, disguise and the mechanism that carries it. Root, arms, limbs and disguise are
 * given in world space, the gun's parts relative to their parents, and tails relative to the root.
 * Nothing on the body is changed.
 */
using Vornak.Engine.Physics;

namespace Vornak.Online;

// How the body is read.
public sealed partial class LocalPlayerReplication
{
    internal static PlayerSnapshotPacket Serialize(int sequence, BodyScript body)
    {
        using MultiplayerPerformance.Measurement time = MultiplayerPerformance.Measure(MultiplayerPerformance.Figure.TellingOwn);
        Transform root = body.Transform;
        List<RigidBody> tailBodies = NetworkAvatarUtilities.GetNetworkTailBodies(body);
        // Zero stands for no mechanism, and stays when there is no world replication.
        ulong mechanism = 0;
        Vector2 offset = default;
        WorldReplication.Instance?.doors.TryGetPlayerSupport(body, out mechanism, out offset, out _);
        // Zero means no vehicle, also when the vehicle has no id to send. The uses of curVehicle
        // below depend on this not being zero.
        ulong vehicle = WorldReplication.Instance?.VehicleWireId(body.curVehicle) ?? 0;
        Transform? disguise = body.Get<PropHuntDisguise>()?.Thing;
        // The head's angle is measured from the vehicle's main part while riding, otherwise from
        // the root.
        float reference = vehicle == 0 ? root.Angle : body.curVehicle!.mainPart.Transform.Angle;
        return new(sequence, vehicle != 0, vehicle, vehicle != 0 && body.curVehicle!.occupant == body, (byte)body.CurrentState, body.isRight, body.Owner.IsActive,
            Angles.Between(reference, body.headTransform.Angle), World(root), World(body.Arms), Local(body.gunTransform), Local(body.gunAnimTransform),
            [.. body.limbs.Select(static limb => new PlayerSnapshotLimbState(World(limb.Transform)))],
            [.. tailBodies.Select(part => NetworkAvatarUtilities.CreateTailBaseState(root, part.Transform))],
            [.. body.tails.Select(tail => NetworkAvatarUtilities.CreateTailBaseState(root, tail))],
            PropHuntDisguise.FeetOffset(body), disguise == null ? null : World(disguise), mechanism, offset.X, offset.Y,
            body.grounded) { Brakes = vehicle != 0 && body.upVector < 0 };
    }

    static PlayerSnapshotPose World(Transform part) => Pose(part.Position, part.Angle);
    static PlayerSnapshotPose Local(Transform part) => Pose(part.LocalPosition, part.LocalAngle);
    static PlayerSnapshotPose Pose(Vector2 position, float angle) => new(position.X, position.Y, angle);
}
