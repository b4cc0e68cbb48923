/*
 * Holds the weapon presets to their rules as plain data, with no scene running: one test looks at
 * each preset alone, the other compares the whole list for gaps and doubles.
 */
using Vornak.Engine.Scenes;
using Vornak.Weapons;

namespace Vornak.Tests.Weapons;

public class DefinitionTests
{
    readonly IReadOnlyList<WeaponPreset> weapons = Resources.LoadAll<WeaponPreset>("Weapons");

    [Fact]
    public void Every_weapon_is_whole() => Assert.All(weapons, static w =>
    {
        Assert.NotNull(w.sprite);
        Assert.NotNull(w.magExtractedSprite);
        Assert.NotNull(w.fireSound);
        // Either one will do; only a weapon with neither a flash nor a tracer fails.
        Assert.NotNull(w.muzzleFlash ?? w.tracerLine);
        Assert.NotEmpty(w.woundSprites);
        Assert.NotEmpty(w.HitSounds);
        Assert.All([w.IdleAnim, w.FireAnim, w.ReloadAnim], Assert.NotNull);
        // A special reload needs one animation for each round of the magazine, so a magSize of 6
        // asks for 6; other weapons need an empty array.
        Assert.Equal(w.hasSpecialReload ? w.magSize : 0, w.specialAnims.Length);
        // From here on hands feel a shotgun.
        if (w is { fullAuto: true } or { slot: 0, ammoType: 0 }) Assert.InRange(w.recoil, 0, 1.39f);
    });

    [Fact]
    public void There_are_weapons_of_every_kind_and_no_two_look_or_are_called_alike()
    {
        Assert.Equal([0, 1, 2, 3], weapons.Select(static w => w.powerLevel).Distinct().Order());
        Assert.Equal([0, 1, 2], weapons.Select(static w => w.slot).Distinct().Order());
        Assert.Equal([0, 1, 2, 3, 4], weapons.Select(static w => w.ammoType).Distinct().Order());
        Assert.Equal(weapons.Count, weapons.Select(static w => w.sprite).Distinct().Count());
        // Upper case makes names that differ only in case count as the same.
        Assert.Equal(weapons.Count, weapons.Select(static w => w.name.ToUpperInvariant()).Distinct().Count());
    }
}
