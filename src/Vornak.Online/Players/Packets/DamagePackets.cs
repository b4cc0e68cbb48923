namespace Vornak.Online;

/// <summary>One bullet's hole in one limb of a player, and what comes with it.</summary>
/// <param name="LimbIndex">In the victim's list.</param>
/// <param name="LocalPoint">In the limb's space.</param>
/// <param name="BodyColliderHit">The bullet met the standing body, not the limb itself.</param>
/// <param name="IsRozaShot">The victim limps, whatever was hit.</param>
public readonly record struct PlayerWound(
    short LimbIndex, Vector2 LocalPoint, Vector2 Direction, string WeaponSprite, string WoundSprite, bool HasSplash, bool CreateScreenCrack,
    float BaseDamage, bool BodyColliderHit, bool IsRozaShot, Vector2 HitKnockback)
{
    public void Write(ref PacketWriter writer)
    {
        writer.WriteInt16(LimbIndex);
        writer.WriteVector(LocalPoint);
        writer.WriteVector(Direction);
        writer.WriteBinaryString(WeaponSprite);
        writer.WriteBinaryString(WoundSprite);
        writer.WriteBoolean(HasSplash);
        writer.WriteBoolean(CreateScreenCrack);
        writer.WriteSingle(BaseDamage);
        writer.WriteBoolean(BodyColliderHit);
        writer.WriteBoolean(IsRozaShot);
        writer.WriteVector(HitKnockback);
    }

    public static PlayerWound Read(ref PacketReader reader) => new(
        reader.ReadInt16(), reader.ReadVector(), reader.ReadVector(), reader.ReadBinaryString(), reader.ReadBinaryString(), reader.ReadBoolean(), reader.ReadBoolean(),
        reader.ReadFinite(), reader.ReadBoolean(), reader.ReadBoolean(), ReadKnockback(ref reader));

    static Vector2 ReadKnockback(ref PacketReader reader)
    {
        Vector2 impulse = new(reader.ReadSingle(), reader.ReadSingle());
        return float.IsFinite(impulse.X) && float.IsFinite(impulse.Y) ? impulse : throw new InvalidDataException("Invalid hit impulse.");
    }
}

/// <summary>
/// What hurts the player who gets it: lost health, or a wound. The host names who did it.
/// </summary>
public readonly record struct PlayerDamagePacket(
    float Amount, bool Critical, bool HasPlayerSource, ushort SourcePeerId, string SourceName, string SourceWeapon, PlayerWound? Wound = null) : IGamePacket
{
    /// <summary>Kills, whatever protects.</summary>
    public const float TriggerDeathDamage = 9999;

    internal const byte DamageEffect = 0, WoundEffect = 1;

    public PacketType Type => PacketType.PlayerDamage;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteSingle(Amount);
        writer.WriteBoolean(Critical);
        writer.WriteByte(Wound.HasValue ? WoundEffect : DamageEffect);
        writer.WriteBoolean(HasPlayerSource);
        writer.WriteUInt16(SourcePeerId);
        writer.WriteBinaryString(SourceName);
        writer.WriteBinaryString(SourceWeapon);
        Wound?.Write(ref writer);
    }

    /// <summary>Short packets end after any field up to the weapon.</summary>
    public static PlayerDamagePacket Read(ref PacketReader reader)
    {
        float amount = reader.ReadSingle();
        bool critical = reader.ReadBoolean();
        byte effect = reader.Remaining > 0 ? reader.ReadByte() : DamageEffect;
        bool hasPlayer = reader.Remaining > 0 && reader.ReadBoolean();
        ushort peer = reader.Remaining > 1 ? reader.ReadUInt16() : (ushort)0;
        string name = reader.Remaining > 0 ? reader.ReadBinaryString() : "", weapon = reader.Remaining > 0 ? reader.ReadBinaryString() : "";
        return effect switch
        {
            DamageEffect => new(amount, critical, hasPlayer, peer, name, weapon),
            WoundEffect => new(0, false, hasPlayer, peer, "", "", PlayerWound.Read(ref reader)),
            _ => throw new InvalidDataException("Unknown player damage effect.")
        };
    }
}

/// <summary>A client's player has hurt another one. A wound is sent as a <see cref="PlayerWoundPacket"/>, and read as this too.</summary>
public readonly record struct PvpDamagePacket(float Amount, bool Critical, PlayerWound? Wound = null) : IGamePacket
{
    public PacketType Type => PacketType.PvpDamage;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    public void Write(ref PacketWriter writer)
    {
        writer.WriteSingle(Amount);
        writer.WriteBoolean(Critical);
    }

    public static PvpDamagePacket Read(ref PacketReader reader)
    {
        PlayerDamagePacket told = PlayerDamagePacket.Read(ref reader);
        return new(told.Amount, told.Critical, told.Wound);
    }
}

/// <summary>A wound, from the host or from a client.</summary>
public readonly record struct PlayerWoundPacket(PacketType Type, bool HasPlayerSource, ushort SourcePeerId, PlayerWound Wound) : IGamePacket
{
    public DeliverySettings Settings => DeliverySettings.Lossless;
    public void Write(ref PacketWriter writer) => new PlayerDamagePacket(0, false, HasPlayerSource, SourcePeerId, "", "", Wound).Write(ref writer);
}

/// <summary>A client's player was killed by that one.</summary>
public readonly record struct PlayerKillPacket(ushort KillerId) : IGamePacket
{
    public PacketType Type => PacketType.PlayerKill;
    public DeliverySettings Settings => DeliverySettings.Lossless;
    public void Write(ref PacketWriter writer) => writer.WriteUInt16(KillerId);
    public static PlayerKillPacket Read(ref PacketReader reader) => new(reader.ReadUInt16());
}

/// <summary>Whoever gets it has killed somebody.</summary>
public readonly record struct KillScreenEffectPacket : IGamePacket
{
    public PacketType Type => PacketType.KillScreenEffect;
    public DeliverySettings Settings => DeliverySettings.Lossless;
    public void Write(ref PacketWriter writer) { }
    public static KillScreenEffectPacket Read(ref PacketReader reader) => default;
}

/// <summary>Stuns the player for so many seconds.</summary>
public readonly record struct HalfControlPacket(float Duration) : IGamePacket
{
    public PacketType Type => PacketType.HalfControl;
    public DeliverySettings Settings => DeliverySettings.Lossless;
    public void Write(ref PacketWriter writer) => writer.WriteSingle(Duration);
    public static HalfControlPacket Read(ref PacketReader reader) => new(reader.ReadFinite());
}
