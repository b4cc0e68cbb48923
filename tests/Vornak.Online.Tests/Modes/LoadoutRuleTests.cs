/*
 * Checks how single choices are worked into the semicolon-separated texts for weapons and
 * cartridges, and how a species is looked up. It needs no game, since the functions only turn one
 * text into another or refuse it.
 */
using Vornak.Online;

namespace Vornak.Tests.Modes;

/// <summary>How a host's choices become the texts of his lobby.</summary>
public sealed class LoadoutRuleTests
{
    /// <summary>
    /// Default alone stands for all three slots and is spelled out once one differs, then shortened
    /// again when all are equal. Any other single name leaves the remaining slots at None.
    /// Semicolons within the brackets of Random do not part slots, and an empty value means None.
    /// </summary>
    [Theory]
    [InlineData("Default", 1, "Pistol", "Default;Pistol;Default")]
    [InlineData("Default;Pistol;Default", 1, " default ", "Default")]
    [InlineData("Pistol", 2, "Random[in=a;b]", "Pistol;None;Random[in=a;b]")]
    [InlineData("Random[ex=a;b];Pistol;None", 0, "", "None;Pistol;None")]
    public void One_slot_changes_and_the_others_stay(string rule, int slot, string value, string changed) =>
        Assert.Equal(changed, LobbyWeaponRules.WithSlot(rule, slot, value));

    [Fact]
    public void What_would_break_a_rule_is_refused()
    {
        // A semicolon in a value would pass for a further slot. A text too long and a list with no
        // usable name are refused too.
        Assert.Throws<ArgumentException>(static () => LobbyWeaponRules.WithSlot("Default", 0, "Pistol;Garand"));
        Assert.Throws<ArgumentException>(static () => LobbyWeaponRules.WithSlot("Default", 0, new('x', 512)));
        Assert.Throws<ArgumentException>(static () => LobbyWeaponRules.RandomRule(include: true, [" "]));
        Assert.Throws<ArgumentException>(static () => LobbyWeaponRules.RandomRule(include: false, ["a;b"]));
        // Names are trimmed, and empty ones and repetitions in another case are left out.
        Assert.Equal("Random[ex=a;b]", LobbyWeaponRules.RandomRule(include: false, ["a", " A", "b", ""]));
    }

    [Fact]
    public void Amounts_of_cartridges_are_whole_numbers_within_reason() =>
        Assert.Equal("0;999999;0;0", LobbyAmmoRules.WithAmount(LobbyAmmoRules.WithAmount("", 1, "12345678"), 0, "many"));

    [Fact]
    public void Each_species_is_found_by_its_name_or_its_template()
    {
        Assert.Equal(12, Characters.All.Count);
        Assert.Equal("Enemies/BaseEnemy", Characters.All[0].Prefab);
        // Spaces and case do not matter, and the template is found without its folder.
        Assert.True(Characters.TryFind(" moth", out Character moth) && Characters.TryFind("avyenemy", out Character same) && moth == same);
        // A name that merely begins like a template finds nothing.
        Assert.False(Characters.TryFind("BaseEnemy Hostile", out _));
    }
}
