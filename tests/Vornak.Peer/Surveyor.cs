using Vornak.Engine.Scenes;
using Vornak.Online;

namespace Vornak.Peer;

/// <summary>Sees the loose things of the level, where they lie and how they get there.</summary>
sealed class Surveyor
{
    /// <summary>By their names.</summary>
    readonly Dictionary<string, Way> ways = [];

    sealed class Way
    {
        public float X, Y, Longest;

        /// <summary>Seconds until it moved.</summary>
        public double MovedAfter = -1;
    }

    double since;

    static IEnumerable<WorldBody> Things => WorldReplication.Instance!.bodies.All.Where(static thing => thing.Body is { IsRemoved: false, Owner.IsActive: true });

    public void Forget()
    {
        ways.Clear();
        since = Time.UnscaledNow;
    }

    /// <summary>When everything has its place in this frame.</summary>
    public void Look()
    {
        foreach (WorldBody thing in Things)
        {
            (float x, float y) = (thing.Body.Transform.Position.X, thing.Body.Transform.Position.Y);
            if (!ways.TryGetValue(thing.Id, out Way? way)) ways[thing.Id] = way = new() { X = x, Y = y };
            float length = MathF.Sqrt((x - way.X) * (x - way.X) + (y - way.Y) * (y - way.Y));
            if (length > 0.01f && way.MovedAfter < 0) way.MovedAfter = Time.UnscaledNow - since;
            way.Longest = Math.Max(way.Longest, length / Time.UnscaledDelta);
            (way.X, way.Y) = (x, y);
        }
    }

    public object Report() => new
    {
        Things = Things.ToDictionary(static thing => thing.WireId,
            thing => new { thing.Id, thing.Body.Position.X, thing.Body.Position.Y, Angle = thing.Body.Rotation, thing.Body.IsAwake, Fastest = ways.GetValueOrDefault(thing.Id)?.Longest ?? 0, MovedAfter = ways.GetValueOrDefault(thing.Id)?.MovedAfter ?? -1 }),
        Snapshots = WorldReplication.Instance!.Sent.Packets,
        States = WorldReplication.Instance.Sent.States
    };
}
