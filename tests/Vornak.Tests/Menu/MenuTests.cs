/*
 * Goes through the main menu by clicks and keys and compares what it shows with what the settings
 * store. Things are found by their path below the menu, clicked at a place within their box, and
 * given time to react. What a test needs beforehand is written to the settings before Open,
 * because the menu takes it up when its scene is loaded. The last test visits the screens at
 * several window sizes, so the size is put back after each test.
 */
using System.Numerics;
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

namespace Vornak.Tests.Menu;

/// <summary>By mouse and keys, as a player would.</summary>
public sealed class MenuTests : IDisposable
{
    readonly Complaints errors = new(LogKind.Warning);
    readonly Vector2 window = GameWindow.Size;

    public void Dispose()
    {
        GameWindow.Size = window;
        errors.Dispose();
    }

    /// <summary>
    /// Searched for at each use, because Open replaces the menu with a new one.
    /// </summary>
    static MainMenuManager Menu => Find.First<MainMenuManager>()!;

    static void Open()
    {
        SceneList.Load("LevelSelect");
        Played.Run(0.1f);
    }

    static SceneObject Thing(string path) => Menu.Transform.Find(path)!.Owner;

    static void Click(string path, float across = 0.5f)
    {
        Box box = Thing(path).Get<Box>()!;
        // From the lower corner by a share of the size: 0.5 is the middle of the width, and the
        // height is always halved.
        ScriptedInput.Click(box.Transform.PointToWorld(box.Area.Min + box.Area.Size * new Vector2(across, 0.5f)));
        Played.Run(1);
    }

    [Fact]
    public void From_the_first_picture_two_clicks_lead_into_the_first_mission()
    {
        SceneList.Load("ViolenceWarning");
        Played.Run(0.1f);
        Click("Title/Play");
        Click("Missions/Start");
        while (SceneLoader.main!.isLoading) Loop.RunFrame(0.02f);
        Played.Run(1);
        Assert.Equal("tutorial1", SceneList.Current.Name);
        Assert.True(PlayerScript.player!.bodyScript.grounded);
        Assert.Empty(errors);
    }

    [Fact]
    public void A_locked_mission_does_not_start_and_finishing_opens_the_next()
    {
        // A new player may have played before he sees the menu.
        DefaultSettings.WriteMissing();
        Settings.SetInt("progress", 4);
        // The key is the scene's name with "score" after it, and 3 has to appear as rank B.
        Settings.SetInt("SampleScenescore", 3);
        Open();
        Click("Title/Play");
        Assert.Equal(("Trash Containment", "B"), (Menu.curName.Text, Menu.rankText.Text));
        Click("Missions/Next");
        Assert.Equal(("Box Check", "???"), (Menu.curName.Text, Menu.description.Text));
        // Space would start an open mission; here it must leave the loader idle.
        ScriptedInput.Tap(Key.Space);
        Played.Run(0.2f);
        Assert.False(SceneLoader.main!.isLoading);
        ScriptedInput.Tap(Key.Escape);
        Played.Run(0.1f);
        Assert.Equal(0, Menu.currentScreen);
    }

    [Fact]
    public void Only_species_that_the_player_has_been_can_be_chosen()
    {
        Settings.SetInt("charUnlocked3", 1);
        Open();
        Click("Title/Species");
        // One is the species set above and the other is the first, which is open from the
        // beginning.
        Assert.Equal("2/12 species unlocked", Menu.charUnlocked.Text);
        Click("Characters/Previous");
        // Going back from the first of 12 wraps to index 11, which is locked, so its name is
        // hidden and the stored choice stays. Four steps on pass 0, 1 and 2 and end at 3, the
        // unlocked one.
        Assert.Equal(("???", "Enemies/BaseEnemy"), (Menu.charName.Text, Settings.GetText("charPrefab")));
        for (int i = 0; i < 4; i++) Click("Characters/Next");
        Assert.Equal(("Angler", "Enemies/AnglerEnemy"), (Menu.charName.Text, Settings.GetText("charPrefab")));
        Assert.Equal("Health: <color=\"green\">110", Menu.charHealth.Text);
    }

