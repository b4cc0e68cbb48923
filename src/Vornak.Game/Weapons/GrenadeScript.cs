namespace Vornak.Weapons;

/// <summary>Is thrown along its right axis and explodes when it hits something.</summary>
public sealed class GrenadeScript : Component
{
    /// <summary>Seconds after the throw in which only solid ground sets it off.</summary>
    const float SafeTime = 0.1f;

    /// <summary>Seconds of flight from the place of the explosion to the grenade: a wall that it hits must not shelter anybody in front.</summary>
    const float BackTime = 0.02f;

    const float BlastTime = 60;

    /// <summary>Where it would explode now.</summary>
    public Vector2 lastPos;
    public float startSpeed;
    public bool exploded;

    // Of the explosion.
    public float range, force, damage;
    public int fireAmount;
    public AudioClip? explosionSound;
    public Template? objOnDestroy;

    /// <summary>Who threw it.</summary>
    public BodyScript? origBody;

    /// <summary>Seconds since the throw.</summary>
    public float timePassed;

    RigidBody rb = null!;

    protected override void Created()
    {
        rb = Get<RigidBody>()!;
        lastPos = Transform.Position;
    }

    protected override void Started()
    {
        rb.Velocity = Transform.Right * startSpeed;
        rb.AngularVelocity = Chance.Range(-20f, 20);
    }

    public void SetBody(BodyScript body)
    {
        GrenadeCall call = new() { Grenade = this, Thrower = body };
        ExplosionHooks.GrenadeOwner.Run(ref call, static (ref c) => c.Grenade.PassThrough(c.Thrower!));
    }

    void PassThrough(BodyScript thrower)
    {
        origBody = thrower;
        PhysicsWorld.IgnorePair(Get<Collider>()!, thrower.coll);
    }

    protected override void Step()
    {
        timePassed += Time.StepLength;
        lastPos = rb.Position - rb.Velocity * BackTime;
    }

    protected override void ContactBegan(in Contact contact)
    {
        GrenadeCall call = new() { Grenade = this, Contact = contact };
        ExplosionHooks.GrenadeContact.Run(ref call, static (ref c) => c.Grenade.Hit(c.Contact.Other));
    }

    void Hit(Collider other)
    {
        if (exploded || timePassed < SafeTime && other.Owner.Layer != Layers.Ground) return;
        exploded = true;
        Owner.Remove();
        ExplosionHandler.CreateExplosion(Owner, lastPos, range, force, damage, fireAmount, explosionSound);
        objOnDestroy?.Create(Transform.Position).Remove(BlastTime);
    }
}
