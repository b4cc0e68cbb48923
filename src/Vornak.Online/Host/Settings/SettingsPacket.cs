/*
 * Carries all lobby settings between host and clients as an immutable record, and turns them back
 * into LobbySettings for display. Write and Read both walk the fields table, so its order is the
 * wire format, while the order of the properties only shapes the announced changes. Numbers are
 * brought into range by their init accessors, which run for object initialisers, for "with" and
 * for the reflection in Read alike. The defaults matter twice: they are the rules before any host
 * has spoken, and they stand in for what an older, shorter packet lacks.
 */
using System.Globalization;
using System.Reflection;

namespace Vornak.Online;

/// <summary>
/// The lobby settings in force, as the host sends them to everybody. Each number is within its range, whoever sent it; a new
/// packet holds what counts where nobody has decided anything. The properties stand in the order in which changes are told.
/// </summary>
public sealed record SettingsPacket : IGamePacket
{
    public int VornTunerRevision { get; init; }
    public string VornTuner { get; init; } = "";
    /// <summary>
    /// Also what a client assumes when the packet ends before the two tuner flags: players yes,
    /// NPCs no.
    /// </summary>
    public bool VornTunerPlayers { get; init; } = true;
    public bool VornTunerNpcs { get; init; }
    public bool PvpEnabled { get; init; }
    public bool CanGrabPlayers { get; init; }
    public bool GrabOnlyUnconscious { get; init; }
    public bool AllowRespawn { get; init; }
    public bool RespawnAtStart { get; init; }
    /// <summary>
    /// Keep runs before the cast, so the result fits the type. A "with" copies the stored values
    /// and runs the accessors only of the properties it names.
    /// </summary>
    public ushort RespawnTimeSeconds { get; init => field = (ushort)SettingRange.RespawnTime.Keep(value); }
    /// <summary>
    /// The initialiser fills the stored value directly, without the accessor, so a default must lie
    /// within the range by itself. Here it is the least value, 2, and not the usual 4.
    /// </summary>
    public byte MaxPlayers { get; init => field = (byte)SettingRange.MaxPlayers.Keep(value); } = 2;
    public bool PlayerCollisions { get; init; } = true;
    public bool CheatsEnabled { get; init; }
    public bool AllowSwap { get; init; } = true;
    public bool AllowScaleChanging { get; init; } = true;
    /// <summary>
    /// NaN compares false with any limit, so it is replaced before clamping. The limits come from
    /// AvatarScaleHandler, not from SettingRange.InitialScale.
    /// </summary>
    public float InitialScale { get; init => field = float.IsNaN(value) ? 1 : AvatarScaleHandler.Clamp(value); } = 1;
    public bool BrutalModeEnabled { get; init; }
    public bool AllowObserver { get; init; } = true;
    public bool Teams { get; init; }
    public string TeamsCfg { get; init; } = "";
    public string StartingWeapon { get; init; } = "Default";
    public string RespawnWeapon { get; init; } = "Default";
    public string StartingAmmo { get; init; } = "12;15;2;0";
    public string RespawnAmmo { get; init; } = "30;60;15;3";
    /// <summary>
    /// Needs no accessor: the range of 0 to 65535 is all that a ushort can hold.
    /// </summary>
    public ushort NumberOfLives { get; init; }
    public bool AutoRestart { get; init; }
    public bool UniformHP { get; init; }
    public float UHPValue { get; init => field = SettingRange.UHPValue.Keep(value); } = SettingRange.UHPValue.Usual;
    public float HealthFactor { get; init => field = SettingRange.HealthFactor.Keep(value); } = SettingRange.HealthFactor.Usual;
    public float RegenFactor { get; init => field = SettingRange.RegenFactor.Keep(value); } = SettingRange.RegenFactor.Usual;
    public bool NoNpcs { get; init; }
    public bool BlackoutEnabled { get; init; }
    public bool TurnOffLamps { get; init; } = true;
    public bool RestrictLightEnabled { get; init; }
    public float HeadlampRadius { get; init => field = SettingRange.HeadlampRadius.Keep(value); } = SettingRange.HeadlampRadius.Usual;
    public float HeadlampAngle { get; init => field = SettingRange.HeadlampAngle.Keep(value); } = SettingRange.HeadlampAngle.Usual;
    public bool PropHunt { get; init; }
    public ushort PropHuntTime { get; init => field = (ushort)SettingRange.PropHuntTime.Keep(value); } = (ushort)SettingRange.PropHuntTime.Usual;
    public byte PropHuntHunters { get; init => field = (byte)SettingRange.PropHuntHunters.Keep(value); } = (byte)SettingRange.PropHuntHunters.Usual;
    public float PropHuntShotPenalty { get; init => field = SettingRange.PropHuntShotPenalty.Keep(value); } = SettingRange.PropHuntShotPenalty.Usual;
    public float PropHuntShotHealing { get; init => field = SettingRange.PropHuntShotHealing.Keep(value); } = SettingRange.PropHuntShotHealing.Usual;
    public float PropHuntTelekinesisPenalty { get; init => field = SettingRange.PropHuntTelekinesisPenalty.Keep(value); } = SettingRange.PropHuntTelekinesisPenalty.Usual;
    public float PropHuntTelekinesisInterval { get; init => field = SettingRange.PropHuntTelekinesisInterval.Keep(value); } = SettingRange.PropHuntTelekinesisInterval.Usual;
    public float PropHuntStunCooldown { get; init => field = SettingRange.PropHuntStunCooldown.Keep(value); } = SettingRange.PropHuntStunCooldown.Usual;
    public float PropHuntChangeCooldown { get; init => field = SettingRange.PropHuntChangeCooldown.Keep(value); } = SettingRange.PropHuntChangeCooldown.Usual;
    public bool PropHuntLocator { get; init; } = true;
    public float PropHuntLocatorCooldown { get; init => field = SettingRange.PropHuntLocatorCooldown.Keep(value); } = SettingRange.PropHuntLocatorCooldown.Usual;
    public bool GunGame { get; init; }
    public string GGSequence { get; init; } = "";
    public GunGameDeathMode GGOnDeath { get; init; }

