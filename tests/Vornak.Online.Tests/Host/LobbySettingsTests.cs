/*
 * Checks how lobby settings become valid values. Parse both returns the parsed numbers and writes
 * the cleaned text back into the fields, ApplyCommandLine fills them from a server's arguments,
 * and IsVisible decides what a window shows. Fields are reached by name through reflection, so one
 * test body serves settings of different types.
 */
using System.Reflection;
using Vornak.Online;

namespace Vornak.Tests.Host;

public class LobbySettingsTests
{
    /// <summary>
    /// Numbers beyond a limit move to it: MaxPlayers 1 becomes 2, RespawnTime 99999 becomes 3600.
    /// What cannot be read gives a usual value, as abc gives 4. A comma is a decimal point for the
    /// telekinesis interval but not for InitialScale, where 1,5 ends as 1. UHPValue is rounded to
    /// two places, and a number inside VornTuner is limited too.
    /// </summary>
    [Theory]
    [InlineData(nameof(LobbySettings.PropHuntTelekinesisInterval), "0,25", "0.25")]
    [InlineData(nameof(LobbySettings.InitialScale), "1,5", "1")]
    [InlineData(nameof(LobbySettings.InitialScale), "Infinity", "3")]
    [InlineData(nameof(LobbySettings.HealthFactor), "Infinity", "1")]
    [InlineData(nameof(LobbySettings.HeadlampAngle), "NaN", "64")]
    [InlineData(nameof(LobbySettings.MaxPlayers), "1", "2")]
    [InlineData(nameof(LobbySettings.MaxPlayers), "abc", "4")]
    [InlineData(nameof(LobbySettings.NumberOfLives), "-3", "0")]
    [InlineData(nameof(LobbySettings.RespawnTime), "99999", "3600")]
    [InlineData(nameof(LobbySettings.UHPValue), "12.3456", "12.35")]
    [InlineData(nameof(LobbySettings.GGSequence), "  Vitya ", "Vitya")]
    [InlineData(nameof(LobbySettings.VornTuner), "Enemies/BaseEnemy|4=9999", "Enemies/BaseEnemy|4=400")]
    public void Whatever_was_typed_becomes_a_value_within_its_range(string setting, string typed, string kept)
    {
        LobbySettings settings = new();
        typeof(LobbySettings).GetField(setting)!.SetValue(settings, typed);
        settings.Parse(4);
        Assert.Equal(kept, typeof(LobbySettings).GetField(setting)!.GetValue(settings));
    }

    /// <summary>The window, the packet and the rules take their numbers from the ranges, the file from the settings: both must begin alike.</summary>
    [Fact]
    public void What_is_no_number_counts_as_if_nobody_had_typed()
    {
        LobbySettings untouched = new(), typed = new();
        // A range belongs to the setting of the same name. A range without such a field fails
        // here, as GetField then gives null.
        foreach (FieldInfo range in typeof(SettingRange).GetFields(BindingFlags.Static | BindingFlags.Public)) typeof(LobbySettings).GetField(range.Name)!.SetValue(typed, "?");
        Assert.Equal(untouched.Parse(4), typed.Parse(4));
        // Holds only after both have been parsed, since Parse is what replaces the "?" in the
        // fields.
        Assert.Equal(untouched, typed);
    }

    /// <summary>
    /// A flag alone means true, and --no- in front means false. A word that begins with -- is never
    /// taken as the value of the one before, so --pvp --teams sets both. Case does not matter. An
    /// unknown mode such as 7, or --lives without a number, leaves the default.
    /// </summary>
    [Theory]
    [InlineData("--pvp", nameof(LobbySettings.Pvp), true)]
    [InlineData("--PVP 1", nameof(LobbySettings.Pvp), true)]
    [InlineData("--pvp false", nameof(LobbySettings.Pvp), false)]
    [InlineData("--pvp --teams", nameof(LobbySettings.Teams), true)]
    [InlineData("--no-can-grab", nameof(LobbySettings.CanGrab), false)]
    [InlineData("--gg-on-death rollback", nameof(LobbySettings.GGOnDeath), GunGameDeathMode.Rollback)]
    [InlineData("--gg-on-death 7", nameof(LobbySettings.GGOnDeath), GunGameDeathMode.Reset)]
    [InlineData("--connection auto", nameof(LobbySettings.ConnectionMode), ConnectionMode.Auto)]
    [InlineData("--lives", nameof(LobbySettings.NumberOfLives), "0")]
    public void A_server_is_told_its_settings_on_the_command_line(string line, string setting, object value)
    {
        LobbySettings settings = new();
        LobbySettingsSchema.ApplyCommandLine(settings, line.Split(' '));
        Assert.Equal(value, typeof(LobbySettings).GetField(setting)!.GetValue(settings));
    }

    [Fact]
    public void A_setting_shows_only_while_all_above_it_do()
    {
        // The cooldown depends on the locator, which in turn depends on prop hunt. The locator
        // being on is not enough until PropHunt is added.
        HashSet<string> on = [nameof(LobbySettings.PropHuntLocator), nameof(LobbySettings.UniformHP)];
        Assert.False(LobbySettingsSchema.IsVisible(nameof(LobbySettings.PropHuntLocatorCooldown), on.Contains));
        Assert.False(LobbySettingsSchema.IsVisible(nameof(LobbySettings.HealthFactor), on.Contains));
        on.Add(nameof(LobbySettings.PropHunt));
        Assert.True(LobbySettingsSchema.IsVisible(nameof(LobbySettings.PropHuntLocatorCooldown), on.Contains));
    }
}
