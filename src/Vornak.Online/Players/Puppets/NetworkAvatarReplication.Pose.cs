using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;

namespace Vornak.Online;

// From one snapshot to the next: every part moves from where it is shown to where the newest snapshot has it, and waits there.
public sealed partial class NetworkAvatarReplication
{
    /// <summary>Where a part of the puppet comes from and goes to: on the ground that carries it, or in the space of the part it hangs on.</summary>
    readonly record struct TargetState(Vector2 FromPosition, float FromRotation, Vector2 Position, float Rotation, bool Local)
    {
        public Vector2 PositionAt(float progress) => Vector2.Lerp(FromPosition, Position, progress);
        public float RotationAt(float progress) => Angles.Lerp(FromRotation, Rotation, progress);
        public TargetState StandingAt(Vector2 place, float rotation) => new(place, rotation, place, rotation, Local);
    }

    readonly Dictionary<Transform, TargetState> targets = [];
    readonly NetworkAvatarTransformOrder targetOrder = new();
    readonly SnapshotPace pace = new();

    List<RigidBody> remoteTailBases = [];
    List<SpriteRenderer[]> remoteTailSprites = [], remoteTailRootSprites = [];

    /// <summary>By this puppet.</summary>
    internal bool receivedFirstSnapshot;

    double poseStartedAt;
    float poseDuration = SnapshotPace.ShortestWindow;

    float PoseProgress => Maths.Clamp01((float)(Time.UnscaledNow - poseStartedAt) / poseDuration);

    public void Apply(PlayerSnapshotPacket snapshot)
    {
        if (!snapshot.Body.IsFinite || !CreateRemote()) return;
        BodyScript body = remoteBody!;
        float progress = PoseProgress;
        SynchronizeRemoteVehicle(body, snapshot);
        FollowCarrier(body, snapshot);
        remoteAvatar!.Active = snapshot.IsActive;
        body.CurrentState = (EntityState)Math.Min(snapshot.EntityState, (byte)EntityState.MoveLeft);
        body.grounded = body.coll.StepsAside = snapshot.Grounded;
        if (snapshot.IsRight != body.isRight) body.SwitchDir(force: true);

        SetTarget(body.Transform, snapshot.Body, progress);
        for (int i = 0; i < Math.Min(snapshot.Limbs.Length, body.limbs.Count); i++) SetTarget(body.limbs[i].Transform, snapshot.Limbs[i].Body, progress);
        for (int i = 0; i < Math.Min(snapshot.Tails.Length, body.tails.Length); i++)
            ApplyTailTarget(snapshot.Tails[i], body.tails[i], remoteTailRootSprites[i], snapshot.Body, progress);
        for (int i = 0; i < Math.Min(snapshot.TailBases.Length, remoteTailBases.Count); i++)
            ApplyTailTarget(snapshot.TailBases[i], remoteTailBases[i].Transform, remoteTailSprites[i], snapshot.Body, progress);
        SetTarget(body.Arms, snapshot.ArmsTransform, progress);
        SetTarget(body.gunTransform, snapshot.GunTransform, progress, local: true);
        SetTarget(body.gunAnimTransform, snapshot.GunAnimationTransform, progress, local: true);

        poseDuration = pace.Window(snapshot.Sequence, Time.UnscaledNow, (1 - progress) * poseDuration);
        (poseStartedAt, receivedFirstSnapshot) = (Time.UnscaledNow, true);
    }

    void ApplyTailTarget(PlayerSnapshotTailState tail, Transform part, SpriteRenderer[] sprites, PlayerSnapshotPose root, float progress)
    {
        NetworkAvatarUtilities.ApplyTailSpriteFlip(sprites, tail.Flipped);
        NetworkAvatarUtilities.ApplyTailSpriteColor(sprites, tail.Colors);
        SetTarget(part, new(root.X + tail.OffsetX, root.Y + tail.OffsetY, root.Rotation + tail.Rotation), progress);
    }

    /// <summary>The first snapshot puts the part there at once.</summary>
    void SetTarget(Transform part, PlayerSnapshotPose pose, float progress, bool local = false)
    {
        if (!pose.IsFinite) return;
        (Vector2 position, float rotation) = local ? (pose.Position, pose.Rotation) : (sentFooting.ToLocal(pose.Position), pose.Rotation - sentFooting.Rotation);
        bool isShown = targets.TryGetValue(part, out TargetState before) && receivedFirstSnapshot;
        targets[part] = isShown
            ? new(before.PositionAt(progress), before.RotationAt(progress), position, rotation, local)
            : new(position, rotation, position, rotation, local);
    }

    void TickRemote()
    {
        float progress = PoseProgress;
        if (remoteBody!.grounded) footingOffset *= MathF.Exp(-OffsetDecay * Time.UnscaledDelta);
        Footing footing = OwnFooting;
        foreach (Transform part in targetOrder.Update(targets))
        {
            if (part.IsRemoved) continue;
            TargetState target = targets[part];
            if (target.Local) part.SetLocalPose(target.PositionAt(progress), target.RotationAt(progress));
            else part.SetPose(footing.ToWorld(target.PositionAt(progress)) + footingOffset, target.RotationAt(progress) + footing.Rotation);
        }
    }
}
