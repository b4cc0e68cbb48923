namespace Vornak.Weapons;

public struct ExplosionCall
{
    /// <summary>What explodes, if anything is left of it.</summary>
    public SceneObject? Object;
    public Vector2 Position;
    public float Range, Force, Damage;
    public int FireAmount;
    public AudioClip? Sound;
}

public struct RocketCall
{
    public RocketProjectile Rocket;
    public BodyScript? Shooter;
}

public struct GrenadeCall
{
    public GrenadeScript Grenade;
    public Contact Contact;
    public BodyScript? Thrower;
}

/// <summary>Where other layers step into explosions and the flight of projectiles, and the calls they may replace.</summary>
public static class ExplosionHooks
{
    public static readonly Operation<ExplosionCall> Explosion = new();
    public static readonly Operation<RocketCall> RocketFrame = new(), RocketOwner = new();
    public static readonly Operation<GrenadeCall> GrenadeContact = new(), GrenadeOwner = new();

    /// <summary>May take out some of what an explosion or a fire reaches.</summary>
    public static Action<List<Collider>> Filter { get; set; } = static _ => { };

    /// <summary>May take out more of what an explosion reaches, when <see cref="Filter"/> has. Fires don't ask.</summary>
    public static Action<List<Collider>> FilterBlast { get; set; } = static _ => { };

    /// <summary>A crack was made that may go after so many seconds.</summary>
    public static Action<SceneObject, float> CrackMade { get; set; } = static (_, _) => { };
}
