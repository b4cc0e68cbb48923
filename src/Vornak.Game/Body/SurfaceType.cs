namespace Vornak.Body;

public enum SType { Pavement, Gravel, Wood, Metal, Body, Snow, Chainlink, Ice }

/// <summary>What a collider is made of, for footsteps.</summary>
public sealed class SurfaceType : Component
{
    public SType type;
}
