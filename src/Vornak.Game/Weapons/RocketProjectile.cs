namespace Vornak.Weapons;

/// <summary>Flies along its right axis, faster and faster, and explodes at the first solid thing but its shooter.</summary>
public sealed class RocketProjectile : Component
{
    const float Radius = 0.25f;

    /// <summary>Far outside any level.</summary>
    const float LongestFlight = 1000;

    /// <summary>Seconds that the trail needs to fade, and that the blast stays.</summary>
    const float TrailTime = 0.5f, BlastTime = 60;

    static readonly List<Collider> touched = [];

    /// <summary>Units per second, and what comes to it in a second.</summary>
    public float moveSpeed, moveSpeedSpeedUp;

    // Of the explosion.
    public float range, force, damage;
    public int fireAmount;
    public AudioClip? sound;
    public Template? objOnDestroy;

    /// <summary>Who shot it.</summary>
    public BodyScript? origBody;

    float flown;

    public void SetBody(BodyScript body)
    {
        RocketCall call = new() { Rocket = this, Shooter = body };
        ExplosionHooks.RocketOwner.Run(ref call, static (ref c) => c.Rocket.origBody = c.Shooter);
    }

    protected override void Frame()
    {
        RocketCall call = new() { Rocket = this };
        ExplosionHooks.RocketFrame.Run(ref call, static (ref c) => c.Rocket.Fly());
    }

    void Fly()
    {
        float way = moveSpeed * Time.Delta;
        // In steps no longer than itself, so that it never jumps over anything.
        int steps = Math.Max(1, (int)MathF.Ceiling(way / Radius));
        Vector2 step = Transform.Right * (way / steps);
        for (int i = 0; i < steps; i++)
        {
            Transform.Position += step;
            if (!TouchesSomething()) continue;
            Explode(Transform.Position - step);
            return;
        }
        moveSpeed += moveSpeedSpeedUp * Time.Delta;
        flown += way;
        if (flown > LongestFlight) Owner.Remove();
    }

    bool TouchesSomething()
    {
        PhysicsWorld.OverlapCircle(Transform.Position, Radius, Layers.All, touched);
        foreach (Collider collider in touched)
            if (!collider.IsTrigger && !IsOwn(collider) && ExplosionHooks.MayHit.Call(origBody, collider)) return true;
        return false;
    }

    bool IsOwn(Collider collider) =>
        origBody != null && (collider == origBody.coll || collider.Get<LimbScript>() is { } limb && limb.body == origBody);

    void Explode(Vector2 place)
    {
        Get<ParticleSystem>()?.Stop();
        Get<AudioSource>()?.Stop();
        Get<SpriteRenderer>()?.Active = false;
        ExplosionHandler.CreateExplosion(null, place, range, force, damage, fireAmount, sound);
        objOnDestroy?.Create(Transform.Position).Remove(BlastTime);
        Remove();
        Owner.Remove(TrailTime);
    }
}
