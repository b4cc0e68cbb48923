/*
 * Writes real config and preset files and reads them back. The constructor points the static
 * Files.Data at a new temporary folder for each test, and Dispose deletes it and puts the former
 * path back, so no other test may change Files.Data meanwhile. The config tests go through Open,
 * which stands for a fresh start of the game; the preset tests call LobbyPresetStore directly.
 */
using Vornak.Engine.Platform;
using Vornak.Online;

namespace Vornak.Tests.Host;

/// <summary>What online play keeps between runs.</summary>
public sealed class FilesTests : IDisposable
{
    readonly string before = Files.Data;

    public FilesTests() => Files.Data = Directory.CreateTempSubdirectory().FullName;

    public void Dispose()
    {
        Directory.Delete(Files.Data, recursive: true);
        Files.Data = before;
    }

    static string ConfigPath => Path.Combine(Paths.ConfigPath, "test.cfg");

    /// <summary>
    /// Binds new settings to a newly read file, so nothing can survive from an earlier call except
    /// through the disk. A saver returns true if its setting had something new to store.
    /// </summary>
    static (ConfigFile File, LobbySettings Settings, List<Func<bool>> Savers) Open()
    {
        ConfigFile file = new(ConfigPath);
        LobbySettings settings = new();
        return (file, settings, LobbySettingsSchema.BindConfig(file, () => settings));
    }

    [Fact]
    public void Settings_come_back_and_the_password_is_readable_nowhere()
    {
        // Spaces around names are ignored, the line behind # does not count, "yes" is no flag and
        // leaves Cheats off, the death mode is read in any case, and of two MaxPlayers lines the
        // last wins. The line without a name is skipped.
        File.WriteAllText(ConfigPath, "[ Lobby ]\n# Pvp = false\nPvp=true\nCheats = yes\nGGOnDeath = rollback\nPassword = open sesame\nMaxPlayers = 3\nMaxPlayers = 7\n=x\nOldSetting = 5\n");
        (ConfigFile? file, LobbySettings? settings, List<Func<bool>>? savers) = Open();
        Assert.Equal((true, false, GunGameDeathMode.Rollback, "open sesame", "7"), (settings.Pvp, settings.Cheats, settings.GGOnDeath, settings.Password, settings.MaxPlayers));

        settings.TeamsCfg = "a\\b\nc";
        // Count runs all savers, so this also hands the new text to the file before Save. Only
        // TeamsCfg was changed, so only one says so.
        Assert.Equal(1, savers.Count(static saver => saver()));
        file.Save();
        string text = File.ReadAllText(ConfigPath);
        // Backslash and line break are escaped, else the value would spill into a second line and
        // be read as another setting.
        Assert.Contains("TeamsCfg = a\\\\b\\nc\n", text);
        Assert.Contains("GGOnDeath = Rollback\n", text);
        // A setting that nobody binds is kept at the end under its section instead of being lost.
        Assert.EndsWith("[Lobby]\nOldSetting = 5\n\n", text);
        // The password stood in plain text in the file read above, so saving must replace it there
        // and leave no plain copy in a file beside it.
        Assert.All(Directory.GetFiles(Files.Data, "*", SearchOption.AllDirectories), static f => Assert.DoesNotContain("sesame", File.ReadAllText(f)));

        (file, settings, _) = Open();
        Assert.Equal(("open sesame", "a\\b\nc"), (settings.Password, settings.TeamsCfg));
        file.Save();
        Assert.Equal(text, File.ReadAllText(ConfigPath));
    }

