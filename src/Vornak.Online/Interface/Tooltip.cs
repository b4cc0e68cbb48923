using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>What is said of an element and all below it while the mouse is there.</summary>
sealed class Tooltip : Component
{
    public string Text = "";
    public Color Color = Color.White;

    public static void Add(Component element, string text, Color? color = null)
    {
        Tooltip tooltip = element.Owner.Add<Tooltip>();
        (tooltip.Text, tooltip.Color) = (text, color ?? Color.White);
    }
}

/// <summary>Says it at the lower edge of a window. It grows upwards with long texts, over all that the window shows.</summary>
sealed class TooltipBar : Component
{
    const float LeastHeight = 36, Edge = 20;

    /// <summary>Found anew in each frame: what is pointed at may have been scrolled away or removed.</summary>
    readonly List<Graphic> hits = [];
    Label label = null!;

    /// <param name="bottom">Of the bar.</param>
    public static void Create(Transform window, float bottom, float width, int order)
    {
        Box bar = Box.Make("Tooltip", window).Pin(new(0.5f, 0), default, new(width, LeastHeight));
        (bar.Anchor, bar.AnchoredPosition) = (new(0.5f), new(0, bottom));
        Image ground = LobbyKit.Shape(bar.Transform, "Ground", "hud/tooltip", null, LobbyKit.Panel.WithAlpha(0.96f), default, 0, 0, 0, 0);
        ground.Box.Fill();
        ground.TakesHits = false;
        ground.Owner.Add<Canvas>().Order = order;
        TooltipBar shown = bar.Owner.Add<TooltipBar>();
        shown.label = LobbyKit.CreateText(ground.Transform, "", 0, 0, width - 2 * Edge, LeastHeight, 12);
        shown.label.Wrap = true;
    }

    protected override void Frame()
    {
        Pointer.FindHits(Mouse.Position, hits);
        Tooltip? pointedAt = hits.Count > 0 ? hits[0].GetInParents<Tooltip>() : null;
        label.Transform.Parent!.Owner.Active = pointedAt != null;
        if (pointedAt == null || label.Text == pointedAt.Text && label.Color == pointedAt.Color) return;
        (label.Text, label.Color) = (pointedAt.Text, pointedAt.Color);
        Box bar = Get<Box>()!;
        bar.Size = bar.Size with { Y = Math.Max(LeastHeight, label.HeightAt(label.Box.Size.X) + 12) };
        label.Box.Size = label.Box.Size with { Y = bar.Size.Y };
    }
}
