/*
 * Carries the state of the level as one whole packet: gravity, weather, enemy counts, and lists of
 * buttons, drones, lamps and zones. Write and Read go through the fields in the same order, and
 * each list starts with a 16-bit count that Counted writes and ReadAll reads. ContentEquals tells
 * whether two packets say the same, which the record's own equality can't do for arrays.
 */
namespace Vornak.Online;

/// <param name="Active">It can still be pressed.</param>
/// <param name="Activations">How often it was, since the scene began.</param>
public readonly record struct EnvironmentButtonState(ulong Id, bool Active, uint Activations);

/// <param name="Intensity">While it is lit.</param>
public readonly record struct EnvironmentLampPowerState(ulong Id, bool Powered, float Intensity, Color32 Color);

/// <summary>What holds for the whole level, as the host has it. The numbers of enemies are negative where there is no mission.</summary>
public readonly record struct WorldEnvironmentPacket(
    int SceneEpoch, Vector2 Gravity, EnvironmentButtonState[] Buttons, ulong[] DestroyedDroneIds, float RainIntensity, float SnowIntensity, float FogIntensity,
    int EnemyKills, int EnemyTotal, EnvironmentLampPowerState[] LampPower, ulong[] DisabledNoPvpZones) : IGamePacket
{
    public PacketType Type => PacketType.WorldEnvironment;
    public DeliverySettings Settings => new(Reliable: true, Replaceable: false, Priority: false, Compress: false);

    /// <summary>
    /// A record compares arrays by reference. Borrowing the other's arrays makes == look at the
    /// plain values alone, the scene epoch among them; the lists are then compared item by item.
    /// The same ids in another order therefore count as a change.
    /// </summary>
    public bool ContentEquals(in WorldEnvironmentPacket other) =>
        this with { Buttons = other.Buttons, DestroyedDroneIds = other.DestroyedDroneIds, LampPower = other.LampPower, DisabledNoPvpZones = other.DisabledNoPvpZones } == other
        && Buttons.AsSpan().SequenceEqual(other.Buttons) && DestroyedDroneIds.AsSpan().SequenceEqual(other.DestroyedDroneIds)
        && LampPower.AsSpan().SequenceEqual(other.LampPower) && DisabledNoPvpZones.AsSpan().SequenceEqual(other.DisabledNoPvpZones);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt32(SceneEpoch);
        writer.WriteVector(Gravity);
        foreach (EnvironmentButtonState button in Counted(ref writer, Buttons))
        {
            writer.WriteUInt64(button.Id);
            writer.WriteBoolean(button.Active);
            writer.WriteUInt32(button.Activations);
        }
        foreach (ulong drone in Counted(ref writer, DestroyedDroneIds)) writer.WriteUInt64(drone);
        writer.WriteSingle(RainIntensity);
        writer.WriteSingle(SnowIntensity);
        writer.WriteSingle(FogIntensity);
        writer.WriteInt32(EnemyKills);
        writer.WriteInt32(EnemyTotal);
        foreach (EnvironmentLampPowerState lamp in Counted(ref writer, LampPower))
        {
            writer.WriteUInt64(lamp.Id);
            writer.WriteBoolean(lamp.Powered);
            writer.WriteSingle(lamp.Intensity);
            PlayerSnapshotPacket.WriteColor(ref writer, lamp.Color);
        }
        foreach (ulong zone in Counted(ref writer, DisabledNoPvpZones)) writer.WriteUInt64(zone);
    }

    /// <summary>
    /// Writes the count and returns just as many items, so the two agree even when a list is too
    /// long: of 70000 items, 65535 are counted and sent. In a foreach it runs once, before the
    /// first item.
    /// </summary>
    static ReadOnlySpan<T> Counted<T>(ref PacketWriter writer, T[] all)
    {
        int count = Math.Min(all.Length, ushort.MaxValue);
        writer.WriteUInt16((ushort)count);
        return all.AsSpan(0, count);
    }

    /// <summary>
    /// Arguments are evaluated from left to right, so the order of the constructor's parameters is
    /// also the order on the wire. The sizes are sums of the fields: a button takes 8 + 1 + 4 = 13,
    /// a lamp 8 + 1 + 4 and 4 for its colour. A packet that ends before the zones gives an empty
    /// list.
    /// </summary>
    public static WorldEnvironmentPacket Read(ref PacketReader reader) => new(
        reader.ReadInt32(), reader.ReadVector(),
        ReadAll(ref reader, 13, static (ref r) => new EnvironmentButtonState(r.ReadUInt64(), r.ReadBoolean(), r.ReadUInt32())),
        ReadAll(ref reader, 8, static (ref r) => r.ReadUInt64()),
        reader.ReadFinite(), reader.ReadFinite(), reader.ReadFinite(), reader.ReadInt32(), reader.ReadInt32(),
        ReadAll(ref reader, 17, static (ref r) => new EnvironmentLampPowerState(r.ReadUInt64(), r.ReadBoolean(), r.ReadSingle(), PlayerSnapshotPacket.ReadColor(ref r))),
        reader.Remaining > 0 ? ReadAll(ref reader, 8, static (ref r) => r.ReadUInt64()) : []);

    /// <summary>
    /// Func can't pass its argument by ref, and each read has to move the caller's reader on.
    /// </summary>
    delegate T Reading<T>(ref PacketReader reader);

    /// <param name="size">Of each, in bytes: a count that can't be true makes no room.</param>
    static T[] ReadAll<T>(ref PacketReader reader, int size, Reading<T> read)
    {
        int count = reader.ReadUInt16();
        // This must come before the array is made. The product can't overflow: 65535 items of 17
        // bytes are 1114095.
        reader.Require(count * size);
        T[] all = new T[count];
        for (int i = 0; i < count; i++) all[i] = read(ref reader);
        return all;
    }
}
