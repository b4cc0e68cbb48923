namespace Vornak.World;

/// <summary>A shot leaves a fire on things that carry this.</summary>
public sealed class Flammable : Component;
