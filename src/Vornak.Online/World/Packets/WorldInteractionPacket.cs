namespace Vornak.Online;

/// <summary>What players ask of the host, who alone changes the world; and lamps that break, of which everybody tells.</summary>
public enum InteractionType : byte
{
    WeaponPickup = 1, WeaponAmmoGet, ButtonActivate, DoorActivate, ZoneActivate,
    VehicleDamage = 7, DroneDamage, WeaponDrop, LampBreak, WorldHistoryRequest, StationUse, StationUsed
}

/// <summary>Only some of the fields travel with each kind.</summary>
/// <param name="TargetId">What it is done to; 0 for nothing.</param>
/// <remarks>Of a station that was used: the slot holds by whom, the ammo how often, and the damage how many seconds it needs.</remarks>
public readonly record struct WorldInteractionPacket(InteractionType InteractionType, ulong TargetId = 0) : IGamePacket
{
    /// <summary>Of weapons: the slot that they go into or come from, and what was in it.</summary>
    public int WeaponSlot { get; init; }
    public ulong PreviousWeaponId { get; init; }
    public int PreviousAmmo { get; init; }
    public bool ClientOwnsWeapon { get; init; }

    /// <summary>Of a weapon on the ground: what the player saw there. 0 from peers that don't tell.</summary>
    public ulong SeenWeaponId { get; init; }

    /// <summary>Of the player who handles a weapon, and where a lamp was hit.</summary>
    public Vector2 Position { get; init; }

    public float Damage { get; init; }

    /// <summary>The damage comes of a crash.</summary>
    public bool Collision { get; init; }

    /// <summary>By the key, not by walking into the zone. A station was used just now, not before somebody came.</summary>
    public bool Manual { get; init; }

    public PacketType Type => PacketType.WorldInteraction;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteByte((byte)InteractionType);
        writer.WriteUInt64(TargetId);
        switch (InteractionType)
        {
            case InteractionType.ButtonActivate or InteractionType.DoorActivate or InteractionType.WorldHistoryRequest or InteractionType.StationUse: break;
            case InteractionType.ZoneActivate: writer.WriteBoolean(Manual); break;
            case InteractionType.VehicleDamage:
                writer.WriteSingle(Damage);
                writer.WriteBoolean(Collision);
                break;
            case InteractionType.DroneDamage: writer.WriteSingle(Damage); break;
            case InteractionType.LampBreak: writer.WriteVector(Position); break;
            case InteractionType.StationUsed:
                writer.WriteUInt16((ushort)WeaponSlot);
                writer.WriteBoolean(Manual);
                writer.WriteInt32(PreviousAmmo);
                writer.WriteSingle(Damage);
                break;
            default:
                writer.WriteInt32(WeaponSlot);
                writer.WriteUInt64(PreviousWeaponId);
                writer.WriteInt32(PreviousAmmo);
                writer.WriteBoolean(ClientOwnsWeapon);
                writer.WriteVector(Position);
                if (InteractionType != InteractionType.WeaponDrop) writer.WriteUInt64(SeenWeaponId);
                break;
        }
    }

    public static WorldInteractionPacket Read(ref PacketReader reader)
    {
        WorldInteractionPacket packet = new((InteractionType)reader.ReadByte(), reader.ReadUInt64());
        return packet.InteractionType switch
        {
            InteractionType.ButtonActivate or InteractionType.DoorActivate or InteractionType.StationUse => packet,
            InteractionType.WorldHistoryRequest => packet with { TargetId = 0 },
            InteractionType.ZoneActivate => packet with { Manual = reader.ReadBoolean() },
            InteractionType.VehicleDamage => packet with { Damage = reader.ReadFinite(), Collision = reader.ReadBoolean() },
            InteractionType.DroneDamage => packet with { Damage = reader.ReadFinite() },
            InteractionType.LampBreak => packet with { Position = reader.ReadVector() },
            InteractionType.StationUsed => packet with
            {
                WeaponSlot = reader.ReadUInt16(), Manual = reader.ReadBoolean(), PreviousAmmo = reader.ReadInt32(), Damage = reader.ReadFinite()
            },
            InteractionType.WeaponPickup or InteractionType.WeaponAmmoGet =>
                ReadWeapon(packet, ref reader) with { SeenWeaponId = reader.Remaining > 0 ? reader.ReadUInt64() : 0 },
            InteractionType.WeaponDrop => ReadWeapon(packet, ref reader) with { TargetId = 0, ClientOwnsWeapon = false },
            _ => throw new InvalidDataException("Unknown world interaction operation.")
        };
    }

    static WorldInteractionPacket ReadWeapon(in WorldInteractionPacket packet, ref PacketReader reader) => packet with
    {
        WeaponSlot = reader.ReadInt32(), PreviousWeaponId = reader.ReadUInt64(), PreviousAmmo = reader.ReadInt32(),
        ClientOwnsWeapon = reader.ReadBoolean(), Position = reader.ReadVector()
    };
}
