namespace Vornak.Player;

/// <summary>Texts of the numbers that are shown every frame, made once.</summary>
static class NumberTexts
{
    static readonly string[] numbers = [.. Enumerable.Range(0, 1000).Select(static n => $"{n}")], percents = [.. numbers.Select(static n => n + "%")];

    public static string Of(int number) => (uint)number < numbers.Length ? numbers[number] : $"{number}";
    public static string Percent(int number) => (uint)number < percents.Length ? percents[number] : $"{number}%";
}
