namespace Vornak.World;

public struct CrateCall
{
    public CrateScript Crate;
}

public struct CrateDamageCall
{
    public CrateScript Crate;
    public float Damage;
}

public struct GlassCall
{
    public GlassScript Glass;
    public float Damage;
    public Vector2 Place;
}

public struct CrateSpawnerCall
{
    public MiniCrateSpawner Spawner;
}

public struct UnloaderCall
{
    public ObjectUnloader Unloader;
}

/// <summary>Where other layers step into the work of crates and into the rest of loose things far away, and what they are told.</summary>
public static class CrateHooks
{
    public static readonly Operation<CrateDamageCall> Damage = new();
    public static readonly Operation<GlassCall> GlassDamage = new();
    public static readonly Operation<CrateCall> Step = new(), Drawn = new();
    public static readonly Operation<CrateSpawnerCall> SpawnerFrame = new();
    public static readonly Operation<UnloaderCall> DistanceCheck = new();

    /// <summary>A spawner has made a thing.</summary>
    public static readonly Replaceable<Action<SceneObject>> Spawned = new(static _ => { });

    /// <summary>A crate has left pieces that go on as things of their own.</summary>
    public static readonly Replaceable<Action<CrateScript, RigidBody[]>> FellApart = new(static (_, _) => { });
}
