using nkast.Aether.Physics2D.Collision.Shapes;
using nkast.Aether.Physics2D.Dynamics;

namespace Vornak.Engine.Physics;

/// <summary>One convex part of a collider, as the solver has it (its fixture). Its corners are in the space of the body.</summary>
sealed class Piece
{
    /// <summary>Skin around polygons, in which contacts last. With the solver's own tolerance things rest without a gap.</summary>
    public const float Skin = 0.0025f;

    /// <summary>The solver stops a swept body short of what it meets, and must still see the two touch there.</summary>
    const float SkinOfBullets = 0.01f;

    float SkinNow => Mount.Native.IsBullet ? SkinOfBullets : Skin;

    public readonly Collider Collider;
    public readonly Mount Mount;
    public readonly Fixture Fixture;
    public Convex Shape;

    /// <summary>For pieces of the ground: what else of it lies against this one.</summary>
    public readonly GroundPiece Ground = new();

    public Piece(Collider collider, Mount mount, in Convex shape)
    {
        (Collider, Mount, Shape) = (collider, mount, shape);
        Fixture = new(MakeShape(shape, collider.IsTrigger ? 0 : collider.Density, SkinNow))
        {
            Tag = this,
            Friction = collider.Friction,
            Restitution = collider.Bounce,
        };
    }

    static Shape MakeShape(in Convex shape, float density, float skin)
    {
        if (shape.Count == 1) return new CircleShape(shape.Radius, density) { Position = shape.Corners[0].ToNative() };
        if (shape.Count == 2) return new EdgeShape(shape.Corners[0].ToNative(), shape.Corners[1].ToNative());
        nkast.Aether.Physics2D.Common.Vertices corners = new(shape.Count);
        for (int i = 0; i < shape.Count; i++) corners.Add(shape.Corners[i].ToNative());
        return new PolygonShape(corners, density) { Radius = skin };
    }

    /// <summary>Changes the shape in place: a new one would begin its contacts anew.</summary>
    public void Reshape(in Convex shape)
    {
        Shape = shape;
        switch (Fixture.Shape)
        {
            case CircleShape circle:
                circle.Position = shape.Corners[0].ToNative();
                circle.Radius = shape.Radius;
                break;
            case EdgeShape line:
                line.Set(shape.Corners[0].ToNative(), shape.Corners[1].ToNative());
                break;
            case PolygonShape polygon:
                for (int i = 0; i < shape.Count; i++)
                {
                    polygon.Vertices[i] = shape.Corners[i].ToNative();
                    polygon.Normals[i] = shape.Normal(i).ToNative();
                }
                polygon.Radius = SkinNow; // works out area and centre again
                break;
        }
    }
}
