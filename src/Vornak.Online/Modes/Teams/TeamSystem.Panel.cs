using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;

namespace Vornak.Online;

// What players see of it: in a level, whoever has no team must choose one. A button in the pause menu lets him choose again.
public sealed partial class TeamSystem
{
    const float Edge = 100, MostForColumns = 1720, Gap = 18, NarrowestColumn = 150, WidestColumn = 400;

    /// <summary>To it long names shrink.</summary>
    const float LeastLetters = 10;

    readonly List<(Team Team, Label Header, Label Players)> columns = [];
    SceneObject? panel, changeButton;

    static bool MustChoose => Enabled && Name(MultiplayerSession.LocalPeerId) == "" && GameManager.IsInLevel && !HeadlessLobbyService.IsHeadlessServer;

    protected internal override void SceneBegan(Scene scene) => OfferChange();

    protected internal override void SceneEnds() => ClosePanel();

    void ShowPanel()
    {
        // The host has just decided on teams in the lobby window: he ends there first.
        if (!MustChoose || GameManager.main is { paused: true } || VornakMultiplayerPlugin.Instance is { visible: true })
        {
            ClosePanel();
            return;
        }
        if (panel == null) OpenPanel();
        foreach ((Team team, Label header, Label players) in columns)
        {
            int count = Count(team.Name);
            header.Text = $"{SystemChat.EscapeRichText(team.Name.ToUpperInvariant())}\n<size={14 * LobbyKit.TypeScale}>{count} PLAYER{(count == 1 ? "" : "S")}</size>";
            players.Verbatim = count > 0;
            players.Text = count > 0 ? string.Join('\n', PlayersOf(team.Name)) : "<color=#FFFFFF99>NO PLAYERS</color>";
        }
    }

    /// <summary>Whoever sees them has no team himself.</summary>
    static IEnumerable<string> PlayersOf(string team) =>
        MultiplayerSession.PeerIds().Where(id => Name(id) == team).Select(static id => SystemChat.EscapeRichText(MultiplayerSession.PlayerName(id)));

    void OpenPanel()
    {
        panel = new("TeamSelect");
        Canvas canvas = panel.Add<Canvas>();
        canvas.Order = ScreenMessageOverlay.Order;
        // The pause menu can be opened over it, so that one can leave without choosing, and the chat, to agree on sides.
        Window window = panel.Add<Window>();
        (window.TakesKeys, window.LeavesKeys) = (true, [Key.Escape, Controls.OpenChat]);
        Image ground = Box.Make("Ground", panel.Transform).Fill().Owner.Add<Image>();
        ground.Color = Engine.Graphics.Color.Black.WithAlpha(0.78f);
        LobbyKit.CreateText(ground.Transform, "CHOOSE TEAM", 0, 255, 600, 54, 30, bold: true);
        float room = Math.Min(MostForColumns, canvas.Box.Area.Size.X - 2 * Edge);
        float width = Math.Clamp((room - (teams.Count - 1) * Gap) / teams.Count, NarrowestColumn, WidestColumn);
        for (int i = 0; i < teams.Count; i++) AddColumn(ground.Transform, teams[i], (width + Gap) * (i - (teams.Count - 1) / 2f), width);
    }

    void AddColumn(Transform parent, Team team, float x, float width)
    {
        Transform column = LobbyKit.Shape(parent, "TeamColumn", "hud/card", null, team.Color.WithAlpha(0.18f), default, x, -24, width, 410).Transform;
        Label header = LobbyKit.CreateText(column, "", 0, 160, width - 24, 50, 21, bold: true, color: LobbyKit.ForLetters(team.Color));
        (header.Verbatim, header.LeastFontSize) = (true, LeastLetters);
        Button join = LobbyKit.CreateButton(column, "JOIN", 0, 108, width - 28, 42, 18);
        Color over = Engine.Graphics.Color.Lerp(team.Color, Engine.Graphics.Color.White, 0.25f);
        join.Tints[0] = new() { Normal = team.Color, Selected = team.Color, Over = over, Pressed = team.Color * 0.7f };
        join.GetInChildren<Label>()!.Color = LobbyKit.LettersOn(team.Color);
        join.ShowNow();
        join.Clicked.Add(() => Choose(team.Name));
        Label players = LobbyKit.CreateText(column, "", 0, -76, width - 34, 240, 16, HorizontalAlignment.Left);
        (players.Vertical, players.Wrap, players.LeastFontSize, players.Overflow) = (VerticalAlignment.Top, true, LeastLetters, TextOverflow.Cut);
        columns.Add((team, header, players));
    }

    void ClosePanel()
    {
        panel?.Remove();
        panel = null;
        columns.Clear();
    }

    /// <summary>Each level has a pause menu of its own.</summary>
    void OfferChange()
    {
        changeButton?.Remove();
        changeButton = null;
        if (Enabled && GameManager.main is { } game) changeButton = PauseMenu.AddButton(game, "Change team", ChangeTeam);
    }
}
