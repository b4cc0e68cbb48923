using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using nkast.Aether.Physics2D.Dynamics.Contacts;
using nkast.Aether.Physics2D.Dynamics.Joints;
using Vornak.Engine.Scenes;
using NativeBodyType = nkast.Aether.Physics2D.Dynamics.BodyType;

namespace Vornak.Engine.Physics;

public enum BodyType
{
    /// <summary>Moved by forces and contacts.</summary>
    Dynamic,

    /// <summary>Moves with the velocity it is given. Pushes dynamic bodies and is pushed by nothing.</summary>
    Kinematic,
    Static,
}

/// <summary>Both directions are frozen together with the rotation, or not at all: then the body stands as if it were static.</summary>
[Flags]
public enum BodyConstraints { None = 0, FreezeX = 1, FreezeY = 2, FreezeRotation = 4, FreezeAll = 7 }

/// <summary>
/// A thing that the simulation moves, with the colliders on its object and on those below that have no body of their own.
/// Velocities are units and degrees per second.
/// </summary>
public sealed partial class RigidBody : Component
{
    static readonly List<Collider> collidersWithin = [];

    internal readonly Body Native;
    Mount? mount;

    public RigidBody() => Native = new() { BodyType = NativeBodyType.Dynamic, Tag = this };

    internal Mount Mount => mount ??= new(Transform, this);
    internal bool IsGone { get; private set; }

