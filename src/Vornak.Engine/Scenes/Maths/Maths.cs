using System.Numerics;

namespace Vornak.Engine.Scenes;

/// <summary>The small formulas that play uses everywhere.</summary>
public static class Maths
{
    public static float Clamp01(float value) => Math.Clamp(value, 0, 1);

    /// <summary>The way from a to b; t is held between 0 and 1.</summary>
    public static float Lerp(float a, float b, float t) => a + (b - a) * Clamp01(t);
    public static Vector2 Lerp(Vector2 a, Vector2 b, float t) => a + (b - a) * Clamp01(t);

    public static float MoveTowards(float value, float goal, float most) =>
        MathF.Abs(goal - value) <= most ? goal : value + MathF.Sign(goal - value) * most;

    /// <summary>Runs from 0 to length and back.</summary>
    public static float PingPong(float t, float length)
    {
        float turn = t % (length * 2);
        if (turn < 0) turn += length * 2;
        return length - MathF.Abs(turn - length);
    }

    /// <summary>To the nearest whole number, halves to even.</summary>
    public static int Round(float value) => (int)MathF.Round(value, MidpointRounding.ToEven);

    public static Vector2 ClampLength(Vector2 v, float most)
    {
        float length = v.Length();
        return length > most ? v * (most / length) : v;
    }

    /// <summary>Length 1, or zero for a vector without a direction.</summary>
    public static Vector2 Normal(Vector2 v)
    {
        float length = v.Length();
        return length > 1e-5f ? v / length : Vector2.Zero;
    }

    public static bool IsFinite(Vector2 v) => float.IsFinite(v.X) && float.IsFinite(v.Y);
}
