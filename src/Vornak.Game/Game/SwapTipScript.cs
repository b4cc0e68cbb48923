using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>Lets the tip over a new body fade.</summary>
public sealed class SwapTipScript : Component
{
    const float FadeSpeed = 0.25f;

    protected override void Frame()
    {
        WorldText text = Get<WorldText>()!;
        text.Color = text.Color.WithAlpha(text.Color.A - FadeSpeed * Time.Delta);
    }
}
