using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Platform;

/// <summary>What kind of machine the game runs on. Tests choose another one.</summary>
public static class Device
{
    /// <summary>A phone or tablet.</summary>
    public static bool IsMobile { get; set; }

    /// <summary>The pixels that neither a notch nor round corners take. Null for the whole window.</summary>
    public static Bounds? SafeArea { get; set; }

    /// <summary>Whether its graphics understand a shader, by the name of the file.</summary>
    public static Func<string, bool> RunsShader { get; set; } = static file => !GameWindow.IsOpen || ShaderProgram.Runs(file);

    /// <summary>None on desktops.</summary>
    public static IVibrator? Vibrator { get; set; }

    /// <summary>None on desktops.</summary>
    public static IPhone? Phone { get; set; }
}

/// <summary>What shakes in the player's hand.</summary>
public interface IVibrator
{
    /// <summary>Begins at once and ends what played before: parts of so many milliseconds, each as strong as its amplitude, 0 to 255.</summary>
    void Play(ReadOnlySpan<int> timings, ReadOnlySpan<int> amplitudes);
    void Cancel();
}

/// <summary>What only the system of a phone can do for the game.</summary>
public interface IPhone
{
    /// <summary>Lets the display run as fast as it can, and tells its frames a second.</summary>
    float RequestHighestRefreshRate();

    /// <summary>
    /// Puts a picture that the player chooses into a folder, no larger than so many pixels and bytes. The answer comes later, on
    /// the main thread: its file, nothing or "CANCEL", or "ERR:" and why not.
    /// </summary>
    void PickImage(string folder, int maxSide, int maxBytes, Action<string?> answer);
}
