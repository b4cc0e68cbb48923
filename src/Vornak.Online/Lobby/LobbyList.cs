/*
 * Shows the known lobbies as rows of a scrolling list, with a join button or a version badge on
 * each. Refresh is cheap to repeat: it compares the plugin's list and the right to join with what
 * it last showed, and has the rows made anew when either differs. CreateRow then builds a row from
 * the list kept in shown and picks the button or the badge by the lobby's mod version.
 */
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Mobile;

namespace Vornak.Online;

/// <summary>The lobbies that the directories know, each with the way into it.</summary>
sealed class LobbyList
{
    const float RowWidth = 530, RowHeight = 94;
    const string NoLobbies = "No lobbies here. Paste the address of a friend's server above, or create a lobby of your own.",
        NoServer = "This server does not answer. Paste the address of a friend's server above, or start one on this computer as the README tells.";

    readonly MultiplayerLobbyUi ui;
    readonly RowsInView rows;
    readonly Label none;
    /// <summary>
    /// Null until Refresh first fills it, which makes the first comparison fail and the rows
    /// appear. Lists are compared by reference, so new contents show up when the plugin puts a new
    /// list in place.
    /// </summary>
    List<LobbyInfo>? shown;
    /// <summary>
    /// CreateJoinButton reads this while rows are made, so it has to be set before they are.
    /// </summary>
    bool couldJoin;

    public SceneObject View { get; }

    public LobbyList(MultiplayerLobbyUi ui, Transform parent, float x, float y, float width, float height)
    {
        this.ui = ui;
        rows = LobbyKit.CreateLongList(parent, x, y, width, height);
        View = rows.GetInParents<ScrollView>()!.Owner;
        none = LobbyKit.CreateText(View.Transform, NoLobbies, 0, 60, width - 120, 160, 16, color: LobbyKit.Dim);
        none.Wrap = true;
    }

    public void Refresh()
    {
        VornakMultiplayerPlugin plugin = ui.Plugin;
        // Stands before the early return, because a server may fall silent while the list stays
        // the same.
        none.Text = plugin.IsServerSilent ? NoServer : NoLobbies;
        // A click ends on the row on which it began.
        if (shown == plugin.lobbies && couldJoin == plugin.CanJoinLobby || Keyboard.Held(Key.Mouse0)) return;
        (shown, couldJoin) = (plugin.lobbies, plugin.CanJoinLobby);
        none.Owner.Active = shown.Count == 0;
        rows.Show(shown.Count, RowHeight, 6, (i, list) => CreateRow(shown[i], list));
    }

    Box CreateRow(LobbyInfo lobby, Transform list)
    {
        Image row = LobbyKit.Shape(list, "Lobby", "hud/card", "hud/panel-line", LobbyKit.Panel, LobbyKit.PanelLine, 0, 0, RowWidth, RowHeight);
        (float x, float width) = lobby.hasPassword ? (-63, 370) : (-48, 400);
        // With x as the middle, both layouts begin at the same left edge: -63 - 185 and -48 - 200
        // are both -248. The right end alone gives way to the lock.
        if (lobby.hasPassword)
        {
            Image icon = LobbyKit.CreateIcon(row.Transform, "lock", 170, 4, 24, LobbyKit.Dim);
            // The tooltip hangs on the icon itself, so the icon has to take the pointer's hits.
            icon.TakesHits = true;
            ui.Tooltips.Add(icon, "Password required");
        }
        Marquee.Create(row.Transform, x, 24, width, 30, 18, bold: true).Text = lobby.name;
        Label place = LobbyKit.CreateText(row.Transform, $"{lobby.hostName} / {VornakLocalizationRuntime.Translate(LevelNames.Resolve(lobby.map))}", x, -4, width, 24, 13, HorizontalAlignment.Left, color: LobbyKit.Dim, tags: false);
        (place.Verbatim, place.Overflow) = (true, TextOverflow.Ellipsis);
        LobbyKit.CreateText(row.Transform, Modes(lobby), x, -29, width, 22, 12, HorizontalAlignment.Left, color: LobbyKit.Warm);
        LobbyKit.CreateText(row.Transform, $"{lobby.players}/{lobby.maxPlayers}", 222, -34, 64, 20, 11);
        if (IsVersionCompatible(lobby.modVersion)) CreateJoinButton(row.Transform, lobby);
        else CreateVersionBadge(row.Transform, lobby.modVersion);
        return row.Box;
    }

    void CreateJoinButton(Transform row, LobbyInfo lobby)
    {
        Button join = LobbyKit.CreateIconButton(row, "connect", 222, 4, 44, 44);
        // A count above the limit is full too, so 5 of 4 closes the lobby just as 4 of 4 does.
        bool isFull = lobby.players >= lobby.maxPlayers;
        join.Interactive = couldJoin && !isFull;
        join.Clicked.Add(() => ui.RequestJoinLobby(lobby));
        // The whole row is a second, larger join button. It copies the state of the small one, so
        // that both open and close together, and a change of couldJoin reaches them when Refresh
        // makes the rows again.
        Button all = row.Owner.Add<Button>();
        all.Interactive = join.Interactive;
        all.Tints.Add(new() { Over = new(1.6f, 1.6f, 1.6f), Pressed = new(2, 2, 2) });
        all.Clicked.Add(() => ui.RequestJoinLobby(lobby));
        ui.Tooltips.Add(join, isFull ? "This lobby is full." : "Join lobby");
    }

    void CreateVersionBadge(Transform row, string version)
    {
        Image badge = LobbyKit.Shape(row, "Version", "hud/card", null, LobbyKit.Field, default, 222, 4, 44, 44);
        Label text = LobbyKit.CreateText(badge.Transform, version, 0, 0, 40, 40, 10, color: LobbyKit.Warm, tags: false);
        (text.Verbatim, text.LeastFontSize, text.Overflow) = (true, 8, TextOverflow.Ellipsis);
        ui.Tooltips.Add(badge, $"Different mod version: {version}. Your version: {VornakMultiplayerPlugin.PluginVersion}.");
    }

    /// <summary>
    /// Prop hunt hides PVP, and a restricted light counts only along with blackout. PVP with teams,
    /// blackout and restricted light gives "PVP / TEAMS / BLACKOUT+"; the words are translated one
    /// by one before they are joined.
    /// </summary>
    internal static string Modes(LobbyInfo lobby)
    {
        List<string> modes = [lobby.propHunt ? "PROP HUNT" : lobby.pvp ? "PVP" : "CO-OP"];
        if (lobby.brutalMode) modes.Add("BRUTAL");
        if (lobby.teams) modes.Add("TEAMS");
        if (lobby.blackout) modes.Add(lobby.restrictLight ? "BLACKOUT+" : "BLACKOUT");
        if (lobby.gunGame) modes.Add("GUNGAME");
        return string.Join(" / ", modes.Select(VornakLocalizationRuntime.Translate));
    }

    /// <summary>
    /// A lobby that names no version counts as compatible. Spaces and a leading v are dropped on
    /// the lobby's side alone: " v1.2 " matches a PluginVersion of "1.2".
    /// </summary>
    internal static bool IsVersionCompatible(string version) =>
        string.IsNullOrWhiteSpace(version) || version.Trim().TrimStart('v', 'V').Equals(VornakMultiplayerPlugin.PluginVersion, StringComparison.OrdinalIgnoreCase);
}
