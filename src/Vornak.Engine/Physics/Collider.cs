using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;
using nkast.Aether.Physics2D.Dynamics.Contacts;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

/// <summary>
/// A solid shape or a trigger area. It belongs to the nearest rigid body at or above its object and is fixed in the world
/// without one. Sizes and places are in the object's own space and follow its signed scale.
/// </summary>
public abstract class Collider : Component, IPlaced
{
    const float SmallestArea = 1e-5f;

    static readonly List<Convex> parts = [];

    readonly List<Piece> pieces = [];
    Mount? mount;
    Matrix3x2 lastToBody;
    bool shapeIsOld = true;

    /// <summary>Tells who enters and leaves, and stops nobody.</summary>
    public bool IsTrigger
    {
        get;
        set
        {
            if (field == value) return;
            DropPieces();
            field = value;
            ShapeChanged();
        }
    }

    /// <summary>Two colliders rub with the root of the product of their frictions.</summary>
    public float Friction { get; set { if (Numbers.Take(ref field, value, this)) MaterialChanged(); } } = 0.4f;

    /// <summary>0 to 1; the bouncier one of two counts.</summary>
    public float Bounce { get; set { if (Numbers.Take(ref field, value, this)) MaterialChanged(); } }

    public Vector2 Offset { get; set { if (Numbers.Take(ref field, value, this)) ShapeChanged(); } }

    /// <summary>Share in the body's centre and inertia, by area. The mass itself is the body's own.</summary>
    public float Density
    {
        get;
        set
        {
            if (!Numbers.Take(ref field, value, this)) return;
            DropPieces();
            ShapeChanged();
        }
    } = 1;

    public RigidBody? Body => mount == null ? NearestBody() : mount.RigidBody;

    /// <summary>Holds what comes down onto it, and lets everything else pass: a platform to jump onto from below.</summary>
    public bool HoldsFromAboveOnly { get; set; }

    /// <summary>A fence or a pane throws no shadow.</summary>
    public bool LetsLightThrough { get; set; }

    /// <summary>Loose limbs that lie lower than this are no obstacle. 0: all are.</summary>
    public float StepHeight { get; set; }

    /// <summary>Of two such colliders one can lie on the other, but they don't run against each other.</summary>
    public bool StepsAside { get; set; }

