using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>Who is in this lobby. A row stays as long as its player: pings change all the time, and a click on it must count.</summary>
sealed class LobbyPlayers
{
    const float RowWidth = 530, RowHeight = 58;

    static readonly Color unknown = new(0.65f, 0.65f, 0.65f), good = new(0.3f, 1, 0.4f), fair = new(1, 0.82f, 0.2f), poor = new(1, 0.32f, 0.25f);

    sealed record Row(SceneObject Owner, Label Name, Label Ping, Image Head, Label NoHead, Button? Ban);

    readonly VornakMultiplayerPlugin plugin;
    readonly Transform list;

    /// <summary>By peer id; this player himself has 0.</summary>
    readonly Dictionary<ushort, Row> rows = [];
    readonly List<ushort> gone = [];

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
        ushort[] here = MultiplayerSession.PeerIds();
        gone.Clear();
        foreach ((ushort id, Row row) in rows)
            // Whoever opens a lobby after he was a guest may kick.
            if (id != 0 && (!here.Contains(id) || row.Ban != null != isHost)) gone.Add(id);
        foreach (ushort id in gone) Remove(id);
        Show(0, MultiplayerSession.LocalPlayerName, isHost, isHost ? 0 : MultiplayerSession.PingMs, LocalPlayerReplication.CharacterPrefab);
        foreach (ushort id in here)
        {
            bool isTheHost = id == MultiplayerSession.HostPeerId;
            Show(id, MultiplayerSession.PlayerName(id), isTheHost, isTheHost ? 0 : MultiplayerSession.PeerPing(id), MultiplayerSession.PeerCharacterPrefab(id));
        }
    }

    void Remove(ushort id)
    {
        rows[id].Owner.RemoveNow();
        rows.Remove(id);
    }

    void Show(ushort id, string name, bool isHost, int ping, string character)
    {
        if (!rows.TryGetValue(id, out Row? row)) rows[id] = row = CreateRow(id);
        row.Name.Text = isHost ? "[HOST] " + name : name;
        (row.Ping.Text, row.Ping.Color) = (FormatPing(ping), PingColor(ping));
        row.Head.Sprite = CharacterHeads.Of(character);
        row.Head.Owner.Active = row.Head.Sprite != null;
        row.NoHead.Owner.Active = row.Head.Sprite == null;
        row.Ban?.Interactive = plugin.CanBanPlayers;
    }

    Row CreateRow(ushort id)
    {
        Image panel = LobbyKit.Shape(list, "Lobby Player", "hud/card", "hud/panel-line", LobbyKit.Panel, LobbyKit.PanelLine, 0, 0, RowWidth, RowHeight);
        panel.Box.Clips = true;
        bool canModerate = id != 0 && MultiplayerSession.IsHosting;
        Label name = LobbyKit.CreateText(panel.Transform, "", canModerate ? -85 : -30, 0, canModerate ? 200 : 310, 42, 17, HorizontalAlignment.Left, bold: true, tags: false);
        (name.Verbatim, name.LeastFontSize, name.Overflow) = (true, 12, TextOverflow.Ellipsis);
        Label ping = LobbyKit.CreateText(panel.Transform, "", canModerate ? 204 : 196, 0, canModerate ? 84 : 100, 32, 14, HorizontalAlignment.Right);
        Image head = Box.Make("Character head", panel.Transform).At(-228.5f, 0, 40, 40).Owner.Add<Image>();
        (head.KeepAspect, head.TakesHits) = (true, false);
        Label noHead = LobbyKit.CreateText(panel.Transform, "?", -228.5f, 0, 40, 40, 20, color: LobbyKit.Dim);
        if (canModerate) Moderator("Kick", 54, 62, Kick);
        return new(panel.Owner, name, ping, head, noHead, canModerate ? Moderator("Ban", 126, 66, Ban) : null);

        Button Moderator(string text, float x, float width, Action<ushort> act)
        {
            Button button = LobbyKit.CreateButton(panel.Transform, text, x, 0, width, 34, 14);
            button.Clicked.Add(() => act(id));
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
        if (plugin.CanBanPlayers) plugin.BanPlayerFromCommand(MultiplayerSession.PlayerName(id), id);
    }

    internal static string FormatPing(int milliseconds) => milliseconds < 0 ? "--" : $"{milliseconds} ms";

    internal static Color PingColor(int milliseconds) => milliseconds switch { < 0 => unknown, < 80 => good, < 160 => fair, _ => poor };
}
