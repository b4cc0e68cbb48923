namespace Vornak.World;

/// <summary>Shows one of several pictures, so that things of a kind are not all alike.</summary>
public sealed class PictureChoice : Component
{
    public Sprite[] pictures = [];

    protected override void Created() => Get<SpriteRenderer>()!.Sprite = Chance.Of(pictures);
}
