using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

/// <summary>Lifts and slows what is inside the trigger box of its object.</summary>
public sealed class Water : Component
{
    /// <summary>Height of the surface above the object's centre.</summary>
    public float SurfaceLevel { get; set; }

    /// <summary>Mass that a square unit of water carries.</summary>
    public float Density { get; set; } = 11.5f;
    public float LinearDrag { get; set; } = 60;
    public float AngularDrag { get; set; } = 1;
}
