using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;
using Vornak.Menu;

namespace Vornak.Online;

/// <summary>
/// The window of online play: who plays where, the way into a lobby, and a lobby of one's own. It is made with the first main menu, while
/// that still fades in, and outlives all scenes. Its parts stand in files of their own; each looks once a frame at what the plug-in and
/// the session say, and writes only what has changed.
/// </summary>
public sealed partial class MultiplayerLobbyUi : Component
{
    const int Order = 500;
    const double SecondsBetweenSaves = 1;

    static readonly Vector2 largeSize = new(1320, 900);

    readonly TooltipBar tooltips = new();
    VornakMultiplayerPlugin plugin = null!;
    SceneObject? root, pauseButton;
    Box window = null!, panel = null!;
    Window keys = null!;
    int sceneHandle = -1;
    MainMenuManager? menu;

    /// <summary>The menu's page under the window. Whoever goes on to the next wants to see it.</summary>
    int page;
    double nextSave;

    /// <summary>Over everything: here dialogs and editors belong, which are made with <see cref="Dialog.Create"/>.</summary>
    internal Transform Root => root!.Transform;

    /// <summary>The window was made for a small screen: it fills that, with one page at a time.</summary>
    internal bool IsSmall { get; private set; }

    Vector2 Size => IsSmall ? SmallScreen.Size : largeSize;

    /// <summary>Says in the window's last line what the thing under the pointer is for.</summary>
    internal TooltipBar Tooltips => tooltips;

    internal VornakMultiplayerPlugin Plugin => plugin;

    /// <summary>Pictures of levels. They stay when the window is made anew.</summary>
    internal LevelCovers Covers { get; private set; } = null!;

    static bool IsInMenu => SceneList.Current.Name == MainMenuManager.Scene;

    /// <summary>In somebody else's lobby, or on the way there.</summary>
    internal static bool IsGuestOrJoining => MultiplayerSession.IsActive && !MultiplayerSession.IsHosting;

    public static void AttachHooks() => MenuHooks.Started.Attach(0, start: static (ref call, _, ref _) =>
    {
        // Before the menu opens, which gives all its buttons their sound.
        VornakMultiplayerPlugin.Instance?.Get<MultiplayerLobbyUi>()?.JoinMenu(call.Menu);
        return true;
    });

    protected override void Created()
    {
        plugin = Get<VornakMultiplayerPlugin>()!;
        Covers = new(plugin);
    }

    protected override void Removed() => root?.Remove();

    /// <summary>Copies one of the menu's own buttons into the free row above PLAY, and lets their frame grow by it.</summary>
    void JoinMenu(MainMenuManager menu)
    {
        if (HeadlessLobbyService.IsHeadlessMode) return;
        Transform title = menu.screens[MainMenuManager.Title].Transform;
        Box play = title.Find("Play")!.Owner.Get<Box>()!, settings = title.Find("Settings")!.Owner.Get<Box>()!, frame = title.Find("Frame")!.Owner.Get<Box>()!;
        Vector2 row = new(0, play.AnchoredPosition.Y - settings.AnchoredPosition.Y);
        SceneObject button = Resources.Load<Template>("Menu/TitleButton")!.Create(title);
        button.Name = "Multiplayer Button";
        button.Get<Box>()!.AnchoredPosition = play.AnchoredPosition + row;
        button.GetInChildren<Label>()!.Text = "MULTIPLAYER";
        button.Get<Button>()!.Clicked.Add(Open);
        (frame.AnchoredPosition, frame.Size) = (frame.AnchoredPosition + row, frame.Size + row);
        this.menu = menu;
        LevelNames.Learn(MissionSelect.main!.missions);
        if (root == null) Create();
    }

    void Open()
    {
        plugin.visible = true;
        if (!MultiplayerSession.IsActive) plugin.RefreshLobbies();
    }

    protected override void Frame()
    {
        if (root == null) return;
        if (SceneList.Current.Handle != sceneHandle)
        {
            sceneHandle = SceneList.Current.Handle;
            plugin.visible = false;
            // What the host was waiting for is there.
            if (MultiplayerSession.IsHosting) plugin.status = "";
        }
        if (IsInMenu && plugin.TakeLostLobby()) plugin.visible = true;
        if (GameManager.IsInLevel && pauseButton == null) pauseButton = PauseMenu.AddButton(GameManager.main!, "MULTIPLAYER", Open, stays: true);
        root.Active = IsInMenu || GameManager.IsInLevel;
        if (!root.Active) return;
        // Whoever is asked or edits something comes to its end first.
        if (IsSmall != SmallScreen.IsUsed && InputField.Focused == null && root.GetInChildren<Dialog>() == null)
        {
            root.RemoveNow();
            Create();
        }
        RefreshSuggestion();
        if (!InputField.HasKeys && (keys.GetKeyDown(Key.Escape) || GameManager.IsInLevel && keys.GetKeyDown(Key.RightShift))) plugin.visible = false;
        else if (GameManager.IsInLevel && QVInput.GetKeyDown(Key.RightShift)) Open();
        if (IsInMenu && window.Owner.Active && menu!.currentScreen != page) plugin.visible = false;
        if (plugin.visible != window.Owner.Active) Show(plugin.visible);
        if (!plugin.visible) return;
        FitToScreen();
        Refresh();
        if (InputField.Focused == null && Time.UnscaledNow >= nextSave) Save();
    }

    void Show(bool isOpen)
    {
        window.Owner.Active = isOpen;
        if (isOpen)
        {
            BringBack();
            if (IsInMenu) page = menu!.currentScreen;
        }
        else
        {
            browser.Close();
            foreach (Dialog dialog in root!.GetAllInChildren<Dialog>())
                if (dialog != suggestionDialog) dialog.Close();
            tooltips.Hide();
            Save();
        }
    }

    /// <summary>A save that changes something waits for the disk.</summary>
    void Save()
    {
        nextSave = Time.UnscaledNow + SecondsBetweenSaves;
        plugin.SaveLobbyPreferences();
    }

    void FitToScreen()
    {
        if (IsSmall)
        {
            browser.Slide(1, PageX, PageX);
            besideTabs.Owner.Active = !browser.IsOpen;
            return;
        }
        // Together with the browser it takes the whole width of most windows.
        Vector2 margin = browser.IsOpen ? new(0, 48) : new(48), all = browser.IsOpen ? Size + new Vector2(CustomLevelBrowserUi.Width, 0) : Size;
        Vector2 room = (root!.Get<Box>()!.Area.Size - margin) / all;
        float scale = Math.Clamp(Math.Min(room.X, room.Y), 0.1f, 1);
        browser.Slide(scale, 0, Size.X / 2);
        panel.Transform.LocalScale = new(scale);
        panel.AnchoredPosition = new(-browser.Way * CustomLevelBrowserUi.Width / 2 * scale, 0);
    }
}
