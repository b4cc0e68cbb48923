/*
 * Keeps named lobby settings in a JSON file that is read and written by walking
 * LobbySettingsSchema.Fields, so a bool, string or enum field listed there needs no code here.
 * Load tries the JSON file, then its previous version, then the older text file, whose presets it
 * hands to Save so that the next Load finds JSON. Save turns the presets into JSON, reads the
 * result back through Deserialize and replaces the file only if both agree. Secrets are protected
 * in ToJson and made readable again in ReadSettings.
 */
using System.Reflection;
using System.Text;

namespace Vornak.Online;

/// <summary>The presets in one JSON file. Those of an older file, a line for each, are taken over once.</summary>
public static class LobbyPresetStore
{
    /// <summary>In the order of an old line, behind the name.</summary>
    static readonly string[] legacyFields =
    [
        nameof(LobbySettings.Pvp), nameof(LobbySettings.CanGrab), nameof(LobbySettings.GrabOnlyUnconscious), nameof(LobbySettings.AllowRespawn),
        nameof(LobbySettings.AutoRestart), nameof(LobbySettings.RespawnAtStart), nameof(LobbySettings.PlayerCollisions), nameof(LobbySettings.Cheats),
        nameof(LobbySettings.AllowSwap), nameof(LobbySettings.AllowScaleChanging), nameof(LobbySettings.AllowObserver), nameof(LobbySettings.Teams),
        nameof(LobbySettings.TeamsCfg), nameof(LobbySettings.InitialScale), nameof(LobbySettings.StartingWeapon), nameof(LobbySettings.RespawnWeapon),
        nameof(LobbySettings.StartingAmmo), nameof(LobbySettings.RespawnAmmo), nameof(LobbySettings.RespawnTime), nameof(LobbySettings.NumberOfLives),
        nameof(LobbySettings.HealthFactor), nameof(LobbySettings.RegenFactor), nameof(LobbySettings.MaxPlayers), nameof(LobbySettings.ConnectionMode)
    ];

    public static string JsonPath => Path.Combine(Paths.ConfigPath, "VornakMultiplayer.LobbyPresets.json");
    public static string LegacyPath => Path.Combine(Paths.ConfigPath, "VornakMultiplayer.LobbyPresets.txt");

    /// <summary>Where the file is damaged, by a power cut for example, the version before it counts, then the older file.</summary>
    public static List<LobbyPreset> Load()
    {
        // Holds the first failure, which is that of the newer file if both are damaged. Only
        // damaged content moves on to the next file; an error in reading the disk goes to the
        // caller.
        Exception? damage = null;
        foreach (string file in (string[])[JsonPath, Files.Previous(JsonPath)])
        {
            if (!File.Exists(file)) continue;
            try { return Deserialize(File.ReadAllText(file)); }
            catch (Exception error) when (error is FormatException or InvalidDataException) { damage ??= error; }
        }
        // No file at all means no presets and gives an empty list, but damage without an older
        // file to fall back on is thrown, so the caller can tell the two apart.
        if (!File.Exists(LegacyPath)) return damage == null ? [] : throw damage;
        if (damage != null) VornakMultiplayerPlugin.LogInfo($"Invalid lobby preset JSON, loading legacy presets: {damage.Message}");
        return LoadLegacy();
    }

    /// <summary>Fails with an <see cref="InvalidDataException"/> or <see cref="FormatException"/>; a preset that is none is left out.</summary>
    public static List<LobbyPreset> Deserialize(string json)
    {
        if (MiniJson.Deserialize(json) is not IDictionary<string, object?> file || !file.TryGetValue("presets", out object? listed) || listed is not List<object?> presets)
            throw new InvalidDataException("Invalid lobby preset JSON.");
        List<LobbyPreset> read = [];
        foreach (object? element in presets)
        {
            if (element is not IDictionary<string, object?> preset) continue;
            if (preset.TryGetValue("name", out object? name) && name is string text && !string.IsNullOrWhiteSpace(text)
                && preset.TryGetValue("settings", out object? settings) && settings is IDictionary<string, object?> members)
                read.Add(new() { name = text, settings = ReadSettings(members) });
        }
        return read;
    }

    /// <summary>
    /// Starts from the defaults, so a setting missing from the JSON keeps its default and an
    /// unknown member is ignored. A value of the wrong type, such as the text "true" for a flag,
    /// throws, which fails the whole file and not just this preset.
    /// </summary>
    static LobbySettings ReadSettings(IDictionary<string, object?> members)
    {
        LobbySettings settings = new();
        foreach ((FieldInfo field, LobbySettingAttribute about) in LobbySettingsSchema.Fields)
            if (members.TryGetValue(field.Name, out object? value))
                field.SetValue(settings, value switch
                {
                    long number when field.FieldType.IsEnum => Enum.ToObject(field.FieldType, number),
                    string text when field.FieldType == typeof(string) => about.IsSecret ? ProtectedText.Unprotect(text) : text,
                    null when field.FieldType == typeof(string) => null,
                    bool flag when field.FieldType == typeof(bool) => flag,
                    _ => throw new InvalidDataException($"Invalid lobby preset setting: {field.Name}")
                });
        return settings;
    }

