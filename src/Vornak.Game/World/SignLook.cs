using Vornak.Engine.Interface;
using Vornak.Mobile;

namespace Vornak.World;

/// <summary>A sign in a level steps back where the player's display lies over it: otherwise neither could be read.</summary>
public sealed class SignLook : Component
{
    /// <summary>Part of the picture: health and weapons stand along the lower edge.</summary>
    const float LowerEdge = 0.16f;

    /// <summary>Enemies and time stand in the upper left corner, by touch the health as well.</summary>
    static (float Right, float Bottom) Corner => TouchScreen.IsUsed ? (0.3f, 0.78f) : (0.2f, 0.9f);

    const float Behind = 0.12f, FadeSpeed = 4;

    WorldText text = null!;

    protected override void Created() => text = Get<WorldText>()!;

    protected override void Frame()
    {
        float wanted = PlayerScript.player is { canvasVisible: true, missFinished: false } && Camera.Main is { } camera && IsBehindDisplay(camera) ? Behind : 1;
        if (text.Color.A != wanted) text.Color = text.Color.WithAlpha(Maths.MoveTowards(text.Color.A, wanted, FadeSpeed * Time.Delta));
    }

    bool IsBehindDisplay(Camera camera)
    {
        Bounds sign = text.Bounds;
        Vector2 lowerLeft = camera.WorldToView(sign.Min), upperRight = camera.WorldToView(sign.Max);
        return lowerLeft.Y < LowerEdge || upperRight.Y > Corner.Bottom && lowerLeft.X < Corner.Right;
    }
}
