using Vornak.Engine.Scenes;

namespace Vornak.Engine.Platform;

/// <summary>What kind of machine the game runs on. Tests choose another one.</summary>
public static class Device
{
    /// <summary>A phone or tablet.</summary>
    public static bool IsMobile { get; set; }

    /// <summary>The pixels that neither a notch nor round corners take. Null for the whole window.</summary>
    public static Bounds? SafeArea { get; set; }

    /// <summary>None on desktops.</summary>
    public static IVibrator? Vibrator { get; set; }
}

/// <summary>What shakes in the player's hand.</summary>
public interface IVibrator
{
    /// <summary>Begins at once and ends what played before: parts of so many milliseconds, each as strong as its amplitude, 0 to 255.</summary>
    void Play(ReadOnlySpan<int> timings, ReadOnlySpan<int> amplitudes);
    void Cancel();
}
