using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>
/// Moves what the host drives a little later than he told, so that it glides although news of it comes in fits and starts. All times are
/// those of the host's physics; how late they are shown follows from how late the latest news comes.
/// </summary>
sealed class VehiclePaths
{
    /// <summary>Seconds: the least and the longest delay, and what is added to the lateness of the latest news.</summary>
    const float ShortestDelay = 0.15f, LongestDelay = 0.4f, Reserve = 0.1f;

    /// <summary>Seconds of delay that are gained or lost in a second.</summary>
    const float DelayChange = 0.1f;

    /// <summary>Seconds after which the clock is set anew, if all news came later than this.</summary>
    const double Window = 0.5;

    /// <summary>Seconds by which the delay may shrink with each window, until news comes late again.</summary>
    const float Relief = 0.01f;
    const float NoticedLag = 0.05f;

    /// <summary>Seconds of the past that are kept.</summary>
    const float Memory = 0.5f;

    readonly record struct Sample(float Time, Vector2 Position, float Rotation, Vector2 Velocity);

    readonly Dictionary<RigidBody, List<Sample>> paths = [];
    readonly Dictionary<RigidBody, Vector2> velocities = [];

    /// <summary>The least that news lags behind this device's physics: ever, and in the present window.</summary>
    float lag = float.PositiveInfinity, lagInWindow = float.PositiveInfinity;
    double windowEnd;
    float delayGoal = ShortestDelay, shown = float.NegativeInfinity;

    /// <summary>Seconds between the latest news and what is shown.</summary>
    public float Delay { get; private set; } = ShortestDelay;

    /// <summary>Seconds of steps that this device has made: on the host what snapshots are stamped with. The game's own clock goes by frames.</summary>
    public float Clock { get; private set; }

    /// <summary>News has come that was taken at this time of the host's.</summary>
    public void Observe(float sampleTime, double realNow)
    {
        float late = Clock - sampleTime;
        if (realNow >= windowEnd)
        {
            if (float.IsFinite(lagInWindow) && lagInWindow > lag + NoticedLag)
            {
                // It goes on from where it is shown. Else it would stand until the new clock has come there.
                Delay = Math.Max(Reserve, Delay - (lagInWindow - lag));
                (lag, delayGoal) = (lagInWindow, ShortestDelay);
            }
            delayGoal = Math.Max(ShortestDelay, delayGoal - Relief);
            (lagInWindow, windowEnd) = (late, realNow + Window);
        }
        lagInWindow = Math.Min(lagInWindow, late);
        lag = Math.Min(lag, late);
        delayGoal = Math.Clamp(late - lag + Reserve, delayGoal, LongestDelay);
    }

    public void Add(RigidBody body, float sampleTime, Vector2 position, float rotation, Vector2 velocity)
    {
        if (!paths.TryGetValue(body, out List<Sample>? path)) path = paths[body] = [];
        path.Add(new(sampleTime, position, rotation, velocity));
        while (path.Count > 2 && path[0].Time < sampleTime - Memory) path.RemoveAt(0);
    }

    /// <summary>It is somewhere else now, or somebody else's.</summary>
    public void Drop(RigidBody body)
    {
        paths.Remove(body);
        velocities.Remove(body);
    }

    /// <summary>How fast a body goes that is moved here; null for others.</summary>
    public Vector2? VelocityOf(RigidBody body) => velocities.TryGetValue(body, out Vector2 velocity) ? velocity : null;

    /// <summary>Once a step, on the host too.</summary>
    public void Tick()
    {
        Clock += Time.StepLength;
        if (paths.Count == 0) return;
        Delay = Maths.MoveTowards(Delay, delayGoal, DelayChange * Time.StepLength);
        shown = Math.Max(shown, Clock - (float.IsFinite(lag) ? lag : 0) - Delay);
        foreach ((RigidBody body, List<Sample> path) in paths)
        {
            if (body.IsRemoved || !body.Simulated || body.Type != BodyType.Kinematic) Drop(body);
            else Move(body, path);
        }
    }

    void Move(RigidBody body, List<Sample> path)
    {
        int next = path.FindIndex(sample => sample.Time > shown);
        Sample to = next < 0 ? path[^1] : path[next], from = next > 0 ? path[next - 1] : to;
        float progress = Maths.Clamp01((shown - from.Time) / Math.Max(0.001f, to.Time - from.Time));
        velocities[body] = Vector2.Lerp(from.Velocity, to.Velocity, progress);
        body.MoveTo(Vector2.Lerp(from.Position, to.Position, progress), Angles.Lerp(from.Rotation, to.Rotation, progress));
    }
}
