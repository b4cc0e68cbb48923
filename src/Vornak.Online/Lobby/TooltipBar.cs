using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>One line for a whole window. It says what the thing under the pointer is for, and grows upwards where that takes longer.</summary>
sealed class TooltipBar
{
    const float LeastHeight = 36;

    /// <summary>Over the window's dialogs too.</summary>
    const int Order = 550;

    public static readonly Color Warning = new(1, 0.45f, 0.3f);

    readonly List<Graphic> hits = [];
    Box bar = null!;
    Label text = null!;
    float x, bottom, width;

    public void Create(Transform parent, float x, float bottom, float width)
    {
        (this.x, this.bottom, this.width) = (x, bottom, width);
        Image image = LobbyKit.Shape(parent, "Tooltip", "hud/tooltip", null, new(0.075f, 0.071f, 0.086f, 0.96f), default, x, bottom, width, LeastHeight);
        image.TakesHits = false;
        image.Owner.Add<Canvas>().Order = Order;
        bar = image.Box;
        text = LobbyKit.CreateText(image.Transform, "", 0, 0, width - 40, LeastHeight, 12);
        text.Wrap = true;
        Hide();
    }

    /// <param name="element">Said of all below it too, unless that has a message of its own.</param>
    public void Add(Component element, string message, Color? color = null)
    {
        Tooltip tooltip = element.Owner.Add<Tooltip>();
        (tooltip.Message, tooltip.Color) = (message, color ?? Color.White);
    }

    /// <summary>Each frame: what was pointed at may have been scrolled away or removed. A finger points only while it is down.</summary>
    public void Refresh()
    {
        hits.Clear();
        if (!Touches.AreSupported) Pointer.FindHits(Mouse.Position, hits);
        else if (Touches.All is [Touch finger, ..]) Pointer.FindHits(finger.Position, hits);
        Tooltip? pointedAt = hits.Count > 0 ? hits[0].GetInParents<Tooltip>() : null;
        bar.Owner.Active = pointedAt != null;
        if (pointedAt == null || (text.Text, text.Color) == (pointedAt.Message, pointedAt.Color)) return;
        (text.Text, text.Color) = (pointedAt.Message, pointedAt.Color);
        float height = Math.Max(LeastHeight, text.HeightAt(width - 40) + 12);
        bar.At(x, bottom + height / 2, width, height);
        text.Box.Size = new(width - 40, height);
    }

    public void Hide() => bar.Owner.Active = false;

    sealed class Tooltip : Component
    {
        public string Message = "";
        public Color Color;
    }
}
