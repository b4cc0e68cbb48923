/*
 * Drives buttons, toggles, sliders, scroll views and input fields with scripted pointer, keys and
 * text, and checks the events they raise and the state they end in. Make builds a control from a
 * template and runs a frame before it is used. Click, Drag and Strike then queue input and run the
 * frames in which the controls see it. Input, time scale, clipboard and focus are static, so a
 * change to them lasts into the next steps.
 */
using System.Numerics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Interface;

/// <summary>All by hand: the window has one pixel for each canvas unit.</summary>
public sealed class ControlTests
{
    readonly Canvas canvas;

    public ControlTests()
    {
        GameWindow.Size = new(1920, 1080);
        SceneList.Open("controls", static _ => { });
        canvas = new SceneObject("Canvas").Add<Canvas>();
    }

    /// <summary>
    /// Puts the control's lower left corner at lowerLeft in its parent and keeps the template's
    /// size, so tests can reckon in plain coordinates. The template must have a T, as the result of
    /// the lookup is taken as not null.
    /// </summary>
    T Make<T>(string template, Vector2 lowerLeft, Transform? parent = null) where T : Component
    {
        SceneObject made = Template.Named("Interface/" + template).Create(parent ?? canvas.Transform);
        made.Get<Box>()!.Pin(Vector2.Zero, lowerLeft, made.Get<Box>()!.Size);
        Loop.RunFrame(0.01f);
        return made.Get<T>()!;
    }

    static void Click(float x, float y)
    {
        ScriptedInput.Click(new(x, y));
        Loop.RunFrame(0.01f);
    }

    static void Drag(Vector2 from, Vector2 to)
    {
        ScriptedInput.Point(from);
        ScriptedInput.Hold(Key.Mouse0);
        Loop.RunFrame(0.01f);
        ScriptedInput.Point(to);
        Loop.RunFrame(0.01f);
        ScriptedInput.Release(Key.Mouse0);
        Loop.RunFrame(0.01f);
    }

    /// <summary>
    /// All keys are down together in one frame and let go in the next, which makes a chord such as
    /// Shift and LeftArrow.
    /// </summary>
    static void Strike(params Key[] keys)
    {
        foreach (Key key in keys) ScriptedInput.Hold(key);
        Loop.RunFrame(0.01f);
        foreach (Key key in keys) ScriptedInput.Release(key);
        Loop.RunFrame(0.01f);
    }

    [Fact]
    public void Only_the_topmost_button_under_the_pointer_is_clicked()
    {
        List<string> clicked = [];
        Button below = Make<Button>("Button", new(100, 100)), above = Make<Button>("Button", new(200, 100));
        below.Clicked.Add(() => clicked.Add("below"));
        above.Clicked.Add(() => clicked.Add("above"));

        Click(150, 120);
        Click(250, 120);
        Assert.Equal(["below", "above"], clicked);

        // A press that leaves the button is no click; neither is one on a button that is off.
        Drag(new(150, 120), new(150, 500));
        below.Interactive = false;
        Click(150, 120);
        above.Owner.Active = false;
        Click(250, 120);
        Assert.Equal(2, clicked.Count);

        // In a long frame the pointer is elsewhere before anybody sees that the button was let go.
        ScriptedInput.Point(new(150, 120));
        ScriptedInput.Hold(Key.Mouse0);
        below.Interactive = true;
        Loop.RunFrame(0.01f);
        ScriptedInput.Release(Key.Mouse0);
        ScriptedInput.Point(new(150, 500));
        Loop.RunFrame(0.01f);
        // In order of time the list reads below, above, below; sorting leaves a check of how often
        // each was clicked.
        Assert.Equal(["above", "below", "below"], clicked.Order());
        clicked.Remove("below");
        below.Interactive = false;

        // A later canvas lies above all of it.
        Canvas cover = new SceneObject("Cover").Add<Canvas>();
        // Even a fully transparent image catches the pointer.
        Box.Make("sheet", cover.Transform).Fill().Owner.Add<Image>().Color = new(0, 0, 0, 0);
        below.Interactive = true;
        Click(150, 120);
        Assert.Equal(2, clicked.Count);
        // With the lower Order the cover goes beneath the first canvas, and the click reaches the
        // button.
        cover.Order = -1;
        Click(150, 120);
        Assert.Equal(3, clicked.Count);
        Assert.True(Pointer.IsOverInterface);
    }

