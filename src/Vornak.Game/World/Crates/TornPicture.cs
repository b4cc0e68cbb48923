namespace Vornak.World;

/// <summary>Shows a thing torn once it is.</summary>
public sealed class TornPicture : Component
{
    public Sprite? sprite;

    protected override void JointBroke(Joint joint) => Get<SpriteRenderer>()!.Sprite = sprite;
}
