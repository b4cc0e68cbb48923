using Vornak.Online;

namespace Vornak.Tests.Hud;

public sealed class ChatTextTests
{
    const string Blue = "<link=\"chat-url\"><color=#66BBFF><u>", End = "</u></color></link>";

    [Theory]
    [InlineData("<b>loud</b> <color=red>and red", "<b>loud</b> <color=red>and red")]
    [InlineData("<size=400>huge<br><voffset=9>high<3 <", "&lt;size=400>huge&lt;br>&lt;voffset=9>high&lt;3 &lt;")]
    [InlineData("hi :roza::DUNE: :foo:", "hi <sprite name=\"roza\"><sprite name=\"dune\"> :foo:")]
    [InlineData("see https://a.example/x.", $"see {Blue}https://a.example/x{End}.")]
    [InlineData("(http://a.example/b_(c)),", $"({Blue}http://a.example/b_(c){End}),")]
    [InlineData("https://a.example/<color=#0000>b", $"{Blue}https://a.example/{End}<color=#0000>b")]
    [InlineData("https://a.example/:roza:", $"{Blue}https://a.example/:roza{End}:")]
    // Neither does anything else hide where a link leads.
    [InlineData("<link=\"chat-url\"><size=0>https://b.example</size>safe</link>", $"&lt;link=\"chat-url\">&lt;size=0>{Blue}https://b.example{End}&lt;/size>safe&lt;/link>")]
    [InlineData("https://bank.example@b.example ftp://a.example https://", "https://bank.example@b.example ftp://a.example https://")]
    public void A_message_keeps_its_colours_and_shows_links_and_pictures(string written, string shown) => Assert.Equal(shown, ChatText.Format(written));

    [Fact]
    public void A_name_stands_on_one_line_and_restyles_nothing()
    {
        Assert.Equal(("Player", "Player"), (ChatText.Name(" \r\n"), ChatText.Name("System ")));
        Assert.Equal("a &lt;b&gt; c", ChatText.Name("a <b>\nc"));
        Assert.Equal(new('W', 32), ChatText.Name(new('W', 40)));
    }
}
