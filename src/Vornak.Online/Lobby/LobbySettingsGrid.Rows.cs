/*
 * Lays out the lobby's own settings in the order in which AddRows names them. An Add method makes
 * its row with AddRow, then a control whose event writes into a field of Own, and a delegate in
 * views that brings the value from given settings back into the control. Controls closed to guests
 * are collected in hostsOnly. Most fields are reached by reflection through FieldOf, with names
 * from nameof, so the compiler notices a name that is gone.
 */
using System.Globalization;
using System.Reflection;
using Vornak.Engine.Interface;
using Setting = Vornak.Online.LobbySettings;

namespace Vornak.Online;

// One row for each setting. Numbers are kept as they are typed: they come into their ranges when the settings are applied.
sealed partial class LobbySettingsGrid
{
    const int LongestPassword = 128, LongestDecimal = 8;

    /// <summary>Where labels begin, from the middle of a row, and how much room the mark before them takes.</summary>
    const float Left = -260, MarkWidth = 16;

    /// <summary>
    /// The order here is the order on the screen. A row with a corner mark leans on one above it,
    /// so the two should be moved together. The dialogs teams, chain and tuner must exist before
    /// this runs, because passing teams.Open binds the object at once and not at the click.
    /// </summary>
    void AddRows()
    {
        AddPassword();
        AddSwitch(nameof(Setting.Pvp), "PVP", "PVP: Enables damage between players. Some functions, such as teammate position markers or the /tp command, will not work in this mode.");
        AddSwitch(nameof(Setting.CanGrab), "CAN GRAB", "CAN GRAB: Allows players to grab other players with the gravity laser.");
        AddSwitch(nameof(Setting.GrabOnlyUnconscious), "ONLY UNCONSCIOUS", "ONLY UNCONSCIOUS: Applies to CAN GRAB. When enabled, other players can only be grabbed while they are in a ragdoll state.");
        AddWhole(nameof(Setting.MaxPlayers), "MAX PLAYERS", SettingRange.MaxPlayers, "MAX PLAYERS: The maximum number of players allowed in your lobby.");
        AddSwitch(nameof(Setting.AllowRespawn), "ALLOW RESPAWN", "ALLOW RESPAWN: When enabled, players can respawn after death. When disabled, they can only spectate living players until the game ends.");
        AddSwitch(nameof(Setting.RespawnAtStart), "RESPAWN AT START", "RESPAWN AT START: Applies to ALLOW RESPAWN. When enabled, players spawn at a player spawn point placed by the map author. If there are several, one is chosen at random. Some custom maps may accidentally contain too many spawn points and become impossible to complete without removing the extra points. When disabled, players respawn at the position of their corpse.");
        AddWhole(nameof(Setting.RespawnTime), "RESPAWN DELAY", SettingRange.RespawnTime, "RESPAWN DELAY: The time in seconds before a player respawns when ALLOW RESPAWN is enabled.");
        AddWhole(nameof(Setting.NumberOfLives), "NUMBER OF LIVES", SettingRange.NumberOfLives, "NUMBER OF LIVES: 0 gives unlimited respawns. With 1 or more, each death uses a life; after the last life, the player spectates until the level reloads.");
        AddSwitch(nameof(Setting.AutoRestart), "AUTO RESTART", "AUTO RESTART: The host restarts the level after everyone dies, or after only one team remains alive.");
        AddSwitch(nameof(Setting.UniformHP), "UNIFORM HP", "UNIFORM HP: Gives every character species the max health set in UHP VALUE. Overrides HEALTH FACTOR.");
        // Calls AddNumber itself to have the range written without forced decimals: a bound of 1
        // reads 1 here, where AddDecimal would write 1.0.
        AddNumber(nameof(Setting.UHPValue), "UHP VALUE", InputKind.Decimal, LongestDecimal, $"[{SettingRange.UHPValue.Least}..{SettingRange.UHPValue.Most}]", "UHP VALUE: Max health for every player when UNIFORM HP is enabled. Allowed range: 1 to 10000.");
        // The ranges inside the tips are plain text. Whoever changes a SettingRange has to change
        // the tip as well, while the range beside the field follows by itself.
        AddDecimal(nameof(Setting.HealthFactor), "HEALTH FACTOR", SettingRange.HealthFactor, "HEALTH FACTOR: Multiplies every player's maximum health. Allowed range: 0.01 to 10.");
        AddDecimal(nameof(Setting.RegenFactor), "REGEN FACTOR", SettingRange.RegenFactor, "REGEN FACTOR: Multiplies every player's health regeneration speed. 0 disables regeneration. Allowed range: 0 to 10.");
        AddSwitch(nameof(Setting.NoNpcs), "NO NPCs", "NO NPCs: Prevents NPCs from spawning when levels load, including NPC spawners.");
        AddSwitch(nameof(Setting.Blackout), "BLACKOUT", "BLACKOUT: Turns off level lighting and gives every player a headlamp.");
        AddSwitch(nameof(Setting.TurnOffLamps), "Turn off lamps", "Turn off lamps: Turns off level lamps during blackout. Enabled by default.");
        AddDecimal(nameof(Setting.HeadlampRadius), "HEADLAMP RADIUS", SettingRange.HeadlampRadius, "HEADLAMP RADIUS: Headlamp radius. Allowed range: 1 to 100.");
        AddDecimal(nameof(Setting.HeadlampAngle), "HEADLAMP ANGLE", SettingRange.HeadlampAngle, "HEADLAMP ANGLE: Headlamp cone angle in degrees. Allowed range: 1 to 180.");
        AddSwitch(nameof(Setting.RestrictLight), "RESTRICT LIGHT", "RESTRICT LIGHT: Headlamp light is blocked by walls and props.");
        AddSwitch(nameof(Setting.PlayerCollisions), "PLAYER COLLISIONS", "PLAYER COLLISIONS: When disabled, players can pass through each other without blocking one another, which can help on parkour maps.");
        AddSwitch(nameof(Setting.Cheats), "CHEATS", "CHEATS: Allows the cheats opened with SPACE + END.");
        AddSwitch(nameof(Setting.AllowSwap), "ALLOW SWAP", "ALLOW SWAP: Allows players to use /swap to choose a different character for their next respawn.");
        AddSwitch(nameof(Setting.AllowScaleChanging), "ALLOW SCALE CHANGING", "ALLOW SCALE CHANGING: Allows players to use /scale between 0.25 and 2.0.");
        AddSwitch(nameof(Setting.AllowObserver), "ALLOW OBSERVER", "ALLOW OBSERVER: Allows the OBSERVER keyboard easter egg.");
        AddSwitch(nameof(Setting.Teams), "TEAMS", null);
        // The number on the button comes from parsing the text at each view, so it follows the
        // text without being stored. GG SEQUENCE below works the same way.
        AddEditor(nameof(Setting.TeamsCfg), "TEAMS CFG", static settings => LobbyTeamRules.Parse(settings.TeamsCfg).Count, teams.Open, "Team spawn IDs follow this order: 0 = first team, 1 = second team, etc.");
        AddDecimal(nameof(Setting.InitialScale), "INITIAL SCALE", SettingRange.InitialScale, "INITIAL SCALE: The character scale assigned when a player joins or respawns. Allowed range: 0.25 to 2.0.");
        AddWeapons(nameof(Setting.StartingWeapon), "STARTING WEAPON", "STARTING WEAPON: Click a slot to choose the weapon assigned when a player joins. Default keeps the normal loadout, None clears the slot, Random selects a random weapon.");
        AddWeapons(nameof(Setting.RespawnWeapon), "RESPAWN WEAPON", "RESPAWN WEAPON: Click a slot to choose the weapon assigned after respawn. Default keeps the normal loadout, None clears the slot, Random selects a random weapon.");
        AddAmmo(nameof(Setting.StartingAmmo), "STARTING AMMO", "STARTING AMMO: Reserve ammo given to each player when they join, for each of the four ammo types.");
        AddAmmo(nameof(Setting.RespawnAmmo), "RESPAWN AMMO", "RESPAWN AMMO: Reserve ammo given to each player after respawn, for each of the four ammo types.");
        AddSwitch(nameof(Setting.PropHunt), "PROP HUNT", "PROP HUNT: Hunters search for players hiding as props. (LMB on hunter to stun)");
        AddWhole(nameof(Setting.PropHuntTime), "PROP HUNT TIME", SettingRange.PropHuntTime, null);
        AddWhole(nameof(Setting.PropHuntHunters), "PROP HUNT HUNTERS", SettingRange.PropHuntHunters, "Number of hunters selected each round.");
        AddDecimal(nameof(Setting.PropHuntShotPenalty), "SHOT PENALTY", SettingRange.PropHuntShotPenalty, "Maximum health percentage lost when a hunter misses a shot (also applies to missed kicks).");
        AddDecimal(nameof(Setting.PropHuntShotHealing), "SHOT HEALING", SettingRange.PropHuntShotHealing, "Maximum health percentage restored when a hunter shoots a prop.");
        AddDecimal(nameof(Setting.PropHuntTelekinesisPenalty), "TELEKINESIS PENALTY", SettingRange.PropHuntTelekinesisPenalty, "Maximum health percentage lost per interval while holding an ordinary object with telekinesis.");
        AddDecimal(nameof(Setting.PropHuntTelekinesisInterval), "TELEKINESIS INTERVAL", SettingRange.PropHuntTelekinesisInterval, "Seconds between telekinesis penalties. Allowed range: 0.01 to 3600.");
        AddSwitch(nameof(Setting.PropHuntLocator), "LOCATOR", "Allow hunters to press J to reveal props for 3 seconds.");
        AddDecimal(nameof(Setting.PropHuntLocatorCooldown), "LOCATOR COOLDOWN", SettingRange.PropHuntLocatorCooldown, "Seconds before each hunter can use the locator again.");
        AddDecimal(nameof(Setting.PropHuntStunCooldown), "STUN COOLDOWN", SettingRange.PropHuntStunCooldown, "Seconds before a prop can stun again. Zero disables the cooldown.");
        AddDecimal(nameof(Setting.PropHuntChangeCooldown), "PROP CHANGE COOLDOWN", SettingRange.PropHuntChangeCooldown, "Seconds before a prop can change disguise again. Zero disables the cooldown.");
        AddSwitch(nameof(Setting.GunGame), "GUNGAME", "GUNGAME: Each kill advances to the next weapon in GG SEQUENCE.");
        AddEditor(nameof(Setting.GGSequence), "GG SEQUENCE", static settings => LobbyWeaponRules.Sequence(settings.GGSequence).Count, chain.Open, "GG SEQUENCE: Edit the ordered weapon chain. Add, replace, reorder or remove any stage.");
        AddOnDeath();
        AddTuner();
        // The corner is written into these two titles, and so is part of the words kept for their
        // rows too.
        AddSwitch(nameof(Setting.VornTunerPlayers), "∟ APPLY TO PLAYERS", null);
        AddSwitch(nameof(Setting.VornTunerNpcs), "∟ APPLY TO NPCs", null);
    }

