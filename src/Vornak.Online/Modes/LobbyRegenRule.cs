/*
 * Keeps the recovery factor within 0 to MostFactor; NaN and infinities become 1.
 */
namespace Vornak.Online;

/// <summary>How fast players recover.</summary>
public static class LobbyRegenRule
{
    public const float MostFactor = 10;

    public static float Clamp(float factor) => float.IsFinite(factor) ? Math.Clamp(factor, 0, MostFactor) : 1;
}
