namespace Vornak.World;

public struct SawCall
{
    public SawScript Saw;
}

public struct SawContactCall
{
    public SawScript Saw;
    public Contact Contact;
}

public struct WaterCall
{
    public WaterScript Water;
    public Collider Other;
}

/// <summary>Where other layers step into the work of saws and water.</summary>
public static class HazardHooks
{
    public static readonly Operation<SawCall> SawFrame = new();
    public static readonly Operation<SawContactCall> SawBegan = new(), SawLasts = new();
    public static readonly Operation<WaterCall> WaterStays = new();
}
