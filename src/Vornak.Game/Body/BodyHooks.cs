namespace Vornak.Body;

/// <summary>A call of an operation without arguments.</summary>
public struct BodyCall
{
    public BodyScript Body;
}

public struct ClosestLimbCall
{
    public BodyScript Body;
    public Vector2 Position;
    public LimbScript Limb;
}

public struct DamagedCall
{
    public BodyScript Body;
    public Blow Blow;
}

public struct FallDamageCall
{
    public BodyScript Body;
    public float Force;
    public LimbScript? Limb;
}

public struct BodyContactCall
{
    public BodyScript Body;
    public Contact Contact;
}

public struct SwitchDirCall
{
    public BodyScript Body;
    public bool Force;
}

public struct ChangeWeaponCall
{
    public BodyScript Body;
    public int Slot;
}

public struct DropWeaponCall
{
    public BodyScript Body;
}

public struct ExitVehicleCall
{
    public BodyScript Body;

    /// <summary>As it was before.</summary>
    public VehicleBase? Vehicle;
}

/// <summary>Where other layers step into a body's work, and the calls they may replace.</summary>
public static class BodyHooks
{
    public static readonly Operation<BodyCall>
        Started = new(), Step = new(), Frame = new(), StepSound = new(),
        EnterHalfControl = new(), Death = new(), Grunt = new(), Scream = new(),
        Kick = new(), KickDelayed = new();

    public static readonly Operation<ClosestLimbCall> ClosestLimb = new();
    public static readonly Operation<DamagedCall> Damaged = new();
    public static readonly Operation<FallDamageCall> FallDamage = new();
    public static readonly Operation<BodyContactCall> ContactBegan = new();
    public static readonly Operation<SwitchDirCall> SwitchDir = new();
    public static readonly Operation<ChangeWeaponCall> ChangeWeapon = new();
    public static readonly Operation<ExitVehicleCall> ExitVehicle = new();
    public static readonly Operation<DropWeaponCall> DropWeapon = new(), DropWeaponSingle = new(), DropAllWeapons = new();

    /// <summary>Health below which the body stays down.</summary>
    public static readonly Replaceable<Func<BodyScript, float>> DyingThreshold = new(static body => body.dyingStateTreshold);

    /// <summary>What covers a point on some layers, for the body that may be buried in it.</summary>
    public static readonly Replaceable<Func<Vector2, int, BodyScript, Collider?>> GroundAt = new(
        static (point, mask, _) => PhysicsWorld.OverlapPoint(point, mask));

    /// <summary>Whether somebody's kick may meet a thing in its way, or goes past it.</summary>
    public static readonly Replaceable<Func<BodyScript, Collider, bool>> MayKick = new(static (_, _) => true);

    /// <summary>Whether the first body steps aside when the second one stands too near.</summary>
    public static readonly Replaceable<Func<BodyScript, BodyScript, bool>> StepsAsideFor = new(static (_, _) => true);

    /// <summary>The impulse of a kick.</summary>
    public static readonly Replaceable<Action<RigidBody, Vector2>> Push = new(static (pushed, impulse) => pushed.AddImpulse(impulse));

    public delegate float SoundCall(AudioClip? clip, Vector2 pos, bool twoDimensional, bool pitchShift, Transform? follow, float volume, float pitch);

    /// <summary>The sounds that go with a body's actions.</summary>
    public static readonly Replaceable<SoundCall> ActionSound = new(Sound.Play);
}
