namespace Vornak.Bench;

/// <summary>What was measured, and beside it what it is held against.</summary>
static class Table
{
    public static void Begin() => Line("", "measured", "reference");

    public static void Line(string what, string measured, string reference) => Console.WriteLine($"{what,-44}{measured,-20}{reference}");
}
