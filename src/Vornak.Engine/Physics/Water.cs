using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

/// <summary>
/// Lifts and slows what is inside the trigger area of its object, except what lies on the layer Default: the roots of
/// figures, whose limbs float by themselves.
/// </summary>
public sealed class Water : Component
{
    static readonly int carried = ~Layers.Mask(Layers.Default);

    /// <summary>Height of the surface above the object's centre.</summary>
    public float SurfaceLevel { get; set; }

    /// <summary>Mass that a square unit of water carries. With less, figures that do nothing sink below their noses; with more they are thrown out.</summary>
    public float Density { get; set; } = 13;

    /// <summary>Force against each unit of speed, for a square unit under water.</summary>
    public float LinearDrag { get; set; } = 60;

    /// <summary>Share of the spin lost in a second by what is wholly under water.</summary>
    public float AngularDrag { get; set; } = 3;

    /// <summary>
    /// Before each step, for each thing in the area. Only what is inside counts: where waters touch, each carries its part.
    /// </summary>
    internal void Carry(Collider floating, Collider area)
    {
        if (!IsActive || (1 << floating.Owner.Layer & carried) == 0 || floating.Body is not { IsSimulated: true } body) return;
        Body native = body.Native;
        // What has come to rest in the water stays there.
        if (!native.Awake) return;
        float surface = Transform.Position.Y + SurfaceLevel, total = 0, below = 0;
        Vector2 middle = default;
        Bounds water = area.Bounds;
        Pose pose = body.Mount.Pose;
        foreach (Piece piece in floating.Pieces)
        {
            Convex shape = piece.Shape.At(pose);
            float wet = shape.AreaBelow(surface, out Vector2 middleOfWet), tooDeep = shape.AreaBelow(water.Min.Y, out Vector2 middleOfDeep);
            Bounds bounds = shape.Bounds;
            float width = MathF.Min(bounds.Max.X, water.Max.X) - MathF.Max(bounds.Min.X, water.Min.X), share = Maths.Clamp01(width / bounds.Size.X);
            total += piece.Shape.Area;
            below += share * (wet - tooDeep);
            middle += share * (middleOfWet * wet - middleOfDeep * tooDeep);
        }
        if (below <= 0) return;
        native.ApplyForce((-Density * below * PhysicsWorld.Gravity).ToNative(), (middle / below).ToNative());
        // Drag may stop a thing within a step, but never throw it back.
        float drag = MathF.Min(LinearDrag * below, native.Mass / Time.StepLength);
        native.ApplyForce((-drag * body.Velocity).ToNative(), native.WorldCenter);
        native.ApplyTorque(-AngularDrag * below / total * body.InertiaNow * native.AngularVelocity);
    }
}
