namespace Vornak.World;

/// <summary>
/// Burns for a while and hurts everything near it every so often. Whoever is touched burns too, weakly and not for long.
/// Water puts it out.
/// </summary>
public sealed class FireScript : Component
{
    const float Reach = 1;

    /// <summary>One light is enough for all fires within this distance.</summary>
    const float LitDistance = 1.5f;

    /// <summary>Seconds in which the last flames vanish.</summary>
    const float FadeTime = 1;

    static readonly List<Collider> reached = [];
    static readonly List<BodyScript> burned = [];

    /// <summary>Seconds of burning left, at a use of 1.</summary>
    public float fuel;

    /// <summary>Whether it sets others alight.</summary>
    public bool canIgnite = true;

    /// <summary>Seconds to the next time that it hurts, and from one to the next.</summary>
    public float updateTime = 0.3f, origUpdateTime = 0.3f;
    public float damageMult = 1;

    /// <summary>Fuel used in a second.</summary>
    public float fuelConsMult = 1;
    public AudioSource? scrapeSource;

    /// <summary>Leaves a fire at a place of a thing, which carries it along.</summary>
    public static FireScript Light(SceneObject thing, Vector2 place)
    {
        SceneObject fire = Template.Named("Spawnables/FireParticle").Create(place);
        fire.Transform.Parent = thing.Transform;
        return fire.Get<FireScript>()!;
    }

    protected override void Created()
    {
        FireCall call = new() { Fire = this };
        FireHooks.Created.Run(ref call, static (ref c) => c.Fire.BeginToBurn());
    }

    void BeginToBurn()
    {
        fuel = Chance.Range(3, 37f);
        if (Get<ParticleSystem>() == null) return;
        if (IsLitByAnother()) Get<ParticleLight>()!.Remove();
        scrapeSource = Sound.AddLoop(Owner, Resources.Load<AudioClip>("Sounds/fireLoop"));
        scrapeSource.Volume = 0.5f;
        scrapeSource.Play();
        // Many fires that begin together must not crackle as one.
        scrapeSource.Time = Chance.Range(0, scrapeSource.Clip?.Length ?? 0);
    }

    bool IsLitByAnother()
    {
        foreach (FireScript other in Find.All<FireScript>())
            if (other != this && other.Get<ParticleLight>() != null && Vector2.Distance(other.Transform.Position, Transform.Position) < LitDistance) return true;
        return false;
    }

    protected override void Frame()
    {
        fuel -= Time.Delta * fuelConsMult;
        if (fuel < 0) GoOut();
        updateTime -= Time.Delta;
        if (updateTime >= 0) return;
        updateTime = origUpdateTime;
        Burn();
    }

    void GoOut()
    {
        Remove();
        Get<ParticleSystem>()?.Stop();
        scrapeSource?.Stop();
        Owner.Remove(FadeTime);
    }

    void Burn()
    {
        PhysicsWorld.OverlapCircle(Transform.Position, Reach, Layers.All, reached);
        ExplosionHooks.Filter.Call(reached);
        FireHooks.Filter.Call(this, reached);
        burned.Clear();
        foreach (Collider collider in reached)
        {
            SceneObject thing = collider.Owner;
            if (thing.Tag == "Water") fuel = -1;
            thing.Send("Damage", origUpdateTime * 4 * damageMult);
            if (thing.Get<BodyScript>() is { } body)
            {
                if (!body.isRobot && CanBurn(body)) Burn(body, body.GetClosestLimb(Transform.Position), isStanding: true);
            }
            else if (thing.Get<LimbScript>() is { Bearer: { isRobot: false } lying } limb && !burned.Contains(lying) && CanBurn(lying))
            {
                burned.Add(lying);
                Burn(lying, limb, isStanding: false);
            }
        }
    }

    static bool CanBurn(BodyScript body) => !body.fireImmune && body.fireImmunityTime < 0;

    void Burn(BodyScript body, LimbScript limb, bool isStanding)
    {
        float heat = damageMult * origUpdateTime;
        body.burnIntensity += 0.004f;
        body.Hurt(new(heat * (body.healthRegen + 3.5f), heat * (body.healthRegen + 5)));
        bool isWeak = body.stamina < body.maxHealth / 2;
        if (isStanding && isWeak && body.controlState == RagdollState.FullControl) body.KnockDown(1);
        if (canIgnite)
        {
            if (!isStanding && isWeak && body.isAlive) body.shockTime = 1;
            SetAlight(limb);
        }
        body.DoGrunt();
    }

    static void SetAlight(LimbScript limb)
    {
        FireScript fire = BurnsAlready(limb) ? AddHeat(limb) : Light(limb.Owner, limb.Transform.Position);
        fire.canIgnite = false;
        fire.damageMult = 0.1f;
        fire.fuelConsMult = Chance.Range(6, 20f);
    }

    /// <summary>A second fire on a limb hurts like the first, but adds neither flames nor noise.</summary>
    static FireScript AddHeat(LimbScript limb)
    {
        SceneObject heat = EngineCalls.NewObject.Call("Heat", typeof(FireScript));
        heat.Transform.SetParent(limb.Transform, keepWorld: false);
        return heat.Get<FireScript>()!;
    }

    static bool BurnsAlready(LimbScript limb)
    {
        for (int i = 0; i < limb.Transform.ChildCount; i++)
            if (limb.Transform.Child(i).Owner.Get<FireScript>() is { scrapeSource: not null }) return true;
        return false;
    }
}
