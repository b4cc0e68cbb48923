/*
 * Turns JSON text into plain objects and back. Deserialize makes a Reader for one text; its
 * methods share one position, and ReadValue picks among them by the first character of a value.
 * Each value must be left with the position just behind it, since the next step starts there.
 * Serialize walks the value recursively and appends everything to one StringBuilder.
 */
using System.Collections;
using System.Globalization;
using System.Text;

namespace Vornak.Online;

/// <summary>
/// Reads JSON into maps, lists, texts, flags, 64-bit whole numbers and doubles, and writes it without blanks. It forgives a comma
/// before a closing bracket and whatever follows the first value.
/// </summary>
public static class MiniJson
{
    /// <summary>Brackets within brackets: more would overflow the stack.</summary>
    const int DeepestNesting = 100;

    /// <summary>Nothing for an empty text. Fails with a <see cref="FormatException"/> that says what is wrong.</summary>
    public static object? Deserialize(string? text) => text is null ? null : new Reader(text).ReadValue(0);

    public static string Serialize(object? value)
    {
        StringBuilder text = new(256);
        Write(text, value);
        return text.ToString();
    }

    sealed class Reader(string text)
    {
        int place;

        /// <summary>
        /// Gives a null character behind the end, which fits no bracket, quote or digit, so callers
        /// can look without checking the length.
        /// </summary>
        char Next => place < text.Length ? text[place] : '\0';

        bool AtEnd()
        {
            while (place < text.Length && char.IsWhiteSpace(text[place])) place++;
            return place == text.Length;
        }

        public object? ReadValue(int depth)
        {
            // An empty text gives null. After a colon with nothing behind it, null is stored too,
            // but GoesOn then fails on the missing bracket.
            if (AtEnd()) return null;
            // The outermost value has depth 0 and each bracket adds 1, so a value inside 100
            // brackets is read and one inside 101 is refused.
            if (depth > DeepestNesting) throw new FormatException("Invalid JSON value.");
            return Next switch
            {
                '{' => ReadObject(depth + 1),
                '[' => ReadArray(depth + 1),
                '"' => ReadText(),
                't' => ReadLiteral("true", true),
                'f' => ReadLiteral("false", false),
                'n' => ReadLiteral("null", null),
                _ => ReadNumber()
            };
        }

        OrderedDictionary<string, object?> ReadObject(int depth)
        {
            OrderedDictionary<string, object?> members = [];
            while (GoesOn('}', "object", isFirst: members.Count == 0))
            {
                string name = ReadText();
                if (AtEnd() || text[place++] != ':') throw new FormatException("Expected ':' in JSON object.");
                // A name that comes twice keeps its first place and takes the last value.
                members[name] = ReadValue(depth);
            }
            return members;
        }

        List<object?> ReadArray(int depth)
        {
            List<object?> values = [];
            while (GoesOn(']', "array", isFirst: values.Count == 0)) values.Add(ReadValue(depth));
            return values;
        }

        /// <summary>Steps over the opening bracket or a comma. False, behind the closing bracket, when nothing more comes.</summary>
        bool GoesOn(char end, string kind, bool isFirst)
        {
            // Storing an element makes isFirst false, so the opening bracket is stepped over just
            // once. In [1,] the comma is stepped over next, and the closing bracket then ends the
            // list.
            if (isFirst) place++;
            else if (AtEnd() || (Next != ',' && Next != end)) throw new FormatException($"Expected ',' in JSON {kind}.");
            else if (Next == ',') place++;
            if (AtEnd()) throw new FormatException($"Unexpected end of JSON {kind}.");
            if (Next != end) return true;
            place++;
            return false;
        }

        string ReadText()
        {
            if (Next != '"') throw new FormatException("Expected JSON string.");
            StringBuilder read = new();
            for (place++; place < text.Length; place++)
            {
                if (text[place] == '"')
                {
                    place++;
                    return read.ToString();
                }
                // ReadEscape stops on the last character of the escape, and the loop's own step
                // moves past it.
                read.Append(text[place] == '\\' ? ReadEscape() : text[place]);
            }
            throw new FormatException("Unterminated JSON string.");
        }

