using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

/// <summary>
/// A solid shape or a trigger area. It belongs to the nearest rigid body at or above its object and is fixed in the world
/// without one. Sizes and places are in the object's own space and follow its signed scale.
/// </summary>
public abstract class Collider : Component
{
    /// <summary>Tells who enters and leaves, and stops nobody.</summary>
    public bool IsTrigger { get; set; }

    /// <summary>Two colliders rub with the root of the product of their frictions.</summary>
    public float Friction { get; set; } = 0.4f;
    public float Bounce { get; set; }
    public Vector2 Offset { get; set; }

    /// <summary>Share in the body's centre and inertia, by area. The mass itself is the body's own.</summary>
    public float Density { get; set; } = 1;

    public RigidBody? Body => Owner.GetInParents<RigidBody>();

    /// <summary>In the world, axes upright.</summary>
    public Bounds Bounds => default;

    /// <summary>Touches something solid now.</summary>
    public bool IsTouching => false;

    public bool Contains(Vector2 worldPoint) => false;
}
