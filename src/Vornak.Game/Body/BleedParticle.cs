namespace Vornak.Body;

/// <summary>Drops of the particle system beside it leave lasting stains where they fall.</summary>
public sealed class BleedParticle : Component, IHitByParticles, IShownAgain
{
    /// <summary>Stains of one wound lie at least so far from each other.</summary>
    const float LeastDistance = 0.1f;

    const float SpotSize = 0.25f;

    /// <summary>Order of stains on things without a sprite.</summary>
    const int UsualOrder = 500;

    /// <summary>What colour the stains have.</summary>
    public Color color;
    /// <summary>Seconds until the next one.</summary>
    public float cooldown;
    /// <summary>Where the last one is.</summary>
    public Vector2 lastPos;

    protected override void Started()
    {
        if (ResourceManager.main.bloodCooldown >= 1) Remove();
    }

    void IShownAgain.BeginAgain() => (cooldown, lastPos) = (0, default);

    protected override void Frame() => cooldown -= Time.Delta;

    public void ParticlesHit(Collider collider, IReadOnlyList<ParticleHit> hits)
    {
        if (cooldown >= 0 || IsRemoved) return;
        cooldown = ResourceManager.main.bloodCooldown;
        ParticleHit hit = hits[0];
        if (Vector2.Distance(hit.Point, lastPos) <= LeastDistance) return;
        lastPos = hit.Point;
        Stain(collider, hit);
    }

    void Stain(Collider surface, in ParticleHit hit)
    {
        Vector2 scale = new(Chance.Range(0.4f, 0.6f), Chance.Range(0.4f, 0.6f));
        SpriteRenderer picture = Marks.On(surface.Owner).Leave("BloodDrop", hit.Point, Angles.Of(hit.Normal) - 90, scale, SpotSize);
        picture.Sprite = Chance.Of(ResourceManager.main.bloodGroundprites);
        (picture.SortingLayer, picture.Order) = (SortingLayer.Foreground, surface.Get<SpriteRenderer>() is { } stained ? stained.Order + 1 : UsualOrder);
        picture.Color = color.WithAlpha(0.7f);
    }
}
