/*
 * Checks the help that touch players get beyond plain buttons: holding on to walls, reloading,
 * using things, changing bodies, and leading the menu and the editor. Most tests start a level
 * with Begin or load a scene after Bring, then touch by control name or by pixel and let frames
 * run before they look. The last ones build single components themselves or call the bridge that
 * reaches members by name. The player's body can change during a test, so some keep the old one
 * for comparison.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Editor;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Input;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Mobile;
using Vornak.Player;
using Vornak.Weapons;
using Vornak.World;
using static Vornak.Tests.Mobile.Fingers;

namespace Vornak.Tests.Mobile;

public sealed class TouchHelpTests
{
    /// <summary>
    /// Looked up at each use, so after a swap it gives the new body. A test that needs the old one
    /// has to store it first.
    /// </summary>
    static BodyScript Body => PlayerScript.player!.bodyScript;

    static LevelPart Enemy(float x) => new(new(x, 0.9f), 0, "Enemies/BaseEnemy") { team = "badguys" };

    // ---- Help in play ----

    [Theory]
    [InlineData(0.3f, false)]
    [InlineData(0.5f, true)]
    public void The_stick_holds_on_to_a_wall(float lean, bool holds)
    {
        // The wall is one unit wide around x = 2 and reaches from the floor to 30. The body is put
        // just left of it at a height of 20, where it falls unless it holds on.
        Begin(new LevelPart(new(2, 15), 0, "Building/WhiteTile") { size = new(1, 30) });
        Body.rb.Position = new(1.2f, 20);
        Lean(Left, "Move Stick", new(lean, 0));
        Played.Run(0.4f);
        Assert.Equal(holds, VornakMobileAssist.HoldingWall);
        // Holding on still allows a slow slide of up to 3 units a second. Without it, 0.4 seconds
        // of falling must already give at least 5.
        Assert.InRange(Body.rb.Velocity.Y, holds ? -3 : -30, holds ? 0 : -5);
    }

    [Fact]
    public void An_empty_gun_reloads_itself_in_living_hands_alone()
    {
        Begin(Enemy(30));
        Body.Arm(LevelLoader.GetWeaponByName("Pistol")!);
        // The reload key is moved, so the help must work with a key that the player has chosen.
        PlayerScript.player!.keys["Reload"] = Key.P;
        Body.weapon.ammo = 0;
        Played.Run(0.2f);
        Assert.True(Body.weapon.isReloading);
        Played.Run(4);
        Assert.InRange(Body.weapon.ammo, 1, 100);

        (Body.weapon.ammo, GameManager.main.swapAmount) = (0, 0);
        // Kept because Body would follow a change. The gun is empty and no swap is left, and three
        // seconds after the death the player must still have this same body.
        BodyScript before = Body;
        before.Death();
        Played.Run(3);
        Assert.Same(before, Body);
    }

    /// <summary>Mouse buttons would fire or lift.</summary>
    [Theory]
    [InlineData(Key.E, "E V G")]
    [InlineData(Key.P, "E P V G")]
    [InlineData(Key.Mouse1, "E V G")]
    public void USE_presses_the_keys_of_all_that_can_be_used(Key use, string pressed)
    {
        Begin();
        // Set after the level has begun, so the button has to look the key up later than that.
        Settings.SetInt("Use", (int)use);
        Press(0, "USE");
        Played.Run(0.04f);
        Key[] keys = [Key.E, Key.P, Key.V, Key.G, Key.Mouse0, Key.Mouse1];
        // Filtered in the order of the array, which gives the expected text its order. A chosen
        // mouse button must be missing from it.
        Assert.Equal(pressed, string.Join(" ", keys.Where(QVInput.IsVirtualKeyHeld)));
        // The finger stays on USE, yet the keys come up by themselves after a short press.
        Played.Run(0.1f);
        Assert.DoesNotContain(keys, QVInput.IsVirtualKeyHeld);
        // The finger is still down for these 40 frames, which are 0.8 seconds.
        int uses = 0;
        for (int i = 0; i < 40; i++)
        {
            Loop.RunFrame(0.02f);
            uses += QVInput.GetKeyDown(Key.E) ? 1 : 0;
        }
        // Once more for a long press.
        Assert.Equal(1, uses);
    }

    // ---- Other bodies ----

    [Fact]
    public void The_dead_choose_from_a_list_whom_they_do_not_see()
    {
        Begin(Enemy(24), Enemy(18), Enemy(30));
        // The enemies are made at 24, 18 and 30 and sorted here to 18, 24, 30. The comparisons
        // below respect order, so both the targets and the list must run the same way.
        BodyScript[] others = [.. Find.All<BodyScript>().Where(static b => b != Body).OrderBy(static b => b.Transform.Position.X)];
        foreach (BodyScript other in others) other.Brain!.Active = false;
        // As long as the player lives there is nobody to swap to, even with three others in the
        // level.
        Assert.Empty(VornakMobileControls.FindSwapTargets(visibleOnly: false));
        Body.Death();
        Played.Run(2);
        Assert.Equal(others, VornakMobileControls.FindSwapTargets(visibleOnly: false));
        Assert.False(Control("Move Stick").Owner.IsActive);

        Tap(0, "Swap List Button");
        PlainLabel[] entries = [.. Control("Entries").GetAllInChildren<PlainLabel>()];
        Assert.Equal(others.Select(static b => b.characterName), entries.Select(static e => e.Text));
        // The second entry is the enemy at 24. Choosing neither the first nor the last shows that
        // the entry touched decides.
        ScriptedInput.Touch(0, entries[1].Transform.Position);
        Played.Run(0.06f);
        ScriptedInput.Lift(0);
        Played.Run(0.1f);
        Assert.Same(others[1], Body);
        Assert.Equal(1, GameManager.main.swapAmount);
        Assert.True(Control("Move Stick").Owner.IsActive);
    }

    [Fact]
    public void Without_a_body_left_the_button_pulls_one_together()
    {
        Begin(Enemy(20));
        // With no swaps left the button offers REFORM, although another living body stands in the
        // level.
        GameManager.main.swapAmount = 0;
        BodyScript before = Body;
        before.Death();
        Played.Run(2);
        Assert.Equal("REFORM", Control("Swap List Button").GetInChildren<PlainLabel>()!.Text);
        Tap(0, "Swap List Button");
        Played.Run(0.2f);
        // Both parts are needed: the player must have another body than before, and it must be
        // alive.
        Assert.True(Body != before && Body.isAlive);
    }

    // ---- Menu and editor ----

    [Fact]
    public void The_menu_has_keys_for_missions_and_rests_while_a_name_is_asked_for()
    {
        bool isAsking = false;
        Bring();
        SceneList.Load(MainMenuManager.Scene);
        Played.Run(0.2f);
        // Includes inactive boxes, because the test also asks for keys that are hidden at that
        // moment.
        SceneObject key(string name) => Find.All<VornakLevelSelectMobileOverlay>().Single().GetAllInChildren<Box>(includeInactive: true).First(box => box.Owner.Name == name).Owner;
        MainMenuManager menu = Find.First<MainMenuManager>()!;
        Assert.False(key("▶").IsActive);
        menu.EnterLevelSelect();
        Played.Run(0.2f);
        int before = menu.curIndex;
        void Tap(string name)
        {
            Box box = key(name).Get<Box>()!;
            // Aims at the centre of the box's area, which need not be where its transform lies.
            ScriptedInput.Touch(0, box.Transform.PointToWorld(box.Area.Centre));
            Played.Run(0.06f);
            ScriptedInput.Lift(0);
            Played.Run(0.06f);
        }
        Tap("▶");
        Assert.Equal(before + 1, menu.curIndex);
        Assert.False(key("QV Plaza").IsActive);
        (MenuHooks.OpenNameDialog, MenuHooks.IsNameDialogOpen) = (() => isAsking = true, () => isAsking);
        // The hooks are static and would reach into later tests, so they are put back even if an
        // assertion fails.
        try
        {
            Played.Run(0.04f);
            Tap("QV Plaza");
            Assert.Equal((true, false, false), (isAsking, menu.Active, key("▶").IsActive));
            isAsking = false;
            // The menu notices the closed dialog only when frames run.
            Played.Run(0.04f);
            Assert.True(menu.Active);
        }
        finally { (MenuHooks.OpenNameDialog, MenuHooks.IsNameDialogOpen) = (null, static () => false); }
        Tap("BACK");
        Assert.Equal((MainMenuManager.Title, false), (menu.currentScreen, key("▶").IsActive));
    }

    [Fact]
    public void The_editor_is_led_with_one_finger_and_two()
    {
        Bring();
        SceneList.Load("LevelEditor");
        Played.Run(0.2f);
        LevelEditor editor = LevelEditor.main!;
        editor.CloseWarning();
        // The backwall is passed over, so that the part tapped is not the one behind the others.
        Transform part = editor.GetAllInChildren<LevelPartGame>().First(static p => p.Owner.Tag != "Backwall").Transform;
        Camera camera = Camera.Main!;
        (camera.Transform.Position, camera.ViewHeight) = (part.Position - new Vector2(0, 2), 10);
        Played.Run(0.1f);

        // A tap selects, and only then a finger drags.
        Vector2 at = camera.WorldToScreen(part.Position), place = part.Position;
        ScriptedInput.Touch(0, at);
        Played.Run(0.04f);
        ScriptedInput.Lift(0);
        Played.Run(0.1f);
        Assert.Same(part.Owner, editor.currentlySelected);
        ScriptedInput.Touch(0, at);
        Played.Run(0.2f);
        // At a ViewHeight of 10 the 720 pixels of the window show 20 units, so 72 pixels are 2
        // units, the middle of the range checked below.
        ScriptedInput.Touch(0, at + new Vector2(0, 72));
        Played.Run(0.1f);
        ScriptedInput.Lift(0);
        Played.Run(0.1f);
        Assert.InRange(part.Position.Y, place.Y + 1, place.Y + 3);

        // Two fingers spread to twice their distance show half as much, and take the view along.
        ScriptedInput.Touch(0, new(500, 400));
        ScriptedInput.Touch(1, new(700, 400));
        Played.Run(0.06f);
        Assert.Equal(10, camera.ViewHeight, 0.01f);
        ScriptedInput.Touch(0, new(400, 400));
        ScriptedInput.Touch(1, new(800, 400));
        Played.Run(0.06f);
        Assert.Equal(5, camera.ViewHeight, 0.01f);
        Vector2 before = camera.Transform.Position;
        ScriptedInput.Touch(0, new(300, 400));
        ScriptedInput.Touch(1, new(700, 400));
        Played.Run(0.06f);
        // ViewHeight is half of what is seen: at 5, the window's 720 pixels show 10 units. Both
        // fingers went 100 pixels to the left, so the camera goes 100 * 10 / 720, about 1.39
        // units, to the right.
        Assert.Equal(before.X + 100 * 10 / 720f, camera.Transform.Position.X, 0.1f);
        ScriptedInput.Lift(0);
        // The finger left over from the pair moves on alone and must not turn into a mouse button.
        ScriptedInput.Touch(1, new(900, 500));
        Played.Run(0.3f);
        Assert.False(QVInput.GetKey(Key.Mouse0) || QVInput.GetKey(Key.Mouse1));
    }

    // ---- For scenes of their own ----

    [Theory]
    [InlineData(0, 0.1f, "-", 1)]
    [InlineData(30, 0.1f, "Mouse0", 0)]
    [InlineData(0, 0.5f, "Mouse1", 0)]
    public void A_combat_pad_shoots_fires_on_and_lifts(float moved, float seconds, string held, int shots)
    {
        Begin();
        // The three cases: a short touch in place holds nothing and clicks once after the lift, a
        // move of 30 pixels holds Mouse0, and half a second in place holds Mouse1.
        new SceneObject("Pad").Add<VornakTouchCombat>();
        Played.Run(0.4f);
        ScriptedInput.Touch(0, new(640, 500));
        Played.Run(0.04f);
        if (moved > 0) ScriptedInput.Touch(0, new(640 + moved, 500));
        Played.Run(seconds);
        // Only the height is compared. The pointer is expected about 28 pixels above the finger,
        // give or take 30.
        Assert.Equal(new Vector2(640 + moved, 528).Y, QVInput.mousePosition.Y, 30f);
        Assert.Equal(held, new[] { Key.Mouse0, Key.Mouse1 }.Where(QVInput.IsVirtualKeyHeld).Select(static k => k.ToString()).FirstOrDefault("-"));
        ScriptedInput.Lift(0);
        // The click of a short touch comes in the frames after the lift, so it is counted there. A
        // touch that held a button must add none.
        int clicks = 0;
        for (int i = 0; i < 10; i++)
        {
            Loop.RunFrame(0.02f);
            clicks += QVInput.GetKeyDown(Key.Mouse0) ? 1 : 0;
        }
        Assert.Equal((shots, false), (clicks, QVInput.IsVirtualKeyHeld(Key.Mouse0) || QVInput.IsVirtualKeyHeld(Key.Mouse1)));
    }

    [Fact]
    public void A_button_of_a_scene_holds_its_key_for_one_finger()
    {
        Begin();
        Canvas canvas = new SceneObject("Canvas").Add<Canvas>();
        SceneObject made = Box.Make("Button", canvas.Transform).Owner;
        made.Add<Image>();
        QVTouchButton button = made.Add<QVTouchButton>();
        button.Configure(Key.H, Color.White, Color.Black);
        ScriptedInput.Touch(0, GameWindow.Size / 2);
        Played.Run(0.04f);
        // The second finger comes and goes on the same button while the first stays. Its lift must
        // not release the key.
        ScriptedInput.Touch(1, GameWindow.Size / 2);
        Played.Run(0.04f);
        ScriptedInput.Lift(1);
        Played.Run(0.04f);
        Assert.Equal((true, Color.Black), (QVInput.GetKey(Key.H), button.image.Color));
        // The finger is still down when the button vanishes, so the button itself has to give back
        // both the key and the pointer.
        made.Active = false;
        Played.Run(0.04f);
        Assert.Equal((false, false), (QVInput.GetKey(Key.H), QVInput.IsUiPointer(0)));
    }

    [Fact]
    public void Members_are_found_by_name_and_what_is_missing_gives_a_default()
    {
        Begin();
        // A text that reads as a number is taken as one, hence 12. A name that is no number, a
        // missing field and a null target each give the default passed in.
        Body.team = "12";
        Assert.Equal((12, 5, 3, true), (VornakRuntimeBridge.Int(Body, "team", 5), VornakRuntimeBridge.Int(Body, "characterName", 5),
            VornakRuntimeBridge.Int(Body, "no such field", 3), VornakRuntimeBridge.Bool(null, "isRight", true)));
        Assert.Equal((true, false, false), (VornakRuntimeBridge.Set(Body, "maxSpeed", 3f), VornakRuntimeBridge.Set(Body, "maxSpeed", "fast"), VornakRuntimeBridge.Set(Body, "nothing", 1)));
        // Still 3, so the refused text "fast" has not touched the field.
        Assert.Equal(3, VornakRuntimeBridge.Float(Body, "maxSpeed", 0));
        Assert.Equal(true, VornakRuntimeBridge.Invoke(Body, "CanMove"));
        // A call whose arguments do not fit the method gives null and does not throw.
        Assert.Null(VornakRuntimeBridge.Invoke(Body, "CanMove", 1));
        Assert.Same(Body, VornakRuntimeBridge.FindFirst("BodyScript"));
        Assert.Empty(VornakRuntimeBridge.FindAll("NoSuchThing"));
    }
}
