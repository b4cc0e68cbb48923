namespace Vornak.Body;

/// <summary>One body in ten shows another picture here.</summary>
public sealed class BoobRemover : Component
{
    public Sprite? removedSprite;

    protected override void Started()
    {
        if (Chance.Happens(0.1f)) Get<SpriteRenderer>()!.Sprite = removedSprite;
    }
}
