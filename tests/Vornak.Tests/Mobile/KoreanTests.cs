/*
 * Gathers the texts that the game can show, from its scenes, templates, menu and play, and then
 * translates each into Korean. Reading comes first and fills one dictionary; the language is
 * switched only afterwards. A text is reported if a Latin word is left once the words that may
 * stay are taken out. Since the reading methods use what earlier ones loaded, their order matters.
 */
using System.Text.RegularExpressions;
using Vornak.Body;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Mobile;
using Vornak.Npc;
using Vornak.Player;
using Vornak.Weapons;

namespace Vornak.Tests.Mobile;

/// <summary>Whoever reads the game in Korean meets no English, wherever it is shown.</summary>
public sealed partial class KoreanTests
{
    /// <summary>Each text with the place where it was seen first.</summary>
    readonly Dictionary<string, string> texts = [];

    /// <summary>What Koreans read as it is, and why.</summary>
    static readonly (string Words, string Why)[] stays =
    [
        ("<[^>]*>", "tags are not seen"),
        ("ESC|SPACE|TAB|CTRL|Ctrl|Shift|Alt|Space|Tab|Backslash", "keys are called as on the keyboard"),
        (@"((The Night Shift|재생 중) \||지금 나오는 곡:) .*", "bands and their pieces keep their names"),
        (@"raylib|zlib|Aether\.Physics2D|MS-PL|Clipper2|BSL", "so do libraries and licences"),
        ("English", "a language is offered in itself"),
        ("FPS|ID|ON|OFF|QV|II", "Koreans write so too"),
    ];

    /// <summary>
    /// Must stand below the list, because static fields are set in the order in which they are
    /// written. At one position the earlier alternative wins.
    /// </summary>
    static readonly Regex stayed = new(string.Join('|', stays.Select(static s => s.Words)));

    /// <summary>
    /// Two letters at least, so a single one, such as the name of a key, passes.
    /// </summary>
    [GeneratedRegex("[A-Za-z]{2,}")]
    private static partial Regex Word { get; }

    void Read(string place, params IEnumerable<string> shown)
    {
        // TryAdd keeps the first place when a text turns up again. A null text would throw.
        foreach (string text in shown) texts.TryAdd(text, place);
    }

    void ReadScreen(string place)
    {
        // Inactive ones count too, as they may be shown later. Verbatim texts are left out.
        Read(place, Find.All<TextGraphic>(includeInactive: true).Where(static t => !t.Verbatim).Select(static t => t.Text));
        Read(place, Find.All<WorldText>(includeInactive: true).Select(static t => t.Text));
    }

    static void Load(string scene)
    {
        // An empty level, for a scene that builds one from this string.
        SceneLoader.Ensure().levelEditString = new Level().Write();
        SceneLoader.main!.LoadScene(scene);
        while (SceneLoader.main.isLoading) Loop.RunFrame(0.02f);
        // One more frame after loading, for texts that are set only once the scene runs.
        Loop.RunFrame(0.02f);
    }

    [Fact]
    public void Every_text_of_the_game_has_its_Korean()
    {
        foreach (string scene in SceneList.Names)
        {
            Load(scene);
            ReadScreen(scene);
        }
        ReadTemplates();
        ReadMenu();
        ReadPlay();
        VornakLocalizationRuntime.SetLanguage("ko");
        // Translate gives an unknown text back unchanged, so without an entry "Health: 200" would
        // keep "Health" and be listed with its place. "ESC" is taken out by the pattern and
        // passes.
        string[] missing = [.. from text in texts
                            where Word.IsMatch(stayed.Replace(VornakLocalizationRuntime.Translate(text.Key), ""))
                            select $"{text.Value}: \"{text.Key.ReplaceLineEndings("\\n")}\""];
        Assert.True(missing.Length == 0, $"content/texts/VornakKR.json has no Korean for {string.Join(", ", missing)}");
    }

