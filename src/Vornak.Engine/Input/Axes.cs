using Vornak.Engine.Scenes;

namespace Vornak.Engine.Input;

/// <summary>Two opposed pairs of keys as a number from -1 to 1.</summary>
public static class Axes
{
    /// <summary>Full deflection and the way back take a third of a second.</summary>
    const float SmoothSpeed = 3;

    static float smoothHorizontal, smoothVertical;

    public static bool Exists(string axis) => axis is "Horizontal" or "Vertical";

    /// <param name="axis">"Horizontal" (A and D or the arrows) or "Vertical" (S and W or the arrows).</param>
    public static float Raw(string axis) => axis switch
    {
        "Horizontal" => Between(Key.A, Key.LeftArrow, Key.D, Key.RightArrow),
        "Vertical" => Between(Key.S, Key.DownArrow, Key.W, Key.UpArrow),
        _ => throw new ArgumentException($"There is no axis {axis}."),
    };

    /// <summary>The same, but it takes time to follow the keys.</summary>
    public static float Smooth(string axis) => axis switch
    {
        "Horizontal" => smoothHorizontal,
        "Vertical" => smoothVertical,
        _ => throw new ArgumentException($"There is no axis {axis}."),
    };

    static float Between(Key low, Key otherLow, Key high, Key otherHigh) =>
        (Keyboard.Held(high) || Keyboard.Held(otherHigh) ? 1 : 0) - (Keyboard.Held(low) || Keyboard.Held(otherLow) ? 1 : 0);

    internal static void BeginFrame()
    {
        smoothHorizontal = Follow(smoothHorizontal, Raw("Horizontal"));
        smoothVertical = Follow(smoothVertical, Raw("Vertical"));
    }

    static float Follow(float smooth, float raw)
    {
        // Turning round starts from the middle.
        if (smooth * raw < 0) smooth = 0;
        float step = SmoothSpeed * Time.UnscaledDelta;
        return smooth < raw ? MathF.Min(smooth + step, raw) : MathF.Max(smooth - step, raw);
    }
}
