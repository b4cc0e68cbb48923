using Vornak.Editor;
using Vornak.Engine.Interface;

namespace Vornak.Menu;

/// <summary>
/// The main menu: five screens that slide over a scene of its own. Its parts stand in files beside this one: the missions,
/// the characters and what the settings show at once.
/// </summary>
[StartOrder(30)]
public sealed partial class MainMenuManager : Component
{
    public const string Scene = "LevelSelect";

    /// <summary>What <see cref="currentScreen"/> may be, and the places in <see cref="screens"/>.</summary>
    internal const int Title = 0, Missions = 1, SettingsScreen = 2, Characters = 3, Credits = 4;

    /// <summary>For each screen where all five of them are, in half as much again as the size of the window.</summary>
    static readonly Vector2[][] places =
    [
        [new(0, 0), new(0, 1), new(0, -1), new(0, 1), new(1, 0)],
        [new(0, -1), new(0, 0), new(0, -1), new(0, 1), new(1, 0)],
        [new(0, 1), new(0, 1), new(0, 0), new(0, 1), new(1, 0)],
        [new(0, -1), new(0, -1), new(0, -1), new(0, 0), new(1, 0)],
        [new(-1, 0), new(0, 1), new(0, -1), new(0, 1), new(0, 0)],
    ];

    public int currentScreen;

    /// <summary>Escape only ends its wait for a key.</summary>
    public ControlBinder binder = null!;

    /// <summary>Title, missions, settings, characters and credits, and the colours behind and around each.</summary>
    public Box[] screens = [];
    public Color[] backColors = [], edgeColors = [];

    /// <summary>Lies between the scene and the menu.</summary>
    public SpriteRenderer camBackground = null!;
    public Image edgeImage = null!, startupFade = null!;
    public AudioSource music = null!;
    public MusicClip song = null!;
    public Label songText = null!, versionText = null!;
    public AudioClip? clickSound;

    /// <summary>How far in the campaign the player is.</summary>
    public int progress;

    protected override void Started()
    {
        MenuCall call = new() { Menu = this };
        MenuHooks.Started.Run(ref call, static (ref c) => c.Menu.Open());
    }

    void Open()
    {
        Time.Scale = 1;
        AudioMixer.Game.SetFloat("Pitch", 1);
        AudioMixer.Game.SetFloat("Cutoff", AudioGroup.Open);
        Settings.SetInt("charUnlocked0", 1);
        Settings.SetInt("simpleMusic", 1);
        progress = Settings.GetInt("progress");
        ButtonSound.AddBelow(Owner, clickSound);
        music.Clip = song.clip;
        music.Play();
        songText.Text = "Now playing | " + song.trackName;
        versionText.Text = typeof(MainMenuManager).Assembly.GetName().Version!.ToString(2);
        Glide(1);
        OpenMissions();
        OpenCharacters();
        ShowBestRank();
        ShowSettingsPage(0);
        ApplySettings();
    }

    protected override void Frame()
    {
        // What is typed over the menu is not meant for it.
        if (InputField.Focused == null) ReadKeys();
        Glide(8 * Time.Delta);
        camBackground.Color = Color.Lerp(camBackground.Color, backColors[currentScreen], 4 * Time.Delta);
        edgeImage.Color = Color.Lerp(edgeImage.Color, edgeColors[currentScreen], 4 * Time.Delta);
        startupFade.Color = startupFade.Color.WithAlpha(Math.Max(0, startupFade.Color.A - 0.25f * Time.Delta));
        ApplySettings();
    }

    /// <summary>Each screen goes that share of the way to its place.</summary>
    void Glide(float share)
    {
        Vector2 away = 1.5f * Transform.Owner.Get<Box>()!.Area.Size;
        for (int i = 0; i < screens.Length; i++)
            screens[i].AnchoredPosition = Maths.Lerp(screens[i].AnchoredPosition, away * places[currentScreen][i], share);
    }

    void ReadKeys()
    {
        if (binder.binding) return;
        if (QVInput.GetKeyDown(Key.Escape)) Back();
        else if (QVInput.GetKeyDown(Key.D)) Next();
        else if (QVInput.GetKeyDown(Key.A)) Previous();
        if (QVInput.GetKeyDown(Key.Space) && currentScreen == Missions) StartMission();
        if (QVInput.GetKeyDown(Key.Space) && currentScreen == Characters) ShowFigures();
        if (QVInput.GetKey(Key.L) && QVInput.GetKey(Key.B) && QVInput.GetKeyDown(Key.N)) Albinify();
        ReadUnlockKey();
    }

    // ---- Buttons ----

    public void EnterTitle() => currentScreen = Title;
    public void EnterLevelSelect() => currentScreen = Missions;
    public void EnterSettings() => currentScreen = SettingsScreen;
    public void EnterCredits() => currentScreen = Credits;
    public void ToLevelEditor() => SceneLoader.Ensure().LoadScene(LevelEditor.Scene);
    public void ExitGame() => EngineCalls.Quit.Call();

    public void Back() => currentScreen = currentScreen == Characters ? Missions : Title;
    public void Next() => Turn(1);
    public void Previous() => Turn(-1);

    /// <summary>To the next mission or character, or the one before; behind the last comes the first.</summary>
    void Turn(int step)
    {
        if (currentScreen == Missions)
        {
            curIndex = Around(curIndex + step, MissionSelect.main!.missions.Count);
            UpdateLevelText();
        }
        else if (currentScreen == Characters)
        {
            charIndex = Around(charIndex + step, characters.Count);
            UpdateCharacter();
        }
        else return;
        Click();
    }

    static int Around(int index, int count) => (index + count) % count;

    void Click() => Sound.PlayInterface(clickSound);
}
