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

    const float StainSize = 1;

    /// <summary>Wounds and splashes on one limb, except in the worst fights.</summary>
    const int UsualMarks = 28;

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
    /// <summary>Who feels what happens to the limb: nobody, once it is cut off.</summary>
    internal BodyScript? Bearer => dismembered ? null : body;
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

    protected override void Created()
    {
        rb = Get<RigidBody>()!;
        Transform.ExpectChildren(UsualMarks);
        if (transformToFollow?.Owner.Get<SpriteRenderer>() is { } drawnBone) drawnBone.Active = false;
        passer = Get<DismemberPasser>();
        hingeJoint = Get<HingeJoint>();
        if (hingeJoint == null) return;
        if (increaseHingeLimitsBy360)
        {
            hingeJoint.LowerAngle -= 360;
            hingeJoint.UpperAngle -= 360;
        }
        connectLimb = hingeJoint.ConnectedBody?.Get<LimbScript>();
    }

    protected override void Step()
    {
        LimbCall call = new() { Limb = this };
        LimbHooks.Step.Run(ref call, static (ref c) => c.Limb.touchingGround = false);
    }

    protected override void ContactLasts(in Contact contact)
    {
        LimbContactCall call = new() { Limb = this, Contact = contact };
        LimbHooks.ContactLasts.Run(ref call, static (ref c) => c.Limb.touchingGround |= !c.Limb.dismembered);
    }

    protected override void ContactBegan(in Contact contact)
    {
        LimbContactCall call = new() { Limb = this, Contact = contact };
        LimbHooks.ContactBegan.Run(ref call, static (ref c) => c.Limb.TakeImpact(c.Contact));
    }

    void TakeImpact(in Contact contact)
    {
        if (dismembered) return;
        float speedIntoSurface = MathF.Abs(Vector2.Dot(contact.Velocity, contact.Normal));
        body.DoFallDamage(body.FallDamageVelocity(speedIntoSurface), this);
    }

    /// <summary>A stain of blood on the wall behind the limb, pointing the way the hit went.</summary>
    public void DoWallDrop(Vector2 direction)
    {
        WallDropCall call = new() { Limb = this, Direction = direction };
        LimbHooks.WallDrop.Run(ref call, static (ref c) => c.Limb.StainWall(c.Direction));
    }

    void StainWall(Vector2 direction)
    {
        if (ResourceManager.main.bloodCooldown >= 1 || body.isInWater || body.isRobot) return;
        if (!GameManager.HasWallAt(Transform.Position)) return;
        IReadOnlyList<Sprite> stains = ResourceManager.main.wallStains;
        if (stains.Count == 0) return;
        SpriteRenderer picture = Marks.On(ResourceManager.main.Owner)
            .Leave("BloodOnWall", Transform.Position, Angles.Of(direction) - 90, Vector2.One, StainSize);
        picture.Sprite = Chance.Of(stains);
        picture.SortingLayer = SortingLayer.Background;
        picture.Order = 1000;
        picture.Color = body.bloodColor with { A = 0.7f };
    }
}
