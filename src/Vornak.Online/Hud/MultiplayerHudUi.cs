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

    /// <summary>All but the chat. Only who plays in a lobby sees it: large windows hide it.</summary>
    public Box Play { get; private set; } = null!;

    /// <summary>Below all else: what stands over players. The results of a mission and the pause menu hide it.</summary>
    public Box OverWorld { get; private set; } = null!;

    protected override void Created()
    {
        Canvas = new SceneObject("Multiplayer Hud", Transform).Add<Canvas>();
        Canvas.Order = Order;
        Play = Box.Make("Play", Canvas.Transform).Fill();
        OverWorld = Box.Make("Over the world", Play.Transform).Fill();
        Canvas.Owner.Active = false;
    }

    /// <summary>A text in a corner or at an edge, such as (0.5, 1) for the middle of the upper one. What players wrote in it must have been escaped.</summary>
    public Label CreateText(Vector2 corner, Vector2 at, Vector2 size, float fontSize, HorizontalAlignment alignment, bool bold = false)
    {
        Label label = LobbyKit.CreateText(Play.Transform, "", 0, 0, size.X, size.Y, fontSize, alignment, bold, Engine.Graphics.Color.White);
        label.Box.Pin(corner, at, size);
        label.Shadow = 0.6f;
        return label;
    }

    /// <summary>
    /// Puts an element that is pinned to the middle over a place in the world, and so many pixels higher. Asked in
    /// <see cref="Canvas.WillAllBeDrawn"/>, when bodies and camera stand where they will be seen, it keeps its distance to them.
    /// </summary>
    public void PlaceOver(Box element, Vector2 world, float higher = 0)
    {
        if (Camera.Main is { } camera) PlaceAt(element, camera.WorldToScreen(world) + new Vector2(0, higher));
    }

    public void PlaceAt(Box element, Vector2 screen) => element.AnchoredPosition = Canvas.Transform.PointToLocal(screen);

    /// <summary>What would be cut off at the edge of the window is moved inwards.</summary>
    public void KeepInPicture(Box element)
    {
        Bounds shown = element.Area.Transform(element.Transform.Matrix);
        Vector2 inwards = Vector2.Max(Vector2.Zero, -shown.Min) - Vector2.Max(Vector2.Zero, shown.Max - GameWindow.Size);
        element.AnchoredPosition += inwards / Canvas.ScaleFactor;
    }

    public static bool IsInPicture(Vector2 world) =>
        Camera.Main is { } camera && new Bounds(Vector2.Zero, Vector2.One).Contains(camera.WorldToView(world));
}
