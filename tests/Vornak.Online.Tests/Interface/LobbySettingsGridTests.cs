/*
 * Changes lobby settings as a host or a guest and checks the plugin's settings, the packet made
 * from them and the values of add-ons. Open points Files.Data to an empty folder, adds the plugin
 * and shows its window; HostLobby or MultiplayerSession.Connect then starts a session through
 * Others. The helpers find controls by the text they show or by the setting their row is named
 * after, click or type, and run frames so that the window can answer. Session, add-on sections and
 * Files.Data are static, so Dispose clears or restores them for the next test.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Mobile;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Session;
using VornakMultiplayer;

namespace Vornak.Tests.Interface;

/// <summary>A host decides by mouse and keys, in the lobby window over the main menu.</summary>
public sealed class LobbySettingsGridTests : IDisposable
{
    const ushort Host = 1, Guest = 3;

    static readonly string lobby = new('l', 32), key = new('k', 32);

    /// <summary>
    /// Files.Data is read while the instance is being made, before Open changes it, so Dispose can
    /// put the earlier folder back.
    /// </summary>
    readonly string before = Files.Data, folder = Directory.CreateTempSubdirectory("vornak-settings").FullName;
    VornakMultiplayerPlugin plugin = null!;
    Others? others;

    static LobbySettings Wild => new()
    {
        Teams = true, PropHunt = true, GunGame = true, Blackout = true, UniformHP = true, StartingWeapon = "Derringer;Random[ex=Pistol];None"
    };

    /// <summary>
    /// The session ends before the connection it uses is disposed, and Files.Data points elsewhere
    /// again before the folder is deleted.
    /// </summary>
    public void Dispose()
    {
        MultiplayerSession.Shutdown();
        others?.Dispose();
        MultiplayerApi.LobbySections.Clear();
        Files.Data = before;
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// The folder is set before the plugin is added, so that the plugin starts without stored
    /// settings. Keep lets its object outlive the loading of the scene.
    /// </summary>
    void Open()
    {
        Files.Data = folder;
        SceneObject game = new("Plugin");
        game.Keep();
        plugin = game.Add<VornakMultiplayerPlugin>();
        SceneList.Load("LevelSelect");
        Run(0.1f);
        plugin.visible = true;
        Run(0.1f);
    }

    /// <summary>
    /// Needs Open first, since the rules come from the plugin's settings as they stand at this
    /// moment.
    /// </summary>
    void HostLobby()
    {
        others = new(Host);
        MultiplayerSession.StartHost(lobby, key, others.Address, plugin.lobbySettings, plugin.lobbySettings.Parse(8), "Ann", Host);
        Run(0.1f);
    }

    /// <summary>
    /// Goes in frames of 0.02 seconds, so Run(0.04f) is two frames, and a time above zero gives at
    /// least one.
    /// </summary>
    static void Run(float seconds)
    {
        for (float t = 0; t < seconds; t += 0.02f) Loop.RunFrame(0.02f);
    }

    static void Click(Component control)
    {
        ScriptedInput.Click(control.Transform.Position);
        Run(0.04f);
    }

    /// <summary>The last window to open has the pointer.</summary>
    static Label Named(string text) => Find.All<Label>().Where(label => label.Text == text).MaxBy(static label => label.GetInParents<Dialog>()?.Transform.SiblingIndex ?? 0)
        ?? throw new InvalidOperationException($"Nothing says {text}.");

    /// <summary>
    /// Named throws if no label has exactly this text, so a press also proves that the text is
    /// there.
    /// </summary>
    static void Press(string text) => Click(Named(text));

    /// <summary>
    /// The text replaces what the field held, while a ScriptedInput.Type after it adds to the text:
    /// Write with "0." and then Type with "5" gives "0.5".
    /// </summary>
    static void Write(InputField field, string text)
    {
        // A click into a field that is being edited moves its caret.
        field.Leave();
        Click(field);
        ScriptedInput.Type(text);
        Run(0.04f);
    }

    static SceneObject Window => SceneList.Kept.Roots.Single(static root => root.Name == "Multiplayer Lobby");

    /// <summary>
    /// The search field is known by its placeholder, because its own text changes with each search.
    /// Inactive labels count too, so it is found even while the placeholder is hidden.
    /// </summary>
    static void Search(string words) => Write(Window.GetAllInChildren<InputField>().Single(
        static field => field.Placeholder?.GetInChildren<Label>(includeInactive: true)?.Text == "Search lobby settings..."), words);

    /// <summary>The row of a setting, after a search that brings it into view.</summary>
    static SceneObject Row(string setting, string words)
    {
        Search(words);
        // The row's object bears the name of the property in LobbySettings, and Single fails if
        // the search words do not bring that row up.
        return Window.GetAllInChildren<Box>().Single(box => box.Owner.Name == setting).Owner;
    }

    [Fact]
    public void What_a_host_changes_holds_once_he_applies_it_and_stays_his_choice_for_the_next_time()
    {
        Open();
        HostLobby();
        // Applying once before any change gives a clean start, with nothing pending and a packet
        // to compare with later.
        Press("APPLY SETTINGS");
        Assert.False(plugin.HasUnappliedSettings);
        SettingsPacket untouched = MultiplayerSession.CreateSettingsPacket();

        Click(Row(nameof(LobbySettings.Pvp), "pvp").GetInChildren<Toggle>()!);
        Write(Row(nameof(LobbySettings.HealthFactor), "health f").GetInChildren<InputField>()!, "0.");
        // The setting holds the text as typed. If it were turned into a number at once, the dot
        // would be lost before the "5" arrives.
        Assert.Equal("0.", plugin.lobbySettings.HealthFactor);
        ScriptedInput.Type("5");
        Run(0.04f);

        // Buttons 1 and 2 are the second and third weapon slots. The first is left alone and stays
        // "Default" in the text expected below.
        Click(Row(nameof(LobbySettings.StartingWeapon), "starting w").GetAllInChildren<Button>()[1]);
        Press("Vitya");
        Click(Row(nameof(LobbySettings.StartingWeapon), "starting w").GetAllInChildren<Button>()[2]);
        Press("RANDOM");
        // With this choice the weapons picked next are the ones allowed, which is written as "in="
        // in the setting.
        Press("ONLY SELECTED");
        Press("Derringer");
        Press("Pistol");
        Press("APPLY RANDOM");

        Click(Row(nameof(LobbySettings.Teams), "teams").GetInChildren<Toggle>()!);
        Click(Row(nameof(LobbySettings.TeamsCfg), "teams cfg").GetInChildren<Button>()!);
        Press("+ ADD TEAM");
        // Two teams exist already, so the new one is called "Team 3" until it is renamed.
        Write(Window.GetAllInChildren<InputField>().Single(static field => field.Text == "Team 3"), "Moles");
        // Several teams offer the same colours. The last button named "teal" belongs to the team
        // just added, which stands at the end.
        Click(Window.GetAllInChildren<Button>().Last(static button => button.Owner.Name == "teal"));
        Press("SAVE TEAMS");

        Click(Row(nameof(LobbySettings.GunGame), "gungame").GetInChildren<Toggle>()!);
        Click(Row(nameof(LobbySettings.GGSequence), "gg seq").GetInChildren<Button>()!);
        // Goes from the weapon's label to its button and on to the row around it, whose field
        // holds the place in the chain. Writing 1 moves the rifle to the front.
        Write(Named("Sniper rifle").GetInParents<Button>()!.Transform.Parent!.Owner.GetInChildren<InputField>()!, "1");
        // Return ends the editing, so the new place counts before the chain is saved.
        ScriptedInput.Tap(Key.Return);
        Run(0.04f);
        Press("SAVE CHAIN");

        Assert.True(plugin.HasUnappliedSettings);
        // Saving in an editor changes only the plugin's settings. What is sent to the guests stays
        // equal to the first packet until APPLY SETTINGS is pressed.
        Assert.Equal(untouched, MultiplayerSession.CreateSettingsPacket());
        Press("APPLY SETTINGS");
        SettingsPacket rules = MultiplayerSession.CreateSettingsPacket();
        Assert.Equal((true, 0.5f, "Default;Vitya;Random[in=Derringer;Pistol]", "Vimbos:blue;Vemmos:red;Moles:teal", "Sniper rifle;Derringer;Vitya"),
            (rules.PvpEnabled, rules.HealthFactor, rules.StartingWeapon, rules.TeamsCfg, rules.GGSequence));
        Assert.False(plugin.HasUnappliedSettings);

        // Another run of the game.
        plugin.visible = false;
        Run(0.04f);
        // The second plugin gets nothing from the first directly, so equal settings show that they
        // were stored and read again.
        Assert.Equal(plugin.lobbySettings, new SceneObject("Next").Add<VornakMultiplayerPlugin>().lobbySettings);
    }

    [Fact]
    public void A_tuned_species_is_in_force_with_its_apply_button_and_a_preset_brings_it_back()
    {
        Open();
        HostLobby();
        Click(Row(nameof(LobbySettings.VornTuner), "vorn").GetInChildren<Button>()!);
        Write(Named("RUN SPEED").Transform.Parent!.Owner.GetInChildren<InputField>()!, "99");
        Press("APPLY");
        // The field was given 99 and the setting ends at 25, so the tuner holds the speed to its
        // upper limit. The text names the species by its prefab, then the changed value after a
        // bar.
        string tuned = $"{Characters.All[0].Prefab}|3=25";
        // The editor's own APPLY is enough here: the tuner's snapshot has the change although
        // APPLY SETTINGS was not pressed.
        Assert.Equal((tuned, tuned), (plugin.lobbySettings.VornTuner, VornTuner.Snapshot.Overrides));

        Press("PRESETS");
        // Typed without a click, so the name field must have the focus as soon as the presets
        // open.
        ScriptedInput.Type("Fast feet");
        Run(0.04f);
        Press("SAVE");
        ScriptedInput.Tap(Key.Escape);
        Run(0.04f);
        // This button only asks; the settings go back when RESET is pressed in the window that it
        // opens.
        Click(Find.All<Button>().Single(static button => button.Owner.Name == "delete"));
        Press("RESET");
        // Everything is back at its default, so the tuned value found at the end can only come
        // from the preset.
        Assert.Equal(new(), plugin.lobbySettings);
        Press("PRESETS");
        // Buttons named "connect" also occur outside dialogs, and the one inside a dialog loads
        // the preset.
        Click(Find.All<Button>().Single(static button => button.Owner.Name == "connect" && button.GetInParents<Dialog>() != null));
        Assert.Equal(tuned, plugin.lobbySettings.VornTuner);
        Assert.True(plugin.visible);
    }

    [Fact]
    public void A_guest_sees_what_his_host_decides_and_changes_nothing()
    {
        bool isOn = false;
        // Registered before Open, so the section is known when the window is built.
        MultiplayerApi.RegisterLobbySection("guest", "Moles", section => section.AddToggle("Digging", () => isOn, value => isOn = value));
        Open();
        // Copies the record. With a mere reference the comparison below would hold the object
        // against itself and pass whatever had changed.
        LobbySettings own = plugin.lobbySettings with { };
        others = new(Guest);
        Assert.True(MultiplayerSession.Connect(others.Address, lobby, key, "Ben", Guest, Host, 8, ConnectionMode.Relay, out string error), error);
        others.Send(Host, new AcceptedPacket("Ann"));
        others.Send(Host, new SettingsPacket { Teams = true, TeamsCfg = "Red:red", HealthFactor = 2.5f, GunGame = true, GGSequence = "Vitya" });
        // Packets arrive in real time and not in game time, hence the sleep. After 2000 rounds the
        // loop gives up and the checks below decide.
        for (int i = 0; i < 2000 && !MultiplayerSession.LobbySettingsReceived; i++)
        {
            Loop.RunFrame(0.001f);
            Thread.Sleep(1);
        }
        Run(0.1f);
        // The row shows the host's 2.5, while the guest's own settings keep what they had, as the
        // comparison with own proves.
        Assert.Equal("2.5", Row(nameof(LobbySettings.HealthFactor), "health f").GetInChildren<InputField>()!.Text);
        Write(Row(nameof(LobbySettings.HealthFactor), "health f").GetInChildren<InputField>()!, "9");
        Click(Row(nameof(LobbySettings.Pvp), "pvp").GetInChildren<Toggle>()!);
        Click(Row(nameof(LobbySettings.TeamsCfg), "teams cfg").GetInChildren<Button>()!);
        Click(Row(nameof(LobbySettings.GGOnDeath), "rollback").GetAllInChildren<Button>()[1]);
        Search("digging");
        Press("Digging");
        // The clicks on the buttons for teams and gun game opened no editor.
        Assert.Empty(Window.GetAllInChildren<Dialog>());
        Assert.Equal((own, false), (plugin.lobbySettings, isOn));
        // A toggle that can't be used shows it by a tint other than white.
        Assert.All(Window.GetAllInChildren<Toggle>(), static toggle => Assert.NotEqual(Color.White, toggle.OffLook!.Get<Image>()!.Tint));

        // Into the tuner he may look.
        Click(Row(nameof(LobbySettings.VornTuner), "vorn").GetInChildren<Button>()!);
        // Arrives while the tuner is open, so the field has to follow the host without being
        // opened anew.
        others.Send(Host, new SettingsPacket { VornTunerRevision = 1, VornTuner = $"{Characters.All[0].Prefab}|3=12" });
        InputField speed = Named("RUN SPEED").Transform.Parent!.Owner.GetInChildren<InputField>()!;
        for (int i = 0; i < 2000 && speed.Text != "12"; i++)
        {
            Loop.RunFrame(0.001f);
            Thread.Sleep(1);
        }
        Write(speed, "5");
        // The 5 typed by the guest is dropped and the host's 12 stays in the field.
        Assert.Equal("12", speed.Text);
    }

    [Fact]
    public void Settings_of_add_ons_work_and_a_failing_one_harms_only_itself()
    {
        (bool digs, int depth, string name, char side, int pressed) = (false, 3, "Mo", 'a', 0);
        // Reading, writing and clicking all throw here. The section is registered before the
        // working one, so an error that got through would stop that one too.
        MultiplayerApi.RegisterLobbySection("broken", "Broken", static section =>
        {
            section.AddToggle("Breaks", static () => throw new InvalidOperationException("read"), static _ => throw new InvalidOperationException("write"));
            section.AddButton("Bang", static () => throw new InvalidOperationException("click"));
        });
        int applied = 0;
        // The last argument is called when settings are applied. The test applies twice, once
        // before the changes and once after, hence the 2 at the end.
        MultiplayerApi.RegisterLobbySection("moles", "Moles", section =>
        {
            section.AddToggle("Digging", () => digs, value => digs = value);
            section.AddInt("Depth", () => depth, value => depth = value, 0, 10);
            section.AddText("Name", () => name, value => name = value, 8);
            section.AddChoice("Side", [('a', "Left"), ('b', "Right"), ('c', "Up"), ('d', "Down")], () => side, value => side = value);
            section.AddButton("Whistle", () => pressed++);
        }, () => applied++);
        Open();
        HostLobby();
        Press("APPLY SETTINGS");
        Search("bang");
        Press("Breaks");
        Press("Bang");
        Search("whistle");
        Press("Digging");
        // A change in an add-on's section counts as unapplied, just like one in the lobby's own
        // settings.
        Assert.True(plugin.HasUnappliedSettings);
        // Two parents above the label is the object that holds the whole section, so its fields
        // come in the order of registration: depth, then name.
        InputField[] fields = Named("Depth").Transform.Parent!.Parent!.Owner.GetAllInChildren<InputField>();
        Write(fields[0], "15");
        Write(fields[1], "Moritz the mole");
        Press("Down");
        Press("Whistle");
        Run(0.3f);
        // Depth allows 0 to 10, so 15 becomes 10 in the value and in the field. The name is cut to
        // 8 characters, which leaves "Moritz t".
        Assert.Equal((true, 10, "Moritz t", 'd', 1, "10"), (digs, depth, name, side, pressed, fields[0].Text));
        Press("APPLY SETTINGS");
        Assert.Equal((2, false), (applied, plugin.HasUnappliedSettings));
    }

    [Fact]
    public void Keys_in_a_field_mean_nothing_to_the_menu_and_escape_closes_one_window_at_a_time()
    {
        Open();
        InputField field = Row(nameof(LobbySettings.Password), "password").GetInChildren<InputField>()!;
        Write(field, "wasd b m 1 ");
        // Tap presses a key without adding text, so the password must still have its 11
        // characters. Nor may these keys start a level or close the window.
        ScriptedInput.Tap(Key.Space);
        ScriptedInput.Tap(Key.Return);
        Run(0.5f);
        Assert.Equal(("LevelSelect", "wasd b m 1 ", true), (SceneList.Current.Name, plugin.lobbySettings.Password, plugin.visible));
        // The label shows one dot for each character typed, spaces included, while the setting
        // keeps the real text.
        Assert.Equal(new('•', 11), field.Label!.Text);
        Click(Row(nameof(LobbySettings.StartingWeapon), "starting w").GetInChildren<Button>()!);
        ScriptedInput.Tap(Key.Escape);
        Run(0.04f);
        // Escape has closed the weapon editor only; the lobby window behind it stays.
        Assert.Empty(Window.GetAllInChildren<Dialog>());
        Assert.True(plugin.visible);
    }

    /// <summary>
    /// Gathers what can't be read in the rows, the editors and the two other dialogs, for several
    /// window sizes in two languages.
    /// </summary>
    [Theory]
    [InlineData(1024, 768, "en")]
    [InlineData(1280, 720, "en")]
    [InlineData(2560, 1080, "en")]
    [InlineData(1024, 768, "ko")]
    [InlineData(1280, 720, "ko")]
    [InlineData(2560, 1080, "ko")]
    [InlineData(800, 450, "en")]
    [InlineData(800, 450, "ko")]
    public void All_settings_and_their_editors_can_be_read(int width, int height, string language)
    {
        GameWindow.Size = new(width, height);
        VornakLocalizationRuntime.SetLanguage(language);
        Open();
        plugin.lobbySettings = Wild;
        Press("NEW LOBBY");
        List<string> faults = [];
        // The row for Pvp serves only as a way to the list that holds all the rows.
        ScrollView list = Window.GetAllInChildren<Box>().Single(static box => box.Owner.Name == nameof(LobbySettings.Pvp)).GetInParents<ScrollView>()!;
        Transform rows = list.Content!.Transform;
        // Rows scrolled out of view lie outside the window by nature, so that one fault is passed
        // over and the others count.
        for (int i = 0; i < rows.ChildCount; i++) faults.AddRange(ShownTexts.FaultsIn(rows.Child(i).Owner).Where(static fault => !fault.Contains("leaves the window")));
        (string Setting, string Words)[] editors =
            [(nameof(LobbySettings.TeamsCfg), "teams cfg"), (nameof(LobbySettings.StartingWeapon), "starting w"), (nameof(LobbySettings.GGSequence), "gg seq"), (nameof(LobbySettings.VornTuner), "vorn")];
        foreach ((string setting, string words) in editors)
        {
            Click(Row(setting, words).GetInChildren<Button>()!);
            Look(setting);
        }
        // Typing an empty text would leave the old words in place. One letter replaces them, and
        // Backspace then empties the search.
        Search("x");
        ScriptedInput.Tap(Key.Backspace);
        Run(0.1f);
        Press("PRESETS");
        Look("presets");
        Click(Find.All<Button>().Single(static button => button.Owner.Name == "delete"));
        Look("reset");
        // Faults are collected and reported together, so one run names all the places to mend.
        Assert.True(faults.Count == 0, string.Join("\n", faults));

        // Expects exactly one open dialog, checks its texts and closes it with Escape, so the next
        // step starts from the bare window.
        void Look(string what)
        {
            Dialog open = Assert.Single(Window.GetAllInChildren<Dialog>());
            faults.AddRange(ShownTexts.FaultsIn(open.Owner).Select(fault => $"{what}: {fault}"));
            ScriptedInput.Tap(Key.Escape);
            Run(0.04f);
        }
    }
}