    /// <summary>Two colliders pass through each other where one passes a bit that the other bears as a mark.</summary>
    public int Marks
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            FilterAgain();
        }
    }

    /// <summary>See <see cref="Marks"/>.</summary>
    public int Passes
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            FilterAgain();
        }
    }

    /// <summary>Touches something solid now.</summary>
    public bool IsTouching => SolidTouches > 0;
    internal int SolidTouches { get; set; }

    /// <summary>Adds what solid things touch it now, and where.</summary>
    public void GetContacts(List<Contact> into)
    {
        if (IsTouching) ContactPairs.Find(this, into);
    }

    internal List<Piece> Pieces => pieces;

    /// <summary>Those that pass through this one.</summary>
    internal List<Collider> Ignored { get; } = [];

    /// <summary>Solid with corners: on a fixed body such colliders make up the ground, see <see cref="Seams"/>.</summary>
    internal bool IsGround => !IsTrigger && pieces.Exists(static p => p.Shape.Count > 2);

    /// <summary>In the world, axes upright.</summary>
    public Bounds Bounds
    {
        get
        {
            List<Convex> world = PartsInWorld();
            if (world.Count == 0) return new(Transform.Position, Transform.Position);
            Bounds bounds = world[0].Bounds;
            for (int i = 1; i < world.Count; i++) bounds = bounds.Merge(world[i].Bounds);
            return bounds;
        }
    }

    /// <summary>Also for triggers, and for what is switched off.</summary>
    public bool Contains(Vector2 worldPoint)
    {
        foreach (Convex part in PartsInWorld())
            if (part.Contains(worldPoint)) return true;
        return false;
    }

    List<Convex> PartsInWorld()
    {
        parts.Clear();
        Build(Transform.Matrix, parts);
        return parts;
    }

    /// <summary>Adds the convex parts, placed by the matrix.</summary>
    private protected abstract void Build(in Matrix3x2 place, List<Convex> into);

    private protected void ShapeChanged()
    {
        shapeIsOld = true;
        mount?.ShapesChanged();
    }

    // ---- Life ----

    protected internal override void Created() => LookForBody();
    protected internal override void Enabled() => RefreshFilter();
    protected internal override void Disabled() => RefreshFilter();

    protected internal override void Removed()
    {
        LeaveBody();
        ContactPairs.Forget(this);
    }

    void IPlaced.LayerChanged() => RefreshFilter();
    void IPlaced.AncestorsChanged() => LookForBody();

    internal void LookForBody()
    {
        if (!wasCreated) return;
        RigidBody? body = NearestBody();
        if (mount != null && (body is null ? mount.RigidBody is null : mount == body.Mount)) return;
        LeaveBody();
        mount = body?.Mount ?? FixedMountHere() ?? new(Transform);
        mount.Add(this);
    }

    RigidBody? NearestBody()
    {
        for (Transform? t = Transform; t != null; t = t.Parent)
            if (t.Owner.Get<RigidBody>() is { IsGone: false } body) return body;
        return null;
    }

    Mount? FixedMountHere()
    {
        foreach (Component component in Owner.Components)
            if (component is Collider { mount: { RigidBody: null } shared }) return shared;
        return null;
    }

    void LeaveBody()
    {
        if (mount == null) return;
        DropPieces();
        Mount left = mount;
        mount = null;
        left.Remove(this);
    }

    // ---- The solver's side ----

    /// <summary>True if the shape on the body is another now.</summary>
    internal bool RefreshShape()
    {
        Matrix3x2 toBody = mount!.ToBody(Transform);
        if (!shapeIsOld && AreEqual(toBody, lastToBody)) return false;
        shapeIsOld = false;
        lastToBody = toBody;
        parts.Clear();
        Build(toBody, parts);
        parts.RemoveAll(static part => part.Count != 2 && !(part.Area >= SmallestArea));
        if (HaveSameCorners()) for (int i = 0; i < parts.Count; i++) pieces[i].Reshape(parts[i]);
        else
        {
            DropPieces();
            foreach (Convex part in parts)
            {
                Piece piece = new(this, mount, part);
                pieces.Add(piece);
                mount.Native.Add(piece.Fixture);
            }
            RefreshFilter();
        }
        return true;
    }

    static bool AreEqual(in Matrix3x2 a, in Matrix3x2 b)
    {
        const float tolerance = 1e-5f;
        return MathF.Abs(a.M11 - b.M11) < tolerance && MathF.Abs(a.M12 - b.M12) < tolerance && MathF.Abs(a.M21 - b.M21) < tolerance
            && MathF.Abs(a.M22 - b.M22) < tolerance && MathF.Abs(a.M31 - b.M31) < tolerance && MathF.Abs(a.M32 - b.M32) < tolerance;
    }

    bool HaveSameCorners()
    {
        if (pieces.Count != parts.Count) return false;
        for (int i = 0; i < parts.Count; i++)
            if (pieces[i].Shape.Count != parts[i].Count) return false;
        return true;
    }

    void DropPieces()
    {
        TellGround();
        foreach (Piece piece in pieces) piece.Mount.Native.Remove(piece.Fixture);
        pieces.Clear();
    }

    /// <summary>A switched-off collider stays with its body, but meets nothing and is found by no query.</summary>
    void RefreshFilter()
    {
        bool isOn = IsActive;
        foreach (Piece piece in pieces)
        {
            piece.Fixture.CollisionCategories = isOn ? (Category)(1 << Owner.Layer) : Category.None;
            piece.Fixture.CollidesWith = isOn ? (Category)Layers.MeetsOf(Owner.Layer) : Category.None;
        }
        TellGround();
        mount?.Changed();
    }

    void TellGround()
    {
        if (mount is { IsFixed: true } && IsGround) Seams.GroundChanged();
    }

    /// <summary>Contacts that exist, and such as could begin, are judged anew.</summary>
    internal void FilterAgain()
    {
        foreach (Piece piece in pieces)
        {
            Category meets = piece.Fixture.CollidesWith;
            piece.Fixture.CollidesWith = Category.None;
            piece.Fixture.CollidesWith = meets;
        }
    }

    void MaterialChanged()
    {
        foreach (Piece piece in pieces) (piece.Fixture.Friction, piece.Fixture.Restitution) = (Friction, Bounce);
        for (ContactEdge? edge = mount?.Native.ContactList; edge != null; edge = edge.Next)
        {
            edge.Contact.ResetFriction();
            edge.Contact.ResetRestitution();
        }
    }
}
