namespace Vornak.Weapons;

/// <summary>A call of an operation without arguments.</summary>
public struct WeaponCall
{
    public WeaponScript Weapon;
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

public struct WoundCall
{
    public WeaponScript Weapon;
    public LimbScript Limb;
    public Vector2 Point, Direction;
    public Template? Splash;
}

/// <summary>Holds what the operation takes: a weapon and its cartridges, or the body that comes for them.</summary>
public struct DroppedWeaponCall
{
    public DroppedWeapon Dropped;
    public WeaponPreset? Stats;
    public int Ammo;
    public BodyScript? Body;
}

public struct BackShowCall
{
    public WeaponBackShow Show;
}

/// <summary>Where other layers step into the work of weapons, and the calls they may replace.</summary>
public static class WeaponHooks
{
    public static readonly Operation<AnimatedBodyCall> AnimatedStepSound = new();
    public static readonly Operation<AnimatedSoundCall> AnimatedSound = new();
    public static readonly Operation<EjectCall> Eject = new();
    public static readonly Operation<WeaponCall> Reload = new(), Shoot = new();
    public static readonly Operation<WoundCall> Wound = new();

    public static readonly Operation<DroppedWeaponCall>
        DroppedCreated = new(), DroppedFrame = new(), DroppedChange = new(), DroppedAmmo = new(), DroppedPickup = new();
    public static readonly Operation<BackShowCall> BackShow = new();

    /// <summary>Whether the player may take weapons from the ground.</summary>
    public static readonly Replaceable<Func<bool>> MayPickUp = new(static () => true);

    /// <summary>How far a pellet of a shot strays, by its number: -1 to 1 of the weapon's spread.</summary>
    public static readonly Replaceable<Func<WeaponScript, int, float>> Stray = new(static (_, _) => Chance.Range(-1f, 1));

    public delegate void HitsCall(Vector2 origin, Vector2 direction, float range, int mask, List<RayHit> into);

    /// <summary>Everything on the way of a ray, nearest first.</summary>
    public static readonly Replaceable<HitsCall> Hits = new(PhysicsWorld.RaycastAll);

    /// <summary>The impulse of a shot on what it hits.</summary>
    public static readonly Replaceable<Action<RigidBody, Vector2, Vector2>> Push = new(static (pushed, impulse, point) => pushed.AddImpulseAt(impulse, point));

    /// <summary>A lamp is shot and about to go.</summary>
    public static readonly Replaceable<Action<RayHit>> LampShot = new(static _ => { });
}
