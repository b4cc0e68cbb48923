/*
 * Turns the parts of a player into bytes and back, for the snapshot, state and special lines
 * packets. Each Write method has a Read method that must take the same fields in the same order,
 * since nothing in the bytes names them. Rotations and limb offsets are rounded to 16 bits, while
 * the places of the body and the tails stay whole floats. Lists begin with their count, which is
 * checked against the bytes that are left. Invisible lines and scarves shrink to a single flag.
 */
namespace Vornak.Online;

// How the parts of a player stand in packets.
public readonly partial record struct PlayerSnapshotPacket
{
    /// <summary>
    /// One degree is about 182 steps, one unit of offset 1024.
    /// </summary>
    const float RotationSteps = 65535 / 360f, OffsetSteps = 1024;

    /// <summary>Least bytes of an entry: a count that promises more than has come is a lie.</summary>
    const int LimbSize = 6, TailSize = 14, RendererSize = 8, LightSize = 10, PointSize = 12, ColorSize = 4;

    /// <summary>
    /// Callers size their arrays with the result, so the check must come before it is returned. The
    /// product can't overflow: 65535 entries of 14 bytes are 917490.
    /// </summary>
    static int ReadCount(ref PacketReader reader, int entrySize)
    {
        int count = reader.ReadUInt16();
        reader.Require(count * entrySize);
        return count;
    }

    /// <summary>A full turn in 16 bits.</summary>
    public static void WriteRotation(ref PacketWriter writer, float degrees)
    {
        // The remainder keeps the sign: -90 stays -90, becomes 270 below and travels as 49151. An
        // infinite angle gives NaN here.
        float turn = degrees % 360;
        if (turn < 0) turn += 360;
        // A turn never exceeds 360, which gives 65535, so the cast can't wrap. NaN would have no
        // defined number and goes out as 0.
        writer.WriteUInt16(float.IsFinite(turn) ? (ushort)(int)MathF.Round(turn * RotationSteps) : (ushort)0);
    }

    /// <summary>
    /// Gives 0 to 360, never a negative angle: what was written as -90 comes back as nearly 270.
    /// </summary>
    public static float ReadRotation(ref PacketReader reader) => reader.ReadUInt16() * (360 / 65535f);

    public static void WritePose(ref PacketWriter writer, PlayerSnapshotPose pose)
    {
        writer.WriteSingle(pose.X);
        writer.WriteSingle(pose.Y);
        WriteRotation(ref writer, pose.Rotation);
    }

    /// <summary>
    /// C# evaluates arguments from left to right, so their order here is the order of the bytes.
    /// The other readers that read inside a constructor call rely on this too.
    /// </summary>
    public static PlayerSnapshotPose ReadPose(ref PacketReader reader) => new(reader.ReadSingle(), reader.ReadSingle(), ReadRotation(ref reader));

    /// <summary>
    /// Six bytes: two offsets from the root and a rotation that is not relative to it. Dismembered
    /// and Burning are not written; PlayerStatePacket carries such flags.
    /// </summary>
    public static void WriteLimb(ref PacketWriter writer, PlayerSnapshotLimbState limb, PlayerSnapshotPose root)
    {
        WriteTailOffset(ref writer, limb.Body.X - root.X);
        WriteTailOffset(ref writer, limb.Body.Y - root.Y);
        WriteRotation(ref writer, limb.Body.Rotation);
    }

    /// <summary>
    /// Needs the same root that the writer used, so the body must have been read before. Both limb
    /// flags stay false.
    /// </summary>
    public static PlayerSnapshotLimbState ReadLimb(ref PacketReader reader, PlayerSnapshotPose root) =>
        new(new(root.X + ReadTailOffset(ref reader), root.Y + ReadTailOffset(ref reader), ReadRotation(ref reader)));

    /// <summary>Up to 32 units.</summary>
    public static void WriteTailOffset(ref PacketWriter writer, float value)
    {
        // 1.5 units become 1536 steps; 40 units would be 40960 and are cut to 32767, just under
        // 32. Infinity is cut likewise, but NaN passes through Clamp and is caught in the next
        // line.
        float steps = Math.Clamp(value * OffsetSteps, short.MinValue, short.MaxValue);
        writer.WriteInt16(float.IsNaN(steps) ? (short)0 : (short)MathF.Round(steps));
    }

    /// <summary>
    /// The smallest difference that survives is 1/1024 of a unit.
    /// </summary>
    public static float ReadTailOffset(ref PacketReader reader) => reader.ReadInt16() / OffsetSteps;

    public static void WriteTails(ref PacketWriter writer, PlayerSnapshotTailState[] tails)
    {
        writer.WriteUInt16((ushort)tails.Length);
        foreach (PlayerSnapshotTailState tail in tails)
        {
            writer.WriteSingle(tail.OffsetX);
            writer.WriteSingle(tail.OffsetY);
            writer.WriteSingle(tail.Rotation);
            writer.WriteBoolean(tail.Flipped);
            WriteColors(ref writer, tail.Colors);
        }
    }

    public static PlayerSnapshotTailState[] ReadTails(ref PacketReader reader)
    {
        // The least size of 14 is three floats, the flag and the byte that counts the colours. The
        // colours themselves are checked in ReadColors.
        PlayerSnapshotTailState[] tails = new PlayerSnapshotTailState[ReadCount(ref reader, TailSize)];
        for (int i = 0; i < tails.Length; i++)
            tails[i] = new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadBoolean(), ReadColors(ref reader));
        return tails;
    }

    internal static void WriteColors(ref PacketWriter writer, Color32[] colors)
    {
        writer.WriteByte((byte)colors.Length);
        foreach (Color32 color in colors) WriteColor(ref writer, color);
    }

    internal static Color32[] ReadColors(ref PacketReader reader)
    {
        int count = reader.ReadByte();
        // Checked before the array is made; at most 255 colours, 1020 bytes.
        reader.Require(count * ColorSize);
        Color32[] colors = new Color32[count];
        for (int i = 0; i < count; i++) colors[i] = ReadColor(ref reader);
        return colors;
    }

    public static void WriteColor(ref PacketWriter writer, Color32 value) => writer.WriteBytes([value.R, value.G, value.B, value.A]);

    public static Color32 ReadColor(ref PacketReader reader) => new(reader.ReadByte(), reader.ReadByte(), reader.ReadByte(), reader.ReadByte());

    public static void WriteLine(ref PacketWriter writer, PlayerSnapshotLineState line)
    {
        writer.WriteBoolean(line.Visible);
        // A hidden line is one byte; its colours, widths and points are lost.
        if (!line.Visible) return;
        writer.WriteByte((byte)line.Points.Length);
        writer.WriteBoolean(line.UsesWorldSpace);
        WriteColor(ref writer, line.StartColor);
        WriteColor(ref writer, line.EndColor);
        writer.WriteSingle(line.StartWidth);
        writer.WriteSingle(line.EndWidth);
        foreach (Vector3 point in line.Points)
        {
            writer.WriteSingle(point.X);
            writer.WriteSingle(point.Y);
            writer.WriteSingle(point.Z);
        }
    }

    public static PlayerSnapshotLineState ReadLine(ref PacketReader reader)
    {
        if (!reader.ReadBoolean()) return PlayerSnapshotLineState.Hidden;
        // The count stands before the other fields on the wire, so it must be read first. Being
        // one byte, it can ask for no more than 255 points, even before the check below.
        Vector3[] points = new Vector3[reader.ReadByte()];
        // The line holds a reference to the still empty array, so the points filled in afterwards
        // are seen through it.
        PlayerSnapshotLineState line =
            new(true, reader.ReadBoolean(), ReadColor(ref reader), ReadColor(ref reader), reader.ReadSingle(), reader.ReadSingle(), points);
        reader.Require(points.Length * PointSize);
        for (int i = 0; i < points.Length; i++) points[i] = new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
        return line;
    }

    public static void WriteScarf(ref PacketWriter writer, PlayerSnapshotScarfState scarf)
    {
        writer.WriteBoolean(scarf.Visible);
        // The colours of an invisible scarf don't travel; the reader returns the default, whose
        // Visible is false.
        if (!scarf.Visible) return;
        WriteColor(ref writer, scarf.StartColor);
        WriteColor(ref writer, scarf.EndColor);
    }

    public static PlayerSnapshotScarfState ReadScarf(ref PacketReader reader) =>
        reader.ReadBoolean() ? new(true, ReadColor(ref reader), ReadColor(ref reader)) : default;

    public static void WriteVisualState(ref PacketWriter writer, PlayerSnapshotVisualState state)
    {
        // Renderers, lights and faces follow one another, each list with its own 16-bit count.
        writer.WriteUInt16((ushort)state.Renderers.Length);
        foreach (PlayerSnapshotRendererState renderer in state.Renderers)
        {
            writer.WriteBinaryString(renderer.Path);
            writer.WriteBoolean(renderer.Visible);
            WriteColor(ref writer, renderer.Color);
            writer.WriteBoolean(renderer.FlipX);
            writer.WriteBoolean(renderer.FlipY);
        }
        writer.WriteUInt16((ushort)state.Lights.Length);
        foreach (PlayerSnapshotLightState light in state.Lights)
        {
            writer.WriteBinaryString(light.Path);
            writer.WriteBoolean(light.Visible);
            writer.WriteSingle(light.Intensity);
            WriteColor(ref writer, light.Color);
        }
        writer.WriteUInt16((ushort)state.FacialExpressions.Length);
        writer.WriteBytes(state.FacialExpressions);
    }

    public static PlayerSnapshotVisualState ReadVisualState(ref PacketReader reader)
    {
        // The least size of 8 is two flips, a flag, four bytes of colour and one byte left for the
        // path.
        PlayerSnapshotRendererState[] renderers = new PlayerSnapshotRendererState[ReadCount(ref reader, RendererSize)];
        for (int i = 0; i < renderers.Length; i++)
        {
            // Read into locals because the colour comes before the flips on the wire but after
            // them in the constructor.
            string path = reader.ReadBinaryString();
            bool visible = reader.ReadBoolean();
            Color32 color = ReadColor(ref reader);
            renderers[i] = new(path, visible, reader.ReadBoolean(), reader.ReadBoolean(), color);
        }
        // The least size of 10 is a flag, a float, four bytes of colour and one byte left for the
        // path.
        PlayerSnapshotLightState[] lights = new PlayerSnapshotLightState[ReadCount(ref reader, LightSize)];
        for (int i = 0; i < lights.Length; i++)
            lights[i] = new(reader.ReadBinaryString(), reader.ReadBoolean(), reader.ReadSingle(), ReadColor(ref reader));
        // The inner read takes the count first, then that many bytes are taken as they are.
        return new(renderers, lights, reader.ReadBytes(reader.ReadUInt16()));
    }
}
