using Vornak.Engine.Interface;

namespace Vornak.Player;

/// <summary>Keeps text readable in small windows: below 1080 lines the canvas shrinks less than the window.</summary>
public sealed class CanvasResFix : Component
{
    static readonly Vector2 reference = new(1920, 1080);

    /// <summary>How high the window was when the canvas was last fitted.</summary>
    public float height;

    protected override void Started() => UpdateScale();

    protected override void Frame()
    {
        if (height != GameWindow.Size.Y) UpdateScale();
    }

    public void UpdateScale()
    {
        height = GameWindow.Size.Y;
        float lines = Math.Min(1, height / reference.Y);
        Canvas canvas = Get<Canvas>()!;
        canvas.Scaling = CanvasScaling.HalfAndHalf;
        canvas.ReferenceSize = reference * Maths.Lerp(0.8f, 1, lines);
    }
}
