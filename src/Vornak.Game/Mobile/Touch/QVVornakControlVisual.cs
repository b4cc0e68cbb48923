using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>How an on-screen control looks while it is pressed and at rest.</summary>
public sealed class QVVornakControlVisual : Component
{
    /// <summary>Part of the way to the new look that is made in a second.</summary>
    const float FadeSpeed = 18, ShrinkSpeed = 20;

    const float PressedScale = 0.92f;

    public Image image = null!, outline = null!;
    public Color idleColor = new(0.025f, 0.035f, 0.055f, 0.56f), pressedColor = new(0.08f, 0.78f, 1, 0.94f);
    public Color idleOutlineColor = new(1, 1, 1, 0.38f), pressedOutlineColor = new(0.65f, 0.96f, 1);
    public bool pressed;

    public void SetPressed(bool value) => pressed = value;

    protected override void Frame()
    {
        float dt = Time.UnscaledDelta;
        image.Color = Color.Lerp(image.Color, pressed ? pressedColor : idleColor, dt * FadeSpeed);
        outline.Color = Color.Lerp(outline.Color, pressed ? pressedOutlineColor : idleOutlineColor, dt * FadeSpeed);
        Transform.LocalScale = Maths.Lerp(Transform.LocalScale, new(pressed ? PressedScale : 1), dt * ShrinkSpeed);
    }

    protected override void Disabled()
    {
        pressed = false;
        Transform.LocalScale = Vector2.One;
    }
}
