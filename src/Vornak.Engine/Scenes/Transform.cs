using System.Numerics;
using Vornak.Engine.Graphics;

namespace Vornak.Engine.Scenes;

/// <summary>
/// Place, turn and size of an object, relative to its parent and in the world. Angles are degrees, counter-clockwise.
/// Below a parent mirrored in one direction the world angle is the parent's minus the local one; <see cref="Right"/> and
/// <see cref="Up"/> are the axes of that angle and are never flipped by a mirrored scale.
/// Written values are kept as written. While a physics body is simulated, its world pose is the master: moves of a parent
/// by the simulation leave it alone, and its local values follow from the world.
/// </summary>
public sealed partial class Transform : LiveObject
{
    internal readonly List<Transform> children = [];
    Transform? parent;

    Vector2 localPosition, localScale = Vector2.One;
    float localZ, localAngle;

    // The world pose, valid unless worldIsOld. Below a transform with an old world pose everything is old too, except
    // simulated bodies, whose local values are old instead.
    Matrix3x2 matrix = Matrix3x2.Identity;
    Vector2 worldScale = Vector2.One;
    float worldAngle, worldZ;
    bool worldIsOld, localIsOld;

    /// <summary>A renderer of the object is entered as standing still.</summary>
    internal bool rests;

    ITransformWatcher? watcher;
    bool isSimulated;
    int watchersWithin;

    internal Transform(SceneObject owner, Transform? parent)
    {
        Owner = owner;
        this.parent = parent;
        worldIsOld = parent is not null;
        SiblingList.Add(this);
    }

    public SceneObject Owner { get; }

    // ---- Local values ----

    public Vector2 LocalPosition
    {
        get { RefreshLocal(); return localPosition; }
        set { BeforeWrite(); localPosition = value; AfterWrite(); }
    }

    public float LocalAngle
    {
        get { RefreshLocal(); return localAngle; }
        set { BeforeWrite(); localAngle = value; AfterWrite(); }
    }

    public Vector2 LocalScale
    {
        get => localScale;
        set
        {
            if (value == localScale) return;
            BeforeWrite();
            localScale = value;
            AfterWrite();
        }
    }

    public float LocalZ
    {
        get => localZ;
        set
        {
            if (value == localZ) return;
            BeforeWrite();
            localZ = value;
            AfterWrite();
        }
    }

    public void SetLocalPose(Vector2 position, float angle)
    {
        BeforeWrite();
        localPosition = position;
        localAngle = angle;
        AfterWrite();
    }

    /// <summary>For a copy that does not live yet.</summary>
    internal void TakeLocalValues(Transform original)
    {
        original.RefreshLocal();
        (localPosition, localAngle, localScale, localZ) = (original.localPosition, original.localAngle, original.localScale, original.localZ);
        worldIsOld = true;
    }

    // ---- World values ----

    public Vector2 Position
    {
        get { RefreshWorld(); return matrix.Translation; }
        set
        {
            BeforeWrite();
            localPosition = parent is null ? value : parent.PointToLocal(value);
            AfterWrite();
            ReadBackAs(value);
        }
    }

    /// <summary>0 to 360.</summary>
    public float Angle
    {
        get { RefreshWorld(); return worldAngle; }
        set
        {
            BeforeWrite();
            localAngle = AngleToLocal(value);
            AfterWrite();
        }
    }

    /// <summary>Depth: play happens at 0, the camera looks from -4.</summary>
    public float Z
    {
        get { RefreshWorld(); return worldZ; }
        set => LocalZ = value - (parent?.Z ?? 0);
    }

    /// <summary>Product of all scales, with sign.</summary>
    public Vector2 WorldScale { get { RefreshWorld(); return worldScale; } }

    public bool IsMirrored { get { RefreshWorld(); return worldScale.X * worldScale.Y < 0; } }

    /// <summary>From local to world places, mirrored scales included.</summary>
    public ref readonly Matrix3x2 Matrix { get { RefreshWorld(); return ref matrix; } }

    public Vector2 Right
    {
        get => Angles.Direction(Angle);
        set => Angle = Angles.Of(value);
    }

    public Vector2 Up
    {
        get => Angles.Direction(Angle + 90);
        set => Angle = Angles.Of(value) - 90;
    }

    /// <summary>Place and turn in the world in one write.</summary>
    public void SetPose(Vector2 position, float angle)
    {
        BeforeWrite();
        localPosition = parent is null ? position : parent.PointToLocal(position);
        localAngle = AngleToLocal(angle);
        AfterWrite();
        ReadBackAs(position);
    }

    public Vector2 PointToWorld(Vector2 point) => Vector2.Transform(point, Matrix);
    public Vector2 DirectionToWorld(Vector2 direction) => Vector2.TransformNormal(direction, Matrix);
    public Vector2 PointToLocal(Vector2 point) => DirectionToLocal(point - Position);

