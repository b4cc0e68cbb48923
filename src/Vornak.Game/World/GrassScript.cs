/*
 * Varies colour, order and direction once in Started, so that no two blades look alike. Before
 * each drawing, WillBeDrawn turns the sprite part of the way towards the angle in speed, while
 * speed itself sinks back to zero. On every second call LookAround may set a new angle from a body
 * close by.
 */
namespace Vornak.World;

/// <summary>Grass that bends as something passes.</summary>
public sealed class GrassScript : Component
{
    const float Reach = 0.6f, MostBend = 80;

    /// <summary>It looks no further among what is near.</summary>
    const int MostLookedAt = 4;

    /// <summary>
    /// Shared by all grass, so what it holds is good only until the next query.
    /// </summary>
    static readonly List<Collider> near = [];

    public SpriteRenderer sprite = null!;

    /// <summary>Degrees that it wants to bend.</summary>
    public float speed;

    /// <summary>It looks around every second time.</summary>
    public bool speedCheck;

    protected override void Started()
    {
        sprite = Get<SpriteRenderer>()!;
        Color c = sprite.Color;
        sprite.Color = new(c.R + Chance.Range(-0.1f, 0.1f), c.G + Chance.Range(-0.1f, 0.1f), c.B + Chance.Range(-0.1f, 0.1f), Chance.Range(0.8f, 1));
        sprite.Order = Chance.Range(-500, 499);
        sprite.FlipX = Chance.Happens(0.5f);
    }

    protected override void WillBeDrawn()
    {
        speedCheck = !speedCheck;
        if (speedCheck) LookAround();
        speed = Math.Clamp(speed, -MostBend, MostBend);
        Transform.Angle = Angles.Lerp(Transform.Angle, speed, 5 * Time.Delta);
        speed = Maths.Lerp(speed, 0, Time.Delta);
    }

    void LookAround()
    {
        PhysicsWorld.OverlapCircle(Transform.Position, Reach, Layers.All, near);
        for (int i = 0; i < Math.Min(near.Count, MostLookedAt); i++)
        {
            if (near[i].Body is not { } passing) continue;
            // A body moving right at 10 gives -30; at 40 it gives -120, which WillBeDrawn clamps
            // to -80. With no body near, the old angle stays and fades.
            speed = -3 * passing.Velocity.X;
            return;
        }
    }
}
