namespace Vornak.Engine.Scenes;

/// <summary>The one source of random numbers of the main thread.</summary>
public static class Chance
{
    static Random random = new();

    /// <summary>The same seed gives the same run.</summary>
    public static void Seed(int seed) => random = new(seed);

    /// <summary>0 to 1.</summary>
    public static float Value => random.NextSingle();

    /// <summary>Both ends belong to the range.</summary>
    public static float Range(float from, float to) => from + (to - from) * random.NextSingle();

    /// <summary>Both ends belong to the range.</summary>
    public static int Range(int from, int to) => random.Next(from, to + 1);

    public static bool Happens(float probability) => random.NextSingle() < probability;

    public static T Of<T>(IReadOnlyList<T> choices) => choices[random.Next(choices.Count)];
}
