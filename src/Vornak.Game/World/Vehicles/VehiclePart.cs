namespace Vornak.World;

/// <summary>A part of a vehicle. It takes damage for itself and the whole, and may come off.</summary>
public sealed class VehiclePart : Component
{
    /// <summary>Impacts slower than this do no harm; from these on the driver is hurt, and thrown out.</summary>
    const float HardImpact = 6, HurtingImpact = 20, ThrowingImpact = 28;

    /// <summary>Speed from which on it runs bodies over.</summary>
    internal const float HittingSpeed = 6;

    /// <summary>Whoever is run over flies ahead, faster than the vehicle came, and up, in units per second.</summary>
    const float TossAhead = 1.2f, TossUp = 8;
    /// <summary>Seconds between two impacts that count.</summary>
    const float ImpactPause = 0.3f;

    public VehicleBase vehicle = null!;
    public RigidBody rb = null!;
    public float health = 300;
    public bool isWheel;

    /// <summary>Seconds until an impact counts again.</summary>
    public float dmgcooldown;
    public bool touchingGround;
    public Collider col = null!;

    /// <summary>Hurts those whom it hits.</summary>
    public bool doBodyDamage = true;

    protected override void Created()
    {
        rb = Get<RigidBody>()!;
        col = Get<Collider>()!;
        vehicle = GetInParents<VehicleBase>()!;
    }

    protected override void Frame() => dmgcooldown -= Time.Delta;

    protected override void Step() => touchingGround = col.IsTouching;

    protected override void ContactBegan(in Contact contact)
    {
        // A plank or a corpse that gets stuck below it would stop it dead.
        if (contact.Other.Owner.Layer == Layers.Cosmetic || contact.Other.Get<LimbScript>() is { body.isAlive: false })
            PhysicsWorld.IgnorePair(col, contact.Other);
        VehicleContactCall call = new() { Part = this, Contact = contact };
        VehicleHooks.ContactBegan.Run(ref call, static (ref c) => c.Part.TakeImpact(c.Contact));
    }

    void TakeImpact(in Contact contact)
    {
        SceneObject hit = contact.Other.Owner;
        // Whoever is hit at the tail first is not spared what follows.
        if (isWheel || dmgcooldown > 0 || hit.Layer == Layers.Cosmetic) return;
        float impact = MathF.Abs(Vector2.Dot(contact.Velocity, contact.Normal));
        if (impact <= HardImpact) return;
        dmgcooldown = ImpactPause;
        if (hit.Layer == Layers.Ground) Template.Named("Spawnables/SparkBig").Create(contact.Point).Remove(3);
        // The part itself suffers twice as much as the vehicle.
        health -= impact * vehicle.impactDamageMult;
        Damage(impact * vehicle.impactDamageMult);
        Sound.Play(vehicle.crashSound, Transform.Position, volume: 0.04f * impact);
        BodyScript? driver = vehicle.occupant;
        if (driver != null) Shake(driver, impact);
        for (int i = vehicle.passengers.Count - 1; i >= 0 && impact > ThrowingImpact; i--)
        {
            // The driver's back stops them.
            BodyScript passenger = vehicle.passengers[i];
            passenger.lastMoveDir = passenger.rb.Velocity = default;
            ThrowOut(passenger, default);
        }
        hit.Send("Damage", impact);
        if (doBodyDamage && health > 0 && rb.Velocity.Length() > HittingSpeed) RunOver(hit, driver, impact);
    }

    void Shake(BodyScript driver, float impact)
    {
        Blow blow = impact > HurtingImpact ? new(0.4f * impact, 0.5f * impact) : default;
        if (impact <= ThrowingImpact)
        {
            driver.Hurt(blow);
            return;
        }
        ThrowOut(driver, blow);
    }

    void ThrowOut(BodyScript rider, in Blow blow)
    {
        rider.lastMoveDir += 10 * vehicle.mainPart.Transform.Up;
        rider.Hurt(blow with { Shock = 0 });
        rider.ExitVehicle();
        vehicle.PassThrough(rider);
    }

    void RunOver(SceneObject hit, BodyScript? driver, float impact)
    {
        BodyScript? victim = hit.Get<BodyScript>() ?? hit.Get<LimbScript>()?.Bearer;
        if (victim == null || victim == driver) return;
        // A falling body starts with its speed from before the blow.
        if (victim.controlState == RagdollState.FullControl)
            victim.rb.AddImpulse(victim.rb.Mass * (TossAhead * impact * Maths.Normal(rb.Velocity) + new Vector2(0, TossUp)));
        victim.KnockDown(victim.shockTime + 3);
        // Not by Hurt, which would interrupt the rest that heals.
        victim.health -= 2.5f * impact;
        victim.stamina -= 3 * impact;
        victim.temporarySlowdown += 0.1f * impact;
        victim.ShowDamage(Transform.Position, 2.5f * impact);
    }

    /// <summary>Shots, explosions and impacts.</summary>
    public void Damage(float dmg)
    {
        VehicleDamageCall call = new() { Part = this, Damage = dmg };
        VehicleHooks.Damage.Run(ref call, static (ref c) => c.Part.Suffer(c.Damage));
    }

    void Suffer(float damage)
    {
        health -= damage;
        if (health > 0 || this == vehicle.mainPart) vehicle.health -= damage;
        if (health <= 0) Get<Joint>()?.Remove();
    }
}
