/*
 * Builds the lobby window for a large or a small screen and keeps its widgets in step with the
 * plug-in and the session. Create makes everything, hidden at first: groups side by side on a
 * large screen, or two pages behind tab buttons on a small one, from the same group methods.
 * Fields and buttons write to the plug-in or call it, and Refresh carries the resulting state back
 * into the widgets. Create must therefore run before Refresh, since the widget fields are null
 * until then.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Input;

namespace Vornak.Online;

// What the window is put together from, and what its own fields and buttons show.
public sealed partial class MultiplayerLobbyUi
{
    const string Title = $"VORNAK <color=#F29A64>MP</color> <color=#59616D>//</color> <color=#A6AFBC>{VornakMultiplayerPlugin.PluginVersion}</color>";

    /// <summary>So much of the header must be on the screen.</summary>
    const float Grasp = 100;

    /// <summary>On a small screen: the middle of the pages, beside the column that leads to them, and their size.</summary>
    const float PageX = 97, PageY = 14, PageWidth = 650, PageHeight = 440;

    /// <summary>
    /// X is the centre of a button 130 wide: at -70, 70 and 210 they stand 140 apart, with gaps of
    /// 10.
    /// </summary>
    static readonly (string Name, ConnectionMode Mode, float X, Color Tint, string Tip)[] connections =
    [
        ("P2P", ConnectionMode.P2P, -70, TooltipBar.Warning, "P2P: Experimental direct connection to the host computer. It can reduce ping when you are far from the lobby server, but other players in the lobby can expose your IP address. Do not use it yet unless you are playing with two people and are sure it works correctly."),
        ("RELAY", ConnectionMode.Relay, 70, Color.White, "RELAY: Standard connection mode. It uses the server as a proxy and is the recommended mode."),
        ("AUTO", ConnectionMode.Auto, 210, TooltipBar.Warning, "AUTO: First tries P2P, then falls back to RELAY if it fails. It supports P2P + RELAY, where players who can connect through P2P use it while others use RELAY. P2P is not reliable yet. Leave RELAY selected if you are not sure."),
    ];

    static readonly Color glow = new(1, 0.42f, 0.12f), glowOver = new(1, 0.52f, 0.2f);

    readonly List<(Button Button, ConnectionMode Mode)> connectionButtons = [];
    InputField nameField = null!, lobbyField = null!;
    Label lobbyTitle = null!, actionText = null!, closeText = null!;
    Button actionButton = null!, closeButton = null!;
    LobbySettingsGrid grid = null!;
    InputField serverField = null!;
    ServerBrowser servers = null!;
    Label listTitle = null!;
    Marquee status = null!;
    Button refreshButton = null!;
    LobbyList lobbies = null!;
    LobbyPlayers players = null!;
    /// <summary>
    /// Filled on a small screen only, with the list page first and the lobby page last. RefreshList
    /// and CreateLobbyGroup find the tab they rename by these places.
    /// </summary>
    readonly List<(Button Button, Label Name, SceneObject Page)> pages = [];

    /// <summary>Around the pages. In its place the levels open.</summary>
    Box besideTabs = null!;
    bool isGlowing;
    /// <summary>
    /// The mode for which the buttons were last marked. Null makes the next Refresh mark them all.
    /// </summary>
    ConnectionMode? shownMode;

    void Create()
    {
        IsSmall = SmallScreen.IsUsed;
        // These lists outlive a window: if Create ran again without clearing them, they would
        // still hold the buttons of the window before. For the same reason shownMode and
        // shownLevel go back to null, so that the first Refresh writes to the new widgets.
        connectionButtons.Clear();
        pages.Clear();
        (shownMode, shownLevel) = (null, null);
        root = new("Multiplayer Lobby");
        root.Keep();
        SmallScreen.AddCanvas(root, Order);
        window = Box.Make("Lobby window", Root).Fill();
        keys = window.Owner.Add<Window>();
        (keys.TakesKeys, keys.FillsScreen) = (true, IsSmall);
        panel = LobbyKit.CreatePanel(window.Transform, 0, 0, Size.X, Size.Y).Box;
        if (IsSmall) CreatePages(panel.Transform);
        else
        {
            CreateHeader(panel.Transform);
            CreateServerGroup(panel.Transform, -335, 245);
            CreateListGroup(panel.Transform, -335, -107.5f, 595);
            CreateLobbyGroup(LobbyKit.CreateGroup(panel.Transform, "NEW LOBBY", 310, -10, 650, 790));
            CreateLevelGroup(panel.Transform, -335, 340);
        }
        if (IsSmall) tooltips.Create(panel.Transform, PageX, -238, PageWidth);
        else tooltips.Create(panel.Transform, 0, -444, 1250);
        servers = new(this);
        // The dialogs hang on Root and not on the window, so switching the window off below does
        // not take them along. A level suggestion can thus show while the window is closed.
        CreateJoinDialogs();
        CreateSuggestionDialog();
        browser = new(this, window.Transform);
        window.Owner.Active = false;
        LobbyKit.AddSounds(root);
    }

    void CreateHeader(Transform parent)
    {
        // An unseen strip across the whole header, by which the window is dragged. CreatePages
        // makes none, as the window fills a small screen.
        Image handle = Box.Make("Drag header", parent).At(0, 417, largeSize.X, 66).Owner.Add<Image>();
        handle.Color = Color.Clear;
        handle.Owner.Add<WindowHandle>().Window = window;
        LobbyKit.CreateText(parent, Title, -350, 417, 570, 44, 30, HorizontalAlignment.Left, bold: true);
        LobbyKit.CreateText(parent, "Welcome back,", 178, 417, 220, 40, 22, HorizontalAlignment.Right, color: LobbyKit.Dim);
        CreateNameField(parent, 441.5f, 417, 279, 24);
        LobbyKit.CreateIconButton(parent, "close", 615, 417, 40, 36).Clicked.Add(() => plugin.visible = false);
    }

    void CreateNameField(Transform parent, float x, float y, float width, float size)
    {
        nameField = LobbyKit.CreateInput(parent, "", x, y, width, 40, 32, size);
        // The plug-in gets the name with every change, the session only when editing ends, so no
        // half-written name reaches the session from here.
        nameField.Changed.Add(name => plugin.playerName = name);
        nameField.Ended.Add(static name => MultiplayerSession.LocalPlayerName = name);
    }

    /// <summary>What stands side by side on a large screen. At the left is what belongs to all of it.</summary>
    void CreatePages(Transform parent)
    {
        // The column reaches from -329 - 93 = -422 to -236 and the pages from 97 - 325 = -228 to
        // 422, which leaves 8 between them.
        const float x = -329, width = 186;
        LobbyKit.CreateText(parent, Title, x, 215, width, 30, 15, HorizontalAlignment.Left, bold: true);
        LobbyKit.CreateText(parent, "Welcome back,", x, 184, width, 24, 14, HorizontalAlignment.Left, color: LobbyKit.Dim);
        CreateNameField(parent, x, 150, width, 18);
        // Must be there before the first AddPage, which puts its page into it.
        besideTabs = Box.Make("Pages", parent).At(PageX, 0, PageWidth, SmallScreen.Size.Y);
        Transform list = AddPage(90), lobby = AddPage(32);
        LobbyKit.CreateIconButton(parent, "close", x, -205, width, 50).Clicked.Add(() => plugin.visible = false);
        status = Marquee.Create(besideTabs.Transform, 0, -224, PageWidth - 50, 24, 14, verbatim: false);
        CreateServerGroup(list, 0, 180);
        CreateListGroup(list, 0, -44, PageHeight - 88);
        CreateLobbyGroup(lobby);
        // Added after the lobby group, which makes the grid. Here y counts for nothing: each new
        // line goes to the top of the scrolling list, so the level ends up above the lobby name
        // and the connection. The line is then made 90 high to hold the whole group.
        Transform level = grid.AddLine(0, "CUSTOM LEVEL");
        level.Owner.Get<Box>()!.Size = new(560, 90);
        CreateLevelGroup(level, 0, 0);
        ShowPage(list.Owner);

        Transform AddPage(float y)
        {
            SceneObject page = Box.Make("Page", besideTabs.Transform).At(0, PageY, PageWidth, PageHeight).Owner;
            // The blank name is replaced in Refresh, which reaches the label through pages: the
            // first tab says what the list shows, the second whose lobby it is.
            Button button = LobbyKit.CreateButton(parent, " ", x, y, width, 50, 15);
            button.Clicked.Add(() => ShowPage(page));
            pages.Add((button, button.GetInChildren<Label>()!, page));
            return page.Transform;
        }
    }

    void ShowPage(SceneObject shown)
    {
        // CreatePages shows the first page before Create has made the browser, so it can still be
        // null here.
        browser?.Close();
        foreach ((Button button, _, SceneObject page) in pages)
        {
            page.Active = page == shown;
            LobbyKit.SetModeButton(button, page == shown);
        }
    }

    void CreateServerGroup(Transform parent, float x, float y)
    {
        Transform group = LobbyKit.CreateGroup(parent, "RELAY SERVER", x, y, 600, 80);
        serverField = LobbyKit.CreateInput(group, "", -113, -12, 326, 34, 255);
        // Each change is stored at once, but the server is followed only when editing ends, not at
        // every letter of an address.
        serverField.Changed.Add(address => plugin.lobbyServerAddress = address);
        serverField.Ended.Add(plugin.FollowLobbyServer);
        Button paste = LobbyKit.CreateButton(group, "PASTE", 118, -12, 120, 34, 14);
        paste.Clicked.Add(plugin.PasteLobbyServer);
        tooltips.Add(paste, "Connect to the server whose address you have copied");
        AddIcon(group, "connect", 208, -12, 34, "Apply relay address", plugin.ConnectLobbyServer);
        // The lambda reads the field when clicked. Create makes the server browser only after this
        // group, so passing servers.Open itself would take the field too early.
        AddIcon(group, "list", 260, -12, 34, "Browse relay servers", () => servers.Open());
    }

    void CreateListGroup(Transform parent, float x, float y, float height)
    {
        Transform group = LobbyKit.CreateGroup(parent, "PUBLIC LOBBIES", x, y, 600, height);
        listTitle = group.Owner.GetInChildren<Label>()!;
        if (!IsSmall) status = Marquee.Create(group, -20, height / 2 - 58.5f, 510, 24, 13, verbatim: false);
        refreshButton = LobbyKit.CreateIconButton(group, "refresh", 260, height / 2 - (IsSmall ? 22 : 36.25f), 34, 34);
        refreshButton.Clicked.Add(plugin.RefreshLobbies);
        // Room kept free above and below the list, which moves its centre by half the difference.
        // With a height of 595 the list is 595 - 72.5 - 12.5 = 510 high around -30, so it reaches
        // from 225 down to -285. Lobbies and players share this place, and RefreshList shows one
        // of them.
        float above = IsSmall ? 44 : 72.5f, below = IsSmall ? 4 : 12.5f;
        lobbies = new(this, group, 0, (below - above) / 2, 570, height - above - below);
        players = new(plugin, group, 0, (below - above) / 2, 570, height - above - below);
    }

    /// <param name="group">Its first text says whose lobby it is; a page has its name at the left.</param>
    void CreateLobbyGroup(Transform group)
    {
        lobbyTitle = IsSmall ? pages[^1].Name : group.Owner.GetInChildren<Label>()!;
        // On a small page the settings are 374 high around 33 and end at -154. The buttons below
        // stand at 34 - 220 = -186 and begin at -163, so 9 stays free between them.
        grid = new(this, IsSmall ? Box.Make("Settings", group).At(0, 33, PageWidth, PageHeight - 66) : Box.Make("Settings", group).At(0, 0, 650, 580));

        // A line among the settings is as wide as they are.
        float inset = IsSmall ? 37.5f : 0;
        Transform connection = grid.AddLine(-292, "CONNECTION", "P2P", "RELAY", "AUTO");
        LobbyKit.CreateText(connection, "CONNECTION", inset - 235, 0, 125, 32, 14, HorizontalAlignment.Left, color: LobbyKit.Dim);
        foreach ((string name, ConnectionMode mode, float x, Color tint, string tip) in connections)
        {
            Button button = LobbyKit.CreateButton(connection, name, x - inset / 4, 0, 130, 36);
            // Only the setting changes here. Refresh sees that it differs from shownMode and marks
            // the buttons.
            button.Clicked.Add(() => plugin.lobbySettings.ConnectionMode = mode);
            tooltips.Add(button, tip, tint);
            connectionButtons.Add((button, mode));
        }

        Transform naming = grid.AddLine(320, "LOBBY NAME");
        LobbyKit.CreateText(naming, "LOBBY NAME", inset - 235, 0, 120, 32, 14, HorizontalAlignment.Left, color: LobbyKit.Dim);
        // The field begins where its label ends: at 62.5 - 237.5 = -175 on a large screen, and
        // with an inset of 37.5 at 62.5 - 200 = -137.5 on a small one.
        lobbyField = LobbyKit.CreateInput(naming, "", 62.5f, 0, 475 - 2 * inset, 42, 48);
        lobbyField.Changed.Add(text => plugin.lobbyName = text);

        // On a small screen a hint of two lines has room below them.
        Transform actions = Box.Make("Actions", group).At(0, IsSmall ? 34 - PageHeight / 2 : -350, 650, 46).Transform;
        actionButton = LobbyKit.CreateButton(actions, "CREATE LOBBY", -155, 0, 280, 46, 20);
        actionText = actionButton.GetInChildren<Label>()!;
        // The role is asked at the click, not when the button is made, because one button serves
        // both before and while hosting. Refresh chooses its text by the same test. The close
        // button likewise closes a host's lobby or leaves another's.
        actionButton.Clicked.Add(() =>
        {
            if (MultiplayerSession.IsHosting) plugin.UpdateHostedLobby();
            else plugin.CreateLobby();
        });
        closeButton = LobbyKit.CreateButton(actions, "CLOSE LOBBY", 155, 0, 280, 46, 20);
        closeText = closeButton.GetInChildren<Label>()!;
        closeButton.Clicked.Add(() =>
        {
            if (MultiplayerSession.IsHosting) plugin.CloseHostedLobby();
            else plugin.LeaveLobby();
        });
    }

    void Refresh()
    {
        bool isHosting = MultiplayerSession.IsHosting, isGuest = IsGuestOrJoining;
        ShowIn(nameField, plugin.playerName);
        ShowIn(serverField, plugin.lobbyServerAddress);
        status.Text = plugin.status;
        RefreshLevel();
        RefreshList();
        servers.Refresh();
        // The password could not be used any more, as SubmitPassword refuses under the same
        // condition.
        if (passwordDialog.IsOpen && !plugin.CanJoinLobby) passwordDialog.Close();
        ShowIn(lobbyField, isGuest ? plugin.JoinedLobbyName : plugin.lobbyName);
        lobbyField.Interactive = !isGuest;
        grid.Refresh(isGuest);
        tooltips.Refresh();
        foreach ((Button button, ConnectionMode mode) in connectionButtons)
        {
            // Marked only when the mode has changed, and then all of them, so that the old choice
            // loses its mark too. shownMode must therefore follow after the loop: set inside it,
            // the remaining buttons would be skipped.
            if (shownMode != plugin.lobbySettings.ConnectionMode) LobbyKit.SetModeButton(button, mode == plugin.lobbySettings.ConnectionMode);
            button.Interactive = !isGuest;
        }
        shownMode = plugin.lobbySettings.ConnectionMode;
        lobbyTitle.Text = isGuest ? "CURRENT LOBBY" : "NEW LOBBY";
        actionText.Text = isHosting ? "APPLY SETTINGS" : "CREATE LOBBY";
        closeText.Text = isGuest ? "LEAVE" : "CLOSE LOBBY";
        actionButton.Owner.Active = !isGuest;
        closeButton.Interactive = isGuest || isHosting;
        ShowUnappliedEdits(plugin.HasUnappliedSettings);
        // A guest has no action button, so LEAVE takes the place of both: 590 around 0 reaches
        // from -295 to 295, just as the two buttons of 280 at -155 and 155 do.
        closeButton.Get<Box>()!.At(isGuest ? 0 : 155, 0, isGuest ? 590 : 280, 46);
    }

    void RefreshList()
    {
        bool isInLobby = MultiplayerSession.IsActive;
        listTitle.Text = isInLobby ? "LOBBY PLAYERS" : "PUBLIC LOBBIES";
        if (IsSmall) pages[0].Name.Text = listTitle.Text;
        refreshButton.Owner.Active = lobbies.View.Active = !isInLobby;
        // The view still has its state from the last refresh. If it is active although there is no
        // lobby now, the player has just left one, and a new list is asked for once. After the
        // next line this could no longer be told.
        if (players.View.Active && !isInLobby) plugin.RefreshLobbyListSoon();
        players.View.Active = isInLobby;
        if (isInLobby) players.Refresh();
        else
        {
            plugin.KeepLobbyListFresh();
            lobbies.Refresh();
        }
    }

    void ShowUnappliedEdits(bool glows)
    {
        // The first call without a glow still passes, to give the button its plain look back.
        // Later ones have nothing to do.
        if (!glows && !isGlowing) return;
        isGlowing = glows;
        // Each step starts from the plain tints. The mixed colours are written back into the same
        // tint, so without this they would be mixed again every time and drift to the full glow.
        LobbyKit.SetModeButton(actionButton, isChosen: false);
        if (!glows) return;
        // Swings between 0.2 and 0.5, once in 2π / 3, about 2.1 seconds. The remainder is taken
        // before the cast to float, so the pulse stays smooth however long the game has run.
        float share = 0.35f + 0.15f * MathF.Sin((float)(3 * Time.UnscaledNow % Math.Tau));
        Tint tint = actionButton.Tints[0];
        tint.Normal = Color.Lerp(tint.Normal, glow, share);
        tint.Over = tint.Selected = Color.Lerp(tint.Over, glowOver, share);
        actionButton.ShowNow();
    }

    /// <summary>What the player is writing stays.</summary>
    internal static void ShowIn(InputField field, string text)
    {
        if (field.IsFocused) return;
        // Cut before it is compared: a name of 60 characters would otherwise never equal what a
        // field of 48 can hold, and would be set again at each refresh. A limit of 0 cuts nothing.
        if (field.Limit > 0 && text.Length > field.Limit) text = text[..field.Limit];
        if (field.Text != text) field.SetQuietly(text);
    }

    /// <summary>To the middle, if the window was dragged so far away that its header can't be grasped.</summary>
    void BringBack()
    {
        // Both are measured from the middle of the screen, and header is the middle of the
        // window's upper edge. If half the screen is 540 high, that edge may lie between -440 and
        // 640. Sideways, at least 100 of the window's width must remain on the screen.
        Vector2 room = root!.Get<Box>()!.Area.Size / 2, header = window.AnchoredPosition + new Vector2(0, Size.Y / 2);
        if (Math.Abs(header.X) > room.X + Size.X / 2 - Grasp || header.Y < Grasp - room.Y || header.Y - Grasp > room.Y) window.AnchoredPosition = default;
    }
}
