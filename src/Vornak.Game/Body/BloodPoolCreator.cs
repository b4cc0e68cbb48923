namespace Vornak.Body;

/// <summary>Lets a pool of blood spread on the ground below a corpse, and another one if it is dragged away.</summary>
public sealed class BloodPoolCreator : Component
{
    const float BleedingTime = 30, HighestFall = 5;

    /// <summary>A pool farther aside than this gets no more blood.</summary>
    const float Reach = 0.8f;

    /// <summary>Seconds away from the pool before a new one begins.</summary>
    const float Delay = 1;

    /// <summary>Share of the missing width that is added in a second.</summary>
    const float Spreading = 0.1f;

    public Color color;

    /// <summary>The blood has long run out when somebody comes to see it.</summary>
    public bool isOld;
    public SceneObject? bloodPool;
    /// <summary>Seconds away from the pool.</summary>
    public float timeOutOfView;
    /// <summary>The width that the pool grows to.</summary>
    public float targetScale = 1;
    public float timeLeft;

    protected override void Started()
    {
        timeLeft = BleedingTime;
        if (GetInParents<BodyScript>() is { } body) color = body.bloodColor;
        BeginPool();
    }

    protected override void Frame()
    {
        timeLeft -= Time.Delta;
        if (timeLeft < 0) Remove();
        if (bloodPool == null) BeginPool();
        else if (MathF.Abs(bloodPool.Transform.Position.X - Transform.Position.X) <= Reach) Spread(bloodPool.Transform);
        else if ((timeOutOfView += Time.Delta) > Delay)
        {
            timeOutOfView = 0;
            BeginPool();
        }
    }

    void Spread(Transform pool)
    {
        Vector2 size = pool.LocalScale;
        pool.LocalScale = size with { X = Maths.Lerp(size.X, targetScale, Spreading * Time.Delta) };
    }

    void BeginPool()
    {
        bloodPool = null;
        if (!PhysicsWorld.Raycast(Transform.Position, -Vector2.UnitY, HighestFall, Layers.Mask(Layers.Ground), out RayHit floor)) return;
        targetScale = Chance.Range(0.8f, 1.2f);
        bloodPool = Template.Named("Spawnables/BloodPool").Create(floor.Point, Angles.Of(floor.Normal) - 90);
        bloodPool.Transform.LocalScale = new(isOld ? targetScale : 0, 1);
        bloodPool.Transform.SetParent(floor.Object.Transform);
        SpriteRenderer picture = bloodPool.Get<SpriteRenderer>()!;
        picture.Color = color.WithAlpha(0.8f);
        picture.FlipX = Chance.Happens(0.5f);
    }
}
