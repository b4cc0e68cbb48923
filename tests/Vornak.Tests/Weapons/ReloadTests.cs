/*
 * Measures how reloads move rounds from the reserve into the gun, how long they take and what is
 * left when something breaks them off. Holding puts a chosen weapon with chosen rounds into a
 * body's hands, and Reload starts the reload and counts the seconds until isReloading ends. Both
 * magazines, which go in at once, and shotgun shells, which go in one by one, are covered.
 */
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Tests.Body;
using Vornak.Weapons;

namespace Vornak.Tests.Weapons;

public class ReloadTests
{
    readonly BodyWorld world = new();

    BodyScript Holding(string weapon, int loaded, int reserve)
    {
        world.Ground();
        BodyScript body = world.StandingBody();
        WeaponPreset preset = Resources.Load<WeaponPreset>(weapon)!;
        (body.weapons[preset.slot], body.weaponAmmos[preset.slot]) = (preset, loaded);
        body.ammoAmount[preset.ammoType] = reserve;
        // Must come after the slot is filled, because the weapon in hand takes its rounds from
        // weaponAmmos.
        body.ChangeWeapon(preset.slot);
        world.Run(0.2f);
        return body;
    }

    /// <summary>Seconds that the reload lasts.</summary>
    float Reload(BodyScript body)
    {
        body.weapon.ReloadWeapon();
        // The limit of 10 seconds keeps a reload that does not end from hanging the test.
        return world.Until(() => !body.weapon.isReloading, 10);
    }

    /// <summary>
    /// The magazine is topped up from the reserve: 20 loaded and 100 spare become 30 and 90, while
    /// 3 spare give 23 and 0.
    /// </summary>
    [Theory]
    // A cartridge left in the gun: over when the magazine is in. An empty gun is racked too.
    [InlineData("AssaultRifle", 20, 100, 30, 90, 1.02f)]
    [InlineData("AssaultRifle", 20, 3, 23, 0, 1.02f)]
    [InlineData("AssaultRifle", 0, 100, 30, 70, 1.5f)]
    [InlineData("Shotgun", 0, 100, 6, 94, 3.76f)]
    // Only as many shells go in as there are.
    [InlineData("Shotgun", 3, 1, 4, 0, 1.2f)]
    public void A_reload_fills_the_magazine_and_lasts_as_long_as_its_moves(
        string weapon, int loaded, int reserve, int loadedAfter, int reserveAfter, float seconds)
    {
        BodyScript body = Holding(weapon, loaded, reserve);
        Assert.InRange(Reload(body), seconds - 0.03f, seconds + 0.05f);
        Assert.Equal(loadedAfter, body.weapon.ammo);
        // The count is kept in the weapon and in the slot, and both must agree after a reload.
        Assert.Equal(loadedAfter, body.weaponAmmos[body.currentWeapon]);
        Assert.Equal(reserveAfter, body.ammoAmount[body.weapon.stats.ammoType]);
        world.Run(0.5f);
        Assert.Equal(body.weapon.stats.IdleAnim!.Name, body.ArmsAnimator.State);
        Assert.Null(body.ammoHand.Sprite);
    }

    [Theory]
    [InlineData(30, 100)]
    [InlineData(20, 0)]
    public void A_full_gun_and_an_empty_reserve_start_no_reload(int loaded, int reserve)
    {
        BodyScript body = Holding("AssaultRifle", loaded, reserve);
        body.weapon.ReloadWeapon();
        Assert.False(body.weapon.isReloading);
    }

    [Fact]
    public void Who_asks_for_a_reload_again_and_again_waits_no_longer()
    {
        BodyScript body = Holding("AssaultRifle", 20, 100);
        body.weapon.ReloadWeapon();
        float asked = 0;
        // A reload of 1.02 seconds is still going at 1.0 and over at 1.2, so the loop ends there.
        // Were each request to start it anew, the loop would run to its limit of 5.
        for (; body.weapon.isReloading && asked < 5; asked += 0.2f)
        {
            world.Run(0.2f);
            if (body.weapon.isReloading) body.weapon.ReloadWeapon();
        }
        Assert.InRange(asked, 1, 1.3f);
        Assert.Equal((30, 90), (body.weapon.ammo, body.ammoAmount[body.weapon.stats.ammoType]));
    }

    [Fact]
    public void Fast_hands_reload_in_half_the_time()
    {
        BodyScript body = Holding("AssaultRifle", 0, 100);
        body.reloadSpeedMult = 2;
        // Half of the 1.5 seconds that an empty rifle takes is 0.75.
        Assert.InRange(Reload(body), 0.72f, 0.8f);
        // The faster pace must not stay on the arms once the reload is over.
        Assert.Equal(1, body.ArmsAnimator.Speed);
    }

    [Fact]
    public void Changing_the_weapon_breaks_off_the_reload_and_keeps_the_shells_that_are_in()
    {
        BodyScript body = Holding("Shotgun", 0, 10);
        WeaponPreset pistol = Resources.Load<WeaponPreset>("Pistol")!;
        (body.weapons[0], body.weaponAmmos[0]) = (pistol, 5);
        body.weapon.ReloadWeapon();
        world.Run(1.5f);
        // A third shell is in the hand at this moment, but not yet in the gun.
        Assert.NotNull(body.ammoHand.Sprite);
        body.ChangeWeapon(0);
        // Long enough for more shells to go in if the reload were still running.
        world.Run(3);

        Assert.Equal(5, body.weapon.ammo);
        Assert.Null(body.ammoHand.Sprite);
        // Two shells are in and 8 are in reserve, which makes the 10 from the start: the one in
        // the hand is not lost.
        Assert.Equal((2, 8), (body.weaponAmmos[1], body.ammoAmount[2]));
        Assert.Same(pistol.sprite, body.weapon.Picture.Sprite);
    }

    [Fact]
    public void A_shot_between_two_shells_breaks_off_the_reload()
    {
        BodyScript body = Holding("Shotgun", 1, 10);
        body.weapon.ReloadWeapon();
        Assert.InRange(world.Until(() => body.weapon.ammo == 3, 3), 0.5f, 2.5f);
        body.Shoot();
        // Two shells went in and one was fired, 1 + 2 - 1 = 2, and the reserve gave up only those
        // two.
        Assert.Equal((2, 8, false), (body.weapon.ammo, body.ammoAmount[2], body.weapon.isReloading));
        Assert.Null(body.ammoHand.Sprite);
        // The count must also stand still afterwards, so that no late step of the broken reload
        // adds a shell.
        world.Run(3);
        Assert.Equal((2, 8), (body.weapon.ammo, body.ammoAmount[2]));
    }

    [Fact]
    public void A_magazine_falls_out_of_the_gun_and_the_next_one_is_in_the_hand()
    {
        BodyScript body = Holding("AssaultRifle", 5, 100);
        body.weapon.ReloadWeapon();
        // Late enough for the old magazine to be out, but before the reload ends at about 1.02
        // seconds.
        world.Run(0.7f);
        Assert.Same(body.weapon.stats.magSprite, body.ammoHand.Sprite);
        SceneObject magazine = Assert.Single(SceneList.Current.Roots, static o => o.Name.StartsWith("DropMag"));
        world.Run(1);
        Assert.InRange(magazine.Transform.Position.Y, 0, 0.25f);
    }
}
