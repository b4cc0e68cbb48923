using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

/// <summary>A thing that the host moves for all, and what this device knows of it.</summary>
public sealed class WorldBody(string id, ulong wireId, RigidBody body)
{
    public string Id => id;
    public ulong WireId => wireId;

    /// <summary>Compares as null once it is gone.</summary>
    public RigidBody Body => body;

    public readonly CrateScript? Crate = body.GetInParents<CrateScript>();
    public readonly DroppedWeapon? Weapon = body.GetInParents<DroppedWeapon>();
    public readonly DroneScript? Drone = body.GetInParents<DroneScript>();
    public readonly DoorScript? Door = body.GetInParents<DoorScript>();
    public readonly GlassScript? Glass = body.Get<GlassScript>();
    public readonly VehiclePart? VehiclePart = body.Get<VehiclePart>();

    /// <summary>A railing or a fence: it stands until somebody tears it off.</summary>
    public readonly bool IsRailing = body.Get<SoundOnJointBreak>() != null;

    /// <summary>The whole thing that it is a part of.</summary>
    internal SceneObject Thing => Crate?.Owner ?? Weapon?.Owner ?? Body.Owner;

    /// <summary>Template to make another one of it from; 0 for what only comes with something else.</summary>
    public readonly byte CratePrefabId = body.Get<CrateScript>() == null ? (byte)0 : WorldCratePrefabIds.GetId(body.Owner.Name);

    /// <summary>The level brought it along.</summary>
    public bool IsOfLevel;

    /// <summary>Crates and weapons: whoever touches one may push it, and it passes through the pictures of other players.</summary>
    public bool IsProp => Crate != null || Weapon != null;

    /// <summary>What still holds it: a railing's ground, a wheel's axle.</summary>
    public Joint? Holder => body.Get<Joint>() is { IsActive: true } joint ? joint : null;

    /// <summary>Part of a vehicle that is still whole. Clients don't simulate it.</summary>
    public bool IsCarried => VehiclePart is { } part && part != null && (part == part.vehicle.mainPart || Holder != null);

    /// <summary>Players may move it on their own devices, and the host takes their word for it.</summary>
    public bool CanBePushed => IsProp || Drone != null || IsRailing && Holder == null || VehiclePart != null && !IsCarried;

    /// <summary>Seconds for which pieces of a broken crate stay whole: what has broken it would break them too.</summary>
    const double DebrisProtection = 0.75;

    double protectedUntil;

    internal bool IsDebris => protectedUntil > 0;

    internal void BeginAsDebris() => protectedUntil = Time.UnscaledNow + DebrisProtection;

    /// <summary>True when it may not be hurt now. Then it may not for a while longer.</summary>
    internal bool Protect()
    {
        if (protectedUntil <= Time.UnscaledNow) return false;
        BeginAsDebris();
        return true;
    }

    // ---- On the host ----

    /// <summary>What the others were told last, and when that was new.</summary>
    internal WorldBodySnapshot? Told;
    internal double ChangedAt;

    internal bool IsNews => Time.UnscaledNow - ChangedAt < WorldReplication.RepeatTime;

    /// <summary>Full snapshots since it is gone.</summary>
    internal int Farewells;

    /// <summary>The client whose word on it counts, and until when.</summary>
    internal ushort Holds;
    internal double HoldsUntil;

    internal bool IsHeldByOthers => HoldsUntil > Time.UnscaledNow;

    BodyConstraints? constraintsBefore;
    internal BodyConstraints Constraints => constraintsBefore ?? body.Constraints;

    /// <summary>Holds still what moves while nobody is near. What sleeps costs nothing anyway.</summary>
    internal void Rest(bool rests)
    {
        if (rests && constraintsBefore == null && body.IsAwake)
        {
            (constraintsBefore, body.Constraints) = (body.Constraints, BodyConstraints.FreezeAll);
            body.Sleep();
        }
        else if (!rests && constraintsBefore is { } before)
        {
            (constraintsBefore, body.Constraints) = (null, before);
            body.WakeUp();
        }
    }

    // ---- On a client ----

    /// <summary>A weapon: until then this player knows better than the host what he has taken of it.</summary>
    internal double OwnWeaponUntil;

    /// <summary>What the host has said last.</summary>
    internal WorldBodySnapshot? State;

    /// <summary>Until then this player moves it, and the host only listens.</summary>
    internal double OwnUntil;

    /// <summary>When the host last had it where this player moves it.</summary>
    internal double AgreedAt;

    /// <summary>Too far from this player to be simulated.</summary>
    internal bool IsFar;

    /// <summary>It came about at the host's and was made here after his word.</summary>
    internal bool IsMadeHere;

    /// <summary>Gone at the host's. Things of the level are only hidden, for when this player has left.</summary>
    internal bool IsEnded;
}
