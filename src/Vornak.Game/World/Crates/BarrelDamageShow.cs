namespace Vornak.World;

/// <summary>Shows how badly a barrel is damaged.</summary>
public sealed class BarrelDamageShow : Component
{
    /// <summary>Health between two pictures.</summary>
    const float HealthPerPicture = 4;

    /// <summary>From whole to nearly bursting.</summary>
    public Sprite?[] dmgSprites = new Sprite?[5];
    public CrateScript crate = null!;
    public SpriteRenderer spr = null!;

    protected override void Started()
    {
        crate = Get<CrateScript>()!;
        spr = Get<SpriteRenderer>()!;
    }

    protected override void AfterFrame()
    {
        int picture = 0;
        while (picture < dmgSprites.Length - 1 && crate.health <= HealthPerPicture * (dmgSprites.Length - 1 - picture)) picture++;
        spr.Sprite = dmgSprites[picture];
    }
}