    /// <summary>As a host would have chosen them, for the windows of his guests. The password is his.</summary>
    public LobbySettings ToLobbySettings() => new()
    {
        VornTuner = VornTuner, VornTunerPlayers = VornTunerPlayers, VornTunerNpcs = VornTunerNpcs,
        Pvp = PvpEnabled, CanGrab = CanGrabPlayers, GrabOnlyUnconscious = GrabOnlyUnconscious, MaxPlayers = Text(MaxPlayers),
        AllowRespawn = AllowRespawn, RespawnAtStart = RespawnAtStart, RespawnTime = Text(RespawnTimeSeconds), NumberOfLives = Text(NumberOfLives),
        AutoRestart = AutoRestart, UniformHP = UniformHP, UHPValue = Text(UHPValue), HealthFactor = Text(HealthFactor), RegenFactor = Text(RegenFactor),
        NoNpcs = NoNpcs, Blackout = BlackoutEnabled, TurnOffLamps = TurnOffLamps, HeadlampRadius = Text(HeadlampRadius), HeadlampAngle = Text(HeadlampAngle),
        RestrictLight = RestrictLightEnabled, PlayerCollisions = PlayerCollisions, Cheats = CheatsEnabled, AllowSwap = AllowSwap,
        AllowScaleChanging = AllowScaleChanging, AllowObserver = AllowObserver, Teams = Teams, TeamsCfg = TeamsCfg, InitialScale = Text(InitialScale),
        StartingWeapon = StartingWeapon, RespawnWeapon = RespawnWeapon, StartingAmmo = StartingAmmo, RespawnAmmo = RespawnAmmo,
        PropHunt = PropHunt, PropHuntTime = Text(PropHuntTime), PropHuntHunters = Text(PropHuntHunters), PropHuntShotPenalty = Text(PropHuntShotPenalty),
        PropHuntShotHealing = Text(PropHuntShotHealing), PropHuntTelekinesisPenalty = Text(PropHuntTelekinesisPenalty),
        PropHuntTelekinesisInterval = Text(PropHuntTelekinesisInterval), PropHuntLocator = PropHuntLocator,
        PropHuntLocatorCooldown = Text(PropHuntLocatorCooldown), PropHuntStunCooldown = Text(PropHuntStunCooldown),
        PropHuntChangeCooldown = Text(PropHuntChangeCooldown), GunGame = GunGame, GGSequence = GGSequence, GGOnDeath = GGOnDeath
    };

    /// <summary>
    /// Gives at most two decimals and a point in any culture: 12 becomes "12", 0.5 stays "0.5", and
    /// 0.256 becomes "0.26". Only the texts for windows are rounded; the packet itself carries the
    /// full float. Bytes and ushorts pass through float without loss.
    /// </summary>
    static string Text(float number) => number.ToString("0.##", CultureInfo.InvariantCulture);

    /// <summary>
    /// This and the next property have no setter, which keeps them out of the announced changes.
    /// </summary>
    public PacketType Type => PacketType.Settings;
    public DeliverySettings Settings => DeliverySettings.Lossless;

