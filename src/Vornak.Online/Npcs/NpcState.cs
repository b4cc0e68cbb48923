using static Vornak.Online.PlayerSnapshotPacket;

namespace Vornak.Online;

/// <summary>What the host has told last of an NPC. The lists are used again.</summary>
sealed class NpcState(ulong id)
{
    public ulong Id => id;

    /// <summary>The number of the last snapshot that told of it.</summary>
    public int Sequence;

    /// <summary>Who it is. Empty until the host has said so, which he does once a second.</summary>
    public string RootName = "", CharacterName = "", SpeciesName = "";

    public bool Active, IsRight, IsAlive, Grounded, IsInWater, NoLegs, DeHeaded;
    public EntityState CurrentState;
    public RagdollState ControlState;
    public float Health, Stamina, BurnIntensity, Alertness;

    /// <summary>Which things that the body loses with its life are still there.</summary>
    public bool[] DeathObjects = [];
    public PlayerSnapshotPose Body, Arms, Gun, GunAnimation;
    public (ulong Id, PlayerSnapshotPose Pose)[] RigBodies = [];

    /// <summary>Empty for those who are far away, like the tails.</summary>
    public PlayerSnapshotLimbState[] Limbs = [];
    public PlayerSnapshotPose[] TailBases = [], Tails = [];

    /// <summary>Below 0 for bare hands.</summary>
    public int WeaponSlot, WeaponAmmo;

    /// <summary>Hashes of their names.</summary>
    public ulong[] Weapons = [];
    public PlayerSnapshotLineState Laser;

    /// <summary>These come in packets of their own.</summary>
    public BulletHole[] Holes = [];

    /// <summary>Whether the following came with the last record. They keep what came before.</summary>
    public bool HasVisuals;
    public (bool Active, bool Enabled, Color32 Color)[] Renderers = [];
    public (bool Active, bool Enabled, float Intensity, Color32 Color)[] Lights = [];
    public byte[] Faces = [];

    /// <summary>The rest of a record, behind its id.</summary>
    public void Read(ref PacketReader reader)
    {
        if (reader.ReadBoolean()) (RootName, CharacterName, SpeciesName) = (reader.ReadBinaryString(), reader.ReadBinaryString(), reader.ReadBinaryString());
        (Active, IsRight) = (reader.ReadBoolean(), reader.ReadBoolean());
        (CurrentState, ControlState) = ((EntityState)Math.Clamp(reader.ReadInt32(), 0, 2), (RagdollState)Math.Clamp(reader.ReadInt32(), 0, 2));
        (Health, Stamina) = (reader.ReadFinite(), reader.ReadFinite());
        (IsAlive, Grounded, IsInWater, NoLegs, DeHeaded) = (reader.ReadBoolean(), reader.ReadBoolean(), reader.ReadBoolean(), reader.ReadBoolean(), reader.ReadBoolean());
        (BurnIntensity, Alertness) = (reader.ReadFinite(), reader.ReadFinite());
        for (int i = 0, count = ReadCount(ref reader, ref DeathObjects, 1); i < count; i++) DeathObjects[i] = reader.ReadBoolean();
        (Body, Arms) = (ReadPose(ref reader), ReadPose(ref reader));
        for (int i = 0, count = ReadCount(ref reader, ref RigBodies, 18); i < count; i++) RigBodies[i] = (reader.ReadUInt64(), ReadPose(ref reader));
        for (int i = 0, count = ReadCount(ref reader, ref Limbs, 13); i < count; i++)
        {
            ReadLimbPose(ref reader, Body);
            PlayerSnapshotPose shown = ReadLimbPose(ref reader, Body);
            byte flags = reader.ReadByte();
            Limbs[i] = new(shown, Dismembered: (flags & 1) != 0, Burning: (flags & 2) != 0);
        }
        ReadPoses(ref reader, ref TailBases);
        ReadPoses(ref reader, ref Tails);
        (Gun, GunAnimation) = (ReadPose(ref reader), ReadPose(ref reader));
        ReadPose(ref reader);
        (WeaponSlot, WeaponAmmo) = (reader.ReadInt32(), reader.ReadInt32());
        for (int i = 0, count = ReadCount(ref reader, ref Weapons, 8); i < count; i++) Weapons[i] = reader.ReadUInt64();
        Laser = ReadLaser(ref reader);
        HasVisuals = reader.ReadBoolean();
        if (HasVisuals) ReadVisuals(ref reader);
    }

