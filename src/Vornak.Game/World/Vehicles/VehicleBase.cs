namespace Vornak.World;

/// <summary>
/// A thing to drive: a chassis, wheels and loose parts, each a body of its own with a <see cref="VehiclePart"/>. The driver
/// hangs on the seat and only says where to go; the wheels do the rest by physics.
/// </summary>
public sealed partial class VehicleBase : Component
{
    /// <summary>Nobody gets in from further away, or while it goes faster.</summary>
    const float EntryReach = 2.2f, EntrySpeed = 8;

    /// <summary>It lies on its side or back while its upward direction is lower, and is lifted so far when it is stood up.</summary>
    const float Toppled = 0.5f, StandingLift = 0.4f;

    /// <summary>From the seat, seen from the chassis: with company the driver moves ahead, and each further passenger back.</summary>
    static readonly Vector2 driverAside = new(0.12f, 0.08f), passengerAside = new(-0.28f, 0), furtherBack = new(-0.36f, 0.12f);

    /// <summary>How riders sway on their seats.</summary>
    const float SeatFrequency = 10, SeatDamping = 0.5f;

    /// <summary>Seconds.</summary>
    const float PassingTime = 1;

    public List<VehiclePart> parts = [];

    /// <summary>The chassis.</summary>
    public VehiclePart mainPart = null!;

    /// <summary>The driven wheels.</summary>
    public VehiclePart[] wheels = [];

    /// <summary>Torque on each wheel, and that above the speed from which on it goes slower.</summary>
    public float wheelAccel, wheelHighSpeedAccel;

    /// <summary>Degrees per second of a wheel; the first is also the limit backwards.</summary>
    public float wheelHighSpeedTresh, maxSpeed;
    public BodyScript? occupant;

    /// <summary>Others sit beside the driver, if he has company. Nothing touches them there.</summary>
    public readonly List<BodyScript> passengers = [];
    public AudioSource engineSound = null!, brakeSound = null!;
    public float health = 500;
    public Transform seatPos = null!, enginePos = null!;
    public float engineIdlePitch, enginePitchPerWheelSpeed, engineVolActive, engineVolIdle;

    /// <summary>The driver wants to go somewhere.</summary>
    public bool gasPressed;

    /// <summary>Damage for each unit of speed of an impact.</summary>
    public float impactDamageMult;
    public AudioClip? crashSound, explodeSound;
    public float maxHealth;
    public ParticleSystem miniSmoke = null!, bigSmoke = null!, fireSmoke = null!;
    public bool exploded;

    /// <summary>What flies about then.</summary>
    public Template? objOnExplode;

    /// <summary>Has been under water.</summary>
    public bool engineDisabled;
    public string vehicleName = "Go-Kart";

    /// <summary>How far up a driver is lifted out, twice.</summary>
    public float upPush = 1;

    /// <summary>Where the wheels belong, seen from the chassis.</summary>
    Vector2[] axles = [];

    protected override void Started()
    {
        axles = [.. wheels.Select(wheel => mainPart.Transform.PointToLocal(wheel.Transform.Position))];
        parts.AddRange(GetAllInChildren<VehiclePart>());
        maxHealth = health;
        for (int i = 0; i < parts.Count; i++)
            for (int j = i + 1; j < parts.Count; j++)
                PhysicsWorld.IgnorePair(parts[i].col, parts[j].col);
        engineSound.Group = brakeSound.Group = ResourceManager.main.mixer;
    }

    /// <summary>Seats a body, if it can get in now.</summary>
    public void EnterVehicle(BodyScript body)
    {
        EnterVehicleCall call = new() { Vehicle = this, Body = body };
        VehicleHooks.Enter.Run(ref call, static (ref c) =>
        {
            if (c.Vehicle.CanTake(c.Body)) c.Vehicle.Seat(c.Body);
        });
    }

