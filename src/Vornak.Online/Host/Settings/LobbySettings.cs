/*
 * Holds a lobby's choices as mutable fields whose attributes tell the settings file, the command
 * line and the lobby window how to treat them. Parse is the step between typed text and usable
 * numbers: it runs each numeric text through Whole, Decimal or Scale, which limit the value, write
 * it back into the field and return it, so it changes the instance it is called on. Afterwards
 * ParsedLobbySettings carries nine of the numbers, while those of Prop Hunt stand only in the
 * texts. As this is a record, equality compares the texts, so "1.0" and "1" differ.
 */
using System.Globalization;

namespace Vornak.Online;

/// <summary>
/// What a host decides about his lobby. Numbers are held as they were typed; <see cref="Parse"/> makes numbers of them. Files
/// and the lobby window list the settings in this order.
/// </summary>
public sealed record LobbySettings
{
    /// <summary>
    /// The secret flag makes LobbyPresetStore protect the text before it goes into the presets. As
    /// with the other fields, the name of the field is also its member name in the preset JSON, so
    /// renaming it loses stored values.
    /// </summary>
    [LobbySetting(nameof(Password), "Password required to join new lobbies. Leave empty for an open lobby.", "--password", IsSecret = true)]
    public string Password = "";

    /// <summary>
    /// The field hides the type of the same name, which is why Parse writes Online.VornTuner. It is
    /// the one text that can make Parse fail.
    /// </summary>
    [LobbySetting(nameof(VornTuner), "Per-specie stat overrides.")]
    public string VornTuner = "";

    [LobbySetting(nameof(VornTunerPlayers), "Apply VornTuner overrides to players.")]
    public bool VornTunerPlayers = true;

    [LobbySetting(nameof(VornTunerNpcs), "Apply VornTuner overrides to NPCs.")]
    public bool VornTunerNpcs;

    [LobbySetting(nameof(Pvp), "Enable PvP in new lobbies.", "--pvp")]
    public bool Pvp;

    [LobbySetting(nameof(CanGrab), "Allow player grabbing in new lobbies.", "--can-grab")]
    public bool CanGrab = true;

    /// <summary>
    /// The condition only governs what the lobby window shows. Parse reads and limits hidden
    /// numbers like the others, whatever their flag says.
    /// </summary>
    [LobbySetting(nameof(GrabOnlyUnconscious), "Limit grabbing to unconscious players in new lobbies.", "--grab-only-unconscious")]
    [LobbySettingVisibleWhen(nameof(CanGrab))]
    public bool GrabOnlyUnconscious = true;

    [LobbySetting(nameof(AllowRespawn), "Allow respawning in new lobbies.", "--allow-respawn")]
    public bool AllowRespawn = true;

    [LobbySetting(nameof(AutoRestart), "Restart the level after every player or team but one is eliminated.", "--auto-restart")]
    public bool AutoRestart;

    [LobbySetting(nameof(RespawnAtStart), "Respawn players at level start in new lobbies.", "--respawn-at-start")]
    [LobbySettingVisibleWhen(nameof(AllowRespawn))]
    public bool RespawnAtStart = true;

    [LobbySetting(nameof(PlayerCollisions), "Allow players to collide with each other in new lobbies.", "--player-collisions")]
    public bool PlayerCollisions = true;

    [LobbySetting(nameof(Cheats), "Allow built-in cheats in new lobbies.", "--cheats")]
    public bool Cheats;

    [LobbySetting(nameof(AllowSwap), "Allow changing character with /swap while playing.", "--allow-swap")]
    public bool AllowSwap = true;

    [LobbySetting(nameof(AllowScaleChanging), "Allow players to change their character scale.", "--allow-scale-changing")]
    public bool AllowScaleChanging = true;

    [LobbySetting(nameof(AllowObserver), "Allow players to activate Observer.", "--allow-observer")]
    public bool AllowObserver = true;

    [LobbySetting(nameof(Teams), "Enable teams in new lobbies.", "--teams")]
    public bool Teams;

    [LobbySetting(nameof(TeamsCfg), "Teams in Name:color format.", "--teams-cfg")]
    [LobbySettingVisibleWhen(nameof(Teams))]
    public string TeamsCfg = "Vimbos:blue;Vemmos:red";

    [LobbySetting(nameof(InitialScale), "Character scale assigned when a player joins or respawns.", "--initial-scale")]
    public string InitialScale = "1.0";

    [LobbySetting(nameof(StartingWeapon), "Weapons assigned when a player joins, in Slot1;Slot2;Slot3 format. Also supports random: Random, Random[in=Name;Name], and Random[ex=Name;Name].", "--starting-weapon")]
    public string StartingWeapon = "Default";

