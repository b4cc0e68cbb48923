/*
 * Edits a lobby's teams in a list of its own until they are saved. Open parses the setting into
 * that list, Show builds the heading and the rows from it, and each row writes its edits back by
 * index. Save serializes the list into the lobby settings and closes the dialog, or shows why it
 * was refused. Because rows know their team only by index, adding or removing one must be followed
 * by Show.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>The names and colours of a lobby's teams. What is changed counts once it is saved.</summary>
sealed class TeamsEditor
{
    /// <summary>
    /// Offered as swatches in each row, and given in turn to new teams.
    /// </summary>
    static readonly string[] palette = ["red", "orange", "yellow", "green", "teal", "cyan", "blue", "purple", "magenta", "white", "grey", "black"];

    readonly MultiplayerLobbyUi ui;
    readonly Label title, hint, error;
    readonly SceneObject isEmpty;
    readonly RowsInView list;
    List<LobbyTeamEntry> teams = [];

    public Dialog Dialog { get; }

    public TeamsEditor(MultiplayerLobbyUi ui)
    {
        this.ui = ui;
        Dialog = Dialog.CreateEditor(ui, "LOBBY TEAMS", 900, "Discard team edits", out title);
        hint = LobbyKit.CreateText(Dialog.Panel, "", 0, 267, 820, 34, 13, color: LobbyKit.Dim);
        hint.LeastFontSize = 12;
        list = LobbyKit.CreateLongList(Dialog.Panel, 0, 0, 840, 480);
        isEmpty = LobbyKit.CreateText(Dialog.Panel, "NO TEAMS YET. ADD A TEAM TO BEGIN.", 0, 190, 790, 60, 16, color: LobbyKit.Dim).Owner;
        error = LobbyKit.CreateText(Dialog.Panel, "", 0, -265, 820, 28, 13, color: TooltipBar.Warning);
        LobbyKit.CreateButton(Dialog.Panel, "+ ADD TEAM", -270, -310, 280, 42).Clicked.Add(Add);
        LobbyKit.CreateButton(Dialog.Panel, "SAVE TEAMS", 270, -310, 280, 42).Clicked.Add(Save);
    }

    public void Open()
    {
        teams = LobbyTeamRules.Parse(ui.Plugin.lobbySettings.TeamsCfg);
        Dialog.Open();
        Show();
        // 1 is the top of the list; Add goes to 0, the end, where the new team stands.
        list.GetInParents<ScrollView>()!.Position = 1;
    }

    void Add()
    {
        // Starts one above the count and climbs past names in use: with "Team 1" and "Team 3" it
        // tries 3, finds it taken and settles on "Team 4".
        int number = teams.Count + 1;
        while (teams.Exists(team => team.Name.Trim() == $"Team {number}")) number++;
        // The count is read before the team is added, so the first team is red, and the thirteenth
        // is red again.
        teams.Add(new($"Team {number}", palette[teams.Count % palette.Length]));
        Show();
        list.GetInParents<ScrollView>()!.Position = 0;
    }

    void Save()
    {
        // When Serialize refuses, the setting keeps its old value and the dialog stays open for
        // correction.
        try
        {
            ui.Plugin.lobbySettings.TeamsCfg = LobbyTeamRules.Serialize(teams);
            Dialog.Close();
        }
        catch (ArgumentException refusal) { error.Text = refusal.Message; }
    }

    void Show()
    {
        title.Text = $"LOBBY TEAMS // {teams.Count}";
        hint.Text = teams.Count < 2 ? "Add at least two teams to enable team play."
            : "Edit names, choose a swatch, or enter a HEX color. Team spawn IDs follow the displayed order.";
        error.Text = "";
        isEmpty.Active = teams.Count == 0;
        list.Show(teams.Count, 112, 6, MakeRow);
    }

    Box MakeRow(int i, Transform parent)
    {
        Box row = LobbyKit.CreateRow(parent, 112);
        row.Size = new(790, 112);
        LobbyKit.CreateText(row.Transform, $"{i}", -370, 26, 28, 30, 12);
        Image preview = LobbyKit.Shape(row.Transform, "Color", "hud/input", null, default, default, -320, 26, 40, 36);
        InputField name = LobbyKit.CreateInput(row.Transform, teams[i].Name, -100, 26, 380, 36, 0);
        // Starts from the team as it is now, not as it was when the row was made, so a colour
        // changed meanwhile is kept.
        name.Changed.Add(text => Change(teams[i] with { Name = text }));
        ui.Tooltips.Add(name, "Team name shown to players.");
        InputField color = LobbyKit.CreateInput(row.Transform, teams[i].ColorValue, 200, 26, 180, 36, 0);
        color.Changed.Add(text => Change(teams[i] with { ColorValue = text }));
        ui.Tooltips.Add(color, "Choose a palette color below, or enter a custom color such as #FF8844.");
        Button delete = LobbyKit.CreateIconButton(row.Transform, "delete", 340, 26, 36, 36, LobbyKit.Delete);
        delete.Clicked.Add(() =>
        {
            teams.RemoveAt(i);
            // The teams behind the removed one have moved up by one, so their rows need new
            // indices.
            Show();
        });
        ui.Tooltips.Add(delete, "Remove this team");
        for (int j = 0; j < palette.Length; j++)
        {
            string named = palette[j];
            // Only the field's text is set; its Changed handler then stores the colour and updates
            // the preview.
            LobbyKit.Shape(row.Transform, named, "hud/input", "hud/input-line", ColorOf(named), LobbyKit.FieldLine, 62 * j - 340, -25, 34, 28).Owner.Add<Button>().Clicked.Add(() => color.Text = named);
        }
        preview.Color = ColorOf(teams[i].ColorValue);
        return row;

        void Change(LobbyTeamEntry team)
        {
            teams[i] = team;
            preview.Color = ColorOf(team.ColorValue);
            error.Text = "";
        }
    }

    /// <summary>
    /// Runs while somebody is still typing, so text that is no colour yet gives a dark grey instead
    /// of failing.
    /// </summary>
    static Color ColorOf(string text) => Color.TryParse(text.Trim(), out Color color) ? color : new(0.175f, 0.16f, 0.2f);
}
