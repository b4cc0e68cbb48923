namespace Vornak.Engine.Platform;

/// <summary>What kind of machine the game runs on. Tests choose another one.</summary>
public static class Device
{
    /// <summary>A phone or tablet.</summary>
    public static bool IsMobile { get; set; }
}
