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

    /// <summary>Mass that a square unit of water carries.</summary>
    public float Density { get; set; } = 11.5f;

    /// <summary>Force against each unit of speed, for a square unit under water.</summary>
    public float LinearDrag { get; set; } = 60;

    /// <summary>Share of the spin lost in a second by what is wholly under water.</summary>
    public float AngularDrag { get; set; } = 1;

    /// <summary>Before each step, for each thing in the area.</summary>
    internal void Carry(Collider floating)
    {
        if (!IsActive || (1 << floating.Owner.Layer & carried) == 0 || floating.Body is not { IsSimulated: true } body) return;
        Body native = body.Native;
        // What has come to rest in the water stays there.
        if (!native.Awake) return;
        float surface = Transform.Position.Y + SurfaceLevel, total = 0, below = 0;
        Vector2 middle = default;
        Pose pose = body.Mount.Pose;
        foreach (Piece piece in floating.Pieces)
        {
            float area = piece.Shape.At(pose).AreaBelow(surface, out Vector2 middleOfPiece);
            total += piece.Shape.Area;
            below += area;
            middle += middleOfPiece * area;
        }
        if (below <= 0) return;
        native.ApplyForce((-Density * below * PhysicsWorld.Gravity).ToNative(), (middle / below).ToNative());
        // Drag may stop a thing within a step, but never throw it back.
        float drag = MathF.Min(LinearDrag * below, native.Mass / Time.StepLength);
        native.ApplyForce((-drag * body.Velocity).ToNative(), native.WorldCenter);
        native.ApplyTorque(-AngularDrag * below / total * body.InertiaNow * native.AngularVelocity);
    }
}
