/*
 * Lets the player move through a hundred bodies of one species, and checks after each move that
 * weapons, ammunition, counters, camera and display have come along. At the end the species' entry
 * in abilities shows that the last body can still do what its kind can. A swap follows a fixed
 * course: a new body is placed beside the old one, the old one dies, a click that comes too early
 * is ignored and a later one takes the new body over.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Creatures;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Player;
using Vornak.Weapons;
using static Vornak.Tests.Creatures.OwnBody;

namespace Vornak.Tests.Creatures;

public sealed class SwapTests
{
    const int Swaps = 100;

    static readonly Vector2 ahead = new(20, 1);

    /// <summary>What only this species can do, after a hundred bodies.</summary>
    static readonly Dictionary<string, Func<bool>> abilities = new()
    {
        ["Abomination"] = static () => Me.health == Me.maxHealth,
        ["AlbinoEnemy"] = static () => Me.maxHealth == 50,
        ["AnglerEnemy"] = static () =>
        {
            // A body to eat is placed next to wherever the player has got to by then.
            Add(Me.Transform.Position.X + 0.8f).Death();
            Run(2, ahead);
            Me.health = Me.stamina = 40;
            ScriptedInput.Hold(Key.S);
            Run(1, ahead);
            return Me.health > 70;
        },
        ["AvyEnemy"] = static () =>
        {
            ScriptedInput.Tap(Key.Space);
            Run(0.4f, ahead);
            ScriptedInput.Tap(Key.Space);
            Run(0.1f, ahead);
            // The first press is the jump from the ground and the second a flap in the air, and
            // only the flap is counted.
            return Me.Get<AvyScript>()!.jumpsMade == 1;
        },
        ["BaseEnemy"] = static () => Me.maxHealth == 100,
        ["CarverEnemy"] = static () =>
        {
            Run(4, ahead);
            return Me.Get<CarverCamo>()!.visibility == 0;
        },
        ["CrystalEnemy"] = static () =>
        {
            Run(0.8f, ahead);
            ScriptedInput.Tap(Key.W);
            Run(0.1f, ahead);
            return Me.Get<CrystalTongue>()!.line.IsActive;
        },
        ["IckeEnemy"] = static () =>
        {
            Me.stamina = 10;
            Run(0.1f, ahead);
            return Me.maxSpeed > 12;
        },
        ["RobotEnemy"] = static () => Me.isRobot,
        ["RozaEnemy"] = static () => Me.weapon.isRoza,
        ["SharkEnemy"] = static () => Me.Get<SharkEnemy>()!.origHealthRegen == Me.regenOnSwap,
        ["VelvetEnemy"] = static () =>
        {
            ScriptedInput.Hold(Key.LeftControl);
            Run(0.1f, ahead);
            return Me.Get<VelvetScript>()!.cooldown > 0;
        },
    };

    /// <summary>
    /// The test cases come from the keys above, so a species is only tested once it has an entry
    /// there.
    /// </summary>
    public static TheoryData<string> Species => [.. abilities.Keys];

    [Theory]
    [MemberData(nameof(Species))]
    public void The_player_goes_on_in_a_hundred_bodies_of_a_kind_with_everything(string species)
    {
        Begin("BaseEnemy");
        PlayerScript player = PlayerScript.player!;
        // Exactly as many swaps as the loop makes; each one uses up one, so none are left after
        // the last.
        GameManager.main.swapAmount = Swaps;
        WeaponPreset rifle = Resources.Load<WeaponPreset>("Weapons/AssaultRifle")!;
        (Me.weapons[1], Me.weaponAmmos[1]) = (rifle, 7);
        // What the dead hold in their hands is lost.
        Me.ChangeToUnarmed();
        int killsBefore = MissionManager.main!.killAmount;
        for (int i = 1; i <= Swaps; i++)
        {
            // Alternates between 1.5 to the left and 1.5 to the right, so the player moves to and
            // fro near the start and doesn't wander off the floor.
            BodyScript old = Me, next = Add(old.Transform.Position.X + (i % 2 == 0 ? 1.5f : -1.5f), species: species);
            Run(0.04f, ahead);
            old.Death();
            Run(0.04f, next.Transform.Position);
            // Whoever still fires chooses nobody.
            ScriptedInput.Click(Camera.Main!.WorldToScreen(next.Transform.Position));
            // The click just before came 0.04 seconds after the death. After 0.8 seconds the
            // player must still be in the old body, which shows that the click was ignored and not
            // merely delayed.
            Run(0.8f, next.Transform.Position);
            Assert.True(old == Me);
            ScriptedInput.Click(Camera.Main!.WorldToScreen(next.Transform.Position));
            Run(0.04f, next.Transform.Position);
            // Draws the weapon in slot 1, which must be the same rifle with the same 7 rounds in
            // each new body.
            ScriptedInput.Tap(Key.Alpha2);
            Run(0.04f, ahead);

            Assert.True(next == Me, $"swap {i}");
            Assert.Equal((rifle, 7, "7"), (Me.weapon.stats, Me.weapon.ammo, player.ammoText.Text));
            Assert.Equal((Swaps - i, killsBefore + i), (GameManager.main.swapAmount, MissionManager.main.killAmount));
            Assert.True(CameraFollow.cam!.target == next.Transform && player.bloodBars!.body == next);
            Assert.False(player.died || old.isPlayer || old.isAlive);
            // Puts the rifle out of the hands before the next death, since a weapon that is held
            // would be lost.
            Me.ChangeToUnarmed();
            // Clears away the corpse with all its parts, so that the scene doesn't fill up. The
            // very first body and the last corpse are left.
            if (i is > 1 and < Swaps) old.Transform.Parent!.Owner.Remove();
        }
        // Time stood still between two bodies.
        Run(2, ahead);
        Assert.True(abilities[species]());
    }
}
