/*
 * Works the arsenal menu with scripted keys and clicks in a running game that MirrorGame provides.
 * Press and Click queue an input and then run frames, since nothing reacts before the next frame.
 * The tests compare the player's weapons, cartridges and the mouse pointer before and after, also
 * when something other than the player closes the menu.
 */
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Online;
using Vornak.Tests.CustomProps;
using Vornak.Tests.Modes;
using Vornak.Tests.Players;

namespace Vornak.Tests.Hud;

public sealed class ArsenalMenuTests : MirrorGame
{
    static readonly LevelPart arsenal = PropLevels.Prop("Arsenal").At(0, 1);

    public ArsenalMenuTests() => ArsenalMenu.Attach();

    public override void Dispose()
    {
        // Opened is static and would keep this test's arsenal open for the next one.
        ArsenalRuntime.Opened = null;
        base.Dispose();
    }

    static void Press(Key key)
    {
        ScriptedInput.Tap(key);
        Run(0.1f);
    }

    static void Click(string text)
    {
        // Single demands exactly one button with this text. The same words in a plain label do not
        // count.
        Label label = Find.All<Label>().Single(label => label.Text == text && label.GetInParents<Button>() != null);
        ScriptedInput.Click(label.Transform.PointToWorld(label.Box.Area.Centre));
        Run(0.1f);
    }

    [Fact]
    public void A_click_arms_another_one_disarms_and_cartridges_come_once()
    {
        Begin(arsenal);
        // A copy, as the game may change the array in place and the comparison would then see no
        // difference.
        int[] before = [.. Own.ammoAmount];
        Press(Key.B);
        Assert.True(ArsenalMenu.IsOpen && Mouse.CursorIsShown);
        Assert.Empty(ShownTexts.FaultsIn(Find.First<ArsenalMenu>()!.Owner));
        Click("Shotgun");
        Assert.Equal(("Shotgun", false), (Own.weapon.stats.name, Own.unarmed));
        Click("Shotgun");
        Assert.Equal((true, null), (Own.unarmed, Own.weapons[1]));
        // Typing goes to the field that has the focus, so it is clicked first. The search ignores
        // case, and what does not match disappears from the list.
        ScriptedInput.Click(Find.First<ArsenalMenu>()!.GetInChildren<InputField>()!.Transform.Position);
        Run(0.1f);
        ScriptedInput.Type("dERRi");
        Run(0.1f);
        Click("Derringer");
        Assert.DoesNotContain(Find.All<Label>(), static label => label.Text == "Shotgun");
        Press(Key.Escape);
        // Escape is used up by the menu: it closes, and the game does not go to its pause as well.
        Assert.Equal((false, false, false), (ArsenalMenu.IsOpen, Mouse.CursorIsShown, GameManager.main!.paused));
        int[] supplied = [.. Own.ammoAmount];
        Assert.Equal([30, 60, 15, 0, 5], supplied.Zip(before, static (now, then) => now - then));
        Press(Key.B);
        Click("CLOSE");
        // Opening and closing a second time adds nothing to the first supply.
        Assert.Equal(supplied, Own.ammoAmount);
    }

    [Fact]
    public void In_a_gun_game_nobody_chooses_his_weapon()
    {
        (rules.Pvp, rules.GunGame) = (true, true);
        Begin(arsenal);
        Press(Key.B);
        Assert.False(ArsenalMenu.IsOpen);
    }

    [Theory]
    [InlineData("death")]
    [InlineData("another level")]
    [InlineData("a lost host")]
    [InlineData("a gun game")]
    public void Whatever_ends_it_leaves_pointer_and_cartridges_as_they_were(string end)
    {
        Begin(arsenal);
        BodyScript body = Own;
        // None of these ends comes from a key of the player, and no weapon is chosen. Opening the
        // menu alone must therefore give no cartridges.
        int[] before = [.. body.ammoAmount];
        Press(Key.B);
        Assert.True(ArsenalMenu.IsOpen);
        if (end == "death") body.Death();
        else if (end == "another level") Play();
        else if (end == "a gun game")
        {
            rules.GunGame = true;
            // The running session learns of changed rules only through this call.
            MultiplayerSession.UpdateHostSettings(rules, rules.Parse(8));
        }
        else
        {
            MultiplayerSession.Shutdown();
            SceneList.Load("LevelSelect");
        }
        Run(0.2f);
        // After a lost host the player is in the level menu, where the pointer belongs on the
        // screen. In the other cases the game goes on and it must be hidden again.
        Assert.Equal((false, end == "a lost host"), (ArsenalMenu.IsOpen, Mouse.CursorIsShown));
        if (end != "a lost host") Assert.Equal(before, Own.ammoAmount);
    }
}
