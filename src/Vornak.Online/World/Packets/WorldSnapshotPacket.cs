namespace Vornak.Online;

/// <summary>What has changed in the host's world, or all of it.</summary>
/// <param name="SampleTime">Seconds of the host's physics when it was taken; null when he does not say.</param>
public readonly record struct WorldSnapshotPacket(int SceneEpoch, int Sequence, WorldBodySnapshot[] Bodies, float? SampleTime) : IGamePacket
{
    public PacketType Type => PacketType.WorldSnapshot;
    public DeliverySettings Settings => new(Reliable: false, Replaceable: true, Priority: false, Compress: false);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(SceneEpoch);
        writer.WriteInt32(Sequence);
        ReadOnlySpan<WorldBodySnapshot> bodies = Bodies.AsSpan(0, Math.Min(Bodies.Length, ushort.MaxValue));
        writer.WriteUInt16((ushort)bodies.Length);
        foreach (ref readonly WorldBodySnapshot body in bodies) body.Write(ref writer);
        if (SampleTime is { } time) writer.WriteSingle(time);
    }

    public static WorldSnapshotPacket Read(ref PacketReader reader)
    {
        int epoch = reader.ReadInt32(), sequence = reader.ReadInt32(), count = reader.ReadUInt16();
        reader.Require(count * WorldBodySnapshot.LeastBytes);
        WorldBodySnapshot[] bodies = new WorldBodySnapshot[count];
        for (int i = 0; i < count; i++) bodies[i] = WorldBodySnapshot.Read(ref reader);
        float time = reader.Remaining > 0 ? reader.ReadSingle() : float.NaN;
        if (time < 0 || float.IsInfinity(time)) throw new InvalidDataException("Invalid world sample time.");
        return new(epoch, sequence, bodies, float.IsNaN(time) ? null : time);
    }

    /// <summary>Sequences start again after their largest number.</summary>
    public static bool IsNewer(int sequence, int than) => unchecked(sequence - than) > 0;

    /// <summary>One for two that follow each other, so that a newer one may take the place of one that still waits.</summary>
    public static WorldSnapshotPacket Merge(in WorldSnapshotPacket waiting, in WorldSnapshotPacket coming)
    {
        if (waiting.SceneEpoch != coming.SceneEpoch) return coming;
        bool isInOrder = !IsNewer(waiting.Sequence, coming.Sequence);
        (WorldSnapshotPacket older, WorldSnapshotPacket newer) = isInOrder ? (waiting, coming) : (coming, waiting);
        List<WorldBodySnapshot> bodies = [.. older.Bodies];
        Dictionary<ulong, int> places = [];
        for (int i = 0; i < bodies.Count; i++) places[bodies[i].Id] = i;
        foreach (WorldBodySnapshot body in newer.Bodies)
            if (places.TryGetValue(body.Id, out int place)) bodies[place] = body;
            else bodies.Add(body);
        if (bodies.Count > ushort.MaxValue) throw new InvalidDataException("Too many pending world bodies.");
        return newer with { Bodies = [.. bodies] };
    }

    /// <summary>The same for packets with their headers.</summary>
    public static byte[] MergeEncoded(byte[] waiting, byte[] coming)
    {
        PacketReader first = new(new(waiting, PacketHeader.Size, waiting.Length - PacketHeader.Size)), second = new(new(coming, PacketHeader.Size, coming.Length - PacketHeader.Size));
        return PacketCodec.Encode(Merge(Read(ref first), Read(ref second)));
    }
}
