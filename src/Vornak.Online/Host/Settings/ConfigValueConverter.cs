/*
 * Turns a setting into one line of text and back: ConfigEntry writes with Serialize and reads with
 * TryDeserialize, and keeps its value when the latter returns false.
 */
using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Vornak.Online;

/// <summary>Values as they stand in the settings file: each on one line.</summary>
static class ConfigValueConverter
{
    /// <summary>
    /// Backslashes are doubled first, else those added for line breaks would be doubled too.
    /// </summary>
    public static string Serialize(object value) => value switch
    {
        bool flag => flag ? "true" : "false",
        string text => text.Replace("\\", "\\\\").Replace("\n", "\\n").Replace("\r", "\\r"),
        _ => value.ToString()!
    };

    public static bool TryDeserialize<T>(string text, [MaybeNullWhen(false)] out T value)
    {
        object? read = null;
        if (typeof(T) == typeof(string)) read = Unescape(text);
        else if (typeof(T) == typeof(bool)) read = bool.TryParse(text, out bool flag) ? flag : null;
        else if (Enum.TryParse(typeof(T), text, ignoreCase: true, out object? name)) read = name;
        value = read is T given ? given : default;
        return read != null;
    }

    /// <summary>
    /// Undoes Serialize pair by pair: backslash and n become a line break, two backslashes become
    /// one. A backslash at the very end has no partner and stays.
    /// </summary>
    static string Unescape(string text)
    {
        StringBuilder plain = new();
        for (int i = 0; i < text.Length; i++)
            plain.Append(text[i] != '\\' || i + 1 == text.Length ? text[i] : text[++i] switch { 'n' => '\n', 'r' => '\r', var other => other });
        return plain.ToString();
    }
}
