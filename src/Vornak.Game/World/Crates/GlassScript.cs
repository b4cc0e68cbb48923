namespace Vornak.World;

/// <summary>A pane of glass. Each hit cracks it, until it shatters.</summary>
public sealed class GlassScript : Component
{
    const float ShardTime = 20;

    public Template? particleToSpawn;
    public Sprite? shatterSprite;
    public float health = 30;

    /// <summary>Received as a message from whatever does damage, which does not tell where it hit.</summary>
    public void Damage(float dmg) => Damage(dmg, Transform.Position);

    public void Damage(float dmg, Vector2 bulletPos)
    {
        GlassCall call = new() { Glass = this, Damage = dmg, Place = bulletPos };
        CrateHooks.GlassDamage.Run(ref call, static (ref c) => c.Glass.TakeDamage(c.Damage, c.Place));
    }

    void TakeDamage(float damage, Vector2 place)
    {
        if (health <= 0) return;
        health -= damage;
        Crack(Vector2.Dot(place - Transform.Position, Transform.Up));
        if (health > 0) return;
        // Whatever has broken it flies on at once.
        Get<Collider>()!.Active = false;
        Shatter();
        Owner.Remove();
    }

    /// <summary>What is seen and heard of its end.</summary>
    public void Shatter() => particleToSpawn?.Create(Transform.Position, Transform.Angle).Remove(ShardTime);

    /// <summary>Something heavy has gone right through it.</summary>
    protected override void JointBroke(Joint joint) => Damage(health);

    void Crack(float height)
    {
        SpriteRenderer pane = Get<SpriteRenderer>()!, crack = EngineCalls.NewObject.Call("GlassShatter", typeof(SpriteRenderer)).Get<SpriteRenderer>()!;
        crack.Transform.SetParent(Transform, keepWorld: false);
        crack.Transform.SetLocalPose(new(0, height), 0);
        crack.Sprite = shatterSprite;
        (crack.SortingLayer, crack.Order) = (pane.SortingLayer, pane.Order + 1);
        crack.Material = Resources.Load<Material>("BaseSpriteMaterial");
    }
}
