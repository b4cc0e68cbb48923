using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

public enum BodyType
{
    /// <summary>Moved by forces and contacts.</summary>
    Dynamic,

    /// <summary>Moves with the velocity it is given. Pushes dynamic bodies and is pushed by nothing.</summary>
    Kinematic,
    Static,
}

[Flags]
public enum BodyConstraints { None = 0, FreezeX = 1, FreezeY = 2, FreezeRotation = 4, FreezeAll = 7 }

/// <summary>
/// A thing that the simulation moves, with the colliders on its object and on those below that have no body of their own.
/// Velocities are units and degrees per second.
/// </summary>
public sealed class RigidBody : Component
{
    public BodyType Type { get; set; }

    /// <summary>
    /// Off: body and colliders leave simulation and queries, joints rest, forces do nothing and the object follows its
    /// parents. On again: goes on from where the object stands, with the velocity last set.
    /// </summary>
    public bool Simulated { get; set; } = true;

    [PlayOnly] public Vector2 Velocity { get; set; }
    [PlayOnly] public float AngularVelocity { get; set; }

    /// <summary>Place of the body's own origin in the world. Writing it teleports.</summary>
    [PlayOnly] public Vector2 Position { get => Transform.Position; set => Transform.Position = value; }

    /// <summary>Degrees, not wrapped.</summary>
    [PlayOnly] public float Rotation { get; set; }

    public float Mass { get; set; } = 1;

    /// <summary>Resistance to turning about the centre of mass. Follows mass and colliders until it is set.</summary>
    public float Inertia { get; set; }

    public float GravityScale { get; set; } = 1;
    public float LinearDamping { get; set; }
    public float AngularDamping { get; set; }
    public BodyConstraints Constraints { get; set; }

    /// <summary>Drawn between the last two steps instead of at the last one.</summary>
    public bool Interpolated { get; set; }

    /// <summary>For small fast things: does not jump through others within a step.</summary>
    public bool IsBullet { get; set; }

    public bool IsAwake { get; private set; }
    public Vector2 CentreOfMass => Position;

    public void WakeUp() => IsAwake = true;
    public void Sleep() => IsAwake = false;

    /// <summary>Acts during the next step, at the centre of mass. Several add up.</summary>
    public void AddForce(Vector2 force) { }
    public void AddForceAt(Vector2 force, Vector2 worldPoint) { }

    /// <summary>Changes the velocity at once.</summary>
    public void AddImpulse(Vector2 impulse) { }
    public void AddImpulseAt(Vector2 impulse, Vector2 worldPoint) { }
    public void AddTorque(float torque) { }
    public void AddAngularImpulse(float impulse) { }

    /// <summary>Reaches the angle by the end of the next step, the shorter way, while joints and contacts still act.</summary>
    public void TurnTo(float angle) { }

    public Vector2 VelocityAt(Vector2 worldPoint) => Velocity;
}
