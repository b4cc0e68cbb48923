using System.Text.RegularExpressions;

namespace Vornak.Mobile;

/// <summary>
/// Signs teach keys, in amber, and buttons name theirs. Whoever plays with fingers reads there what the controls are called
/// or what the button does.
/// </summary>
static partial class TouchSigns
{
    static readonly Dictionary<string, string> controls = new()
    {
        ["A  D"] = "◀ ▶", ["W"] = "▲", ["S"] = "▼", ["SPACE"] = "JUMP", ["F"] = "KICK", ["E"] = "USE", ["V"] = "USE", ["G"] = "USE", ["Q"] = "FOCUS",
        ["X"] = "RAG", ["Hold X"] = "Hold RAG", ["Left mouse"] = "Red stick", ["Hold right mouse"] = "Hold TK", ["R"] = "TAP", ["1 2 3"] = "Tap a gun",
    };

    /// <summary>Nothing where the controls on the screen say it all.</summary>
    static readonly Dictionary<string, string> captions = new()
    {
        ["Bodies break in this game, and it shows.\nPress any key to go on."] = "Bodies break in this game, and it shows.\nTap to go on.",
        ["Press SPACE to start"] = "START", ["SPACE: show the figures"] = "SHOW THE FIGURES", ["SPACE: continue"] = "CONTINUE", ["B: editor"] = "EDITOR",
        ["A / D: choose   SPACE: start   ESC: back"] = "", ["A / D: choose   ESC: back"] = "",
        ["Click on somebody alive to go on as them"] = "Tap somebody alive to go on as them",
        ["Press R to pull yourself together and go on"] = "Pull yourself together and go on", ["Press 0 to start all over"] = "",
    };

    [GeneratedRegex("(?<=<color=#FFC14D>)[^<]*")]
    private static partial Regex Key { get; }

    /// <param name="sign">In English, which names the keys.</param>
    /// <param name="shown">The same for the player, with as many keys.</param>
    public static string Read(string sign, string shown)
    {
        if (captions.TryGetValue(sign, out string? caption)) return VornakLocalizationRuntime.Translate(caption);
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