        char ReadEscape()
        {
            if (++place == text.Length) throw new FormatException("Unterminated JSON escape.");
            switch (text[place])
            {
                case '"' or '\\' or '/': return text[place];
                case 'b': return '\b';
                case 'f': return '\f';
                case 'n': return '\n';
                case 'r': return '\r';
                case 't': return '\t';
                case 'u':
                    // The position is on the u, so four more characters must follow. A character
                    // beyond 16 bits comes as two such escapes, read one by one into a surrogate
                    // pair.
                    if (place + 4 >= text.Length) throw new FormatException("Unterminated JSON escape.");
                    if (!ushort.TryParse(text.AsSpan(place + 1, 4), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out ushort code))
                        throw new FormatException("Invalid unicode escape.");
                    place += 4;
                    return (char)code;
                default: throw new FormatException("Invalid JSON escape.");
            }
        }

        object? ReadLiteral(string literal, object? value)
        {
            // A text that ends within the literal counts as different, so no length check is
            // needed first.
            if (string.CompareOrdinal(text, place, literal, 0, literal.Length) != 0) throw new FormatException("Invalid JSON literal.");
            place += literal.Length;
            return value;
        }

        /// <summary>
        /// Gathers whatever characters a number may hold and leaves the judgement to the parsers:
        /// "1-2" fails as a whole, and "+5" is read as 5.
        /// </summary>
        object ReadNumber()
        {
            int start = place;
            while (char.IsAsciiDigit(Next) || Next is '+' or '-' or '.' or 'E' or 'e') place++;
            string number = text[start..place];
            if (number.Length == 0) throw new FormatException("Invalid JSON value.");
            // Whole numbers that fit 64 bits stay exact. "1.0", "1e3" and 9223372036854775808 fail
            // here and become doubles.
            if (long.TryParse(number, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long whole)) return whole;
            return double.TryParse(number, NumberStyles.Float, CultureInfo.InvariantCulture, out double real)
                ? real : throw new FormatException($"Invalid JSON number: {number}");
        }
    }

    static void Write(StringBuilder text, object? value)
    {
        // Texts and maps can be enumerated too, so their cases must stand before the one for
        // lists.
        switch (value)
        {
            case null: text.Append("null"); break;
            case string read: WriteText(text, read); break;
            case bool flag: text.Append(flag ? "true" : "false"); break;
            case IDictionary members:
                text.Append('{');
                foreach (DictionaryEntry member in members)
                {
                    // A comma is due unless the bracket was just opened. No written value ends in
                    // an opening bracket: texts end in a quote, nested maps and lists in a closing
                    // bracket.
                    if (text[^1] != '{') text.Append(',');
                    WriteText(text, Convert.ToString(member.Key, CultureInfo.InvariantCulture)!);
                    text.Append(':');
                    Write(text, member.Value);
                }
                text.Append('}');
                break;
            case IEnumerable values:
                text.Append('[');
                foreach (object? element in values)
                {
                    if (text[^1] != '[') text.Append(',');
                    Write(text, element);
                }
                text.Append(']');
                break;
            case sbyte or byte or short or ushort or int or uint or long or ulong or float or double or decimal:
                // The invariant culture keeps the point in 1.5. A double without a fraction, such
                // as 5.0, is written as 5 and read back as a whole number.
                text.Append(Convert.ToString(value, CultureInfo.InvariantCulture));
                break;
            default: WriteText(text, value.ToString()!); break;
        }
    }

    static void WriteText(StringBuilder text, string value)
    {
        text.Append('"');
        foreach (char letter in value)
            text.Append(letter switch
            {
                '"' => "\\\"",
                '\\' => @"\\",
                '\b' => "\\b",
                '\t' => "\\t",
                '\n' => "\\n",
                '\f' => "\\f",
                '\r' => "\\r",
                < ' ' => $"\\u{(int)letter:x4}",
                _ => letter.ToString()
            });
        text.Append('"');
    }
}
