using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

/// <summary>
/// Ties the rigid body of its object to another, or to the world without one. Rests while one side is not simulated.
/// Joined bodies do not collide.
/// </summary>
public abstract class Joint : Component
{
    public RigidBody? Body => Get<RigidBody>();
    public RigidBody? ConnectedBody { get; set; }

    /// <summary>In the space of the own object.</summary>
    public Vector2 Anchor { get; set; }

    /// <summary>
    /// In the space of the connected body's object, or in the world. Until it is set, the place where the own anchor stands
    /// when the joint begins.
    /// </summary>
    public Vector2 ConnectedAnchor { get; set; }

    /// <summary>A stronger pull removes the joint and is told to all components of its object.</summary>
    public float BreakForce { get; set; } = float.PositiveInfinity;
}
