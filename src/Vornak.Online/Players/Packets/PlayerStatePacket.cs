/*
 * Carries a player's health, weapon, looks and wounds, while PlayerSnapshotPacket carries his
 * movement. Write and Read must go through the fields in the same order, which differs from that
 * of the constructor. Two large parts are optional, each behind a flag of its own: the inventory
 * ids and the visual state. Lines, scarf, visuals and colours use the methods of
 * PlayerSnapshotPacket. Tails are cut down to their colours, as their places come with the
 * snapshot.
 */
namespace Vornak.Online;

/// <summary>How a player is and what he holds, ten times a second. What seldom changes comes only now and then.</summary>
/// <param name="WeaponSlot">-1 without a weapon in the hand.</param>
/// <param name="InventorySpriteIds">One for each slot, 0 for an empty one. They travel only when <paramref name="InventoryChanged"/>.</param>
/// <param name="TailBases">Of these and the next only the colours travel.</param>
public readonly record struct PlayerStatePacket(
    bool IsAlive, byte ControlState, bool CanBeGrabbed, bool HasNoLegs, bool IsDecapitated, int WeaponSlot, int WeaponAmmo, float Health, float Stamina,
    float BurnIntensity, float SusnessMultiplier, float CharacterScale, ulong[] InventorySpriteIds, bool InventoryChanged,
    PlayerSnapshotLineState WeaponLaser, PlayerSnapshotScarfState Scarf, PlayerSnapshotVisualState? VisualState, PlayerDeathCause DeathCause,
    bool[] LimbDismembered, bool[] LimbBurning, PlayerSnapshotTailState[] TailBases, PlayerSnapshotTailState[] Tails) : IGamePacket
{
    /// <summary>More than any body has.</summary>
    const int MostSlots = 64;

    public bool IncludesVisualState => VisualState != null;

    public PacketType Type => PacketType.PlayerState;
    public DeliverySettings Settings => new(Reliable: false, Replaceable: true, Priority: true, Compress: false);

    public void Write(ref PacketWriter writer)
    {
        writer.WriteSingle(Health);
        writer.WriteBoolean(IsAlive);
        writer.WriteSingle(Stamina);
        writer.WriteByte(ControlState);
        writer.WriteBoolean(CanBeGrabbed);
        writer.WriteSingle(BurnIntensity);
        writer.WriteBoolean(HasNoLegs);
        writer.WriteBoolean(IsDecapitated);
        writer.WriteInt32(WeaponSlot);
        writer.WriteInt32(WeaponAmmo);
        // The number of slots travels even when the ids don't, so the receiver still gets an array
        // of the right length.
        writer.WriteUInt16((ushort)InventorySpriteIds.Length);
        writer.WriteBoolean(InventoryChanged);
        if (InventoryChanged)
            foreach (ulong id in InventorySpriteIds) writer.WriteUInt64(id);
        PlayerSnapshotPacket.WriteLine(ref writer, WeaponLaser);
        PlayerSnapshotPacket.WriteScarf(ref writer, Scarf);
        writer.WriteBoolean(IncludesVisualState);
        if (VisualState is { } visuals) PlayerSnapshotPacket.WriteVisualState(ref writer, visuals);
        writer.WriteByte((byte)DeathCause);
        writer.WriteSingle(SusnessMultiplier);
        writer.WriteSingle(CharacterScale);
        writer.WriteUInt16((ushort)LimbDismembered.Length);
        // One index serves both arrays, so LimbBurning must be at least as long as
        // LimbDismembered.
        for (int i = 0; i < LimbDismembered.Length; i++)
        {
            writer.WriteBoolean(LimbDismembered[i]);
            writer.WriteBoolean(LimbBurning[i]);
        }
        WriteTailVisuals(ref writer, TailBases);
        WriteTailVisuals(ref writer, Tails);
    }

    public static PlayerStatePacket Read(ref PacketReader reader)
    {
        float health = reader.ReadSingle();
        bool isAlive = reader.ReadBoolean();
        float stamina = reader.ReadSingle();
        byte controlState = reader.ReadByte();
        bool canBeGrabbed = reader.ReadBoolean();
        float burnIntensity = reader.ReadSingle();
        bool hasNoLegs = reader.ReadBoolean(), isDecapitated = reader.ReadBoolean();
        int slot = reader.ReadInt32(), ammo = reader.ReadInt32();
        int slots = reader.ReadUInt16();
        // Checked before the array is made. The bytes that are left couldn't bound this count, as
        // no ids need follow it; 64 itself is allowed.
        if (slots > MostSlots) throw new InvalidDataException("Too many weapon slots.");
        // Stays all zeros when the ids didn't travel. Look at InventoryChanged before taking a 0
        // for an empty slot.
        ulong[] inventory = new ulong[slots];
        bool inventoryChanged = reader.ReadBoolean();
        if (inventoryChanged)
        {
            // At most 64 ids of 8 bytes, 512 in all.
            reader.Require(inventory.Length * sizeof(ulong));
            for (int i = 0; i < inventory.Length; i++) inventory[i] = reader.ReadUInt64();
        }
        PlayerSnapshotLineState laser = PlayerSnapshotPacket.ReadLine(ref reader);
        PlayerSnapshotScarfState scarf = PlayerSnapshotPacket.ReadScarf(ref reader);
        // Null means that no visual state was sent, not that the player has no renderers or
        // lights.
        PlayerSnapshotVisualState? visuals = reader.ReadBoolean() ? PlayerSnapshotPacket.ReadVisualState(ref reader) : null;

        // The cast doesn't check the number: a byte above 14 gives a value without a name, which
        // users of the cause must bear.
        PlayerDeathCause cause = reader.Remaining >= 1 ? (PlayerDeathCause)reader.ReadByte() : PlayerDeathCause.Unknown;
        // With fewer than four bytes left, each factor becomes 1, which changes nothing when
        // multiplied.
        float susness = reader.Remaining >= 4 ? reader.ReadSingle() : 1, scale = reader.Remaining >= 4 ? reader.ReadSingle() : 1;
        int limbs = reader.Remaining >= 2 ? reader.ReadUInt16() : 0;
        // Two flags for each limb, checked before both arrays are made.
        reader.Require(limbs * 2);
        bool[] dismembered = new bool[limbs], burning = new bool[limbs];
        // The flags alternate, dismembered before burning for each limb, as Write puts them.
        for (int i = 0; i < limbs; i++) (dismembered[i], burning[i]) = (reader.ReadBoolean(), reader.ReadBoolean());
        // The two calls at the end run in order, so the tail bases are read before the tails.
        return new(isAlive, controlState, canBeGrabbed, hasNoLegs, isDecapitated, slot, ammo, health, stamina, burnIntensity, susness, scale, inventory,
            inventoryChanged, laser, scarf, visuals, cause, dismembered, burning, ReadTailVisuals(ref reader), ReadTailVisuals(ref reader));
    }

    /// <summary>
    /// Offsets, rotation and flip are left out; for a tail with three colours that makes 13 bytes,
    /// the count and three times four.
    /// </summary>
    public static void WriteTailVisuals(ref PacketWriter writer, PlayerSnapshotTailState[] tails)
    {
        writer.WriteUInt16((ushort)tails.Length);
        foreach (PlayerSnapshotTailState tail in tails) PlayerSnapshotPacket.WriteColors(ref writer, tail.Colors);
    }

    public static PlayerSnapshotTailState[] ReadTailVisuals(ref PacketReader reader)
    {
        int count = reader.ReadUInt16();
        // Every tail takes at least one byte, its colour count, even without any colours.
        reader.Require(count);
        PlayerSnapshotTailState[] tails = new PlayerSnapshotTailState[count];
        // The zeros and false only fill places: they say nothing of where the tail is, so use just
        // the colours.
        for (int i = 0; i < count; i++) tails[i] = new(0, 0, 0, false, PlayerSnapshotPacket.ReadColors(ref reader));
        return tails;
    }
}