    sealed class Player : Component
    {
        public bool SawPress, AskedToo;
        /// <summary>
        /// Becomes true in the first Frame that runs after Fire(3), and stays so.
        /// </summary>
        protected internal override void Frame() => AskedToo |= SawPress;
        /// <summary>
        /// Found by its name through Operation; the comparison with 3 shows that Number arrives
        /// too.
        /// </summary>
        void Fire(int number) => SawPress = number == 3;
    }

    [Fact]
    public void A_press_is_known_before_the_game_works_on_the_frame()
    {
        Player player = new SceneObject("player").Add<Player>();
        Button button = Make<Button>("Button", new(100, 100));
        button.Clicked.Calls.Add(new() { Target = player.Owner, Operation = "Fire", Number = 3 });
        // The click must arrive even while time stands still. Click runs a single frame, so
        // AskedToo needs the call to come before Player.Frame within it.
        Time.Scale = 0;
        Click(150, 120);
        Time.Scale = 1;
        Assert.True(player.AskedToo);
    }

    [Fact]
    public void A_copied_control_keeps_what_content_set_but_not_what_code_added()
    {
        Player player = new SceneObject("player").Add<Player>();
        int heard = 0;
        Toggle toggle = Make<Toggle>("Toggle", new(100, 100));
        toggle.Changed.Calls.Add(new() { Target = player.Owner, Operation = "Fire", Number = 3 });
        toggle.Changed.Add(() => heard++);
        // The copy takes over the entries in Calls but not the delegate given to Add, so switching
        // it on sets SawPress and leaves heard at 0.
        Toggle copy = toggle.Owner.Copy(canvas.Transform).Get<Toggle>()!;
        copy.Get<Box>()!.AnchoredPosition = new(500, 100);
        copy.IsOn = true;
        Assert.Equal((true, 0), (player.SawPress, heard));

        toggle.SetQuietly(true);
        Assert.Equal((true, 0), (toggle.IsOn, heard));
        Click(110, 110);
        Assert.Equal((false, 1), (toggle.IsOn, heard));
    }

    [Fact]
    public void A_slider_follows_the_pointer_in_its_steps()
    {
        Slider slider = Make<Slider>("Slider", new(100, 100));
        (slider.Least, slider.Most, slider.WholeNumbers) = (4, 30, true);
        List<float> values = [];
        slider.Changed.Add(values.Add);
        // The slider is 260 wide, so its middle gives 4 + 26 / 2 = 17. The drag starts there
        // without a change and then stops at 30, however far the pointer goes. Setting 99 ends at
        // 30 again and raises nothing.
        Click(100 + 260 / 2, 110);
        Drag(new(100 + 260 / 2, 110), new(900, 300));
        slider.Value = 99;
        Assert.Equal([17, 30], values);

        // In a single long frame the slider is let go and something to its left is clicked.
        ScriptedInput.Hold(Key.Mouse0);
        ScriptedInput.Point(new(300, 110));
        Loop.RunFrame(0.01f);
        values.Clear();
        // Had the slider still followed the pointer to 20, it would have reported its least value.
        ScriptedInput.Release(Key.Mouse0);
        Click(20, 110);
        Assert.Empty(values);
    }

    [Fact]
    public void A_list_is_moved_by_wheel_and_drag_and_hides_what_lies_outside()
    {
        ScrollView view = Make<ScrollView>("ScrollView", new(100, 100));
        Button last = Make<Button>("Button", Vector2.Zero, view.Content!.Transform);
        int clicked = 0;
        last.Clicked.Add(() => clicked++);

        // 600 units of content in a view of 300: the button lies 300 below the view.
        Click(150, -280 + 100);
        Click(150, 120);
        Assert.Equal(0, clicked);
        ScriptedInput.TurnWheel(-100);
        Loop.RunFrame(0.01f);
        Click(150, 120);
        Assert.Equal((1, 0), (clicked, view.Position));

        // A drag that starts on the button moves the list and is no click.
        Drag(new(150, 120), new(150, 20));
        Drag(new(150, 120), new(150, 140));
        Assert.Equal(1, clicked);
        Assert.Equal(300 - 100 + 20, view.Scrolled, 0.1f);
    }

