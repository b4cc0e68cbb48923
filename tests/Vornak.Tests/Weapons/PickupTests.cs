/*
 * Plays the shooting range with scripted keys and checks how weapons and rounds change hands. The
 * constructor opens the scene and lets it run for a second before it takes the body from the
 * static PlayerScript.player. Most tests then walk away from what already lies there, lay out
 * weapons with Put, and let Played.Run pass some time so that the body notices them. Keys only
 * take effect while time runs, so each press is followed by another run before anything is
 * checked.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Player;
using Vornak.Weapons;

namespace Vornak.Tests.Weapons;

/// <summary>The player on the shooting range, with keys and mouse.</summary>
public sealed class PickupTests
{
    readonly BodyScript me;

    public PickupTests()
    {
        TestScenes.TryOpen("range");
        Played.Run(1);
        me = PlayerScript.player!.bodyScript;
    }

    /// <summary>
    /// Goes through the player's own bindings, so the tests hold whichever keys are set.
    /// </summary>
    static Key KeyOf(string action) => PlayerScript.player!.keys[action];

    /// <summary>
    /// The template gets its kind and rounds only through ChangeWeapon, which the tests also use
    /// with null to empty a drop.
    /// </summary>
    static DroppedWeapon Put(string weapon, int rounds, Vector2 place)
    {
        DroppedWeapon dropped = Template.Named("Spawnables/PickupWeapon").Create(place).Get<DroppedWeapon>()!;
        dropped.ChangeWeapon(Resources.Load<WeaponPreset>(weapon), rounds);
        return dropped;
    }

    /// <summary>Far from everything else that lies on the range.</summary>
    void GoWhereNothingLies()
    {
        me.Transform.Position = new(18, 1);
        Played.Run(0.5f);
    }

    [Fact]
    public void The_key_takes_a_weapon_up_and_the_old_one_of_its_slot_flies_out_of_the_hand()
    {
        GoWhereNothingLies();
        WeaponPreset pistol = me.weapon.stats;
        Put("HeavyRevolver", 0, me.Transform.Position - new Vector2(0.6f, 0.5f));
        Played.Run(0.3f);
        ScriptedInput.Tap(KeyOf("PickUp"));
        Played.Run(0.1f);
        // For a moment the hands are empty: the old weapon is already out and the new one not yet
        // in.
        Assert.True(me.unarmed);
        // Kind and distance single out the thrown pistol from others that may lie on the range.
        DroppedWeapon old = Assert.Single(Find.All<DroppedWeapon>(), d => d.stats == pistol && Vector2.Distance(d.Transform.Position, me.Transform.Position) < 5);
        Assert.Equal(12, old.ammoAmount);

        Played.Run(0.4f);
        Assert.Equal("Heavy revolver", me.weapon.stats.name);
        Assert.False(me.unarmed);
        // It was empty.
        Assert.True(me.weapon.isReloading);
    }

    [Fact]
    public void Who_reaches_for_a_weapon_in_the_frame_in_which_somebody_else_takes_it_gets_nothing()
    {
        GoWhereNothingLies();
        DroppedWeapon wanted = Put("HeavyRevolver", 0, me.Transform.Position);
        Played.Run(0.3f);
        BodyWepPickup hands = me.Get<BodyWepPickup>()!;
        Assert.Same(wanted, hands.curDrop);
        hands.checkTime = 1;
        ScriptedInput.Tap(KeyOf("PickUp"));
        // No time runs between the key press and this line, so the hands meet both in the same
        // frame while curDrop still points at the emptied weapon.
        wanted.ChangeWeapon(null, 0);
        Played.Run(0.1f);
        // Nothing has begun: no pickup is under way and the old weapon is still held.
        Assert.Equal((false, false, null), (hands.pickingUp, me.unarmed, hands.pickupClone));
    }

    [Fact]
    public void Walking_over_a_weapon_takes_its_rounds_and_a_carried_kind_vanishes()
    {
        GoWhereNothingLies();
        // Read before the weapons are laid down, since their rounds are taken without a key.
        int heavy = me.ammoAmount[2], light = me.ammoAmount[0];
        DroppedWeapon other = Put("SniperRifle", 4, me.Transform.Position), same = Put("Pistol", 7, me.Transform.Position);
        Played.Run(0.4f);

        Assert.Equal((heavy + 4, light + 7), (me.ammoAmount[2], me.ammoAmount[0]));
        Assert.Equal(0, other.ammoAmount);
        // A drop without rounds stays on the floor and shows the picture without its magazine.
        Assert.Same(other.stats!.magExtractedSprite, other.Get<SpriteRenderer>()!.Sprite);
        Assert.True(same == null);
    }

    [Fact]
    public void The_player_fires_reloads_drops_and_changes_weapons_with_keys()
    {
        GoWhereNothingLies();
        me.weapons[1] = Resources.Load<WeaponPreset>("Vitya");
        // Three rounds are gone within the half second for which the trigger is held, so the same
        // press also reaches the empty weapon.
        me.weaponAmmos[1] = 3;
        ScriptedInput.Tap(KeyOf("Switch2"));
        Played.Run(1);
        Assert.Equal(1, me.currentWeapon);

        ScriptedInput.Hold(KeyOf("Fire"));
        Played.Run(0.5f);
        // The trigger of an empty weapon reloads it.
        Assert.True(me.weapon.isReloading);
        Played.Run(1.5f);
        ScriptedInput.Release(KeyOf("Fire"));
        Assert.InRange(me.weapon.ammo, 1, 12);

        ScriptedInput.TurnWheel(1);
        // Time must pass between the two turns so that each is seen by itself; together they lead
        // back to the slot they started from.
        Played.Run(0.1f);
        ScriptedInput.TurnWheel(1);
        Played.Run(0.1f);
        Assert.Equal(1, me.currentWeapon);

        // With Walk held, the same key drops the weapon in hand instead of taking one up.
        ScriptedInput.Hold(KeyOf("Walk"));
        ScriptedInput.Tap(KeyOf("PickUp"));
        Played.Run(0.1f);
        Assert.True(me.unarmed);
        Assert.Null(me.weapons[1]);
    }

    [Fact]
    public void Enemies_with_empty_hands_take_up_what_lies_at_their_feet()
    {
        GoWhereNothingLies();
        BodyScript enemy = Template.Named("Enemies/BaseEnemy").Create(new Vector2(15, 1)).GetInChildren<BodyScript>()!;
        Played.Run(0.5f);
        enemy.ChangeToUnarmed();
        // The weapon lies at the enemy's x, and no key is pressed: the enemy takes it by itself.
        Put("Garand", 8, new(15, 0.3f));
        Played.Run(1.5f);
        Assert.Equal(("Garand", false), (enemy.weapon.stats.name, enemy.unarmed));
    }

    [Fact]
    public void The_dying_let_their_weapon_fall_with_what_the_player_is_short_of()
    {
        BodyScript enemy = Template.Named("Enemies/BaseEnemy").Create(new Vector2(18, 1)).GetInChildren<BodyScript>()!;
        Played.Run(0.5f);
        me.ammoAmount[0] = 0;
        enemy.weapon.ammo = 2;
        enemy.Death();
        // It has only this one to lose.
        enemy.DropWeapon();
        DroppedWeapon fallen = Assert.Single(Find.All<DroppedWeapon>(), d => Vector2.Distance(d.Transform.Position, enemy.Transform.Position) < 1);
        // The weapon held 2 rounds but falls with 12, because the player has none of that kind
        // left.
        Assert.Equal(12, fallen.ammoAmount);
    }
}
