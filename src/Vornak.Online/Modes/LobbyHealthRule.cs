/*
 * Bounds health settings on two scales, a factor and an absolute value.
 */
namespace Vornak.Online;

/// <summary>How much players can bear.</summary>
public static class LobbyHealthRule
{
    public const float LeastFactor = 0.01f, MostFactor = 10, LeastHealth = 1, MostHealth = 10_000;

    public static float Clamp(float factor) => float.IsFinite(factor) ? Math.Clamp(factor, LeastFactor, MostFactor) : 1;

    /// <summary>
    /// Math.Clamp would let NaN through; infinity too gives 100, not MostHealth.
    /// </summary>
    public static float ClampUniformHPValue(float value) => float.IsFinite(value) ? Math.Clamp(value, LeastHealth, MostHealth) : 100;
}
