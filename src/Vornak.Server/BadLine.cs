namespace Vornak.Server;

/// <summary>What a bad line does to datagrams: some get lost, some come twice, and late ones overtake one another.</summary>
sealed class BadLine
{
    /// <summary>Per cent and milliseconds.</summary>
    public readonly record struct Quality(int Loss, int Twice, int Shortest, int Longest)
    {
        /// <summary>A datagram between two players suffers from the worse line.</summary>
        public Quality Or(Quality other) => new(Math.Max(Loss, other.Loss), Math.Max(Twice, other.Twice),
            Math.Max(Shortest, other.Shortest), Math.Max(Longest, other.Longest));
    }

    readonly Lock sync = new();

    /// <summary>By player id; 0 for everybody.</summary>
    readonly Dictionary<ushort, Quality> lines = [];
    Random chance = new();

    public void Seed(int seed)
    {
        lock (sync) chance = new(seed);
    }

    public void Set(ushort player, Func<Quality, Quality> change)
    {
        lock (sync)
        {
            Quality changed = change(lines.GetValueOrDefault(player));
            if (changed == default) lines.Remove(player);
            else lines[player] = changed;
        }
    }

    /// <summary>After how many milliseconds each copy of a datagram arrives. Returns how many do.</summary>
    public int Draw(ushort from, ushort to, Span<int> delays)
    {
        delays[0] = 0;
        // The usual case, for each datagram of all lobbies.
        if (lines.Count == 0) return 1;
        lock (sync)
        {
            Quality line = lines.GetValueOrDefault((ushort)0).Or(lines.GetValueOrDefault(from)).Or(lines.GetValueOrDefault(to));
            if (chance.Next(100) < line.Loss) return 0;
            int copies = chance.Next(100) < line.Twice ? 2 : 1;
            for (int i = 0; i < copies; i++) delays[i] = chance.Next(line.Shortest, line.Longest + 1);
            return copies;
        }
    }
}
