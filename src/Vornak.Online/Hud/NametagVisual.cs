using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

enum PlayerState { Well, KnockedOut, Dead }

/// <summary>What a nametag says. Nothing stands for what is not shown.</summary>
readonly record struct NametagContent(string Name)
{
    /// <summary>Shares of the health from which on the next colour holds.</summary>
    const float Wounded = 0.25f, Fair = 0.5f, Good = 0.75f;

    public bool IsMvp { get; init; }
    public PlayerState State { get; init; }

    /// <summary>Below 0 while it is not known.</summary>
    public int? Ping { get; init; }

    /// <summary>In percent, with its colour.</summary>
    public (int Percent, string Color)? Health { get; init; }

    public (int Loaded, int Most)? Ammo { get; init; }
    public (int Kills, int Deaths)? Score { get; init; }

    public static (int, string) HealthOf(float share) =>
        (Maths.Round(share * 100), share switch { < Wounded => "#FF4747", < Fair => "#FF991F", < Good => "#FFDD33", _ => "#55EE66" });

    public string Write()
    {
        string begin = (IsMvp ? "[MVP] " : "") + State switch { PlayerState.KnockedOut => "K.O. ", PlayerState.Dead => "DEAD ", _ => "" };
        List<string> details = [];
        if (Ping is { } ping) details.Add(ping < 0 ? "-" : $"{ping}");
        if (Health is var (percent, color)) details.Add($"<color={color}>{percent}%</color>");
        if (Ammo is var (loaded, most)) details.Add($"{loaded}/{most}");
        if (Score is var (kills, deaths)) details.Add($"{kills}/{deaths}");
        return begin + SystemChat.EscapeRichText(Name) + (details.Count > 0 ? $" [{string.Join(" | ", details)}]" : "");
    }
}

/// <summary>A player's name, and what else the reader wants to know of him. Only what has changed is laid out again.</summary>
sealed class NametagVisual
{
    static readonly Vector2 edge = new(12, 6);

    readonly Image ground;
    readonly Label text;
    NametagContent? shown;

    public Box Box => ground.Box;
    /// <summary>Another one stands in its place.</summary>
    public bool GaveWay;

    public Color Color { set => text.Color = value; }

    public NametagVisual(Transform parent)
    {
        ground = Box.Make("Nametag", parent).At(0, 0, 0, 0).Owner.Add<Image>();
        (ground.Color, ground.TakesHits) = (Color.Black.WithAlpha(0.5f), false);
        text = LobbyKit.CreateText(ground.Transform, "", 0, 0, 0, 0, 15, bold: true, color: Color.White);
        (text.Verbatim, text.Shadow) = (true, 0.6f);
    }

    public void Show(in NametagContent content)
    {
        ground.Active = NametagSettings.Background;
        ground.Transform.LocalScale = new(NametagSettings.Scale);
        if (content == shown) return;
        shown = content;
        text.Text = content.Write();
        text.Box.Size = text.PreferredSize;
        ground.Box.Size = text.Box.Size + edge;
    }
}