    [LobbySetting(nameof(RespawnWeapon), "Weapons assigned when a player respawns, in Slot1;Slot2;Slot3 format. Also supports random: Random, Random[in=Name;Name], and Random[ex=Name;Name].", "--respawn-weapon")]
    [LobbySettingVisibleWhen(nameof(AllowRespawn))]
    public string RespawnWeapon = "Default";

    /// <summary>
    /// The default gives 12 for the pistol, 15 for the rifle, 2 for heavy weapons and no grenades.
    /// Parse leaves this list as typed.
    /// </summary>
    [LobbySetting(nameof(StartingAmmo), "Ammo assigned when a player joins, in Pistol;Rifle;Heavy;Grenade format.", "--starting-ammo")]
    public string StartingAmmo = "12;15;2;0";

    [LobbySetting(nameof(RespawnAmmo), "Ammo assigned when a player respawns, in Pistol;Rifle;Heavy;Grenade format.", "--respawn-ammo")]
    [LobbySettingVisibleWhen(nameof(AllowRespawn))]
    public string RespawnAmmo = "30;60;15;3";

    [LobbySetting(nameof(RespawnTime), "Default respawn delay in seconds.", "--respawn-seconds")]
    [LobbySettingVisibleWhen(nameof(AllowRespawn))]
    public string RespawnTime = "5";

    [LobbySetting(nameof(NumberOfLives), "Lives available to each player per level. Zero means unlimited lives.", "--lives")]
    [LobbySettingVisibleWhen(nameof(AllowRespawn))]
    public string NumberOfLives = "0";

    [LobbySetting(nameof(UniformHP), "Give every character species the same maximum health, overriding HealthFactor.", "--uniform-hp")]
    public bool UniformHP;

    [LobbySetting(nameof(UHPValue), "Maximum health when Uniform HP is enabled. Allowed range: 1 to 10000.", "--uhp-value")]
    [LobbySettingVisibleWhen(nameof(UniformHP))]
    public string UHPValue = "100";

    /// <summary>
    /// Shown while UniformHP is off, and UHPValue while it is on, so the window offers one of the
    /// two. Parse still returns both numbers and leaves the choice between them to whoever uses
    /// them.
    /// </summary>
    [LobbySetting(nameof(HealthFactor), "Multiplier for each player's maximum health. Allowed range: 0.01 to 10.", "--health-factor")]
    [LobbySettingVisibleWhen(nameof(UniformHP), false)]
    public string HealthFactor = "1.0";

    [LobbySetting(nameof(RegenFactor), "Multiplier for each player's health regeneration speed. Allowed range: 0 to 10.", "--regen-factor")]
    public string RegenFactor = "1.0";

    [LobbySetting(nameof(NoNpcs), "Prevent NPCs from spawning in levels.", "--no-npcs")]
    public bool NoNpcs;

    [LobbySetting(nameof(Blackout), "Enables darkness with a headlamp on every player.")]
    public bool Blackout;

    [LobbySetting(nameof(TurnOffLamps), "Turns off level lamps during blackout.")]
    [LobbySettingVisibleWhen(nameof(Blackout))]
    public bool TurnOffLamps = true;

    [LobbySetting(nameof(HeadlampRadius), "Headlamp radius.")]
    [LobbySettingVisibleWhen(nameof(Blackout))]
    public string HeadlampRadius = "12";

    [LobbySetting(nameof(HeadlampAngle), "Headlamp cone angle in degrees.")]
    [LobbySettingVisibleWhen(nameof(Blackout))]
    public string HeadlampAngle = "64";

    [LobbySetting(nameof(RestrictLight), "Makes headlamp light stop at obstacles.")]
    [LobbySettingVisibleWhen(nameof(Blackout))]
    public bool RestrictLight;

    /// <summary>
    /// The 4 is what a new object starts with. If the text cannot be read, the number that Parse
    /// was given counts instead.
    /// </summary>
    [LobbySetting(nameof(MaxPlayers), "Default maximum player count.", "--max-players")]
    public string MaxPlayers = "4";

    /// <summary>
    /// Has no config key, unlike the other settings here. It starts as Relay, the enum's zero
    /// value, and presets store it as a number.
    /// </summary>
    [LobbySetting(null, "How players reach each other: through the server, directly, or directly where that works.", "--connection")]
    public ConnectionMode ConnectionMode;

    [LobbySetting(nameof(GunGame), "Advance through GG Sequence after each kill.", "--gungame")]
    public bool GunGame;

    [LobbySetting(nameof(GGSequence), "Weapon names in kill order, separated by semicolons.", "--gg-sequence")]
    [LobbySettingVisibleWhen(nameof(GunGame))]
    public string GGSequence = "Derringer;Vitya;Sniper rifle";

