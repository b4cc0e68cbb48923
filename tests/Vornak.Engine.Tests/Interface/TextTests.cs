/*
 * Checks how a Label turns marked-up text into lines and letters with places, styles and pictures,
 * and how GlyphShape turns outlines into pixel coverage. Tests set text, font size and box on the
 * label and then read Layout or a measurement, which follows the latest settings without a frame.
 * Lines puts the letters back together as strings for comparison.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Interface;

public class TextTests
{
    readonly Label label;

    public TextTests()
    {
        SceneList.Open("texts", static _ => { });
        label = new SceneObject("text").Add<Label>();
        label.FontSize = 20;
        label.Wrap = true;
    }

    /// <summary>
    /// Characters are code points, so one may become two chars. End lies behind the last letter,
    /// and the space at which a line wraps stays on that line.
    /// </summary>
    string[] Lines() => [.. label.Layout.Lines.Select(l => string.Concat(label.Layout.Letters[l.First..l.End].ToArray().Select(c => char.ConvertFromUtf32(c.Character))))];

    [Fact]
    public void A_text_measures_what_it_needs()
    {
        label.Text = "Who turned off the light?";
        float width = label.PreferredSize.X;
        label.Box.Size = new(width, 100);
        Assert.Equal(["Who turned off the light?"], Lines());

        label.Box.Size = new(width - 1, 100);
        Assert.Equal(["Who turned off the ", "light?"], Lines());
        // The first line counts its font size, a further one 1.2 times as much: 20 + 24 = 44.
        Assert.Equal(20 + 20 * 1.2f, label.HeightAt(width - 1), 0.01f);

        label.FontSize = 40;
        Assert.Equal(width * 2, label.PreferredSize.X, 0.01f);
    }

    /// <summary>
    /// Known tags vanish even when closed in the wrong order, while unknown tags and colours stay
    /// as text. Entities are decoded once, so an escaped ampersand does not start a second one.
    /// </summary>
    [Theory]
    [InlineData("a <color=red>b</color> c", "a b c")]
    [InlineData("a <color=\"red\">\nb", "a \nb")]
    [InlineData("<b>a<i>b</b>c</i><size=50%>d</size>", "abcd")]
    [InlineData("3 < 4 <unknown> <color=nothing>", "3 < 4 <unknown> <color=nothing>")]
    [InlineData("one<br>two<page>", "one\ntwo")]
    [InlineData("&lt;b&gt; & &amp;lt; &more;", "<b> & &lt; &more;")]
    [InlineData("누가 불을 껐지?", "누가 불을 껐지?")]
    public void Tags_do_not_show_and_everything_else_does(string text, string shown)
    {
        label.Wrap = false;
        label.Text = text;
        Assert.Equal(shown, string.Concat(Lines()));
        Assert.All(label.Layout.Letters.ToArray(), letter => Assert.NotEqual(0, letter.Glyph));
    }

    [Fact]
    public void A_tag_holds_until_it_is_closed()
    {
        label.Text = "a<color=#00FFFF>b<color=red>c</color>d</color>e<alpha=#80>f";
        Color?[] colors = [.. label.Layout.Letters.ToArray().Select(l => l.Style.Color)];
        Color cyan = new(0, 1, 1), red = new(1, 0, 0);
        // Null means that no tag sets a colour. Closing red goes back to cyan, so colours are
        // nested and not just switched off.
        Assert.Equal([null, cyan, red, cyan, null, null], colors);
        Assert.Equal(128 / 255f, label.Layout.Letters[^1].Style.Alpha);
    }

    [Fact]
    public void A_text_fits_its_box_when_it_must()
    {
        label.Text = "This text is as large as its card allows, whatever it says.";
        label.Box.Size = new(300, 60);
        label.FontSize = 60;
        // Above 0 it lets the text shrink from 60 until it fits; at 0 the font size stays as set.
        label.LeastFontSize = 5;
        Assert.InRange(label.Layout.Size.X, 200, 300);
        Assert.InRange(label.Layout.Size.Y, 30, 60);

        label.LeastFontSize = 0;
        label.FontSize = 30;
        label.Overflow = TextOverflow.Ellipsis;
        string[] lines = Lines();
        // Two lines at size 30 would need 30 + 36 = 66 of the 60 units, so one remains.
        Assert.Single(lines);
        Assert.EndsWith("…", lines[0]);
        Assert.InRange(label.Layout.Size.X, 200, 300);

        label.Overflow = TextOverflow.Cut;
        Assert.Equal(label.Layout.Lines.Single().End, label.Layout.Letters.Length);
    }

    [Fact]
    public void A_shape_covers_as_much_of_a_pixel_as_lies_in_it()
    {
        GlyphShape shape = new();
        shape.Begin();
        foreach ((float x, float y) in new[] { (1f, 1f), (3f, 1f), (3f, 2.5f), (1f, 2.5f) }) shape.Add(new(x, y), true);
        // Rows run from the top down: the second covers y from 2 to 3, and the rectangle, ending
        // at 2.5, fills half of it.
        float[] covered = shape.Cover(4, 4, new(0, 4), Vector2.One).ToArray();
        float[] expected =
        [
            0, 0, 0, 0,
            0, 0.5f, 0.5f, 0,
            0, 1, 1, 0,
            0, 0, 0, 0,
        ];
        for (int i = 0; i < expected.Length; i++) Assert.Equal(expected[i], covered[i], 0.001f);

        // A circle of curves has the area of a circle.
        shape.Clear();
        shape.Begin();
        // Even points lie on the circle of radius 8. Odd ones are control points at 8 / cos 22.5°,
        // where the tangents of their neighbours meet.
        for (int i = 0; i < 16; i++) shape.Add(new Vector2(10) + Angles.Direction(i * 22.5f) * (i % 2 == 0 ? 8 : 8 / MathF.Cos(MathF.PI / 8)), i % 2 == 0);
        Assert.Equal(MathF.PI * 64, shape.Cover(20, 20, new(0, 20), Vector2.One).ToArray().Sum(), 0.5f);
    }

    [Fact]
    public void A_link_is_found_by_the_place_of_its_letters()
    {
        label.Box.Size = new(600, 30);
        label.Text = "&lt;b&gt; <link=\"chat-url\"><u>http://a.example?b&amp;c</u></link> behind";
        // Letters 0 to 3 are the escaped tag and a space, outside the link; letter 10 lies within
        // the address.
        Assert.Equal(("", ""), LinkAtLetter(1));
        Assert.Equal(("chat-url", "http://a.example?b&c"), LinkAtLetter(10));

        (string, string) LinkAtLetter(int i) => label.LinkAt(label.Transform.PointToWorld(new Vector2(-300, 15) + label.Layout.Letters[i].Place + new Vector2(2, 5)));
    }

    [Fact]
    public void Letters_of_a_table_stand_in_the_middle_of_their_cells()
    {
        label.Text = "<mspace=1em>iW";
        ReadOnlySpan<Letter> letters = label.Layout.Letters;
        Assert.All([.. letters], letter => Assert.Equal(20, letter.Advance));
        // In its cell of 20 the narrow i starts more than 5 in, and the wide W more than 3 further
        // left.
        Assert.True(letters[0].Place.X > 5 && letters[1].Place.X - 20 < letters[0].Place.X - 3);
    }

    [Fact]
    public void A_small_picture_stands_among_the_letters()
    {
        Sprite star = new("star", new Pixels(8, 8), new(0.5f));
        TextPictures.Add("star", star);
        label.Text = "a<sprite name=\"star\">b<sprite name=\"none\">";
        ReadOnlySpan<Letter> letters = label.Layout.Letters;
        Assert.Equal((star, 25f), (letters[1].Picture, letters[1].Advance));
        Assert.Equal(letters[1].Place.X + 25, letters[2].Place.X);
        // A picture that was not added under its name leaves its tag standing as text.
        Assert.Equal('<', letters[3].Character);
    }
}
