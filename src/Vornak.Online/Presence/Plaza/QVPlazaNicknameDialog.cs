/*
 * Builds the hidden name dialog whenever the menu scene loads, and hands the menu a way to open
 * it. Attach registers the hooks once; Created then builds the widgets, and Frame renews the
 * opening hook, closes on Escape and lays out again after a resize. Open fills in the saved name
 * and shows the dialog, and Play stores the typed name before it enters the plaza. Normalize
 * serves reading, preview and saving alike, so the hint shows the name that Play will store.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;
using Vornak.Menu;
using Vornak.Mobile;

namespace Vornak.Online;

/// <summary>Asks for the name under which others will know the player in the plaza, and leads there. It belongs to the menu, and goes with it.</summary>
public sealed class QVPlazaNicknameDialog : Component
{
    internal const string NamePref = "QVPlaza.Name";
    const string Prefix = "[Vornak]";
    /// <summary>
    /// Counts the name alone: Normalize takes the prefix off before it cuts.
    /// </summary>
    const int MaxNickLength = 15;

    /// <summary>Over everything of the menu.</summary>
    const int Order = 32760;

    static readonly Color panelColor = new(0.05f, 0.06f, 0.08f, 0.96f), buttonColor = new(0.16f, 0.19f, 0.24f), fieldColor = new(0.1f, 0.12f, 0.15f), hintColor = new(0.75f, 0.8f, 0.85f);

    /// <summary>From the colour of a button to that under the pointer.</summary>
    static readonly Color over = new(1.5f, 1.26f, 1.42f);

    static QVPlazaNicknameDialog? instance;

    Image shade = null!, panel = null!;
    Button play = null!, close = null!;
    PlainLabel title = null!, hint = null!;
    InputField field = null!;
    Window keys = null!;
    /// <summary>
    /// Window size at the last Lay; Frame compares it to notice a resize.
    /// </summary>
    Vector2 laidFor;

    /// <summary>
    /// The shade's active state is the only record of being open, so whatever shows or hides the
    /// dialog must go through it.
    /// </summary>
    public static bool IsOpen => instance != null && instance.shade.Owner.Active;

    /// <summary>Before the first scene.</summary>
    public static void Attach()
    {
        MenuHooks.IsNameDialogOpen = static () => IsOpen;
        SceneList.Loaded += static scene =>
        {
            if (scene.Name == MainMenuManager.Scene) new SceneObject("QV Plaza Nickname Dialog").Add<QVPlazaNicknameDialog>();
        };
    }

    public static string SavedNickname() => Normalize(Settings.GetText(NamePref));

    /// <summary>As the others read it.</summary>
    public static string PlazaName() => $"{Prefix} {SavedNickname()}";

    /// <summary>Who gives no name is called like his device.</summary>
    public static string Normalize(string value)
    {
        // The order matters: blank text becomes the machine name, then one leading prefix goes,
        // then the length is cut. "[Vornak] Bob" gives "Bob", and "[Vornak]" alone leaves nothing
        // and gives "Player".
        string name = (string.IsNullOrWhiteSpace(value) ? Environment.MachineName : value).Trim();
        if (name.StartsWith(Prefix, StringComparison.Ordinal)) name = name[Prefix.Length..].Trim();
        if (name is "" or "n/a") name = "Player";
        return name.Length > MaxNickLength ? name[..MaxNickLength] : name;
    }

    protected override void Created()
    {
        instance = this;
        Canvas canvas = Box.Make("Canvas", Transform).Owner.Add<Canvas>();
        (canvas.Order, canvas.Scaling) = (Order, CanvasScaling.One);
        shade = Box.Make("Shade", canvas.Transform).Fill().Owner.Add<Image>();
        shade.Color = Color.Black.WithAlpha(0.62f);
        Box safeArea = Box.Make("Safe Area", shade.Transform);
        safeArea.Owner.Add<SafeArea>();
        panel = Box.Make("Panel", safeArea.Transform).Owner.Add<Image>();
        panel.Color = panelColor;
        title = MakeText(panel.Transform, Color.White, isBold: true);
        hint = MakeText(panel.Transform, hintColor, isBold: false);
        hint.Verbatim = true;
        field = MakeField();
        play = MakeButton(Play);
        close = MakeButton(Close);
        keys = shade.Owner.Add<Window>();
        keys.TakesKeys = true;
        // Only the shade is switched off. The component's own object stays active, so Frame keeps
        // running and can offer the opening hook.
        shade.Owner.Active = false;
    }

    protected override void Removed()
    {
        // If a newer dialog has already taken the place of this one, the instance and the hook are
        // its own and must stay.
        if (instance != this) return;
        instance = null;
        MenuHooks.OpenNameDialog = null;
    }

    InputField MakeField()
    {
        Image ground = Box.Make("QV_PLAZA_NICKNAME", panel.Transform).Owner.Add<Image>();
        ground.Color = fieldColor;
        Box room = Box.Make("Room", ground.Transform).Fill(new(14, 0, 14, 0));
        room.Clips = true;
        PlainLabel text = MakeText(room.Transform, Color.White, isBold: false);
        text.Horizontal = HorizontalAlignment.Left;
        InputField made = ground.Owner.Add<InputField>();
        (made.Label, made.Limit) = (text, MaxNickLength);
        made.Changed.Add(_ => ShowHint());
        return made;
    }

    /// <summary>
    /// The label made here as a child is the one that TextOf finds later; Open gives it its words
    /// and Lay its size.
    /// </summary>
    Button MakeButton(Action clicked)
    {
        Image ground = Box.Make("Button", panel.Transform).Owner.Add<Image>();
        ground.Color = buttonColor;
        MakeText(ground.Transform, Color.White, isBold: true);
        Button made = ground.Owner.Add<Button>();
        made.Tints.Add(new() { Over = over, Selected = Color.White, Pressed = over });
        made.Clicked.Add(clicked);
        return made;
    }

    static PlainLabel MakeText(Transform parent, Color color, bool isBold)
    {
        PlainLabel text = Box.Make("Text", parent).Fill().Owner.Add<PlainLabel>();
        (text.Color, text.Bold, text.TakesHits) = (color, isBold, false);
        (text.Horizontal, text.Vertical) = (HorizontalAlignment.Center, VerticalAlignment.Middle);
        return text;
    }

    void Open()
    {
        bool isKorean = VornakLocalizationRuntime.IsKorean;
        title.Text = isKorean ? "닉네임 설정" : "Nickname Settings";
        TextOf(play).Text = isKorean ? "플레이" : "PLAY";
        TextOf(close).Text = "X";
        field.SetQuietly(SavedNickname());
        // Written here as well as on Changed, so that the hint fits the saved name before anything
        // is typed.
        ShowHint();
        // Frame lays out only while the dialog is open, so a resize in the meantime is caught
        // here.
        Lay();
        shade.Owner.Active = true;
        field.Focus();
    }

    void Close()
    {
        field.Leave();
        shade.Owner.Active = false;
    }

    void Play()
    {
        // An empty field is stored as the machine name, not as blank. The name is saved before
        // Enter, so it is kept even if Enter turns back.
        Settings.SetText(NamePref, Normalize(field.Text));
        Settings.Save();
        Close();
        QVPlazaLink.Enter();
    }

    void ShowHint() => hint.Text = $"{(VornakLocalizationRuntime.IsKorean ? "광장 표시: " : "Shown as: ")}{Prefix} {Normalize(field.Text)}";

    protected override void Frame()
    {
        // Stands before the IsOpen check because the hook is needed while the dialog is closed.
        // During a session it is null.
        MenuHooks.OpenNameDialog = MultiplayerSession.IsActive ? null : static () => instance!.Open();
        if (!IsOpen) return;
        if (keys.GetKeyDown(Key.Escape)) Close();
        else if (laidFor != GameWindow.Size) Lay();
    }

    /// <summary>
    /// Open sets the words while the shade is still off, so inactive children must be searched too.
    /// </summary>
    static PlainLabel TextOf(Button button) => button.GetInChildren<PlainLabel>(includeInactive: true)!;

    /// <summary>In pixels: on a small screen everything keeps a size that fingers can hit.</summary>
    void Lay()
    {
        laidFor = GameWindow.Size;
        Vector2 free = (Device.SafeArea ?? new(Vector2.Zero, laidFor)).Size;
        // The scale is 1 at a height of 1080; 720 would give 0.67 and is held at 0.7.
        float k = Math.Clamp(laidFor.Y / 1080, 0.7f, 1.65f);
        // At 1920 by 1080 without a smaller safe area the panel is 620 by 360. With only 400 free
        // across, 0.9 of that is 360, which overrules the least width of 430.
        float w = Within(620 * k, 430, 0.9f * free.X), h = Within(360 * k, 300, 0.76f * free.Y);
        panel.Box.Pin(new(0.5f), Vector2.Zero, new(w, h));
        float fieldHeight = Math.Clamp(72 * k, 60, 92), buttonHeight = Math.Clamp(70 * k, 60, 92), gap = Math.Clamp(20 * k, 14, 32);
        Place(title.Box, 0.07f * w, 0.06f * h, 0.86f * w, 0.17f * h);
        Place(field.Get<Box>()!, 0.1f * w, 0.3f * h, 0.8f * w, fieldHeight);
        // Starts 0.03 of the panel's height below the field, whose top is at 0.3.
        Place(hint.Box, 0.07f * w, 0.33f * h + fieldHeight, 0.86f * w, 0.12f * h);
        // Centres both buttons and their gap as one group: at scale 1 and width 620, (620 - 220 -
        // 20 - 110) / 2 leaves 135 on the left.
        float playWidth = Within(220 * k, 180, 0.42f * w), closeWidth = Within(110 * k, 92, 0.23f * w), left = (w - playWidth - gap - closeWidth) / 2;
        Place(play.Get<Box>()!, left, 0.72f * h, playWidth, buttonHeight);
        Place(close.Get<Box>()!, left + playWidth + gap, 0.72f * h, closeWidth, buttonHeight);
        title.FontSize = LetterSize(32, 25, 46);
        field.Label!.FontSize = LetterSize(27, 22, 40);
        hint.FontSize = LetterSize(20, 16, 30);
        TextOf(play).FontSize = TextOf(close).FontSize = LetterSize(26, 21, 38);

        float LetterSize(float size, float least, float most) => MathF.Round(Math.Clamp(size * k, least, most));
        // Where even the least is too much, the room decides.
        static float Within(float size, float least, float most) => Math.Min(Math.Max(size, least), most);
        // Callers count y downwards from the panel's top left corner, hence the minus.
        static void Place(Box box, float x, float y, float width, float height) => box.Pin(new(0, 1), new(x, -y), new(width, height));
    }
}
