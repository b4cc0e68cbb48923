/*
 * Rebinds actions in the settings menu by click and key, then plays a small level to see that each
 * action obeys its new key. The constructor opens the menu on the page with the bindings, and Bind
 * works only while that page is shown, so all binding is done before the level begins. In the
 * level, the order of the checks matters, as many of them use the weapon, place or state left by
 * the one before.
 */
using System.Numerics;
using Vornak.Audio;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Player;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Menu;

public sealed class KeyBindingTests : IDisposable
{
    /// <summary>
    /// Looked up at each use, because a restart puts another player in its place.
    /// </summary>
    static PlayerScript Me => PlayerScript.player!;
    static BodyScript Body => Me.bodyScript;

    readonly ControlBinder binder;

    public KeyBindingTests()
    {
        SceneList.Load("LevelSelect");
        Played.Run(0.1f);
        MainMenuManager menu = Find.First<MainMenuManager>()!;
        menu.EnterSettings();
        menu.ShowSettingsPage(2);
        // The page needs time to settle, since Bind clicks at the place where a text stands.
        Played.Run(2);
        binder = Find.First<ControlBinder>()!;
    }

    public void Dispose() => TriggerHooks.ButtonPressed.Detach(0);

    void Bind(string action, Key key)
    {
        ScriptedInput.Click(binder.texts[action].Transform.PointToWorld(binder.texts[action].Box.Area.Centre));
        Played.Run(0.1f);
        // The binder must be waiting for this very action before the key is sent, or the key would
        // do something else in the menu.
        Assert.Equal((true, action), (binder.binding, binder.bindingTo));
        ScriptedInput.Tap(key);
        Played.Run(0.1f);
    }

    [Fact]
    public void A_click_and_a_key_bind_an_action_and_escape_leaves_it()
    {
        Assert.Equal("Left Ctrl", binder.texts["Walk"].Text);
        Bind("Walk", Key.Escape);
        // Escape ends the waiting without being bound, and the same press must not close the
        // settings, which are screen 2.
        Assert.Equal((false, "Left Ctrl", 2), (binder.binding, binder.texts["Walk"].Text, Find.First<MainMenuManager>()!.currentScreen));
        Bind("Walk", Key.Mouse1);
        // A key in use elsewhere is accepted and stored as its number under the action's name; the
        // player is merely told.
        Assert.Equal(("Right mouse", (int)Key.Mouse1), (binder.texts["Walk"].Text, Settings.GetInt("Walk")));
        Assert.Equal("Right mouse has another action too", binder.bindText.Text);
        Bind("Walk", Key.Insert);
        Assert.Equal("Choose a key to change it", binder.bindText.Text);
        binder.ResetBinds();
        Assert.Equal("Left Ctrl", binder.texts["Walk"].Text);
    }

