using System.Text.RegularExpressions;

namespace Vornak.Mobile;

/// <summary>Signs teach keys, in amber. Whoever plays with fingers reads there what the controls are called.</summary>
static partial class TouchSigns
{
    static readonly Dictionary<string, string> controls = new()
    {
        ["A  D"] = "◀ ▶", ["W"] = "▲", ["S"] = "▼", ["SPACE"] = "JUMP", ["F"] = "KICK", ["E"] = "USE", ["V"] = "USE", ["G"] = "USE", ["Q"] = "FOCUS",
        ["X"] = "RAG", ["Hold X"] = "Hold RAG", ["Left mouse"] = "Red stick", ["Hold right mouse"] = "Hold TK", ["R"] = "TAP", ["1 2 3"] = "Tap a gun",
    };

    [GeneratedRegex("(?<=<color=#FFC14D>)[^<]*")]
    private static partial Regex Key { get; }

    /// <param name="sign">In English, which names the keys.</param>
    /// <param name="shown">The same for the player, with as many keys.</param>
    public static string Read(string sign, string shown)
    {
        Match key = Key.Match(sign);
        return key.Success ? Key.Replace(shown, ForFinger) : shown;

        string ForFinger(Match word)
        {
            string name = controls.TryGetValue(key.Value, out string? control) ? VornakLocalizationRuntime.Translate(control) : word.Value;
            key = key.NextMatch();
            return name;
        }
    }
}
