namespace Vornak.World;

/// <summary>Follows something, the faster the further away it is.</summary>
public sealed class RbMoveToObj : Component
{
    public Transform TransformToMoveTo = null!;

    /// <summary>Share of the way that is made in a second.</summary>
    public float movetoSpeed = 1;
    public RigidBody rb = null!;

    protected override void Created()
    {
        rb = Get<RigidBody>()!;
        rb.Type = BodyType.Kinematic;
    }

    protected override void Step() => rb.Velocity = movetoSpeed * (TransformToMoveTo.Position - Transform.Position);
}
