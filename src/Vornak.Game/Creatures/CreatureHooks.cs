namespace Vornak.Creatures;

/// <summary>Holds what the operation takes: a contact, or damage.</summary>
public struct DroneCall
{
    public DroneScript Drone;
    public Contact Contact;
    public float Damage;
}

public struct SpitCall
{
    public VelvetScript Spitter;
}

public struct WebCall
{
    public WebScript Web;
    public BodyScript Caught;
}

public struct CamoCall
{
    public CarverCamo Camo;
}

/// <summary>An end hook may hook the tongue to something else.</summary>
public struct TongueCall
{
    public CrystalTongue Tongue;
}

/// <summary>Where other layers step into what only some creatures can do, and the calls they may replace.</summary>
public static class CreatureHooks
{
    public static readonly Operation<DroneCall> DroneContact = new(), DroneDamage = new();
    public static readonly Operation<SpitCall> Spit = new();
    public static readonly Operation<WebCall> WebHarm = new();
    public static readonly Operation<CamoCall> CamoFrame = new();
    public static readonly Operation<TongueCall> Tongue = new(), TongueStep = new();

    /// <summary>Where somebody can be bitten, the first place first.</summary>
    public static readonly Replaceable<Func<BodyScript, IReadOnlyList<DismemberManager>>> EdibleParts = new(
        static victim => [.. victim.GetAllInChildren<DismemberManager>().Where(AnglerScript.IsEdible)]);

    public delegate bool BiteCall(DismemberManager part, float damage, BodyScript eater, BodyScript victim);

    /// <summary>Bites a part off, if that is still possible.</summary>
    public static readonly Replaceable<BiteCall> Bite = new(static (part, damage, _, victim) =>
    {
        if (victim.isRobot || victim.IsConsc() || !AnglerScript.IsEdible(part)) return false;
        part.currentDamage = damage;
        return true;
    });
}