    /// <summary>
    /// Needs a scene loaded before it, since the loading tips and the error screen are read from
    /// live objects.
    /// </summary>
    void ReadTemplates()
    {
        foreach (Template template in Resources.LoadAll<Template>(""))
        {
            foreach (BodyScript body in template.Model.GetAllInChildren<BodyScript>(includeInactive: true))
                Read(template.Name, body.speciesName, body.afterSwapTip);
            foreach (Chatter voice in template.Model.GetAllInChildren<Chatter>(includeInactive: true))
                Read(template.Name, [.. voice.alertLines, .. voice.spotLines, .. voice.reloadLines, .. voice.allyDeathLines, .. voice.deathLines, .. voice.ouchLines]);
            // Templates that are no part for levels have no such names and are passed over.
            if (template.Model.Get<LevelPartGame>() is { } part)
                Read(template.Name, part.fullName, part.description, part.forceNameOverride, part.idNameOverride, part.targetIdNameOverride);
        }
        Read("weapons", Resources.LoadAll<WeaponPreset>("Weapons").Select(static weapon => weapon.name));
        Read("loading", SceneLoader.main!.loadingTips);
        Read("error screen", Find.First<ErrorDetector>(includeInactive: true)!.flavorTexts);
    }

    void ReadMenu()
    {
        Load(MainMenuManager.Scene);
        MainMenuManager menu = Find.First<MainMenuManager>()!;
        foreach (Mission mission in MissionSelect.main!.missions) Read("missions", mission.name, mission.description);
        // Progress and characters are unlocked before the selection opens, so that it can show
        // them as unlocked.
        Settings.SetInt("progress", 100);
        for (int i = 0; i < menu.characters.Count; i++) Settings.SetInt($"charUnlocked{i}", 1);
        menu.EnterCharacterSelect();
        foreach (SelectableCharacter character in menu.characters)
        {
            // Called once for each character, to go round the whole selection.
            menu.Next();
            menu.ShowFigures();
            Played.Run(0.1f);
            ReadScreen(character.name);
        }
        foreach (string action in KeyBindings.Actions)
        {
            // The prompt names the action, so it is read anew for each of them.
            menu.binder.BindTo(action);
            Loop.RunFrame(0.02f);
            Read("keys", menu.binder.bindText.Text);
        }
    }

    /// <summary>
    /// Brings one enemy into many states and reads the pointer's text in each, then goes on to the
    /// pause and result screens.
    /// </summary>
    void ReadPlay()
    {
        Load("tutorial1");
        PlayerScript player = PlayerScript.player!;
        // An enemy, because the later changes move it to the player's team.
        AIScript brain = Find.All<AIScript>().First(static brain => brain.body.team != BodyScript.PlayersTeam);
        BodyScript body = brain.body;
        void point()
        {
            player.DoBodyMouseOver(body);
            Read("pointer", player.mouseOverText.Text);
        }
        body.characterName = "";
        Action[] changes =
        [
            static () => { }, () => brain.alerted = true, () => brain.targetBody = player.bodyScript, () => body.health = 1, () => body.stamina = 0, body.Death,
            () => body.team = BodyScript.PlayersTeam, () => body.isAlive = true,
        ];
        // The changes add up: the body that joins the team is already dead, and the last step
        // revives it there.
        foreach (Action change in changes)
        {
            change();
            point();
        }
        player.died = true;
        foreach (Template species in Resources.LoadAll<Template>("Enemies"))
        {
            if (species.Model.GetInChildren<BodyScript>(includeInactive: true) is not { } other) continue;
            // One body borrows the description of each species in turn, so none has to be placed
            // in the level.
            body.enemyDescription = other.enemyDescription;
            foreach (bool canSwap in (bool[])[true, false])
            {
                body.swappable = canSwap;
                point();
            }
        }
        Read("pause", GameManager.main.pauseMenuQuotes);
        GameManager.main.Pause();
        ReadScreen("pause");
        // Each performance is tried with three pairs of the last two flags: both true, both false,
        // and true with false. The pair for hard is asked twice, which the dictionary absorbs.
        foreach (float performance in (float[])[0, 0.8f, 0.86f, 0.92f, 1])
            foreach (bool isHard in (bool[])[true, false])
                Read("results", MissionManager.Grade(performance, true, isHard, isHard).Hint, MissionManager.Grade(performance, true, true, isHard).Hint);
        MissionManager.main!.FinishMission();
        // Gives the results time to appear before they are read.
        Played.Run(1);
        ReadScreen("results");
    }
}
