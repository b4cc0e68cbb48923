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
        public float X, Y, Length;

        /// <summary>It began to move because of this player, who did not wait for the host.</summary>
        public bool IsOwn;
    }

    static IEnumerable<WorldBody> Things => WorldReplication.Instance!.bodies.All.Where(static thing => thing.Body is { IsRemoved: false, Owner.IsActive: true });

    public void Forget() => ways.Clear();

    /// <summary>When everything has its place in this frame.</summary>
    public void Look()
    {
        foreach (WorldBody thing in Things)
        {
            (float x, float y) = (thing.Body.Transform.Position.X, thing.Body.Transform.Position.Y);
            if (!ways.TryGetValue(thing.Id, out Way? way)) ways[thing.Id] = way = new() { X = x, Y = y };
            float length = MathF.Sqrt((x - way.X) * (x - way.X) + (y - way.Y) * (y - way.Y));
            if (way.Length == 0) way.IsOwn = thing.OwnUntil > 0;
            way.Length += length;
            (way.X, way.Y) = (x, y);
        }
    }

    public object Report() => new
    {
        Things = Things.ToDictionary(static thing => thing.WireId,
            thing => new { thing.Id, thing.Body.Position.X, thing.Body.Position.Y, Angle = thing.Body.Rotation, thing.Body.IsAwake, thing.Body.Simulated, Way = ways.GetValueOrDefault(thing.Id)?.Length ?? 0, IsOwn = ways.GetValueOrDefault(thing.Id) is { IsOwn: true } }),
        Snapshots = WorldReplication.Instance!.Sent.Packets,
        States = WorldReplication.Instance.Sent.States
    };
}
