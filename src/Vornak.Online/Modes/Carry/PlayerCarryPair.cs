using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>
/// Somebody lies on the hip of another player. Nothing touches him there. His own device holds his body in that pose; the others show what
/// he tells of it, and each puts him onto the carrier as it sees that one, so that nothing lags.
/// </summary>
sealed class PlayerCarryPair(ushort carrier, ushort carried)
{
    /// <summary>Degrees of the hips of whoever lies there, of what is turned otherwise, and how much lower he lies than the other's hips: else one face would hide the other.</summary>
    const float Lying = 80, HeadAngle = 33, NearThighAngle = 90, FarThighAngle = 92, Below = 0.15f;

    /// <summary>Seconds for which he does not get up after the throw, at least.</summary>
    const float Shock = 0.5f;

    /// <summary>Seconds for which he and the carrier pass through each other afterwards.</summary>
    const float PassingTime = 1;

    /// <summary>Whoever is so far away is put there at once.</summary>
    const float Jump = 1;

    static readonly int[] held = [BodyScript.Pelvis, BodyScript.Chest, BodyScript.Head, BodyScript.NearThigh, BodyScript.FarThigh];

    readonly List<Collider> untouchable = [];
    readonly List<RigidBody> parts = [];

    /// <summary>He lies before the carrier, whose face is before him.</summary>
    Depth? depth, depthOfFace;

    /// <summary>Those which have been changed: a player may get another one.</summary>
    BodyScript? body, holder;

    public ushort Carrier => carrier;
    public ushort Carried => carried;

    /// <summary>Ends then, if nothing is heard.</summary>
    public double Until;

    /// <summary>On the host.</summary>
    public double NextNews;

    /// <summary>Where the hips of somebody are whom this body carries.</summary>
    public static Footing PlaceOn(BodyScript carrier) => new(carrier.mainTorso.Transform.Position - new Vector2(0, Below), Lying);

    public void Step()
    {
        BodyScript? holds = NetworkAvatarManager.BodyOf(carrier), lies = NetworkAvatarManager.BodyOf(carried);
        // Something may have helped him up.
        if (holds != holder || lies != body || lies is { IsMine: true, controlState: RagdollState.FullControl })
        {
            LetGo(default);
            if (holds != null && lies != null) PickUp(holds, lies);
        }
        if (body == null) return;
        body.coll.Active = false;
        if (body.IsMine) Hold(body, PlaceOn(holder!).Position);
    }

    void PickUp(BodyScript holds, BodyScript picked)
    {
        (holder, body) = (holds, picked);
        SceneObject whole = picked.Transform.Root.Owner;
        if (picked.IsMine)
        {
            picked.EnterHalfControl();
            if (!picked.isRight) picked.SwitchDir(force: true);
            foreach (int limb in held)
                if (!picked.limbs[limb].dismembered) picked.limbs[limb].rb.Type = BodyType.Kinematic;
        }
        whole.GetAllInChildren(parts, includeInactive: true);
        whole.GetAllInChildren(untouchable, includeInactive: true);
        untouchable.RemoveAll(static part => !part.Active);
        foreach (Collider part in untouchable) part.Active = false;
        (depth, depthOfFace) = (new(whole, 1), new(holds.headTransform.Owner, 2));
    }

    /// <summary>He flies so fast from here on.</summary>
    public void LetGo(Vector2 velocity)
    {
        depth?.PutBack();
        depthOfFace?.PutBack();
        if (body is { IsRemoved: false } thrown)
        {
            foreach (Collider part in untouchable)
                if (!part.IsRemoved) part.Active = true;
            thrown.coll.Active = thrown.controlState == RagdollState.FullControl;
            if (thrown.IsMine) Throw(thrown, velocity);
            if (holder is { IsRemoved: false }) PassThrough(thrown, holder);
        }
        (body, holder, depth, depthOfFace) = (null, null, null, null);
        parts.Clear();
        untouchable.Clear();
    }

    /// <summary>He flies out of the place where the carrier stands.</summary>
    static void PassThrough(BodyScript thrown, BodyScript carrier)
    {
        Collider[] others = carrier.GetAllInChildren<Collider>(includeInactive: true);
        foreach (Collider part in thrown.GetAllInChildren<Collider>(includeInactive: true)) PhysicsWorld.LetPass(part, others, PassingTime);
    }

    void Throw(BodyScript thrown, Vector2 velocity)
    {
        foreach (int limb in held) thrown.limbs[limb].rb.Type = BodyType.Dynamic;
        foreach (RigidBody part in parts)
            if (!part.IsRemoved) (part.Velocity, part.AngularVelocity) = (velocity, 0);
        thrown.lastMoveDir = velocity;
        thrown.shockTime = Math.Max(thrown.shockTime, Shock);
    }

    // ---- On his own device ----

    /// <summary>The trunk lies still; arms, shins and tail do what they like.</summary>
    void Hold(BodyScript own, Vector2 hips)
    {
        own.shockTime = Math.Max(own.shockTime, Shock);
        own.FeelGrip();
        Vector2 way = hips - own.mainTorso.Position;
        if (way.Length() > Jump)
            foreach (RigidBody part in parts)
                if (part is { IsRemoved: false, Simulated: true }) part.Position += way;
        own.mainTorso.MoveTo(hips, Lying);
        Vector2 chest = Hang(own.limbs[BodyScript.Chest], hips, Lying, Lying);
        Hang(own.limbs[BodyScript.Head], chest, Lying, HeadAngle);
        Hang(own.limbs[BodyScript.NearThigh], hips, Lying, NearThighAngle);
        Hang(own.limbs[BodyScript.FarThigh], hips, Lying, FarThighAngle);
    }

    /// <summary>Turns a limb about its joint with another one, which is there. Returns its place.</summary>
    static Vector2 Hang(LimbScript limb, Vector2 upper, float upperAngle, float angle)
    {
        if (limb.dismembered || limb.hingeJoint is not { IsRemoved: false } hinge) return upper;
        Vector2 size = limb.Transform.WorldScale;
        Vector2 place = upper + Angles.Turn(hinge.ConnectedAnchor * size, upperAngle) - Angles.Turn(hinge.Anchor * size, angle);
        limb.rb.MoveTo(place, angle);
        return place;
    }

    // ---- In the picture ----

    /// <summary>When the carrier has the pose in which he is drawn.</summary>
    public void Show()
    {
        if (body is not { IsRemoved: false } || holder is not { IsRemoved: false }) return;
        if (!body.IsMine)
        {
            NetworkAvatarManager.ReplicaOf(carried)?.ShowPose();
            return;
        }
        Vector2 way = PlaceOn(holder).Position - body.mainTorso.Transform.Position;
        foreach (RigidBody part in parts)
            if (!part.IsRemoved) part.ShowThere(part.Transform.Position + way, part.Transform.Angle);
    }
}
