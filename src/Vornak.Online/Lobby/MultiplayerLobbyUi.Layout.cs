using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Input;
using Vornak.Menu;

namespace Vornak.Online;

// What the window is put together from, and what its own fields and buttons show.
public sealed partial class MultiplayerLobbyUi
{
    const string Title = $"VORNAK <color=#F29A64>MP</color> <color=#59616D>//</color> <color=#A6AFBC>{VornakMultiplayerPlugin.PluginVersion}</color>";

    /// <summary>So much of the header must be on the screen.</summary>
    const float Grasp = 100;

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
    bool isGlowing;
    ConnectionMode? shownMode;

    void Create(MainMenuManager menu)
    {
        root = new("Multiplayer Lobby");
        root.Keep();
        root.Add<Canvas>().Order = Order;
        window = Box.Make("Lobby window", Root).Fill();
        keys = window.Owner.Add<Window>();
        keys.TakesKeys = true;
        panel = LobbyKit.CreatePanel(window.Transform, 0, 0, size.X, size.Y).Box;
        CreateHeader(panel.Transform);
        CreateLevelGroup(panel.Transform);
        CreateServerGroup(panel.Transform);
        CreateListGroup(panel.Transform);
        CreateLobbyGroup(panel.Transform);
        tooltips.Create(panel.Transform);
        servers = new(this);
        CreateJoinDialogs();
        CreateSuggestionDialog();
        browser = new(this, window.Transform);
        window.Owner.Active = false;
        ButtonSound.AddBelow(root, menu.clickSound);
    }

    void CreateHeader(Transform parent)
    {
        Image handle = Box.Make("Drag header", parent).At(0, 417, size.X, 66).Owner.Add<Image>();
        handle.Color = Color.Clear;
        handle.Owner.Add<WindowHandle>().Window = window;
        LobbyKit.CreateText(parent, Title, -350, 417, 570, 44, 30, HorizontalAlignment.Left, bold: true);
        LobbyKit.CreateText(parent, "Welcome back,", 178, 417, 220, 40, 22, HorizontalAlignment.Right, color: LobbyKit.Dim);
        nameField = LobbyKit.CreateInput(parent, "", 441.5f, 417, 279, 40, 32, 24);
        nameField.Changed.Add(name => plugin.playerName = name);
        nameField.Ended.Add(static name => MultiplayerSession.LocalPlayerName = name);
        LobbyKit.CreateIconButton(parent, "close", 615, 417, 40, 36).Clicked.Add(() => plugin.visible = false);
    }

    void CreateServerGroup(Transform parent)
    {
        Transform group = LobbyKit.CreateGroup(parent, "RELAY SERVER", -335, 245, 600, 80);
        serverField = LobbyKit.CreateInput(group, "", -113, -12, 326, 34, 255);
        serverField.Changed.Add(address => plugin.lobbyServerAddress = address);
        serverField.Ended.Add(plugin.FollowLobbyServer);
        Button paste = LobbyKit.CreateButton(group, "PASTE", 118, -12, 120, 34, 14);
        paste.Clicked.Add(plugin.PasteLobbyServer);
        tooltips.Add(paste, "Connect to the server whose address you have copied");
        AddIcon(group, "connect", 208, -12, 34, "Apply relay address", plugin.ConnectLobbyServer);
        AddIcon(group, "list", 260, -12, 34, "Browse relay servers", () => servers.Open());
    }

    void CreateListGroup(Transform parent)
    {
        Transform group = LobbyKit.CreateGroup(parent, "PUBLIC LOBBIES", -335, -107.5f, 600, 595);
        listTitle = group.Owner.GetInChildren<Label>()!;
        status = Marquee.Create(group, -20, 239, 510, 24, 13, verbatim: false);
        refreshButton = LobbyKit.CreateIconButton(group, "refresh", 260, 261.25f, 34, 34);
        refreshButton.Clicked.Add(plugin.RefreshLobbies);
        lobbies = new(this, group, 0, -30, 570, 510);
        players = new(plugin, group, 0, -30, 570, 510);
    }

    void CreateLobbyGroup(Transform parent)
    {
        Transform group = LobbyKit.CreateGroup(parent, "NEW LOBBY", 310, -10, 650, 790);
        lobbyTitle = group.Owner.GetInChildren<Label>()!;
        LobbyKit.CreateText(group, "LOBBY NAME", -235, 320, 120, 32, 14, HorizontalAlignment.Left, color: LobbyKit.Dim);
        lobbyField = LobbyKit.CreateInput(group, "", 62.5f, 320, 475, 42, 48);
        lobbyField.Changed.Add(name => plugin.lobbyName = name);

        grid = new(this, Box.Make("Settings", group).At(0, 0, 650, 580));

        LobbyKit.CreateText(group, "CONNECTION", -235, -292, 125, 32, 14, HorizontalAlignment.Left, color: LobbyKit.Dim);
        foreach ((string name, ConnectionMode mode, float x, Color tint, string tip) in connections)
        {
            Button button = LobbyKit.CreateButton(group, name, x, -292, 130, 36);
            button.Clicked.Add(() => plugin.lobbySettings.ConnectionMode = mode);
            tooltips.Add(button, tip, tint);
            connectionButtons.Add((button, mode));
        }

        actionButton = LobbyKit.CreateButton(group, "CREATE LOBBY", -155, -350, 280, 46, 20);
        actionText = actionButton.GetInChildren<Label>()!;
        actionButton.Clicked.Add(() =>
        {
            if (MultiplayerSession.IsHosting) plugin.UpdateHostedLobby();
            else plugin.CreateLobby();
        });
        closeButton = LobbyKit.CreateButton(group, "CLOSE LOBBY", 155, -350, 280, 46, 20);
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
        if (passwordDialog.IsOpen && !plugin.CanJoinLobby) passwordDialog.Close();
        ShowIn(lobbyField, isGuest ? plugin.JoinedLobbyName : plugin.lobbyName);
        lobbyField.Interactive = !isGuest;
        grid.Refresh(isGuest);
        tooltips.Refresh();
        foreach ((Button button, ConnectionMode mode) in connectionButtons)
        {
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
        closeButton.Get<Box>()!.At(isGuest ? 0 : 155, -350, isGuest ? 590 : 280, 46);
    }

    void RefreshList()
    {
        bool isInLobby = MultiplayerSession.IsActive;
        listTitle.Text = isInLobby ? "LOBBY PLAYERS" : "PUBLIC LOBBIES";
        refreshButton.Owner.Active = lobbies.View.Active = !isInLobby;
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
        if (!glows && !isGlowing) return;
        isGlowing = glows;
        LobbyKit.SetModeButton(actionButton, isChosen: false);
        if (!glows) return;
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
        if (field.Limit > 0 && text.Length > field.Limit) text = text[..field.Limit];
        if (field.Text != text) field.SetQuietly(text);
    }

    /// <summary>To the middle, if the window was dragged so far away that its header can't be grasped.</summary>
    void BringBack()
    {
        Vector2 room = root!.Get<Box>()!.Area.Size / 2, header = window.AnchoredPosition + new Vector2(0, size.Y / 2);
        if (Math.Abs(header.X) > room.X + size.X / 2 - Grasp || header.Y < Grasp - room.Y || header.Y - Grasp > room.Y) window.AnchoredPosition = default;
    }
}
