using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>Large words over the whole picture, also over a loading screen that fades, below the chat and warnings of the host alone. The level's end takes them along.</summary>
public sealed class ScreenMessageOverlay
{
    internal const int Order = 31100;

    Canvas? canvas;
    Image shade = null!;
    Label text = null!;

    /// <param name="opacity">Of the shade behind them, 0 to 1.</param>
    /// <param name="position">From the middle of a window of 1920 × 1080.</param>
    public void Show(string message, float opacity, Vector2 position = default, float fontSize = 48)
    {
        if (canvas == null) Build();
        canvas!.Owner.Active = true;
        shade.Color = Color.Black.WithAlpha(Maths.Clamp01(opacity));
        (text.Text, text.FontSize) = (message, fontSize);
        text.Box.At(position.X, position.Y, 1600, 600);
    }

    public void Hide()
    {
        if (canvas != null) canvas.Owner.Active = false;
    }

    void Build()
    {
        canvas = new SceneObject("Screen message").Add<Canvas>();
        canvas.Order = Order;
        shade = Box.Make("Shade", canvas.Transform).Fill().Owner.Add<Image>();
        shade.TakesHits = false;
        text = LobbyKit.CreateText(shade.Transform, "", 0, 0, 1600, 600, 48, color: Color.White);
        text.Wrap = true;
    }
}
