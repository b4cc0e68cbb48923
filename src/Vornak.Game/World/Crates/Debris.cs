namespace Vornak.World;

/// <summary>Throws the pieces below it apart as soon as it is there.</summary>
public sealed class Debris : Component
{
    /// <summary>Units per second, away from the middle, least and most.</summary>
    public Vector2 speed = new(1, 4);

    /// <summary>Degrees per second, to either side.</summary>
    public float spin = 400;

    protected override void Created()
    {
        foreach (RigidBody piece in GetAllInChildren<RigidBody>())
        {
            Vector2 outwards = Maths.Normal(piece.Transform.Position - Transform.Position + Angles.Direction(Chance.Range(0, 360f)) * 0.1f);
            piece.Velocity = outwards * Chance.Range(speed.X, speed.Y);
            piece.AngularVelocity = Chance.Range(-spin, spin);
        }
    }
}
