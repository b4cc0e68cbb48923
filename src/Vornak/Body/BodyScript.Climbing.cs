namespace Vornak.Body;

// Hanging on a ledge.
public sealed partial class BodyScript
{
    /// <summary>A stronger pull tears the body off.</summary>
    const float GripStrength = 20000;

    FixedJoint? grip;

    /// <summary>Takes hold of a ledge in front: something at the height of the chest, and nothing above it.</summary>
    public void TryClimb()
    {
        if (flipTime >= 0.2f || isClimbing || !CanMove() || jumpCool <= 0.25f || kickCooldown > 0) return;
        Vector2 chest = Transform.Position, head = chest + new Vector2(0, 0.4f * coll.Size.Y);
        Vector2 ahead = new(Facing, 0);
        float reach = GetFullColliderSize().X;
        if (PhysicsWorld.Raycast(head, ahead, reach, ground, out _)) return;
        if (!PhysicsWorld.Raycast(chest, ahead, reach, ground, out RayHit ledge) || ledge.Object.Tag == "NoGrab") return;

        standAnimForce = 0.22f;
        grip = Owner.Add<FixedJoint>();
        grip.ConnectedBody = ledge.Body;
        grip.BreakForce = GripStrength;
        isClimbing = true;
        BodyAnimator.Play(ClimbAnim);
        BodyAnimator.SetBool("climbing", true);
        if (ledge.Object.Get<SurfaceType>() is { } surface) currentSurface = surface.type;
        DoStepSound();
        rb.Constraints &= ~BodyConstraints.FreezeRotation;
        climbObj = ledge.Object;
        if (unarmed) ArmsAnimator.Play("UnarmedClimb");
    }

    public void StopClimbing()
    {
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
