namespace Vornak.Game;

/// <summary>
/// What the settings are until the player changes them. Everything else reads 0 or empty while absent; some names must stay
/// absent until somebody sets them, since their absence is tested.
/// </summary>
public static class DefaultSettings
{
    static readonly (string Name, float Value)[] floats =
    [
        ("musicVol", 0.7f), ("masterVol", 0.5f), ("tinnitus", 1),
        // A squared distance.
        ("loadDistance", 1800),
        ("crossHue", 0), ("crossSat", 0),
        ("scStHue", 0.9805555f), ("scStSat", 0.71f), ("scStVal", 0.85f), ("scEnHue", 0), ("scEnSat", 0.8f), ("scEnVal", 0.68f),
    ];

    static readonly (string Name, int Value)[] integers =
    [
        ("crossSize", 10), ("bloodAmt", 90),
        ("whines", 1), ("bloom", 1), ("filmGrain", 1), ("toneMapping", 1), ("slowmo", 1), ("saturation", 1), ("underBlur", 1),
        ("autoReload", 1), ("interp", 1), ("keyPrompts", 1), ("seasonalHats", 1), ("scrollSwap", 1), ("borderless", 1), ("simpleMusic", 1),
        ("charUnlocked0", 1), ("xCross", 0), ("weather", 0), ("lighting", 0), ("difficulty", 0), ("simpleCam", 0),
    ];

    public static void WriteMissing()
    {
        // A new player has no ranks of the old kind, which the menu takes away from everybody else once.
        if (!Settings.Has("charUnlocked0")) Settings.SetInt("newRanks", 1);
        foreach ((string name, float value) in floats)
            if (!Settings.Has(name)) Settings.SetFloat(name, value);
        foreach ((string name, int value) in integers)
            if (!Settings.Has(name)) Settings.SetInt(name, value);
    }
}
