namespace Vornak.Mobile;

/// <summary>A key that hangs over a thing looks like the control that fingers press for it.</summary>
public sealed class TouchIcon : Component
{
    public Sprite? sprite;

    protected override void Created()
    {
        if (TouchScreen.IsUsed) Get<SpriteRenderer>()!.Sprite = sprite;
    }
}
