using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Levels;
using Vornak.Menu;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>
/// A hall in which players of this game and of a partner's see each other. It comes with its scene and goes with it, and so do the line to
/// the server, everybody's pictures and the music, whatever way the player takes out. The line and the poses stand in files beside this one.
/// </summary>
public sealed partial class QVPlazaLink : Component
{
    const string PlazaScene = LevelLoader.Scene;

    /// <summary>Above a player's head, in world units.</summary>
    const float NameRise = 0.3f;

    /// <summary>Volume that the music gains in a second.</summary>
    const float MusicRise = 0.5f;

    static readonly Vector2 nameSize = new(260, 32);
    static readonly string hall = BuildHall();

    /// <summary>What the editor would open if the player had not come here.</summary>
    static string levelBefore = "";

    /// <summary>Everybody else, by the server's numbers.</summary>
    readonly Dictionary<int, Guest> guests = [];

    /// <summary>Who has not been heard of for too long.</summary>
    readonly List<int> lost = [];
    Canvas canvas = null!;
    PlainLabel statusText = null!;
    AudioSource music = null!;

    /// <summary>How far the line is, for the player.</summary>
    string status = "QV 광장 연결 준비 중…";
    (string Status, int Guests, float Height) shown;

    sealed record Guest(QVCrossplayPuppet Puppet, PlainLabel Name)
    {
        /// <summary>As they came.</summary>
        public byte[] NameBytes = [];
    }

    /// <summary>None anywhere else.</summary>
    public static QVPlazaLink? Instance { get; private set; }
    public static int PlayerCount => Instance?.guests.Count ?? 0;
    public static string Status => Instance?.status ?? "";
    internal IEnumerable<(string Name, Vector2 Place)> Others => guests.Values.Select(static guest => (guest.Name.Text, guest.Puppet.Top));

    /// <summary>Before the first scene.</summary>
    public static void Attach()
    {
        GameHooks.IsInPlaza.Wrap(static _ => static () => Instance != null);
        SceneList.Loaded += static scene =>
        {
            if (SceneLoader.main is not { } loader || loader.levelEditString != hall) return;
            if (scene.Name == PlazaScene) new SceneObject("QV Plaza Link").Add<QVPlazaLink>();
            else loader.levelEditString = levelBefore;
        };
    }

    /// <summary>Players of a lobby stay together, and nobody would follow a host here.</summary>
    public static void Enter()
    {
        if (MultiplayerSession.IsActive) return;
        if (Settings.GetText("charPrefab").Length == 0) Settings.SetText("charPrefab", PlayerScript.FirstCharacter);
        string before = SceneLoader.Ensure().levelEditString;
        if (!SceneLoader.PlayLevel(hall)) return;
        CustomLevelProgress.SetActive("");
        levelBefore = before;
    }

    static string BuildHall()
    {
        static LevelPart Part(string path, float x, float y, float width = 0, float height = 0) => new(new(x, y), 0, $"Building/{path}") { size = new(width, height) };
        return new Level
        {
            lightIntensity = 1,
            lightColor = new(0.9f, 0.9f, 0.95f),
            parts =
            [
                Part("WhiteTileBackground", 0, 5, 64, 18), Part("WhiteTile", 0, -9, 68, 10), Part("WhiteTile", 0, 15, 68, 2), Part("WhiteTile", -33, 5, 2, 22), Part("WhiteTile", 33, 5, 2, 22),
                Part("Lamp", -24, 13.5f), Part("Lamp", -12, 13.5f), Part("Lamp", 0, 13.5f), Part("Lamp", 12, 13.5f), Part("Lamp", 24, 13.5f),
                new(new(0, -2.5f), 0, "Building/PlayerSpawn") { id = 1 }
            ]
        }.Write();
    }

    protected override void Created()
    {
        Instance = this;
        // All that makes the bare hall a place to meet at. Nobody can touch it.
        Template.Named("Decor/Plaza").Create(Vector2.Zero);
        // The level's own music has not begun yet.
        foreach (MusicManager director in Find.All<MusicManager>()) director.Active = false;
        foreach (NewMusicManager director in Find.All<NewMusicManager>()) director.Active = false;
        music = Owner.Add<AudioSource>();
        (music.Clip, music.Loop, music.PlaysThroughPause, music.Volume) = (Resources.Load<AudioClip>("Music/QVPlaza/Seven"), true, true, 0);
        canvas = Box.Make("Canvas", Transform).Owner.Add<Canvas>();
        canvas.Scaling = CanvasScaling.One;
        statusText = MakeText("Status");
    }

    protected override void Started()
    {
        music.Play();
        // Nobody is fought here, and nothing ends.
        if (MissionManager.main is { } mission) mission.killsText.Owner.Active = mission.ingameTimeText.Owner.Active = false;
    }

    protected override void Removed()
    {
        if (Instance == this) Instance = null;
        CloseLine();
    }

    protected override void Frame()
    {
        if (MultiplayerSession.IsActive) SceneLoader.Ensure().LoadScene(MainMenuManager.Scene);
        music.Volume = Maths.MoveTowards(music.Volume, Settings.GetFloat("musicVol"), MusicRise * Time.UnscaledDelta);
        AdvanceLine();
        foreach ((int id, Guest guest) in guests)
        {
            guest.Puppet.Tick();
            if (guest.Puppet.IsTimedOut) lost.Add(id);
        }
        foreach (int id in lost) Forget(id);
        lost.Clear();
    }

    void Forget(int id)
    {
        if (!guests.Remove(id, out Guest? guest)) return;
        guest.Puppet.Destroy();
        guest.Name.Owner.Remove();
    }

    void ForgetAll()
    {
        foreach (int id in guests.Keys.ToArray()) Forget(id);
    }

    // ---- What can be read ----

    PlainLabel MakeText(string name)
    {
        PlainLabel text = Box.Make(name, canvas.Transform).Pin(Vector2.Zero, default, nameSize).Owner.Add<PlainLabel>();
        (text.Bold, text.TakesHits, text.Verbatim, text.FontSize) = (true, false, true, LetterSize);
        (text.Horizontal, text.Vertical) = (HorizontalAlignment.Center, VerticalAlignment.Middle);
        return text;
    }

    static float LetterSize => MathF.Round(Math.Clamp(GameWindow.Size.Y / 42, 14, 28));

    /// <summary>When all stand where they will be seen.</summary>
    protected override void AfterFrame()
    {
        ShowStatus();
        if (Camera.Main is not { } camera) return;
        foreach (Guest guest in guests.Values)
            guest.Name.Box.AnchoredPosition = Vector2.Round(camera.WorldToScreen(guest.Puppet.Top + new Vector2(0, NameRise)) - nameSize / 2);
    }

    void ShowStatus()
    {
        (string, int, float) now = (status, isWelcomed ? guests.Count : -1, GameWindow.Size.Y);
        if (now == shown) return;
        shown = now;
        statusText.Text = isWelcomed ? $"{status}  ·  {guests.Count}명" : status;
        statusText.FontSize = MathF.Round(LetterSize * 0.8f);
        statusText.Box.Pin(new(0.5f, 1), new(0, -0.08f * GameWindow.Size.Y), new(GameWindow.Size.X, 40));
        foreach (Guest guest in guests.Values) guest.Name.FontSize = LetterSize;
    }
}
