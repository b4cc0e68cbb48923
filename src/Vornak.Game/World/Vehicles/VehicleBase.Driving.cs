namespace Vornak.World;

// The physics step: the driver's wishes become torque. To the right wheels turn clockwise, which counts as negative.
public sealed partial class VehicleBase
{
    /// <summary>Part of its spin that a wheel keeps in a step.</summary>
    const float RollingShare = 0.99f, BrakingShare = 0.1f;

    /// <summary>Slower than this it stands.</summary>
    const float StandingSpeed = 0.5f;

    /// <summary>Distance from its axle at which a wheel is not just springing.</summary>
    const float LostWheel = 0.5f;

    /// <summary>How much stronger the chassis is turned over in the air.</summary>
    const float TurnInAir = 2;

    protected override void Step()
    {
        VehicleCall call = new() { Vehicle = this };
        VehicleHooks.Step.Run(ref call, static (ref c) => c.Vehicle.Drive());
    }

    void Drive()
    {
        PullWheelsBack();
        CarrySleeper();
        bool isGrounded = false, brakes = Brakes;
        foreach (VehiclePart wheel in wheels)
        {
            isGrounded |= wheel.touchingGround;
            wheel.rb.AngularVelocity *= brakes ? BrakingShare : RollingShare;
        }
        gasPressed = occupant is { CurrentState: not EntityState.Idle } && health > 0 && !engineDisabled;
        if (gasPressed) Accelerate(occupant!.CurrentState, isGrounded);
        engineDisabled |= occupant is { isInWater: true };
        LetFallenOff();
        HearBrakes(brakes && isGrounded);
    }

    /// <summary>A hard landing may press a wheel through the ground, where it would hold the vehicle for ever.</summary>
    void PullWheelsBack()
    {
        for (int i = 0; i < wheels.Length; i++)
        {
            // Where the physics has them: what is shown is a little behind.
            Vector2 axle = mainPart.rb.Position + Angles.Turn(axles[i], mainPart.rb.Rotation);
            if (Vector2.Distance(axle, wheels[i].rb.Position) < LostWheel || wheels[i].Get<Joint>() == null) continue;
            wheels[i].rb.Position = axle;
            wheels[i].rb.Velocity = mainPart.rb.Velocity;
        }
    }

    /// <summary>A driver who was switched off far from the camera would wake where that was, and tear the vehicle back there.</summary>
    void CarrySleeper()
    {
        if (occupant is not { Owner.IsActive: false } sleeper) return;
        Vector2 speed = mainPart.rb.Velocity, seat = Angles.Turn(mainPart.Transform.PointToLocal(SeatOf(sleeper)), mainPart.rb.Rotation);
        // Where the seat will be after this step.
        sleeper.Transform.SetPose(mainPart.rb.Position + seat + speed * Time.StepLength, mainPart.rb.Rotation);
        sleeper.rb.Velocity = speed;
        foreach (LimbScript limb in sleeper.limbs) limb.rb.Velocity = speed;
    }

    /// <summary>An empty vehicle stands on its brakes; a driver brakes by going down or against the way.</summary>
    public bool Brakes
    {
        get
        {
            if (occupant == null || occupant.upVector < -0.1f) return true;
            float speed = mainPart.rb.Velocity.X;
            return occupant.CurrentState == EntityState.MoveLeft && speed > StandingSpeed
                || occupant.CurrentState == EntityState.MoveRight && speed < -StandingSpeed;
        }
    }

    void Accelerate(EntityState way, bool isGrounded)
    {
        float power = PowerLeft(), turn = isGrounded ? 0 : TurnInAir * power * wheelAccel;
        foreach (VehiclePart wheel in wheels)
        {
            float spin = wheel.rb.AngularVelocity;
            if (wheel.health <= 0) continue;
            if (way == EntityState.MoveLeft)
            {
                if (spin < power * wheelHighSpeedTresh) Turn(wheel, power * wheelAccel, -turn);
            }
            else if (spin > -power * maxSpeed)
                Turn(wheel, -power * (spin > -power * wheelHighSpeedTresh ? wheelAccel : wheelHighSpeedAccel), turn);
        }
    }

    /// <summary>What turns a wheel turns the chassis the other way.</summary>
    void Turn(VehiclePart wheel, float torque, float turnOfChassis)
    {
        wheel.rb.AddTorque(torque);
        mainPart.rb.AddTorque(turnOfChassis - torque);
    }

    /// <summary>A damaged engine does less.</summary>
    float PowerLeft() => (health / maxHealth) switch { < 0.15f => 0.35f, < 0.3f => 0.7f, _ => 1 };

    public void HearBrakes(bool areHeard)
    {
        float speed = mainPart.rb.Velocity.Length();
        areHeard &= speed > StandingSpeed;
        brakeSound.Volume = Maths.Lerp(brakeSound.Volume, areHeard ? 0.05f * speed : 0, 10 * Time.Delta);
        if (areHeard) brakeSound.Pitch = 0.95f + 0.01f * speed;
    }
}
