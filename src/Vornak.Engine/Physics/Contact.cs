using System.Numerics;

namespace Vornak.Engine.Physics;

/// <summary>A touch of two colliders, as one of them sees it.</summary>
/// <param name="Own">The receiver's collider.</param>
/// <param name="Other">What it touches.</param>
/// <param name="Velocity">The other's velocity minus the own, before the impact is solved: a landing gives y above 0.</param>
/// <param name="Point">The first point of contact.</param>
/// <param name="Normal">From the other collider towards the receiver.</param>
public readonly record struct Contact(Collider Own, Collider Other, Vector2 Velocity, Vector2 Point, Vector2 Normal);
