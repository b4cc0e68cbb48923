namespace Vornak.Body;

/// <summary>Place and turn of a bone within the skeleton.</summary>
struct BonePose(Transform bone)
{
    public Vector2 Position = bone.LocalPosition;
    public float Angle = bone.LocalAngle;

    public readonly Vector2 PointAt(Vector2 own) => Position + Angles.Turn(own, Angle);

    public void TurnAround(Vector2 point, float degrees)
    {
        Position = point + Angles.Turn(Position - point, degrees);
        Angle += degrees;
    }

    /// <summary>
    /// How far, in degrees, the upper of two bones turns away from the straight line so that the end of the lower one gets to
    /// that distance. A distance that they cannot reach is corrected.
    /// </summary>
    public static float Bend(float upper, float lower, ref float distance)
    {
        distance = Math.Clamp(distance, MathF.Abs(upper - lower) + 0.01f, upper + lower - 0.001f);
        return MathF.Acos((upper * upper + distance * distance - lower * lower) / (2 * upper * distance)) * Angles.ToDegrees;
    }
}
