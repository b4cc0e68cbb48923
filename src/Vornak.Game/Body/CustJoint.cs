namespace Vornak.Body;

/// <summary>
/// The root of a tail. Tails stand beside their body, not below it, because the body mirrors what is below it: the root
/// gets a heavy rigid body of its own that is steered onto the limb it hangs from, and the chain of segments follows.
/// </summary>
public sealed class CustJoint : Component
{
    const float RootMass = 100;

    /// <summary>So many times further the joints of a limp tail bend.</summary>
    const float Looseness = 4;
    /// <summary>A tail that lags by so much does not fly after its body, which was put elsewhere, but is put there too.</summary>
    const float MostLag = 3;

    /// <summary>Before a wall a tail hangs down: from so far away on, and by so many degrees where it stands against it.</summary>
    const float Length = 1.1f, MostFold = 80;

    static readonly int ground = Layers.Mask(Layers.Ground);

    public RigidBody? rb;
    /// <summary>The limb that the tail hangs from.</summary>
    public Transform transConnect = null!;
    /// <summary>Its horizontal scale tells which way the body faces.</summary>
    public Transform scaleObj = null!;
    public List<Joint> joints = [];
    /// <summary>How fast the root closes the gap to its limb.</summary>
    public float updateSpeed;
    /// <summary>Where the tail hangs, in the limb's space.</summary>
    public Vector2 origOffset;
    public RigidBody connectRb = null!;

    readonly List<RigidBody> segments = [];

    /// <summary>As the template has them.</summary>
    readonly List<(HingeJoint Hinge, float Lower, float Upper)> limits = [];

    BodyScript body = null!;
    RigidBody limb = null!;
    bool isLimp;

    protected override void Started() => SetUp();

    /// <summary>Hangs the tail where it stands now. Once is enough.</summary>
    public void SetUp()
    {
        TailCall call = new() { Tail = this };
        LimbHooks.TailStarted.Run(ref call, static (ref c) => c.Tail.Hang());
    }

    void Hang()
    {
        if (rb != null) return;
        rb = Owner.Add<RigidBody>();
        rb.GravityScale = 0;
        rb.Mass = RootMass;
        body = transConnect.Owner.GetInParents<BodyScript>()!;
        connectRb = body.Get<RigidBody>()!;
        limb = transConnect.Owner.Get<RigidBody>()!;
        origOffset = transConnect.PointToLocal(Transform.Position);
        if (Transform.ChildCount > 0) TieFirstSegment(Transform.Child(0));
        Owner.GetAllInChildren(joints, includeInactive: true);
        foreach (Joint joint in joints)
            if (joint is HingeJoint hinge) limits.Add((hinge, hinge.LowerAngle, hinge.UpperAngle));
        Owner.GetAllInChildren(segments, includeInactive: true);
        foreach (RigidBody segment in segments) segment.Interpolated = true;
    }

    void TieFirstSegment(Transform first)
    {
        List<Joint> ties = [];
        first.Owner.GetAll(ties);
        foreach (Joint tie in ties)
        {
            tie.ConnectedBody = rb;
            tie.ConnectedAnchor = Transform.PointToLocal(first.PointToWorld(tie.Anchor));
        }
    }

    protected override void Step()
    {
        TailCall call = new() { Tail = this };
        LimbHooks.TailStep.Run(ref call, static (ref c) => c.Tail.Follow());
    }

    void Follow()
    {
        if (rb == null) return;
        if (isLimp != (body.controlState == RagdollState.NoControl)) SetLimp(!isLimp);
        // Steered, it would never come to rest.
        if (isLimp && !limb.IsAwake)
        {
            (rb.Velocity, rb.AngularVelocity) = (default, 0);
            return;
        }
        Vector2 goal = LimbHooks.TailAttachment.Call(transConnect, origOffset);
        if (Vector2.Distance(goal, Transform.Position) > MostLag) Transform.Position = goal;
        rb.Velocity = (goal - LimbHooks.TailPosition.Call(Transform)) * 1.3f * updateSpeed + connectRb.Velocity;
        bool facesRight = scaleObj.LocalScale.X > 0;
        float angle = facesRight ? transConnect.Angle + Fold(goal, -1) : transConnect.Angle - 180 - Fold(goal, 1);
        rb.TurnTo(Angles.Lerp(rb.Rotation, angle, 4 * Time.StepLength));
        if (MathF.Abs(rb.Rotation) > 360) UnwindBy(MathF.Sign(rb.Rotation) * 360);
        if (joints.Count > 0) LimbHooks.SetTailScale.Call(joints[0].Transform, new(1, scaleObj.LocalScale.X));
    }

    float Fold(Vector2 place, int behind)
    {
        float length = Length * body.characterScale;
        if (isLimp || !PhysicsWorld.Raycast(place, new(behind, 0), length, ground, out RayHit wall) || wall.Collider.HoldsFromAboveOnly) return 0;
        return MostFold * (1 - wall.Distance / length);
    }

    /// <summary>A limp tail lies where it falls, another holds its curve.</summary>
    void SetLimp(bool limp)
    {
        isLimp = limp;
        foreach ((HingeJoint hinge, float lower, float upper) in limits)
            if (hinge != null) (hinge.LowerAngle, hinge.UpperAngle) = limp ? (lower * Looseness, upper * Looseness) : (lower, upper);
    }

    /// <summary>The whole tail at once: joints count full turns.</summary>
    void UnwindBy(float degrees)
    {
        foreach (RigidBody segment in segments) segment.Rotation -= degrees;
    }
}
