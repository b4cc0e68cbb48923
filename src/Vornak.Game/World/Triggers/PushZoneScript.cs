namespace Vornak.World;

/// <summary>A draught that carries along whatever is in it. Streaks of dust show where it blows, and how strongly.</summary>
public sealed class PushZoneScript : Component, IFromLevel
{
    /// <summary>A standing body weighs so much more than the things that the force is made for.</summary>
    const float OnBodies = 15;

    /// <summary>Streaks in a second, in each square unit and at most.</summary>
    const float Streaks = 1.5f, MostStreaks = 300;

    /// <summary>Their speed for each unit of force, and at most.</summary>
    const float StreakSpeed = 0.25f, FastestStreak = 12;

    public Vector2 force;

    public void TakeFrom(LevelPart part)
    {
        force = part.force;
        Get<BoxCollider>()!.Size = part.size;
        ShowDraught(Get<ParticleSystem>()!, part.size);
    }

    /// <summary>Each streak begins early enough to end inside.</summary>
    void ShowDraught(ParticleSystem dust, Vector2 size)
    {
        Vector2 blows = Transform.DirectionToLocal(force), way = Maths.Normal(blows);
        float speed = Math.Min(StreakSpeed * force.Length(), FastestStreak);
        Vector2 travel = Vector2.Min(speed * dust.Lifetime.Y * Vector2.Abs(way), size);
        dust.Direction = Angles.Of(way);
        dust.Speed = new(0.8f * speed, speed);
        dust.Area = size - travel;
        dust.Offset = -0.5f * travel * new Vector2(MathF.Sign(way.X), MathF.Sign(way.Y));
        dust.Rate = Math.Min(Streaks * size.X * size.Y, MostStreaks);
    }

    protected override void TriggerStays(Collider other)
    {
        other.Body?.AddForce(other.Get<BodyScript>() != null ? OnBodies * force : force);
        if (other.Get<LimbScript>()?.Bearer is { } body) body.isAdrift = true;
    }
}
