using System.Numerics;

namespace Vornak.Engine.Physics;

public sealed class BoxCollider : Collider
{
    public Vector2 Size { get; set; } = Vector2.One;

    /// <summary>A border around the size that takes off the corners.</summary>
    public float EdgeRadius { get; set; }
}

public sealed class CircleCollider : Collider
{
    public float Radius { get; set; } = 0.5f;
}

/// <summary>A convex or concave polygon, corners in order.</summary>
public sealed class PolygonCollider : Collider
{
    public Vector2[] Points { get; set; } = [];
}

/// <summary>Ground with a drawn outline: closed, solid inside. Touching, repeated or missing points do no harm.</summary>
public sealed class OutlineCollider : Collider
{
    public Vector2[] Points { get; set; } = [];
}

/// <summary>A box whose shorter ends are round.</summary>
public sealed class CapsuleCollider : Collider
{
    public Vector2 Size { get; set; } = new(0.5f, 1);
}

/// <summary>An open line without an inside.</summary>
public sealed class EdgeCollider : Collider
{
    public Vector2[] Points { get; set; } = [];
}
