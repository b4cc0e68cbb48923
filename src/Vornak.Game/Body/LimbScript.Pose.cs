namespace Vornak.Body;

public sealed partial class LimbScript
{
    /// <summary>Below this time scale the game counts as paused and limbs hold still.</summary>
    internal const float PausedTimeScale = 0.05f;

    /// <summary>How fast limbs reach their bones, per second.</summary>
    const float FollowRate = 60;

    /// <summary>Where the foot of this thigh is planted; other limbs have none.</summary>
    Foothold? foothold;

    protected override void WillBeDrawn() => FollowPose();

    /// <summary>Brings the limb towards its bone, unless it hangs free.</summary>
    public void FollowPose()
    {
        LimbCall call = new() { Limb = this };
        LimbHooks.Pose.Run(ref call, static (ref c) => c.Limb.Follow());
    }

    void Follow()
    {
        if (body == null || dismembered || !animated || Time.Scale <= PausedTimeScale || !LimbHooks.MayPose.Call()) return;
        if (body.controlState == RagdollState.NoControl || body.controlState == RagdollState.HalfControl && stopOnHalfControl) return;
        if (limbType == Arm) FollowArmBone();
        else if (index is BodyScript.NearThigh or BodyScript.FarThigh) FollowLeg();
        else if (index is not (BodyScript.NearShin or BodyScript.NearFoot or BodyScript.FarShin or BodyScript.FarFoot)) FollowBone();
    }

    /// <summary>A hand with a gun in it cannot hold on to a ledge.</summary>
    bool IsHoldingOn => body.HasHandsOnEdge && (body.unarmed || index is BodyScript.FarUpperArm or BodyScript.FarUpperArm + 1 or BodyScript.FarHand);

    void FollowArmBone()
    {
        if (IsHoldingOn)
        {
            if (index is BodyScript.NearUpperArm or BodyScript.FarUpperArm) HoldOn();
            return;
        }
        Vector2 goal = transformToFollow.LocalPosition;
        if (Transform.Parent == body.Arms) goal -= body.armsOffset;
        MoveTo(goal, transformToFollow.LocalAngle, body.weapon.animFollowMult);
    }

    /// <summary>The upper arm brings the hand to the edge, wherever the body hangs just then.</summary>
    void HoldOn()
    {
        LimbScript forearm = body.limbs[index + 1], hand = body.limbs[index == BodyScript.FarUpperArm ? BodyScript.FarHand : BodyScript.FarHand - 1];
        if (hingeJoint == null || forearm.hingeJoint == null || hand.hingeJoint == null) return;
        Transform arms = Transform.Parent!;
        Vector2 shoulder = arms.PointToLocal(body.limbs[BodyScript.Chest].Transform.PointToWorld(hingeJoint.ConnectedAnchor));
        Vector2 inwards = Maths.Normal(arms.DirectionToLocal(new(body.Facing, 0)));
        Vector2 way = arms.PointToLocal(body.Edge + new Vector2(0, 0.06f)) + inwards * hingeJoint.ConnectedAnchor.X - shoulder;

        float upper = Vector2.Distance(hingeJoint.Anchor, forearm.hingeJoint.ConnectedAnchor);
        float lower = Vector2.Distance(forearm.hingeJoint.Anchor, hand.hingeJoint.ConnectedAnchor);
        float distance = way.Length(), bend = BonePose.Bend(upper, lower, ref distance);
        Vector2 elbow = shoulder + upper * Angles.Direction(Angles.Of(way) - bend), wrist = shoulder + Maths.Normal(way) * distance;
        HangFrom(shoulder, elbow - shoulder);
        forearm.HangFrom(elbow, wrist - elbow);
        hand.HangFrom(wrist, inwards);
    }

    /// <summary>The limb hangs on that joint and points that way, both in the parent's space.</summary>
    void HangFrom(Vector2 joint, Vector2 direction)
    {
        if (dismembered) return;
        float angle = Angles.Of(direction) + 90;
        MoveTo(joint - Angles.Turn(hingeJoint!.Anchor, angle), angle, FollowRate * body.standAnimForce * Time.Delta);
    }

    void FollowBone()
    {
        BonePose pose = new(transformToFollow);
        // The gaze does not lean with the figure.
        if (index == BodyScript.Head && bonusRot != 0 && hingeJoint != null)
            pose.TurnAround(pose.PointAt(hingeJoint.Anchor), (bonusRot - body.limbRotation) * body.Facing);
        MoveLimb(pose);
    }

    /// <summary>The thigh turns about the hip and carries shin and foot, which turn about their own joints.</summary>
    void FollowLeg()
    {
        LimbScript shin = body.limbs[index + 1], foot = body.limbs[index + 2];
        BonePose pose = new(transformToFollow);
        if (hingeJoint == null || shin.IsOff)
        {
            MoveLimb(pose);
            return;
        }
        Vector2 hip = pose.PointAt(hingeJoint.Anchor);
        pose.TurnAround(hip, (body.legAirRot + bonusRot) * body.Facing);
        BonePose shinPose = shin.HangOn(pose);
        if (!foot.IsOff)
        {
            BonePose footPose = foot.HangOn(shinPose);
            if (!body.IsKicking || index != BodyScript.NearThigh)
            {
                foothold ??= new(body);
                foothold.SetDown(ref pose, hip, ref shinPose, shin.hingeJoint!, ref footPose, foot.hingeJoint!);
            }
            foot.MoveLimb(footPose);
        }
        MoveLimb(pose);
        shin.MoveLimb(shinPose);
    }

    bool IsOff => dismembered || hingeJoint == null;

    /// <summary>The pose of a limb whose upper end is there.</summary>
    BonePose HangOn(in BonePose upper)
    {
        Vector2 joint = upper.PointAt(hingeJoint!.ConnectedAnchor);
        BonePose pose = new(transformToFollow);
        pose.Position += joint - pose.PointAt(hingeJoint.Anchor);
        pose.TurnAround(joint, (body.legAirRot + bonusRot) * body.Facing);
        return pose;
    }

    void MoveLimb(in BonePose pose) => MoveTo(pose.Position, pose.Angle, FollowRate * body.standAnimForce * Time.Delta);

    void MoveTo(Vector2 goal, float angle, float share)
    {
        if (reverseXPosWhenFlipped && !body.isRight) goal = -goal;
        Transform.SetLocalPose(Maths.Lerp(Transform.LocalPosition, goal, share), Angles.Lerp(Transform.LocalAngle, angle, share));
    }
}
