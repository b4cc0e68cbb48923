using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>
/// The canvas of all that a lobby shows in play: places and sizes are units of a 1920 × 1080 window. It lies over the game and below
/// the loading and error screens.
/// </summary>
public sealed class MultiplayerHudUi : Component
{
    const int Order = 30500;

    public Canvas Canvas { get; private set; } = null!;

    protected override void Created()
    {
        Canvas = new SceneObject("Multiplayer Hud", Transform).Add<Canvas>();
        Canvas.Order = Order;
        Canvas.Owner.Active = false;
    }

    /// <summary>A text in a corner or at an edge, such as (0.5, 1) for the middle of the upper one. What players wrote in it must have been escaped.</summary>
    public Label CreateText(Vector2 corner, Vector2 at, Vector2 size, float fontSize, HorizontalAlignment alignment, bool bold = false)
    {
        Label label = LobbyKit.CreateText(Canvas.Transform, "", 0, 0, size.X, size.Y, fontSize, alignment, bold, Engine.Graphics.Color.White);
        label.Box.Pin(corner, at, size);
        label.Shadow = 0.6f;
        return label;
    }

    /// <summary>
    /// Puts an element that is pinned to the middle over a place in the world. Asked in <see cref="Canvas.WillAllBeDrawn"/>, when bodies
    /// and camera stand where they will be seen, it keeps its distance to them.
    /// </summary>
    public void PlaceOver(Box element, Vector2 world)
    {
        if (Camera.Main is { } camera) element.AnchoredPosition = Canvas.Transform.PointToLocal(camera.WorldToScreen(world));
    }
}
