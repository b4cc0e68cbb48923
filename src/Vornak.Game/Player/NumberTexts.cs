namespace Vornak.Player;

/// <summary>Texts of the numbers that are shown every frame. Each is made once.</summary>
static class NumberTexts
{
    static readonly string?[] numbers = new string?[1000], percents = new string?[1000];

    public static string Of(int number) => Kept(numbers, number) ?? Keep(numbers, number, $"{number}");
    public static string Percent(int number) => Kept(percents, number) ?? Keep(percents, number, $"{number}%");

    static string? Kept(string?[] texts, int number) => (uint)number < texts.Length ? texts[number] : null;

    static string Keep(string?[] texts, int number, string text)
    {
        if ((uint)number < texts.Length) texts[number] = text;
        return text;
    }
}
