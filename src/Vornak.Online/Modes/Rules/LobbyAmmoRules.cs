using System.Globalization;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>The text in which a lobby says how many spare cartridges players get: for pistols, rifles, heavy weapons and grenades.</summary>
public static class LobbyAmmoRules
{
    const int MaxAmount = 999_999;

    /// <summary>Places in a body's spare ammunition.</summary>
    static readonly int[] ammoTypes = [0, 1, 2, 4];

    /// <summary>The kind of cartridge that the rule names at this place; -1 beyond its four.</summary>
    public static int GetAmmoType(int index) => index >= 0 && index < ammoTypes.Length ? ammoTypes[index] : -1;

    /// <summary>What cannot be read counts as none.</summary>
    public static string WithAmount(string rule, int index, string value)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(index, ammoTypes.Length);
        List<string> amounts = [.. rule.Split(';')];
        while (amounts.Count < ammoTypes.Length) amounts.Add("0");
        amounts[index] = Read(value).ToString(CultureInfo.InvariantCulture);
        return string.Join(';', amounts);
    }

    public static void Apply(BodyScript body, string rule)
    {
        OwnLoadout.KeepAmmunition(body);
        string[] amounts = rule.Split(';');
        for (int i = 0; i < ammoTypes.Length; i++) body.ammoAmount[ammoTypes[i]] = Read(amounts.ElementAtOrDefault(i));
        if (PlayerScript.player is { } player && player.bodyScript == body) player.BodyAmmoChanged();
    }

    /// <param name="index">As in the rule.</param>
    public static void Add(BodyScript body, int index, int amount)
    {
        int type = ammoTypes[index];
        body.ammoAmount[type] = (int)Math.Min(int.MaxValue, (long)body.ammoAmount[type] + amount);
    }

    static int Read(string? amount) =>
        int.TryParse(amount?.Trim(), NumberStyles.Integer, CultureInfo.InvariantCulture, out int read) ? Math.Clamp(read, 0, MaxAmount) : 0;
}
