using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using nkast.Aether.Physics2D.Dynamics.Joints;
using Vornak.Engine.Scenes;
using NativeJoint = nkast.Aether.Physics2D.Dynamics.Joints.Joint;
using NativeVector = nkast.Aether.Physics2D.Common.Vector2;
using NativeWheelJoint = nkast.Aether.Physics2D.Dynamics.Joints.WheelJoint;

namespace Vornak.Engine.Physics;

/// <summary>
/// Turns about a point. Angles are those of the own body minus those of the connected one, in degrees, 0 in the rest pose.
/// </summary>
public sealed class HingeJoint : Joint
{
    public bool UseLimits { get; set { field = value; Changed(); } }
    public float LowerAngle { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } }
    public float UpperAngle { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } }

    public bool UseMotor { get; set { field = value; Changed(); } }

    /// <summary>Degrees per second.</summary>
    public float MotorSpeed { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } }
    public float MotorTorque { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } }

    private protected override NativeJoint Make(Body first, Body second, NativeVector atFirst, NativeVector atSecond) =>
        new RevoluteJoint(first, second, atFirst, atSecond);

    private protected override void Apply(NativeJoint joint, NativeVector atFirst, NativeVector atSecond)
    {
        RevoluteJoint hinge = (RevoluteJoint)joint;
        (hinge.LocalAnchorA, hinge.LocalAnchorB) = (atFirst, atSecond);
        float lower = MathF.Min(LowerAngle, UpperAngle), upper = MathF.Max(LowerAngle, UpperAngle);
        float reference = ReferenceAngle(hinge.BodyA, hinge.BodyB, UseLimits ? (lower + upper) / 2 : 0);
        // Every write wakes both bodies.
        if (hinge.ReferenceAngle != reference) hinge.ReferenceAngle = reference;
        hinge.SetLimits(lower * Angles.ToRadians, upper * Angles.ToRadians);
        hinge.LimitEnabled = UseLimits;
        if (hinge.MotorEnabled != UseMotor) hinge.MotorEnabled = UseMotor;
        if (!UseMotor) return;
        hinge.MotorSpeed = MotorSpeed * Angles.ToRadians;
        hinge.MaxMotorTorque = MotorTorque;
    }
}

/// <summary>Keeps two anchors at a distance, softly.</summary>
public sealed class SpringJoint : Joint
{
    bool isDistanceSet;
    float distance;

    /// <summary>Until it is set: as far apart as the anchors were when the two were joined.</summary>
    public float Distance
    {
        get => isDistanceSet || wasCreated ? distance : PresentDistance;
        set
        {
            if (!Numbers.AreFine(value, this)) return;
            (distance, isDistanceSet) = (value, true);
            Changed();
        }
    }

    /// <summary>Swings per second. 0 is a stiff rod.</summary>
    public float Frequency { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } } = 1;

    /// <summary>1 comes to rest without swinging.</summary>
    public float Damping { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } }

    float PresentDistance
    {
        get
        {
            Vector2 other = ConnectedBody is { } body ? body.Transform.PointToWorld(ConnectedAnchor) : ConnectedAnchor;
            return Vector2.Distance(Transform.PointToWorld(Anchor), other);
        }
    }

    private protected override void Measure()
    {
        base.Measure();
        if (!isDistanceSet) distance = PresentDistance;
    }

    private protected override NativeJoint Make(Body first, Body second, NativeVector atFirst, NativeVector atSecond) =>
        new DistanceJoint(first, second, atFirst, atSecond);

    private protected override void Apply(NativeJoint joint, NativeVector atFirst, NativeVector atSecond)
    {
        DistanceJoint spring = (DistanceJoint)joint;
        (spring.LocalAnchorA, spring.LocalAnchorB) = (atFirst, atSecond);
        (spring.Length, spring.Frequency, spring.DampingRatio) = (Distance, Frequency, Damping);
    }
}

/// <summary>Holds two bodies together as they stand. With a frequency the angle gives way like a spring.</summary>
public sealed class FixedJoint : Joint
{
    public float Frequency { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } }
    public float Damping { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } }

    private protected override NativeJoint Make(Body first, Body second, NativeVector atFirst, NativeVector atSecond) =>
        new WeldJoint(first, second, atFirst, atSecond);

    private protected override void Apply(NativeJoint joint, NativeVector atFirst, NativeVector atSecond)
    {
        WeldJoint weld = (WeldJoint)joint;
        (weld.LocalAnchorA, weld.LocalAnchorB) = (atFirst, atSecond);
        (weld.FrequencyHz, weld.DampingRatio) = (Frequency, Damping);
        weld.ReferenceAngle = ReferenceAngle(weld.BodyA, weld.BodyB);
    }
}

/// <summary>Makes the own body a wheel of the connected one: it turns freely and is sprung along one direction.</summary>
public sealed class WheelJoint : Joint
{
    /// <summary>Direction of the suspension in the connected body's space, in degrees.</summary>
    public float SuspensionAngle { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } } = 90;
    public float Frequency { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } } = 2;
    public float Damping { get; set { if (Numbers.Take(ref field, value, this)) Changed(); } } = 0.7f;

    private protected override NativeJoint Make(Body first, Body second, NativeVector atFirst, NativeVector atSecond) =>
        new NativeWheelJoint(first, second, atSecond, new(0, 1));

    private protected override void Apply(NativeJoint joint, NativeVector atFirst, NativeVector atSecond)
    {
        NativeWheelJoint wheel = (NativeWheelJoint)joint;
        (wheel.LocalAnchorA, wheel.LocalAnchorB) = (atFirst, atSecond);
        (wheel.Frequency, wheel.DampingRatio) = (Frequency, Damping);
        wheel.Axis = wheel.BodyA.GetWorldVector(Angles.Direction(SuspensionAngle).ToNative());
    }
}