    [Fact]
    public void A_field_is_edited_with_the_usual_keys()
    {
        InputField field = Make<InputField>("Input", new(100, 100));
        List<string> ended = [];
        field.Ended.Add(ended.Add);
        ScriptedInput.Type("nobody listens");
        Loop.RunFrame(0.01f);
        Click(150, 120);
        ScriptedInput.Type("hello w0rld");
        Loop.RunFrame(0.01f);
        // The caret goes before the d, two steps with Shift select "rl", and the cut keeps it for
        // pasting at the start. Delete then takes the h and Backspace the d at the end.
        Strike(Key.LeftArrow);
        Strike(Key.LeftShift, Key.LeftArrow);
        Strike(Key.LeftShift, Key.LeftArrow);
        Strike(Key.LeftControl, Key.X);
        Assert.Equal("hello w0d", field.Text);
        Strike(Key.Home);
        Strike(Key.LeftControl, Key.V);
        Strike(Key.Delete);
        Strike(Key.End);
        Strike(Key.Backspace);
        Assert.Equal("rlello w0", field.Text);
        Assert.Equal(field, InputField.Focused);
        Strike(Key.Return);
        Click(900, 900);
        Assert.Equal(["rlello w0"], ended);
        Assert.Null(InputField.Focused);
    }

    [Fact]
    public void The_caret_stays_in_sight_in_a_text_longer_than_its_field()
    {
        InputField field = Make<InputField>("Input", new(100, 100));
        Vector2 atRest = field.Label!.Box.AnchoredPosition;
        field.Focus();
        ScriptedInput.Type(new string('w', 200));
        Loop.RunFrame(0.01f);
        Box sight = field.Get<Box>()!;
        // The label slides within the field, so the caret's place is taken through the world into
        // the field's coordinates and compared with the visible area there.
        float CaretAt() => sight.Transform.PointToLocal(field.Label!.Transform.PointToWorld(field.Label.PlaceOf(field.Label.Marks!.Value.Caret).Centre)).X;
        Assert.InRange(CaretAt(), sight.Area.Centre.X, sight.Area.Max.X);
        Strike(Key.Home);
        Assert.InRange(CaretAt(), sight.Area.Min.X, sight.Area.Centre.X);

        // Whoever has left it, or shows another text in it, sees the beginning.
        Strike(Key.End);
        Assert.NotEqual(atRest, field.Label.Box.AnchoredPosition);
        field.Leave();
        Assert.Equal(atRest, field.Label.Box.AnchoredPosition);
    }

    /// <summary>
    /// A minus counts at the start alone, a second point is dropped and a comma becomes a point.
    /// With a limit of 4 the picture character is left out whole and the d still gets in; 0 is no
    /// limit. Control characters vanish, and a line break ends what is taken.
    /// </summary>
    [Theory]
    [InlineData(InputKind.WholeNumber, 0, "-1a2.5-", "-125")]
    [InlineData(InputKind.Decimal, 0, "1.2.5x", "1.25")]
    [InlineData(InputKind.Decimal, 0, "0,5", "0.5")]
    [InlineData(InputKind.Text, 4, "abc🙂d", "abcd")]
    [InlineData(InputKind.Text, 0, "one\u0007 of\ntwo lines", "one of")]
    public void A_field_takes_only_what_belongs_in_it(InputKind kind, int limit, string typed, string taken)
    {
        InputField field = Make<InputField>("Input", new(100, 100));
        (field.Accepts, field.Limit) = (kind, limit);
        field.Focus();
        ScriptedInput.Type(typed);
        Loop.RunFrame(0.01f);
        Assert.Equal(taken, field.Text);
    }

    [Fact]
    public void Only_Return_submits_and_a_secret_stays_one()
    {
        InputField field = Make<InputField>("Input", new(100, 100));
        List<string> submitted = [];
        field.Submitted.Add(submitted.Add);
        field.IsSecret = true;
        // The clipboard is shared and may still hold text; emptied first, it shows that the cut
        // copied nothing from a secret field.
        Clipboard.Text = "";
        field.Focus();
        ScriptedInput.Type("open");
        Loop.RunFrame(0.01f);
        Strike(Key.LeftControl, Key.A);
        Strike(Key.LeftControl, Key.X);
        Assert.Equal(("open", "••••", ""), (field.Text, field.Label!.Text, Clipboard.Text));
        Click(900, 900);
        Assert.Empty(submitted);
        field.Focus();
        field.Caret = 4;
        // Text and Return reach the field in the same frame, and the text goes in first, so it is
        // part of what is submitted.
        ScriptedInput.Type(" up");
        Strike(Key.Return);
        Assert.Equal(["open up"], submitted);
    }
}