    /// <summary>
    /// A null setting marks a row of an add-on, and a null tip leaves the row without a tooltip.
    /// Rows have to be appended to the end of the list: AddSections finds the new ones by skipping
    /// as many as there were before.
    /// </summary>
    Transform AddRow(string? setting, string? tip, params string[] words)
    {
        Box row = LobbyKit.CreateRow(list);
        row.Owner.Name = setting ?? "Add-on";
        // What is scrolled away costs nothing.
        row.Clips = true;
        if (tip != null) ui.Tooltips.Add(row, tip);
        rows.Add(new(setting, row, words));
        return row.Transform;
    }

    /// <summary>
    /// GetField finds public fields and not properties. For any other name it gives null, which the
    /// exclamation mark hides from the compiler, so the failure would come at the first read or
    /// write.
    /// </summary>
    static FieldInfo FieldOf(string setting) => typeof(Setting).GetField(setting)!;

    /// <summary>How far the title is moved by the mark of a setting that only counts together with the one above it.</summary>
    static float Mark(Transform row, string setting)
    {
        // The three settings named here stand without a mark even where the schema gives them a
        // parent. Zero leaves the title at Left, and nothing is drawn.
        if (!LobbySettingsSchema.HasParent(setting) || setting is nameof(Setting.RespawnWeapon) or nameof(Setting.RespawnAmmo) or nameof(Setting.HealthFactor)) return 0;
        LobbyKit.CreateText(row, "∟", Left + MarkWidth / 2, 0, MarkWidth, 32, 15, HorizontalAlignment.Left, color: LobbyKit.Dim);
        return MarkWidth;
    }

