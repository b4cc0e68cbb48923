namespace Vornak.Body;

/// <summary>
/// One limb. Under control it is drawn in the pose of its bone in the animated skeleton; as a ragdoll it is a body of its
/// own that reports ground contact and passes hard impacts on. The pose is taken just before drawing, after all work of
/// the frame: slope, flight, crouch and gaze turn the bones' pose first.
/// </summary>
public sealed partial class LimbScript : Component
{
    /// <summary>Values of <see cref="limbType"/>.</summary>
    public const int Arm = 1, Leg = 2;

    /// <summary>The bone this limb copies.</summary>
    public Transform transformToFollow = null!;
    public BodyScript body = null!;
    /// <summary>Facing left, the limb stands at the negated place of its bone.</summary>
    public bool reverseXPosWhenFlipped;
    /// <summary>Hangs free as soon as the body is knocked down, not only when it is dead.</summary>
    public bool stopOnHalfControl;
    public bool increaseHingeLimitsBy360;
    public bool isCritical;
    public RigidBody rb = null!;
    /// <summary>Has been cut off.</summary>
    public bool dismembered;
    public DismemberPasser? passer;
    public int limbType;
    /// <summary>Degrees that the body adds to the animated pose.</summary>
    public float bonusRot;
    public HingeJoint? hingeJoint;
    /// <summary>The limb on the other end of the hinge.</summary>
    public LimbScript? connectLimb;
    /// <summary>Touched something during the last physics step.</summary>
    public bool touchingGround;
    public bool animated = true;

    /// <summary>Place in the body's list of limbs.</summary>
    internal int index = -1;
}
