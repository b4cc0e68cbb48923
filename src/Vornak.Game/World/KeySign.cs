using Vornak.Mobile;

namespace Vornak.World;

/// <summary>A key that hangs over a thing. To fingers it looks like the control that they press for it.</summary>
public sealed class KeySign : Component
{
    /// <summary>For fingers.</summary>
    public Sprite? sprite;

    SpriteRenderer picture = null!;

    protected override void Created()
    {
        picture = Get<SpriteRenderer>()!;
        if (TouchScreen.IsUsed) picture.Sprite = sprite;
    }

    /// <summary>It would shine through the buttons of the pause menu.</summary>
    protected override void Frame() => picture.Color = picture.Color.WithAlpha(GameManager.main is { paused: true } ? 0 : 1);
}
