using System.Numerics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

/// <summary>Where a ray or a moved shape met a collider.</summary>
/// <param name="Normal">Out of the collider. Against the direction if the cast began inside it.</param>
/// <param name="Distance">Along the cast, in units; 0 if it began inside.</param>
public readonly record struct RayHit(Collider Collider, Vector2 Point, Vector2 Normal, float Distance)
{
    public RigidBody? Body => Collider.Body;
    public SceneObject Object => Collider.Owner;
}
