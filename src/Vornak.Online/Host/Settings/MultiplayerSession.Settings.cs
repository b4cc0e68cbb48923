/*
 * Keeps the lobby rules in force as one immutable packet, which the properties read and which is
 * swapped as a whole. On the host, UpdateHostSettings builds a new packet, marks the peers as due
 * and, in a level, announces the differences; SendDueSettings then delivers once a frame. On a
 * client, ReceiveSettings puts the host's packet in place and leaves the tuner to the main thread.
 * ResetSettings and ForgetHostRules take rules back when a session changes or the host is lost.
 * The player limit is kept apart, under statusLock, and the tuner keeps its own state.
 */
using System.Globalization;
using System.Reflection;
using System.Text.RegularExpressions;

namespace Vornak.Online;

/// <summary>The lobby settings in force: the host's own, or what he last sent.</summary>
public static partial class MultiplayerSession
{
    /// <summary>Replaced as a whole, so that no frame sees half of a change.</summary>
    static volatile SettingsPacket applied = new();

    /// <summary>
    /// Each property below reads applied afresh, so two of them read in a row may come from
    /// different packets. Code that needs several rules to fit together should take this packet
    /// once and read from it.
    /// </summary>
    internal static SettingsPacket Rules => applied;

    public static bool PvpEnabled => applied.PvpEnabled;
    public static bool CanGrabPlayers => applied.CanGrabPlayers;
    public static bool GrabOnlyUnconscious => applied.GrabOnlyUnconscious;
    public static bool AllowRespawn => applied.AllowRespawn;
    public static bool RespawnAtStart => applied.RespawnAtStart;
    public static int RespawnTimeSeconds => applied.RespawnTimeSeconds;
    public static bool PlayerCollisions => applied.PlayerCollisions;
    public static bool CheatsEnabled => applied.CheatsEnabled;
    public static bool AllowSwap => applied.AllowSwap;
    public static bool AllowScaleChanging => applied.AllowScaleChanging;
    public static float InitialScale => applied.InitialScale;
    public static bool BrutalModeEnabled => applied.BrutalModeEnabled;
    public static bool AllowObserver => applied.AllowObserver;
    public static bool TeamsEnabled => applied.Teams;
    public static string TeamsCfg => applied.TeamsCfg;
    public static string StartingWeapon => applied.StartingWeapon;
    public static string RespawnWeapon => applied.RespawnWeapon;
    public static string StartingAmmo => applied.StartingAmmo;
    public static string RespawnAmmo => applied.RespawnAmmo;
    public static int NumberOfLives => applied.NumberOfLives;
    public static bool AutoRestart => applied.AutoRestart;
    public static bool UniformHP => applied.UniformHP;
    public static float UHPValue => applied.UHPValue;
    public static float HealthFactor => applied.HealthFactor;
    public static float RegenFactor => applied.RegenFactor;
    public static bool NoNpcs => applied.NoNpcs;
    public static bool BlackoutEnabled => applied.BlackoutEnabled;
    public static bool TurnOffLamps => applied.TurnOffLamps;
    public static bool RestrictLightEnabled => applied.RestrictLightEnabled;
    public static float HeadlampRadius => applied.HeadlampRadius;
    public static float HeadlampAngle => applied.HeadlampAngle;
    public static bool PropHuntEnabled => applied.PropHunt;
    public static ushort PropHuntTime => applied.PropHuntTime;
    public static byte PropHuntHunters => applied.PropHuntHunters;
    public static float PropHuntShotPenalty => applied.PropHuntShotPenalty;
    public static float PropHuntShotHealing => applied.PropHuntShotHealing;
    public static float PropHuntTelekinesisPenalty => applied.PropHuntTelekinesisPenalty;
    public static float PropHuntTelekinesisInterval => applied.PropHuntTelekinesisInterval;
    public static float PropHuntStunCooldown => applied.PropHuntStunCooldown;
    public static float PropHuntChangeCooldown => applied.PropHuntChangeCooldown;
    public static bool PropHuntLocator => applied.PropHuntLocator;
    public static float PropHuntLocatorCooldown => applied.PropHuntLocatorCooldown;
    public static bool GunGameEnabled => applied.GunGame;
    public static string GGSequence => applied.GGSequence;
    public static GunGameDeathMode GGOnDeath => applied.GGOnDeath;

    /// <summary>The first body in a lobby waits for them.</summary>
    public static bool LobbySettingsReceived { get; set; }

