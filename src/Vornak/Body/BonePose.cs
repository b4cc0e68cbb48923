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
}
