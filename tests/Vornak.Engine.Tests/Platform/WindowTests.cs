/*
 * Checks that GameWindow.Open throws an exception naming the absent file when either the sprite
 * index or the regular font is missing from the content folder, and that no window is open
 * afterwards.
 */
using Vornak.Engine.Platform;
using Vornak.Engine.Tests.Scenes;

namespace Vornak.Engine.Tests.Platform;

public class WindowTests
{
    [Theory]
    [InlineData("sprites/index.json", "fonts/Regular.ttf")]
    [InlineData("fonts/Regular.ttf", "sprites/index.json")]
    public void Without_a_file_that_it_needs_the_game_says_so_and_opens_no_window(string there, string missing)
    {
        using ContentFixture content = new();
        content.Write(there, "{}");
        Assert.Contains(missing, Assert.Throws<FileNotFoundException>(static () => GameWindow.Open("test")).Message);
        Assert.False(GameWindow.IsOpen);
    }
}
