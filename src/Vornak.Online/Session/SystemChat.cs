/*
 * Both formatters gather a line piece by piece and yield it when the next piece would not fit.
 * FormatPlain goes by single chars and escapes them all; FormatColored goes by the tokens of the
 * regex and keeps colour tags as markup. They are iterators, so the work is done as the caller
 * enumerates, and an empty message yields nothing.
 */
using System.Text;
using System.Text.RegularExpressions;

namespace Vornak.Online;

/// <summary>Splits what the game has to say into lines that fit a chat message.</summary>
static partial class SystemChat
{
    const int MostCharacters = 230;
    const string EndOfColor = "</color>";

    /// <summary>A colour tag, a bracket that is only shown, a whole character, or whatever stands there.</summary>
    [GeneratedRegex(@"<color=(?:#[0-9a-f]{3,8}|[a-z]{1,20})>|</color>|&(?:lt|gt|amp);|[\uD800-\uDBFF][\uDC00-\uDFFF]|[\s\S]", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)]
    private static partial Regex Token();

    /// <summary>
    /// The ampersand goes first; later it would spoil the "&amp;lt;" just made.
    /// </summary>
    public static string EscapeRichText(string? value) => (value ?? "").Replace("&", "&amp;").Replace("<", "&lt;").Replace(">", "&gt;");

    /// <summary>All markup is shown as it stands.</summary>
    public static IEnumerable<string> FormatPlain(string message)
    {
        StringBuilder line = new();
        foreach (char unit in message)
        {
            string shown = EscapeRichText(unit.ToString());
            // The length counts after escaping: at 228 characters a "<" takes four and opens a new
            // line. The second half of a surrogate pair stays with its first, so a line may reach
            // 231.
            if (line.Length + shown.Length > MostCharacters && !char.IsLowSurrogate(unit))
            {
                yield return line.ToString();
                line.Clear();
            }
            line.Append(shown);
        }
        if (line.Length > 0) yield return line.ToString();
    }

    /// <summary>Colours stay; each line opens and closes its own.</summary>
    public static IEnumerable<string> FormatColored(string message)
    {
        Stack<string> open = new();
        StringBuilder line = new();
        string color = "";
        bool hasText = false;
        foreach (string token in Token().Matches(message).Select(static match => match.Value))
        {
            bool closes = token.Equals(EndOfColor, StringComparison.OrdinalIgnoreCase);
            if (closes || token.StartsWith("<color=", StringComparison.OrdinalIgnoreCase))
            {
                if (!closes) open.Push(token);
                else open.TryPop(out _);
                string next = open.TryPeek(out string? outer) ? outer : "";
                if (next == color) continue;
                // Nested colours are laid flat: when blue ends within red, the change is an end
                // tag and red's opening tag again.
                string change = (color != "" ? EndOfColor : "") + next;
                if (hasText && line.Length + change.Length + Ending(next) <= MostCharacters) line.Append(change);
                else
                {
                    // Closed still needs the old colour, so color changes only after this. A line
                    // with tags alone is not shown but begun anew.
                    if (hasText) yield return Closed();
                    Begin(next);
                }
                color = next;
                continue;
            }
            // A lone "&" is one character and gets escaped; a longer token with it is an entity
            // already.
            string shown = token is ['&', _, ..] ? token : EscapeRichText(token);
            if (line.Length + shown.Length + Ending(color) > MostCharacters)
            {
                yield return Closed();
                Begin(color);
            }
            line.Append(shown);
            hasText = true;
        }
        if (hasText) yield return Closed();

        // Room kept for the end tag: 8 characters in colour, so text and opening tag get 222.
        static int Ending(string color) => color != "" ? EndOfColor.Length : 0;
        string Closed() => line + (color != "" ? EndOfColor : "");
        void Begin(string with)
        {
            line.Clear().Append(with);
            hasText = false;
        }
    }
}
