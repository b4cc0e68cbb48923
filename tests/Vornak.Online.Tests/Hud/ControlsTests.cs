/*
 * Rebinds the keys of online play by clicking through the real settings menu, then compares the
 * text of each row with the value that Controls gives to the game. The level selection must be
 * loaded and its third settings page opened before the binder and its rows can be found. Frames
 * are run by hand between clicks, so that each one is handled before the next.
 */
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Menu;
using Vornak.Online;

namespace Vornak.Tests.Hud;

public sealed class ControlsTests
{
    [Fact]
    public void The_keys_of_online_play_stand_on_the_controls_page_and_can_be_chosen_there()
    {
        // As after an older version, which stored only the keys of the game.
        Settings.SetInt("MoveLeft", (int)Key.A);
        // Keys that were never stored must fall back to their defaults although another binding is
        // stored.
        Assert.Equal((Key.Return, Key.Escape), (Controls.OpenChat, Controls.CloseChat));
        SceneList.Load("LevelSelect");
        Run(0.1f);
        MainMenuManager menu = Find.First<MainMenuManager>()!;
        menu.EnterSettings();
        menu.ShowSettingsPage(2);
        Run(2);
        ControlBinder binder = Find.First<ControlBinder>()!;
        foreach ((string action, Key key) in ((string, Key)[])[("Open chat", Key.T), ("Close chat", Key.End), ("See players", Key.P), ("Markers", Key.N),
            ("Whine", Key.J), ("Graffiti", Key.I), ("Headlamp", Key.Mouse2)])
        {
            Label row = binder.texts[action];
            // The click makes the row wait for a key, and the tap that follows is taken as its new
            // binding.
            ScriptedInput.Click(row.Transform.PointToWorld(row.Box.Area.Centre));
            Run(0.1f);
            ScriptedInput.Tap(key);
            Run(0.1f);
            Assert.Equal(key == Key.Mouse2 ? "Middle mouse" : key.ToString(), row.Text);
        }
        // The rows could show a key that was never stored, so the values the game reads are
        // checked as well.
        Assert.Equal([Key.T, Key.End, Key.P, Key.N, Key.J, Key.I, Key.Mouse2],
            [Controls.OpenChat, Controls.CloseChat, Controls.SeePlayers, Controls.Markers, Controls.Whine, Controls.Graffiti, Controls.Headlamp]);
        Assert.Empty(ShownTexts.FaultsIn(binder.Owner));
        binder.ResetBinds();
        Assert.Equal((Key.Return, "Return"), (Controls.OpenChat, binder.texts["Open chat"].Text));
    }

    static void Run(float seconds)
    {
        for (float t = 0; t < seconds; t += 0.02f) Loop.RunFrame(0.02f);
    }
}
