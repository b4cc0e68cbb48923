namespace Vornak.Creatures;

/// <summary>
/// Throws a tongue to where the body looks. As long as it is out it pulls the body towards what it sticks to, and that
/// towards the body.
/// </summary>
public sealed class CrystalTongue : Component
{
    const float Length = 13, FlightTime = 0.4f;

    /// <summary>Seconds between two tongues, and between two attempts of an NPC.</summary>
    const float Pause = 0.75f, NpcPause = 1.2f;
    const float NpcChance = 0.6f;

    /// <summary>Tongues between two touches of the ground.</summary>
    const int InARow = 4;

    const float Pull = 650, ShareWhenDown = 0.65f, ShareOfNpc = 0.7f;

    static readonly List<RayHit> ahead = [];

    public BodyScript body = null!;
    public AIScript? ai;
    public LineRenderer line = null!;

    /// <summary>How far out the tongue is over its flight, when it sticks to something and when it doesn't.</summary>
    public Curve tongueCurve = new(), freeCurve = new();

    /// <summary>Share of its flight that the tongue has behind it. From 1 on none is out.</summary>
    public float tongueProgress = 1;

    /// <summary>What it sticks to.</summary>
    public Transform? pullTrans;

    /// <summary>Where, in that object's space; without one the free end in the world.</summary>
    public Vector2 pullPos;

    /// <summary>In the head's space.</summary>
    public Vector2 mouthOffset = new(0.186f, -0.19f);

    /// <summary>Seconds since the last tongue, or since an NPC thought better of it.</summary>
    public float cooldown;
    public int grabsLeft = InARow;

    protected override void Started()
    {
        body = Get<BodyScript>()!;
        ai = body.Brain;
        line.PointCount = 2;
    }

    protected override void Frame()
    {
        if (body.grounded && body.controlState == RagdollState.FullControl) grabsLeft = InARow;
        cooldown += Time.Delta;
        line.Active = tongueProgress < 1;
        if (line.Active) Stretch();
        if (body.isPlayer && !GameManager.main.paused && PlayerScript.player!.Pressed("MoveUp")) Tongue();
        if (ai == null || !ai.Active || !ai.isFighting || ai.timeSinceLastSeen >= 1 || cooldown <= NpcPause) return;
        if (Chance.Happens(NpcChance)) Tongue();
        else cooldown = 0;
    }

    Vector2 Tip => pullTrans != null ? pullTrans.PointToWorld(pullPos) : pullPos;

    void Stretch()
    {
        tongueProgress += Time.Delta / FlightTime;
        Vector2 mouth = body.headTransform.PointToWorld(mouthOffset);
        float reach = (pullTrans != null ? tongueCurve : freeCurve).At(Maths.Clamp01(tongueProgress));
        (line.Points[0], line.Points[1]) = (mouth, Maths.Lerp(mouth, Tip, reach));
    }

    public void Tongue()
    {
        TongueCall call = new() { Tongue = this };
        CreatureHooks.Tongue.Run(ref call, static (ref c) => c.Tongue.Throw());
    }

    void Throw()
    {
        if (grabsLeft <= 0 || !body.IsConsc() || cooldown <= Pause || body.isInWater) return;
        (tongueProgress, cooldown, pullTrans) = (0, 0, null);
        grabsLeft--;
        Vector2 head = body.headTransform.Position, direction = Maths.Normal(body.targetLookPos - head);
        pullPos = head + Length * direction;
        PlaySound();
        PhysicsWorld.RaycastAll(head, direction, Length, Layers.All, ahead);
        foreach (RayHit hit in ahead)
        {
            if (hit.Collider.IsTrigger || hit.Object == Owner || hit.Object.Get<LimbScript>()?.body == body) continue;
            pullTrans = hit.Object.Transform;
            pullPos = pullTrans.PointToLocal(hit.Point);
            break;
        }
    }

    internal void PlaySound() => Sound.Play(Resources.Load<AudioClip>("Sounds/tongue"), Transform.Position);

    protected override void Step()
    {
        TongueCall call = new() { Tongue = this };
        CreatureHooks.TongueStep.Run(ref call, static (ref c) => c.Tongue.PullTogether());
    }

    void PullTogether()
    {
        if (tongueProgress >= 1 || pullTrans == null) return;
        float strength = Pull * (body.controlState == RagdollState.FullControl ? 1 : ShareWhenDown) * (ai != null ? ShareOfNpc : 1);
        Vector2 force = strength * Maths.Normal(Tip - Transform.Position);
        body.rb.AddForce(force);
        pullTrans.Owner.Get<RigidBody>()?.AddForce(-force);
    }
}
