namespace Vornak.Body;

// Hanging on a ledge, and getting up on it.
public sealed partial class BodyScript
{
    /// <summary>A stronger pull tears the body off.</summary>
    const float GripStrength = 20000;

    /// <summary>From the edge down to the middle of a body that hangs on its hands, where there is room.</summary>
    const float HangingDepth = 0.6f;

    /// <summary>Between the box and the wall, and between the hips and the water.</summary>
    const float WallGap = 0.015f, Freeboard = 0.1f;

    /// <summary>How high above the edge the feet get when a body pulls itself up, also below a low ceiling, and how far behind it they stand.</summary>
    const float StepOver = 0.1f, LowStepOver = 0.065f, StepBehind = 0.3f;

    /// <summary>Faster than this a falling body does not get its feet onto a ledge.</summary>
    const float KneeCatch = 4;

    FixedJoint? grip;

    /// <summary>What the edge belongs to, if that can move.</summary>
    RigidBody? carrier;

    /// <summary>Where the hands hold on, and where the body comes to rest, both in the space of the carrier or the world.</summary>
    Vector2 edge, hangingPlace;

    /// <summary>
    /// Height at which a player's feet left the ground without a jump. From there he catches only lower ledges, so that he can fall into
    /// a hole; after a jump, or when he wants up, he catches any.
    /// </summary>
    float walkedOffAt = AnyHeight;

    const float AnyHeight = float.PositiveInfinity;

    /// <summary>+1 or -1 while a body that left a ledge upwards is on its way onto it.</summary>
    int wayOver;

    internal Vector2 Edge => carrier != null ? carrier.Transform.PointToWorld(edge) : edge;

    /// <summary>The hands let go last, after they have pushed the body up.</summary>
    internal bool HasHandsOnEdge => isClimbing || wayOver != 0 && Edge.Y > Transform.Position.Y;

    /// <summary>Onto the ledge it hangs on, once it hangs quietly, or else to a ledge in front.</summary>
    public void ClimbUp()
    {
        if (!isClimbing)
        {
            walkedOffAt = AnyHeight;
            TryClimb();
        }
        else if (standAnimForce == 1 && CanMove()) PullUp(Facing);
    }

    /// <summary>Takes hold of a ledge in front: something at the height of the chest, and nothing above it.</summary>
    public void TryClimb()
    {
        if (flipTime >= 0.2f || isClimbing || !CanMove() || jumpCool <= 0.25f || kickCooldown > 0 || dropKicking) return;
        if (StepUp()) return;
        Vector2 chest = Transform.Position, head = chest + new Vector2(0, 0.4f * coll.Size.Y);
        Vector2 ahead = new(Facing, 0);
        float reach = GetFullColliderSize().X;
        if (PhysicsWorld.Raycast(head, ahead, reach, ground, out _)) return;
        if (!PhysicsWorld.Raycast(chest, ahead, reach, ground, out RayHit ledge) || ledge.Distance == 0 || ledge.Object.Tag == "NoGrab") return;

        Vector2 justBehind = new(ledge.Point.X + WallGap * Facing, head.Y);
        if (!PhysicsWorld.Raycast(justBehind, -Vector2.UnitY, head.Y - chest.Y, ground, out RayHit top)) return;
        Vector2 corner = new(ledge.Point.X, top.Point.Y);
        if (corner.Y > walkedOffAt - LowStep) return;
        if (FindRoomToHang(corner) is { } place) HangOn(ledge, corner, place);
    }

    /// <summary>
    /// In the middle of a platform, after a jump through it that was not quite high enough, there is nothing to hang on, but
    /// enough to push up from. And whoever comes up to a ledge with the knees gets the feet up too, backwards as well.
    /// </summary>
    bool StepUp()
    {
        if (rb.Velocity.Y > 0) return false;
        bool isInPlatform = FindTop(0, 0.45f, out RayHit top) && top.Collider.HoldsFromAboveOnly;
        if (!isInPlatform && !IsNearlyOn(out top)) return false;
        HoldEdge(top, top.Point);
        PullUp(0);
        return true;
    }

    bool IsNearlyOn(out RayHit ledge)
    {
        ledge = default;
        int way = WantedDirection;
        return way != 0 && rb.Velocity.Y > -KneeCatch && FindTop(0.35f * way * Facing, -0.4f, out ledge) && ledge.Object.Tag != "NoGrab"
            && !PhysicsWorld.Raycast(Transform.Position, new(way, 0), GetFullColliderSize().X, ground, out _);
    }

    /// <summary>A surface between that height, from the middle of the body, and the feet.</summary>
    bool FindTop(float ahead, float height, out RayHit top)
    {
        Vector2 start = Transform.Position + new Vector2(ahead * Facing, height) * characterScale;
        return PhysicsWorld.Raycast(start, -Vector2.UnitY, (height + 0.75f) * characterScale, ground, out top) && top.Distance > 0;
    }