    /// <summary>
    /// ApplyHostSettings leaves the tuner's values and the player limit out of applied, so they are
    /// filled in here from where they live. What goes to peers, or is compared for announcements,
    /// should come from here and not from applied alone.
    /// </summary>
    public static SettingsPacket CreateSettingsPacket()
    {
        (int revision, string overrides, bool players, bool npcs) = VornTuner.Snapshot;
        return applied with
        {
            VornTunerRevision = revision, VornTuner = overrides, VornTunerPlayers = players, VornTunerNpcs = npcs, MaxPlayers = (byte)MaxPlayers
        };
    }

    /// <summary>On the host. Prop hunt has rules of its own, whatever else was chosen.</summary>
    static void ApplyHostSettings(LobbySettings settings, ParsedLobbySettings parsed, bool updating)
    {
        // The tuner keeps these values itself; CreateSettingsPacket fetches them through
        // VornTuner.Snapshot.
        VornTuner.Configure(settings.VornTuner, settings.VornTunerPlayers, settings.VornTunerNpcs);
        // A hunt forces PvP and grabbing on and the initial scale to 1. It forces off respawning,
        // automatic restart, cheats, swapping, scale changes, teams, gun game and the limit to
        // unconscious players.
        bool hunt = settings.PropHunt;
        // The packet is complete before the reference is stored, so the last line still reads the
        // old BrutalModeEnabled and carries it over. RespawnAtStart survives without AllowRespawn
        // only when updating is false. Strings must not be null, because SettingsPacket.Write
        // writes nothing for a null and the reader would take the bytes that follow for it. The
        // prop hunt numbers are parsed here from their texts, while the others arrive already read
        // in parsed.
        applied = new()
        {
            PvpEnabled = hunt || settings.Pvp,
            CanGrabPlayers = hunt || settings.CanGrab,
            GrabOnlyUnconscious = settings.GrabOnlyUnconscious && settings.CanGrab && !hunt,
            AllowRespawn = settings.AllowRespawn && !hunt,
            AutoRestart = settings.AutoRestart && !hunt,
            RespawnTimeSeconds = (ushort)parsed.RespawnTime,
            NumberOfLives = (ushort)parsed.NumberOfLives,
            RespawnAtStart = settings.RespawnAtStart && (settings.AllowRespawn || !updating),
            PlayerCollisions = settings.PlayerCollisions,
            CheatsEnabled = settings.Cheats && !hunt,
            AllowSwap = settings.AllowSwap && !hunt,
            AllowScaleChanging = settings.AllowScaleChanging && !hunt,
            InitialScale = hunt ? 1 : parsed.InitialScale,
            AllowObserver = settings.AllowObserver,
            Teams = settings.Teams && !hunt,
            TeamsCfg = settings.TeamsCfg ?? "",
            StartingWeapon = settings.StartingWeapon ?? "Default",
            RespawnWeapon = settings.RespawnWeapon ?? "Default",
            StartingAmmo = settings.StartingAmmo ?? "12;15;2;0",
            RespawnAmmo = settings.RespawnAmmo ?? "30;60;15;3",
            GunGame = settings.GunGame && !hunt,
            GGSequence = settings.GGSequence ?? "",
            GGOnDeath = settings.GGOnDeath,
            UniformHP = settings.UniformHP,
            UHPValue = parsed.UHPValue,
            HealthFactor = parsed.HealthFactor,
            RegenFactor = parsed.RegenFactor,
            NoNpcs = settings.NoNpcs,
            BlackoutEnabled = settings.Blackout,
            TurnOffLamps = settings.TurnOffLamps,
            RestrictLightEnabled = settings.RestrictLight,
            HeadlampRadius = parsed.HeadlampRadius,
            HeadlampAngle = parsed.HeadlampAngle,
            PropHunt = hunt,
            PropHuntTime = (ushort)SettingRange.PropHuntTime.ReadWhole(settings.PropHuntTime),
            PropHuntHunters = (byte)SettingRange.PropHuntHunters.ReadWhole(settings.PropHuntHunters),
            PropHuntShotPenalty = SettingRange.PropHuntShotPenalty.Read(settings.PropHuntShotPenalty),
            PropHuntShotHealing = SettingRange.PropHuntShotHealing.Read(settings.PropHuntShotHealing),
            PropHuntTelekinesisPenalty = SettingRange.PropHuntTelekinesisPenalty.Read(settings.PropHuntTelekinesisPenalty),
            PropHuntTelekinesisInterval = SettingRange.PropHuntTelekinesisInterval.Read(settings.PropHuntTelekinesisInterval),
            PropHuntStunCooldown = SettingRange.PropHuntStunCooldown.Read(settings.PropHuntStunCooldown),
            PropHuntChangeCooldown = SettingRange.PropHuntChangeCooldown.Read(settings.PropHuntChangeCooldown),
            PropHuntLocator = settings.PropHuntLocator,
            PropHuntLocatorCooldown = SettingRange.PropHuntLocatorCooldown.Read(settings.PropHuntLocatorCooldown),
            BrutalModeEnabled = applied.BrutalModeEnabled
        };
    }