    /// <summary>
    /// Texts are placed by their middle, hence the half width. A title 290 wide with a mark before
    /// it stands at -260 + 16 + 145 = -99 and so begins at -244.
    /// </summary>
    static void AddTitle(Transform row, string title, float width, float indent = 0, bool tags = true) =>
        LobbyKit.CreateText(row, title, Left + indent + width / 2, 0, width, 32, 15, HorizontalAlignment.Left, tags: tags);

    void AddSwitch(string setting, string title, string? tip)
    {
        FieldInfo field = FieldOf(setting);
        Transform row = AddRow(setting, tip, title);
        // Starts as off, and the view below brings the real value. Mark draws the corner while the
        // argument is worked out and moves the label from -40 to -24.
        Toggle toggle = LobbyKit.CreateToggle(row, title, false, labelX: Mark(row, setting) - 40);
        // Own is asked for at each change and not captured, so the value goes into the settings
        // that are current then.
        toggle.Changed.Add(isOn => field.SetValue(Own, isOn));
        hostsOnly.Add(toggle);
        // Set quietly, so that showing a value does not come back as a change made by the player.
        // The field has to be a bool, or the cast throws.
        views.Add(settings => toggle.SetQuietly((bool)field.GetValue(settings)!));
    }

    /// <summary>
    /// The field takes as many characters as the highest value has: a Most of 100 allows three.
    /// That still lets 999 be typed, which is left for the moment when the settings are applied.
    /// </summary>
    void AddWhole(string setting, string title, SettingRange range, string? tip) =>
        AddNumber(setting, title, InputKind.WholeNumber, $"{range.Most}".Length, string.Create(CultureInfo.InvariantCulture, $"[{range.Least}..{range.Most}]"), tip);

