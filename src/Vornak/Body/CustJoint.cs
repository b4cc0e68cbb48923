namespace Vornak.Body;

/// <summary>
/// The root of a tail. Tails stand beside their body, not below it, because the body mirrors what is below it: the root
/// gets a heavy rigid body of its own that is steered onto the limb it hangs from, and the chain of segments follows.
/// </summary>
public sealed class CustJoint : Component
{
    const float RootMass = 100;

    public RigidBody? rb;
    /// <summary>The limb that the tail hangs from.</summary>
    public Transform transConnect = null!;
    /// <summary>Its horizontal scale tells which way the body faces.</summary>
    public Transform scaleObj = null!;
    public List<Joint> joints = [];
    public float currentX = 1;
    /// <summary>How fast the root closes the gap to its limb.</summary>
    public float updateSpeed;
    /// <summary>Where the tail hangs, in the limb's space.</summary>
    public Vector2 origOffset;
    public Vector2 oldPos;
    public RigidBody connectRb = null!;
}
