namespace Vornak.Engine.Physics;

/// <summary>
/// Turns about a point. Angles are those of the own body minus those of the connected one, in degrees, 0 in the rest pose.
/// </summary>
public sealed class HingeJoint : Joint
{
    public bool UseLimits { get; set; }
    public float LowerAngle { get; set; }
    public float UpperAngle { get; set; }

    public bool UseMotor { get; set; }

    /// <summary>Degrees per second.</summary>
    public float MotorSpeed { get; set; }
    public float MotorTorque { get; set; }

    /// <summary>Present angle, not wrapped.</summary>
    public float Angle => 0;
}

/// <summary>Keeps two anchors at a distance, softly.</summary>
public sealed class SpringJoint : Joint
{
    /// <summary>Until it is set, the distance at which the joint begins.</summary>
    public float Distance { get; set; }

    /// <summary>Swings per second. 0 is a stiff rod.</summary>
    public float Frequency { get; set; } = 1;

    /// <summary>1 comes to rest without swinging.</summary>
    public float Damping { get; set; }
}

/// <summary>Holds two bodies together as they stand. With a frequency the angle gives way like a spring.</summary>
public sealed class FixedJoint : Joint
{
    public float Frequency { get; set; }
    public float Damping { get; set; }
}

/// <summary>A wheel that turns freely and is sprung along an axis of the connected body.</summary>
public sealed class WheelJoint : Joint
{
    /// <summary>Direction of the suspension in the connected body's space, in degrees.</summary>
    public float SuspensionAngle { get; set; } = 90;
    public float Frequency { get; set; } = 2;
    public float Damping { get; set; } = 0.7f;

    public bool UseMotor { get; set; }

    /// <summary>Degrees per second.</summary>
    public float MotorSpeed { get; set; }
    public float MotorTorque { get; set; }
}