    [Fact]
    public void Presets_keep_every_setting_and_their_last_version()
    {
        LobbyPreset duel = new() { name = "Duel", settings = new() { Pvp = true, Password = "sesame", ConnectionMode = ConnectionMode.Auto, TeamsCfg = null! } };
        LobbyPresetStore.Save([duel]);
        // The second save turns the first file into the .bak, which is why one preset is expected
        // there and two in the main file.
        LobbyPresetStore.Save([duel, new() { name = "Calm" }]);
        List<LobbyPreset> read = LobbyPresetStore.Load();
        Assert.Equal(["Duel", "Calm"], read.Select(static p => p.name));
        Assert.Equal((true, "sesame", ConnectionMode.Auto, null), (read[0].settings.Pvp, read[0].settings.Password, read[0].settings.ConnectionMode, read[0].settings.TeamsCfg));
        Assert.Single(LobbyPresetStore.Deserialize(File.ReadAllText($"{LobbyPresetStore.JsonPath}.bak")));
        Assert.DoesNotContain("sesame", File.ReadAllText(LobbyPresetStore.JsonPath));
        Assert.Empty(Directory.GetFiles(Paths.ConfigPath, "*.tmp"));
        Assert.Throws<InvalidDataException>(static () => LobbyPresetStore.Save([new() { name = " " }]));

        // As a power cut leaves it.
        File.WriteAllText(LobbyPresetStore.JsonPath, "");
        // An empty main file counts as unreadable, so Load turns to the .bak with its single
        // preset. The same must happen below when the main file is missing.
        Assert.Equal("Duel", Assert.Single(LobbyPresetStore.Load()).name);
        File.Delete(LobbyPresetStore.JsonPath);
        Assert.Single(LobbyPresetStore.Load());
    }

    /// <summary>
    /// Text in place of a flag, or 1.0 in place of a death mode, is not converted but throws, and
    /// the message names the setting.
    /// </summary>
    [Theory]
    [InlineData("""{"presets":{}}""", "Invalid lobby preset JSON.")]
    [InlineData("""{"presets":[{"name":"A","settings":{"Pvp":"true"}}]}""", "Invalid lobby preset setting: Pvp")]
    [InlineData("""{"presets":[{"name":"A","settings":{"GGOnDeath":1.0}}]}""", "Invalid lobby preset setting: GGOnDeath")]
    public void A_damaged_file_of_presets_is_refused_as_a_whole(string json, string reason) =>
        Assert.Equal(reason, Assert.Throws<InvalidDataException>(() => LobbyPresetStore.Deserialize(json)).Message);

    [Fact]
    public void Presets_of_the_older_file_are_taken_over_once()
    {
        // The older format: one preset a line, its fields in Base64 and joined by '|', so a field
        // may itself hold that sign.
        static string Line(params string[] fields) => string.Join('|', fields.Select(static f => Convert.ToBase64String(System.Text.Encoding.UTF8.GetBytes(f))));
        // With the name in front and the connection mode behind, 1 + 12 + 11 + 1 = 25 fields.
        // Their order is their only meaning.
        string[] flags = [.. Enumerable.Repeat("True", 12)], texts = ["a:red", "2", "x", "y", "1;1;1;1", "2;2;2;2", "9", "3", "1", "1", "8"];
        string good = Line(["Old", .. flags, .. texts, "P2P"]);
        // A line with too few fields and one that is no Base64 are passed over without spoiling
        // the good one.
        File.WriteAllLines(LobbyPresetStore.LegacyPath, [good, Line("too", "short"), "?" + good]);
        Assert.Equal("Old", Assert.Single(LobbyPresetStore.Load()).name);

        // Neither these nor the version before can be read any more.
        foreach (string file in (string[])[LobbyPresetStore.JsonPath, Files.Previous(LobbyPresetStore.JsonPath)]) File.WriteAllText(file, "");
        Assert.Equal("Old", Assert.Single(LobbyPresetStore.Load()).name);

        File.Delete(LobbyPresetStore.LegacyPath);
        // With the older file gone and the JSON emptied before, the preset can only come from what
        // the last Load wrote as JSON. UHPValue has no field in the older line and gets its
        // default of 100.
        LobbySettings settings = Assert.Single(LobbyPresetStore.Load()).settings;
        Assert.Equal((true, "8", ConnectionMode.P2P, "100"), (settings.Teams, settings.MaxPlayers, settings.ConnectionMode, settings.UHPValue));
    }
}