    [Fact]
    public void Every_action_works_with_another_key()
    {
        // 17 keypad keys and 7 others make 24. Zip ends with the shorter list, so a new action
        // needs a further key here and a higher count below.
        Key[] others = [.. Enumerable.Range((int)Key.Keypad0, 17).Select(static k => (Key)k), Key.Insert, Key.Home, Key.End, Key.PageUp, Key.PageDown, Key.F5, Key.F6];
        Dictionary<string, Key> keys = KeyBindings.Actions.Zip(others).ToDictionary();
        Assert.Equal(24, keys.Count);
        foreach ((string action, Key key) in keys) Bind(action, key);

        // Button, crate and kart stand apart along the floor, and the body is moved to each when
        // its turn comes.
        Played.BeginOnFloor(
            new(new(-1, 1), 0, "Building/Button") { id = 5 }, new(new(3, 0.5f), 0, "Building/Crate"), new(new(12, 0.6f), 0, "Building/GoKart"));
        WeaponPreset pistol = Resources.Load<WeaponPreset>("Pistol")!;
        Body.Arm(pistol);
        Played.Run(1);

        While("MoveRight", static () => Body.CurrentState == EntityState.MoveRight);
        While("MoveLeft", static () => Body.CurrentState == EntityState.MoveLeft);
        While("MoveUp", static () => Body.upVector == 1);
        While("MoveDown", static () => Body.upVector == -1 && Body.isCrouching);
        While("Walk", static () => Body.isWalking);
        While("ViewAmmo", static () => Me.ammoShowTime > 0.5f);
        After("Jump", static () => Body.rb.Velocity.Y > 3);
        // Time to land, as the following checks start from the floor.
        Played.Run(1.5f);

        Point(new(3, 0.5f));
        While("Levitate", static () => Me.levit.currentlyLevitating != null);
        // One tap must cost exactly one round, and it leaves the magazine short for the reload
        // that follows.
        After("Fire", static () => Body.weapon.ammo == Body.weapon.stats.magSize - 1);
        After("Reload", static () => Body.weapon.isReloading);
        Played.Run(3);
        After("Kick", static () => Body.BodyAnimator.State.Contains("Kick"));
        Played.Run(1);
        // Slots 1 and 2 need something to switch to. Slot 0 is in hand already, so it is tried
        // last, when going back to it is a real change.
        Body.weapons[1] = Body.weapons[2] = pistol;
        After("Switch2", static () => Body.currentWeapon == 1);
        After("Switch3", static () => Body.currentWeapon == 2);
        After("Switch1", static () => Body.currentWeapon == 0 && !Body.unarmed);
        // With the walk key held, the pick-up key lets go of the weapon instead, which empties
        // slot 0.
        ScriptedInput.Hold(keys["Walk"]);
        After("PickUp", static () => Body.weapons[0] == null);
        ScriptedInput.Release(keys["Walk"]);
        // Armed again, or there would be nothing to put away.
        Body.Arm(pistol);
        After("Unarmed", static () => Body.unarmed);

        Body.rb.Position = new(-1, 1);
        Played.Run(0.5f);
        int presses = 0;
        // Counts the press and gives true at each call, since the count is above zero by then, so
        // the button still works.
        TriggerHooks.ButtonPressed.Attach(0, start: (ref _, _, ref _) => ++presses > 0);
        After("Use", () => presses == 1);
        // Filled by hand, so that slow motion does not depend on what was used up before.
        Me.slowmoBar = 5;
        After("Slowmo", static () => Me.inSlowmo);
        After("Slowmo", static () => !Me.inSlowmo);
        After("ToggleTimer", static () => !MissionManager.main!.ingameTimeText.Owner.Active);
        After("ToggleUI", static () => !Me.mainCanvas.Active);
        MusicClip? song = MusicManager.main!.curPlaying;
        // Taken out of the choice, or the skip might pick the same song again and look as if
        // nothing had happened.
        MusicManager.main.ambientClips.Remove(song!);
        After("SkipSong", () => MusicManager.main.curPlaying != song);
        Body.rb.Position = new(11, 1);
        Played.Run(0.5f);
        After("EnterVehicle", static () => Body.inVehicle);
        After("EnterVehicle", static () => !Body.inVehicle);
        Played.Run(1);
        After("Ragdoll", static () => Body.controlState == RagdollState.HalfControl);
        PlayerScript before = Me;
        ScriptedInput.Tap(keys["Restart"]);
        Played.Run(1);
        Assert.NotSame(before, Me);

        // For actions that last as long as the key is down: looked at before the release. After is
        // for those that a single tap sets off.
        void While(string action, Func<bool> works)
        {
            ScriptedInput.Hold(keys[action]);
            Played.Run(0.1f);
            Assert.True(works(), action);
            ScriptedInput.Release(keys[action]);
            Played.Run(0.1f);
        }

        void After(string action, Func<bool> works)
        {
            ScriptedInput.Tap(keys[action]);
            Played.Run(0.1f);
            Assert.True(works(), action);
        }
    }

    static void Point(Vector2 place)
    {
        ScriptedInput.Point(Camera.Main!.WorldToScreen(place));
        // The camera may shift while the pointer rests there, which gives the same place another
        // screen position, so it is pointed at a second time.
        Played.Run(0.5f);
        ScriptedInput.Point(Camera.Main!.WorldToScreen(place));
    }
}
