/*
 * Builds one table of the public fields of LobbySettings and their attributes by reflection, and
 * answers from it for the settings file, the command line and the visibility of settings. The
 * static constructor checks the table at first use, so the other methods can rely on unique keys
 * and flags and on conditions without circles. BindConfig loads the file and returns savers for
 * writing back, while ApplyCommandLine changes only what the arguments name. A new setting needs
 * its attribute and a type that the switches of those two methods know.
 */
using System.Reflection;

namespace Vornak.Online;

/// <summary>What the settings file, the command line and the lobby window need to know of each setting.</summary>
public static class LobbySettingsSchema
{
    /// <summary>
    /// Must stay above visibility: static initialisers run in the order of the text, and the next
    /// one reads this table.
    /// </summary>
    static readonly (FieldInfo Field, LobbySettingAttribute About)[] fields = [.. typeof(LobbySettings).GetFields().Select(static field =>
        (field, field.GetCustomAttribute<LobbySettingAttribute>() ?? throw new InvalidOperationException($"Lobby setting lacks metadata: {field.Name}")))];

    /// <summary>
    /// Holds an entry for each field, with an empty array where there are no conditions, so a
    /// lookup by a known name finds something.
    /// </summary>
    static readonly Dictionary<string, LobbySettingVisibleWhenAttribute[]> visibility =
        fields.ToDictionary(static f => f.Field.Name, static f => f.Field.GetCustomAttributes<LobbySettingVisibleWhenAttribute>().ToArray());

    /// <summary>
    /// Runs after both initialisers. An exception here makes the whole type unusable for the rest
    /// of the run, so a wrong attribute shows at first use.
    /// </summary>
    static LobbySettingsSchema()
    {
        // Case is ignored because arguments are matched that way: "--pvp" and "--PVP" would be one
        // flag.
        HashSet<string> keys = new(StringComparer.OrdinalIgnoreCase), flags = new(StringComparer.OrdinalIgnoreCase);
        foreach ((FieldInfo field, LobbySettingAttribute about) in fields)
        {
            if (about is { ConfigKey: null, CommandLineFlag: null })
                throw new InvalidOperationException($"Lobby setting has no persistence or command-line binding: {field.Name}");
            if (about.ConfigKey is { } key && !keys.Add(key)) throw new InvalidOperationException($"Duplicate lobby config key: {key}");
            if (about.CommandLineFlag is { } flag && !flags.Add(flag)) throw new InvalidOperationException($"Duplicate lobby command-line flag: {flag}");
            CheckConditions(field.Name, []);
        }
    }

    /// <summary>
    /// Walks the conditions depth first, with path holding only the settings between the start and
    /// here. If A depends on B and B on A, the second visit to A throws. IsVisible recurses without
    /// such a check and relies on this one to come to an end.
    /// </summary>
    static void CheckConditions(string setting, HashSet<string> path)
    {
        if (!path.Add(setting)) throw new InvalidOperationException($"Circular lobby setting visibility dependency: {setting}");
        foreach (LobbySettingVisibleWhenAttribute condition in visibility[setting])
        {
            // Comes before the recursion, which looks the name up in visibility and would fail on
            // an unknown one.
            if (!fields.Any(f => f.Field.Name == condition.Setting && f.Field.FieldType == typeof(bool)))
                throw new InvalidOperationException($"Visibility condition for {setting} requires a boolean lobby setting: {condition.Setting}");
            CheckConditions(condition.Setting, path);
        }
        // Leaving the path lets two conditions share a parent without being taken for a circle.
        path.Remove(setting);
    }

    internal static IEnumerable<(FieldInfo Field, LobbySettingAttribute About)> Fields => fields;

    /// <summary>
    /// Takes over what the file holds. Each saver that is returned puts one setting back into its entry and tells whether that
    /// changed it.
    /// </summary>
    public static List<Func<bool>> BindConfig(ConfigFile config, Func<LobbySettings> currentSettings)
    {
        List<Func<bool>> savers = [];
        foreach ((FieldInfo field, LobbySettingAttribute about) in fields)
        {
            if (about.ConfigKey is not { } key) continue;
            savers.Add(field.FieldType switch
            {
                Type type when type == typeof(bool) => Bind(false),
                Type type when type == typeof(string) => Bind(""),
                Type type when type == typeof(GunGameDeathMode) => Bind(GunGameDeathMode.Reset),
                _ => throw new InvalidOperationException($"Unsupported lobby config field: {field.Name}")
            });

            // Captures the field and key of this round of the loop. What the settings hold at
            // binding becomes the entry's default, then the entry's value is written over it.
            Func<bool> Bind<T>(T missing) where T : notnull
            {
                ConfigEntry<T> entry = config.Bind("Lobby", key, Current(), about.Description, about.IsSecret);
                field.SetValue(currentSettings(), entry.Value);
                return () => SetIfChanged(entry, Current());

                // Asks for the settings object anew each time, so a saver stores from the one in
                // use when it runs. A null string counts as empty.
                T Current() => (T?)field.GetValue(currentSettings()) ?? missing;
            }
        }
        return savers;
    }

