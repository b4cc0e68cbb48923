/*
 * Pairs each number's usual value with its limits, so that the host's texts and the numbers in a
 * SettingsPacket are held to the same ranges.
 */
using System.Globalization;

namespace Vornak.Online;

/// <summary>How far a number among the lobby settings may go, and what counts where something is none.</summary>
public readonly record struct SettingRange(float Usual, float Least, float Most)
{
    /// <summary>
    /// The order is usual, least, most. The upper limits also keep casts whole: 64 players and 63
    /// hunters fit a byte, 65535 lives a ushort.
    /// </summary>
    public static readonly SettingRange
        RespawnTime = new(5, 0, 3600),
        NumberOfLives = new(0, 0, ushort.MaxValue),
        MaxPlayers = new(4, 2, 64),
        InitialScale = new(1, 0.25f, 3),
        UHPValue = new(100, 1, 10_000),
        HealthFactor = new(1, 0.01f, 10),
        RegenFactor = new(1, 0, 10),
        HeadlampRadius = new(12, 1, 100),
        HeadlampAngle = new(64, 1, 180),
        PropHuntTime = new(300, 1, 3600),
        PropHuntHunters = new(1, 1, 63),
        PropHuntShotPenalty = new(5, 0, 100),
        PropHuntShotHealing = new(15, 0, 100),
        PropHuntTelekinesisPenalty = new(5, 0, 100),
        PropHuntTelekinesisInterval = new(0.5f, 0.01f, 3600),
        PropHuntStunCooldown = new(30, 0, 3600),
        PropHuntChangeCooldown = new(30, 0, 3600),
        PropHuntLocatorCooldown = new(30, 0, 3600);

    public float Keep(float value) => LobbySettings.ClampPropHuntValue(value, Usual, Least, Most);

    public float Read(string? text) => LobbySettings.ParsePropHuntValue(text, Usual, Least, Most);

    /// <summary>
    /// Text such as "2.5" is no whole number, so Usual takes its place: 300 for PropHuntTime.
    /// </summary>
    public int ReadWhole(string? text) =>
        (int)Keep(int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int value) ? value : Usual);
}
