namespace Vornak.Body;

// Getting into vehicles and out of them.
public sealed partial class BodyScript
{
    /// <summary>How far away a vehicle may stand.</summary>
    const float VehicleReach = 2;

    /// <summary>Seconds until the tail may touch things again: by then the vehicle is gone.</summary>
    const float TailPause = 3;

    /// <summary>From the middle of a standing body to its head's top.</summary>
    const float HalfHeight = 0.9f;

    static readonly List<Collider> vehiclesNear = [];

    public VehicleBase? curVehicle;

    /// <summary>Gets into the vehicle that stands here, or out of the present one.</summary>
    public void TryEnterVehicle()
    {
        if (!isAlive || stamina <= 0 || controlState != RagdollState.FullControl) return;
        if (curVehicle != null) ExitVehicle();
        else if (FindVehicle(Transform.Position) is { } vehicle) vehicle.EnterVehicle(this);
    }

    /// <summary>One that can be driven, within reach.</summary>
    public static VehicleBase? FindVehicle(Vector2 place)
    {
        PhysicsWorld.OverlapCircle(place, VehicleReach, ground, vehiclesNear);
        foreach (Collider collider in vehiclesNear)
            if (collider.Get<VehiclePart>()?.vehicle is { health: > 0, engineDisabled: false } vehicle) return vehicle;
        return null;
    }

    /// <summary>Drivers look ahead: vehicles know only one front.</summary>
    internal void SitDown(VehicleBase vehicle)
    {
        if (unarmed) ArmsAnimator.Play("UnarmedClimb");
        if (!isRight) SwitchDir(true);
        inVehicle = true;
        curVehicle = vehicle;
        BodyAnimator.SetBool("inVehicle", true);
        BodyAnimator.Play("PlayerSit");
        SwitchTail(false);
    }

    public void ExitVehicle()
    {
        ExitVehicleCall call = new() { Body = this, Vehicle = curVehicle };
        BodyHooks.ExitVehicle.Run(ref call, static (ref c) => c.Body.ClimbOut());
    }

    void ClimbOut()
    {
        if (curVehicle is not { } vehicle) return;
        Untie(Get<FixedJoint>());
        inVehicle = false;
        curVehicle = null;
        vehicle.Leave(this);
        coll.Active = controlState == RagdollState.FullControl;
        // The ground is looked for once a frame. Until then whoever is thrown out of a standing vehicle would get up in the air.
        grounded = false;
        Transform.Position += RoomAbove(vehicle.mainPart.Transform.Up, 2 * vehicle.upPush) * vehicle.mainPart.Transform.Up;
        foreach (VehiclePart part in vehicle.parts) PhysicsWorld.IgnorePair(part.col, coll, ignore: false);
        vehicle.LetPass(this);
        rb.Rotation = 0;
        rb.Constraints |= BodyConstraints.FreezeRotation;
        CallLater(TailPause, static body => ((BodyScript)body).EnableTailColTimed());
    }

    /// <summary>Whoever was lifted into a ceiling would be thrown about by it.</summary>
    float RoomAbove(Vector2 up, float wanted) => PhysicsWorld.Raycast(Transform.Position, up, wanted + HalfHeight, ground, out RayHit ceiling)
        ? Math.Max(0, ceiling.Distance - HalfHeight) : wanted;

    public void EnableTailColTimed()
    {
        if (!inVehicle) SwitchTail(true);
    }

    void SwitchTail(bool isOn)
    {
        if (tails.Length == 0) return;
        foreach (Collider collider in tails[0].Owner.GetAllInChildren<Collider>(includeInactive: true)) collider.Active = isOn;
    }
}
