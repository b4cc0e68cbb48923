using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>The language in which the player reads the game, which is written in English.</summary>
public static class VornakLocalizationRuntime
{
    const string LanguagePref = "QV_Vornak_Language", English = "en", Korean = "ko";

    static VornakTranslationCatalog? catalog;

    /// <summary>For those who choose their own texts.</summary>
    public static bool IsKorean => Settings.GetText(LanguagePref, English) == Korean;

    /// <summary>Before the first scene.</summary>
    public static void Bootstrap() =>
        Translation.Current = TouchScreen.IsUsed ? static source => TouchSigns.Read(source, Translate(source)) : IsKorean ? Translate : null;

    public static void SetLanguage(string language)
    {
        Settings.SetText(LanguagePref, string.Equals(language, Korean, StringComparison.OrdinalIgnoreCase) ? Korean : English);
        Settings.Save();
        Bootstrap();
    }

    /// <summary>What the player reads for an English text.</summary>
    public static string Translate(string source) => IsKorean ? Catalog.Translate(source) : source;

    /// <summary>The same for a line that may be a player's own words: these don't change where they begin or end like a text of the game.</summary>
    public static string TranslateWhole(string source) => IsKorean ? Catalog.TranslateWhole(source) ?? source : source;

    static VornakTranslationCatalog Catalog => catalog ??= new("VornakKR", "VornakMPKR");
}
