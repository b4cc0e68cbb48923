namespace Vornak.Player;

/// <summary>Fades a death silhouette as soon as time runs again.</summary>
public sealed class DelIfTimeScale : Component
{
    const float ShownAtLeast = 0.5f;

    /// <summary>Seconds of real time so far.</summary>
    public float existTime;

    protected override void Frame()
    {
        existTime += Time.UnscaledDelta;
        if (existTime <= ShownAtLeast || Time.Scale <= 0.05f || Get<SpriteRenderer>() is not { } sprite) return;
        sprite.Color = sprite.Color.WithAlpha(sprite.Color.A - 2 * Time.UnscaledDelta);
        if (sprite.Color.A <= 0) Owner.Remove();
    }
}
