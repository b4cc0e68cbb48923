namespace Vornak.World;

/// <summary>
/// Travels between two places and turns back whenever it is activated. It carries what stands on it and crushes what it
/// closes on.
/// </summary>
public sealed class DoorScript : Component, IFromLevel
{
    /// <summary>Seconds of travel from which on the rest of the way is made at once.</summary>
    const float ArrivalTime = 0.05f;

    /// <summary>Closed and open place.</summary>
    public Transform point1 = null!, point2 = null!;
    public bool followingFirstPoint = true;

    /// <summary>Units per second.</summary>
    public float speed;
    public RigidBody rb = null!;

    /// <summary>Its motor.</summary>
    public AudioSource source = null!;
    public int id;
    public bool hasStopped;
    public AudioClip? startSound, endSound;

    /// <summary>The lowest and the highest corner of all that it travels through.</summary>
    internal (Vector2 Low, Vector2 High) Way
    {
        get
        {
            Vector2 half = Get<SpriteRenderer>()!.Size / 2;
            return (Vector2.Min(point1.Position, point2.Position) - half, Vector2.Max(point1.Position, point2.Position) + half);
        }
    }

    public void TakeFrom(LevelPart part)
    {
        (id, speed) = (part.id, part.activId);
        point2.Position = part.force;
        Get<SpriteRenderer>()!.Size = part.size;
    }

    protected override void Created()
    {
        rb = Get<RigidBody>()!;
        source = Get<AudioSource>()!;
    }

    protected override void Started()
    {
        source.Group = ResourceManager.main.mixer;
        if (!hasStopped) source.Play();
    }

    protected override void Step()
    {
        DoorCall call = new() { Door = this };
        DoorHooks.Step.Run(ref call, static (ref c) => c.Door.Travel());
    }

    void Travel()
    {
        Vector2 goal = (followingFirstPoint ? point1 : point2).Position, way = goal - rb.Position;
        if (way.Length() < speed * ArrivalTime)
        {
            if (!hasStopped) Arrive(goal);
        }
        else if (hasStopped) StartMoving();
        else rb.Velocity = Maths.Normal(way) * speed;
    }

    void Arrive(Vector2 goal)
    {
        rb.Position = goal;
        rb.Velocity = Vector2.Zero;
        Stop();
    }

    public void Stop()
    {
        hasStopped = true;
        source.Stop();
        Sound.Play(endSound, Transform.Position, pitchShift: false, follow: Transform);
    }

    public void StartMoving()
    {
        hasStopped = false;
        Sound.Play(startSound, Transform.Position, pitchShift: false, follow: Transform);
        source.Play();
    }

    public void Activate(int idd)
    {
        if (idd != id) return;
        followingFirstPoint = !followingFirstPoint;
        StartMoving();
    }
}