    /// <summary>The host has changed his mind. In a level everybody reads what is different.</summary>
    public static bool UpdateHostSettings(LobbySettings settings, ParsedLobbySettings parsed)
    {
        // False tells the caller that nothing was changed.
        if (!IsHosting) return false;
        // Has to be taken before anything is applied, since it also captures the tuner and the
        // player limit, which change outside applied.
        SettingsPacket previous = CreateSettingsPacket();
        ApplyHostSettings(settings, parsed, updating: true);
        // ApplyHostSettings only carried the old value over; this reads the difficulty anew,
        // before the packet for the comparison is made.
        RefreshHostBrutalMode();
        lock (statusLock) maxPlayers = parsed.MaxPlayers;
        SettingsPacket current = CreateSettingsPacket();
        // Only marks the peers. The packet is made when SendDueSettings reaches them, so it may
        // already hold a later change.
        SendSettingsToAll();
        if (!GameManager.IsInLevel) return true;
        // The heading goes in only when something differs; otherwise the list stays empty and
        // nothing is broadcast.
        List<string> lines = DescribeSettingsChanges(previous, current);
        if (lines.Count > 0) lines.Insert(0, "Lobby settings changed:");
        foreach (string line in lines) BroadcastInOrder(line);
        return true;
    }

    /// <summary>
    /// Peers that still have to get the settings. One leaves the set once its packet is sent, once
    /// it is gone, or when this side no longer hosts; while an earlier settings packet is
    /// unacknowledged, it stays. Two changes during that wait therefore lead to one more packet,
    /// which holds the later state.
    /// </summary>
    static readonly HashSet<ushort> settingsDue = [];

    static void SendSettingsToAll() => settingsDue.UnionWith(PeerIds());

    /// <summary>
    /// Reliable packets may overtake one another: whoever has not acknowledged the last settings gets the next ones only then, as
    /// they are at that moment. Once a frame.
    /// </summary>
    public static void SendDueSettings() => settingsDue.RemoveWhere(static peer =>
        !IsHosting || !HasPeer(peer) || (!HasPendingReliablePacket(peer, PacketType.Settings) && Send(CreateSettingsPacket(), peer)));

    /// <summary>
    /// Compares property by property through reflection, so a new property is announced without any
    /// change here. Those without a setter, such as Type, are no settings and are left out.
    /// </summary>
    public static List<string> DescribeSettingsChanges(SettingsPacket previous, SettingsPacket current)
    {
        List<string> lines = [];
        foreach (PropertyInfo field in typeof(SettingsPacket).GetProperties().Where(static p => p.SetMethod != null))
        {
            object? before = field.GetValue(previous), now = field.GetValue(current);
            // Equals compares the boxed values, not the references. The revision gets no line of
            // its own; a change of the tuner's text does.
            if (Equals(before, now) || field.Name == nameof(SettingsPacket.VornTunerRevision)) continue;
            // For the tuner only the number of overrides is told, not the text. Other settings
            // read like "Number Of Lives: 0 to 3".
            lines.Add(field.Name == nameof(SettingsPacket.VornTuner)
                ? $"VornTuner updated ({VornTunerValues.Parse(current.VornTuner, false).Count} overrides)."
                : $"{DisplayName(field.Name)}: {FormatSettingValue(before)} to {FormatSettingValue(now)}");
        }
        return lines;
    }

    /// <summary>"UHPValue" becomes "UHP Value".</summary>
    static string DisplayName(string field) => WordStart().Replace(field, " ").Replace("Pvp", "PvP");

