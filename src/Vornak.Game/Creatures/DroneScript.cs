namespace Vornak.Creatures;

/// <summary>
/// A flying machine that swings about whoever is of another team and rams them. Broken, it falls and stays a plain thing.
/// </summary>
public sealed class DroneScript : Component, IFromLevel
{
    const float SecondsBetweenLooks = 1;

    /// <summary>How far it swings to each side of its target, and above and below its head, at this pace.</summary>
    const float SwingAside = 7, SwingUp = 1, SwingPace = 4;

    /// <summary>It keeps so far above its target.</summary>
    const float Height = 0.9f;

    /// <summary>Forces upwards for each unit of <see cref="forceMult"/>: the rotors' own, and what is added far below the target.</summary>
    const float Lift = 1.7f, ExtraLift = 1;

    /// <summary>It falls no faster.</summary>
    const float FastestFall = 5;

    /// <summary>Degrees that it leans for each unit of speed.</summary>
    const float Lean = 2.5f;

    /// <summary>Speed at which it knocks bodies down, and at which it hurts itself on everything else.</summary>
    const float RammingSpeed = 6, HurtingSpeed = 5;
    const float SelfDamage = 0.8f;

    /// <summary>Seconds that the wreck sparks.</summary>
    const float ShockTime = 20;

    static readonly int bodies = Layers.Mask(Layers.Default, Layers.Entity);
    static readonly List<Collider> seen = [];

    public RigidBody rb = null!;
    public float health, maxHealth;
    public Sprite? deadSprite;
    public SceneObject[] deactiveOnDeath = [];

    /// <summary>Acceleration of its rotors. Below 14.7 they don't lift it.</summary>
    public float forceMult;

    /// <summary>The engine.</summary>
    public AudioSource source = null!;
    public BodyScript? target;

    /// <summary>Seconds until it looks about again.</summary>
    public float checkTime;
    public float sightRange;
    public string team = "badguys";

    /// <summary>Phase of its swings.</summary>
    public float sine;
    public AudioClip? impactSound, hitSound, breakSound;

    public void TakeFrom(LevelPart part) => team = part.team;

    protected override void Created()
    {
        rb = Get<RigidBody>()!;
        source = Get<AudioSource>()!;
    }

    protected override void Started() => source.Group = ResourceManager.main.mixer;

    protected override void Step()
    {
        sine += SwingPace * Time.StepLength;
        checkTime -= Time.StepLength;
        if (checkTime <= 0) LookAbout();
        float angle = Angles.Wrap180(Transform.Angle);
        rb.AddTorque(-Lean * rb.Velocity.X < angle ? -forceMult : forceMult);
        rb.AngularVelocity *= 0.98f;
        rb.AddForce(rb.Mass * (target != null ? Chase(target.Transform.Position) : -PhysicsWorld.Gravity));
        source.Pitch = Maths.Lerp(source.Pitch, 0.1f * rb.Velocity.Length() + 0.6f, 3 * Time.StepLength);
        rb.Velocity *= 0.99f;
    }

    void LookAbout()
    {
        checkTime = SecondsBetweenLooks;
        target = null;
        float nearest = float.MaxValue;
        PhysicsWorld.OverlapCircle(Transform.Position, sightRange, bodies, seen);
        foreach (Collider collider in seen)
        {
            BodyScript? found = collider.Get<BodyScript>() ?? (collider.Get<LimbScript>() is { body.isAlive: true } limb ? limb.body : null);
            if (found == null || found.team == team) continue;
            float distance = Vector2.DistanceSquared(Transform.Position, found.Transform.Position);
            if (distance < nearest) (target, nearest) = (found, distance);
        }
    }

    /// <summary>The acceleration that it wants.</summary>
    Vector2 Chase(Vector2 goal)
    {
        Vector2 place = Transform.Position;
        float swing = MathF.Sin(sine), up = 0;
        if (place.Y < goal.Y + Height + SwingUp * swing) up += Lift;
        if (place.Y < goal.Y + SwingUp * swing) up += ExtraLift;
        if (rb.Velocity.Y < -FastestFall) up += ExtraLift;
        return forceMult * new Vector2(place.X > goal.X + SwingAside * swing ? -1 : 1, up);
    }

    protected override void ContactBegan(in Contact contact)
    {
        DroneCall call = new() { Drone = this, Contact = contact };
        CreatureHooks.DroneContact.Run(ref call, static (ref c) => c.Drone.Hit(c.Contact));
    }

    void Hit(in Contact contact)
    {
        float impact = MathF.Abs(Vector2.Dot(contact.Velocity, contact.Normal));
        if (contact.Other.Get<BodyScript>() is { controlState: RagdollState.FullControl } victim)
        {
            if (impact > RammingSpeed) Ram(victim, contact.Velocity);
        }
        else if (impact > HurtingSpeed && contact.Other.Get<LimbScript>() == null)
        {
            health -= SelfDamage * impact;
            Sound.Play(impactSound, Transform.Position);
        }
    }

    /// <summary>The body falls with half of the speed that the drone came at.</summary>
    void Ram(BodyScript victim, Vector2 closingSpeed)
    {
        victim.lastMoveDir -= closingSpeed / 2;
        victim.KnockDown(1);
        Sound.Play(hitSound, Transform.Position);
    }

    /// <summary>Received as a message from whatever does damage.</summary>
    public void Damage(float dmg)
    {
        DroneCall call = new() { Drone = this, Damage = dmg };
        CreatureHooks.DroneDamage.Run(ref call, static (ref c) => c.Drone.TakeDamage(c.Damage));
    }

    void TakeDamage(float damage)
    {
        health -= damage;
        // The other pellets of a shot still come.
        if (health < 0 && Active) Break();
    }

    internal void Break()
    {
        Sound.Play(breakSound, Transform.Position);
        Template.Named("Spawnables/Shock").Create(Transform).Remove(ShockTime);
        BecomeWreck();
    }

    internal void BecomeWreck()
    {
        Get<SpriteRenderer>()!.Sprite = deadSprite;
        foreach (SceneObject part in deactiveOnDeath) part.Active = false;
        source.Stop();
        Active = false;
        Remove();
    }
}
