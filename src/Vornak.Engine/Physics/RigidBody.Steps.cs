using System.Numerics;
using nkast.Aether.Physics2D.Dynamics.Joints;
using Vornak.Engine.Scenes;
using NativeVector = nkast.Aether.Physics2D.Common.Vector2;

namespace Vornak.Engine.Physics;

/// <summary>What a body does around each step of the simulation.</summary>
public sealed partial class RigidBody
{
    /// <summary>Radians per second: a limb turned faster than this tears at its joints.</summary>
    const float FastestTurn = 40;

    float turnGoal = float.NaN;
    (Vector2 Position, float Angle)? moveGoal;
    bool isCarried;
    bool isShownMoving, isShownThere;
    Vector2 positionBefore;
    float rotationBefore;
    NativeVector speedBefore;
    float spinBefore;

    /// <summary>Place in the list of simulated bodies.</summary>
    internal int Index;

    /// <summary>For how many steps the body has hardly moved, and when it was last asked for that.</summary>
    internal int StillSteps, LookedAt;

    /// <summary>Reaches the angle by the end of the next step, the shorter way, while joints and contacts still act. What is carried has no say.</summary>
    public void TurnTo(float angle)
    {
        if (CanBeForced && Numbers.AreFine(angle, this)) turnGoal = angle;
    }

    /// <summary>Carries a kinematic body there during the next step, so that it pushes what stands in its way and takes along what stands on it.</summary>
    public void MoveTo(Vector2 position, float angle)
    {
        if (!IsSimulated || !Numbers.AreFine(position, this) || !Numbers.AreFine(angle, this)) return;
        moveGoal = (position, angle);
        Native.Awake = true;
    }

    internal void BeforeStep()
    {
        if (moveGoal is { } goal)
        {
            Native.LinearVelocity = ((goal.Position - Native.Position.ToNumerics()) / Time.StepLength).ToNative();
            Native.AngularVelocity = Angles.Between(Native.Rotation * Angles.ToDegrees, goal.Angle) * Angles.ToRadians / Time.StepLength;
        }
        // Until here it has the speed at which it was carried: whoever stands on it asks for that.
        else if (isCarried && Type == BodyType.Kinematic) (Native.LinearVelocity, Native.AngularVelocity) = (default, 0);
        (isCarried, moveGoal) = (moveGoal != null, null);
        if (!float.IsNaN(turnGoal) && !Native.FixedRotation && !isCarried)
        {
            float way = Angles.Between(Native.Rotation * Angles.ToDegrees, turnGoal) * Angles.ToRadians;
            Native.AngularVelocity = Math.Clamp(way / Time.StepLength, -FastestTurn, FastestTurn);
        }
        if (!Native.Awake) return;
        if (GravityScale is not (0 or 1))
        {
            Vector2 weight = PhysicsWorld.Gravity * (GravityScale * Mass);
            Native.ApplyForce(weight.ToNative(), Native.WorldCenter);
        }
        (positionBefore, rotationBefore) = (Native.Position.ToNumerics(), Native.Rotation);
    }

    internal void RememberSpeed() => (speedBefore, spinBefore) = (Native.LinearVelocity, Native.AngularVelocity);

    internal void TakeSpeedBack()
    {
        if (!Native.Awake) return;
        (Native.LinearVelocity, Native.AngularVelocity) = (speedBefore, spinBefore);
    }

    internal void AfterStep()
    {
        PushedBy = default;
        CatchUp();
        if (!float.IsNaN(turnGoal))
        {
            turnGoal = float.NaN;
            Native.AngularVelocity = 0;
        }
        const float slow = 0.05f, slowTurn = 0.2f;
        bool isStill = Native.LinearVelocity.LengthSquared() < slow * slow && MathF.Abs(Native.AngularVelocity) < slowTurn;
        StillSteps = isStill ? StillSteps + 1 : 0;
        if (Native.Awake || isShownMoving) ShowAt(Native.Position, Native.Rotation);
        isShownMoving = Native.Awake;
    }

    /// <summary>Only in the picture that is drawn next: the body itself stays where it is.</summary>
    public void ShowThere(Vector2 position, float angle)
    {
        if (!IsSimulated) return;
        isShownThere = true;
        Transform.MoveBySimulation(position, angle);
    }

    void ShowAt(NativeVector position, float radians) => Transform.MoveBySimulation(position.ToNumerics(), radians * Angles.ToDegrees);

    /// <summary>The transform stands between the last two steps while frames are worked on and drawn ...</summary>
    internal void ShowBetweenSteps(float fraction)
    {
        if (!IsShownElsewhere && !isShownThere) return;
        isShownThere = false;
        if (!Interpolated || !isShownMoving) fraction = 1;
        Vector2 position = Vector2.Lerp(positionBefore, Native.Position.ToNumerics(), fraction) + lag;
        ShowAt(position.ToNative(), rotationBefore + (Native.Rotation - rotationBefore) * fraction + angleLag);
    }

    bool IsShownElsewhere => Interpolated && isShownMoving || lag != default || angleLag != 0;

    /// <summary>... and at the last step again before the next one.</summary>
    internal void ShowLastStep()
    {
        if ((IsShownElsewhere || isShownThere) && !Mount.IsOld) ShowAt(Native.Position, Native.Rotation);
    }

    // ---- Corrections ----

    /// <summary>Part of its way that a corrected body still lags behind after a step, and what no eye sees.</summary>
    const float LagKept = 0.9f, Unseen = 0.0005f;

    /// <summary>From where the body is to where it is shown; the angle in radians.</summary>
    Vector2 lag;
    float angleLag;

    /// <summary>Teleports the body, but it is seen gliding there.</summary>
    public void GlideTo(Vector2 position, float rotation)
    {
        if (IsSimulated) (lag, angleLag) = (lag + Position - position, angleLag + Angles.Between(rotation, Rotation) * Angles.ToRadians);
        (Position, Rotation) = (position, rotation);
    }

    void CatchUp()
    {
        (lag, angleLag) = (lag * LagKept, angleLag * LagKept);
        if (lag.LengthSquared() < Unseen * Unseen && MathF.Abs(angleLag) < Unseen) (lag, angleLag) = (default, 0);
    }

    /// <summary>Nothing is drawn between the old and the new place.</summary>
    internal void WasTeleported(Vector2 position, float radians) => (positionBefore, rotationBefore) = (position, radians);

    /// <summary>Anchors and limits depend on place, size and side of both bodies.</summary>
    internal void JointsChanged()
    {
        for (JointEdge? edge = Native.JointList; edge != null; edge = edge.Next) ((Joint)edge.Joint.Tag).Changed();
    }
}
