using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Physics;

namespace Vornak.Online;

// How the body is read.
public sealed partial class LocalPlayerReplication
{
    internal static PlayerSnapshotPacket Serialize(int sequence, BodyScript body)
    {
        Transform root = body.Transform;
        List<RigidBody> tailBodies = NetworkAvatarUtilities.GetNetworkTailBodies(body);
        return new(sequence, InVehicle: false, VehicleId: 0, IsVehicleDriver: false, (byte)body.CurrentState, body.isRight, body.Owner.IsActive,
            Angles.Between(root.Angle, body.headTransform.Angle), World(root), World(body.Arms), Local(body.gunTransform), Local(body.gunAnimTransform),
            [.. body.limbs.Select(static limb => new PlayerSnapshotLimbState(World(limb.Transform)))],
            [.. tailBodies.Select(part => NetworkAvatarUtilities.CreateTailBaseState(root, part.Transform))],
            [.. body.tails.Select(tail => NetworkAvatarUtilities.CreateTailBaseState(root, tail))],
            FeetOffsetY: float.NaN, DisguisePose: null, MechanismId: 0, MechanismOffsetX: 0, MechanismOffsetY: 0, body.grounded);
    }

    static PlayerSnapshotPose World(Transform part) => Pose(part.Position, part.Angle);
    static PlayerSnapshotPose Local(Transform part) => Pose(part.LocalPosition, part.LocalAngle);
    static PlayerSnapshotPose Pose(Vector2 position, float angle) => new(position.X, position.Y, angle);
}
