namespace Vornak.Weapons;

/// <summary>A call of an operation without arguments. The handed values belong to the hooks, one to each that needs it.</summary>
public struct WeaponCall
{
    public WeaponScript Weapon;
    public object? Handed, HandedSecond;
}

public struct AnimatedBodyCall
{
    public AnimatedBodyScript Animated;
}

public struct AnimatedSoundCall
{
    public AnimatedBodyScript Animated;
    public string Name;
}

/// <summary>What leaves the gun without being shot.</summary>
public enum Ejected { Casing, Magazine }

public struct EjectCall
{
    public AnimatedBodyScript Animated;
    public Ejected What;
}

/// <summary>Where other layers step into the work of weapons.</summary>
public static class WeaponHooks
{
    public static readonly Operation<AnimatedBodyCall> AnimatedStepSound = new();
    public static readonly Operation<AnimatedSoundCall> AnimatedSound = new();
    public static readonly Operation<EjectCall> Eject = new();
    public static readonly Operation<WeaponCall> Reload = new();
}
