using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>Whether the player has one, or wants to try what it shows.</summary>
public static class TouchScreen
{
    public static bool IsUsed => Device.IsMobile || Touches.AreSupported || Settings.GetInt("vornak_force_mobile_ui") != 0;
}

/// <summary>Keeps its box on the part of the screen that neither a notch nor round corners take.</summary>
public sealed class SafeArea : Component
{
    protected override void Created() => Fit();
    protected override void Frame() => Fit();

    void Fit()
    {
        Bounds free = Device.SafeArea ?? new(Vector2.Zero, GameWindow.Size);
        Box box = Get<Box>()!;
        (box.AnchorMin, box.AnchorMax, box.Size) = (free.Min / GameWindow.Size, free.Max / GameWindow.Size, Vector2.Zero);
    }
}
