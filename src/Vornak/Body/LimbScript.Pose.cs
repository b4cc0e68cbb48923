namespace Vornak.Body;

public sealed partial class LimbScript
{
    /// <summary>Below this time scale the game counts as paused and limbs hold still.</summary>
    const float PausedTimeScale = 0.05f;

    /// <summary>How fast limbs reach their bones, per second.</summary>
    const float FollowRate = 60;

    /// <summary>Place and turn of a bone within the skeleton.</summary>
    struct Pose(Transform bone)
    {
        public Vector2 Position = bone.LocalPosition;
        public float Angle = bone.LocalAngle;

        public readonly Vector2 PointAt(Vector2 own) => Position + Angles.Turn(own, Angle);

        public void TurnAround(Vector2 point, float degrees)
        {
            Position = point + Angles.Turn(Position - point, degrees);
            Angle += degrees;
        }
    }

    protected override void WillBeDrawn() => FollowPose();

    /// <summary>Brings the limb towards its bone, unless it hangs free.</summary>
    public void FollowPose()
    {
        LimbCall call = new() { Limb = this };
        LimbHooks.Pose.Run(ref call, static (ref c) => c.Limb.Follow());
    }

    void Follow()
    {
        if (body == null || dismembered || !animated || Time.Scale <= PausedTimeScale || !LimbHooks.MayPose()) return;
        if (body.controlState == RagdollState.NoControl || body.controlState == RagdollState.HalfControl && stopOnHalfControl) return;
        if (limbType == Arm) FollowArmBone();
        else if (index is BodyScript.NearThigh or BodyScript.FarThigh) FollowLeg();
        else if (index is not (BodyScript.NearShin or BodyScript.NearFoot or BodyScript.FarShin or BodyScript.FarFoot)) FollowBone();
    }

    void FollowArmBone()
    {
        Vector2 goal = transformToFollow.LocalPosition;
        if (Transform.Parent == body.Arms) goal -= body.armsOffset;
        MoveTo(goal, transformToFollow.LocalAngle, body.weapon.animFollowMult);
    }

    void FollowBone()
    {
        Pose pose = new(transformToFollow);
        // The gaze does not lean with the figure.
        if (index == BodyScript.Head && bonusRot != 0 && hingeJoint != null)
            pose.TurnAround(pose.PointAt(hingeJoint.Anchor), (bonusRot - body.limbRotation) * body.Facing);
        MoveLimb(pose);
    }

    /// <summary>The thigh turns about the hip and carries shin and foot, which turn about their own joints.</summary>
    void FollowLeg()
    {
        Pose pose = new(transformToFollow);
        if (hingeJoint != null) pose.TurnAround(pose.PointAt(hingeJoint.Anchor), (body.legAirRot + bonusRot) * body.Facing);
        MoveLimb(pose);
        for (int i = index + 1; i <= index + 2 && i < body.limbs.Count; i++)
        {
            LimbScript below = body.limbs[i];
            if (below.dismembered || below.hingeJoint == null) return;
            Vector2 joint = pose.PointAt(below.hingeJoint.ConnectedAnchor);
            pose = new(below.transformToFollow);
            pose.Position += joint - pose.PointAt(below.hingeJoint.Anchor);
            pose.TurnAround(joint, (body.legAirRot + below.bonusRot) * body.Facing);
            below.MoveLimb(pose);
        }
    }

    void MoveLimb(in Pose pose) => MoveTo(pose.Position, pose.Angle, FollowRate * body.standAnimForce * Time.Delta);

    void MoveTo(Vector2 goal, float angle, float share)
    {
        if (reverseXPosWhenFlipped && !body.isRight) goal = -goal;
        Transform.SetLocalPose(Maths.Lerp(Transform.LocalPosition, goal, share), Angles.Lerp(Transform.LocalAngle, angle, share));
    }
}
