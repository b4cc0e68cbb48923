/*
 * Checks how a Stack places its child boxes in a column or a row and fits its own box to them. The
 * constructor builds a column 200 wide near the upper left corner of the window, and Make and
 * Element add nested stacks and boxes. Layout happens in the next frame, or at once with Lay, and
 * Place then reads the result.
 */
using System.Numerics;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Interface;

public sealed class StackTests
{
    readonly Stack stack;

    /// <summary>
    /// Padding goes left, top, right, bottom: the first element stands 10 to the right of and 20
    /// below the stack's corner at (100, 100).
    /// </summary>
    public StackTests()
    {
        GameWindow.Size = new(1920, 1080);
        SceneList.Open("stacks", static _ => { });
        Canvas canvas = new SceneObject("Canvas").Add<Canvas>();
        stack = Make(canvas.Transform, new(200, 0));
        stack.Box.Pin(new(0, 1), new(100, -100), new(200, 0));
        (stack.Padding, stack.Spacing) = (new(10, 20, 30, 40), 5);
    }

    static Stack Make(Transform parent, Vector2 size)
    {
        Stack made = Element(parent, size).Owner.Add<Stack>();
        return made;
    }

    static Box Element(Transform parent, Vector2 size)
    {
        Box made = Box.Make("element", parent);
        made.Size = size;
        return made;
    }

    /// <summary>Left, top, width and height in canvas units from the upper left corner of the window.</summary>
    static (float, float, float, float) Place(Box box)
    {
        Vector2 corner = box.Transform.PointToWorld(new(box.Area.Min.X, box.Area.Max.Y));
        return (MathF.Round(corner.X, 2), MathF.Round(1080 - corner.Y, 2), MathF.Round(box.Area.Size.X, 2), MathF.Round(box.Area.Size.Y, 2));
    }

    [Fact]
    public void Elements_stand_below_each_other_and_the_box_grows_with_them()
    {
        Box first = Element(stack.Transform, new(50, 30)), hidden = Element(stack.Transform, new(500, 500)), second = Element(stack.Transform, new(80, 60));
        // A box that fills the stack takes its size from it and does not count as an element of
        // the column.
        Box background = Element(stack.Transform, default).Fill();
        first.Pivot = new(0, 0);
        hidden.Owner.Active = false;
        Loop.RunFrame(0.01f);
        Assert.Equal((110, 120, 50, 30), Place(first));
        Assert.Equal((110, 155, 80, 60), Place(second));
        Assert.Equal((100, 100, 120, 155), Place(stack.Box));
        Assert.Equal(Place(stack.Box), Place(background));

        hidden.Owner.Active = true;
        // Lay needs no frame. The element now shown pushes the second down to 120 + 30 + 5 + 500 +
        // 5 = 660.
        stack.Lay();
        Assert.Equal((110, 660, 80, 60), Place(second));
    }

    [Fact]
    public void A_row_in_a_column_is_as_wide_as_the_column_and_as_high_as_its_content()
    {
        // Stretched, the row is 200 - 10 - 30 = 160 wide. Its content needs 40 + 10 + 50 = 100
        // and, aligned right, starts at 110 + 60 = 170.
        stack.Stretches = true;
        Stack row = Make(stack.Transform, new(10, 10));
        (row.Sideways, row.Spacing, row.Align) = (true, 10, new(1, 0.5f));
        Box low = Element(row.Transform, new(40, 20)), high = Element(row.Transform, new(50, 60)), last = Element(stack.Transform, new(10, 10));
        Loop.RunFrame(0.01f);
        Assert.Equal((110, 120, 160, 60), Place(row.Box));
        Assert.Equal((170, 140, 40, 20), Place(low));
        Assert.Equal((220, 120, 50, 60), Place(high));
        Assert.Equal((110, 185, 160, 10), Place(last));
        Assert.Equal((100, 100, 200, 135), Place(stack.Box));
    }

    [Fact]
    public void Texts_push_away_what_stands_below()
    {
        stack.Stretches = true;
        Label text = Element(stack.Transform, new(10, 10)).Owner.Add<Label>();
        (text.Wrap, text.FontSize, text.Text) = (true, 20, "One line");
        Box below = Element(stack.Transform, new(10, 10));
        Loop.RunFrame(0.01f);
        float before = Place(below).Item2;

        text.Text = "As many lines as this text needs in the little room that it has";
        Loop.RunFrame(0.01f);
        // A line is 24 high; the range of two to six leaves room for how the font breaks the text.
        Assert.InRange(Place(below).Item2 - before, 2 * 20 * 1.2f, 6 * 20 * 1.2f);
        Assert.Equal(text.HeightAt(160), text.Box.Size.Y);
    }
}
