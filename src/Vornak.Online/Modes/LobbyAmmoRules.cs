using System.Globalization;
using Vornak.Body;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>The text in which a lobby says how many spare cartridges players get: for pistols, rifles, heavy weapons and grenades.</summary>
public static class LobbyAmmoRules
{
    const int MaxAmount = 999_999;

    /// <summary>Places in a body's spare ammunition.</summary>
    static readonly int[] ammoTypes = [0, 1, 2, 4];

    public static void Apply(BodyScript body, string rule)
    {
        string[] amounts = rule.Split(';');
        for (int i = 0; i < ammoTypes.Length; i++)
        {
            int.TryParse(amounts.ElementAtOrDefault(i)?.Trim(), NumberStyles.Integer, CultureInfo.InvariantCulture, out int amount);
            body.ammoAmount[ammoTypes[i]] = Math.Clamp(amount, 0, MaxAmount);
        }
        if (PlayerScript.player is { } player && player.bodyScript == body) player.BodyAmmoChanged();
    }
}
