using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.World;

namespace Vornak.Online;

/// <summary>
/// On the body of a player who hides: shows him as a thing of the level, and nothing of himself. On his own device the thing goes where he
/// goes, and as soon as he lets go of the keys it is left to itself and carries him along. All others see it where he tells.
/// </summary>
[Order(1000)]
public sealed partial class PropHuntDisguise : Component
{
    /// <summary>What the own thing bears, so that the player in it passes through.</summary>
    const int OwnMark = 4;

    /// <summary>Units after which snow is looked for again.</summary>
    const float SnowStep = 1;

    static readonly List<Component> partsOfBody = [];

    /// <summary>Pictures of the own body, until it is shown again.</summary>
    readonly List<Renderer> hidden = [];
    readonly HashSet<PointLight> darkened = [];

    BodyScript body = null!;
    ushort peer;

    /// <summary>After which it was made.</summary>
    RigidBody? model;

    /// <summary>What is seen of the player.</summary>
    RigidBody? thing;
    Collider[] solid = [];

    /// <summary>Where snow was looked for last. It lies on what stands under the sky.</summary>
    Vector2 snowedAt = new(float.PositiveInfinity);

    /// <summary>The player has not moved in it yet, and may not know which of all the things he is.</summary>
    bool isNew;

    public bool IsOwn => peer == MultiplayerSession.LocalPeerId;

    /// <summary>Its place is the middle of its foot.</summary>
    public Transform? Thing => thing?.Transform;
    internal IReadOnlyList<Collider> Solid => solid;

    protected override void Created() => body = Get<BodyScript>()!;

    /// <summary>In each frame; the same thing again changes nothing.</summary>
    public void Wear(ushort peer, RigidBody model)
    {
        if (model == this.model && peer == this.peer) return;
        StandUp();
        thing?.Owner.RemoveNow();
        (this.peer, this.model) = (peer, model);
        thing = Make(model, peer);
        thing.Transform.Position = body.Transform.Position + new Vector2(0, FeetOffset(body));
        thing.Owner.Active = true;
        solid = thing.GetAllInChildren<Collider>();
        foreach (Collider part in solid)
        {
            part.Passes = WorldBodyReplication.ThingMark;
            part.Owner.Layer = IsOwn ? Layers.Default : Layers.Ground;
            if (IsOwn) part.Marks = OwnMark | WorldBodyReplication.PropMark;
        }
        (lastInputAt, snowedAt, isNew) = (Time.UnscaledNow, new(float.PositiveInfinity), IsOwn);
        AfterFrame();
    }

    /// <summary>Everybody sees where it is, and less and less of it until then.</summary>
    internal void Locate(double until) => Surround(PropHuntOutline.Located, until);

    /// <summary>To its own player, until he has moved.</summary>
    internal void Introduce()
    {
        if (isNew && body.isAlive) Surround(PropHuntOutline.Own, Time.UnscaledNow + PropHuntOutline.FadeTime);
    }

    void Surround(Color color, double until) => (thing!.Get<PropHuntOutline>() ?? thing.Owner.Add<PropHuntOutline>()).Surround(thing.Owner, color, until);

    protected override void AfterFrame()
    {
        if (thing == null) return;
        HideBody();
        if (!body.isAlive) StandUp();
        thing.Owner.Active = body.isAlive;
        if (!body.isAlive) return;
        if (IsOwn) MoveOwn();
        else MeetOwnPlayer();
        if (!(Vector2.Distance(thing.Position, snowedAt) < SnowStep)) CoverWithSnow(thing.Transform.Child(0).Owner);
    }

    /// <summary>As much as things have there that have never moved.</summary>
    void CoverWithSnow(SceneObject picture)
    {
        snowedAt = thing!.Position;
        if (model!.Get<SnowyObject>() is not { } snowy) return;
        picture.Get<SnowyObject>()?.RemoveNow();
        foreach (SpriteRenderer part in picture.GetAllInChildren<SpriteRenderer>())
            if (part.Sprite == snowy.snowSprite) part.Owner.RemoveNow();
        SnowyObject covered = picture.Add<SnowyObject>();
        covered.snowSprite = snowy.snowSprite;
        // Without one it asks for the weather by itself.
        if (Find.First<Snowifier>() == null) return;
        covered.DoSnow();
        covered.Remove();
    }

    /// <summary>From the body to its feet.</summary>
    public static float FeetOffset(BodyScript body) =>
        body.coll.IsActive ? body.coll.Bounds.Min.Y - body.Transform.Position.Y : -0.5f * body.GetFullColliderSize().Y;

    // ---- The thing ----

    /// <summary>All that can be seen, touched and heard of its model, in one piece.</summary>
    static RigidBody Make(RigidBody model, ushort peer)
    {
        SceneObject made = new("Prop Hunt disguise") { Active = false };
        made.Add<PropHuntHitbox>().Peer = peer;
        RigidBody whole = made.Add<RigidBody>();
        (whole.Type, whole.Interpolated) = (BodyType.Kinematic, ResourceManager.main.interpolation);
        (whole.Mass, whole.GravityScale, whole.LinearDamping, whole.AngularDamping) = (model.Mass, model.GravityScale, model.LinearDamping, model.AngularDamping);
        SceneObject copy = model.Owner.Copy(made.Transform);
        foreach (Component part in copy.GetAllInChildren<Component>(includeInactive: true))
            if (part is not (SpriteRenderer or Collider { IsTrigger: false } or SurfaceType)) part.RemoveNow();
        copy.Transform.SetLocalPose(default, 0);
        SpriteRenderer[] pictures = copy.GetAllInChildren<SpriteRenderer>(includeInactive: true);
        Bounds seen = pictures.Select(static picture => picture.Bounds).Aggregate(static (all, next) => all.Merge(next));
        copy.Transform.LocalPosition = new(-seen.Centre.X, -seen.Min.Y);
        return whole;
    }

    // ---- The body ----

    /// <summary>In each frame, as something new may have come about on it: a wound, a flash, a beam.</summary>
    void HideBody()
    {
        partsOfBody.Clear();
        body.Transform.Root.Owner.GetAllInChildren(partsOfBody, includeInactive: true);
        foreach (Component part in partsOfBody)
            switch (part)
            {
                case Renderer { IsHidden: false } seen:
                    seen.IsHidden = true;
                    hidden.Add(seen);
                    break;
                case PointLight { Active: true } light:
                    light.Active = false;
                    darkened.Add(light);
                    break;
                case Collider own when IsOwn: own.Passes = OwnMark; break;
                case Collider other: other.Active = false; break;
            }
    }

    protected override void Removed()
    {
        StandUp();
        if (thing != null) thing.Owner.Remove();
        // Another player is made anew as he tells next.
        if (!IsOwn) NetworkAvatarManager.ReplicaForBody(body)?.DestroyRemote();
        else if (!body.IsRemoved) ShowBody();
    }

    void ShowBody()
    {
        foreach (Renderer seen in hidden) seen.IsHidden = false;
        foreach (PointLight light in darkened) light.Active = true;
        foreach (Collider own in body.Transform.Root.Owner.GetAllInChildren<Collider>(includeInactive: true)) own.Passes = 0;
    }
}
