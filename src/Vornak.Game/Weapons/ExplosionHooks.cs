namespace Vornak.Weapons;

public struct ExplosionCall
{
    /// <summary>What explodes, if anything is left of it.</summary>
    public SceneObject? Object;
    public Vector2 Position;
    public float Range, Force, Damage;
    public int FireAmount;
    public AudioClip? Sound;
    /// <summary>Up to chance when nobody says.</summary>
    public CrackLook? Cracks;
}

/// <summary>How the cracks of an explosion lie in the wall behind it and in the ground below.</summary>
/// <param name="WallAngle">Degrees.</param>
public readonly record struct CrackLook(float WallAngle, bool WallFlipX, bool WallFlipY, bool FloorFlipX)
{
    public static CrackLook ByChance() => new(Chance.Range(0, 360f), Chance.Happens(0.5f), Chance.Happens(0.5f), Chance.Happens(0.5f));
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
    public static readonly Replaceable<Action<List<Collider>>> Filter = new(static _ => { });

    /// <summary>May take out more of what an explosion reaches, when <see cref="Filter"/> has. Fires don't ask.</summary>
    public static readonly Replaceable<Action<List<Collider>>> FilterBlast = new(static _ => { });

    /// <summary>Whether a rocket of somebody bursts at a thing in its way, or goes past it.</summary>
    public static readonly Replaceable<Func<BodyScript?, Collider, bool>> MayHit = new(static (_, _) => true);

    /// <summary>A crack was made that may go after so many seconds.</summary>
    public static readonly Replaceable<Action<SceneObject, float>> CrackMade = new(static (_, _) => { });
}
