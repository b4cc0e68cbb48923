namespace Vornak.Online;

/// <summary>What everybody sees and hears of a shot.</summary>
/// <param name="Up">The weapon's: pellets stray along it.</param>
/// <param name="WeaponSprite">The weapon's name.</param>
/// <param name="TargetPeerIds">Players whom it wounded.</param>
/// <param name="SpreadSeed">Gives the way of each pellet; 0 for none that strays.</param>
/// <param name="ExactDirections">Of the first pellets, if known.</param>
public readonly record struct ShotVisualPacket(
    Vector2 Origin, Vector2 Direction, Vector2 Up, string WeaponSprite, bool IsNpcShot, ushort[] TargetPeerIds, int SpreadSeed,
    Vector2[] ExactDirections, string[] DestroyedLampIds) : IGamePacket
{
    public PacketType Type => PacketType.ShotVisual;
    public DeliverySettings Settings => DeliverySettings.Default;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteVector(Origin);
        writer.WriteVector(Direction);
        writer.WriteVector(Up);
        writer.WriteBinaryString(WeaponSprite);
        writer.WriteBoolean(IsNpcShot);
        ReadOnlySpan<ushort> targets = TargetPeerIds.AsSpan(0, Math.Min(TargetPeerIds.Length, ushort.MaxValue));
        writer.WriteUInt16((ushort)targets.Length);
        foreach (ushort peer in targets) writer.WriteUInt16(peer);
        writer.WriteInt32(SpreadSeed);
        ReadOnlySpan<Vector2> directions = ExactDirections.AsSpan(0, Math.Min(ExactDirections.Length, byte.MaxValue));
        writer.WriteByte((byte)directions.Length);
        foreach (Vector2 direction in directions) writer.WriteVector(direction);
        ReadOnlySpan<string> lamps = DestroyedLampIds.AsSpan(0, Math.Min(DestroyedLampIds.Length, byte.MaxValue));
        writer.WriteByte((byte)lamps.Length);
        foreach (string lamp in lamps) writer.WriteBinaryString(lamp);
    }

    /// <summary>Short packets end after any field from the weapon on.</summary>
    public static ShotVisualPacket Read(ref PacketReader reader)
    {
        Vector2 origin = reader.ReadVector(), direction = reader.ReadVector(), up = reader.ReadVector();
        string weapon = reader.ReadBinaryString();
        bool isNpc = reader.Remaining > 0 && reader.ReadBoolean();
        ushort[] targets = [];
        if (reader.Remaining > 1)
        {
            int count = reader.ReadUInt16();
            reader.Require(2 * count);
            targets = new ushort[count];
            for (int i = 0; i < count; i++) targets[i] = reader.ReadUInt16();
        }
        int seed = reader.Remaining > 3 ? reader.ReadInt32() : 0;
        Vector2[] directions = reader.Remaining > 0 ? new Vector2[reader.ReadByte()] : [];
        for (int i = 0; i < directions.Length; i++) directions[i] = reader.ReadVector();
        string[] lamps = reader.Remaining > 0 ? new string[reader.ReadByte()] : [];
        for (int i = 0; i < lamps.Length; i++) lamps[i] = reader.ReadBinaryString();
        return new(origin, direction, up, weapon, isNpc, targets, seed, directions, lamps);
    }
}

/// <summary>The cracks that an explosion leaves in the wall behind it and in the ground below, the same for all.</summary>
public readonly record struct ExplosionTrace(
    bool HasBackgroundCrack, float BackgroundCrackRotation, bool BackgroundCrackFlipX, bool BackgroundCrackFlipY,
    bool HasFloorCrack, Vector2 FloorCrackPosition, bool FloorCrackFlipX);

/// <summary>A rocket or a grenade has exploded. What it does to others depends on this word.</summary>
/// <param name="WeaponSpriteId">Of what fired it.</param>
public readonly record struct ProjectileImpactPacket(Vector2 Position, string WeaponSpriteId, ExplosionTrace Trace) : IGamePacket
{
    public PacketType Type => PacketType.ProjectileImpact;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteVector(Position);
        writer.WriteBinaryString(WeaponSpriteId);
        writer.WriteBoolean(Trace.HasBackgroundCrack);
        writer.WriteSingle(Trace.BackgroundCrackRotation);
        writer.WriteBoolean(Trace.BackgroundCrackFlipX);
        writer.WriteBoolean(Trace.BackgroundCrackFlipY);
        writer.WriteBoolean(Trace.HasFloorCrack);
        writer.WriteVector(Trace.FloorCrackPosition);
        writer.WriteBoolean(Trace.FloorCrackFlipX);
    }

    /// <summary>Without traces it ends after the weapon.</summary>
    public static ProjectileImpactPacket Read(ref PacketReader reader) => new(reader.ReadVector(), reader.ReadBinaryString(), reader.Remaining == 0 ? default
        : new(reader.ReadBoolean(), reader.ReadFinite(), reader.ReadBoolean(), reader.ReadBoolean(), reader.ReadBoolean(), reader.ReadVector(), reader.ReadBoolean()));
}

/// <summary>A web was spat from there.</summary>
public readonly record struct VelvetWebPacket(Vector2 Position, Vector2 Direction) : IGamePacket
{
    public PacketType Type => PacketType.VelvetWeb;
    public DeliverySettings Settings => DeliverySettings.Default;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteVector(Position);
        writer.WriteVector(Direction);
    }

    public static VelvetWebPacket Read(ref PacketReader reader) => new(reader.ReadVector(), reader.ReadVector());
}

/// <summary>A magazine falls from the sender's weapon, or a casing flies out of it.</summary>
public readonly record struct ReloadEffectPacket(bool Mag) : IGamePacket
{
    public PacketType Type => PacketType.ReloadEffect;
    public DeliverySettings Settings => DeliverySettings.Default;
    public void Write(ref PacketWriter writer) => writer.WriteBoolean(Mag);
    public static ReloadEffectPacket Read(ref PacketReader reader) => new(reader.ReadBoolean());
}

/// <summary>A sound of the sender's body.</summary>
/// <param name="Volume">64 is the sound's own, and so for the pitch.</param>
public readonly record struct PlayerSoundPacket(uint SoundId, Vector2 Position, byte Volume, byte Pitch) : IGamePacket
{
    public PacketType Type => PacketType.PlayerSound;
    public DeliverySettings Settings => DeliverySettings.Default;

    public static byte Share(float played) => (byte)Math.Clamp(MathF.Round(played * 64), 0, 255);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt32(SoundId);
        writer.WriteVector(Position);
        writer.WriteByte(Volume);
        writer.WriteByte(Pitch);
    }

    public static PlayerSoundPacket Read(ref PacketReader reader) => new(reader.ReadUInt32(), reader.ReadVector(), reader.ReadByte(), reader.ReadByte());
}
