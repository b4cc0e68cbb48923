/*
 * Checks how boxes turn anchored positions in canvas units into window pixels, through changes of
 * window size and parent and through copying. The constructor opens a scene with one canvas at
 * 1920 by 1080, where a unit is a pixel. Tests that change GameWindow.Size run a frame before they
 * look, as the canvas takes its new scale there.
 */
using System.Numerics;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Interface;

public sealed class BoxTests
{
    readonly Canvas canvas;

    public BoxTests()
    {
        GameWindow.Size = new(1920, 1080);
        SceneList.Open("boxes", static _ => { });
        canvas = new SceneObject("Canvas").Add<Canvas>();
    }

    static void Near(Vector2 expected, Vector2 actual) =>
        Assert.True(Vector2.Distance(expected, actual) < 0.01f, $"expected {expected}, not {actual}");

    /// <summary>
    /// The scale is measured against 1920 by 1080. For 1920 by 540 the ratios are 1 and 0.5:
    /// HalfAndHalf takes their geometric mean, the root of 0.5 or 0.70711, Height takes 0.5 and One
    /// ignores both.
    /// </summary>
    [Theory]
    [InlineData(CanvasScaling.HalfAndHalf, 1280, 720, 0.66667f)]
    [InlineData(CanvasScaling.HalfAndHalf, 1920, 540, 0.70711f)]
    [InlineData(CanvasScaling.Height, 1920, 540, 0.5f)]
    [InlineData(CanvasScaling.One, 1920, 540, 1)]
    public void A_canvas_covers_the_window_at_its_scale(CanvasScaling scaling, float width, float height, float scale)
    {
        canvas.Scaling = scaling;
        GameWindow.Size = new(width, height);
        Loop.RunFrame(0.01f);

        Assert.Equal(scale, canvas.ScaleFactor, 0.0001f);
        Near(new(width, height), canvas.Transform.PointToWorld(canvas.Box.Area.Max));
        Near(Vector2.Zero, canvas.Transform.PointToWorld(canvas.Box.Area.Min));
    }

    [Fact]
    public void Elements_keep_their_corner_when_the_window_changes()
    {
        Box panel = Box.Make("panel", canvas.Transform).Fill(new(100, 50, 100, 50));
        // The panel's lower right corner is (1820, 50), and the offset (-20, 10) leads to (1800,
        // 60). At half the scale that is (900, 30).
        Box corner = Box.Make("corner", panel.Transform).Pin(new(1, 0), new(-20, 10), new(40, 30));
        Near(new(1800, 60), corner.Transform.Position);

        GameWindow.Size = new(960, 540);
        Loop.RunFrame(0.01f);
        Near(new(900, 30), corner.Transform.Position);
        Near(new(1720, 980), panel.Area.Size);
        Assert.Equal(new(-20, 10), corner.AnchoredPosition);
    }

    [Fact]
    public void Pixels_and_anchored_positions_are_two_views_of_one_place()
    {
        GameWindow.Size = new(960, 540);
        Loop.RunFrame(0.01f);
        Box cross = Box.Make("cross", canvas.Transform);
        cross.Transform.Position = new(700, 300);
        Near(new((700 - 480) * 2, (300 - 270) * 2), cross.AnchoredPosition);

        // A change of parent leaves it where it is on the screen.
        Box other = Box.Make("other", canvas.Transform).Pin(Vector2.Zero, new(60, 60), new(200, 200));
        cross.Transform.Parent = other.Transform;
        Near(new(700, 300), cross.Transform.Position);
        // The centre of other is at 60 + 100 = 160 units, which at scale 0.5 is pixel 80.
        cross.AnchoredPosition = Vector2.Zero;
        Near(new(80, 80), cross.Transform.Position);
    }

    [Fact]
    public void A_copy_stands_at_the_same_place_in_its_parent()
    {
        Box original = Box.Make("row", canvas.Transform).Pin(new(0, 1), new(30, -40), new(200, 50));
        Box other = Box.Make("other", canvas.Transform).Pin(Vector2.Zero, new(60, 60), new(400, 400));
        // A copy keeps the offset from its parent's corner and not the place on the screen, unlike
        // a change of parent.
        Box copy = original.Owner.Copy(other.Transform).Get<Box>()!;
        Assert.Equal((new Vector2(30, -40), new Vector2(200, 50)), (copy.AnchoredPosition, copy.Area.Size));
        Near(new(60 + 30, 60 + 400 - 40), copy.Transform.Position);
    }
}
