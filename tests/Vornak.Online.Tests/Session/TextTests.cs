/*
 * Checks text at the edge of the session: scene announcements read line by line, player names, and
 * chat cut into lines of at most 230 characters. Each test feeds literal input to a static method
 * and compares the result, so no game or network runs and the tests share only the sample hash.
 */
using Vornak.Online;

namespace Vornak.Tests.Session;

public class TextTests
{
    /// <summary>
    /// Sixty-four hex digits make a hash that parses; the damaged ones below have 63 digits, or 64
    /// with a "g".
    /// </summary>
    static readonly string Hash = new('a', 64);

    /// <summary>
    /// Only the damaged hash makes parsing fail. An unreadable epoch ("soon") becomes null and an
    /// unreadable transfer ("Cx") 0, while both R and A set reload.
    /// </summary>
    [Theory]
    [InlineData("Level2\n7\nR\nC12", "Level2", 7, true, 12)]
    [InlineData("Level2\n7\nA\nCx", "Level2", 7, true, 0)]
    [InlineData("Level2\n7", "Level2", 7, false, 0)]
    [InlineData("Menu", "Menu", null, false, 0)]
    [InlineData("Menu\nsoon", "Menu", null, false, 0)]
    public void A_scene_is_read_from_its_lines(string text, string scene, int? epoch, bool reload, int transfer)
    {
        Assert.True(ScenePacket.TryParse(text, out ScenePacket packet));
        Assert.Equal((scene, epoch, reload, transfer), (packet.Scene, packet.Epoch, packet.Reload, packet.TransferId));
    }

    [Fact]
    public void A_scene_with_a_damaged_hash_is_none()
    {
        ScenePacket level = new("LevelLoader", 3, true, false, 0, Hash);
        Assert.True(ScenePacket.TryParse(level.Text, out ScenePacket read));
        Assert.Equal(level, read);
        Assert.False(ScenePacket.TryParse($"LevelLoader\n3\nH{Hash[1..]}", out _));
        Assert.False(ScenePacket.TryParse($"LevelLoader\n3\nH{Hash[1..]}g", out _));
    }

    [Theory]
    [InlineData("   ", "Player")]
    [InlineData("two\r\nwords", "two  words")]
    public void Names_fit_one_line(string name, string shown) => Assert.Equal(shown, MultiplayerSession.NormalizePlayerName(name));

    [Fact]
    public void Long_messages_are_split()
    {
        Assert.Equal([230, 230, 40], SystemChat.FormatPlain(new string('x', 500)).Select(static line => line.Length));
        // Escaping turns "&" into five characters, and 229 + 5 exceeds 230, so the entity moves
        // whole to the next line.
        Assert.Equal([new string('x', 229), "&amp;"], SystemChat.FormatPlain(new string('x', 229) + "&"));
        Assert.All(SystemChat.FormatPlain(string.Concat(Enumerable.Repeat("🙂", 300))), static line => Assert.False(char.IsHighSurrogate(line[^1])));
    }

    /// <summary>
    /// Nested colours are flattened: the inner one closes the outer, which is reopened afterwards.
    /// Other tags are escaped, and null here stands for no line at all.
    /// </summary>
    [Theory]
    [InlineData("<color=red>hi</color>there", "<color=red>hi</color>there")]
    [InlineData("<color=red><color=blue>a", "<color=blue>a</color>")]
    [InlineData("<color=red>a<color=blue>b</color>c", "<color=red>a</color><color=blue>b</color><color=red>c</color>")]
    [InlineData("<b>a</b>", "&lt;b&gt;a&lt;/b&gt;")]
    [InlineData("<color=red></color>", null)]
    public void Colours_stay(string message, string? line) => Assert.Equal(line == null ? [] : [line], SystemChat.FormatColored(message));

    [Fact]
    public void Each_coloured_line_is_whole()
    {
        string[] lines = [.. SystemChat.FormatColored($"<color=red>{new string('x', 300)}<color=#00ff00>{new string('y', 300)}")];
        Assert.True(lines.Length > 2);
        Assert.All(lines, static line => Assert.True(line.Length <= 230 && line.StartsWith("<color=") && line.EndsWith("</color>")));
        // Neither tag contains x or y, so this counts message letters alone and shows none was
        // lost or doubled at a cut.
        Assert.Equal(600, lines.Sum(static line => line.Count(static letter => letter is 'x' or 'y')));
    }
}
