/*
 * Checks that Covers treats adjoining opaque walls as one surface, so that they hide a rectangle
 * none of them covers alone. The walls are found once, in the static constructor, and the tests
 * only ask about them.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Graphics;

public class CoversTests
{
    /// <summary>Two walls side by side, from -4 to 0 and from 0 to 4, and a lower one on the right, from 4 to 8.</summary>
    static readonly Covers covers = new();

    static CoversTests() => SceneList.Open("Covers", static _ => covers.Find([Wall(-2, 4), Wall(2, 4), Wall(6, 2)]));

    /// <summary>
    /// The sprite is centred on its object: x = 2 with width 4 spans 0 to 4, and height 2 spans -1
    /// to 1.
    /// </summary>
    static SpriteRenderer Wall(float x, float height)
    {
        SpriteRenderer wall = new SceneObject("wall") { Transform = { Position = new(x, 0) } }.Add<SpriteRenderer>();
        wall.Sprite = new("wall", new Pixels(4, 4), new(0.5f)) { isOpaque = true };
        (wall.Tiled, wall.Size) = (true, new(4, height));
        return wall;
    }

    /// <summary>
    /// Reaching over the third wall, a rectangle may go up to 1 but not 1.5; starting at -4.1, it
    /// sticks out on the left.
    /// </summary>
    [Theory]
    [InlineData(-3, -1, 3, 1, true)]
    [InlineData(-3, -1, 3, 2.1f, false)]
    [InlineData(-3, -1, 7, 1, true)]
    [InlineData(-3, -1, 7, 1.5f, false)]
    [InlineData(-4.1f, -1, 3, 1, false)]
    public void Neighbours_hide_what_none_of_them_hides_alone(float left, float bottom, float right, float top, bool isHidden) =>
        Assert.Equal(isHidden, covers.Hide(new(new Vector2(left, bottom), new Vector2(right, top)), place: -1));

    [Fact]
    public void Walls_further_back_hide_nothing() => Assert.False(covers.Hide(new(new(-3, -1), new(3, 1)), place: 0));
}
