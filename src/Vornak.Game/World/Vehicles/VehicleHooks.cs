namespace Vornak.World;

public struct VehicleCall
{
    public VehicleBase Vehicle;
}

public struct EnterVehicleCall
{
    public VehicleBase Vehicle;
    public BodyScript Body;
}

public struct VehicleContactCall
{
    public VehiclePart Part;
    public Contact Contact;
}

public struct VehicleDamageCall
{
    public VehiclePart Part;
    public float Damage;
}

/// <summary>Where other layers step into the work of vehicles.</summary>
public static class VehicleHooks
{
    public static readonly Operation<EnterVehicleCall> Enter = new();

    /// <summary>After the frame, the engine's sound, smoke and explosion.</summary>
    public static readonly Operation<VehicleCall> Step = new(), AfterFrame = new();
    public static readonly Operation<VehicleContactCall> ContactBegan = new();
    public static readonly Operation<VehicleDamageCall> Damage = new();

    /// <summary>Whether somebody may sit down beside a driver.</summary>
    public static readonly Replaceable<Func<BodyScript, bool>> MayRideAlong = new(static _ => false);
}
