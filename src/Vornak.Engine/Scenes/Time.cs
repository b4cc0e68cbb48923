namespace Vornak.Engine.Scenes;

/// <summary>The clocks of the game, all in seconds.</summary>
public static class Time
{
    /// <summary>Length of a physics step in game time.</summary>
    public const float StepLength = 0.02f;

    /// <summary>A stall counts as this much at most.</summary>
    public const float LongestFrame = 0.1f;

    /// <summary>0 pauses play; frames, interface, routines and input go on.</summary>
    public static float Scale { get; set; } = 1;

    /// <summary>Game time of this frame; inside a physics step the length of the step.</summary>
    public static float Delta { get; internal set; }
    public static float UnscaledDelta { get; internal set; }

    public static double Now { get; internal set; }
    public static double UnscaledNow { get; internal set; }

    /// <summary>Runs on over stalls.</summary>
    public static double RealNow { get; internal set; }

    /// <summary>Game time since the scene was loaded.</summary>
    public static float SinceSceneLoaded => (float)(Now - sceneLoadedAt);

    public static int FrameNumber { get; internal set; }
    public static bool InStep { get; internal set; }

    /// <summary>How far the drawn moment lies between the last two physics steps, 0 to 1.</summary>
    public static float StepFraction { get; internal set; }

    internal static double sceneLoadedAt;
}
