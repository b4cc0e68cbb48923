using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using nkast.Aether.Physics2D.Dynamics.Contacts;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using NativeBodyType = nkast.Aether.Physics2D.Dynamics.BodyType;
using NativeVector = nkast.Aether.Physics2D.Common.Vector2;

namespace Vornak.Engine.Physics;

/// <summary>
/// What colliders hang on: the solver's body behind a <see cref="RigidBody"/>, or a fixed one for an object without.
/// Changes made by code are only noted here, and carried out when the next step, query or force needs them.
/// </summary>
sealed class Mount : ITransformWatcher
{
    readonly List<Collider> colliders = [];
    bool isOld, poseIsOld = true, shapesAreOld = true;

    public readonly Transform Transform;
    public readonly RigidBody? RigidBody;
    public readonly Body Native;

    public Mount(Transform transform, RigidBody? rigidBody = null)
    {
        (Transform, RigidBody) = (transform, rigidBody);
        Native = rigidBody?.Native ?? new();
        // Switched off before it has a shape, or the solver would look for contacts at once.
        PhysicsWorld.Add(Native);
        rigidBody?.RefreshType();
        Native.Enabled = false;
        Native.IgnoreCCD = Native.BodyType != NativeBodyType.Dynamic;
        if (rigidBody == null) transform.Watch(this);
    }

    public bool IsOld => isOld;
    public bool IsFixed => Native.BodyType == NativeBodyType.Static;
    bool IsOn => RigidBody?.IsSimulated ?? colliders.Exists(static c => c.IsActive);

    /// <summary>The solver's body as it is after everything that code did so far.</summary>
    public Body Current
    {
        get
        {
            Refresh();
            return Native;
        }
    }

    public Pose Pose
    {
        get
        {
            nkast.Aether.Physics2D.Common.Transform pose = Native.GetTransform();
            return new(pose.p.ToNumerics(), pose.q.R, pose.q.i);
        }
    }

    public void Add(Collider collider)
    {
        colliders.Add(collider);
        if (collider.Transform != Transform) collider.Transform.Watch(this);
        ShapesChanged();
    }

    public void Remove(Collider collider)
    {
        colliders.Remove(collider);
        if (RigidBody is null && colliders.Count == 0) { Close(); return; }
        if (collider.Transform != Transform && !colliders.Exists(c => c.Transform == collider.Transform)) collider.Transform.Watch(null);
        RigidBody?.RefreshMass();
        ShapesChanged();
    }

    /// <summary>The solver forgets the body. Colliders left on it look for another.</summary>
    public void Close()
    {
        for (int i = colliders.Count - 1; i >= 0; i--) colliders[i].LookForBody();
        Transform.Watch(null);
        WakeNeighbours();
        PhysicsWorld.Remove(Native);
    }

    // ---- Noting ----

    public void MovedByCode(Transform moved)
    {
        if (moved == Transform) poseIsOld = true;
        ShapesChanged();
    }

    public void PoseAndShapesChanged() => MovedByCode(Transform);

    public void ShapesChanged()
    {
        shapesAreOld = true;
        Changed();
    }

    /// <summary>At least the switches.</summary>
    public void Changed()
    {
        if (isOld) return;
        isOld = true;
        PhysicsWorld.Note(this);
    }

    public void RefreshSkins()
    {
        foreach (Collider collider in colliders)
            foreach (Piece piece in collider.Pieces) piece.Reshape(piece.Shape);
    }

    // ---- Carrying out ----

    public void Refresh()
    {
        if (!isOld) return;
        isOld = false;
        bool wasOn = Native.Enabled, isOn = IsOn;
        bool hasMoved = isOn && TakeShapesAndPose();
        if (isOn == wasOn && !hasMoved) return;
        Native.Enabled = isOn;
        if (isOn) WakeNeighbours();
        if (IsFixed && colliders.Exists(static c => c.IsGround)) Seams.GroundChanged();
    }

    bool TakeShapesAndPose()
    {
        bool hasNewShape = false;
        if (shapesAreOld)
        {
            shapesAreOld = false;
            foreach (Collider collider in colliders) hasNewShape |= collider.RefreshShape();
            if (hasNewShape) RigidBody?.RefreshMass();
            RigidBody?.JointsChanged();
        }
        if (poseIsOld)
        {
            poseIsOld = false;
            if (TakePose()) return true;
        }
        if (hasNewShape) Place(Native.Position, Native.Rotation);
        return hasNewShape;
    }

    /// <summary>The body goes where the transform is. It turns the shorter way, so that its angle counts on.</summary>
    bool TakePose()
    {
        Vector2 goal = Transform.Position;
        float before = Native.Rotation * Angles.ToDegrees, turn = Angles.Between(before, Transform.Angle);
        if (!Maths.IsFinite(goal) || !float.IsFinite(turn))
        {
            Log.Warning($"{Transform.Owner.Name} was moved to a place that is no number, and stays where it was.");
            Transform.MoveBySimulation(Native.Position.ToNumerics(), before);
            return false;
        }
        if (goal == Native.Position.ToNumerics() && MathF.Abs(turn) < 1e-4f) return false;
        RigidBody?.WasTeleported(goal, (before + turn) * Angles.ToRadians);
        Place(goal.ToNative(), (before + turn) * Angles.ToRadians);
        return true;
    }

    public void Place(NativeVector position, float radians) => Native.SetTransformIgnoreContacts(ref position, radians);

    /// <summary>What lay on the body or against it must notice that it moved.</summary>
    void WakeNeighbours()
    {
        Native.Awake = true;
        for (ContactEdge? edge = Native.ContactList; edge != null; edge = edge.Next) edge.Other.Awake = true;
    }

    /// <summary>From the space of an object to that of the body, which has no scale of its own.</summary>
    public Matrix3x2 ToBody(Transform from)
    {
        if (from == Transform) return Matrix3x2.CreateScale(Transform.WorldScale);
        return from.Matrix * Matrix3x2.CreateTranslation(-Transform.Position) * Matrix3x2.CreateRotation(-Transform.Angle * Angles.ToRadians);
    }
}
