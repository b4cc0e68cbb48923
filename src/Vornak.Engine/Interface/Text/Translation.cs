namespace Vornak.Engine.Interface;

/// <summary>
/// Texts appear in the player's language while the game goes on reading and writing its own: a text that changes is never
/// seen untranslated, and another language needs nothing restored.
/// </summary>
public static class Translation
{
    /// <summary>What the player reads instead of a text. None while the game's own language is shown.</summary>
    public static Func<string, string>? Current
    {
        get;
        set
        {
            field = value;
            Generation++;
        }
    }

    /// <summary>Goes up when texts translated earlier no longer hold.</summary>
    internal static int Generation { get; private set; }
}
