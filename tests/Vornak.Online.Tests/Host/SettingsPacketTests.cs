/*
 * Checks the packet that carries the host's settings to his guests: that it comes back equal, also
 * when cut to the older length, that it covers what a host can choose, that bad values are
 * corrected or refused, and how changes are told in the chat. Bytes and Read take a packet through
 * its wire form without a network, and equality of the records compares all values at once.
 */
using System.Globalization;
using System.Reflection;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Session;

namespace Vornak.Tests.Host;

public class SettingsPacketTests
{
    /// <summary>The payload with all texts empty: the fixed part, then the three groups that older versions do not send.</summary>
    const int FixedBytes = 87, AllBytes = 95;

    static byte[] Bytes(SettingsPacket packet)
    {
        PacketWriter writer = new(16);
        packet.Write(ref writer);
        return writer.ToArray();
    }

    static SettingsPacket Read(byte[] bytes)
    {
        PacketReader reader = new(bytes);
        return SettingsPacket.Read(ref reader);
    }

    [Fact]
    public void Settings_arrive_as_they_were_sent_also_from_older_versions()
    {
        // Values that a careless format would spoil: a letter outside ASCII, and 300 lives, which
        // do not fit in one byte.
        SettingsPacket sent = new()
        {
            VornTunerRevision = 3, VornTuner = "Enemies/BaseEnemy|4=200", VornTunerNpcs = true, TeamsCfg = "Öl:blue", NumberOfLives = 300, GGOnDeath = GunGameDeathMode.Rollback,
            PropHuntHunters = 7, InitialScale = 2.5f, TurnOffLamps = false
        };
        Assert.Equal(sent, Read(Bytes(sent)));

        // With all texts empty the length is fixed and can be cut exactly. The two flags are false
        // because their default is true: both lie in the last 8 bytes, so after the cut they must
        // read as true.
        SettingsPacket bare = new() { StartingWeapon = "", RespawnWeapon = "", StartingAmmo = "", RespawnAmmo = "", TurnOffLamps = false, VornTunerPlayers = false };
        Assert.Equal(AllBytes, Bytes(bare).Length);
        Assert.Equal(bare with { TurnOffLamps = true, VornTunerPlayers = true }, Read(Bytes(bare)[..FixedBytes]));
    }

    /// <summary>On its way each setting goes through several lists, and none may leave it out.</summary>
    [Fact]
    public void Whatever_the_host_chooses_his_guests_see_in_their_window()
    {
        LobbySettings chosen = new();
        // Moves the settings away from their defaults: flags are flipped, numbers grow by one,
        // other texts get an addition. A setting forgotten on the way arrives with its default and
        // fails the comparison. Modes without a case of their own stay as they are, so a new one
        // needs a case to be checked.
        foreach (FieldInfo setting in typeof(LobbySettings).GetFields())
            setting.SetValue(chosen, (setting.Name, setting.GetValue(chosen)!) switch
            {
                // The password is his own, and prop hunt has rules of its own.
                (nameof(LobbySettings.Password) or nameof(LobbySettings.PropHunt), object stays) => stays,
                (nameof(LobbySettings.VornTuner), _) => "Enemies/BaseEnemy|4=200",
                (_, bool flag) => !flag,
                (_, GunGameDeathMode) => GunGameDeathMode.None,
                (_, string text) => float.TryParse(text, CultureInfo.InvariantCulture, out float number) ? (number + 1).ToString(CultureInfo.InvariantCulture) : text + ";Vitya",
                (_, object mode) => mode
            });
        using Others others = new(1);
        // Parse also tidies the texts in chosen, so the comparison below is with what the host
        // really plays by.
        MultiplayerSession.StartHost(new('l', 32), new('k', 32), others.Address, chosen, chosen.Parse(4), "Ann", 1);
        SettingsPacket told = Read(Bytes(MultiplayerSession.CreateSettingsPacket()));
        MultiplayerSession.Shutdown();
        Assert.Equal(chosen, told.ToLobbySettings());
    }

    [Fact]
    public void Nobody_can_send_a_value_out_of_its_range()
    {
        byte[] bytes = Bytes(new());
        // InitialScale begins at byte 12. A field added or widened before it moves this place.
        BitConverter.GetBytes(float.NaN).CopyTo(bytes, 12);
        Assert.Equal(1, Read(bytes).InitialScale);
        BitConverter.GetBytes(10f).CopyTo(bytes, 12);
        Assert.Equal(3, Read(bytes).InitialScale);
        // A number outside its range is put right, but a negative revision and an unreadable tuner
        // text are refused. 50 bytes are less than the fixed 87, so that is a broken packet and
        // not an older version.
        Assert.Throws<InvalidDataException>(() => Read(Bytes(new() { VornTunerRevision = -1 })));
        Assert.Throws<ArgumentException>(() => Read(Bytes(new() { VornTuner = "nonsense" })));
        Assert.Throws<InvalidDataException>(() => Read(bytes[..50]));
    }

    [Fact]
    public void Players_read_what_the_host_has_changed()
    {
        SettingsPacket before = new() { MaxPlayers = 4, TeamsCfg = "Vimbos:blue" };
        SettingsPacket after = before with { PvpEnabled = true, MaxPlayers = 8, TeamsCfg = "", UHPValue = 50.5f, VornTunerRevision = 1, VornTuner = "Enemies/BaseEnemy|4=200" };
        // Revision and text of the tuner make one line together, with the count of overrides
        // instead of the long text. An emptied text is shown as (empty), and unchanged settings
        // are left out.
        Assert.Equal(
            ["VornTuner updated (1 overrides).", "PvP Enabled: Off to On", "Max Players: 4 to 8", "Teams Cfg: Vimbos:blue to (empty)", "UHP Value: 100 to 50.5"],
            MultiplayerSession.DescribeSettingsChanges(before, after));
    }
}