    /// <summary>Switchable at any time; place and mass stay.</summary>
    public BodyType Type
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            RefreshType();
        }
    }

    public BodyConstraints Constraints
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            RefreshType();
        }
    }

    internal void RefreshType()
    {
        // Outside its world the library holds no body still.
        if (Native.World == null) return;
        Native.BodyType = Constraints == BodyConstraints.FreezeAll || Type == BodyType.Static ? NativeBodyType.Static
            : Type == BodyType.Kinematic ? NativeBodyType.Kinematic
            : NativeBodyType.Dynamic;
        Native.IgnoreCCD = Native.BodyType != NativeBodyType.Dynamic;
        Native.FixedRotation = (Constraints & BodyConstraints.FreezeRotation) != 0;
        RefreshMass();
        Seams.GroundChanged();
    }

    // ---- In or out of the simulation ----

    /// <summary>
    /// Off: body and colliders leave simulation and queries, joints rest, forces do nothing and the object follows its
    /// parents. On again: goes on from where the object stands, with the velocity last set.
    /// </summary>
    public bool Simulated
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            RefreshSimulated();
        }
    } = true;

    internal bool IsSimulated { get; private set; }

    void RefreshSimulated()
    {
        bool now = Simulated && IsActive && wasCreated && !IsGone;
        if (now == IsSimulated) return;
        IsSimulated = now;
        Transform.Watch(now ? Mount : null, simulated: now);
        Mount.PoseAndShapesChanged();
        if (now) PhysicsWorld.Simulate(this);
        else PhysicsWorld.Leave(this);
    }

    protected internal override void Created()
    {
        // Colliders that were here first find their body now.
        collidersWithin.Clear();
        Owner.GetAllInChildren(collidersWithin, includeInactive: true);
        foreach (Collider collider in collidersWithin) collider.LookForBody();
    }

    protected internal override void Enabled() => RefreshSimulated();
    protected internal override void Disabled() => RefreshSimulated();

    protected internal override void Removed()
    {
        IsGone = true;
        RefreshSimulated();
        for (JointEdge? edge = Native.JointList; edge != null; edge = Native.JointList) ((Joint)edge.Joint.Tag).LoseBody();
        mount?.Close();
    }

    // ---- Pose ----

    /// <summary>Place of the object's own origin, at the last step. Writing it teleports this body alone.</summary>
    [PlayOnly]
    public Vector2 Position
    {
        get => IsSimulated ? Mount.Current.Position.ToNumerics() : Transform.Position;
        set
        {
            if (!Numbers.AreFine(value, this)) return;
            if (IsSimulated) Teleport(value, Rotation);
            else Transform.Position = value;
        }
    }

    /// <summary>Degrees, not wrapped.</summary>
    [PlayOnly]
    public float Rotation
    {
        get
        {
            float last = Mount.Current.Rotation * Angles.ToDegrees;
            return IsSimulated ? last : last + Angles.Between(last, Transform.Angle);
        }
        set
        {
            if (!Numbers.AreFine(value, this)) return;
            if (IsSimulated) Teleport(Position, value);
            else
            {
                Mount.Place(Native.Position, value * Angles.ToRadians);
                Transform.Angle = value;
            }
        }
    }

    void Teleport(Vector2 position, float angle)
    {
        Mount.Current.Awake = true;
        Mount.Place(position.ToNative(), angle * Angles.ToRadians);
        WasTeleported(position, angle * Angles.ToRadians);
        Transform.MoveBySimulation(position, angle);
        JointsChanged();
    }

    public Vector2 CentreOfMass => IsSimulated ? Mount.Current.WorldCenter.ToNumerics() : Transform.Position;

    // ---- Motion ----

    [PlayOnly]
    public Vector2 Velocity
    {
        get => Native.LinearVelocity.ToNumerics();
        set { if (Numbers.AreFine(value, this)) Native.LinearVelocity = value.ToNative(); }
    }

    [PlayOnly]
    public float AngularVelocity
    {
        get => Native.AngularVelocity * Angles.ToDegrees;
        set { if (Numbers.AreFine(value, this)) Native.AngularVelocity = value * Angles.ToRadians; }
    }

    public float LinearDamping
    {
        get => Native.LinearDamping;
        set { if (Numbers.AreFine(value, this)) Native.LinearDamping = value; }
    }

    public float AngularDamping
    {
        get => Native.AngularDamping;
        set { if (Numbers.AreFine(value, this)) Native.AngularDamping = value; }
    }

    public float GravityScale
    {
        get;
        set
        {
            if (!Numbers.Take(ref field, value, this)) return;
            Native.IgnoreGravity = value != 1;
            Native.Awake = true;
        }
    } = 1;

    /// <summary>Drawn between the last two steps instead of at the last one.</summary>
    public bool Interpolated { get; set; }

    /// <summary>For small fast things: does not jump through others within a step.</summary>
    public bool IsBullet
    {
        get => Native.IsBullet;
        set
        {
            Native.IsBullet = value;
            mount?.RefreshSkins();
        }
    }

    /// <summary>A resting body falls asleep, keeps its place exactly and costs nothing until something moves it.</summary>
    public bool IsAwake => IsSimulated && Mount.Current.Awake;
    public void WakeUp() => Native.Awake = true;
    public void Sleep() => Mount.Current.Awake = false;

    /// <summary>Adds the bodies that touch something solid of this one now.</summary>
    public void GetTouching(List<RigidBody> into)
    {
        for (ContactEdge? edge = Native.ContactList; edge != null; edge = edge.Next)
            if (edge.Contact.IsTouching && !ContactPairs.HasTrigger(edge.Contact) && edge.Other.Tag is RigidBody other && !into.Contains(other)) into.Add(other);
    }

    // ---- Mass ----

    /// <summary>What the whole body weighs, whatever its colliders.</summary>
    public float Mass
    {
        get;
        set
        {
            if (value <= 0 || !Numbers.Take(ref field, value, this)) return;
            RefreshMass();
        }
    } = 1;

    float inertiaAtSizeOne;

    /// <summary>
    /// Resistance to turning about the centre of mass. 0 lets it follow from mass and colliders; a value of its own follows
    /// only the size of the object.
    /// </summary>
    public float Inertia
    {
        get => inertiaAtSizeOne * Volume;
        set
        {
            if (value < 0 || !Numbers.AreFine(value, this)) return;
            inertiaAtSizeOne = value / MathF.Max(Volume, 1e-9f);
            RefreshMass();
        }
    }

    /// <summary>A body twice as wide is eight times as hard to turn.</summary>
    float Volume => MathF.Pow(MathF.Abs(Transform.WorldScale.X * Transform.WorldScale.Y), 1.5f);

    internal float InertiaNow { get; private set; }

    /// <summary>The solver works mass and inertia out of the shapes whenever it can: put the body's own back.</summary>
    internal void RefreshMass()
    {
        if (Native.BodyType != NativeBodyType.Dynamic) return;
        nkast.Aether.Physics2D.Common.Vector2 velocity = Native.LinearVelocity;
        Native.ResetMassData();
        float share = Mass / Native.Mass, offset = Native.LocalCenter.ToNumerics().LengthSquared();
        float ofShapes = (Native.Inertia - Native.Mass * offset) * share;
        Native.Mass = Mass;
        if (!Native.FixedRotation)
        {
            // Without colliders it turns like a disc of half a unit.
            InertiaNow = inertiaAtSizeOne > 0 ? Inertia : ofShapes > 0 ? ofShapes : Mass / 8;
            Native.Inertia = InertiaNow + Mass * offset;
        }
        Native.LinearVelocity = velocity;
    }

    // ---- Forces ----

    /// <summary>Acts during the next step, at the centre of mass. Several add up.</summary>
    public void AddForce(Vector2 force) => AddForceAt(force, CentreOfMass);

    public void AddForceAt(Vector2 force, Vector2 worldPoint)
    {
        if (CanBeForced && force != default && Numbers.AreFine(force, this) && Numbers.AreFine(worldPoint, this))
            Mount.Current.ApplyForce(force.ToNative(), worldPoint.ToNative());
    }

    public void AddTorque(float torque)
    {
        if (CanBeForced && torque != 0 && Numbers.AreFine(torque, this)) Native.ApplyTorque(torque);
    }

    /// <summary>While time stands still no step uses the forces up: they would pile up and hurl the body away.</summary>
    bool CanBeForced => IsSimulated && Time.Scale > 0;

    /// <summary>Changes the velocity at once.</summary>
    public void AddImpulse(Vector2 impulse)
    {
        if (!IsSimulated || !Numbers.AreFine(impulse, this)) return;
        Native.ApplyLinearImpulse(impulse.ToNative());
        PushedBy += impulse / Mass;
    }

    public void AddImpulseAt(Vector2 impulse, Vector2 worldPoint)
    {
        if (!IsSimulated || !Numbers.AreFine(impulse, this) || !Numbers.AreFine(worldPoint, this)) return;
        Mount.Current.ApplyLinearImpulse(impulse.ToNative(), worldPoint.ToNative());
        PushedBy += impulse / Mass;
    }

    /// <summary>What impulses have added to the velocity since the last step.</summary>
    public Vector2 PushedBy { get; private set; }

    public void AddAngularImpulse(float impulse)
    {
        if (IsSimulated && Numbers.AreFine(impulse, this)) Native.ApplyAngularImpulse(impulse);
    }
}