    /// <summary>
    /// The format keeps one decimal and adds a second where needed: 1 becomes 1.0 and 0.25 stays
    /// 0.25. The invariant culture writes a point whatever the language of the computer.
    /// </summary>
    void AddDecimal(string setting, string title, SettingRange range, string tip) =>
        AddNumber(setting, title, InputKind.Decimal, LongestDecimal, string.Create(CultureInfo.InvariantCulture, $"[{range.Least:0.0#}..{range.Most:0.0#}]"), tip);

    void AddNumber(string setting, string title, InputKind kind, int limit, string range, string? tip)
    {
        Transform row = AddRow(setting, tip, title);
        // Mark does two things here: it draws the corner, if there is one, and its result moves
        // the title out of the corner's way.
        AddTitle(row, title, 290, Mark(row, setting));
        InputField field = AddField(row, 195, 120, limit, kind, range);
        Bind(field, setting);
    }

    /// <summary>
    /// Serves numbers, the password, ammo and the inputs of add-ons alike. Whatever is made here is
    /// closed to guests through hostsOnly; binding the field to a value is left to the caller.
    /// </summary>
    InputField AddField(Transform row, float x, float width, int limit, InputKind kind, string? range)
    {
        InputField field = LobbyKit.CreateInput(row, "", x, 0, width, 36, limit, centred: kind != InputKind.Text);
        field.Accepts = kind;
        hostsOnly.Add(field);
        // The text ends 10 before the field: for a field 120 wide at 195 its middle is at 55 and
        // its right end at 125, while the field begins at 135.
        if (range != null) LobbyKit.CreateText(row, range, x - width / 2 - 80, 0, 140, 24, 12, HorizontalAlignment.Right, color: LobbyKit.Dim.WithAlpha(0.8f));
        return field;
    }

