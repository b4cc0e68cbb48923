/*
 * Evaluates cubic pieces between neighbouring keys, which must be given in ascending time.
 * Straight builds such keys from points, with slopes that make each cubic a line.
 */
namespace Vornak.Engine.Graphics;

/// <summary>A value over time, smooth between its keys and steady beyond them.</summary>
public sealed class Curve(params ReadOnlySpan<Curve.Key> keys)
{
    /// <summary>Slopes are those on the way in and out.</summary>
    public readonly record struct Key(float Time, float Value, float SlopeIn = 0, float SlopeOut = 0);

    readonly Key[] keys = [.. keys];

    /// <summary>Straight lines through the points.</summary>
    public static Curve Straight(params ReadOnlySpan<(float Time, float Value)> points)
    {
        Key[] keys = new Key[points.Length];
        float slope = 0;
        for (int i = 0; i < points.Length; i++)
        {
            // This slope leaves the point and, kept for the next round, enters the following one.
            // The outer ends get 0, which At does not read.
            float next = i + 1 < points.Length ? (points[i + 1].Value - points[i].Value) / (points[i + 1].Time - points[i].Time) : 0;
            keys[i] = new(points[i].Time, points[i].Value, slope, next);
            slope = next;
        }
        return new(keys);
    }

    public float At(float time)
    {
        if (keys.Length == 0) return 0;
        if (time <= keys[0].Time) return keys[0].Value;
        for (int i = 1; i < keys.Length; i++)
        {
            ref readonly Key a = ref keys[i - 1], b = ref keys[i];
            if (time >= b.Time) continue;
            float length = b.Time - a.Time, t = (time - a.Time) / length, t2 = t * t, t3 = t2 * t;
            // Cubic Hermite form. Slopes are per unit of time but t runs from 0 to 1, hence the
            // length. From (0, 0) to (2, 4) with slopes of 2, time 1 gives 0.5 + 2 - 0.5 = 2.
            return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * length * a.SlopeOut
                + (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * length * b.SlopeIn;
        }
        return keys[^1].Value;
    }
}