    [Fact]
    public void A_key_on_the_species_screen_opens_everything_until_progress_is_reset()
    {
        Open();
        ScriptedInput.Tap(Key.U);
        Played.Run(0.1f);
        // On the title screen the key means nothing.
        Assert.Equal(0, Settings.GetInt("progress"));
        Click("Title/Species");
        InputField name = Template.Named("Interface/Input").Create(Menu.Transform).Get<InputField>()!;
        // While a field has the focus the letter is typed and must not unlock anything. After
        // Leave the same key works.
        name.Focus();
        ScriptedInput.Tap(Key.U);
        Played.Run(0.1f);
        Assert.Equal(0, Settings.GetInt("progress"));
        name.Leave();
        ScriptedInput.Tap(Key.U);
        Played.Run(0.1f);
        Assert.Equal((17, "12/12 species unlocked"), (Settings.GetInt("progress"), Menu.charUnlocked.Text));

        Menu.EnterSettings();
        Played.Run(1);
        Click("Settings/General/Sound/Reset progress");
        // The first click merely asks for a second one, so nothing is lost yet.
        Assert.Equal(17, Settings.GetInt("progress"));
        Click("Settings/General/Sound/Reset progress");
        // The first species stays open after a reset, or there would be none to play.
        Assert.Equal((0, 0, 1), (Settings.GetInt("progress"), Settings.GetInt("charUnlocked5"), Settings.GetInt("charUnlocked0")));
        Assert.Equal((0, "MISSION 1"), (Menu.currentScreen, Menu.comingText.Text));
    }

    /// <summary>Two switch themselves on again.</summary>
    [Fact]
    public void Every_setting_changes_by_a_click_and_is_kept()
    {
        Dictionary<string, float> chosen = [];
        Open();
        Menu.EnterSettings();
        // Page 2 holds the key bindings, which are no stored settings of this kind.
        for (int page = 0; page < 2; page++)
        {
            Menu.ShowSettingsPage(page);
            Played.Run(1);
            foreach (StoredSetting setting in Menu.GetAllInChildren<StoredSetting>())
            {
                float before = Stored(setting.key);
                Box box = setting.Get<Box>()!;
                // At 37 percent of the width a slider takes the value of that place, while a
                // toggle just flips.
                ScriptedInput.Click(box.Transform.PointToWorld(box.Area.Min + box.Area.Size * new Vector2(0.37f, 0.5f)));
                Played.Run(0.06f);
                Assert.True(before != Stored(setting.key), setting.key);
                chosen[setting.key] = Stored(setting.key);
            }
        }
        // Counts different keys over both pages, so it has to be raised along with each new
        // setting.
        Assert.Equal(34, chosen.Count);
        // A fresh menu can show the values only if they were really stored.
        Open();
        // Hidden settings and pages are switched on, so that their controls run and take up the
        // stored values.
        foreach (StoredSetting setting in Menu.GetAllInChildren<StoredSetting>(includeInactive: true)) setting.Owner.Active = true;
        foreach (SceneObject page in Menu.settingsPages) page.Active = true;
        Played.Run(0.1f);
        foreach (StoredSetting setting in Menu.GetAllInChildren<StoredSetting>())
        {
            if (setting.key is "simpleMusic" or "vSync") continue;
            // A toggle is turned into 1 or 0 to match its stored number. The key stands on both
            // sides below to name the setting that fails.
            float shown = setting.Get<Slider>()?.Value ?? (setting.Get<Toggle>()!.IsOn ? 1 : 0);
            Assert.Equal((setting.key, chosen[setting.key]), (setting.key, shown));
        }
    }

    /// <summary>
    /// A setting is kept as a float or as an int. NaN marks a missing float: a slider gives its
    /// value at once, while a toggle stored as int 1 gives NaN first and then 1.
    /// </summary>
    static float Stored(string key) => Settings.GetFloat(key, float.NaN) is var value && !float.IsNaN(value) ? value : Settings.GetInt(key);

    /// <summary>Nothing is cut off, covered or outside the window, at any shape of it.</summary>
    [Theory]
    [InlineData(1280, 720)]
    [InlineData(1920, 1080)]
    [InlineData(2560, 1080)]
    [InlineData(1024, 768)]
    public void All_texts_have_room(int width, int height)
    {
        // Set before the menu is loaded, so that it is laid out for this size from the start.
        GameWindow.Size = new(width, height);
        Settings.SetInt("progress", 12);
        Open();
        Menu.ShowFigures();
        List<string> faults = [];
        // Screens 0 to 4 have 1, 19, 3, 12 and 1 pages, which makes 36 pictures for each size.
        // Settings pages are chosen by number; missions and species are reached one step at a
        // time.
        for (int screen = 0; screen < 5; screen++)
            for (int page = 0; page < (screen == 2 ? 3 : screen == 1 ? 19 : screen == 3 ? 12 : 1); page++)
            {
                Menu.currentScreen = screen;
                if (screen == 2) Menu.ShowSettingsPage(page);
                else if (page > 0) Menu.Next();
                // A new screen needs two seconds to come to rest, a further page just a moment.
                Played.Run(page == 0 ? 2 : 0.04f);
                // Gathered with screen and page, as in "1/4: ", so that one run names all faults
                // together.
                faults.AddRange(ShownTexts.FaultsIn(Menu.screens[screen].Owner).Select(fault => $"{screen}/{page}: {fault}"));
            }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }
}