    /// <summary>
    /// Assigns only on a difference, and the result tells the caller whether there was one.
    /// </summary>
    public static bool SetIfChanged<T>(ConfigEntry<T> entry, T value) where T : notnull
    {
        if (entry.Value.Equals(value)) return false;
        entry.Value = value;
        return true;
    }

    /// <summary>For people: "--lives VALUE", "--connection Relay|P2P", and "--[no-]pvp" for a switch.</summary>
    public static IEnumerable<(string Name, string About)> CommandLineOptions =>
        from setting in fields
        let flag = setting.About.CommandLineFlag
        where flag != null
        let type = setting.Field.FieldType
        select (type == typeof(bool) ? $"--[no-]{flag[2..]}" : $"{flag} {(type.IsEnum ? string.Join('|', Enum.GetNames(type)) : "VALUE")}", setting.About.Description);

    /// <summary>The argument behind the flag; empty when there is none.</summary>
    public static string CommandLineValue(string[] args, string flag)
    {
        // The first occurrence counts. A flag in last place has no argument behind it and gives an
        // empty text, like a missing flag.
        int place = Array.FindIndex(args, a => a.Equals(flag, StringComparison.OrdinalIgnoreCase));
        return place >= 0 && place + 1 < args.Length ? args[place + 1] : "";
    }

    public static bool HasCommandLineFlag(string[] args, string flag) => args.Contains(flag, StringComparer.OrdinalIgnoreCase);

    /// <summary>What makes no sense changes nothing.</summary>
    public static void ApplyCommandLine(LobbySettings settings, string[] args)
    {
        foreach ((FieldInfo field, LobbySettingAttribute about) in fields)
        {
            if (about.CommandLineFlag is not { } flag) continue;
            string value = CommandLineValue(args, flag);
            // Null means that nothing usable was given, and the setting keeps its value. Blank
            // text counts as nothing too.
            object? given = field.FieldType switch
            {
                Type type when type == typeof(bool) => Switch(args, flag, value),
                Type type when type == typeof(string) => string.IsNullOrWhiteSpace(value) ? null : value,
                Type type when type == typeof(ConnectionMode) => Named<ConnectionMode>(value),
                Type type when type == typeof(GunGameDeathMode) => Named<GunGameDeathMode>(value),
                _ => throw new InvalidOperationException($"Unsupported lobby command-line field: {field.Name}")
            };
            if (given != null) field.SetValue(settings, given);
        }
    }

    /// <summary>"--pvp", "--pvp true" and "--pvp 1" switch on; "--pvp false", "--pvp 0" and "--no-pvp" switch off.</summary>
    static object? Switch(string[] args, string flag, string value)
    {
        // An explicit value wins over "--no-pvp". In "--pvp --lives 3" the value read is
        // "--lives", which is neither true, false, 1 nor 0, so the presence of the flag decides
        // below.
        if (bool.TryParse(value, out bool read)) return read;
        if (value == "1") return true;
        if (value == "0" || HasCommandLineFlag(args, $"--no-{flag[2..]}")) return false;
        return HasCommandLineFlag(args, flag) ? true : null;
    }

    /// <summary>
    /// Enum.TryParse also accepts any number that fits the type, so IsDefined is needed to turn
    /// away those that name no member.
    /// </summary>
    static object? Named<T>(string value) where T : struct, Enum =>
        Enum.TryParse(value, ignoreCase: true, out T read) && Enum.IsDefined(read) ? read : null;

    /// <summary>A setting shows only if all settings above it do.</summary>
    public static bool IsVisible(string setting, Func<string, bool> readBoolean) =>
        visibility.TryGetValue(setting, out LobbySettingVisibleWhenAttribute[]? conditions)
            ? conditions.All(c => readBoolean(c.Setting) == c.Value && IsVisible(c.Setting, readBoolean))
            : throw new ArgumentException($"Unknown lobby setting: {setting}", nameof(setting));

    public static bool HasParent(string setting) => visibility[setting].Length > 0;
}