    /// <summary>
    /// For settings kept as strings, numbers among them. Text goes in as typed, even when it is
    /// empty or half a number, and a null in the settings shows as an empty field.
    /// </summary>
    void Bind(InputField input, string setting)
    {
        FieldInfo field = FieldOf(setting);
        input.Changed.Add(text => field.SetValue(Own, text));
        views.Add(settings => MultiplayerLobbyUi.ShowIn(input, (string?)field.GetValue(settings) ?? ""));
    }

    void AddPassword()
    {
        Transform row = AddRow(nameof(Setting.Password), "PASSWORD: Required to join this lobby. Leave empty to allow anyone to join.", "PASSWORD");
        AddTitle(row, "PASSWORD", 150);
        InputField field = AddField(row, 80, 350, LongestPassword, InputKind.Text, null);
        // This field has two views. The one from Bind shows the text; the one added next ignores
        // the settings and uses the same round to follow the focus.
        Bind(field, nameof(Setting.Password));
        // Whoever looks over the host's shoulder reads it only while it is being written.
        views.Add(_ => field.IsSecret = !field.IsFocused);
    }

    /// <summary>
    /// For settings whose text is too involved for a single field: the row shows how many entries
    /// there are, and open leads to the dialog that edits them. EDIT goes into the words of the row
    /// along with the title.
    /// </summary>
    void AddEditor(string setting, string title, Func<Setting, int> count, Action open, string tip)
    {
        const string edit = "EDIT";
        Transform row = AddRow(setting, tip, title, edit);
        AddTitle(row, title, 210, Mark(row, setting));
        Button button = LobbyKit.CreateButton(row, edit, 115, 0, 280, 36);
        button.Clicked.Add(open);
        // Guests cannot open these editors, unlike the one that AddTuner adds.
        hostsOnly.Add(button);
        Label label = button.GetInChildren<Label>()!;
        // The count is taken from the settings handed to the view, not from Own. Three entries
        // read "EDIT // 3", and the label has to keep its tags on for the colours to work.
        views.Add(settings => label.Text = $"{edit} <color=#59616D>//</color> <color=#F29A64>{count(settings)}</color>");
    }

    void AddOnDeath()
    {
        (string Name, GunGameDeathMode Mode, float X, float Width)[] choices = [("RESET", GunGameDeathMode.Reset, -50, 100), ("ROLLBACK", GunGameDeathMode.Rollback, 75, 130), ("NONE", GunGameDeathMode.None, 200, 100)];
        // The names of the choices join the words of the row, so it can be found by ROLLBACK as
        // well as by its title.
        Transform row = AddRow(nameof(Setting.GGOnDeath), "ON DEATH: Reset starts the sequence over, Rollback moves back one weapon, None keeps the current weapon.", ["ON DEATH", .. choices.Select(static c => c.Name)]);
        AddTitle(row, "ON DEATH", 150, Mark(row, nameof(Setting.GGOnDeath)));
        // The buttons stand 10 apart: they reach from -100 to 0, from 10 to 140 and from 150 to
        // 250. A foreach has fresh variables in each round, so the lambdas below need no copies.
        foreach ((string name, GunGameDeathMode mode, float x, float width) in choices)
        {
            Button button = LobbyKit.CreateButton(row, name, x, 0, width, 36, 14);
            button.Clicked.Add(() => Own.GGOnDeath = mode);
            hostsOnly.Add(button);
            // Each button compares the setting with its own mode, so a choice marks one and clears
            // the other two without their knowing of each other.
            views.Add(settings => LobbyKit.SetModeButton(button, settings.GGOnDeath == mode));
        }
    }

    /// <summary>A guest may look into it.</summary>
    void AddTuner()
    {
        Transform row = AddRow(nameof(Setting.VornTuner), "VORNTUNER: Tune individual specie stats.", "VORNTUNER", "EDIT");
        AddTitle(row, "VORNTUNER", 180);
        // Left out of hostsOnly, so the change of role does not close it. It has no view either,
        // since its text does not depend on the settings.
        LobbyKit.CreateButton(row, "EDIT", 115, 0, 280, 36).Clicked.Add(tuner.Open);
    }
}
