namespace Vornak.Engine.Physics;

/// <summary>What a thing is for collisions and queries. A mask is a set of layers, one bit each.</summary>
public static class Layers
{
    /// <summary>Roots of bodies, drones, grenades.</summary>
    public const int Default = 0;

    /// <summary>Terrain, crates, doors, vehicle parts.</summary>
    public const int Ground = 3;
    public const int Water = 4;

    /// <summary>Limbs that hang free.</summary>
    public const int Entity = 7;

    /// <summary>Limbs that follow the animation.</summary>
    public const int EntityStand = 8;

    /// <summary>Weapons lying about.</summary>
    public const int DropWeapon = 9;

    /// <summary>Tails, hats, magazines, gibs.</summary>
    public const int Cosmetic = 10;

    /// <summary>Areas that NPCs leave. Touches nothing, only asked for.</summary>
    public const int NoNoZone = 11;

    /// <summary>Trigger areas and back walls.</summary>
    public const int Zone = 12;

    public const int All = -1;

    static readonly string[] names =
        ["Default", "", "", "Ground", "Water", "", "", "Entity", "EntityStand", "DropWeapon", "Cosmetic", "NoNoZone", "Zone"];

    static readonly int[] meets = new int[32];

    static Layers()
    {
        Meet(Default, Default, Entity, Ground);
        Meet(Entity, Ground);
        Meet(Ground, Ground, DropWeapon, Cosmetic);
        Meet(Water, Default, Entity, Ground, DropWeapon);
        Meet(Zone, Default, Entity, Ground, DropWeapon);
    }

    /// <summary>Of one layer, as most callers want it, without making a row of it.</summary>
    public static int Mask(int layer) => 1 << layer;

    public static int Mask(params ReadOnlySpan<int> layers)
    {
        int mask = 0;
        foreach (int layer in layers) mask |= 1 << layer;
        return mask;
    }

    /// <summary>The number of a layer, or -1.</summary>
    public static int Named(string name) => name.Length == 0 ? -1 : Array.IndexOf(names, name);

    /// <summary>The layers that things of this one touch.</summary>
    internal static int MeetsOf(int layer) => meets[layer];

    static void Meet(int layer, params ReadOnlySpan<int> others)
    {
        foreach (int other in others)
        {
            meets[layer] |= 1 << other;
            meets[other] |= 1 << layer;
        }
    }
}
