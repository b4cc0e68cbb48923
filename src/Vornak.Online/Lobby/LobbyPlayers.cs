/*
 * Keeps a row for each player of the session, with name, ping and head, and for the host also the
 * buttons to kick and ban. Refresh reads the peers again when their revision or the host's role
 * changes, and drops the rows that no longer fit. It then passes everyone in here to Show, which
 * creates missing rows and rewrites those whose score line changed. Rows are found by peer id, so
 * they outlive changes of name and ping.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>Who is in this lobby. A row stays as long as its player: pings change all the time, and a click on it must count.</summary>
sealed class LobbyPlayers
{
    const float RowWidth = 530, RowHeight = 58;

    static readonly Color unknown = new(0.65f, 0.65f, 0.65f), good = new(0.3f, 1, 0.4f), fair = new(1, 0.82f, 0.2f), poor = new(1, 0.32f, 0.25f);

    /// <summary>
    /// Ban is null on rows made without moderator buttons. Refresh reads that as the sign of how a
    /// row was built.
    /// </summary>
    sealed record Row(SceneObject Owner, Label Name, Label Ping, HeadPicture Head, Button? Ban)
    {
        /// <summary>As it shows him now.</summary>
        public ScoreLine? Shown;
    }

    readonly VornakMultiplayerPlugin plugin;
    readonly Transform list;

    readonly Dictionary<ushort, Row> rows = [];

    /// <summary>This player first.</summary>
    ushort[] here = [];
    int revision = -1;
    bool wasHost;

    public SceneObject View { get; }

    public LobbyPlayers(VornakMultiplayerPlugin plugin, Transform parent, float x, float y, float width, float height)
    {
        this.plugin = plugin;
        list = LobbyKit.CreateScrollArea(parent, x, y, width, height);
        View = list.Owner.GetInParents<ScrollView>()!.Owner;
    }

    public void Refresh()
    {
        bool isHost = MultiplayerSession.IsHosting;
        if (MultiplayerSession.PeerListRevision != revision || isHost != wasHost)
        {
            (revision, wasHost) = (MultiplayerSession.PeerListRevision, isHost);
            here = [MultiplayerSession.LocalPeerId, .. MultiplayerSession.PeerIds()];
            foreach ((ushort id, Row row) in rows)
            {
                // Whoever opens a lobby after he was a guest may kick.
                if (here.Contains(id) && row.Ban != null == MayKick(id)) continue;
                // A row comes here when its player is gone, or when its buttons no longer match
                // MayKick. In the second case the loop at the end makes a fitting one in the same
                // Refresh.
                row.Owner.RemoveNow();
                // Modern .NET lets a running foreach go on after Remove; adding a row at this
                // point would break it.
                rows.Remove(id);
            }
        }
        // Runs even when the revision stands still, because names, pings and characters are
        // compared in Show.
        foreach (ushort id in here) Show(ScoreLine.Of(id));
    }

    static bool MayKick(ushort id) => MultiplayerSession.IsHosting && id != MultiplayerSession.LocalPeerId;

    void Show(ScoreLine player)
    {
        if (!rows.TryGetValue(player.Id, out Row? row)) rows[player.Id] = row = CreateRow(player.Id);
        // Stands before the early return, since the right to ban can change while the score line
        // does not.
        row.Ban?.Interactive = plugin.CanBanPlayers;
        if (row.Shown == player) return;
        row.Name.Text = player.IsHost ? "[HOST] " + player.Name : player.Name;
        (row.Ping.Text, row.Ping.Color) = (FormatPing(player.Ping), PingColor(player.Ping));
        // Looking up a head searches the template, so a mere change of ping leaves it alone.
        if (row.Shown?.Character != player.Character) row.Head.Show(player.Character);
        row.Shown = player;
    }

    Row CreateRow(ushort id)
    {
        Image panel = LobbyKit.Shape(list, "Lobby Player", "hud/card", "hud/panel-line", LobbyKit.Panel, LobbyKit.PanelLine, 0, 0, RowWidth, RowHeight);
        panel.Box.Clips = true;
        // Puts this player on top even if his row is made after the others.
        if (id == MultiplayerSession.LocalPeerId) panel.Transform.SiblingIndex = 0;
        bool canModerate = MayKick(id);
        // Moderator buttons take their room from the middle: the name begins at -185 either way
        // (-85 - 100 or -30 - 155), and the ping ends at 246 (204 + 42 or 196 + 50).
        Label name = LobbyKit.CreateText(panel.Transform, "", canModerate ? -85 : -30, 0, canModerate ? 200 : 310, 42, 17, HorizontalAlignment.Left, bold: true, tags: false);
        (name.Verbatim, name.LeastFontSize, name.Overflow) = (true, 12, TextOverflow.Ellipsis);
        Label ping = LobbyKit.CreateText(panel.Transform, "", canModerate ? 204 : 196, 0, canModerate ? 84 : 100, 32, 14, HorizontalAlignment.Right);
        if (canModerate) Moderator("Kick", 54, 62, Kick);
        return new(panel.Owner, name, ping, new(panel.Transform, -228.5f, 0, 40), canModerate ? Moderator("Ban", 126, 66, Ban) : null);

        Button Moderator(string text, float x, float width, Action<ushort> act)
        {
            Button button = LobbyKit.CreateButton(panel.Transform, text, x, 0, width, 34, 14);
            button.Clicked.Add(() => act(id));
            LobbyKit.AddSounds(button.Owner);
            return button;
        }
    }

    static void Kick(ushort id)
    {
        string message = $"{MultiplayerSession.PlayerName(id)} was kicked from the lobby.";
        MultiplayerSession.KickPeer(id, message);
        MultiplayerHud.AddSystemMessage(message);
    }

    void Ban(ushort id)
    {
        // Asked again at the click, as the right may have gone since Refresh last set the button.
        if (plugin.CanBanPlayers) plugin.BanPlayerFromCommand(MultiplayerSession.PlayerName(id), id);
    }

    internal static string FormatPing(int milliseconds) => milliseconds < 0 ? "--" : $"{milliseconds} ms";

    /// <summary>
    /// The bounds belong to the worse side: 79 is good, 80 and 159 are fair, 160 is poor. A
    /// negative ping is one not known, which FormatPing writes as "--".
    /// </summary>
    internal static Color PingColor(int milliseconds) => milliseconds switch { < 0 => unknown, < 80 => good, < 160 => fair, _ => poor };
}
