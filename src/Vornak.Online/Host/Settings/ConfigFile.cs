using System.Text;

namespace Vornak.Online;

/// <summary>
/// Preferences as text that a person can read: sections with "key = value", each key behind its description. Keys that nobody
/// asks for stay in the file. Main thread.
/// </summary>
public sealed class ConfigFile
{
    readonly OrderedDictionary<(string Section, string Key), ConfigEntryBase> entries = [];

    /// <summary>Values from the file that no entry has claimed yet.</summary>
    readonly OrderedDictionary<(string Section, string Key), string> orphaned = [];

    string written = "";

    public string ConfigFilePath { get; }

    public ConfigFile(string configPath)
    {
        ConfigFilePath = configPath;
        Reload();
    }

    public void Reload()
    {
        orphaned.Clear();
        // A crash while writing leaves only the version before.
        string? file = Array.Find([ConfigFilePath, Files.Previous(ConfigFilePath)], File.Exists);
        if (file == null) return;
        try { written = File.ReadAllText(file); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The settings of online play cannot be read and have their defaults: {error.Message}");
            return;
        }
        string section = "";
        foreach (string raw in written.Split('\n'))
        {
            string line = raw.Trim();
            if (line.StartsWith('#')) continue;
            if (line.StartsWith('[') && line.EndsWith(']'))
            {
                section = line[1..^1].Trim();
                continue;
            }
            int equals = line.IndexOf('=');
            if (equals <= 0) continue;
            (string, string) name = (section, line[..equals].Trim());
            string value = line[(equals + 1)..].Trim();
            if (entries.TryGetValue(name, out ConfigEntryBase? entry)) entry.SetSerializedValue(value);
            else orphaned[name] = value;
        }
    }

    /// <summary>The entry of that name, with the value from the file if there is one that makes sense.</summary>
    public ConfigEntry<T> Bind<T>(string section, string key, T defaultValue, string description, bool isSecret = false) where T : notnull
    {
        if (entries.GetValueOrDefault((section, key)) is ConfigEntry<T> known) return known;
        ConfigEntry<T> entry = new(section, key, defaultValue, description, isSecret);
        if (orphaned.Remove((section, key), out string? value)) entry.SetSerializedValue(value);
        entries[(section, key)] = entry;
        return entry;
    }

    /// <summary>Replaces the file if something has changed.</summary>
    public void Save()
    {
        string text = Text();
        if (text == written) return;
        try
        {
            Files.Replace(ConfigFilePath, text);
            // It may hold a password that anybody can read.
            File.Delete(Files.Previous(ConfigFilePath));
            written = text;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[PluginHost shim] config save failed: {error.Message}");
        }
    }

    string Text()
    {
        StringBuilder text = new("## Settings file was created by plugin (Brisko Vornak Mobile PluginHost shim)\n\n");
        foreach (IGrouping<string, ConfigEntryBase> section in entries.Values.GroupBy(static e => e.Section).OrderBy(static s => s.Key, StringComparer.Ordinal))
        {
            text.Append($"[{section.Key}]\n");
            foreach (ConfigEntryBase entry in section)
            {
                if (entry.Description.Length > 0) text.Append($"## {entry.Description.Replace("\n", "\n## ")}\n");
                text.Append($"# Setting type: {entry.SettingType.Name}\n{entry.Key} = {entry.GetSerializedValue()}\n\n");
            }
        }
        foreach (((string section, string key), string value) in orphaned) text.Append($"[{section}]\n{key} = {value}\n\n");
        return text.ToString();
    }
}