    /// <summary>In the order in which they travel. Older versions end before the tuner, its two flags or the lamps.</summary>
    static readonly PropertyInfo[] fields = [.. ((string[])
    [
        nameof(PvpEnabled), nameof(CanGrabPlayers), nameof(GrabOnlyUnconscious), nameof(AllowRespawn), nameof(RespawnAtStart),
        nameof(RespawnTimeSeconds), nameof(MaxPlayers), nameof(PlayerCollisions), nameof(CheatsEnabled), nameof(AllowSwap),
        nameof(AllowScaleChanging), nameof(InitialScale), nameof(BrutalModeEnabled), nameof(AllowObserver), nameof(Teams), nameof(TeamsCfg),
        nameof(StartingWeapon), nameof(RespawnWeapon), nameof(StartingAmmo), nameof(RespawnAmmo), nameof(NumberOfLives), nameof(AutoRestart),
        nameof(HealthFactor), nameof(RegenFactor), nameof(BlackoutEnabled), nameof(RestrictLightEnabled), nameof(GunGame), nameof(GGSequence),
        nameof(GGOnDeath), nameof(UniformHP), nameof(UHPValue), nameof(PropHunt), nameof(PropHuntTime), nameof(PropHuntHunters),
        nameof(PropHuntShotPenalty), nameof(PropHuntShotHealing), nameof(PropHuntTelekinesisPenalty), nameof(PropHuntTelekinesisInterval),
        nameof(PropHuntStunCooldown), nameof(PropHuntChangeCooldown), nameof(NoNpcs), nameof(PropHuntLocator), nameof(PropHuntLocatorCooldown),
        nameof(HeadlampRadius), nameof(HeadlampAngle), nameof(VornTunerRevision), nameof(VornTuner), nameof(VornTunerPlayers), nameof(VornTunerNpcs),
        nameof(TurnOffLamps)
    ]).Select(static name => typeof(SettingsPacket).GetProperty(name)!)];

    /// <summary>
    /// Neither names nor a count are written, so both sides must agree on the fields table. A new
    /// setting belongs at its end, with its name added to the check in Read, or packets from older
    /// versions cannot be read. A property missing from the table is not sent at all.
    /// </summary>
    public void Write(ref PacketWriter writer)
    {
        // The type of the value picks the format. A type without a case would write nothing, while
        // Read would still expect something, and all that follows would shift.
        foreach (PropertyInfo field in fields)
            switch (field.GetValue(this))
            {
                case bool flag: writer.WriteBoolean(flag); break;
                case byte number: writer.WriteByte(number); break;
                case ushort number: writer.WriteUInt16(number); break;
                case int number: writer.WriteInt32(number); break;
                case float number: writer.WriteSingle(number); break;
                case string text: writer.WriteBinaryString(text); break;
                // A boxed enum does not match the byte case, so it needs its own; the cast keeps
                // only the lowest eight bits.
                case GunGameDeathMode mode: writer.WriteByte((byte)mode); break;
            }
    }

    public static SettingsPacket Read(ref PacketReader reader)
    {
        // Starts from the defaults, which fill whatever the sender leaves out and whose types
        // steer the reading below.
        SettingsPacket packet = new();
        foreach (PropertyInfo field in fields)
        {
            // The test for the end applies to all three names, since "or" joins the patterns. Each
            // name opens a group that was added together, so a packet may end before a group but
            // not inside one: after the tuner's text, for example, both flags may be missing. An
            // end anywhere else is not caught here, and the next read meets it.
            if (reader.Remaining == 0 && field.Name is nameof(VornTunerRevision) or nameof(VornTunerPlayers) or nameof(TurnOffLamps)) break;
            // SetValue calls the init accessor even though the packet already exists, so a number
            // from the network is brought into its range here. An unknown death mode becomes
            // Reset.
            field.SetValue(packet, field.GetValue(packet) switch
            {
                bool => reader.ReadBoolean(),
                byte => reader.ReadByte(),
                ushort => reader.ReadUInt16(),
                int => reader.ReadInt32(),
                float => reader.ReadSingle(),
                GunGameDeathMode => (GunGameDeathMode)reader.ReadByte() is var mode && Enum.IsDefined(mode) ? mode : GunGameDeathMode.Reset,
                _ => (object)reader.ReadBinaryString()
            });
        }
        // An int can arrive negative, and no accessor holds this one to a range.
        if (packet.VornTunerRevision < 0) throw new InvalidDataException("Invalid VornTuner revision.");
        // The result is dropped; the call is there so that a text which Parse refuses stops the
        // packet before it is returned.
        VornTunerValues.Parse(packet.VornTuner, clampToRange: false);
        return packet;
    }
}
