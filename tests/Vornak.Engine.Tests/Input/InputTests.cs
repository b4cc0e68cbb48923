/*
 * Checks how scripted keys, pointer, wheel and text show up in Keyboard, Axes, Mouse and Touches,
 * frame by frame. What is given to ScriptedInput becomes visible with the next NextFrame, so the
 * tests queue input first, run a frame and then look. This state is static and carries on from
 * frame to frame, so the order of the steps matters.
 */
using System.Numerics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Input;

public sealed class InputTests
{
    /// <summary>
    /// The flags come in the order down, held, up with a space behind each, so a key without any
    /// gives an empty string.
    /// </summary>
    static string Look(Key key) =>
        (Keyboard.WentDown(key) ? "down " : "") + (Keyboard.Held(key) ? "held " : "") + (Keyboard.WentUp(key) ? "up " : "");

    static void NextFrame() => Loop.RunFrame(1 / 60f);

    [Fact]
    public void A_press_shows_its_edges_for_one_frame_each_even_within_one()
    {
        ScriptedInput.Hold(Key.E);
        Assert.Equal("", Look(Key.E));
        NextFrame();
        Assert.Equal("down held ", Look(Key.E));
        Assert.True(Keyboard.AnyWentDown);
        NextFrame();
        Assert.Equal("held ", Look(Key.E));
        Assert.False(Keyboard.AnyWentDown);
        ScriptedInput.Release(Key.E);
        NextFrame();
        Assert.Equal("up ", Look(Key.E));

        // Press and release fall into one frame: both edges show together and the key does not
        // count as held.
        ScriptedInput.Tap(Key.Mouse0);
        NextFrame();
        Assert.Equal("down up ", Look(Key.Mouse0));
        NextFrame();
        Assert.Equal("", Look(Key.Mouse0));
        // Key numbers far out of range read as not pressed and do not throw.
        Assert.Equal("", Look((Key)(-2)) + Look((Key)5000));
    }

    [Fact]
    public void Axes_follow_either_pair_of_keys_and_smooth_ones_take_their_time()
    {
        ScriptedInput.Hold(Key.LeftArrow);
        ScriptedInput.Hold(Key.W);
        NextFrame();
        Assert.Equal((-1, 1), (Axes.Raw("Horizontal"), Axes.Raw("Vertical")));
        Assert.InRange(Axes.Smooth("Horizontal"), -0.1f, -0.01f);
        for (int i = 0; i < 30; i++) NextFrame();
        Assert.Equal(-1, Axes.Smooth("Horizontal"));
        // LeftArrow is still down, so -1 and +1 cancel out.
        ScriptedInput.Hold(Key.D);
        NextFrame();
        Assert.Equal(0, Axes.Raw("Horizontal"));
        Assert.Throws<ArgumentException>(() => Axes.Raw("Mouse X"));
    }

    [Fact]
    public void The_mouse_can_stand_in_for_a_finger()
    {
        Touches.Source = new MouseFinger();
        Touches.ActAsMouse = false;
        string Next()
        {
            NextFrame();
            return string.Join(", ", Touches.All.ToArray().Select(static t => $"{t.Finger} {t.Phase} {t.Position.X}"));
        }

        ScriptedInput.Point(new(5, 5));
        ScriptedInput.Hold(Key.Mouse0);
        Assert.Equal("0 Began 5", Next());
        Assert.False(Keyboard.Held(Key.Mouse0));
        Assert.Equal("0 Stationary 5", Next());
        ScriptedInput.Point(new(9, 5));
        Assert.Equal("0 Moved 9", Next());
        ScriptedInput.Release(Key.Mouse0);
        Assert.Equal("0 Ended 9", Next());
        // For a finger the tap is stretched over two frames, Began and then Ended, unlike the tap
        // of a key.
        ScriptedInput.Tap(Key.Mouse0);
        Assert.Equal("0 Began 9", Next());
        Assert.Equal("0 Ended 9", Next());
        Assert.Equal("", Next());
    }

    [Fact]
    public void Wheel_and_typed_text_last_one_frame()
    {
        ScriptedInput.TurnWheel(1);
        ScriptedInput.TurnWheel(1);
        ScriptedInput.Type("ß");
        NextFrame();
        Assert.Equal((new Vector2(0, 2), "ß"), (Mouse.Wheel, Keyboard.Typed));
        NextFrame();
        Assert.Equal((Vector2.Zero, ""), (Mouse.Wheel, Keyboard.Typed));
    }
}
