/*
 * Checks what the game sees of keys, mouse buttons, axes and aim when scripted real devices,
 * virtual keys, a virtual stick, touches and interface controls compete for them. A test sets
 * input through ScriptedInput or QVInput, runs frames of a sixtieth of a second, and reads the
 * result, often as a short string from Look or Watch. Input is static state shared by the whole
 * program, so frame counts and the order of calls matter, and some tests put back or remove what
 * they changed.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Input;
using Vornak.Player;

namespace Vornak.Tests.Input;

public sealed class QVInputTests
{
    static void Frames(int count = 1)
    {
        for (int i = 0; i < count; i++) Loop.RunFrame(1 / 60f);
    }

    /// <summary>What readers see of a key over the next frames: d(own), h(eld), u(p).</summary>
    static string Watch(Key key, int frames)
    {
        // The first look comes before any frame has run, so the result has one entry more than
        // frames: four frames give five entries.
        string seen = Look(key);
        for (int i = 0; i < frames; i++)
        {
            Frames();
            seen += " " + Look(key);
        }
        return seen;
    }

    /// <summary>
    /// Joins the letters of all that holds in the current frame, so "dh" is a fresh press, "du" a
    /// press that is already over, and "-" nothing at all.
    /// </summary>
    static string Look(Key key)
    {
        string seen = (QVInput.GetKeyDown(key) ? "d" : "") + (QVInput.GetKey(key) ? "h" : "") + (QVInput.GetKeyUp(key) ? "u" : "");
        return seen.Length == 0 ? "-" : seen;
    }

    [Fact]
    public void Virtual_keys_show_their_edges_in_the_next_frame()
    {
        QVInput.SetVirtualKey(Key.Space, true);
        Assert.Equal("- dh h h h", Watch(Key.Space, 4));
        // Pressing a key that is already held makes no second down edge.
        QVInput.SetVirtualKey(Key.Space, true);
        Assert.Equal("h h", Watch(Key.Space, 1));
        // A release ends the hold at once, while its up edge waits for the next frame.
        QVInput.SetVirtualKey(Key.Space, false);
        Assert.Equal("- u -", Watch(Key.Space, 2));
        // Both calls fall between two frames. The press is not lost: the next frame shows both
        // edges, but never a hold.
        QVInput.SetVirtualKey(Key.Space, true);
        QVInput.SetVirtualKey(Key.Space, false);
        Assert.Equal("- du -", Watch(Key.Space, 2));
        QVInput.PulseVirtualKey(Key.R, 2);
        Assert.Equal("- dh - u -", Watch(Key.R, 4));
        Assert.False(QVInput.GetMouseButton(5));
    }

    [Fact]
    public void Real_and_virtual_keys_are_alike_to_the_game_and_a_filter_hides_both()
    {
        // The filter is static, so the one in place is remembered here and put back at the end for
        // later tests.
        Func<Key, bool> plain = QVInput.KeyFilter.Call;
        ScriptedInput.Hold(Key.E);
        Frames();
        Assert.Equal("dh", Look(Key.E));
        // The filter answers true for a key that is to be hidden. IsVirtualKeyHeld does not ask
        // it, and so still reports the key.
        QVInput.KeyFilter.Wrap(static _ => static key => key == Key.E);
        QVInput.SetVirtualKey(Key.E, true);
        Assert.Equal("- -", Watch(Key.E, 1));
        Assert.True(QVInput.IsVirtualKeyHeld(Key.E));
        // A filter that throws hides nothing. The "d" is that of the virtual press, which arrived
        // in the frame just run; the real key was down before it.
        QVInput.KeyFilter.Wrap(static _ => static _ => throw new InvalidOperationException());
        Assert.Equal("dh h", Watch(Key.E, 1));
        QVInput.KeyFilter.Wrap(_ => plain);
    }

    [Fact]
    public void What_is_typed_into_a_field_means_nothing_to_the_game()
    {
        InputField name = new SceneObject("Name").Add<InputField>();
        name.Focus();
        ScriptedInput.Type("w");
        ScriptedInput.Hold(Key.W);
        Frames();
        Assert.Equal(("w", "-"), (name.Text, Look(Key.W)));
        // Return ends the typing, yet is still hidden in the frame in which it does so. W was held
        // all along, so a frame later it comes back as "h", without a down edge.
        ScriptedInput.Tap(Key.Return);
        Frames();
        Assert.Equal((false, "-"), (name.IsFocused, Look(Key.Return)));
        Frames();
        Assert.Equal("h", Look(Key.W));
        name.Focus();
        // A click beside the field takes its focus and reaches the game in the same frame, while W
        // stays hidden for that frame.
        ScriptedInput.Hold(Key.Mouse0);
        Frames();
        Assert.Equal((false, "-", "dh"), (name.IsFocused, Look(Key.W), Look(Key.Mouse0)));
    }

    [Fact]
    public void A_finger_on_a_control_hides_the_real_mouse_buttons_for_a_while_longer()
    {
        ScriptedInput.Hold(Key.Mouse0);
        QVInput.BeginUiPointer(3);
        Frames(30);
        Assert.False(QVInput.GetMouseButton(0));
        // Only the real button is hidden by the finger; a virtual press of the same button gets
        // through.
        QVInput.SetVirtualKey(Key.Mouse0, true);
        Frames();
        Assert.True(QVInput.GetMouseButton(0));
        QVInput.SetVirtualKey(Key.Mouse0, false);
        QVInput.EndUiPointer(3);
        // Fourteen frames are about 0.23 seconds and seventeen about 0.28, so the real button must
        // come back between these two times.
        Frames(14);
        Assert.False(QVInput.GetMouseButton(0));
        Frames(3);
        Assert.True(QVInput.GetMouseButton(0));
    }

    /// <summary>
    /// A lean longer than 1 is cut to length 1: (3, 4) has length 5 and gives (0.6, 0.8). A shorter
    /// one stays as it is. A key counts as pressed from a lean of 0.25 on its axis, so -0.24
    /// presses no A while -0.25 presses S. Names of axes may be in any case.
    /// </summary>
    [Theory]
    [InlineData(0.2f, 0.9f, 0.2f, 0.9f, "W")]
    [InlineData(3, 4, 0.6f, 0.8f, "DW")]
    [InlineData(-0.24f, -0.25f, -0.24f, -0.25f, "S")]
    public void The_move_stick_presses_keys_and_gives_its_lean(float x, float y, float movedX, float movedY, string keys)
    {
        QVInput.SetVirtualMove(x, y);
        Assert.Equal(movedX, QVInput.GetAxisRaw("horizontal"), 0.0001f);
        Assert.Equal(movedY, QVInput.GetAxisRaw("Vertical"), 0.0001f);
        Assert.Equal(keys, string.Concat(new[] { Key.A, Key.D, Key.S, Key.W }.Where(QVInput.IsVirtualKeyHeld)));
    }

    [Fact]
    public void Keys_move_where_no_stick_does()
    {
        ScriptedInput.Hold(Key.A);
        Frames(10);
        Assert.Equal((-1, 0), (QVInput.GetAxisRaw("Horizontal"), QVInput.GetAxisRaw("no such axis")));
        ScriptedInput.Release(Key.A);
        Frames();
        // The way back to the middle takes time.
        Assert.InRange(QVInput.GetAxis("Horizontal"), -1, -0.01f);
    }

    [Fact]
    public void A_touch_aims_until_the_mouse_is_moved()
    {
        // The mouse rests at a known place first, because only a change of its position takes the
        // aim back from the touch. One pixel is enough, and until then the aim stays where the
        // finger was lifted. A touch beyond the window is held to its edge, here 5000 to the
        // window's height.
        ScriptedInput.Point(new(100, 100));
        ScriptedInput.Touch(0, new(300, 5000));
        Frames();
        Assert.Equal(new Vector2(300, GameWindow.Size.Y), QVInput.mousePosition);
        ScriptedInput.Lift(0);
        Frames(2);
        Assert.Equal(300, QVInput.mousePosition.X);
        ScriptedInput.Point(new(101, 100));
        Frames();
        Assert.Equal(new(101, 100), QVInput.mousePosition);
    }

    [Fact]
    public void A_finger_on_the_interface_neither_aims_nor_clicks()
    {
        Canvas canvas = new SceneObject("Canvas").Add<Canvas>();
        Box.Make("left half", canvas.Transform).Fill().Owner.Add<Image>().Box.AnchorMax = new(0.5f, 1);
        Frames();
        // The same finger goes from free space onto the image and off again. While it is on the
        // image the aim stays at 1000 and the held button is hidden; at 900 both work again.
        ScriptedInput.Touch(0, new(1000, 50));
        Frames();
        ScriptedInput.Touch(0, new(100, 50));
        ScriptedInput.Hold(Key.Mouse0);
        Frames();
        Assert.Equal((1000, false), (QVInput.mousePosition.X, QVInput.GetMouseButton(0)));
        ScriptedInput.Touch(0, new(900, 50));
        Frames();
        Assert.Equal((900, true), (QVInput.mousePosition.X, QVInput.GetMouseButton(0)));
        canvas.Owner.RemoveNow();
    }

    [Fact]
    public void A_tap_chooses_a_body_while_the_own_one_is_dead()
    {
        SceneObject level = new("level") { Active = false };
        GameManager.main = level.Add<GameManager>();
        PlayerScript.player = level.Add<PlayerScript>();
        BodyScript body = PlayerScript.player.bodyScript = level.Add<BodyScript>();
        foreach (bool alive in new[] { true, false })
        {
            body.isAlive = alive;
            ScriptedInput.Touch(0, new(10, 10));
            // A down edge lasts one frame, so the number of frames before the check matters. The
            // five frames after the lift let this tap pass before the next round begins.
            Frames(2);
            Assert.Equal(!alive, QVInput.GetMouseButtonDown(0));
            ScriptedInput.Lift(0);
            Frames(5);
        }
        level.RemoveNow();
    }

    [Fact]
    public void Without_focus_nothing_stays_pressed()
    {
        QVInput.SetVirtualMove(1, 0);
        QVInput.BeginUiPointer(1);
        Frames(2);
        // Losing focus lets go of the D that the stick held, centres the stick and forgets the
        // finger. The game still gets an up edge, so that nothing waits for it in vain.
        Notices.Tell(static c => c.FocusChanged(false));
        Assert.Equal("- u -", Watch(Key.D, 2));
        Assert.Equal((Vector2.Zero, false), (QVInput.VirtualMove, QVInput.IsUiPointer(1)));
    }
}