    /// <summary>
    /// Matches places, not letters, so Replace inserts a space and removes nothing. The first half
    /// splits before a capital that follows a small letter or digit, the second before the last
    /// capital of a run when a small letter follows: "GGOnDeath" becomes "GG On Death", and
    /// "UniformHP" becomes "Uniform HP".
    /// </summary>
    [GeneratedRegex("(?<=[a-z0-9])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])")]
    private static partial Regex WordStart();

    /// <summary>
    /// The invariant culture writes 0.5 with a point on every machine, and line breaks become
    /// spaces so that a value stays on one line.
    /// </summary>
    public static string FormatSettingValue(object? value) => value switch
    {
        bool flag => flag ? "On" : "Off",
        null or "" => "(empty)",
        _ => Convert.ToString(value, CultureInfo.InvariantCulture)!.Replace('\r', ' ').Replace('\n', ' ')
    };

    /// <summary>
    /// Any difficulty above zero counts as brutal; this is the host's own stored choice, which
    /// clients get through the packet.
    /// </summary>
    public static bool ReadBrutalMode() => Settings.GetInt("difficulty") > 0;

    static void RefreshHostBrutalMode() => applied = applied with { BrutalModeEnabled = ReadBrutalMode() };

    /// <summary>A client's game is as hard as its host's. Once a frame.</summary>
    public static void SyncBrutalMode()
    {
        // Writes only when the values differ, and only on a connected client with a game in place;
        // a host's game is left alone.
        if (!IsHost && IsConnected && GameManager.main is { } game && game.hardMode != BrutalModeEnabled) game.hardMode = BrutalModeEnabled;
    }

    /// <summary>On a client: what the host sent is in force at once; the species change on the main thread.</summary>
    static bool ReceiveSettings(ArraySegment<byte> payload)
    {
        PacketReader reader = new(payload);
        // Read throws on a bad packet before anything below has run, so the settings in force then
        // stay.
        SettingsPacket packet = SettingsPacket.Read(ref reader);
        // Keeps the rule that ApplyHostSettings follows too: the limit to unconscious players
        // means nothing where grabbing is off.
        applied = packet with { GrabOnlyUnconscious = packet.GrabOnlyUnconscious && packet.CanGrabPlayers };
        LobbySettingsReceived = true;
        lock (statusLock) maxPlayers = packet.MaxPlayers;
        // Remembered because the action below runs later, when this link may have been replaced.
        RelayLink? session = link;
        VornakMultiplayerPlugin.Instance?.RunOnMainThread(() =>
        {
            // By now the player may have left, joined another lobby or become host, and these
            // tuner values would belong to the old session.
            if (session != link || isHost) return;
            // A rejected tuner text is only logged; the other settings of the packet are already
            // in force.
            try { VornTuner.Receive(packet.VornTunerRevision, packet.VornTuner, packet.VornTunerPlayers, packet.VornTunerNpcs); }
            catch (ArgumentException error) { VornakMultiplayerPlugin.LogInfo($"Rejected VornTuner settings: {error.Message}"); }
        });
        SetStatus("Lobby settings updated.");
        return true;
    }

    /// <summary>Nobody has decided anything yet. A few rules stay until the next host tells his own.</summary>
    static void ResetSettings(bool joining)
    {
        // Needed because applied is replaced below, and the values to keep must come from the
        // packet before that.
        SettingsPacket before = applied;
        // Everything not named falls back to the defaults of a new packet. Automatic restart and
        // both ammo texts stay in either case; joining also keeps the teams, the lives and the
        // health rules.
        applied = new() { AutoRestart = before.AutoRestart, StartingAmmo = before.StartingAmmo, RespawnAmmo = before.RespawnAmmo };
        if (joining)
            applied = applied with
            {
                Teams = before.Teams, TeamsCfg = before.TeamsCfg, NumberOfLives = before.NumberOfLives, UniformHP = before.UniformHP,
                UHPValue = before.UHPValue, HealthFactor = before.HealthFactor, RegenFactor = before.RegenFactor
            };
        // Must go back to false, or the settings of the last lobby would pass for those of the
        // next.
        LobbySettingsReceived = false;
        VornTuner.Reset();
    }

    /// <summary>The host is gone: nobody comes back or hurts another by his rules.</summary>
    static void ForgetHostRules() => applied = applied with
    {
        PvpEnabled = false, CanGrabPlayers = false, GrabOnlyUnconscious = false, AllowRespawn = false, RespawnAtStart = false,
        RespawnTimeSeconds = 0, NumberOfLives = 0
    };
}
