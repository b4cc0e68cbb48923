using System.Text.RegularExpressions;
using Vornak.Mobile;

namespace Vornak.Online;

/// <summary>
/// What players write, as the chat shows it. Colours and bold, italic and underlined letters are theirs to choose; every other tag is
/// shown as it stands, so that nobody restyles what others wrote or hides where a link leads.
/// </summary>
static partial class ChatText
{
    /// <summary>The game itself.</summary>
    public const string System = "SYSTEM";

    public const string LinkId = "chat-url", Quote = "<color=#789922>", EndOfColor = "</color>";

    /// <summary>The names of the small pictures, as they stand in their sheet.</summary>
    public static readonly string[] Pictures = ["roza", "vemmo", "vimbo", "dune"];

    const int LongestName = 32;

    /// <summary>A tag that players may use, a web address, the name of a small picture, or what would begin another tag.</summary>
    [GeneratedRegex("""</?(?:b|i|u|color)(?:=[^<>]*)?>|<sprite name="\w+">|(?<url>https?://[^\s<>"']+)|:(?<picture>roza|vemmo|vimbo|dune):|(?<bracket><)""",
        RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex Parts { get; }

    /// <summary>A player's name on one line, with its brackets as text. Nobody speaks for the game.</summary>
    public static string Name(string? name)
    {
        name = OneLine(name);
        if (name.Length == 0 || name.Equals(System, StringComparison.OrdinalIgnoreCase)) name = "Player";
        return SystemChat.EscapeRichText(name.Length > LongestName ? name[..LongestName] : name);
    }

    /// <summary>Without line breaks, and no longer than what is sent.</summary>
    public static string Message(string? message) => ChatService.Clean(OneLine(message));

    static string OneLine(string? text) => (text ?? "").Replace('\r', ' ').Replace('\n', ' ').Trim();

    /// <summary>The colour in which a line ends.</summary>
    [GeneratedRegex("<color=(?<color>[^>]+)>[^<]*</color>$")]
    private static partial Regex LastColor { get; }

    /// <summary>What the game says, in the language of this player. Names in it keep a colour of their own.</summary>
    public static string Translate(string line)
    {
        if (LastColor.Match(line) is not { Success: true } last) return VornakLocalizationRuntime.TranslateWhole(line);
        string begin = $"<color={last.Groups["color"].Value}>", words = Regex.Replace(line, Regex.Escape(begin) + "([^<]*)</color>", "$1");
        string translated = VornakLocalizationRuntime.TranslateWhole(words);
        return translated == words ? line : begin + translated + EndOfColor;
    }

    /// <summary>A message with its links and small pictures.</summary>
    public static string Format(string message) => Parts.Replace(message, static part =>
        part.Groups["url"].Success ? Link(part.Value)
        : part.Groups["picture"].Success ? $"<sprite name=\"{part.Groups["picture"].Value.ToLowerInvariant()}\">"
        : part.Groups["bracket"].Success ? "&lt;"
        : part.Value);

    /// <summary>What ends a sentence or closes a bracket around the address is none of it.</summary>
    static string Link(string written)
    {
        string address = written.TrimEnd('.', ',', '!', '?', ';', ':');
        while (address.Length > 0 && IsUnmatchedClosingBracket(address)) address = address[..^1];
        return IsWebAddress(address) ? $"<link=\"{LinkId}\"><color=#66BBFF><u>{address}</u></color></link>{written[address.Length..]}" : written;
    }

    static bool IsUnmatchedClosingBracket(string text) => "([{"[Math.Max(0, ")]}".IndexOf(text[^1]))] is var opening
        && ")]}".Contains(text[^1]) && text.Count(text[^1]) > text.Count(opening);

    /// <summary>A name or password before the host could pass for the host.</summary>
    public static bool IsWebAddress(string text) =>
        Uri.TryCreate(text, UriKind.Absolute, out Uri? address) && address.Scheme is "http" or "https" && address.Host.Length > 0 && address.UserInfo.Length == 0;
}