    /// <summary>
    /// Starts as Reset, the zero value. Presets hold a number and the settings file may too, so a
    /// value outside the enum, such as 7, can arrive here; Parse turns it into Reset.
    /// </summary>
    [LobbySetting(nameof(GGOnDeath), "GunGame progression after death: Reset, Rollback, or None.", "--gg-on-death")]
    [LobbySettingVisibleWhen(nameof(GunGame))]
    public GunGameDeathMode GGOnDeath;

    [LobbySetting(nameof(PropHunt), "Enable Prop Hunt rounds.", "--prop-hunt")]
    public bool PropHunt;

    [LobbySetting(nameof(PropHuntTime), "Hunting time in seconds, after the 30 second hiding period.", "--prop-hunt-time")]
    [LobbySettingVisibleWhen(nameof(PropHunt))]
    public string PropHuntTime = "300";

    [LobbySetting(nameof(PropHuntHunters), "Number of hunters.", "--prop-hunt-hunters")]
    [LobbySettingVisibleWhen(nameof(PropHunt))]
    public string PropHuntHunters = "1";

    [LobbySetting(nameof(PropHuntShotPenalty), "Maximum health percentage lost when a hunter misses a shot/kick.", "--prop-hunt-shot-penalty")]
    [LobbySettingVisibleWhen(nameof(PropHunt))]
    public string PropHuntShotPenalty = "5";

    [LobbySetting(nameof(PropHuntShotHealing), "Maximum health percentage restored when a hunter shoots a prop.", "--prop-hunt-shot-healing")]
    [LobbySettingVisibleWhen(nameof(PropHunt))]
    public string PropHuntShotHealing = "15";

    [LobbySetting(nameof(PropHuntTelekinesisPenalty), "Maximum health percentage lost per interval while holding an ordinary object with telekinesis.", "--prop-hunt-telekinesis-penalty")]
    [LobbySettingVisibleWhen(nameof(PropHunt))]
    public string PropHuntTelekinesisPenalty = "5";

    [LobbySetting(nameof(PropHuntTelekinesisInterval), "Seconds between telekinesis penalties.", "--prop-hunt-telekinesis-interval")]
    [LobbySettingVisibleWhen(nameof(PropHunt))]
    public string PropHuntTelekinesisInterval = "0.5";

    [LobbySetting(nameof(PropHuntStunCooldown), "Seconds before a prop can stun again.", "--prop-hunt-stun-cooldown")]
    [LobbySettingVisibleWhen(nameof(PropHunt))]
    public string PropHuntStunCooldown = "30";

    [LobbySetting(nameof(PropHuntChangeCooldown), "Seconds before a prop can change disguise again.", "--prop-hunt-change-cooldown")]
    [LobbySettingVisibleWhen(nameof(PropHunt))]
    public string PropHuntChangeCooldown = "30";

    [LobbySetting(nameof(PropHuntLocator), "Allow hunters to reveal props with J.", "--prop-hunt-locator")]
    [LobbySettingVisibleWhen(nameof(PropHunt))]
    public bool PropHuntLocator = true;

    [LobbySetting(nameof(PropHuntLocatorCooldown), "Seconds before a hunter can use the locator again.", "--prop-hunt-locator-cooldown")]
    [LobbySettingVisibleWhen(nameof(PropHuntLocator))]
    public string PropHuntLocatorCooldown = "30";

