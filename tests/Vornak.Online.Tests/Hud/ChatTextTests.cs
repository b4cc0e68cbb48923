/*
 * Checks how chat text is made fit to show: which markup survives, how links and pictures are put
 * in, how game messages turn Korean and how names are cut down. Format, Translate and Name are
 * called directly, without a scene. The language is one setting for the whole process, so tests
 * switch it to Korean themselves and Dispose puts English back.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Vornak.Mobile;
using Vornak.Online;

namespace Vornak.Tests.Hud;

public sealed partial class ChatTextTests : IDisposable
{
    /// <summary>
    /// Two Latin letters in a row count as English left over, so a single letter in a Korean line
    /// passes.
    /// </summary>
    [GeneratedRegex("[A-Za-z]{2,}")]
    private static partial Regex English { get; }

    public void Dispose() => VornakLocalizationRuntime.SetLanguage("en");

    /// <summary>
    /// Constants, because attribute arguments can only be built from constant strings.
    /// </summary>
    const string Blue = "<link=\"chat-url\"><color=#66BBFF><u>", End = "</u></color></link>";

    /// <summary>
    /// Bold and colour tags pass, while other tags lose their opening bracket to &amp;lt; and so
    /// stay readable. A link ends before closing punctuation: of "/b_(c))," the paired bracket
    /// belongs to it, the last bracket and the comma do not. The same rule leaves the final colon
    /// of ":roza:" outside.
    /// </summary>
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

    [Theory]
    [InlineData("<color=#D4AF37>PLAY joined the game.</color>", "<color=#D4AF37>PLAY 님이 들어왔습니다.</color>")]
    [InlineData("<color=#218C83>Ann</color><color=#9F0928> switched </color><color=#218C83>Ben</color><color=#9F0928> off.</color>",
        "<color=#9F0928><color=#218C83>Ann</color> 님이 <color=#218C83>Ben</color> 님을 껐다.</color>")]
    [InlineData("Usage: /tp &lt;player name&gt;", "사용법: /tp &lt;플레이어 이름&gt;")]
    // Somebody's own words, after /me or in a level.
    [InlineData("Ann counts 12 kills", "Ann counts 12 kills")]
    [InlineData("<color=red>Beware</color>", "<color=red>Beware</color>")]
    public void Koreans_read_what_the_game_says_in_Korean(string said, string shown)
    {
        // In English the same lines must come back untouched, so this runs before the switch.
        Assert.Equal(said, ChatText.Translate(said));
        VornakLocalizationRuntime.SetLanguage("ko");
        Assert.Equal(shown, ChatText.Translate(said));
    }

    [Fact]
    public void Every_death_and_every_changed_setting_has_its_Korean()
    {
        VornakLocalizationRuntime.SetLanguage("ko");
        HashSet<string> lines = [];
        // Each is one of a few lines, by chance.
        foreach (PlayerDeathCause cause in Enum.GetValues<PlayerDeathCause>())
            for (int i = 0; i < 200; i++) lines.UnionWith(SystemChat.FormatColored(KillMessageService.Create(cause, "벤", i % 2 == 0 ? "앤" : "", "활")));
        // Each setting is changed alone on a fresh copy, so every line that comes out can be
        // traced to one property.
        SettingsPacket before = new();
        foreach (PropertyInfo setting in typeof(SettingsPacket).GetProperties().Where(static p => p.SetMethod != null))
        {
            SettingsPacket after = before with { };
            // The new value has to differ from the old one and fit the type: 2.5 becomes 2 for an
            // int, as Convert rounds halves to even. An enum cannot be converted this way, so a
            // new enum setting needs its own arm here.
            setting.SetValue(after, setting.GetValue(before) switch
            {
                bool flag => !flag,
                GunGameDeathMode => GunGameDeathMode.None,
                string => setting.Name == nameof(SettingsPacket.VornTuner) ? "Enemies/BaseEnemy|4=200" : "1",
                object number => Convert.ChangeType(2.5f, number.GetType()),
                null => null
            });
            lines.UnionWith(MultiplayerSession.DescribeSettingsChanges(before, after));
        }
        // Without this the test would also pass if hardly any lines had been gathered.
        Assert.True(lines.Count > 100);
        // Tags are cut out first, since their names and colours are Latin letters too, as are NPC
        // and PvP, which may stay in Korean text.
        string[] missing = [.. lines.Where(static line => English.IsMatch(Regex.Replace(ChatText.Translate(line), "<[^>]*>|NPC|PvP", "")))];
        Assert.True(missing.Length == 0, $"content/texts/VornakMPKR.json has no Korean for {string.Join(", ", missing)}");
    }

    [Fact]
    public void A_name_stands_on_one_line_and_restyles_nothing()
    {
        // An empty name and the name System, even with a space behind it, both give way to Player.
        // Below, a line break turns into a space and 40 letters are cut to 32.
        Assert.Equal(("Player", "Player"), (ChatText.Name(" \r\n"), ChatText.Name("System ")));
        Assert.Equal("a &lt;b&gt; c", ChatText.Name("a <b>\nc"));
        Assert.Equal(new('W', 32), ChatText.Name(new('W', 40)));
    }
}
