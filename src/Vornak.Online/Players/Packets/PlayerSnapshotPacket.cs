/*
 * Holds one moment of a player's movement and turns it into bytes and back. Write packs the
 * yes-or-no values into one byte of flags, which also tells Read which optional blocks follow:
 * vehicle, disguise, mechanism. The body is written before the limbs, because they are stored as
 * offsets from it. Read refuses disguise and mechanism values that make no sense by throwing
 * InvalidDataException. A change to the order in one of the two methods must be made in the other.
 */
namespace Vornak.Online;

/// <summary>Where a player's body and all its parts are, 50 times a second.</summary>
/// <param name="InVehicle">The body then always faces right.</param>
/// <param name="HeadRotation">Degrees from the body, or from the vehicle.</param>
/// <param name="FeetOffsetY">Not a number without a disguise.</param>
/// <param name="MechanismId">Of what moves below the feet; 0 for none.</param>
/// <param name="MechanismOffsetX">Both offsets lead from there to the body.</param>
public readonly partial record struct PlayerSnapshotPacket(
    int Sequence, bool InVehicle, ulong VehicleId, bool IsVehicleDriver, byte EntityState, bool IsRight, bool IsActive, float HeadRotation,
    PlayerSnapshotPose Body, PlayerSnapshotPose ArmsTransform, PlayerSnapshotPose GunTransform, PlayerSnapshotPose GunAnimationTransform,
    PlayerSnapshotLimbState[] Limbs, PlayerSnapshotTailState[] TailBases, PlayerSnapshotTailState[] Tails, float FeetOffsetY,
    PlayerSnapshotPose? DisguisePose, ulong MechanismId, float MechanismOffsetX, float MechanismOffsetY, bool Grounded) : IGamePacket
{
    /// <summary>
    /// The limit holds in both directions and is checked only when reading.
    /// </summary>
    const float MostFeetOffset = 50;

    /// <summary>
    /// The numbers are the bits on the wire, so changing one changes the format. Read doesn't look
    /// at bit 64.
    /// </summary>
    [Flags]
    enum Flags : byte { InVehicle = 1, IsDriver = 2, IsRight = 4, Grounded = 8, IsActive = 16, IsDisguised = 32, HasMechanism = 128 }

    /// <summary>
    /// Replaces the property that the record would make itself, so the rule holds however the
    /// packet is built, by the game or by Read.
    /// </summary>
    public bool IsRight { get; } = InVehicle || IsRight;
    /// <summary>
    /// Whatever offset the caller passes is dropped without a disguise, so NaN can serve as the
    /// mark for none.
    /// </summary>
    public float FeetOffsetY { get; } = DisguisePose == null ? float.NaN : FeetOffsetY;

    /// <summary>A driver holds the brake. It follows all the rest, where those who don't know it look no further.</summary>
    public bool Brakes { get; init; }

    public PacketType Type => PacketType.PlayerSnapshot;
    /// <summary>
    /// Each snapshot is complete in itself, so the next one makes up for a lost one.
    /// </summary>
    public DeliverySettings Settings => new(Reliable: false, Replaceable: true, Priority: true, Compress: false);

    public void Write(ref PacketWriter writer) => WriteTypedState(ref writer);

    void WriteTypedState(ref PacketWriter writer)
    {
        writer.WriteInt32(Sequence);
        // In a vehicle the IsRight bit is left out. Read then passes false, and the property turns
        // it into true again.
        Flags flags = (InVehicle ? Flags.InVehicle : IsRight ? Flags.IsRight : 0) | (IsVehicleDriver ? Flags.IsDriver : 0)
            | (Grounded ? Flags.Grounded : 0) | (IsActive ? Flags.IsActive : 0)
            | (DisguisePose != null ? Flags.IsDisguised : 0) | (MechanismId != 0 ? Flags.HasMechanism : 0);
        writer.WriteByte((byte)flags);
        if (InVehicle) writer.WriteUInt64(VehicleId);
        writer.WriteByte(EntityState);
        WriteRotation(ref writer, HeadRotation);
        WritePose(ref writer, Body);
        writer.WriteUInt16((ushort)Limbs.Length);
        // Uses the unrounded Body; its X and Y travel as whole floats, so the reader adds the
        // offsets to the same place.
        foreach (PlayerSnapshotLimbState limb in Limbs) WriteLimb(ref writer, limb, Body);
        WriteTails(ref writer, TailBases);
        WriteTails(ref writer, Tails);
        WritePose(ref writer, ArmsTransform);
        WritePose(ref writer, GunTransform);
        WritePose(ref writer, GunAnimationTransform);
        if (DisguisePose is { } disguise)
        {
            writer.WriteSingle(FeetOffsetY);
            WritePose(ref writer, disguise);
        }
        if (MechanismId != 0)
        {
            writer.WriteUInt64(MechanismId);
            writer.WriteSingle(MechanismOffsetX);
            writer.WriteSingle(MechanismOffsetY);
        }
        // Written only when true, as a missing byte already means false. Anything added behind it
        // would be read as the brake whenever this byte is left out.
        if (Brakes) writer.WriteBoolean(true);
    }

    public static PlayerSnapshotPacket Read(ref PacketReader reader)
    {
        int sequence = reader.ReadInt32();
        Flags flags = (Flags)reader.ReadByte();
        bool inVehicle = flags.HasFlag(Flags.InVehicle);
        ulong vehicle = inVehicle ? reader.ReadUInt64() : 0;
        byte state = reader.ReadByte();
        float headRotation = ReadRotation(ref reader);
        PlayerSnapshotPose body = ReadPose(ref reader);
        PlayerSnapshotLimbState[] limbs = new PlayerSnapshotLimbState[ReadCount(ref reader, LimbSize)];
        // The body must be known by now, since every limb is an offset from it.
        for (int i = 0; i < limbs.Length; i++) limbs[i] = ReadLimb(ref reader, body);
        PlayerSnapshotTailState[] tailBases = ReadTails(ref reader), tails = ReadTails(ref reader);
        PlayerSnapshotPose arms = ReadPose(ref reader), gun = ReadPose(ref reader), gunAnimation = ReadPose(ref reader);

        float feetOffset = float.NaN;
        PlayerSnapshotPose? disguise = null;
        if (flags.HasFlag(Flags.IsDisguised))
        {
            feetOffset = reader.ReadSingle();
            // The negated comparison also refuses NaN, for which every comparison is false;
            // exactly 50 and -50 pass.
            if (!(MathF.Abs(feetOffset) <= MostFeetOffset)) throw new InvalidDataException("Invalid player feet offset.");
            disguise = ReadPose(ref reader);
            // Only X and Y can fail here, because a rotation read from 16 bits is always finite.
            if (!disguise.Value.IsFinite) throw new InvalidDataException("Invalid disguise position.");
        }
        ulong mechanism = 0;
        float offsetX = 0, offsetY = 0;
        if (flags.HasFlag(Flags.HasMechanism))
        {
            (mechanism, offsetX, offsetY) = (reader.ReadUInt64(), reader.ReadSingle(), reader.ReadSingle());
            // A set flag promises a real id, and a player in a vehicle can't stand on a mechanism
            // too. So a sender must leave MechanismId at 0 while InVehicle is set, or the whole
            // packet is refused.
            if (mechanism == 0 || inVehicle || !float.IsFinite(offsetX) || !float.IsFinite(offsetY))
                throw new InvalidDataException("Invalid player mechanism offset.");
        }
        // The initializer runs after the arguments, when everything else has been read; a byte
        // still left is the brake.
        return new(sequence, inVehicle, vehicle, flags.HasFlag(Flags.IsDriver), state, flags.HasFlag(Flags.IsRight), flags.HasFlag(Flags.IsActive),
            headRotation, body, arms, gun, gunAnimation, limbs, tailBases, tails, feetOffset, disguise, mechanism, offsetX, offsetY,
            flags.HasFlag(Flags.Grounded)) { Brakes = reader.Remaining > 0 && reader.ReadBoolean() };
    }
}
