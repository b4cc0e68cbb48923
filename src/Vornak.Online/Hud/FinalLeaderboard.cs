using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>
/// Beside the player's own results: who was how good in the mission. It is made once, when the last scores have reached everybody, and
/// stays as it is. So all read the same; for that reason it has no pings.
/// </summary>
sealed class FinalLeaderboard(MultiplayerHudUi ui)
{
    /// <summary>Seconds from the end until all know all scores. Nobody can leave before.</summary>
    const float Delay = 1;

    const float Width = 860, HeadHeight = 120, RowHeight = 70, MostHeight = 860, SmallestRow = 0.4f;

    /// <summary>Units from the left edge.</summary>
    const float OwnResults = 860;

    static readonly Color ground = new(0.043f, 0.055f, 0.078f, 0.7f), gold = new(0.75f, 0.55f, 0.08f, 0.5f);

    Image? board;

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        bool isWanted = MultiplayerSession.IsInLobby && MissionManager.main is { finished: true, finishTime: > Delay };
        if (isWanted) board ??= Build();
        else if (board != null)
        {
            board.Owner.Remove();
            board = null;
        }
    }

    Image Build()
    {
        // A server without a window tells of no character: nobody plays there.
        ScoreLine[] lines = [.. ScoreLine.All().Where(static line => !line.IsHost || line.Character.Length > 0).OrderByDescending(static line => ScoreboardSystem.PerformanceValue(line.Score))
            .ThenByDescending(static line => line.Score.Kills).ThenBy(static line => line.Id)];
        float size = Math.Clamp((MostHeight - HeadHeight) / RowHeight / lines.Length, SmallestRow, 1);
        int shown = Math.Min(lines.Length, (int)((MostHeight - HeadHeight) / (RowHeight * size)));
        float height = HeadHeight + shown * RowHeight * size;
        Image made = Box.Make("FinalLeaderboard", ui.Play.Transform).Pin(new(1, 0.5f), new(-32, 0), new(Width, height)).Owner.Add<Image>();
        (made.Color, made.TakesHits) = (ground, false);
        LobbyKit.CreateText(made.Transform, "MISSION LEADERBOARD", 0, height / 2 - 36, Width - 40, 42, 26, bold: true, color: Color.White);
        CreateLine(made.Transform, ScoreLine.Header(hasPing: false), height / 2 - 88);
        for (int i = 0; i < shown; i++)
        {
            Transform row = CreateRow(made.Transform, lines[i]);
            row.LocalScale = new(size);
            row.Owner.Get<Box>()!.AnchoredPosition = new(0, height / 2 - HeadHeight - (i + 0.5f) * RowHeight * size);
        }
        // In a narrow window it leaves room for the player's own results.
        made.Transform.LocalScale = new(Math.Min(1, (ui.Canvas.Box.Area.Size.X - OwnResults - 32) / Width));
        return made;
    }

    static Transform CreateRow(Transform parent, ScoreLine line)
    {
        bool isBest = ScoreboardSystem.IsMvp(line.Id);
        Image row = Box.Make("FinalLeaderboardRow", parent).At(0, 0, Width, RowHeight - 8).Owner.Add<Image>();
        (row.Color, row.TakesHits) = (isBest ? gold : Color.Clear, false);
        new HeadPicture(row.Transform, -Width / 2 + 43, 0, 58).Show(line.Character);
        string rank = ScoreboardSystem.Rank(line.Score);
        // Hardly any colour can be read on gold.
        CreateLine(row.Transform, line.Write(hasPing: false) + (isBest ? rank : $"<color={ScoreboardSystem.RankColor(rank)}>{rank}</color>"), 0);
        return row.Transform;
    }

    static void CreateLine(Transform parent, string text, float y) =>
        LobbyKit.CreateText(parent, ScoreLine.Monospace(text), 43, y, Width - 106, 56, 16 / LobbyKit.TypeScale, HorizontalAlignment.Left, color: Color.White).Verbatim = true;
}
