/*
 * Turns each received snapshot into targets for the puppet's transforms and shows them frame by
 * frame. Apply makes the puppet if need be, settles its seat and carrier, then gives the pose the
 * place of each part relative to where the carrier stood on the sender's device. TickRemote shows
 * that pose on the place the carrier has here, so a carried puppet moves with it between snapshots
 * too. Seat and carrier must be settled before the first target, because SetTarget reads
 * sentFooting.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;

namespace Vornak.Online;

// What a snapshot says of the place of every part.
public sealed partial class NetworkAvatarReplication
{
    PuppetPose pose = new();

    Transform? disguise;
    List<RigidBody> remoteTailBases = [];
    /// <summary>
    /// MakePuppet fills both by index: the first runs along remoteTailBases, the second along the
    /// body's tails.
    /// </summary>
    List<SpriteRenderer[]> remoteTailSprites = [], remoteTailRootSprites = [];

    /// <summary>By this puppet.</summary>
    internal bool receivedFirstSnapshot;

    public void Apply(PlayerSnapshotPacket snapshot)
    {
        using MultiplayerPerformance.Measurement time = MultiplayerPerformance.Measure(MultiplayerPerformance.Figure.ShowingOthers);
        // Only past this line are remoteBody and remoteAvatar sure to be set. A snapshot that
        // comes before any identity ends here.
        if (!snapshot.Body.IsFinite || !CreateRemote()) return;
        BodyScript body = remoteBody!;
        pose.Begin(snapshot.Sequence, atOnce: !receivedFirstSnapshot);
        // Before FollowCarrier, which asks IsSeated whether the seat is his footing.
        SynchronizeRemoteVehicle(body, snapshot);
        FollowCarrier(body, snapshot);
        remoteAvatar!.Active = snapshot.IsActive;
        body.CurrentState = (EntityState)Math.Min(snapshot.EntityState, (byte)EntityState.MoveLeft);
        body.upVector = snapshot.Brakes ? -1 : 0;
        body.grounded = body.coll.StepsAside = snapshot.Grounded;
        if (snapshot.IsRight != body.isRight) body.SwitchDir(force: true);

        SetTarget(body.Transform, snapshot.Body);
        // The shorter count decides, as the told limbs need not match those of this puppet.
        for (int i = 0; i < Math.Min(snapshot.Limbs.Length, body.limbs.Count); i++) SetTarget(body.limbs[i].Transform, snapshot.Limbs[i].Body);
        for (int i = 0; i < Math.Min(snapshot.Tails.Length, body.tails.Length); i++)
            ApplyTailTarget(snapshot.Tails[i], body.tails[i], remoteTailRootSprites[i], snapshot.Body);
        for (int i = 0; i < Math.Min(snapshot.TailBases.Length, remoteTailBases.Count); i++)
            ApplyTailTarget(snapshot.TailBases[i], remoteTailBases[i].Transform, remoteTailSprites[i], snapshot.Body);
        ShowDisguise(body, snapshot.DisguisePose);
        SetTarget(body.Arms, snapshot.ArmsTransform);
        SetTarget(body.gunTransform, snapshot.GunTransform, local: true);
        SetTarget(body.gunAnimTransform, snapshot.GunAnimationTransform, local: true);

        receivedFirstSnapshot = true;
    }

    /// <summary>Of a player who hides as a thing, nothing else is seen.</summary>
    void ShowDisguise(BodyScript body, PlayerSnapshotPose? told)
    {
        Transform? now = body.Get<PropHuntDisguise>()?.Thing;
        // The pose knows its targets by transform, so that of a former thing is dropped when he
        // changes or leaves it.
        if (disguise is not null && now != disguise) pose.Forget(disguise);
        disguise = now;
        if (disguise is not null && told is { } place) SetTarget(disguise, place);
    }

    void ApplyTailTarget(PlayerSnapshotTailState tail, Transform part, SpriteRenderer[] sprites, PlayerSnapshotPose root)
    {
        NetworkAvatarUtilities.ApplyTailSpriteFlip(sprites, tail.Flipped);
        NetworkAvatarUtilities.ApplyTailSpriteColor(sprites, tail.Colors);
        // Offsets count from the told body, not from the puppet: a body at X 10 with an offset of
        // 0.5 gives 10.5.
        SetTarget(part, new(root.X + tail.OffsetX, root.Y + tail.OffsetY, root.Rotation + tail.Rotation));
    }

    void SetTarget(Transform part, PlayerSnapshotPose told, bool local = false)
    {
        // Local places go in as told. The others are taken off the sender's footing: with that at
        // (10, 0), unturned, a part told at (12, 1) is kept as (2, 1).
        if (local) pose.Set(part, told.Position, told.Rotation, local: true);
        else pose.Set(part, sentFooting.ToLocal(told.Position), told.Rotation - sentFooting.Rotation);
    }

    internal void ShowPose() => pose.Show(OwnFooting, footingOffset);

    void TickRemote()
    {
        // The exponent makes the decay the same at any frame rate: at 60 frames per second about
        // 87.5% is left after each. In the air the offset stays.
        if (remoteBody!.grounded) footingOffset *= MathF.Exp(-OffsetDecay * Time.UnscaledDelta);
        ShowPose();
        // Another vehicle meets him as fast as it meets his own, not as if he sat still.
        remoteBody.rb.Velocity = IsSeated ? remoteBody.curVehicle!.mainPart.rb.Velocity : default;
        Puppet.HoldTongue(remoteBody, remoteBody.Get<Creatures.CrystalTongue>());
    }
}
