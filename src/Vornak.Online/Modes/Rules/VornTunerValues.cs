using System.Globalization;

namespace Vornak.Online;

/// <summary>
/// The host's changes to what species are able to, as text: a line for each, made of the character's template, "|", the number of
/// the stat, "=" and its value.
/// </summary>
public static class VornTunerValues
{
    const int LongestText = 150_000, LongestKey = 200, MostValues = 1280;

    /// <summary>What can be tuned, by number.</summary>
    static readonly (string Field, string Label, float Min, float Max, Func<BodyScript, float> Default)[] stats =
    [
        // A player's body bears twice as much as the same one of an NPC.
        ("health", "HEALTH", 1, 6000, static b => 2 * b.health),
        ("healthRegen", "HEALTH REGEN", 0, 100, static b => b.regenOnSwap),
        ("runForce", "ACCELERATION", 0, 1000, static b => b.runForce),
        ("maxSpeed", "RUN SPEED", 0, 25, static b => b.maxSpeed),
        ("jumpForce", "JUMP FORCE", 0, 400, static b => b.jumpForce),
        ("aimSpeedMult", "AIM SPEED", 0.01f, 10, static b => b.aimSpeedMult),
        ("reloadSpeedMult", "RELOAD SPEED", 0.01f, 10, static b => b.reloadSpeedMult),
        ("kickForce", "KICK FORCE", 0, 20, static b => b.kickForce),
        ("swimSpeed", "SWIM SPEED", 0, 20, static b => b.swimSpeed),
        ("oxygenUseMult", "OXYGEN USE", 0, 10, static b => b.oxygenUseMult)
    ];

    /// <summary>As the editor shows them, by number.</summary>
    public static IEnumerable<(string Label, float Min, float Max)> Stats => stats.Select(static s => (s.Label, s.Min, s.Max));

    public static string Key(string path, int stat) => string.Create(CultureInfo.InvariantCulture, $"{path}|{stat}");

    public static bool ValidKey(string key, out int stat)
    {
        stat = -1;
        int bar = key.LastIndexOf('|');
        if (bar < 1 || key.Length > LongestKey || key.AsSpan().IndexOfAny('\r', '\n', '=') >= 0) return false;
        // Exactly one digit: there are ten stats, and "07" would be a second name for one of them.
        if (key.Length != bar + 2 || !char.IsAsciiDigit(key[^1])) return false;
        stat = key[^1] - '0';
        return true;
    }

    public static bool Valid(string key, float value) => ValidKey(key, out int stat) && value >= stats[stat].Min && value <= stats[stat].Max;

    public static float DefaultValue(BodyScript body, int stat) => stats[stat].Default(body);

    public static string PathOf(string key) => key[..key.LastIndexOf('|')];

    /// <summary>Fails with an <see cref="ArgumentException"/> that says what is wrong.</summary>
    public static Dictionary<string, float> Parse(string text, bool clampToRange)
    {
        if (text.Length > LongestText) throw new ArgumentException("VornTuner settings are too large.");
        Dictionary<string, float> values = [];
        foreach (string line in text.Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            int equals = line.LastIndexOf('=');
            if (equals < 1 || !float.TryParse(line.AsSpan(equals + 1), NumberStyles.Float, CultureInfo.InvariantCulture, out float value) || !float.IsFinite(value))
                throw new ArgumentException("Invalid VornTuner value.");
            string key = line[..equals];
            if (!ValidKey(key, out int stat)) throw new ArgumentException("Invalid VornTuner field.");
            if (clampToRange) value = Math.Clamp(value, stats[stat].Min, stats[stat].Max);
            if (!Valid(key, value)) throw new ArgumentException("Invalid VornTuner value.");
            values[key] = value;
            if (values.Count > MostValues) throw new ArgumentException("Too many VornTuner values.");
        }
        return values;
    }

    public static string Serialize(Dictionary<string, float> values) => string.Join('\n', values
        .OrderBy(static v => v.Key, StringComparer.Ordinal)
        .Select(static v => string.Create(CultureInfo.InvariantCulture, $"{v.Key}={v.Value:R}")));

    /// <summary>As the lobby directory lists them.</summary>
    public static VornTunerOverride[] ApiOverrides(string text) =>
        [.. Parse(text, false).Select(static v => new VornTunerOverride(PathOf(v.Key), stats[v.Key[^1] - '0'].Field, v.Value))];
}

public sealed record VornTunerOverride(string Character, string Stat, float Value);