    void ReadVisuals(ref PacketReader reader)
    {
        for (int i = 0, count = ReadCount(ref reader, ref Renderers, 5); i < count; i++)
        {
            byte flags = reader.ReadByte();
            Renderers[i] = ((flags & 1) != 0, (flags & 2) != 0, ReadColor(ref reader));
        }
        // Particle systems: they belong to what happens to the body, which everybody sees for himself.
        reader.ReadBytes(reader.ReadUInt16());
        for (int i = 0, count = ReadCount(ref reader, ref Lights, 9); i < count; i++)
        {
            byte flags = reader.ReadByte();
            Lights[i] = ((flags & 1) != 0, (flags & 2) != 0, reader.ReadFinite(), ReadColor(ref reader));
        }
        for (int i = 0, count = ReadCount(ref reader, ref Faces, 1); i < count; i++) Faces[i] = reader.ReadByte();
    }

    /// <summary>Keeps a list that has the right length.</summary>
    static int ReadCount<T>(ref PacketReader reader, ref T[] list, int entrySize)
    {
        int count = reader.ReadUInt16();
        reader.Require(count * entrySize);
        if (list.Length != count) list = new T[count];
        return count;
    }

    static void ReadPoses(ref PacketReader reader, ref PlayerSnapshotPose[] poses)
    {
        for (int i = 0, count = ReadCount(ref reader, ref poses, 10); i < count; i++) poses[i] = ReadPose(ref reader);
    }

    // ---- What players' packets have in another form ----

    /// <summary>Steps in a unit of a limb's way from the body.</summary>
    const float OffsetSteps = 1024;

    /// <summary>Stands instead of a way that is too long for 16 bits; the place follows.</summary>
    const short FarAway = short.MinValue;

    public static void WriteLimbPose(ref PacketWriter writer, PlayerSnapshotPose pose, PlayerSnapshotPose root)
    {
        float x = MathF.Round((pose.X - root.X) * OffsetSteps), y = MathF.Round((pose.Y - root.Y) * OffsetSteps);
        if (x is > short.MinValue and <= short.MaxValue && y is >= short.MinValue and <= short.MaxValue)
        {
            writer.WriteInt16((short)x);
            writer.WriteInt16((short)y);
        }
        else
        {
            writer.WriteInt16(FarAway);
            writer.WriteSingle(pose.X);
            writer.WriteSingle(pose.Y);
        }
        WriteRotation(ref writer, pose.Rotation);
    }

    public static PlayerSnapshotPose ReadLimbPose(ref PacketReader reader, PlayerSnapshotPose root)
    {
        short x = reader.ReadInt16();
        return x == FarAway
            ? new(reader.ReadSingle(), reader.ReadSingle(), ReadRotation(ref reader))
            : new(root.X + x / OffsetSteps, root.Y + reader.ReadInt16() / OffsetSteps, ReadRotation(ref reader));
    }

    public static void WriteLaser(ref PacketWriter writer, PlayerSnapshotLineState line)
    {
        writer.WriteBoolean(line.Visible);
        if (!line.Visible) return;
        writer.WriteByte((byte)line.Points.Length);
        writer.WriteBoolean(line.UsesWorldSpace);
        foreach (Engine.Graphics.Color color in (Engine.Graphics.Color[])[line.StartColor, line.EndColor])
        {
            writer.WriteVector(new(color.R, color.G));
            writer.WriteVector(new(color.B, color.A));
        }
        writer.WriteVector(new(line.StartWidth, line.EndWidth));
        foreach (Vector3 point in line.Points)
        {
            writer.WriteVector(new(point.X, point.Y));
            writer.WriteSingle(point.Z);
        }
    }

    static PlayerSnapshotLineState ReadLaser(ref PacketReader reader)
    {
        if (!reader.ReadBoolean()) return PlayerSnapshotLineState.Hidden;
        Vector3[] points = new Vector3[reader.ReadByte()];
        bool inWorld = reader.ReadBoolean();
        Engine.Graphics.Color start = ReadFullColor(ref reader), end = ReadFullColor(ref reader);
        Vector2 widths = reader.ReadVector();
        for (int i = 0; i < points.Length; i++) points[i] = new(reader.ReadVector(), reader.ReadSingle());
        return new(true, inWorld, start, end, widths.X, widths.Y, points);
    }

    static Engine.Graphics.Color ReadFullColor(ref PacketReader reader) => new(reader.ReadFinite(), reader.ReadFinite(), reader.ReadFinite(), reader.ReadFinite());
}
