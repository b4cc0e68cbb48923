using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using Vornak.Engine.Scenes;
using NativeJoint = nkast.Aether.Physics2D.Dynamics.Joints.Joint;
using NativeVector = nkast.Aether.Physics2D.Common.Vector2;

namespace Vornak.Engine.Physics;

/// <summary>
/// Ties the rigid body of its object to another, or to the world without one. Rests while one side is not simulated.
/// Joined bodies do not collide. Changes are carried out before the next step.
/// </summary>
public abstract class Joint : Component
{
    NativeJoint? native;
    bool isOld, isAnchorSet, isRestSet;
    Vector2 connectedAnchor;
    float restAngle;

    public RigidBody? Body => Get<RigidBody>();

    public RigidBody? ConnectedBody
    {
        get;
        set
        {
            if (ReferenceEquals(field, value)) return;
            field = value;
            if (wasCreated) Measure();
            Changed();
        }
    }

    /// <summary>In the space of the own object.</summary>
    public Vector2 Anchor
    {
        get;
        set
        {
            if (!Numbers.Take(ref field, value, this)) return;
            if (wasCreated) Measure();
            Changed();
        }
    }

    /// <summary>
    /// In the space of the connected body's object, or in the world. Until it is set: the place where the own anchor stood
    /// when the two were joined.
    /// </summary>
    public Vector2 ConnectedAnchor
    {
        get => isAnchorSet || wasCreated ? connectedAnchor : PresentAnchor;
        set
        {
            if (!Numbers.AreFine(value, this)) return;
            (connectedAnchor, isAnchorSet) = (value, true);
            Changed();
        }
    }

    /// <summary>
    /// The own angle minus the connected body's, seen facing right, at which the joint is at 0. Until it is set: as the two
    /// stood when they were joined.
    /// </summary>
    public float RestAngle
    {
        get => isRestSet || wasCreated ? restAngle : PresentAngle;
        set
        {
            if (!Numbers.AreFine(value, this)) return;
            (restAngle, isRestSet) = (value, true);
            Changed();
        }
    }

    /// <summary>A stronger pull removes the joint and is told to all components of its object.</summary>
    public float BreakForce
    {
        get;
        set
        {
            if (float.IsNaN(value) || field == value) return;
            field = value;
            Changed();
        }
    } = float.PositiveInfinity;

    /// <summary>After the next step it is gone, and all hear of it, as if something had torn it.</summary>
    public void Break() => PhysicsWorld.HasBroken(this);

    Vector2 PresentAnchor
    {
        get
        {
            Vector2 world = Transform.PointToWorld(Anchor);
            return ConnectedBody is { } other ? other.Transform.PointToLocal(world) : world;
        }
    }

    float PresentAngle
    {
        get
        {
            float angle = Angles.Between(ConnectedBody?.Transform.Angle ?? 0, Transform.Angle);
            return AreMirrored ? -angle : angle;
        }
    }

    /// <summary>A figure that turns round mirrors both sides of its joints, and with them the angle between the two.</summary>
    bool AreMirrored => Transform.IsMirrored && ConnectedBody is { Transform.IsMirrored: true };

    // ---- Life ----

    protected internal override void Created()
    {
        Measure();
        Changed();
    }

    protected internal override void Enabled() => Changed();
    protected internal override void Disabled() => Changed();
    protected internal override void Removed() => LoseBody();

    /// <summary>What was not set is taken from how the bodies stand now.</summary>
    private protected virtual void Measure()
    {
        if (!isAnchorSet) connectedAnchor = PresentAnchor;
        if (!isRestSet) restAngle = PresentAngle;
    }

    internal void Changed()
    {
        if (isOld || !wasCreated) return;
        isOld = true;
        PhysicsWorld.Note(this);
    }

    internal void LoseBody()
    {
        if (native == null) return;
        PhysicsWorld.Native.Remove(native);
        native = null;
    }

    // ---- The solver's side ----

    internal void Refresh()
    {
        isOld = false;
        if (IsRemoved || Body is not { } own || ConnectedBody is { IsGone: true }) { LoseBody(); return; }
        Body first = ConnectedBody?.Mount.Current ?? PhysicsWorld.FixedPoint, second = own.Mount.Current;
        if (native != null && (native.BodyA != first || native.BodyB != second)) LoseBody();
        Vector2 atFirst = ConnectedBody is { } other ? connectedAnchor * other.Transform.WorldScale : connectedAnchor;
        Vector2 atSecond = Anchor * Transform.WorldScale;
        if (native == null)
        {
            native = Make(first, second, atFirst.ToNative(), atSecond.ToNative());
            native.Tag = this;
            native.Broke += static (broken, _) => PhysicsWorld.HasBroken((Joint)broken.Tag);
            PhysicsWorld.Native.Add(native);
        }
        native.Enabled = IsActive;
        native.Breakpoint = MathF.Min(BreakForce, float.MaxValue);
        Apply(native, atFirst.ToNative(), atSecond.ToNative());
    }

    private protected abstract NativeJoint Make(Body first, Body second, NativeVector atFirst, NativeVector atSecond);
    private protected abstract void Apply(NativeJoint joint, NativeVector atFirst, NativeVector atSecond);

    /// <summary>
    /// The difference of the bodies' angles, in radians, that counts as 0. Angles of bodies are not wrapped: after a somersault
    /// the same pose is a full turn further, and the joint must not unwind it.
    /// </summary>
    private protected float ReferenceAngle(Body first, Body second, float middleOfRange = 0)
    {
        float rest = AreMirrored ? -restAngle : restAngle;
        float angle = (second.Rotation - first.Rotation) * Angles.ToDegrees - rest;
        return (rest + 360 * MathF.Round((angle - middleOfRange) / 360)) * Angles.ToRadians;
    }
}
