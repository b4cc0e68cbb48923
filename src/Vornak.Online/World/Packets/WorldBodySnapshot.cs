/*
 * Packs one body into a record whose length depends on its flags. Write puts out the id and a flag
 * byte, then only the fields that the flags call for; Read takes them back in the same order, so
 * the two must change together. WireEquals runs Write on two snapshots and compares the bytes, so
 * a field that isn't sent can't make them differ. Read lets numbers through unchecked, and
 * IsFinite judges them afterwards.
 */
using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>A body of the level as the host has it. Of one that is gone only <see cref="Id"/> and <see cref="Destroyed"/> count.</summary>
public readonly record struct WorldBodySnapshot
{
    /// <summary>What a body takes that is gone; all others take more.</summary>
    public const int LeastBytes = 9;

    /// <summary>
    /// Every optional part at once: id 8, flags 2, crate 1, position 8, rotation 4, velocity 8,
    /// spin 4, target 8, gravity 4, vehicle 8, weapon 12. A new field in Write must be added here,
    /// as scratch is sized for two such records.
    /// </summary>
    const int MostBytes = 67;

    // Used by the main thread alone.
    static PacketWriter scratch = new(2 * MostBytes);

    public ulong Id { get; init; }
    public bool Destroyed { get; init; }

    public bool IsCrate { get; init; }

    /// <summary>0 for what nobody can make anew.</summary>
    public byte CratePrefabId { get; init; }

    public Vector2 Position { get; init; }
    public Vector2 Velocity { get; init; }

    /// <summary>Degrees.</summary>
    public float Rotation { get; init; }
    public float AngularVelocity { get; init; }
    public float GravityScale { get; init; }

    /// <summary>Where a door or a mover is heading.</summary>
    public Vector2? MechanismTarget { get; init; }

    public BodyConstraints Constraints { get; init; }
    public BodyType BodyType { get; init; }
    public bool Simulated { get; init; }
    public bool Awake { get; init; }

    /// <summary>A railing or a fence, and whether it still hangs on something.</summary>
    public bool SafetyRailing { get; init; }
    public bool SafetyRailingAttached { get; init; }

    public bool IsVehiclePart { get; init; }
    public float VehiclePartHealth { get; init; }
    public float VehicleHealth { get; init; }
    public bool VehicleEngineDisabled { get; init; }
    public bool VehicleJointAttached { get; init; }

    public bool IsDroppedWeapon { get; init; }
    public ulong WeaponId { get; init; }
    public int Ammo { get; init; }

    /// <summary>
    /// A missing target counts as zero, so it doesn't make the record fail.
    /// </summary>
    public bool IsFinite => Maths.IsFinite(Position) && Maths.IsFinite(Velocity) && Maths.IsFinite(MechanismTarget ?? default)
        && float.IsFinite(Rotation) && float.IsFinite(AngularVelocity) && float.IsFinite(GravityScale)
        && float.IsFinite(VehiclePartHealth) && float.IsFinite(VehicleHealth);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteUInt64(Id);
        // The order of these arguments is the wire format: Destroyed is bit 0 and
        // SafetyRailingAttached bit 7, and Read asks for them by those numbers. All eight bits are
        // taken.
        writer.WriteByte(Bits(Destroyed, IsDroppedWeapon, IsCrate, MechanismTarget != null, Simulated, Awake, SafetyRailing, SafetyRailingAttached));
        if (Destroyed) return;
        // Bits 0 to 2 hold the vehicle flags, 3 and 4 the body type, 5 to 7 the constraints. A
        // vehicle part with its joint attached gives 5; body type 1 adds 8 and constraints 4 add
        // 128, so 141 is sent. Read gets back 141 >> 3 & 3 = 1 and 141 >> 5 = 4. Constraints above
        // 7 would not fit.
        writer.WriteByte((byte)(Bits(IsVehiclePart, VehicleEngineDisabled, VehicleJointAttached) | ((int)BodyType & 3) << 3 | (int)Constraints << 5));
        if (IsCrate) writer.WriteByte(CratePrefabId);
        writer.WriteVector(Position);
        writer.WriteSingle(Rotation);
        writer.WriteVector(Velocity);
        writer.WriteSingle(AngularVelocity);
        if (MechanismTarget is { } target) writer.WriteVector(target);
        writer.WriteSingle(GravityScale);
        if (IsVehiclePart)
        {
            writer.WriteSingle(VehiclePartHealth);
            writer.WriteSingle(VehicleHealth);
        }
        if (!IsDroppedWeapon) return;
        writer.WriteUInt64(WeaponId);
        writer.WriteInt32(Ammo);
    }

    /// <summary>Numbers that are not finite are read too: they cost only this one record.</summary>
    public static WorldBodySnapshot Read(ref PacketReader reader)
    {
        ulong id = reader.ReadUInt64();
        byte first = reader.ReadByte();
        if (Has(first, 0)) return new() { Id = id, Destroyed = true };
        byte second = reader.ReadByte();
        bool isDroppedWeapon = Has(first, 1), isCrate = Has(first, 2), isVehiclePart = Has(second, 0);
        // Initializers run from top to bottom, and many of them move the reader on. Their order
        // must stay that of Write, or all later fields take the wrong bytes.
        return new()
        {
            Id = id,
            IsDroppedWeapon = isDroppedWeapon,
            IsCrate = isCrate,
            Simulated = Has(first, 4),
            Awake = Has(first, 5),
            SafetyRailing = Has(first, 6),
            SafetyRailingAttached = Has(first, 7),
            IsVehiclePart = isVehiclePart,
            VehicleEngineDisabled = isVehiclePart && Has(second, 1),
            VehicleJointAttached = isVehiclePart && Has(second, 2),
            BodyType = (BodyType)(second >> 3 & 3),
            Constraints = (BodyConstraints)(second >> 5),
            CratePrefabId = isCrate ? reader.ReadByte() : (byte)0,
            Position = ReadVector(ref reader),
            Rotation = reader.ReadSingle(),
            Velocity = ReadVector(ref reader),
            AngularVelocity = reader.ReadSingle(),
            MechanismTarget = Has(first, 3) ? ReadVector(ref reader) : null,
            GravityScale = reader.ReadSingle(),
            VehiclePartHealth = isVehiclePart ? reader.ReadSingle() : 0,
            VehicleHealth = isVehiclePart ? reader.ReadSingle() : 0,
            WeaponId = isDroppedWeapon ? reader.ReadUInt64() : 0,
            Ammo = isDroppedWeapon ? reader.ReadInt32() : 0
        };
    }

    static Vector2 ReadVector(ref PacketReader reader) => new(reader.ReadSingle(), reader.ReadSingle());

    static bool Has(byte flags, int bit) => (flags >> bit & 1) != 0;

    /// <summary>
    /// The flag at index i becomes bit i, so (false, true, false, true) gives 2 + 8 = 10. More than
    /// eight flags would be cut off by the cast.
    /// </summary>
    static byte Bits(params ReadOnlySpan<bool> flags)
    {
        int bits = 0;
        for (int i = 0; i < flags.Length; i++)
            if (flags[i]) bits |= 1 << i;
        return (byte)bits;
    }

    /// <summary>Others would get the same bytes.</summary>
    public bool WireEquals(in WorldBodySnapshot other)
    {
        if (Id != other.Id) return false;
        // Starting at 0 reuses the buffer. The second record is written right behind the first,
        // and length marks where they meet.
        scratch.length = 0;
        Write(ref scratch);
        int length = scratch.length;
        other.Write(ref scratch);
        return scratch.data.AsSpan(0, length).SequenceEqual(scratch.data.AsSpan(length, scratch.length - length));
    }
}
