/*
 * The constructor makes a root body, then a limb for each row of parts, then a hinge for each
 * limb. Limbs, Hinges and parts share one index, and a row names its parent by that index.
 * Afterwards TurnAround mirrors the figure, and Stretch measures how well the joints hold.
 */
namespace Vornak;

/// <summary>A limp figure of fifteen limbs, built limb by limb, for scenes and measurements that need no thinking body.</summary>
sealed class Ragdoll
{
    /// <summary>Places in the standing figure, 0 = centre of the root. The hinge is the point shared with the parent.</summary>
    readonly record struct Part(string Picture, int Parent, Vector2 Centre, Vector2 Size, float Hinge, float Lower, float Upper, float Mass, int Order);

    /// <summary>
    /// The order of rows matters: Parent is an index into this table, and -1 stands for the root.
    /// Inserting or moving a row means adjusting these numbers. The forearm in row 3, for example,
    /// has parent 2, the arm above it.
    /// </summary>
    static readonly Part[] parts =
    [
        new("head", 1, new(0.02f, 0.71f), new(0.4f), 0.5f, -40, 40, 0.6f, 20),
        new("torso-up", 8, new(0, 0.34f), new(0.3f, 0.28f), 0.21f, -25, 25, 0.8f, 10),
        new("arm", 1, new(0, 0.325f), new(0.12f, 0.25f), 0.45f, -60, 170, 0.5f, 50),
        new("forearm", 2, new(0, 0.075f), new(0.11f, 0.25f), 0.2f, 0, 140, 0.4f, 52),
        new("arm", 1, new(0, 0.325f), new(0.12f, 0.25f), 0.45f, -60, 170, 0.5f, -62),
        new("forearm", 4, new(0, 0.075f), new(0.11f, 0.25f), 0.2f, 0, 140, 0.4f, -60),
        new("hand", 3, new(0, -0.1f), new(0.1f), -0.05f, -30, 30, 0.25f, 54),
        new("hand", 5, new(0, -0.1f), new(0.1f), -0.05f, -30, 30, 0.25f, -56),
        new("torso-low", -1, new(0, 0.12f), new(0.26f, 0.22f), 0, 0, 0, 1, -10),
        new("thigh", 8, new(0, -0.17f), new(0.16f, 0.43f), 0.045f, -45, 110, 0.5f, 0),
        new("shin", 9, new(0, -0.6f), new(0.13f, 0.43f), -0.385f, -130, 0, 0.35f, 2),
        new("foot", 10, new(0.05f, -0.86f), new(0.22f, 0.09f), -0.81f, -40, 40, 0.2f, 4),
        new("thigh", 8, new(0, -0.17f), new(0.16f, 0.43f), 0.045f, -45, 110, 0.5f, -30),
        new("shin", 12, new(0, -0.6f), new(0.13f, 0.43f), -0.385f, -130, 0, 0.35f, -28),
        new("foot", 13, new(0.05f, -0.86f), new(0.22f, 0.09f), -0.81f, -40, 40, 0.2f, -26),
    ];

    public RigidBody Root { get; }
    public RigidBody[] Limbs { get; } = new RigidBody[parts.Length];
    public HingeJoint[] Hinges { get; } = new HingeJoint[parts.Length];

    public Ragdoll(Vector2 position)
    {
        SceneObject root = new("ragdoll") { Transform = { Position = position } };
        Root = root.Add<RigidBody>();
        // The root stays upright, while the lower torso hinged to it is free to turn.
        Root.Constraints = BodyConstraints.FreezeRotation;
        for (int i = 0; i < parts.Length; i++) Limbs[i] = MakeLimb(root, parts[i]);
        // A second loop, because a parent can come later in the table: the head is row 0 and hangs
        // on row 1, which itself hangs on row 8.
        for (int i = 0; i < parts.Length; i++) Hinges[i] = Join(i);
    }

    static RigidBody MakeLimb(SceneObject root, Part part)
    {
        SceneObject limb = new(part.Picture, root.Transform) { Layer = Layers.Entity, Transform = { LocalPosition = part.Centre } };
        SpriteRenderer picture = limb.Add<SpriteRenderer>();
        (picture.Sprite, picture.Order) = (Resources.Load<Sprite>("base/" + part.Picture), part.Order);
        RigidBody body = limb.Add<RigidBody>();
        (body.Mass, body.Inertia, body.LinearDamping, body.AngularDamping) = (part.Mass, 0.05f, 0.05f, 4);
        // The head gets a circle; the arms share its parent but, like the other limbs, get a
        // polygon.
        if (part.Parent == 1 && part.Picture == "head") limb.Add<CircleCollider>().Radius = part.Size.X / 2;
        else limb.Add<PolygonCollider>().Points = WithoutCorners(part.Size / 2);
        return body;
    }

    /// <summary>Limbs roll off edges better than they slide.</summary>
    static Vector2[] WithoutCorners(Vector2 half)
    {
        // The cut is taken from the shorter half side, and a factor below 1 keeps the eight points
        // from crossing over. A thigh has halves 0.08 and 0.215, so the cut is 0.044 and its right
        // side runs from y = -0.171 to 0.171.
        float cut = 0.55f * MathF.Min(half.X, half.Y);
        (float x, float y) = (half.X, half.Y);
        return
        [
            new(x, cut - y), new(x, y - cut), new(x - cut, y), new(cut - x, y),
            new(-x, y - cut), new(-x, cut - y), new(cut - x, -y), new(x - cut, -y),
        ];
    }

    HingeJoint Join(int index)
    {
        Part part = parts[index];
        HingeJoint hinge = Limbs[index].Owner.Add<HingeJoint>();
        // Turns a height in the figure into a point relative to the limb's centre. For a shin,
        // -0.385 - (-0.6) gives (0, 0.215), its upper end; for a foot, whose centre is 0.05
        // forward, it gives (-0.05, 0.05).
        hinge.Anchor = new Vector2(0, part.Hinge) - part.Centre;
        // Only the lower torso has no parent limb. It hangs on the root and gets no limits.
        hinge.ConnectedBody = part.Parent < 0 ? Root : Limbs[part.Parent];
        (hinge.UseLimits, hinge.LowerAngle, hinge.UpperAngle) = (part.Parent >= 0, part.Lower, part.Upper);
        return hinge;
    }

    /// <summary>Faces the other way.</summary>
    public void TurnAround()
    {
        // Mirroring swaps the limits as well as their signs, so that lower stays below upper: a
        // forearm's 0 to 140 becomes -140 to 0. A second call restores the first state.
        foreach (HingeJoint hinge in Hinges) (hinge.LowerAngle, hinge.UpperAngle) = (-hinge.UpperAngle, -hinge.LowerAngle);
        Root.Transform.LocalScale *= new Vector2(-1, 1);
    }

    /// <summary>How far the two ends of the worst joint are apart.</summary>
    public float Stretch
    {
        // Both anchors are taken to world space and the largest gap wins; 0 means that each joint
        // holds exactly.
        get
        {
            float worst = 0;
            foreach (HingeJoint hinge in Hinges)
            {
                Vector2 own = hinge.Transform.PointToWorld(hinge.Anchor);
                worst = MathF.Max(worst, Vector2.Distance(own, hinge.ConnectedBody!.Transform.PointToWorld(hinge.ConnectedAnchor)));
            }
            return worst;
        }
    }
}
