/*
 * Shows the plug-in's lobby servers in a dialog and hands the chosen address back to the plug-in.
 * Open raises the dialog and asks for a new list; Refresh then polls the plug-in's loading flag,
 * error and list, so it has to be called again and again while the dialog is open. Rows are built
 * only when the list is another object than the one shown.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>The lobby servers that one may choose, with their distance.</summary>
sealed class ServerBrowser
{
    const float RowHeight = 76;

    readonly VornakMultiplayerPlugin plugin;
    readonly TooltipBar tooltips;
    readonly Dialog dialog;
    readonly Label state;
    readonly RowsInView rows;
    /// <summary>
    /// The list whose rows stand now. Null makes the next Refresh build them anew.
    /// </summary>
    List<ServerInfo>? shown;

    public ServerBrowser(MultiplayerLobbyUi ui)
    {
        (plugin, tooltips) = (ui.Plugin, ui.Tooltips);
        dialog = Dialog.Create(ui.Root, "LOBBY SERVERS", 760, 650);
        Button refresh = LobbyKit.CreateIconButton(dialog.Panel, "refresh", 260, 285, 40, 40);
        refresh.Clicked.Add(plugin.RefreshServerList);
        tooltips.Add(refresh, "Refresh relay servers");
        Button close = LobbyKit.CreateIconButton(dialog.Panel, "close", 315, 285, 40, 40);
        close.Clicked.Add(dialog.Close);
        tooltips.Add(close, "Close relay servers");
        state = LobbyKit.CreateText(dialog.Panel, "", 0, 240, 680, 30, 14, color: LobbyKit.Dim);
        state.Overflow = TextOverflow.Ellipsis;
        rows = LobbyKit.CreateLongList(dialog.Panel, 0, -38, 700, 510);
    }

    public void Open()
    {
        dialog.Open();
        // Rows are made anew at each opening even if the list is the same object, because a row
        // reads its ping and whether one is hosting only while it is made.
        shown = null;
        plugin.RefreshServerList();
    }

    public void Refresh()
    {
        if (!dialog.IsOpen) return;
        // The first match wins: while loading, an earlier error stays hidden, and an error hides
        // the empty list.
        state.Text = plugin switch
        {
            { serverListLoading: true } => "Parsing server list...",
            { serverListError.Length: > 0 } => "Could not load servers: " + plugin.serverListError,
            { servers.Count: 0 } => "No servers found.",
            _ => ""
        };
        if (shown == plugin.servers) return;
        shown = plugin.servers;
        rows.Show(shown.Count, RowHeight, 6, (i, list) => CreateRow(shown[i], list));
    }

    Box CreateRow(ServerInfo server, Transform list)
    {
        Image row = LobbyKit.Shape(list, "Server", "hud/card", "hud/panel-line", LobbyKit.Panel, LobbyKit.PanelLine, 0, 0, 660, RowHeight);
        Write(server.address, 15, 28, 18, LobbyKit.Text).Bold = true;
        Write(server.location, -15, 24, 14, LobbyKit.Dim);
        LobbyKit.CreateText(row.Transform, LobbyPlayers.FormatPing(server.pingMs), 105, 0, 130, 32, 17, bold: true, color: LobbyPlayers.PingColor(server.pingMs));
        Button use = LobbyKit.CreateIconButton(row.Transform, "connect", 280, 0, 48, 44);
        // Whoever hosts already cannot change the server from here.
        use.Interactive = !MultiplayerSession.IsHosting;
        use.Clicked.Add(() =>
        {
            dialog.Close();
            plugin.SelectLobbyServer(server.address);
        });
        tooltips.Add(use, "Use this relay server");
        return row.Box;

        Label Write(string text, float y, float height, float size, Color color)
        {
            Label label = LobbyKit.CreateText(row.Transform, text, -140, y, 350, height, size, HorizontalAlignment.Left, color: color, tags: false);
            (label.Verbatim, label.Overflow) = (true, TextOverflow.Ellipsis);
            return label;
        }
    }
}