    /// <summary>
    /// The numbers, within their ranges, which then also stand in the texts. What cannot be read counts as the default. Fails
    /// only when the stat tuner's text makes no sense.
    /// </summary>
    public ParsedLobbySettings Parse(int defaultMaxPlayers)
    {
        // Comes first because it alone can fail: an exception then leaves the other settings as
        // they were.
        VornTuner = Online.VornTuner.Normalize(VornTuner, clampToRange: true);
        // The results of these nine calls are dropped. What counts is the text, which each call
        // rewrites within its range; whoever needs the number reads it from there, with at most
        // two decimals.
        Whole(ref PropHuntTime, SettingRange.PropHuntTime);
        Whole(ref PropHuntHunters, SettingRange.PropHuntHunters);
        Decimal(ref PropHuntShotPenalty, SettingRange.PropHuntShotPenalty);
        Decimal(ref PropHuntShotHealing, SettingRange.PropHuntShotHealing);
        Decimal(ref PropHuntTelekinesisPenalty, SettingRange.PropHuntTelekinesisPenalty);
        Decimal(ref PropHuntTelekinesisInterval, SettingRange.PropHuntTelekinesisInterval);
        Decimal(ref PropHuntStunCooldown, SettingRange.PropHuntStunCooldown);
        Decimal(ref PropHuntChangeCooldown, SettingRange.PropHuntChangeCooldown);
        Decimal(ref PropHuntLocatorCooldown, SettingRange.PropHuntLocatorCooldown);
        // Each argument also rewrites its field. MaxPlayers uses a copy of its range with the
        // caller's default put in, so the shared range stays unchanged.
        ParsedLobbySettings parsed = new(
            RespawnTime: Whole(ref RespawnTime, SettingRange.RespawnTime),
            NumberOfLives: Whole(ref NumberOfLives, SettingRange.NumberOfLives),
            MaxPlayers: Whole(ref MaxPlayers, SettingRange.MaxPlayers with { Usual = defaultMaxPlayers }),
            InitialScale: Scale(ref InitialScale),
            HealthFactor: Decimal(ref HealthFactor, SettingRange.HealthFactor),
            RegenFactor: Decimal(ref RegenFactor, SettingRange.RegenFactor),
            UHPValue: Decimal(ref UHPValue, SettingRange.UHPValue),
            HeadlampRadius: Decimal(ref HeadlampRadius, SettingRange.HeadlampRadius),
            HeadlampAngle: Decimal(ref HeadlampAngle, SettingRange.HeadlampAngle));
        // A preset may hold null for a text, so null becomes empty before the trim.
        GGSequence = (GGSequence ?? "").Trim();
        if (!Enum.IsDefined(GGOnDeath)) GGOnDeath = GunGameDeathMode.Reset;
        return parsed;
    }

    /// <summary>
    /// Accepts a decimal comma: "2,5" becomes 2.5. Thousands separators are not understood, so
    /// "1,234.5" turns into "1.234.5" and gives the fallback, as do null and empty text. The
    /// fallback is returned without a clamp, so the caller must pass one within the range.
    /// </summary>
    public static float ParsePropHuntValue(string? text, float fallback, float minimum, float maximum) =>
        float.TryParse((text ?? "").Replace(',', '.'), NumberStyles.Float, CultureInfo.InvariantCulture, out float value)
            ? ClampPropHuntValue(value, fallback, minimum, maximum) : fallback;

    /// <summary>
    /// NaN is caught before Math.Clamp, which would let it through. An infinite value gives the
    /// fallback and not the nearest bound: with a range of 1 to 10, 50 gives 10 but infinity gives
    /// the fallback. The minimum must not exceed the maximum, or Math.Clamp throws.
    /// </summary>
    public static float ClampPropHuntValue(float value, float fallback, float minimum, float maximum) =>
        float.IsFinite(value) ? Math.Clamp(value, minimum, maximum) : fallback;

    /// <summary>
    /// Replaces the text with the number that was read, so the field and the returned value agree.
    /// The invariant culture keeps the written form independent of the player's language.
    /// </summary>
    static int Whole(ref string text, SettingRange range)
    {
        int value = range.ReadWhole(text);
        text = value.ToString(CultureInfo.InvariantCulture);
        return value;
    }

    /// <summary>
    /// Returns the number unrounded and rounds only the text: 0.456, if the range allows it, is
    /// returned as it is but written as "0.46". Parsing again then starts from 0.46.
    /// </summary>
    static float Decimal(ref string text, SettingRange range) => Written(ref text, range.Read(text));

    /// <summary>Unlike the others it knows no decimal comma, and an endless size is the largest.</summary>
    static float Scale(ref string text)
    {
        // A comma makes the text unreadable, so "1,5" counts as 1, as do null and NaN. Infinity
        // passes as a number and is left to Clamp.
        bool isNumber = float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float value) && !float.IsNaN(value);
        return Written(ref text, isNumber ? AvatarScaleHandler.Clamp(value) : 1);
    }

    /// <summary>
    /// Writes at most two decimals and no trailing zeros: 1 becomes "1" and 2.5 becomes "2.5". A
    /// positive value below 0.005 would become "0", which matters when a range with so small a
    /// lower bound is added.
    /// </summary>
    static float Written(ref string text, float value)
    {
        text = value.ToString("0.##", CultureInfo.InvariantCulture);
        return value;
    }
}

/// <summary>The numbers among the settings, not rounded like their texts.</summary>
/// <param name="RespawnTime">Seconds.</param>
/// <param name="NumberOfLives">0 = without limit.</param>
public readonly record struct ParsedLobbySettings(
    int RespawnTime, int NumberOfLives, int MaxPlayers, float InitialScale, float HealthFactor, float RegenFactor,
    float UHPValue, float HeadlampRadius, float HeadlampAngle);
