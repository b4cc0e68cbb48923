/*
 * Gives a splat a random mirroring, picture, angle, size and opacity once at the start, then
 * counts down a delay each frame, lowers the opacity and removes its own object when nothing is
 * left to see.
 */
namespace Vornak.Player;

/// <summary>A splat on the camera that fades after a while.</summary>
public sealed class ScreenBlood : Component
{
    public float transparency = 1;
    public float timeUntilStartDissapear;
    public Sprite[] startSprites = [];
    public SpriteRenderer sprite = null!;
    public bool randomizeTransparency = true;

    protected override void Started()
    {
        sprite.FlipX = Chance.Happens(0.5f);
        sprite.FlipY = Chance.Happens(0.5f);
        if (startSprites.Length > 0) sprite.Sprite = Chance.Of(startSprites);
        Transform.Angle = Chance.Range(0f, 360f);
        timeUntilStartDissapear = Chance.Range(1f, 2f);
        transparency = randomizeTransparency ? Chance.Range(0.7f, 1f) : 1;
        Transform.LocalScale = new(Chance.Range(0.75f, 1.25f), Chance.Range(0.75f, 1.25f));
    }

    protected override void Frame()
    {
        sprite.Color = sprite.Color.WithAlpha(transparency);
        timeUntilStartDissapear -= Time.Delta;
        if (timeUntilStartDissapear >= 0) return;
        // A quarter of full opacity goes per second, so a splat that starts at 0.8 is gone 3.2
        // seconds after its delay has run out.
        transparency -= 0.25f * Time.Delta;
        if (transparency <= 0) Owner.Remove();
    }
}
