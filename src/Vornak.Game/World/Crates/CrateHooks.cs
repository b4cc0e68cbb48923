namespace Vornak.World;

public struct CrateCall
{
    public CrateScript Crate;
}

/// <summary>The handed values belong to the hooks, one to each that needs it.</summary>
public struct CrateDamageCall
{
    public CrateScript Crate;
    public float Damage;
}

public struct CrateSpawnerCall
{
    public MiniCrateSpawner Spawner;
}

public struct UnloaderCall
{
    public ObjectUnloader Unloader;
}

/// <summary>Where other layers step into the work of crates, and into the rest of loose things far away.</summary>
public static class CrateHooks
{
    public static readonly Operation<CrateDamageCall> Damage = new();
    public static readonly Operation<CrateCall> Step = new(), Drawn = new();
    public static readonly Operation<CrateSpawnerCall> SpawnerFrame = new();
    public static readonly Operation<UnloaderCall> DistanceCheck = new();
}
