/*
 * Shows the host a window with a row for each player and a button that allows or denies him.
 * Clicks change nothing here: they hand a complete new list to the callback, and the buttons
 * follow when Refresh is next given the list that holds. Open must come first, for Refresh does
 * nothing while the window is hidden. Hide keeps the rows for the next time, whereas Close removes
 * everything.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;

namespace Vornak.Online;

/// <summary>The host's list of players, each of whom may build or not. It decides nothing: whoever made it gets the new list.</summary>
sealed class EditorPermissionsUi
{
    const int Order = 600;

    readonly SceneObject root = new("Editor Permissions");
    readonly Window window;
    readonly Transform list;
    readonly Action<ushort[]> setAllowedEditors;
    readonly SortedDictionary<ushort, (Label Name, Button Access)> rows = [];
    /// <summary>
    /// The list last given to Refresh. Click handlers read it when clicked, so they build on the
    /// current list and not on that of the row's creation.
    /// </summary>
    ushort[] allowed = [];

    public EditorPermissionsUi(Action<ushort[]> setAllowedEditors)
    {
        this.setAllowedEditors = setAllowedEditors;
        root.Active = false;
        SmallScreen.AddCanvas(root, Order);
        window = root.Add<Window>();
        (window.TakesKeys, window.FillsScreen) = (true, SmallScreen.IsUsed);
        Image ground = Box.Make("Backdrop", root.Transform).Fill().Owner.Add<Image>();
        ground.Color = Color.Black.WithAlpha(0.65f);
        Transform panel = LobbyKit.CreatePanel(ground.Transform, 0, 0, 620, 610).Transform;
        LobbyKit.CreateText(panel, "EDIT ACCESS", -25, 267, 510, 36, 24, HorizontalAlignment.Left, color: LobbyKit.Warm);
        LobbyKit.CreateIconButton(panel, "close", 269, 267, 36, 36).Clicked.Add(Hide);
        list = LobbyKit.CreateScrollArea(panel, 0, -5, 560, 450);
        LobbyKit.CreateButton(panel, "Deny All", -144, -267, 272, 42).Clicked.Add(() => setAllowedEditors([]));
        // The peers are fetched at the click; who joins later is not among them.
        LobbyKit.CreateButton(panel, "Allow All", 144, -267, 272, 42).Clicked.Add(() => setAllowedEditors(MultiplayerSession.PeerIds()));
        SmallScreen.Shorten(panel.Owner.Get<Box>()!);
    }

    public void Open(ushort[] editors)
    {
        // Before Refresh, which returns at once while the root is inactive.
        root.Active = true;
        Refresh(editors);
    }

    public void Hide() => root.Active = false;
    public void Close() => root.Remove();

    /// <summary>Each frame.</summary>
    public void Refresh(ushort[] editors)
    {
        if (!root.Active) return;
        if (window.GetKeyDown(Key.Escape))
        {
            Hide();
            return;
        }
        allowed = editors;
        ushort[] peers = MultiplayerSession.PeerIds();
        // Copied first, since removing from rows while walking its keys would throw.
        foreach (ushort gone in rows.Keys.Except(peers).ToArray())
        {
            // The parent of the name is the row itself, so the button goes with it.
            rows[gone].Name.Transform.Parent!.Owner.Remove();
            rows.Remove(gone);
        }
        foreach (ushort peer in peers.Order())
        {
            if (!rows.ContainsKey(peer)) AddRow(peer);
            (Label name, Button access) = rows[peer];
            bool mayEdit = Array.IndexOf(allowed, peer) >= 0;
            name.Text = MultiplayerSession.PlayerName(peer);
            Label label = access.GetInChildren<Label>()!;
            string text = mayEdit ? "Allowed" : "Denied";
            // Restyles a button just when its state changes. A new one has " " as text, which
            // matches neither word, so it is set the first time.
            if (label.Text == text) continue;
            label.Text = text;
            LobbyKit.SetModeButton(access, mayEdit);
        }
    }

    void AddRow(ushort peer)
    {
        Box row = LobbyKit.CreateRow(list, 48);
        Label name = LobbyKit.CreateText(row.Transform, "", -73, 0, 350, 38, 18, HorizontalAlignment.Left, tags: false);
        (name.Verbatim, name.Overflow, name.LeastFontSize) = (true, TextOverflow.Ellipsis, 12);
        Button access = LobbyKit.CreateButton(row.Transform, " ", 185, 0, 146, 36);
        // Makes a new array and leaves the given one alone. With 2 and 5 allowed, a click on 5
        // gives [2], one on 7 gives [2, 5, 7].
        access.Clicked.Add(() => setAllowedEditors(Array.IndexOf(allowed, peer) >= 0 ? [.. allowed.Where(other => other != peer)] : [.. allowed, peer]));
        rows[peer] = (name, access);
        // His id may be that of one who has left.
        row.Transform.SiblingIndex = rows.Keys.Count(other => other < peer);
    }
}