    public bool CanTake(BodyScript body) => body.IsConsc() && body.controlState == RagdollState.FullControl && !body.isClimbing
        && (occupant == null || VehicleHooks.MayRideAlong.Call(body)) && mainPart.rb.Velocity.Length() < EntrySpeed
        && Vector2.Distance(mainPart.Transform.Position, body.Transform.Position) < EntryReach;

    /// <summary>Whoever gets into one that has turned over puts it back on its wheels first.</summary>
    void StandUp()
    {
        Vector2 middle = mainPart.rb.Position;
        float turn = -mainPart.rb.Rotation;
        foreach (VehiclePart part in parts)
        {
            // A part that has come off stays where it lies.
            if (part != mainPart && part.Get<Joint>() == null) continue;
            part.rb.Position = middle + Angles.Turn(part.rb.Position - middle, turn) + new Vector2(0, StandingLift);
            part.rb.Rotation += turn;
            (part.rb.Velocity, part.rb.AngularVelocity) = (Vector2.Zero, 0);
        }
    }

    void Seat(BodyScript body)
    {
        if (mainPart.Transform.Up.Y < Toppled) StandUp();
        Board(body, drives: occupant == null);
        body.rb.Constraints &= ~BodyConstraints.FreezeRotation;
        body.Transform.SetPose(SeatOf(body), mainPart.Transform.Angle);
        FixedJoint joint = body.Owner.Add<FixedJoint>();
        joint.ConnectedBody = mainPart.rb;
        (joint.Frequency, joint.Damping) = (SeatFrequency, SeatDamping);
        MoveUp();
    }

    /// <summary>Without a joint: for whoever is put onto his seat by somebody else.</summary>
    public void Board(BodyScript body, bool drives)
    {
        if (drives) occupant = body;
        else passengers.Add(body);
        body.coll.Active = drives;
        foreach (VehiclePart part in parts) PhysicsWorld.IgnorePair(part.col, body.coll);
        body.SitDown(this);
        MoveUp();
    }

    internal void Leave(BodyScript body)
    {
        if (occupant == body) occupant = null;
        passengers.Remove(body);
        MoveUp();
    }

    /// <summary>Who sits where depends on how many they are.</summary>
    void MoveUp()
    {
        if (occupant != null) Tie(occupant);
        foreach (BodyScript passenger in passengers) Tie(passenger);
    }

    void Tie(BodyScript rider)
    {
        if (rider.Get<FixedJoint>() is { } joint) joint.ConnectedAnchor = mainPart.Transform.PointToLocal(SeatOf(rider));
    }

    /// <summary>Where a rider sits, in the world.</summary>
    public Vector2 SeatOf(BodyScript rider)
    {
        if (passengers.Count == 0) return seatPos.Position;
        int place = passengers.IndexOf(rider);
        return seatPos.Position + mainPart.Transform.DirectionToWorld(place < 0 ? driverAside : passengerAside + place * furtherBack);
    }

    /// <summary>Whoever gets off while it drives does not come down on it, nor under it.</summary>
    internal void LetPass(BodyScript rider)
    {
        if (mainPart.rb.Velocity.Length() > VehiclePart.HittingSpeed) PassThrough(rider);
    }

    /// <summary>Whoever was thrown out of it is not run over by it as well.</summary>
    internal void PassThrough(BodyScript rider)
    {
        Collider[] limbs = rider.GetAllInChildren<Collider>(includeInactive: true);
        foreach (VehiclePart part in parts) PhysicsWorld.LetPass(part.col, limbs, PassingTime);
    }

    /// <summary>Nobody stays on a wreck, nor whoever can't hold on.</summary>
    public void LetFallenOff()
    {
        if (occupant is { } driver && MustLeave(driver)) driver.ExitVehicle();
        for (int i = passengers.Count - 1; i >= 0; i--)
            if (MustLeave(passengers[i])) passengers[i].ExitVehicle();
    }

    bool MustLeave(BodyScript rider) => rider.controlState != RagdollState.FullControl || health <= 0;
}
