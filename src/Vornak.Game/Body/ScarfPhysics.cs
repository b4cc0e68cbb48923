namespace Vornak.Body;

/// <summary>
/// A scarf or ribbon that flies behind its body: a chain of points, each held by the one before it, drawn as a line. It
/// moves in small steps of its own, so that it hangs alike at every frame rate.
/// </summary>
public sealed class ScarfPhysics : Component
{
    /// <summary>The ground holds points from here on. Those before lie on the body.</summary>
    const int FirstLoosePoint = 2;

    /// <summary>Most of a stretch that pulls, and the stretch of a scarf whose body was put elsewhere.</summary>
    const float MostPull = 10, TornAway = 3;

    /// <summary>Share of the speed that is left off the ground.</summary>
    const float Bounce = 0.7f;

    /// <summary>Of the waves that run along a scarf in the wind: radians per second, and from one point to the next.</summary>
    const float WaveRate = 15, WaveShift = 0.45f;

    static readonly int ground = Layers.Mask(Layers.Ground);

    public Vector2[] points = [], velocities = [];
    /// <summary>Between neighbours, for a body of size 1.</summary>
    public float maxDistance;
    public int pointAmount;
    public float maxVelocity;
    public LineRenderer pointRenderer = null!;
    public float springStrength;
    public float speedDamp;
    /// <summary>How strongly the wind of its body's own speed makes it wave.</summary>
    public float flutter;
    /// <summary>Seconds that no step has used yet.</summary>
    public float timestep;
    /// <summary>Steps per second.</summary>
    public float updateRate = 120;
    public BodyScript? refbody;
    public bool groundCollide = true;
    /// <summary>Size of the body.</summary>
    public float refSize = 1;

    protected override void Started()
    {
        ScarfCall call = new() { Scarf = this };
        LimbHooks.ScarfStarted.Run(ref call, static (ref c) => c.Scarf.Hang());
    }

    void Hang()
    {
        (points, velocities) = (new Vector2[pointAmount], new Vector2[pointAmount]);
        pointRenderer.PointCount = pointAmount;
        Gather();
    }

    /// <summary>All points go to where the scarf is tied.</summary>
    void Gather()
    {
        Array.Fill(points, Transform.Position);
        pointRenderer.Points.Fill(Transform.Position);
    }

    protected override void Frame() => refSize = refbody != null ? refbody.characterScale : 1;

    protected override void AfterFrame()
    {
        if (!GameManager.main.IsOnscreen(Transform.Position.X, Transform.Position.Y))
        {
            // It hangs again before anybody sees it.
            Gather();
            return;
        }
        float step = 1 / updateRate;
        for (timestep += Time.Delta; timestep > step; timestep -= step)
            for (int i = 0; i < points.Length; i++) Move(i, step);
    }

    void Move(int i, float seconds)
    {
        ref Vector2 point = ref points[i], velocity = ref velocities[i];
        Vector2 before = point, anchor = i == 0 ? Transform.Position : points[i - 1];
        if (refbody is not { isInWater: true }) velocity += PhysicsWorld.Gravity * seconds;
        if (refbody != null) velocity += Flutter(refbody.rb.Velocity, i) * seconds;
        velocity = Maths.ClampLength(velocity, maxVelocity);

        float length = maxDistance * refSize;
        if (Vector2.Distance(point, anchor) > length)
        {
            velocity += Maths.ClampLength(anchor - point, MostPull) * seconds * springStrength;
            Vector2 held = anchor + Maths.ClampLength(point - anchor, length);
            if (i == 0) point = held;
            else
            {
                points[i - 1] = Maths.Lerp(point + Maths.ClampLength(anchor - point, length), anchor, 0.7f);
                point = Maths.Lerp(held, point, 0.3f);
            }
        }
        velocity /= seconds * speedDamp + 1;
        point += velocity * seconds;
        if (i >= FirstLoosePoint && groundCollide) StayAboveGround(before, ref point, ref velocity);
        if (Vector2.Distance(point, anchor) > TornAway * refSize) Gather();
        pointRenderer.Points[i] = point;
    }

    Vector2 Flutter(Vector2 speed, int i) =>
        flutter * MathF.Sin(WaveRate * (float)Time.Now - WaveShift * i) * new Vector2(-speed.Y, speed.X);

    static void StayAboveGround(Vector2 before, ref Vector2 point, ref Vector2 velocity)
    {
        Vector2 way = point - before;
        if (!PhysicsWorld.Raycast(before, way, way.Length(), ground, out RayHit hit) || hit.Body != null) return;
        // It follows its body up through a platform.
        if (hit.Collider.HoldsFromAboveOnly && (hit.Distance == 0 || hit.Normal.Y < 0.5f)) return;
        velocity = Vector2.Reflect(Maths.Normal(way), hit.Normal) * Bounce;
        Vector2 along = new(-hit.Normal.Y, hit.Normal.X);
        point = hit.Point + along * Vector2.Dot(point - hit.Point, along) + hit.Normal * 0.02f;
    }
}