    static List<LobbyPreset> LoadLegacy()
    {
        List<LobbyPreset> presets = [];
        foreach (string line in File.ReadLines(LegacyPath))
        {
            // Each part is Base64, which has no '|', so the split cannot cut a value. A name and
            // 24 settings make 25 parts; a line with any other number is skipped.
            string[] fields = line.Split('|');
            if (fields.Length != legacyFields.Length + 1) continue;
            try
            {
                if (DecodeLegacyField(fields[0]) is var name && !string.IsNullOrWhiteSpace(name))
                    presets.Add(new() { name = name, settings = ReadLegacySettings(fields[1..]) });
            }
            catch (FormatException error) { VornakMultiplayerPlugin.LogInfo($"Invalid legacy lobby preset: {error.Message}"); }
        }
        if (presets.Count == 0) return presets;
        // A failed save costs only the move to JSON: the presets are still returned, and the older
        // file is still there for the next Load.
        try { Save(presets); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            VornakMultiplayerPlugin.LogInfo($"Could not migrate lobby presets: {error.Message}");
        }
        return presets;
    }

    /// <summary>
    /// Position decides which setting a value belongs to, so the order of legacyFields must stay.
    /// Settings not listed there keep their defaults, and so does ConnectionMode when its text
    /// cannot be parsed.
    /// </summary>
    static LobbySettings ReadLegacySettings(string[] values)
    {
        LobbySettings settings = new();
        foreach ((string name, string value) in legacyFields.Zip(values))
        {
            FieldInfo field = typeof(LobbySettings).GetField(name)!;
            if (field.FieldType == typeof(bool)) field.SetValue(settings, DecodeLegacyBool(value));
            else if (field.FieldType == typeof(string)) field.SetValue(settings, DecodeLegacyField(value));
            else if (Enum.TryParse(DecodeLegacyField(value), out ConnectionMode mode)) settings.ConnectionMode = mode;
        }
        return settings;
    }

    /// <summary>
    /// Throws a FormatException on bad Base64, which makes LoadLegacy drop that line alone.
    /// </summary>
    static string DecodeLegacyField(string text) => Encoding.UTF8.GetString(Convert.FromBase64String(text));

    /// <summary>
    /// Unreadable text gives false, even for a setting whose default is true.
    /// </summary>
    static bool DecodeLegacyBool(string text) => bool.TryParse(DecodeLegacyField(text), out bool value) && value;

    /// <summary>Writes nothing unless the text reads back as what was given. The file before stays as a backup.</summary>
    public static void Save(IReadOnlyList<LobbyPreset> presets)
    {
        string json = MiniJson.Serialize(new OrderedDictionary<string, object?> { ["presets"] = presets.Select(ToJson).ToArray() });
        // Zip stops at the shorter list, but ToJson has already refused each preset that
        // Deserialize would leave out, so no missing one goes unnoticed.
        if (!Deserialize(json).Zip(presets).All(static pair => AreEqual(pair.First, pair.Second)))
            throw new InvalidDataException("Could not serialize lobby presets.");
        Files.Replace(JsonPath, json);
    }

    /// <summary>
    /// Enums go out as long because ReadSettings accepts them only as numbers: ConnectionMode.Auto
    /// becomes 2. Reordering an enum's members would thus change the meaning of stored presets.
    /// </summary>
    static OrderedDictionary<string, object?> ToJson(LobbyPreset preset)
    {
        if (string.IsNullOrWhiteSpace(preset?.name) || preset.settings is null) throw new InvalidDataException("Invalid lobby preset.");
        OrderedDictionary<string, object?> settings = [];
        foreach ((FieldInfo field, LobbySettingAttribute about) in LobbySettingsSchema.Fields)
            settings[field.Name] = field.GetValue(preset.settings) switch
            {
                Enum name => Convert.ToInt64(name),
                string secret when about.IsSecret => ProtectedText.Protect(secret),
                var value => value
            };
        return new() { ["name"] = preset.name, ["settings"] = settings };
    }

    /// <summary>
    /// Compares the secrets in readable form, since their protected text differs each time.
    /// </summary>
    static bool AreEqual(LobbyPreset a, LobbyPreset b) =>
        a.name == b.name && LobbySettingsSchema.Fields.All(f => Equals(f.Field.GetValue(a.settings), f.Field.GetValue(b.settings)));
}