    public Vector2 DirectionToLocal(Vector2 v)
    {
        ref readonly Matrix3x2 m = ref Matrix;
        float area = m.M11 * m.M22 - m.M12 * m.M21;
        if (area == 0) return Vector2.Zero;
        return new((v.X * m.M22 - v.Y * m.M21) / area, (v.Y * m.M11 - v.X * m.M12) / area);
    }

    // ---- Physics side ----

    /// <summary>
    /// Someone hears of moves by code from now on, or nobody. The pose of a simulated body is its own: it stays when the
    /// simulation moves the parent.
    /// </summary>
    internal void Watch(ITransformWatcher? newWatcher, bool simulated = false)
    {
        if (newWatcher == watcher && simulated == isSimulated) return;
        RefreshWorld();
        RefreshLocal();
        int change = (newWatcher == null ? 0 : 1) - (watcher == null ? 0 : 1);
        (watcher, isSimulated) = (newWatcher, simulated);
        if (change != 0) CountWatchers(change);
    }

    /// <summary>The simulation moved the body: children without a simulated body follow, the others keep their own pose.</summary>
    internal void MoveBySimulation(Vector2 position, float angle)
    {
        RefreshWorld();
        if (rests) EndRest();
        worldAngle = Angles.Wrap360(angle);
        // Bodies have no skewed parents, so the world pose and the signed scale give the matrix.
        matrix = ToMatrix(position, worldAngle, worldScale);
        localIsOld = true;
        foreach (Transform child in children) child.ParentWasSimulated();
    }

    void ParentWasSimulated()
    {
        if (isSimulated) { localIsOld = true; return; }
        if (worldIsOld) return;
        worldIsOld = true;
        if (rests) EndRest();
        foreach (Transform child in children) child.ParentWasSimulated();
    }

    void CountWatchers(int change)
    {
        for (Transform? t = this; t is not null; t = t.parent) t.watchersWithin += change;
    }

    // ---- Keeping local and world values in step ----

    /// <summary>Local values of simulated bodies below must stand against the pose before the write.</summary>
    void BeforeWrite()
    {
        RefreshLocal();
        if (watchersWithin == 0) return;
        foreach (Transform child in children) child.BeforeWrite();
    }

    void AfterWrite()
    {
        MarkOld();
        if (watchersWithin > 0) TellWatchers();
    }

    void MarkOld()
    {
        if (worldIsOld && watchersWithin == 0) return;
        worldIsOld = true;
        if (rests) EndRest();
        foreach (Transform child in children) child.MarkOld();
    }

    void EndRest()
    {
        rests = false;
        for (int i = 0; i < Owner.Components.Count; i++) (Owner.Components[i] as Renderer)?.Changed();
    }

    void TellWatchers()
    {
        if (watchersWithin == 0) return;
        if (watcher != null) { RefreshWorld(); watcher.MovedByCode(this); }
        foreach (Transform child in children) child.TellWatchers();
    }

    void ReadBackAs(Vector2 position)
    {
        RefreshWorld();
        matrix.Translation = position;
    }

    float AngleToLocal(float angle) =>
        parent is null ? angle : parent.IsMirrored ? parent.Angle - angle : angle - parent.Angle;

    void RefreshLocal()
    {
        if (!localIsOld) return;
        localIsOld = false;
        localPosition = parent is null ? matrix.Translation : parent.PointToLocal(matrix.Translation);
        localAngle = AngleToLocal(worldAngle);
    }

    void RefreshWorld()
    {
        if (!worldIsOld) return;
        worldIsOld = false;
        if (parent is null)
        {
            worldScale = localScale;
            worldZ = localZ;
            worldAngle = Angles.Wrap360(localAngle);
            matrix = ToMatrix(localPosition, localAngle, localScale);
            return;
        }
        parent.RefreshWorld();
        worldScale = parent.worldScale * localScale;
        worldZ = parent.worldZ + localZ;
        bool mirrored = parent.worldScale.X * parent.worldScale.Y < 0;
        worldAngle = Angles.Wrap360(mirrored ? parent.worldAngle - localAngle : parent.worldAngle + localAngle);
        matrix = ToMatrix(localPosition, localAngle, localScale) * parent.matrix;
    }

    static Matrix3x2 ToMatrix(Vector2 position, float angle, Vector2 scale)
    {
        if (angle == 0) return new(scale.X, 0, 0, scale.Y, position.X, position.Y);
        (float sin, float cos) = MathF.SinCos(angle * Angles.ToRadians);
        return new(scale.X * cos, scale.X * sin, -scale.Y * sin, scale.Y * cos, position.X, position.Y);
    }
}

interface ITransformWatcher
{
    /// <summary>Code moved the transform or something above it.</summary>
    void MovedByCode(Transform moved);
}
