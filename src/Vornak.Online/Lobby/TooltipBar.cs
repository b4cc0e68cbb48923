using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>One line for a whole window. It says what the thing under the pointer is for, and grows upwards where that takes longer.</summary>
sealed class TooltipBar
{
    const float Width = 1250, LeastHeight = 36, Bottom = -444;

    /// <summary>Over the window's dialogs too.</summary>
    const int Order = 550;

    public static readonly Color Warning = new(1, 0.45f, 0.3f);

    Box bar = null!;
    Label text = null!;

    public void Create(Transform parent)
    {
        Image image = LobbyKit.Shape(parent, "Tooltip", "hud/tooltip", null, new(0.075f, 0.071f, 0.086f, 0.96f), default, 0, Bottom, Width, LeastHeight);
        image.TakesHits = false;
        image.Owner.Add<Canvas>().Order = Order;
        bar = image.Box;
        text = LobbyKit.CreateText(image.Transform, "", 0, 0, Width - 40, LeastHeight, 12);
        text.Wrap = true;
        Hide();
    }

    /// <param name="control">The one under the pointer, not a row that holds it.</param>
    public void Add(Component control, string message, Color? color = null)
    {
        Tooltip tooltip = control.Owner.Add<Tooltip>();
        (tooltip.Bar, tooltip.Message, tooltip.Color) = (this, message, color ?? Color.White);
    }

    public void Show(string message, Color color)
    {
        (text.Text, text.Color) = (message, color);
        float height = Math.Max(LeastHeight, text.HeightAt(Width - 40) + 12);
        bar.At(0, Bottom + height / 2, Width, height);
        text.Box.Size = new(Width - 40, height);
        bar.Owner.Active = true;
    }

    public void Hide() => bar.Owner.Active = false;

    sealed class Tooltip : PointerTarget
    {
        public TooltipBar Bar = null!;
        public string Message = "";
        public Color Color;
        bool isShown;

        protected override void PointerEntered(PointerEvent e)
        {
            Bar.Show(Message, Color);
            isShown = true;
        }

        protected override void PointerLeft(PointerEvent e) => Disabled();

        /// <summary>A row may go while the pointer is over it.</summary>
        protected override void Disabled()
        {
            if (isShown) Bar.Hide();
            isShown = false;
        }
    }
}
