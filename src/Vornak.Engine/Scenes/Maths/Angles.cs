using System.Numerics;

namespace Vornak.Engine.Scenes;

/// <summary>Angles in degrees, counter-clockwise, and the directions they stand for.</summary>
public static class Angles
{
    public const float ToRadians = MathF.PI / 180;
    public const float ToDegrees = 180 / MathF.PI;

    /// <summary>0 up to, but not including, 360.</summary>
    public static float Wrap360(float degrees)
    {
        if (degrees is >= 0 and < 360) return degrees;
        float wrapped = degrees % 360;
        if (wrapped < 0) wrapped += 360;
        return wrapped >= 360 ? 0 : wrapped;
    }

    /// <summary>Above -180, up to 180.</summary>
    public static float Wrap180(float degrees)
    {
        float wrapped = Wrap360(degrees);
        return wrapped > 180 ? wrapped - 360 : wrapped;
    }

    /// <summary>The shorter way from one angle to another, above -180, up to 180.</summary>
    public static float Between(float from, float to) => Wrap180(to - from);

    public static float Lerp(float from, float to, float t) => from + Between(from, to) * Math.Clamp(t, 0, 1);

    public static Vector2 Direction(float degrees)
    {
        (float sin, float cos) = MathF.SinCos(degrees * ToRadians);
        return new(cos, sin);
    }

    public static float Of(Vector2 direction) => MathF.Atan2(direction.Y, direction.X) * ToDegrees;

    public static Vector2 Turn(Vector2 v, float degrees)
    {
        (float sin, float cos) = MathF.SinCos(degrees * ToRadians);
        return new(v.X * cos - v.Y * sin, v.X * sin + v.Y * cos);
    }

    /// <summary>Signed angle from one direction to another, counter-clockwise positive.</summary>
    public static float Between(Vector2 from, Vector2 to) => Wrap180(Of(to) - Of(from));
}
