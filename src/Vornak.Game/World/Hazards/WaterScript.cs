namespace Vornak.World;

/// <summary>Water to swim in. It splashes, and as acid it eats whoever is in it.</summary>
public sealed class WaterScript : Component, IFromLevel
{
    /// <summary>What enters or leaves deeper than this below the surface was in the water before.</summary>
    const float SurfaceDepth = 1;

    /// <summary>Shots from deeper than this leave the surface alone.</summary>
    const float ShotDepth = 0.5f;

    const float SplashPause = 0.4f, SplashTime = 1.2f;

    public Template? SplashObject;

    /// <summary>Seconds until the next splash can be heard.</summary>
    public float splashCooldown;

    /// <summary>Health that a body wholly under water loses each second.</summary>
    public float damagePerSecond;
    public Water effector = null!;

    /// <summary>Run along the surface, as wide as the water.</summary>
    public SpriteRenderer? waves;

    /// <summary>Rise to the surface, everywhere.</summary>
    public ParticleSystem? bubbles;

    protected override void Created() => effector = Get<Water>()!;

    public void TakeFrom(LevelPart part) => damagePerSecond = part.id;

    protected override void Started()
    {
        Vector2 size = Get<SpriteRenderer>()!.Size;
        effector.SurfaceLevel = size.Y / 2;
        if (waves != null)
        {
            waves.Transform.LocalPosition = new(0, size.Y / 2);
            waves.Size = new(size.X, waves.Size.Y);
        }
        if (bubbles != null)
        {
            bubbles.Transform.LocalPosition = new(0, size.Y / 2);
            bubbles.Area = new(size.X, bubbles.Area.Y);
            bubbles.Rate *= size.X;
        }
    }

    protected override void Frame() => splashCooldown -= Time.Delta;

    protected override void TriggerEntered(Collider other)
    {
        if (!IsAtSurface(other)) return;
        float speed = Splash(other);
        if (SplashObject == null) return;
        ThrowDrops(other.Transform.Position.X, new Vector2(0.3f, 0.8f) * speed, lifetime: new(0.1f * speed), count: new(10 * speed));
    }

    /// <summary>Out of the surface, into which they fall back.</summary>
    void ThrowDrops(float x, Vector2 speed, Vector2 lifetime, Vector2 count)
    {
        ParticleSystem drops = SplashObject!.Show(new(x, Surface), 0, SplashTime).Get<ParticleSystem>()!;
        (drops.Speed, drops.Lifetime, drops.Burst, drops.Lowest) = (speed, lifetime, count, Surface);
    }

    protected override void TriggerLeft(Collider other)
    {
        if (IsAtSurface(other)) Splash(other);
    }

    /// <summary>Drops fly where a shot goes in.</summary>
    public void TakeShot(Vector2 place)
    {
        if (place.Y <= Surface - ShotDepth || SplashObject?.Get<ParticleSystem>() is not { } usual) return;
        ThrowDrops(place.X, usual.Speed, usual.Lifetime, usual.Burst);
    }

    float Surface => Transform.Position.Y + effector.SurfaceLevel;

    bool IsAtSurface(Collider other) => other.Transform.Position.Y > Surface - SurfaceDepth;

    /// <summary>Returns the speed of what made it.</summary>
    float Splash(Collider other)
    {
        float speed = other.Body?.Velocity.Length() ?? 0;
        if (splashCooldown > 0) return speed;
        splashCooldown = SplashPause;
        ResourceManager shared = ResourceManager.main;
        Sound.Play(shared.SplashSound(shared.SpeedToWaterEnterType(speed)), other.Transform.Position, volume: 0.1f * speed + 0.3f);
        return speed;
    }

    protected override void TriggerStays(Collider other)
    {
        WaterCall call = new() { Water = this, Other = other };
        HazardHooks.WaterStays.Run(ref call, static (ref c) => c.Water.Eat(c.Other));
    }

    void Eat(Collider other)
    {
        if (damagePerSecond <= 0 || other.Get<LimbScript>()?.Bearer is not { } body) return;
        body.DoGrunt();
        body.Hurt(new(damagePerSecond * Time.Delta / body.limbs.Count));
    }
}
