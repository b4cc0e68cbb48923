/*
 * Draws the table of players while its key is held, by a finger's virtual key as well. Update runs
 * once a frame, shows or hides the panel and has Refresh rebuild the text now and then. Refresh
 * writes the header and then one line for each player, grouped by team when teams are on, and fits
 * the panel to the result.
 */
using System.Text;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Input;

namespace Vornak.Online;

/// <summary>Who plays, and how well, as long as the player holds the key for it.</summary>
sealed class PlayersPanel
{
    const double RefreshInterval = 0.25;
    const float Width = 1080, Top = 92;

    static readonly Vector2 edge = new(20, 15);

    readonly Box room;
    readonly Image panel;
    readonly Label text;
    double nextRefresh;

    public bool IsShown => panel.Owner.Active;

    public PlayersPanel(MultiplayerHudUi ui)
    {
        room = ui.Play;
        panel = Box.Make("Players", ui.Play.Transform).Pin(new(0.5f, 1), new(0, -Top), new(Width, 320)).Owner.Add<Image>();
        (panel.Color, panel.TakesHits) = (Color.Black.WithAlpha(0.5f), false);
        text = LobbyKit.CreateText(panel.Transform, "", 0, 0, 0, 0, 18 / LobbyKit.TypeScale, HorizontalAlignment.Left, color: Color.White);
        (text.Vertical, text.Verbatim) = (VerticalAlignment.Top, true);
        text.Box.Fill(new(edge.X, edge.Y, edge.X, edge.Y));
        panel.Owner.Active = false;
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        bool isWanted = QVInput.GetKey(Controls.SeePlayers);
        // IsShown still tells the state of the last frame, as the panel is switched only in the
        // next line. So the table is always rebuilt when it opens, whatever nextRefresh says.
        if (isWanted && (!IsShown || Time.RealNow >= nextRefresh)) Refresh();
        panel.Owner.Active = isWanted;
    }

    void Refresh()
    {
        nextRefresh = Time.RealNow + RefreshInterval;
        // Taken once into an array, because each team filters the same lines again.
        ScoreLine[] lines = [.. ScoreLine.All()];
        StringBuilder table = new(ScoreLine.Header(hasPing: true) + (PropHuntSystem.Enabled ? $"   {ScoreLine.Heading("ROLE")}" : ""));
        if (!TeamSystem.Enabled) Add("", lines);
        else
            foreach (string team in TeamSystem.Names().Append(""))
            {
                // The empty name appended to the teams gathers players without one; they come
                // last, and their heading is left out when there are none.
                ScoreLine[] members = [.. lines.Where(line => TeamSystem.Name(line.Id) == team)];
                if (team == "" && members.Length == 0) continue;
                string name = team == "" ? ScoreLine.Heading("NO TEAM") : SystemChat.EscapeRichText(team.ToUpperInvariant());
                Add($"\n<color=#{TeamSystem.Hex(team)}>{name}  {members.Sum(static member => member.Score.Kills)}</color>", members);
            }
        text.Text = ScoreLine.Monospace(table.ToString());
        // The text must be set before its height is measured. In a room 1080 high, a panel of 1200
        // is then scaled by (1080 - 92 - 15) / 1200, about 0.81; a smaller one is never enlarged.
        panel.Box.Size = new(Width, text.PreferredSize.Y + 2 * edge.Y);
        // A full lobby has more lines than a window.
        panel.Transform.LocalScale = new(Math.Min(1, (room.Area.Size.Y - Top - edge.Y) / panel.Box.Size.Y));

        void Add(string heading, ScoreLine[] members)
        {
            table.Append('\n').Append(heading);
            foreach (ScoreLine member in members)
            {
                string rank = ScoreboardSystem.Rank(member.Score);
                // The rank is padded to four letters, as in the header, so that the roles after it
                // stand in one column.
                table.Append('\n').Append(member.Write(hasPing: true)).Append($"<color={ScoreboardSystem.RankColor(rank)}>{rank,-4}</color>").Append(member.Role);
            }
        }
    }
}