    void HoldEdge(in RayHit ledge, Vector2 corner)
    {
        carrier = ledge.Body;
        edge = OnCarrier(corner);
        if (ledge.Object.Get<SurfaceType>() is { } surface) currentSurface = surface.type;
    }

    Vector2 OnCarrier(Vector2 place) => carrier != null ? carrier.Transform.PointToLocal(place) : place;

    void HangOn(in RayHit ledge, Vector2 corner, Vector2 place)
    {
        HoldEdge(ledge, corner);
        hangingPlace = OnCarrier(place);
        grip = Owner.Add<FixedJoint>();
        grip.ConnectedBody = carrier;
        grip.BreakForce = GripStrength;
        rb.Constraints &= ~BodyConstraints.FreezeRotation;
        isClimbing = true;
        climbObj = ledge.Object;
        wayOver = 0;
        standAnimForce = 0.22f;
        BodyAnimator.Play(ClimbAnim);
        BodyAnimator.SetBool("climbing", true);
        if (unarmed) ArmsAnimator.Play("UnarmedClimb");
        DoStepSound();
    }

    /// <summary>Outside the edge and as deep as the arms are long. Nobody hangs where there is room to stand, or with the hips in water.</summary>
    Vector2? FindRoomToHang(Vector2 corner)
    {
        Vector2 size = GetFullColliderSize() + new Vector2(coll.EdgeRadius);
        Vector2 place = new(corner.X - (size.X / 2 + WallGap) * Facing, Transform.Position.Y);
        float deeper = place.Y - corner.Y + HangingDepth * characterScale;
        if (PhysicsWorld.BoxCast(place, size, 0, -Vector2.UnitY, deeper, ground, out RayHit obstacle))
        {
            if (obstacle.Normal.Y > 0.7f) return null;
            deeper = obstacle.Distance;
        }
        if (PhysicsWorld.Raycast(place, -Vector2.UnitY, deeper + Freeboard, Layers.Mask(Layers.Water), out RayHit water))
            deeper = water.Distance - Freeboard;
        return place with { Y = place.Y - deeper };
    }

    /// <summary>Catches the fall and comes to rest on stretched arms.</summary>
    void SwingDown()
    {
        if (grip != null) grip.ConnectedAnchor = Maths.Lerp(grip.ConnectedAnchor, hangingPlace, 12 * Time.Delta);
    }

    /// <summary>Just high enough to get the feet onto the edge, in a crouch where there is no room to stand. The end of a belt stays where it is.</summary>
    void PullUp(int way)
    {
        StopClimbing();
        jumpCool = 0;
        wayOver = way;
        bool isLow = way != 0 && HasLowCeiling();
        if (isLow)
        {
            crouchAmount = 1;
            ResizeBox();
        }
        float height = Math.Max(0, (isLow ? LowStepOver : StepOver) - FeetOverEdge);
        float speed = MathF.Sqrt(2 * MathF.Abs(PhysicsWorld.Gravity.Y) * height);
        Vector2 ledgeSpeed = carrier == null || carrier.Owner.Get<MovingBelt>() != null ? default : carrier.Velocity;
        rb.Velocity = new(way == 0 ? rb.Velocity.X : ledgeSpeed.X, speed + ledgeSpeed.Y);
        DoStepSound();
    }

    /// <summary>Pulled up, the body sets its feet on the edge before its weight is on them.</summary>
    internal bool HasFooting => grounded || wayOver != 0 && FeetOverEdge > 0;

    float FeetOverEdge => Transform.Position.Y + CrouchDepth * crouchAmount * characterScale - StandingHeight / 2 - Edge.Y;

    float StandingHeight => origColliderHeight * characterScale + coll.EdgeRadius;

    /// <summary>By itself, until it stands behind the edge or has not made it.</summary>
    void GoOver(float limit)
    {
        if (FeetOverEdge > 0) Run(wayOver, limit);
        if ((Transform.Position.X - Edge.X) * wayOver > StepBehind || FeetOverEdge < 0 && rb.Velocity.Y <= 0) wayOver = 0;
    }

    public void StopClimbing()
    {
        wayOver = 0;
        if (!isClimbing) return;
        Untie(grip);
        grip = null;
        isClimbing = false;
        BodyAnimator.SetBool("climbing", false);
        rb.Rotation = 0;
        jumpCool = 0;
        rb.Constraints |= BodyConstraints.FreezeRotation;
        climbObj = null;
    }

    /// <summary>Takes a joint away that must let go at once, not only at the end of the frame.</summary>
    static void Untie(Joint? joint)
    {
        if (joint == null) return;
        joint.Active = false;
        joint.Remove();
    }

    public void DropLedge()
    {
        if (!isClimbing) return;
        StopClimbing();
        DoStepSound();
    }

    protected override void JointBroke(Joint joint) => DropLedge();
}
